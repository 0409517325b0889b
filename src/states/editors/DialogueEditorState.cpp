/*
 * Edits the lines of a dialogue file while a portrait and a bubble show the selected one. The
 * widgets of the form write into the Record behind line(), and their callbacks refresh the
 * portrait, the bubble or the typed text. Everything that selects another line or swaps the file
 * goes through changeText(), which refills the widgets and rebuilds the preview from them. Saving,
 * loading and the question about unsaved work come from EditorFiles, which sees the work through
 * work(), accepts() and take().
 */
#include "states/editors/DialogueEditorState.hpp"

#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "core/Utf16.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "objects/TypedAlphabet.hpp"
#include "states/editors/Form.hpp"

#include <fmt/format.h>

namespace states::editors {

using namespace cutscenes;
using Self = DialogueEditorState;

void Self::create() {
    persistentUpdate = persistentDraw = true;
    FlxG::get_camera()->bgColor = FlxColor::GRAY;
    // Must be set before dialogueFile, whose first line is made from it by copyDefaultLine().
    defaultLine = DialogueLine(new Record{{"sound", ""},
                                          {"speed", DEFAULT_SPEED},
                                          {"portrait", DialogueCharacter::DEFAULT_CHARACTER},
                                          {"boxState", DEFAULT_BUBBLETYPE},
                                          {"expression", "talk"},
                                          {"text", DEFAULT_TEXT}});
    dialogueFile = new Record{{"dialogue", List<DialogueLine>{copyDefaultLine()}}};

    character = make<DialogueCharacter>();
    character->scrollFactor->set();
    add(character);
    box = DialogueBoxVexil::makeBubble();
    add(box);
    addEditorBox();
    FlxG::mouse->set_visible(true);
    addTexts();
    changeText();
    // Comes last, because it may take up kept work at once: take() then runs changeText(), which
    // needs the file, the portrait and all widgets to exist.
    EditorFiles::create();
}

void Self::addTexts() {
    const auto text = [this](double y, int size, const char* words = "") {
        const auto made = objects::menus::outlined(10, y, FlxG::width - 20, size, "left", words);
        add(made);
        return made;
    };
    text(10, 16, "Press O to remove the current dialogue line, Press P to add another line after the current one.");
    selectedText = text(32, 24);
    animText = text(62, 24);
    tooLong = text(92, 24, "This text is too long for the bubble");
    noPortrait = text(122, 24);
    for (const auto& problem : {tooLong, noPortrait}) problem->set_color(FlxColor::fromRGB(255, 150, 150));
    daText = DialogueBoxVexil::makeText();
    add(daText);
}

void Self::addEditorBox() {
    UI_box = tabBox({"Dialogue Line"}, 250, 210);
    UI_box->setPosition(FlxG::width - UI_box->width - 10, 10);
    UI_box->set_alpha(0.8);
    addDialogueLineUI();
    add(UI_box);
}

void Self::addDialogueLineUI() {
    Form form(this, UI_box, "Dialogue Line", &Self::line);
    const Steps speeds{.by = 0.005, .min = 0, .max = 0.5, .decimals = 3};
    characterInputText = form.field(10, 20, 80, Key("portrait"), "Character:", &Self::changePortrait);
    speedStepper = form.stepper(10, 60, speeds, Key("speed"), "Interval/Speed (ms):", &Self::changeSpeed);
    angryCheckbox = form.check(
        130, 60, "Angry Textbox", [](Self& editor) { return editor.line().boxState() == "angry"; }, &Self::markAngry,
        200);
    soundInputText = form.field(10, 100, 150, Key("sound"), "Sound file name:", &Self::changeSound);
    lineInputText = form.field(10, 135, 200, Key("text"), "Text:", [](Self& editor) { editor.reloadText(true); });
    form.button(20, 160, "Load Dialogue", &Self::openAnother);
    form.button(140, 160, "Save Dialogue", &Self::saveDialogue);
}

List<DialogueLine> Self::lines() const { return backend::Fields(dialogueFile).get<List<DialogueLine>>("dialogue"); }

// Makes a new Record on each call, so that two inserted lines never share one and an edit of one
// can't show up in the other.
DialogueLine Self::copyDefaultLine() const {
    const DialogueLine copy(new Record);
    copy.data->entries = defaultLine.data->entries;
    copy.set("sound", "");
    return copy;
}

// At least one line is required because line() indexes the list without a check. The kinds are
// tested before the list is converted, so an empty record, which is what an unreadable file comes
// as, is refused here and the open dialogue stays.
bool Self::accepts(const Record& file) {
    const Value lines = file.get("dialogue");
    return lines.kind() == Kind::List && lines.size() > 0 &&
           std::ranges::all_of(lines.to<Ref<ListData>>()->items,
                               [](const Value& line) { return line.kind() == Kind::Record; });
}

// curSelected may lie beyond the end of the new file; changeText() wraps it to the new number of
// lines before anything reads line().
void Self::take(const Ref<Record>& file, const std::string&) {
    dialogueFile = file;
    changeText();
}

void Self::markAngry() {
    updateTextBox();
    line().set("boxState", angryCheckbox->checked ? "angry" : "normal");
}

void Self::changePortrait() {
    character->reloadCharacterJson(characterInputText->text);
    reloadCharacter();
    if (!character->jsonFile.animations().empty()) {
        // The old index belongs to the previous portrait's list. reloadCharacter() has already
        // written a name with it, which playExpression() now replaces.
        curAnim = 0;
        playExpression(daText->finishedText);
        characterAnimSpeed();
    }
    reloadText(false);
    updateTextBox();
}

void Self::changeSound() {
    daText->finishText();
    daText->sound = soundInputText->text;
}

void Self::changeSpeed(double speed) {
    // Stepping down by 0.005 can leave a tiny remainder instead of 0. Storing a plain 0 keeps that
    // out of the file and lets reloadText(), which tests for a delay above 0, treat the line as
    // untimed.
    if (speed < 0.001) line().set("speed", 0);
    daText->delay = line().speed();
    reloadText(false);
}

// The widgets are filled first, since the rest, including reloadCharacter(), reloadText() and
// updateTextBox(), reads its values from them and not from the line.
void Self::changeText(int add) {
    curSelected = objects::menus::wrapped(curSelected + add, lines().size());
    const DialogueLine shown = line();
    // A file may leave out the sound. Filling it in through mend() keeps the mere viewing of a
    // line from counting as an unsaved change.
    if (shown.data->get("sound").isNull()) mend([&] { shown.set("sound", ""); });
    showValues();
    daText->delay = speedStepper->value;
    daText->sound = shown.sound();

    curAnim = 0;
    character->reloadCharacterJson(characterInputText->text);
    reloadCharacter();
    reloadText(false);
    updateTextBox();
    const List<DialogueAnimation> expressions = character->jsonFile.animations();
    // Runs from the back without stopping, so the first of several expressions with the same name
    // wins: with matches at 3 and 1, curAnim ends as 1. Without a match it stays 0.
    for (size_t i = expressions.size(); i-- > 0;)
        if (expressions[i] && expressions[i].anim() == shown.expression()) curAnim = int(i);
    playExpression(daText->finishedText);
    characterAnimSpeed();
    selectedText->set_text(fmt::format("Line: ({} / {}) - Press A or D to scroll", curSelected + 1, lines().size()));
}

// Expects reloadCharacterJson() to have run, as the image and the animations come from jsonFile.
// The frames have to be set before the animations that are built on them. The warning looks for
// the file of the typed name, whatever jsonFile holds by then.
void Self::reloadCharacter() {
    character->set_frames(backend::Paths::getSparrowAtlas("dialogue/" + character->jsonFile.image()));
    character->reloadAnimations();
    DialogueBoxVexil::place(character);
    character->playAnim();
    characterAnimSpeed();
    nameExpression();
    const std::string file = "images/dialogue/" + *characterInputText->text + ".json";
    noPortrait->set_text(backend::Paths::fileExists(file, "TEXT") ? "" : "There is no " + file);
}

// With skipDialogue the whole text is there at once, as wanted while somebody types in the field.
// Otherwise it is typed out anew and the portrait starts talking, unless the delay is 0 and there
// is nothing to wait for.
void Self::reloadText(bool skipDialogue) {
    const std::string text = lineInputText->text;
    // An empty text is written as one space. The result of write() tells whether the text fits the
    // bubble.
    tooLong->visible = !DialogueBoxVexil::write(daText, text.empty() ? " " : text);
    if (skipDialogue) daText->finishText();
    else if (daText->delay > 0) {
        if (expression()) character->playAnim(expression().anim());
        characterAnimSpeed();
    }
    // Counts UTF-16 units and not bytes, so two accented letters are 2 and not 4. A text of one or
    // two gets three spaces behind it for the presence.
    const bool isShort = Utf16(text).length() < 3;
    backend::DiscordClient::changePresence("Dialogue Editor", text.empty() ? "(Empty)" : text + (isShort ? "   " : ""));
}

void Self::update(double elapsed) {
    if (!transitioning) {
        character->moveLips(daText->finishedText);
        // ENTER keeps its usual role in the other fields, but in the line's text it adds a
        // backslash and an n, two characters and no real line break. The shortcuts are read only
        // when no widget is in use, or typing a "d" would change the line.
        const auto widget = widgetInUse(!lineInputText->get_hasFocus());
        if (!widget) readKeys();
        else if (widget == lineInputText && FlxG::keys->justPressed->ENTER()) // writes a line break of the dialogue
            widget->type({.kind = platform::InputEvent::Kind::Text, .text = "\\n"}, false, false);
    }
    EditorState::update(elapsed);
}

void Self::readKeys() {
    const auto& pressed = FlxG::keys->justPressed;
    if (pressed->SPACE()) reloadText(false);
    if (pressed->ESCAPE()) leave();
    const auto express = [this](int by) {
        // The line keeps its old expression when the portrait lacks the one stepped to, though its
        // name is shown.
        if (stepExpression(by)) line().set("expression", expression().anim());
    };
    if (pressed->W()) express(-1);
    if (pressed->D()) changeText(1);
    if (pressed->S()) express(1);
    if (pressed->A()) changeText(-1);
    if (pressed->O()) removeLine();
    else if (pressed->P()) insertLine();
}

void Self::removeLine() {
    const List<DialogueLine> all = lines();
    // lines() hands out the file's own list and no copy, so erasing here changes dialogueFile.
    all.erase(size_t(curSelected));
    // Keeps the rule that there is always a line for curSelected to point at.
    if (all.empty()) all.push(copyDefaultLine());
    changeText();
}

void Self::insertLine() {
    lines().insert(size_t(curSelected) + 1, copyDefaultLine());
    changeText(1);
}

} // namespace states::editors

CLASS(states::editors::DialogueEditorState, "states.editors.DialogueEditorState", backend::MusicBeatState) {
    STATICS(DEFAULT_TEXT, DEFAULT_SPEED, DEFAULT_BUBBLETYPE);
    MEMBERS(character, box, daText, selectedText, animText, defaultLine, dialogueFile, UI_box, characterInputText,
            lineInputText, angryCheckbox, speedStepper, soundInputText, curSelected, curAnim, blockPressWhileTypingOn,
            transitioning, getEvent, addEditorBox, addDialogueLineUI, copyDefaultLine, updateTextBox, reloadCharacter,
            reloadText, changeText, characterAnimSpeed);
    MEMBERS(_file, loadDialogue, saveDialogue, onLoadComplete, onLoadCancel, onLoadError, onSaveComplete, onSaveCancel,
            onSaveError);
}
