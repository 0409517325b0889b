#pragma once

// Precompiled for the engine and the machine below it.
#include "core/core.hpp"

#include <SDL.h>
#include <atomic>
#include <thread>
