/*
 * Shows a conversation line by line in a box with typed text and a portrait for each of two
 * speakers. construct picks the look by song and builds the sprites from back to front. update
 * waits for the opening animation, then lets the accept key complete a line or go on to the next;
 * the line on show is dialogueList[0]. dialogueStarted, dialogueEnded and isEnding decide what the
 * key does. After the last line timers fade the box out, and finish reports back.
 */
#include "cutscenes/DialogueBox.hpp"

#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "core/Utf16.hpp"
#include "engine/FlxG.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTimer.hpp"
#include "states/PlayState.hpp"

namespace cutscenes {

using backend::Paths;
using states::PlayState;

// How the box looks before a song.
struct DialogueLook {
    // In lower case, as construct lowers the song's name before comparing.
    std::string_view song;
    const char *image, *frames;
    int rest; // the frame that stays
    // Without senpaiBeside the left portrait stays hidden even while it speaks.
    bool senpaiBeside, musicFades;
    unsigned text, shadow;
};

namespace {
// Other songs look like the first.
constexpr DialogueLook looks[] = {
    {"senpai", "dialogueBox-pixel", "Text Box Appear", 4, true, true, 0xFF3F2021, 0xFFD89494},
    {"roses", "dialogueBox-senpaiMad", "SENPAI ANGRY IMPACT SPEECH", 4, false, false, 0xFF3F2021, 0xFFD89494},
    {"thorns", "dialogueBox-evil", "Spirit Textbox spawn", 11, false, true, 0xFFFFFFFF, 0xFF000000},
};

// The result lives as long as the program, so the box can keep a pointer to it.
const DialogueLook& lookOf(const std::string& song) {
    for (const DialogueLook& look : looks)
        if (look.song == song) return look;
    return looks[0];
}

constexpr int fadeSteps = 5;
// Five steps of 0.14 bring the veil to 0.7; fade takes the same steps back.
constexpr double veilStep = 0.7 / fadeSteps;

// The picture must be set before, as the new size comes from the present width.
void enlarge(FlxSprite& sprite, double share) {
    sprite.setGraphicSize(int(sprite.width * PlayState::daPixelZoom * share));
    sprite.updateHitbox();
}

void clickOn() { FlxG::sound->play(Paths::sound("clickText"), 0.8); }
} // namespace

DialogueBox::DialogueBox() = default;
DialogueBox::~DialogueBox() = default;

// Laid out for 1280 x 720; on a larger screen it keeps to the middle of the lower edge.
void DialogueBox::construct(bool, const List<std::string>& lines) {
    FlxSpriteGroup::construct((FlxG::width - 1280) / 2, FlxG::height - 720);
    look = &lookOf(toLower(PlayState::SONG.song()));
    dialogueList = lines;
    // What is added later covers what came before: the veil lies at the back, the portraits behind
    // the box, the text in front.
    addVeil();
    if (look->song == "thorns") addFace();
    portraitLeft = addPortrait("weeb/senpaiPortrait", "Senpai Portrait Enter", -20);
    portraitRight = addPortrait("weeb/bfPortrait", "Boyfriend portrait enter", 0);
    addBox();
    portraitLeft->screenCenter(FlxAxes::X);
    addText();
    Paths::sound("clickText");
}

void DialogueBox::addVeil() {
    // The group shifts its members by its own position; taking that off first puts the veil at
    // -200, -200 on the screen. With 1.3 times the size it still reaches past the far edge: -200 +
    // 1664 = 1464 at a width of 1280.
    bgFade = make<FlxSprite>(-200 - x, -200 - y);
    bgFade->makeGraphic(int(FlxG::width * 1.3), int(FlxG::height * 1.3), int(0xFFB3DFD8));
    bgFade->set_alpha(0);
    add(bgFade);
    make<FlxTimer>()->start(
        0.83, [veil = bgFade] { veil->set_alpha(std::min(veil->alpha + veilStep, 0.7)); }, fadeSteps);
}

void DialogueBox::addFace() {
    const auto face = make<FlxSprite>(320, 170)->loadGraphic(Paths::image("weeb/spiritFaceForward"));
    face->setGraphicSize(int(face->width * PlayState::daPixelZoom));
    add(face);
}

Ref<FlxSprite> DialogueBox::addPortrait(const std::string& image, const std::string& frames, double atX) {
    const auto portrait = make<FlxSprite>(atX, 40);
    portrait->set_frames(Paths::getSparrowAtlas(image));
    portrait->animation->addByPrefix("enter", frames, 24, false);
    enlarge(*portrait, 0.9);
    portrait->visible = false;
    add(portrait);
    return portrait;
}

void DialogueBox::addBox() {
    box = make<FlxSprite>(-20, 45);
    box->set_frames(Paths::getSparrowAtlas(std::string("weeb/pixelUI/") + look->image));
    box->animation->addByPrefix("normalOpen", look->frames, 24, false);
    // A single frame, so the open box stands still.
    box->animation->addByIndices("normal", std::string(look->frames) + " instance 1", {look->rest}, "", 24);
    box->animation->play("normalOpen");
    enlarge(*box, 0.9);
    add(box);
    box->screenCenter(FlxAxes::X);
}

void DialogueBox::addText() {
    handSelect = make<FlxSprite>(1042, 590)->loadGraphic(Paths::image("weeb/pixelUI/hand_textbox"));
    enlarge(*handSelect, 0.9);
    handSelect->visible = false;
    add(handSelect);

    constexpr int width = 768, size = 32;
    // Two pixels right and down of the typed text and added before it, so it lies behind as its
    // shadow.
    dropText = make<FlxText>(242, 502, width, "", size);
    swagDialogue = make<FlxTypeText>(240, 500, width, "", size);
    swagDialogue->sounds = {FlxG::sound->load(Paths::sound("pixelText"), 0.6)};
    for (const auto& [text, color] :
         {std::pair(dropText, look->shadow), std::pair(Ref<FlxText>(swagDialogue), look->text)}) {
        text->set_font("Pixel Arial 11 Bold");
        text->set_color(int(color));
        add(text);
    }
}

void DialogueBox::update(double elapsed) {
    if (dialogueList.empty()) return finish();
    // Copied before the group's update types on, so the shadow trails the text by one frame.
    dropText->set_text(swagDialogue->text);
    if (!dialogueStarted) open();
    if (backend::Controls::instance->get_ACCEPT()) goOn();
    FlxSpriteGroup::update(elapsed);
}

void DialogueBox::open() {
    const auto& opening = *box->animation->curAnim;
    if (opening && !opening->finished) return;
    box->animation->play("normal");
    dialogueOpened = true;
    startDialogue();
    dialogueStarted = true;
}

void DialogueBox::startDialogue() {
    // Must come before resetText, or the speaker's name would be typed, too.
    cleanDialog();
    handSelect->visible = dialogueEnded = false;
    swagDialogue->resetText(dialogueList[0]);
    swagDialogue->start(0.04, true);
    // Weak, since this call is held by a text that the box itself holds.
    swagDialogue->onComplete = [self = Weak(this)] { self->handSelect->visible = self->dialogueEnded = true; };
    showSpeaker();
    if (nextDialogueThing) nextDialogueThing();
}

// The text begins behind the second colon; whatever stands in its place is lost.
void DialogueBox::cleanDialog() {
    // ":dad:Hello" splits into "", "dad" and "Hello"; the text begins at unit 3 + 2 = 5. Further
    // colons stay in it.
    const std::string line = dialogueList[0];
    const auto parts = split(line, ":");
    const std::string_view speaker = parts.size() > 1 ? parts[1] : "";
    curCharacter = parts.size() > 1 ? Maybe<std::string>(std::string(speaker)) : nullptr;
    const Utf16 whole{std::string_view(line)};
    const auto words = whole.slice(Utf16(speaker).length() + 2, whole.length());
    dialogueList.set(0, std::string(trim(words)));
}

void DialogueBox::showSpeaker() {
    const bool isLeft = curCharacter == "dad";
    // Other names leave the portraits as they are.
    if (!isLeft && curCharacter != "bf") return;
    const auto &speaker = isLeft ? portraitLeft : portraitRight, &listener = isLeft ? portraitRight : portraitLeft;
    listener->visible = false;
    // A speaker who already shows doesn't enter again.
    if (speaker->visible) return;
    speaker->visible = !isLeft || look->senpaiBeside;
    speaker->animation->play("enter");
}

void DialogueBox::goOn() {
    if (!dialogueStarted || isEnding) return;
    clickOn();
    if (!dialogueEnded) {
        swagDialogue->skip();
        if (skipDialogueThing) skipDialogueThing();
    } else if (dialogueList.size() > 1) {
        dialogueList.erase(0);
        startDialogue();
    } else close();
}

void DialogueBox::close() {
    // Keeps goOn from acting again. The last line stays in the list, since an empty one would make
    // update finish before the fade.
    isEnding = true;
    if (look->musicFades && FlxG::sound->music) FlxG::sound->music->fadeOut(1.5);
    // Five steps of 0.2 seconds end after 1 second, half a second before finish. Both timers hold
    // a Ref, so the box lives until then.
    make<FlxTimer>()->start(
        0.2, [self = Ref(this)] { self->fade(); }, fadeSteps);
    make<FlxTimer>()->start(1.5, [self = Ref(this)] { self->finish(); });
}

void DialogueBox::fade() {
    portraitLeft->visible = portraitRight->visible = false;
    bgFade->set_alpha(bgFade->alpha - veilStep);
    for (const Ref<FlxSprite>& part : {box, handSelect, Ref<FlxSprite>(swagDialogue), Ref<FlxSprite>(dropText)})
        part->set_alpha(part->alpha - 1.0 / fadeSteps);
}

void DialogueBox::finish() {
    if (finishThing) finishThing();
    kill();
}

} // namespace cutscenes

CLASS(cutscenes::DialogueBox, "cutscenes.DialogueBox", FlxSpriteGroup) {
    MEMBERS(box, curCharacter, dialogueList, swagDialogue, dropText, finishThing, nextDialogueThing, skipDialogueThing,
            portraitLeft, portraitRight, handSelect, bgFade, dialogueOpened, dialogueStarted, dialogueEnded, isEnding,
            startDialogue, cleanDialog);
}
