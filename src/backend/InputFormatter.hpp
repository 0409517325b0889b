#pragma once

#include "core/Class.hpp"

namespace backend {

// Short labels for keys and gamepad buttons; those of the pad in use.
class InputFormatter {
public:
    static std::string getKeyName(int key);
    static std::string getGamepadName(int button);
};

} // namespace backend
