/*
 * Plays a dialogue from a record of lines. construct() loads the sounds ahead, stacks veil,
 * portraits, bubble and text, and shows the first line. From then on update() leads to talk() or,
 * once dialogueEnded is set, to leave(). A press of ACCEPT first completes the text that is being
 * typed and only then asks for the next line; when none is left, close() starts the way out.
 * leave() waits until bubble and veil are both gone, after which finish() clears the portraits and
 * calls finishThing.
 */
#include "cutscenes/DialogueBoxVexil.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "cutscenes/DialogueCharacter.hpp"
#include "engine/window/Assets.hpp"
#include "objects/TypedAlphabet.hpp"

#include <cmath>

namespace cutscenes {

using backend::Paths;

namespace {
constexpr std::string_view openSuffix = "Open"; // behind a kind of bubble: how it opens

// The kind of bubble that the animation shows or opens.
std::string withoutOpen(std::string animation) {
    // Only a name with the suffix is cut: "angryOpen" gives "angry", while "normal" stays. So it
    // works for a bubble that is still opening as well as for one that is open.
    if (animation.ends_with(openSuffix)) animation.resize(animation.size() - openSuffix.size());
    return animation;
}

std::string nameOf(const Maybe<std::string>& portrait) {
    return portrait.value_or(DialogueCharacter::DEFAULT_CHARACTER);
}

// Laid out for 1280 x 720; on a higher screen it keeps to the lower edge, on a wider one all is wider but the speakers.
double stretch() { return FlxG::width / 1280.0; }
int lowered() { return FlxG::height - 720; }

enum class Side { Left, Center, Right };

// Any text but "center" and "right" counts as left.
Side sideOf(const DialogueCharacter& portrait) {
    const std::string side = portrait.jsonFile.dialogue_pos();
    return side == "center" ? Side::Center : side == "right" ? Side::Right : Side::Left;
}
} // namespace

// The defaults go into the record, where the accessors find them afterwards. NaN as the fallback
// tells a missing speed from a written 0: the 0 stays, the missing one becomes 0.05.
void DialogueLine::fillIn() const {
    if (text().empty()) set("text", " ");
    if (boxState().empty()) set("boxState", "normal");
    if (std::isnan(get("speed", NAN))) set("speed", 0.05);
}

// A name of nothing but blanks counts as none; any other is returned untrimmed.
std::string DialogueLine::sound() const {
    const std::string name = get<std::string>("sound");
    return trim(name).empty() ? "dialogue" : name;
}

Ref<Record> DialogueBoxVexil::parseDialogue(const std::string& path) {
    return json::parse(Assets::getText(path)).to<Ref<Record>>();
}

DialogueBoxVexil::DialogueBoxVexil() = default;
DialogueBoxVexil::~DialogueBoxVexil() = default;

void DialogueBoxVexil::construct(const Ref<Record>& newDialogue, const std::string& song) {
    FlxTypedSpriteGroup::construct();
    scrollFactor->set();
    for (const std::string& sound : {std::string("dialogue"), closeSound}) Paths::sound(sound); // loads them ahead
    if (!song.empty()) {
        // Starts at volume 0, because fadeIn() raises it over the next two seconds.
        FlxG::sound->playMusic(Paths::music(song), 0.0);
        FlxG::sound->music->fadeIn(2);
    }
    dialogueList = newDialogue;
    for (const DialogueLine& line : lines())
        if (line) Paths::sound(line.sound());
    // What is added later is drawn above, hence veil, portraits, bubble, text. startNextDialog()
    // comes last since it uses all of them; without a line to show it closes the dialogue at once.
    addVeil();
    spawnCharacters();
    box = makeBubble();
    box->visible = false;
    add(box);
    daText = makeText();
    add(daText);
    startNextDialog();
}

void DialogueBoxVexil::addVeil() {
    // Reaches past every edge: at 1280 x 720 it spans from -500 to 2060 across and to 940 down.
    bgFade = make<FlxSprite>(-500, -500)->makeGraphic(FlxG::width * 2, FlxG::height * 2);
    bgFade->set_alpha(0);
    add(bgFade);
}

Ref<FlxSprite> DialogueBoxVexil::makeBubble() {
    constexpr double middle = 660;
    // Moves the point that lies at 660 in the layout in proportion to the width. At 1600 the
    // stretch is 1.25 and x becomes 70 + 660 * 0.25 = 235, so that point goes from 660 to 825,
    // which is 660 * 1.25.
    const auto box = make<FlxSprite>(70 + middle * (stretch() - 1), 370 + lowered());
    box->antialiasing = backend::ClientPrefs::data->antialiasing;
    box->set_frames(Paths::getSparrowAtlas("speech_bubble"));
    // showBubble(), talk() and close() put these names together from "center-", the kind and
    // "Open". A new kind therefore needs a looping animation under its own name and an opening
    // that runs once, both for the sides and for the centre.
    constexpr std::tuple<const char*, const char*, bool> animations[] = {
        {"normal", "speech bubble normal", true},
        {"normalOpen", "Speech Bubble Normal Open", false},
        {"angry", "AHH speech bubble", true},
        {"angryOpen", "speech bubble loud open", false},
        {"center", "speech bubble middle", true},
        {"center-normal", "speech bubble middle", true},
        {"center-normalOpen", "Speech Bubble Middle Open", false},
        {"center-angry", "AHH Speech Bubble middle", true},
        {"center-angryOpen", "speech bubble Middle loud open", false},
    };
    for (const auto& [name, prefix, loops] : animations) box->animation->addByPrefix(name, prefix, 24, loops);
    box->animation->play("normal", true);
    box->scrollFactor->set();
    // The height follows the width here. Only the x scale is stretched afterwards, so a wide
    // screen makes the bubble wider but not higher.
    box->setGraphicSize(int(box->width * 0.9));
    box->scale->set_x(box->scale->x * stretch());
    box->updateHitbox();
    return box;
}

Ref<objects::TypedAlphabet> DialogueBoxVexil::makeText() {
    return make<objects::TypedAlphabet>(DEFAULT_TEXT_X * stretch(), DEFAULT_TEXT_Y + lowered());
}

List<DialogueLine> DialogueBoxVexil::lines() const {
    return backend::Fields(dialogueList).get<List<DialogueLine>>("dialogue");
}

void DialogueBoxVexil::spawnCharacters() {
    // The const holds for the handle only; the list behind it still grows. Portraits are made in
    // the order of their first line, one for each name.
    const List<std::string> names;
    for (const DialogueLine& line : lines()) {
        if (!line || names.contains(nameOf(line.portrait()))) continue;
        names.push(nameOf(line.portrait()));
        addPortrait(names.back());
    }
}

// The order matters: place() finds the resting place, startingPos keeps it, and only then is the
// portrait moved off the screen. A centred one waits below the lower edge and keeps its y, the
// others wait at the side and keep their x.
void DialogueBoxVexil::addPortrait(const std::string& name) {
    const auto portrait = make<DialogueCharacter>(0, 0, name);
    place(portrait);
    portrait->set_alpha(0.00001);
    add(portrait);
    arrayCharacters.push(portrait);
    if (sideOf(*portrait) == Side::Center) {
        portrait->startingPos = portrait->y;
        portrait->set_y(FlxG::height + 50 + portrait->jsonFile.position()[1]);
    } else {
        portrait->startingPos = portrait->x;
        portrait->set_x(portrait->x + wayOut(*portrait));
    }
}

void DialogueBoxVexil::place(const Ref<DialogueCharacter>& portrait) {
    const DialogueCharacterFile& file = portrait->jsonFile;
    portrait->setGraphicSize(toInt(DialogueCharacter::DEFAULT_SCALE * portrait->width * file.scale()));
    portrait->updateHitbox();
    const Side side = sideOf(*portrait);
    const double half = portrait->width / 2;
    const double middle = side == Side::Left    ? LEFT_CHAR_X + half
                          : side == Side::Right ? 1280 + RIGHT_CHAR_X - half
                                                : 640;
    // The middle of the portrait is stretched, not its size. With a half width of 200 and no
    // shift, a left one has its middle at -60 + 200 = 140 and x = -60; at a width of 1600 the
    // middle is at 175 and x = -25.
    const List<double> shift = file.position();
    portrait->setPosition((middle + shift[0]) * stretch() - half, DEFAULT_CHAR_Y + lowered() + shift[1]);
}

// The way from the resting place to the waiting place: with offsetPos at -600 a left portrait goes
// 600 to the left, a right one 600 to the right, a centred one a screen's height down.
double DialogueBoxVexil::wayOut(const DialogueCharacter& portrait) const {
    const Side side = sideOf(portrait);
    return side == Side::Left ? offsetPos : side == Side::Right ? -offsetPos : FlxG::height;
}

// Skips empty entries of the list. A currentText past the end closes the dialogue, and so does a
// negative one, since it turns into a huge size_t.
void DialogueBoxVexil::startNextDialog() {
    const List<DialogueLine> all = lines();
    while (size_t(currentText) < all.size() && !all[size_t(currentText)]) ++currentText;
    if (size_t(currentText) >= all.size()) return close();

    const DialogueLine line = all[size_t(currentText)];
    line.fillIn();
    const int speaker = speakerOf(line);
    // A kind that textBoxTypes doesn't list falls back to its first entry, so that list must not
    // be empty.
    showBubble(speaker, textBoxTypes.contains(line.boxState()) ? line.boxState() : textBoxTypes[0]);
    write(daText, line.text());
    daText->set_y(daText->y + y); // a script may have moved the whole
    daText->delay = line.speed();
    daText->sound = line.sound();
    const auto portrait = arrayCharacters[size_t(speaker)];
    // talkAt() changes the animation that is playing, so it has to follow playAnim().
    portrait->playAnim(line.expression());
    portrait->talkAt(line.speed());
    // Advanced before the callback, which thus sees the index of the following entry.
    ++currentText;
    if (nextDialogueThing) nextDialogueThing();
}

// Without a match the first portrait speaks. That index is valid because spawnCharacters() makes
// at least one portrait when there is a line.
int DialogueBoxVexil::speakerOf(const DialogueLine& line) const {
    for (size_t i = 0; i < arrayCharacters.size(); ++i)
        if (arrayCharacters[i]->curCharacter == nameOf(line.portrait())) return int(i);
    return 0;
}

void DialogueBoxVexil::showBubble(int speaker, const std::string& kind) {
    const Side side = sideOf(*arrayCharacters[size_t(speaker)]);
    const std::string name = (side == Side::Center ? "center-" : "") + kind;
    box->visible = true;
    // Only a change of speaker plays the opening; the same speaker with another kind switches
    // straight to its loop. flipX must be set before updateBoxOffsets(), which reads it.
    if (speaker != lastCharacter) {
        box->flipX = side == Side::Left;
        box->animation->play(name + std::string(openSuffix), true);
        updateBoxOffsets(box);
    } else if (kind != lastBoxType) {
        box->animation->play(name, true);
        updateBoxOffsets(box);
    }
    lastCharacter = speaker;
    lastBoxType = kind;
}

bool DialogueBoxVexil::write(const Ref<objects::TypedAlphabet>& text, const std::string& words) {
    constexpr double usual = 0.7, least = 0.3, room = 2.4; // rows of full size
    // The text is set anew at each scale, so that the rows are counted for that scale. Three rows
    // at 0.7 take 2.1 and fit; four take 2.8 and call for a smaller scale.
    const auto fits = [&](double scale) {
        text->setScale(scale);
        text->set_text(words);
        return text->rows * scale <= room;
    };
    double scale = usual;
    while (!fits(scale) && scale > least) scale -= 0.05;
    // The lift shrinks with the letters: three rows at 0.7 begin 24 higher, at a scale of 0.35 it
    // would be 12.
    const double higher = text->rows > 2 ? LONG_TEXT_ADD * scale / usual : 0;
    text->set_y(DEFAULT_TEXT_Y + lowered() - higher);
    return text->rows * scale <= room;
}

void DialogueBoxVexil::updateBoxOffsets(const Ref<FlxSprite>& bubble) {
    // Has to come first, because updateHitbox() sets an offset of its own that the values below
    // replace.
    bubble->updateHitbox();
    const std::string name = bubble->animation->curAnim ? *bubble->animation->curAnim->name : "";
    if (name.starts_with("angry")) bubble->offset->set(50, 65);
    else if (name.starts_with("center-angry")) bubble->offset->set(50, 30);
    else bubble->offset->set(10, 0);
    // A bubble that isn't flipped gets 10 more in y: "angry" ends at 50, 75 instead of 50, 65.
    if (!bubble->flipX) bubble->offset->set_y(bubble->offset->y + 10);
}

void DialogueBoxVexil::update(double elapsed) {
    // The flag is used up by the first update, in which only the members of the group move on.
    if (!std::exchange(ignoreThisFrame, false)) dialogueEnded ? leave(elapsed) : talk(elapsed);
    FlxTypedSpriteGroup::update(elapsed);
}

void DialogueBoxVexil::talk(double elapsed) {
    // Half an alpha a second, so the veil reaches its 0.5 after one second.
    bgFade->set_alpha(std::min(bgFade->alpha + 0.5 * elapsed, 0.5));
    if (backend::Controls::instance->get_ACCEPT()) goOn();
    else if (const auto speaker = arrayCharacters[size_t(lastCharacter)]) speaker->moveLips(daText->finishedText);
    // An opening that has run out gives way to the loop of its kind, such as "normalOpen" to
    // "normal".
    if (const Ref<FlxAnimation> shown = box->animation->curAnim; shown && shown->finished) {
        box->animation->play(withoutOpen(shown->name), true);
        updateBoxOffsets(box);
    }
    movePortraits(elapsed);
}

// The sound plays for either kind of press, also for the one that closes the dialogue.
void DialogueBoxVexil::goOn() {
    if (daText->finishedText) startNextDialog();
    else {
        daText->finishText();
        if (skipDialogueThing) skipDialogueThing();
    }
    FlxG::sound->play(Paths::sound(closeSound), closeVolume);
}

// Who speaks comes in, the others go.
void DialogueBoxVexil::movePortraits(double elapsed) {
    // At 60 frames a second a step is about 67 pixels, so the 600 from the side take some nine
    // frames. Fading over the full range takes a third of a second, at the end a tenth.
    const double step = scrollSpeed * elapsed, fading = (dialogueEnded ? 10 : 3) * elapsed;
    for (size_t i = 0; i < arrayCharacters.size(); ++i) {
        const auto portrait = arrayCharacters[i];
        const bool speaks = !dialogueEnded && int(i) == lastCharacter;
        const double goal = portrait->startingPos + (speaks ? 0 : wayOut(*portrait));
        // The clamp lets a portrait land exactly on its goal, however long the frame was.
        const auto approach = [&](double from) { return from + std::clamp(goal - from, -step, step); };
        if (sideOf(*portrait) == Side::Center) portrait->set_y(approach(portrait->y));
        else portrait->set_x(approach(portrait->x));
        portrait->set_alpha(std::clamp(portrait->alpha + (speaks ? fading : -fading), 0.00001, 1.0));
    }
}

// The bubble opens backwards.
void DialogueBoxVexil::close() {
    // From the next update on, leave() is called instead of talk(), which would still use the text
    // destroyed below.
    dialogueEnded = true;
    if (const Ref<FlxAnimation> shown = box->animation->curAnim) {
        // Cutting the suffix before adding it keeps the name right when the bubble is closed while
        // it still opens.
        box->animation->play(withoutOpen(shown->name) + std::string(openSuffix), true, true);
        updateBoxOffsets(box);
    }
    remove(daText);
    daText->destroy();
    if (fadesMusic && FlxG::sound->music) FlxG::sound->music->fadeOut(1);
}

void DialogueBoxVexil::leave(double elapsed) {
    // Played backwards, the opening ends at frame 0, which is the sign that the bubble is shut.
    if (box && (!box->animation->curAnim || box->animation->curAnim->curFrame <= 0)) drop(box);
    if (bgFade) {
        bgFade->set_alpha(bgFade->alpha - 0.5 * elapsed);
        if (bgFade->alpha <= 0) drop(bgFade);
    }
    movePortraits(elapsed);
    if (!box && !bgFade) finish();
}

// part is the member box or bgFade itself. Setting it to null is how leave() learns that it is
// gone.
void DialogueBoxVexil::drop(Ref<FlxSprite>& part) {
    remove(part);
    std::exchange(part, nullptr)->destroy();
}

// finishThing is called last, when the portraits are gone and the group is killed. kill() also
// ends the updates by the parent, which would otherwise lead here again.
void DialogueBoxVexil::finish() {
    for (const auto& portrait : arrayCharacters) {
        remove(portrait);
        portrait->destroy();
    }
    arrayCharacters.clear();
    kill();
    if (finishThing) finishThing();
}

} // namespace cutscenes

CLASS(cutscenes::DialogueBoxVexil, "cutscenes.DialogueBoxVexil", FlxTypedSpriteGroup) {
    MEMBERS(scrollSpeed, dialogue, dialogueList, finishThing, nextDialogueThing, skipDialogueThing, bgFade, box,
            textToType, arrayCharacters, currentText, offsetPos, textBoxTypes, curCharacter, dialogueStarted,
            dialogueEnded, daText, ignoreThisFrame, closeSound, closeVolume, lastCharacter, lastBoxType,
            spawnCharacters, startNextDialog);
    STATICS(DEFAULT_TEXT_X, DEFAULT_TEXT_Y, LONG_TEXT_ADD, LEFT_CHAR_X, RIGHT_CHAR_X, DEFAULT_CHAR_Y, parseDialogue,
            updateBoxOffsets);
}
