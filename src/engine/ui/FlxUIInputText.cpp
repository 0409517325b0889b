/*
 * Edits one line of UTF-8 text with keyboard, pointer and clipboard. `anchor` and `caret` are byte
 * offsets that bound the selection; `select` sets both, moves them to whole characters and calls
 * `show`, which scrolls the letters. Typing, deleting and pasting go through `replace` and then
 * `edited`, which tells the screen and the callback; `set_text` tells neither. `letters` shows a
 * copy of the text with control characters replaced byte for byte, so offsets suit both.
 */
#include "engine/ui/FlxUIInputText.hpp"

#include "core/Utf16.hpp"
#include "engine/input/FlxKeyboard.hpp"
#include "engine/window/Clipboard.hpp"
#include "platform/Machine.hpp"

#include <cmath>

namespace {
constexpr double margin = 4;        // before the first letter
constexpr double doubleClick = 0.4; // seconds

// Steps back over continuation bytes (10xxxxxx) to the start of a character: in "aé", whose bytes
// are 61 C3 A9, from 3 to 1.
size_t before(const std::string& text, size_t at) {
    while (at > 0 && (text[--at] & 0xC0) == 0x80) {}
    return at;
}

size_t after(const std::string& text, size_t at) {
    // This may read the byte at `size()`, which is 0 in a std::string and ends the loop.
    while (at < text.size() && (text[++at] & 0xC0) == 0x80) {}
    return std::min(at, text.size());
}

bool isControl(char letter) { return uint8_t(letter) < ' '; }

// Bytes above 127 count as letters, so no word ends inside a character. The cast is needed because
// `isalnum` doesn't take negative values.
bool isInWord(char letter) { return std::isalnum(uint8_t(letter)) || letter == '_' || letter & 0x80; }

// Skips the gap and then the word: in "one two" from 7 to 4, and from 4 to 0.
size_t wordBefore(const std::string& text, size_t at) {
    while (at > 0 && !isInWord(text[at - 1])) --at;
    while (at > 0 && isInWord(text[at - 1])) --at;
    return at;
}

size_t wordAfter(const std::string& text, size_t at) {
    while (at < text.size() && !isInWord(text[at])) ++at;
    while (at < text.size() && isInWord(text[at])) ++at;
    return at;
}
} // namespace

void FlxUIInputText::construct(double atX, double atY, int newWidth, const std::string& newText, Or<int, 8> size) {
    // The default size 8 is measured as 10: that makes a line of 12, a field 16 high and letters
    // placed at 1.
    const double em = std::max<int>(size, 10), line = std::ceil(em * 1.2);
    Widget::construct(atX, atY, newWidth, int(line) + 4);
    letters = make<FlxText>(2, std::round((line + 4 + em * 0.714) / 2) - std::round(em * 0.9) - 2, 0, "", size);
    letters->set_color(int(0xFF000000) | paint::INK);
    add(letters);
    set_text(newText);
}

void FlxUIInputText::destroy() {
    callback = nullptr;
    Widget::destroy();
}

void FlxUIInputText::update(double elapsed) {
    Widget::update(elapsed);
    blinking += elapsed;
}

std::string FlxUIInputText::set_text(const std::string& value) {
    // An equal text leaves caret and selection alone; another one drops the selection and keeps
    // the caret within its length.
    if (value == *text) return value;
    text = value;
    select(caret, caret);
    return value;
}

bool FlxUIInputText::set_hasFocus(bool value) {
    if (value) Focus::give(this);
    else if (get_hasFocus()) Focus::give(nullptr);
    show();
    return value;
}

void FlxUIInputText::leave() { select(caret, caret); }

int FlxUIInputText::get_caretIndex() const { return int(Utf16(*text).unitOf(caret)); }

int FlxUIInputText::set_caretIndex(int value) {
    const size_t offset = Utf16(*text).offsetOf(size_t(std::max(value, 0)));
    select(offset, offset);
    return get_caretIndex();
}

void FlxUIInputText::select(size_t from, size_t to) {
    // Going on and back again finds the start of the character an offset lies in: 2 in "aé" leads
    // to 3 and then to 1. At the end this would give the start of the last character, so that case
    // is handled apart.
    const auto whole = [&](size_t offset) { return before(*text, after(*text, std::min(offset, text->size()))); };
    anchor = from < text->size() ? whole(from) : text->size();
    caret = to < text->size() ? whole(to) : text->size();
    show();
}

// With the keyboard the part round the caret is in view.
void FlxUIInputText::show() {
    std::string line = *text;
    std::ranges::replace_if(line, isControl, ' ');
    letters->set_text(line);
    blinking = 0;
    const double room = get_width() - 2 * margin, start = letters->placeOf(0).x;
    const double at = letters->placeOf(caret).x - start, end = letters->placeOf(line.size()).x - start;
    // With the focus it scrolls just far enough: if the room is 100, the caret at 150 and the text
    // 200 long, `scrolled` goes from 0 to 50.
    if (!get_hasFocus()) scrolled = showsEnd ? std::max(0.0, end - room) : 0;
    else scrolled = std::clamp(std::clamp(scrolled, at - room, at), 0.0, std::max(0.0, end - room));
    letters->set_x(x + 2 - scrolled);
    letters->set_clipRect(end > room ? make<FlxRect>(scrolled, 0, get_width() - 4, get_height()) : nullptr);
}

size_t FlxUIInputText::offsetAt(double place) const {
    const double inText = place - 2 + scrolled;
    const size_t letter = letters->letterAt(inText, margin), next = after(*text, letter);
    const double middle = (letters->placeOf(letter).x + letters->placeOf(next).x) / 2;
    return inText < middle ? letter : next;
}

void FlxUIInputText::press(double place, double, bool shift) {
    const size_t offset = offsetAt(place);
    const double now = platform::Machine::current().seconds();
    // Worked out before `moveTo`, as it compares with the caret that the last press left.
    wordTaken = get_hasFocus() && now - lastPress < doubleClick && offset == caret;
    lastPress = now;
    if (!get_hasFocus()) Focus::give(this);
    if (!wordTaken) return moveTo(offset, shift);
    size_t from = offset, to = offset;
    while (from > 0 && isInWord((*text)[from - 1])) --from;
    while (to < text->size() && isInWord((*text)[to])) ++to;
    select(from, to);
}

void FlxUIInputText::drag(double place, double) {
    // Moving the pointer a little after a double click mustn't undo the selection of the word.
    if (!wordTaken) moveTo(offsetAt(place), true);
}

void FlxUIInputText::moveTo(size_t offset, bool selecting) { select(selecting ? anchor : offset, offset); }

void FlxUIInputText::type(const platform::InputEvent& event, bool shift, bool control) {
    const std::string line = *text;
    const Range range = selected();
    const bool isEmpty = range.from == range.to;
    if (event.kind == platform::InputEvent::Kind::Text) return replace(range, accepted(event.text), "input");
    const size_t left = control ? wordBefore(line, caret) : before(line, caret);
    const size_t right = control ? wordAfter(line, caret) : after(line, caret);
    switch (event.code) {
    case FlxKey::LEFT:
        // Without shift, a selection collapses to its start instead of moving the caret on by a
        // letter.
        return moveTo(isEmpty || shift ? left : range.from, shift);
    case FlxKey::RIGHT:
        return moveTo(isEmpty || shift ? right : range.to, shift);
    case FlxKey::HOME:
        return moveTo(0, shift);
    case FlxKey::END:
        return moveTo(line.size(), shift);
    case FlxKey::BACKSPACE:
        return replace(isEmpty ? Range{left, caret} : range, "", "delete");
    case FlxKey::DELETE:
        return replace(isEmpty ? Range{caret, right} : range, "", "delete");
    case FlxKey::ENTER:
        return edited("enter");
    }
    if (!control) return;
    switch (event.code) {
    case FlxKey::A:
        return select(0, line.size());
    case FlxKey::C:
        return copy();
    case FlxKey::X:
        copy();
        return replace(range, "", "cut");
    case FlxKey::V:
        if (const auto copied = Clipboard::get_text()) replace(range, accepted(*copied), "paste");
    }
}

void FlxUIInputText::copy() const {
    const auto [from, to] = selected();
    if (from < to) Clipboard::set_text(text->substr(from, to - from));
}

std::string FlxUIInputText::accepted(const std::string& typed) const {
    // "a\nb\r\n" becomes "a b". With nothing but line ends, npos + 1 is 0 and an empty string is
    // left.
    std::string line = typed.substr(0, typed.find_last_not_of("\r\n") + 1);
    std::ranges::replace_if(line, isControl, ' ');
    return line;
}

void FlxUIInputText::replace(Range range, const std::string& by, const std::string& action) {
    // With nothing to remove or add, as for Delete at the end of the text, no edit is reported.
    if (range.from == range.to && by.empty()) return;
    text = text->substr(0, range.from) + by + text->substr(range.to);
    select(range.from + by.size(), range.from + by.size());
    edited(action);
}

void FlxUIInputText::edited(const std::string& action) {
    if (action != "enter") tellScreen("change_input_text", text);
    if (const Function call = callback) call(text, action);
}

void FlxUIInputText::paint(Painter& painter) {
    const bool writing = get_hasFocus();
    const paint::Box box = painter.at(0, 0, get_width(), get_height());
    if (writing && corners == paint::All) painter.ring(box, 2);
    painter.paper(box, writing ? paint::State::Rest : state(), writing ? paint::WHITE : paint::PAPER, corners);
    if (!writing) return;
    // Clamped to the field, so a selection that goes on out of view ends at the edge.
    const auto place = [&](size_t offset) {
        return std::clamp(letters->placeOf(offset).x + 2 - scrolled, 2.0, get_width() - 2);
    };
    const auto [from, to] = selected();
    painter.fill(painter.at(place(from), 2, place(to) - place(from), get_height() - 4), paint::GOLD);
    // The caret is visible in the first half of each second; `show` restarts the count, so it can
    // be seen right after it moves.
    if (std::fmod(blinking, 1) < 0.5) painter.fill(painter.at(place(caret), 2, 1, get_height() - 4), paint::CARET);
}

CLASS(FlxUIInputText, "flixel.addons.ui.FlxUIInputText", FlxSpriteGroup) {
    MEMBERS(name, text, hasFocus, caretIndex, callback);
}
