#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

// What the software renderer still holds at the end isn't ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libLLVM\n"; }
