#pragma once

// All of core in one header, precompiled for everybody.
#include "core/Class.hpp"
