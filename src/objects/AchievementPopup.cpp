#include "objects/AchievementPopup.hpp"

CLASS(objects::AchievementPopup, "objects.AchievementPopup", Object) { MEMBERS(intendedY); }
