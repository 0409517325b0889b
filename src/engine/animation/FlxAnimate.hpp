#pragma once

#include "engine/animation/TextureAtlas.hpp"
#include "engine/objects/FlxSprite.hpp"

// Plays the symbols of a texture atlas.
class FlxAnim : public Object {
public:
    // Without a rate it is the atlas's own; 0 holds the frame. x and y displace the drawing.
    void addBySymbol(const std::string& name, const std::string& symbol, const Maybe<double>& frameRate = {},
                     Or<bool, true> looped = {}, double x = 0, double y = 0);
    void addBySymbolIndices(const std::string& name, const std::string& symbol, const List<int>& indices,
                            const Maybe<double>& frameRate = {}, Or<bool, true> looped = {}, double x = 0,
                            double y = 0);
    void remove(const std::string& name);
    void play(const std::string& name, bool force = false, bool reversed = false, int frame = 0);
    void pause() { paused = true; }
    void resume() { paused = false; }
    void update(double elapsed);
    void destroy() override;

    int set_curFrame(int value);
    bool get_isPlaying() const { return running() && !paused && !finished; }
    int get_length() const { return running() ? int(playing.frames.size()) : 0; }

    Watched<Maybe<std::string>, FlxAnim> curSymbol, lastPlayedAnim;
    Watched<bool, FlxAnim> finished;
    Watched<int, FlxAnim> curFrame;
    Function onComplete;

private:
    friend class FlxAnimate;
    struct Animation {
        std::string symbol;      // as it was asked for
        std::vector<int> wanted; // frames, all of them when empty
        std::optional<double> frameRate;
        bool looped = true;
        double x = 0, y = 0;
        // Known when it plays:
        int found = -1;
        std::vector<int> frames = {};
    };

    bool running() const { return bool(*curSymbol); }
    void load(TextureAtlas loaded);
    bool find(Animation& animation) const;
    void show(int frame);

    TextureAtlas atlas;
    std::map<std::string, Animation> animations;
    Animation playing;
    std::vector<TextureAtlas::Piece> pieces; // of the frame on show
    bool paused = false, reversed = false;
    double time = 0;
};

// A sprite that shows a figure from a texture atlas.
class FlxAnimate : public FlxSprite {
public:
    void construct(double x = 0, double y = 0, const Maybe<std::string>& path = {}, const Value& settings = {});
    // A folder, or a graphic with both texts. An error when nothing can be read.
    void loadAtlasEx(const Value& graphic, const Maybe<std::string>& spritemapText = {},
                     const Maybe<std::string>& animationText = {});
    void update(double elapsed) override;
    void draw() override;
    void destroy() override;

    Watched<Ref<FlxAnim>, FlxAnimate> anim{make<FlxAnim>()};
    bool showPivot = true; // a mark at the origin
    Value settings;

protected:
    void drawOn(FlxCamera& camera) override;
};
