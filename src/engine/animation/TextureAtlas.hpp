#pragma once

#include "engine/pictures/FlxGraphic.hpp"

#include <map>

// A figure of small pieces moved by timelines, as animation programs export it. It only answers what a symbol looks
// like at a frame; FlxAnimate plays it.
class TextureAtlas {
public:
    struct Piece {
        Ref<FlxFrame> frame;
        platform::Affine place;
        platform::Tint tint;
        std::shared_ptr<const Piece> mask = nullptr; // it only shows where this one is
    };

    // Reads both texts; throws when they hold nothing to show. What is broken or unknown in them is left out.
    void addSprites(const Ref<FlxGraphic>& graphic, const std::string& spritemap);
    void readAnimation(const std::string& text);

    // By its name or the beginning of it; -1 when there is none. The main timeline is one of them.
    int findSymbol(std::string_view name) const;
    // The frames from a label of the main timeline to the next one, none when there is no such label.
    std::vector<int> framesOfLabel(std::string_view label) const;
    int lengthOf(int symbol) const { return symbols[size_t(symbol)].length; }
    const std::string& nameOf(int symbol) const { return symbols[size_t(symbol)].name; }
    // The pieces from the lowest to the highest.
    std::vector<Piece> flatten(int symbol, int frame) const;

    // First the inner change, then the outer one.
    static platform::Tint combined(const platform::Tint& outer, const platform::Tint& inner);

    int mainSymbol = -1;
    double frameRate = 24;
    platform::Affine stagePlace; // of the main timeline

private:
    enum class Loop { Loop, Once, Single };
    struct Element {
        std::string name; // of a sprite or of a symbol
        Ref<FlxFrame> sprite;
        int symbol = -1, firstFrame = 0;
        bool isSymbol = false, plays = true; // a movie clip doesn't follow the timeline it lies in
        Loop loop = Loop::Loop;
        platform::Affine place;
        platform::Tint tint;
    };
    struct KeyFrame {
        int index = 0, duration = 1;
        std::string label;
        std::vector<Element> elements;
    };
    struct Layer {
        std::string name, mask; // the name of the layer that clips it
        bool clips = false;     // is no picture itself, but clips others
        std::vector<KeyFrame> frames;
    };
    struct Symbol {
        std::string name;
        std::vector<Layer> layers; // the first on top
        int length = 0;
    };

    Symbol readSymbol(const Value& value) const;
    KeyFrame readKeyFrame(const Value& value) const;
    Element readElement(const Value& value) const;
    void link();
    // Both add what they find to `pieces`, changed as the piece around it is, until none of the elements is `left`.
    void flatten(const Symbol& symbol, int frame, const Piece& outer, int depth, std::vector<Piece>& pieces,
                 int& left) const;
    void flatten(const Layer& layer, int frame, const Piece& outer, int depth, std::vector<Piece>& pieces,
                 int& left) const;

    std::map<std::string, Ref<FlxFrame>, std::less<>> sprites;
    std::vector<Symbol> symbols;
    double scale = 1; // of the sprites; some maps hold them larger or smaller than they are drawn
};
