/*
 * Types a text out letter by letter. resetText stores the whole text and shows none of it, start
 * sets the pace, and each update turns the elapsed time into further bytes, which show hands to
 * the text, until the whole text stands and onComplete is called.
 */
#include "core/Utf16.hpp"
#include "engine/FlxG.hpp"
#include "engine/text/FlxText.hpp"

void FlxTypeText::construct(double atX, double atY, int width, const std::string& newText, Or<int, 8> newSize) {
    FlxText::construct(atX, atY, width, "", newSize);
    resetText(newText);
}

void FlxTypeText::resetText(const std::string& newText) {
    whole = newText;
    typing = skipping = false;
    passed = 0;
    show(0);
}

void FlxTypeText::start(Or<double, 0.04> newDelay, bool forceRestart) {
    if (typing && !forceRestart) return;
    delay = newDelay;
    if (forceRestart || shown >= whole.size()) show(0);
    passed = 0;
    typing = true;
}

// Up to that many bytes of the text; a letter of several bytes isn't cut.
void FlxTypeText::show(size_t bytes) {
    shown = std::min(bytes, whole.size());
    while (shown < whole.size() && (whole[shown] & 0xC0) == 0x80) ++shown;
    set_text(whole.substr(0, shown));
}

void FlxTypeText::update(double elapsed) {
    FlxText::update(elapsed);
    if (!typing) return;
    passed += elapsed;
    size_t next = shown;
    // Each letter costs one delay and the rest stays in passed: with a delay of 0.04 and 0.1
    // passed, two letters appear and 0.02 remains. A delay of 0 shows everything at once.
    for (; next < whole.size() && passed >= delay && !skipping; passed -= delay) do
            ++next;
        while (next < whole.size() && (whole[next] & 0xC0) == 0x80);
    if (std::exchange(skipping, false)) next = whole.size();
    if (next != shown) {
        show(next);
        if (const auto sound = sounds ? FlxG::random->getObject(List<Value>(sounds.data)).to<Ref<FlxSound>>() : nullptr)
            sound->play(true);
    }
    if (shown < whole.size()) return;
    typing = false;
    // typing is already false and the function copied, so it may call start or replace onComplete.
    if (const Function done = onComplete) done();
}

void FlxTypeText::destroy() {
    typing = false;
    sounds = List<Ref<FlxSound>>(Null());
    onComplete = nullptr;
    FlxText::destroy();
}

CLASS(FlxTypeText, "flixel.addons.text.FlxTypeText", FlxText) { MEMBERS(sounds, onComplete, resetText, start, skip); }
