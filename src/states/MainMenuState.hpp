#pragma once

#include <string>

namespace states {

class MainMenuState {
public:
    static inline std::string vexilEngineVersion = "0.7.3";
};

} // namespace states
