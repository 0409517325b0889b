#include "objects/NoteSplash.hpp"

#include "objects/Note.hpp"

namespace objects {

void NoteSplash::construct(double x, double y) { FlxSprite::construct(x, y); }
void NoteSplash::update(double elapsed) { FlxSprite::update(elapsed); }
void NoteSplash::destroy() { FlxSprite::destroy(); }
void NoteSplash::setupNoteSplash(double, double, int, const Ref<Note>&) {}
Ref<SplashConfigData> NoteSplash::loadAnims(const std::string&, const Maybe<std::string>&) { return {}; }
bool NoteSplash::addAnimAndCheck(const std::string&, const std::string&, Or<int, 24>, bool) { return false; }
Ref<SplashConfigData> NoteSplash::precacheConfig(const std::string&) { return {}; }
std::string NoteSplash::getSplashSkinPostfix() { return ""; }

} // namespace objects

CLASS(objects::SplashConfigData, "objects.SplashConfigData", Object) { MEMBERS(anim, minFps, maxFps, offsets); }

CLASS(objects::NoteSplash, "objects.NoteSplash", FlxSprite) {
    MEMBERS(rgbShader, idleAnim, _textureLoaded, _configLoaded, destroy, maxAnims, setupNoteSplash, loadAnims,
            addAnimAndCheck, update);
    STATICS(defaultNoteSplash, configs, getSplashSkinPostfix, precacheConfig, aliveTime, buggedKillTime);
}
