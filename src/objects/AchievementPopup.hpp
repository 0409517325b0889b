#pragma once

#include "engine/text/FlxText.hpp"
#include "engine/window/Graphics.hpp"

namespace objects {

// The notice of an unlocked achievement. It lies above the game, whatever screen comes and goes below it: drops in,
// stays for three seconds and rises out of sight.
class AchievementPopup : public Sprite {
public:
    void construct(const std::string& achievement = "", const Function& onFinish = {});
    void destroy() override;
    void __enterFrame(double milliseconds) override;

    void update(const Value& event = {});
    void onResize(const Value& event = {});
    void drawTextAt(const Ref<FlxText>& text, const std::string& shown, double x, double y);
    void deleteClonedBitmaps();

    double intendedY = 0; // before scaling; newer notices push it down
    double lastScale = 1;
    List<Ref<BitmapData>> bitmaps;
    double lerpTime = 0, countedTime = 0; // seconds
    double timePassed = -1;               // ms, at the last frame

private:
    void drawIcon(const std::string& achievement, const Ref<Record>& data);
    double scale() const;
};

} // namespace objects
