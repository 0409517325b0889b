/*
 * Lists keys and pad buttons as macros that expand a given three-argument macro once per row, so
 * that one table can feed an enum, a name lookup and a translation from SDL. Nothing separates the
 * expansions: the given macro brings its own comma or semicolon. SDL names are mere text until
 * then, so whoever uses the third argument needs SDL's header. Letters and digits have their ASCII
 * codes, such as 65 for A and 48 for ZERO. A code means something only together with its list: the
 * key A is 65, the pad's A is 0.
 */
#pragma once

// Keys and pad buttons: the name that scripts and settings know, the code that is saved in bindings, and what SDL calls
// it. A pad's sticks and triggers are buttons too, but SDL knows them as axes only.

// clang-format off
#define FOR_EACH_KEY(use)                                                                                              \
    use(A, 65, SDLK_a) use(B, 66, SDLK_b) use(C, 67, SDLK_c) use(D, 68, SDLK_d) use(E, 69, SDLK_e) use(F, 70, SDLK_f)  \
    use(G, 71, SDLK_g) use(H, 72, SDLK_h) use(I, 73, SDLK_i) use(J, 74, SDLK_j) use(K, 75, SDLK_k) use(L, 76, SDLK_l)  \
    use(M, 77, SDLK_m) use(N, 78, SDLK_n) use(O, 79, SDLK_o) use(P, 80, SDLK_p) use(Q, 81, SDLK_q) use(R, 82, SDLK_r)  \
    use(S, 83, SDLK_s) use(T, 84, SDLK_t) use(U, 85, SDLK_u) use(V, 86, SDLK_v) use(W, 87, SDLK_w) use(X, 88, SDLK_x)  \
    use(Y, 89, SDLK_y) use(Z, 90, SDLK_z) use(ZERO, 48, SDLK_0) use(ONE, 49, SDLK_1) use(TWO, 50, SDLK_2)              \
    use(THREE, 51, SDLK_3) use(FOUR, 52, SDLK_4) use(FIVE, 53, SDLK_5) use(SIX, 54, SDLK_6) use(SEVEN, 55, SDLK_7)     \
    use(EIGHT, 56, SDLK_8) use(NINE, 57, SDLK_9) use(F1, 112, SDLK_F1) use(F2, 113, SDLK_F2) use(F3, 114, SDLK_F3)     \
    use(F4, 115, SDLK_F4) use(F5, 116, SDLK_F5) use(F6, 117, SDLK_F6) use(F7, 118, SDLK_F7) use(F8, 119, SDLK_F8)      \
    use(F9, 120, SDLK_F9) use(F10, 121, SDLK_F10) use(F11, 122, SDLK_F11) use(F12, 123, SDLK_F12)                      \
    use(BACKSPACE, 8, SDLK_BACKSPACE) use(TAB, 9, SDLK_TAB) use(ENTER, 13, SDLK_RETURN) use(SHIFT, 16, SDLK_LSHIFT)    \
    use(CONTROL, 17, SDLK_LCTRL) use(ALT, 18, SDLK_LALT) use(CAPSLOCK, 20, SDLK_CAPSLOCK)                              \
    use(ESCAPE, 27, SDLK_ESCAPE) use(SPACE, 32, SDLK_SPACE) use(PAGEUP, 33, SDLK_PAGEUP)                               \
    use(PAGEDOWN, 34, SDLK_PAGEDOWN) use(END, 35, SDLK_END) use(HOME, 36, SDLK_HOME) use(LEFT, 37, SDLK_LEFT)          \
    use(UP, 38, SDLK_UP) use(RIGHT, 39, SDLK_RIGHT) use(DOWN, 40, SDLK_DOWN) use(INSERT, 45, SDLK_INSERT)              \
    use(DELETE, 46, SDLK_DELETE) use(PRINTSCREEN, 301, SDLK_PRINTSCREEN) use(NUMPADZERO, 96, SDLK_KP_0)                \
    use(NUMPADONE, 97, SDLK_KP_1) use(NUMPADTWO, 98, SDLK_KP_2) use(NUMPADTHREE, 99, SDLK_KP_3)                        \
    use(NUMPADFOUR, 100, SDLK_KP_4) use(NUMPADFIVE, 101, SDLK_KP_5) use(NUMPADSIX, 102, SDLK_KP_6)                     \
    use(NUMPADSEVEN, 103, SDLK_KP_7) use(NUMPADEIGHT, 104, SDLK_KP_8) use(NUMPADNINE, 105, SDLK_KP_9)                  \
    use(NUMPADMULTIPLY, 106, SDLK_KP_MULTIPLY) use(NUMPADPLUS, 107, SDLK_KP_PLUS)                                      \
    use(NUMPADMINUS, 109, SDLK_KP_MINUS) use(NUMPADPERIOD, 110, SDLK_KP_PERIOD) use(NUMPADSLASH, 111, SDLK_KP_DIVIDE)  \
    use(NUM_LOCK, 144, SDLK_NUMLOCKCLEAR) use(SCROLL_LOCK, 145, SDLK_SCROLLLOCK) use(SEMICOLON, 186, SDLK_SEMICOLON)   \
    use(PLUS, 187, SDLK_EQUALS) use(COMMA, 188, SDLK_COMMA) use(MINUS, 189, SDLK_MINUS) use(PERIOD, 190, SDLK_PERIOD)  \
    use(SLASH, 191, SDLK_SLASH) use(GRAVEACCENT, 192, SDLK_BACKQUOTE) use(LBRACKET, 219, SDLK_LEFTBRACKET)             \
    use(BACKSLASH, 220, SDLK_BACKSLASH) use(RBRACKET, 221, SDLK_RIGHTBRACKET) use(QUOTE, 222, SDLK_QUOTE)

// Bindings hold the second column, so a row may move but its number has to stay. It isn't SDL's
// number: LEFT_SHOULDER is 4 here and 9 in SDL, so neither can be cast to the other. From 15 on,
// each row has SDL_CONTROLLER_BUTTON_INVALID, so a search by SDL button must not take that value
// for a match. Numbers jump from 20 to 34 and can't index an array without gaps. Stick directions
// run up, right, down, left, 34 to 37 and 38 to 41, unlike the D-pad's up, down, left, right.
#define FOR_EACH_PAD_BUTTON(use)                                                                                       \
    use(A, 0, SDL_CONTROLLER_BUTTON_A) use(B, 1, SDL_CONTROLLER_BUTTON_B) use(X, 2, SDL_CONTROLLER_BUTTON_X)           \
    use(Y, 3, SDL_CONTROLLER_BUTTON_Y) use(LEFT_SHOULDER, 4, SDL_CONTROLLER_BUTTON_LEFTSHOULDER)                       \
    use(RIGHT_SHOULDER, 5, SDL_CONTROLLER_BUTTON_RIGHTSHOULDER) use(BACK, 6, SDL_CONTROLLER_BUTTON_BACK)               \
    use(START, 7, SDL_CONTROLLER_BUTTON_START) use(LEFT_STICK_CLICK, 8, SDL_CONTROLLER_BUTTON_LEFTSTICK)               \
    use(RIGHT_STICK_CLICK, 9, SDL_CONTROLLER_BUTTON_RIGHTSTICK) use(GUIDE, 10, SDL_CONTROLLER_BUTTON_GUIDE)            \
    use(DPAD_UP, 11, SDL_CONTROLLER_BUTTON_DPAD_UP) use(DPAD_DOWN, 12, SDL_CONTROLLER_BUTTON_DPAD_DOWN)                \
    use(DPAD_LEFT, 13, SDL_CONTROLLER_BUTTON_DPAD_LEFT) use(DPAD_RIGHT, 14, SDL_CONTROLLER_BUTTON_DPAD_RIGHT)          \
    use(LEFT_TRIGGER_BUTTON, 15, SDL_CONTROLLER_BUTTON_INVALID)                                                        \
    use(RIGHT_TRIGGER_BUTTON, 16, SDL_CONTROLLER_BUTTON_INVALID) use(LEFT_TRIGGER, 17, SDL_CONTROLLER_BUTTON_INVALID)  \
    use(RIGHT_TRIGGER, 18, SDL_CONTROLLER_BUTTON_INVALID) use(LEFT_ANALOG_STICK, 19, SDL_CONTROLLER_BUTTON_INVALID)    \
    use(RIGHT_ANALOG_STICK, 20, SDL_CONTROLLER_BUTTON_INVALID)                                                         \
    use(LEFT_STICK_DIGITAL_UP, 34, SDL_CONTROLLER_BUTTON_INVALID)                                                      \
    use(LEFT_STICK_DIGITAL_RIGHT, 35, SDL_CONTROLLER_BUTTON_INVALID)                                                   \
    use(LEFT_STICK_DIGITAL_DOWN, 36, SDL_CONTROLLER_BUTTON_INVALID)                                                    \
    use(LEFT_STICK_DIGITAL_LEFT, 37, SDL_CONTROLLER_BUTTON_INVALID)                                                    \
    use(RIGHT_STICK_DIGITAL_UP, 38, SDL_CONTROLLER_BUTTON_INVALID)                                                     \
    use(RIGHT_STICK_DIGITAL_RIGHT, 39, SDL_CONTROLLER_BUTTON_INVALID)                                                  \
    use(RIGHT_STICK_DIGITAL_DOWN, 40, SDL_CONTROLLER_BUTTON_INVALID)                                                   \
    use(RIGHT_STICK_DIGITAL_LEFT, 41, SDL_CONTROLLER_BUTTON_INVALID)
// clang-format on
