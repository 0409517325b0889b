#pragma once

#include "core/Class.hpp"

namespace objects {

class AchievementPopup : public Object {
public:
    void construct(const std::string& /*achievement*/ = "", const Function& /*onFinish*/ = {}) {}
    double intendedY = 0;
};

} // namespace objects
