/*
 * Handles one name per scan and leaves a call for the rest, since a macro can't expand within
 * itself.
 */
#pragma once

// FOR_EACH(macro, a, b, …) writes macro(a) macro(b) …, for up to 340 names.
#define FOR_EACH(macro, ...) __VA_OPT__(FOR_EACH_1(FOR_EACH_STEP(macro, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, first, ...) macro(first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_LATER(macro, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
// Supplies the parentheses one scan late, so FOR_EACH_AGAIN becomes a call only in the next.
#define FOR_EACH_LATER ()
#define FOR_EACH_1(...) FOR_EACH_2(FOR_EACH_2(FOR_EACH_2(FOR_EACH_2(__VA_ARGS__))))
#define FOR_EACH_2(...) FOR_EACH_3(FOR_EACH_3(FOR_EACH_3(FOR_EACH_3(__VA_ARGS__))))
#define FOR_EACH_3(...) FOR_EACH_4(FOR_EACH_4(FOR_EACH_4(FOR_EACH_4(__VA_ARGS__))))
#define FOR_EACH_4(...) FOR_EACH_5(FOR_EACH_5(FOR_EACH_5(FOR_EACH_5(__VA_ARGS__))))
#define FOR_EACH_5(...) __VA_ARGS__
