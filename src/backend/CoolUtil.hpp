#pragma once

#include "core/Class.hpp"

class FlxSprite;
class FlxText;

namespace backend {

// Small helpers that scripts use, too.
class CoolUtil {
public:
    static double quantize(double value, double snap);
    static std::string capitalize(const std::string& text);
    static int colorFromString(const std::string& text);
    static List<std::string> coolTextFile(const std::string& path);
    static List<std::string> listFromString(const std::string& text);
    static double floorDecimal(double value, int decimals);
    static List<int> numberArray(int max, int min = 0);
    static int dominantColor(const Ref<FlxSprite>& sprite); // of its picture, outlines only when there is nothing else
    static void browserLoad(const std::string& site);
    static void openFolder(const std::string& folder, bool absolute = false);
    static std::string getSavePath();
    // How much a picture made for 1280 x 720 has to grow to fill the screen, which may be higher or wider.
    static double screenGrowth();
    static void setTextBorderFromString(const Ref<FlxText>& text, const std::string& border);
};

} // namespace backend
