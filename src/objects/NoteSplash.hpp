#pragma once

#include "objects/PixelSplashShader.hpp"

namespace objects {

class Note;

// What the text file beside a splash atlas says.
class SplashConfigData : public Object {
public:
    std::string anim; // the prefix of its frames
    Maybe<int> minFps, maxFps;
    List<List<double>> offsets; // x and y, lane by lane through the first variant, then the second …
};

} // namespace objects

template <> struct Convert<Ref<objects::SplashConfigData>> {
    static Value from(const Ref<objects::SplashConfigData>& data) { return Value(Kind::Object, data.get()); }
    static Ref<objects::SplashConfigData> to(const Value& value);
    static bool fits(const Value& value) { return bool(to(value)); }
};

namespace objects {

// The burst over a receptor after a good hit. It is used again once its animation is over.
class NoteSplash : public FlxSprite {
public:
    void construct(double x = 0, double y = 0);
    void update(double elapsed) override;
    void destroy() override;

    void setupNoteSplash(double x, double y, int lane = 0, const Ref<Note>& note = {});
    Ref<SplashConfigData> loadAnims(const std::string& skin, const std::string& prefix = "");
    bool addAnimAndCheck(const std::string& name, const std::string& prefix, Or<int, 24> frameRate = {},
                         bool looped = false);

    Always<PixelSplashShaderRef> rgbShader;
    Ref<PixelSplashShaderRef> set_rgbShader(const Value& value);
    Maybe<std::string> idleAnim, _textureLoaded, _configLoaded;
    int maxAnims = 2; // variants that every lane has

    static Ref<NoteSplash> unseen(); // draws the song's picture before the first hit needs it
    static Ref<SplashConfigData> precacheConfig(const std::string& skin);
    static std::string getSplashSkinPostfix();

    static inline std::string defaultNoteSplash = "noteSplashes/noteSplashes";
    static inline Map<Ref<SplashConfigData>> configs;
    static inline double aliveTime = 0, buggedKillTime = 0.5; // seconds, one count for all

private:
    bool addVariant(const std::string& prefix, const std::string& variant);
    static Ref<shaders::RGBPalette> paletteFor(int lane, const Ref<Note>& note);

    Ref<SplashConfigData> config; // of the skin it has loaded
};

} // namespace objects
