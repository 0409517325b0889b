/*
 * Lets a user line up splash animations with four receptors and writes the result as a small text
 * file. Loading a texture fills config, showConfig puts it into the form, and reloadAnims finds
 * out how many animation variants the picture has. From then on keys and fields change config
 * directly, and the sprites are placed anew from it. The current lane and variant together pick
 * one entry of config->offsets, which selecArr refers to. Saving turns config into text beside the
 * picture.
 */
#include "states/editors/NoteSplashDebugState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/window/Assets.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"

namespace states::editors {

using backend::Paths;
using objects::Note;
using objects::NoteSplash;
namespace menus = objects::menus;
using Self = NoteSplashDebugState;

namespace {
constexpr const char* help = "Press SPACE to Reset animation\n\n"
                             "\t\t\tPress ENTER twice to save to the loaded Note Splash PNG's folder\n\n"
                             "\t\t\tA/D change selected note - Arrow Keys to change offset (Hold shift for 10x)\n\n"
                             "\t\t\tCtrl + C/V - Copy & Paste";

size_t lanes() { return Note::colArray.size(); }

// What a texture starts with that has no file of its own, when the default one has none, either.
Ref<objects::SplashConfigData> newConfig() {
    const auto config = make<objects::SplashConfigData>();
    config->anim = "note splash";
    return config;
}
} // namespace

void Self::create() {
    FlxG::get_camera()->bgColor = FlxColor::GRAY;
    addNotes();
    addForm();
    addTexts();
    loadFrames();
    changeSelection();
    EditorFiles::create();
    FlxG::mouse->set_visible(true);
}

// Things are drawn in the order they are added: the marker lies under the receptors, and the
// splashes over them. Lanes stand 220 apart, so lane 2 has its receptor at x = 680 and the marker,
// placed by changeSelection, at 660.
void Self::addNotes() {
    add(selection = menus::shade(0, 270, 150, 150, 0.4));
    add(notes = make<GroupFor<objects::StrumNote>>());
    add(splashes = make<GroupFor<FlxSprite>>());
    for (int lane = 0; lane < maxNotes; ++lane) {
        const double x = 240 + 220 * lane, y = 290;
        const auto note = make<objects::StrumNote>(x, y, lane, 0);
        note->set_alpha(0.75);
        note->playAnim("static");
        notes->add(note);
        const auto splash = make<FlxSprite>(x - Note::swagWidth * 0.95, y - Note::swagWidth);
        // The receptor's own shader, so a splash is coloured like the receptor of its lane.
        splash->shader = note->rgbShader->parent->shader;
        splash->antialiasing = backend::ClientPrefs::data->antialiasing;
        splashes->add(splash);
    }
}

void Self::addForm() {
    const auto field = [&](double y, const char* label, const std::string& text) {
        add(make<FlxText>(60, y - 20, 0, label, 16));
        const auto made = make<FlxUIInputText>(60, y, 360, text, 16);
        add(made);
        return made;
    };
    const auto stepper = [&](double x, double value, const char* name) {
        const auto made = make<FlxUINumericStepper>(x, 610, 1, value, 1.0, 60.0);
        made->name = name;
        add(made);
        return made;
    };
    imageInputText = field(540, "Image Name:", defaultTexture);
    nameInputText = field(660, "Animation Name:", "");
    add(make<FlxText>(60, 590, 0, "Min/Max Framerate:", 16));
    stepperMinFps = stepper(60, 22, "min_fps");
    stepperMaxFps = stepper(120, 26, "max_fps");
    // The stepper that was changed wins and pushes the other along, so the least rate never
    // exceeds the most. Raising the minimum to 30 while the maximum is 26 sets both to 30;
    // lowering the maximum to 20 while the minimum is 22 sets both to 20.
    listenTo(stepperMinFps,
             [this] { setRates(stepperMinFps->value, std::max(*stepperMinFps->value, *stepperMaxFps->value)); });
    listenTo(stepperMaxFps,
             [this] { setRates(std::min(*stepperMinFps->value, *stepperMaxFps->value), stepperMaxFps->value); });

    // A texture is opened only on ENTER, as half a name would seldom be a picture. The animation
    // name below takes effect with each change instead, and ENTER merely leaves its field.
    imageInputText->callback = [self = Ref(this)](const std::string& text, const std::string& action) {
        if (action == "enter") self->openTexture(text);
        else trace("changed image to " + text);
    };
    nameInputText->callback = [self = Ref(this)](const std::string& text, const std::string& action) {
        if (action == "enter") self->nameInputText->set_hasFocus(false);
        else self->renameAnimation(text);
    };
}

void Self::addTexts() {
    const auto text = [&](double x, double y, double width, int size, const char* words = "") {
        const auto made = menus::outlined(x, y, width, size, "center", words);
        add(made);
        return made;
    };
    offsetsText = text(300, 150, 680, 16);
    curFrameText = text(300, 100, 680, 16);
    curAnimText = text(300, 50, 680, 16);
    text(420, 520, FlxG::width - 420, 16, help); // beside the form
    savedText = text(0, 340, FlxG::width, 24);
    savedText->set_borderSize(3); // it lies over the arrows
    menus::addErrorPanel(this);
}

// What was edited and not saved must not show in songs.
void Self::destroy() {
    NoteSplash::configs.clear();
    EditorFiles::destroy();
}

// The offsets go into the record along with the name and the rates, so this describes everything
// that saveFile writes.
EditorFiles::Work Self::work() {
    const Ref<Record> record = new Record{
        {"anim", config->anim}, {"minFps", config->minFps}, {"maxFps", config->maxFps}, {"offsets", config->offsets}};
    return {record, "images/" + texturePath + ".txt"};
}

// A record that can't be turned into a config changes nothing. Otherwise the name has to be set
// first, because loadFrames derives the path from it. loadFrames also puts the texture's own
// config in place, so the one taken from the record must follow it and be shown again.
void Self::take(const Ref<Record>& record, const std::string& name) {
    const auto kept = Value(record).to<Ref<objects::SplashConfigData>>();
    if (!kept) return;
    textureName = name;
    imageInputText->set_text(name);
    loadFrames();
    config = kept;
    showConfig();
}

// Gives all splashes the frames of textureName and looks for a config in three steps: the
// texture's own, that of the default splash, and a new one. So config is never null afterwards,
// which the rest of the editor relies on. The last line hands the fresh state to readFrom with an
// empty path.
void Self::loadFrames() {
    texturePath = "noteSplashes/" + textureName;
    for (const auto& splash : splashes->items) splash->set_frames(Paths::getSparrowAtlas(texturePath));
    NoteSplash::configs.clear();
    config = NoteSplash::precacheConfig(texturePath);
    if (!config) config = NoteSplash::precacheConfig(NoteSplash::defaultNoteSplash);
    if (!config) config = newConfig();
    showConfig();
    readFrom("", work().record);
}

// Rates that the config lacks are shown as 22 and 26, the same values that changeAnim and saveFile
// fall back on.
void Self::showConfig() {
    nameInputText->set_text(config->anim);
    stepperMinFps->set_value(config->minFps.value_or(22));
    stepperMaxFps->set_value(config->maxFps.value_or(26));
    reloadAnims();
}

// Counts the variants by trying them: variant 1, 2 and so on are added to each lane until one lane
// finds no frames for its prefix. If variants 1 and 2 are whole and 3 lacks a lane, maxAnims is 2,
// and what was added for 3 is never chosen by changeAnim. The old animations are cleared first, or
// names left from another texture would be counted as well.
void Self::reloadAnims() {
    for (const auto& splash : splashes->items) splash->animation->clear();
    maxAnims = 0;
    const auto addVariant = [&](int variant) {
        // Without splashes no lane could fail, and the loop below would not end.
        bool isWhole = !splashes->items.empty();
        for (size_t lane = 0; lane < splashes->items.size(); ++lane) {
            const std::string name = fmt::format("note{}-{}", lane, variant);
            const std::string prefix = fmt::format("{} {} {}", config->anim, Note::colArray[lane], variant);
            if (addAnimAndCheck(splashes->items[lane], name, prefix))
                splashes->items[lane]->animation->play(name, true);
            else isWhole = false;
        }
        return isWhole;
    };
    while (addVariant(maxAnims + 1)) ++maxAnims;
    trace("maxAnims: " + std::to_string(maxAnims));
    changeAnim();
}

// Whether the prefix matched is seen from the result: the animation can be looked up by name only
// if it was added.
bool Self::addAnimAndCheck(const Ref<FlxSprite>& sprite, const std::string& name, const std::string& prefix,
                           Or<int, 24> frameRate, bool looped) {
    sprite->animation->addByPrefix(name, prefix, frameRate.value, looped);
    return bool(sprite->animation->getByName(name));
}

// Starts the variant that lies the given number of steps away, or the current one again for 0. It
// wraps at both ends: with 3 variants, 3 goes on to 1 and 1 goes back to 3. This also brings
// curAnim back into range when a newly loaded texture has fewer variants. Any held frame is given
// up.
void Self::changeAnim(int change) {
    maxFrame = 0;
    forceFrame = -1;
    if (maxAnims > 0) {
        curAnim += change;
        if (curAnim > maxAnims) curAnim = 1;
        if (curAnim < 1) curAnim = maxAnims;
        curAnimText->set_text(fmt::format("Current Animation: {} / {}\n(Press W/S to change)", curAnim, maxAnims));
        curFrameText->set_text("Force Frame Disabled\n(Press Q/E to change)");
        for (int lane = 0; lane < maxNotes; ++lane) {
            const auto& animation = splashes->items[size_t(lane)]->animation;
            animation->play(fmt::format("note{}-{}", lane, curAnim), true);
            // The longest of the lanes sets the range for holdFrame.
            maxFrame = std::max(maxFrame, animation->curAnim->get_numFrames());
            // Each lane gets its own random rate from the configured range, so the lanes may run
            // at different speeds.
            animation->curAnim->frameRate =
                FlxG::random->int_(config->minFps.value_or(22), config->maxFps.value_or(26));
            place(lane);
        }
    } else {
        curAnimText->set_text("INVALID ANIMATION NAME");
        curFrameText->set_text("");
    }
    updateOffsetText();
}

// The entry is added to a base of 10 on both axes: {5, -3} gives an offset of 15 and 7. A sprite
// is drawn at its position minus its offset, so larger numbers move it left and up.
void Self::place(int lane) {
    const List<double> offset = selectedArray(lane);
    splashes->items[size_t(lane)]->offset->set(10 + offset[0], 10 + offset[1]);
}

// Wraps around the lanes, so A on the first one leads to the last. A change of 0 only puts the
// marker and the text in place, as create needs it.
void Self::changeSelection(int change) {
    curSelected = menus::wrapped(curSelected + change, lanes());
    selection->set_x(220 + 220 * curSelected);
    updateOffsetText();
}

// Offsets lie in one flat list, variant after variant, with one entry for each lane. With 4 lanes,
// lane 2 of variant 3 has index 2 + 2 * 4 = 10. A negative lane stands for the selected one, and a
// lane past the last counts as the last. The variant number starts at 1, so curAnim must not be
// below that.
List<double> Self::selectedArray(Or<int, -1> lane) {
    const auto& offsets = config->offsets;
    const size_t index =
        size_t(lane < 0 ? curSelected : std::min(lane.value, int(lanes()) - 1)) + size_t(curAnim - 1) * lanes();
    if (offsets.empty()) offsets.push({0, 0});
    if (index >= offsets.size())
        mend([&] {
            while (index >= offsets.size()) {
                const List<double> source = offsets[index % offsets.size()];
                // A new pair, not the source itself: were the list shared, moving one splash would
                // move the other too. If {0, 0} is the sole entry and index 3 is wanted, three
                // separate copies are added.
                offsets.push({source[0], source[1]});
            }
        });
    return offsets[index];
}

// Also renews selecArr, which moveOffset writes to. Both changeSelection and changeAnim end here,
// so that it always refers to the entry of the lane and variant on show.
void Self::updateOffsetText() {
    selecArr = selectedArray();
    offsetsText->set_text(Value(selecArr).toString());
}

// Where there is no such picture, the one on show stays.
void Self::openTexture(const std::string& name) {
    imageInputText->set_hasFocus(false);
    savedText->visible = false; // where the next line may come
    missingText->visible = missingTextBG->visible = false;
    forgetImage("noteSplashes/" + name); // perhaps it was drawn anew
    const bool isThere = bool(Paths::getSparrowAtlas("noteSplashes/" + name));
    // The name already loaded may be opened again even when its picture is gone. The name changes
    // only inside the callback, so that textureName and the frames stay in step if the user keeps
    // the unsaved work.
    if (isThere || name == textureName)
        unlessUnsaved([self = Ref(this), name] {
            self->textureName = name;
            self->loadFrames();
        });
    if (isThere) return;
    menus::showError("IMAGE", name, missingText, missingTextBG);
    make<FlxTimer>()->start(2.5,
                            [self = Ref(this)] { self->missingText->visible = self->missingTextBG->visible = false; });
}

// Runs with each change of the field. Variants are counted afresh for the new name, so the choice
// starts again at the first.
void Self::renameAnimation(const std::string& name) {
    trace("changed anim name to " + name);
    config->anim = name;
    curAnim = 1;
    reloadAnims();
}

// Sets the steppers and the config together, so that what is shown is what gets saved. The config
// holds whole numbers; int cuts off any fraction.
void Self::setRates(double least, double most) {
    stepperMinFps->set_value(least);
    stepperMaxFps->set_value(most);
    config->minFps = int(least);
    config->maxFps = int(most);
}

void Self::update(double elapsed) {
    // Done before asking which widget is in use, so that a clicked number doesn't hold the
    // keyboard and keep the editor's keys from working.
    for (const auto& stepper : {stepperMinFps, stepperMaxFps}) stepper->textField->set_hasFocus(false);
    const bool isTyping = bool(widgetInUse(false)); // ENTER in a field isn't the editor's, though it leaves the field
    if (get_controls()->get_BACK() && !isTyping) leave();
    EditorState::update(elapsed);
    if (!isTyping) readKeys(elapsed);
}

// Of two keys for the same thing the first one counts.
static int direction(bool forward, bool backward) { return forward ? 1 : backward ? -1 : 0; }

// The lane can be changed even without a valid animation. Everything after the check needs one,
// since holdFrame uses the running animation of each splash. The timers in askToSave stand still
// meanwhile, too.
void Self::readKeys(double elapsed) {
    const auto& pressed = FlxG::keys->justPressed;
    if (pressed->A()) changeSelection(-1);
    else if (pressed->D()) changeSelection(1);
    if (maxAnims < 1) return;
    moveOffset();
    copyAndPaste();
    askToSave(elapsed);
    if (pressed->SPACE()) changeAnim();
    else if (pressed->S()) changeAnim(-1);
    else if (pressed->W()) changeAnim(1);
    if (pressed->Q()) holdFrame(-1);
    else if (pressed->E()) holdFrame(1);
}

// LEFT and UP add to the offset because it is subtracted when drawing, so the splash moves the way
// the arrow points. One press moves it by 1, or by 10 with SHIFT. selecArr is the entry in config
// itself, so these writes change what will be saved.
void Self::moveOffset() {
    const auto& pressed = FlxG::keys->justPressed;
    const int step = FlxG::keys->pressed->SHIFT() ? 10 : 1;
    const int x = step * direction(pressed->LEFT(), pressed->RIGHT());
    const int y = step * direction(pressed->UP(), pressed->DOWN());
    if (!selecArr || (x == 0 && y == 0)) return;
    selecArr.set(0, selecArr[0] + x);
    selecArr.set(1, selecArr[1] + y);
    updateOffsetText();
    place(curSelected);
}

void Self::copyAndPaste() {
    if (!FlxG::keys->pressed->CONTROL()) return;
    const List<double> offset = selectedArray();
    // Copies the two numbers, so that later moves of this splash don't change what gets pasted.
    if (FlxG::keys->justPressed->C()) copiedArray = {offset[0], offset[1]};
    else if (FlxG::keys->justPressed->V() && copiedArray) {
        // Written into the existing entry, because config and selecArr refer to that list.
        offset.set(0, copiedArray[0]);
        offset.set(1, copiedArray[1]);
        place(curSelected);
        updateOffsetText();
    }
}

// Saving takes two presses: the first opens a span of 2 seconds, and a second one within it saves
// and closes the span, so a third would ask again. visibleTime runs separately and hides the
// message when it is over.
void Self::askToSave(double elapsed) {
    pressEnterToSave -= elapsed;
    if (visibleTime >= 0) {
        visibleTime -= elapsed;
        if (visibleTime <= 0) savedText->visible = false;
    }
    if (!FlxG::keys->justPressed->ENTER()) return;
    constexpr double longEnoughToRead = 2;
    // The field may name a texture that was typed but not opened. Saving then would write to the
    // file of the loaded one, not the one the field shows.
    if (imageInputText->text != textureName) {
        savedText->set_text("Not saved: these are the splashes of " + textureName);
        visibleTime = longEnoughToRead;
    } else if (pressEnterToSave > 0) {
        saveFile();
        pressEnterToSave = 0;
        visibleTime = 3;
    } else {
        savedText->set_text("Press ENTER again to save.");
        pressEnterToSave = visibleTime = longEnoughToRead;
    }
    savedText->visible = true;
    missingText->visible = missingTextBG->visible = false;
}

// Frames count from 0 inside and from 1 in the text. With 4 frames, forceFrame stays within 0 to
// 3, shown as 1 to 4. From -1, when no frame is held, either key leads to frame 0. The pause lasts
// until changeAnim plays the animations again.
void Self::holdFrame(int change) {
    forceFrame = std::clamp(forceFrame + change, 0, std::max(0, maxFrame - 1));
    curFrameText->set_text(fmt::format("Force Frame: {} / {}\n(Press Q/E to change)", forceFrame + 1, maxFrame));
    for (const auto& splash : splashes->items) {
        splash->animation->curAnim->paused = true;
        splash->animation->curAnim->set_curFrame(forceFrame);
    }
}

// Writes the animation name on the first line, both rates on the second, and then one offset per
// line, such as "5 -3". Offsets for variants the picture doesn't have are cut off: 2 variants in 4
// lanes keep 8 entries.
void Self::saveFile() {
    const auto& offsets = config->offsets;
    if (offsets.size() > size_t(maxAnims) * lanes()) offsets.resize(size_t(maxAnims) * lanes());
    std::string text = fmt::format("{}\n{} {}", config->anim, config->minFps.value_or(22), config->maxFps.value_or(26));
    for (const List<double>& offset : offsets) text += "\n" + numberText(offset[0]) + " " + numberText(offset[1]);

    std::string path = Assets::pathOf(Paths::getPath("images/" + texturePath + ".png", "IMAGE", "", true));
    path = Paths::find(path).value_or(path); // of the picture
    // The path ends in "png", so swapping the last three letters names the text file next to the
    // picture.
    path.replace(path.size() - 3, 3, "txt");
    try {
        const auto file = files::inside(path);
        // Thrown so that a path outside of the game ends in the same message and sound as a failed
        // write. In either case readFrom isn't reached.
        if (!file) throw Error(path + " lies outside of the game");
        files::write(*file, text);
        readFrom(path, work().record);
        savedText->set_text("Saved to: " + path);
        menus::playSound("confirmMenu", 0.4);
    } catch (const std::exception& error) {
        FlxG::log->error(error.what());
        savedText->set_text(error.what());
        menus::playSound("cancelMenu");
    }
}

} // namespace states::editors

CLASS(states::editors::NoteSplashDebugState, "states.editors.NoteSplashDebugState", backend::MusicBeatState) {
    STATICS(defaultTexture);
    MEMBERS(config, forceFrame, curSelected, maxNotes, selection, notes, splashes, imageInputText, nameInputText,
            stepperMinFps, stepperMaxFps, offsetsText, curFrameText, curAnimText, savedText, selecArr, missingTextBG,
            missingText, curAnim, visibleTime, pressEnterToSave, textureName, texturePath, copiedArray, maxAnims,
            maxFrame, getEvent, loadFrames, reloadAnims, addAnimAndCheck, changeAnim, changeSelection, selectedArray,
            updateOffsetText, saveFile);
}
