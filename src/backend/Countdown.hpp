/*
 * The five stages of a countdown in order, numbered from 0.
 */
#pragma once

#include "core/Class.hpp"

namespace backend {

enum class Countdown { THREE, TWO, ONE, GO, START };

} // namespace backend
