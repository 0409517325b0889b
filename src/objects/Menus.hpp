#pragma once

#include "engine/objects/FlxSprite.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTween.hpp"
#include "objects/Alphabet.hpp"

// What the menus and their dialogs have in common.
namespace objects::menus {

constexpr double unchosen = 0.6; // the alpha of what isn't chosen, and of what lies over a screen

// Past either end comes the other one, however large the step was.
int wrapped(int index, size_t count);

// Counts the time for which a key is held, and returns how much of this frame it acts: all of it after half a second.
double heldFor(double& holdTime, double elapsed);
// The same for whole steps, ten a second.
int repeatsOf(double& holdTime, double elapsed);

void playSound(const char* name, double volume = 1);

// A picture that fills the screen, in the given tint.
Ref<FlxSprite> background(const char* picture = "menuDesat", int color = int(0xFFFFFFFF));
// Turns the background of a screen to another colour within a second.
template <class Screen> void tint(Screen* screen, int color) {
    if (screen->colorTween) screen->colorTween->cancel();
    screen->colorTween = FlxTween::color(screen->bg, 1, screen->bg->color, color,
                                         {.onComplete = [self = Ref(screen)] { self->colorTween = nullptr; }});
}
// Something black and see-through that words can be read on.
Ref<FlxSprite> shade(double x, double y, int width, int height, double alpha = unchosen);
// The same over the whole screen, wherever the camera looks.
Ref<FlxSprite> veil(double alpha = unchosen);

// White text in the game's font. A width of 0 fits the text.
Ref<FlxText> text(double x, double y, double width, int size, const std::string& alignment = "left",
                  const std::string& words = "");
// The same with a black outline, fixed to the screen.
Ref<FlxText> outlined(double x, double y, double width, int size, const std::string& alignment = "center",
                      const std::string& words = "", double border = 1);

// Large letters in the middle, or so far from it.
Ref<Alphabet> word(const std::string& word, double y, double shift = 0);

// A sprite with the frames of that atlas.
Ref<FlxSprite> animated(double x, double y, const std::string& atlas);

// Such an image of words, or where it is missing the words themselves, no wider than that: what a sprite can load.
Value lettering(const std::string& image, const std::string& words, double width);

// Gives a screen the place where it says what can't be loaded.
template <class Screen> void addErrorPanel(Screen* screen) {
    screen->add(screen->missingTextBG = veil());
    screen->add(screen->missingText = outlined(50, 0, FlxG::width - 100, 24));
    screen->missingTextBG->visible = screen->missingText->visible = false;
}
void showError(const std::string& kind, const std::string& reason, const Ref<FlxText>& text,
               const Ref<FlxSprite>& veil = {});
void explainChart(const std::string& error, const Ref<FlxText>& text, const Ref<FlxSprite>& veil = {});

} // namespace objects::menus
