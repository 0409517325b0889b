/*
 * Edits the record of one menu character and shows it in place of one of three figures.
 * `characterFile` is the common source: the form writes its entries, `move` changes the position,
 * and `reloadSelectedCharacter` builds the chosen figure from it. A change of type keeps the
 * record and only moves it to another figure, while the others go back to their defaults. Loading
 * passes through `accepts` and `take`, and saving gets its content and path from `work`.
 */
#include "states/editors/MenuCharacterEditorState.hpp"

#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "states/WeekView.hpp"
#include "states/editors/Form.hpp"

namespace states::editors {

using backend::Paths;
using Self = MenuCharacterEditorState;

namespace {
constexpr int player = 1; // the one of the three with an animation for the start of a week
constexpr const char* help = "Arrow Keys - Change Offset (Hold shift for 10x speed)\n\t\t\t\n"
                             "Space - Play \"Start Press\" animation (Boyfriend Character Type)";

// A full record to begin with, so that the form and the figure find each entry they read.
Ref<Record> newCharacter() {
    return new Record{{"idle_anim", "M Dad Idle"},
                      {"image", "Menu_Dad"},
                      {"position", List<Value>{0, 0}},
                      {"flipX", false},
                      {"scale", 1},
                      {"confirm_anim", "M Dad Idle"}};
}
} // namespace

void Self::create() {
    // Must come first: the presence text and the form below already read the record.
    characterFile = newCharacter();
    showPresence();
    grpWeekCharacters = WeekView::figures(defaultCharacters);
    add(WeekView::band());
    add(grpWeekCharacters);

    txtOffsets = make<FlxText>(20, 10, 0, "[0, 0]", 32);
    txtOffsets->setFormat("VCR OSD Mono", 32, FlxColor::WHITE, "center");
    txtOffsets->set_alpha(0.7);
    add(txtOffsets);
    // At a width of 1280 the tip is centred in 1160 pixels, so its middle is at 580 instead of
    // 640.
    const int between = FlxG::width - 120; // the box on the right is wider than the one on the left
    const auto tip = objects::menus::text(0, 540, between, 16, "center", help);
    tip->scrollFactor->set();
    add(tip);

    addEditorBox();
    FlxG::mouse->set_visible(true);
    // Needs the figures, `txtOffsets` and the forms, since it refreshes the widgets and then
    // rebuilds the figures down to their offset.
    updateCharTypeBox();
    EditorFiles::create();
}

void Self::addEditorBox() {
    UI_typebox = tabBox({"Character Type"}, 120, 180);
    UI_typebox->setPosition(100, FlxG::height - UI_typebox->height - 50);
    addTypeUI();
    add(UI_typebox);

    UI_mainbox = tabBox({"Character"}, 240, 180);
    UI_mainbox->setPosition(FlxG::width - UI_mainbox->width - 100, FlxG::height - UI_mainbox->height - 50);
    addCharacterUI();
    add(UI_mainbox);
    addButton("Load Character", -60, 480, [self = Ref(this)] { self->openAnother(); });
    addButton("Save Character", 60, 480, [self = Ref(this)] { self->saveCharacter(); });
}

// The two animation names are what marks a file as a menu character. Other entries aren't looked
// at here.
bool Self::accepts(const Record& file) { return !file.get("idle_anim").isNull() && !file.get("confirm_anim").isNull(); }

void Self::take(const Ref<Record>& file, const std::string&) {
    // The record is replaced before the two calls, as both read from it.
    characterFile = file;
    reloadSelectedCharacter();
    showValues();
}

EditorFiles::Work Self::work() {
    const std::string image(trim(*imageInputText->text));
    // The file is named after what follows the last underscore: `Menu_Dad` becomes `dad.json`.
    // Without an underscore `rfind` gives `npos`, and adding 1 wraps to 0, so the whole name is
    // used.
    const std::string name = replaceAll(toLower(image.substr(image.rfind('_') + 1)), " ", "");
    return {characterFile, "images/menucharacters/" + name + ".json"};
}

void Self::addTypeUI() {
    // This form has no record, so its widgets can't use a `Key`. They show and set
    // `curTypeSelected` instead.
    Form form(this, UI_typebox, "Character Type");
    const auto choice = [&](const char* label, int type) {
        return form.check(
            10, 20 + 40 * type, label, [type](Self& editor) { return editor.curTypeSelected == type; },
            [type](Self& editor) {
                editor.curTypeSelected = type;
                // Also refreshes the three boxes, so they act as one choice: the former one loses
                // its tick, and a click on the ticked one brings the tick back.
                editor.updateCharTypeBox();
            });
    };
    opponentCheckbox = choice("Opponent", 0);
    boyfriendCheckbox = choice("Boyfriend", 1);
    girlfriendCheckbox = choice("Girlfriend", 2);
}

void Self::addCharacterUI() {
    Form form(this, UI_mainbox, "Character", &Self::characterFile);
    // Typing in the three fields changes just the record. The figure follows at the next reload,
    // for instance by the button.
    imageInputText = form.field(10, 20, 80, Key("image"), "Image file name:");
    idleInputText = form.field(10, 55, 100, Key("idle_anim"), "Idle animation on the .XML:");
    confirmInputText = form.field(10, 90, 100, Key("confirm_anim"), "Start Press animation on the .XML:");
    flipXCheckbox = form.check(10, 120, "Flip X", Key("flipX"),
                               [](Self& editor, bool flipped) { editor.selected()->flipX = flipped; });
    // Goes through `reloadImage` and not straight to the figure, so that a picture changed on disk
    // is read again.
    form.button(140, 120, "Reload Char", &Self::reloadImage);
    scaleStepper = form.stepper(140, 20, {.by = 0.05, .min = 0.1, .max = 30, .decimals = 2}, Key("scale"),
                                "Scale:", &Self::reloadSelectedCharacter);
}

void Self::updateCharTypeBox() {
    showValues();
    updateCharacters();
}

void Self::updateCharacters() {
    for (int i = 0; i < 3; ++i) {
        const auto character = grpWeekCharacters->items[size_t(i)];
        // Dims all three. `reloadSelectedCharacter` then makes the chosen one opaque again.
        character->set_alpha(0.2);
        character->character = ""; // loads it anew
        character->changeCharacter(defaultCharacters[size_t(i)]);
    }
    reloadSelectedCharacter();
}

void Self::reloadSelectedCharacter() {
    const auto character = selected();
    const double size = characterFile->get("scale").to<double>();
    character->set_alpha(1);
    // The frames come before the animations, which are looked up among them by prefix.
    character->set_frames(Paths::getSparrowAtlas("menucharacters/" + textOf("image")));
    character->animation->addByPrefix("idle", textOf("idle_anim"), 24);
    // Not looped, so it can finish, which `update` waits for.
    if (curTypeSelected == player) character->animation->addByPrefix("confirm", textOf("confirm_anim"), 24, false);
    character->flipX = characterFile->get("flipX") == Value(true);
    character->scale->set(size, size);
    // Sets an offset of its own from the new scale, so `updateOffset` has to follow it.
    character->updateHitbox();
    character->animation->play("idle");
    updateOffset();
    showPresence();
}

void Self::reloadImage() {
    refreshImage("menucharacters/" + textOf("image"));
    reloadSelectedCharacter();
}

void Self::updateOffset() {
    // A file without a position counts as [0, 0]. The record isn't changed by that.
    const auto position = characterFile->get("position").or_(List<Value>{0, 0});
    selected()->offset->set(position[0].to<double>(), position[1].to<double>());
    txtOffsets->set_text(Value(position).toString());
}

void Self::showPresence() {
    backend::DiscordClient::changePresence("Menu Character Editor", "Editting: " + textOf("image"));
}

void Self::update(double elapsed) {
    // While a field or list has the keyboard, arrows and space belong to it and don't move the
    // figure.
    if (!widgetInUse()) readKeys();
    const auto figure = grpWeekCharacters->items[player];
    const Ref<FlxAnimation> playing = figure->animation->curAnim;
    // Returns to idle once the start animation is over. `curAnim` can be null, hence the first
    // test.
    if (playing && playing->name == "confirm" && playing->finished) figure->animation->play("idle", true);
    EditorState::update(elapsed);
}

void Self::readKeys() {
    const auto& pressed = FlxG::keys->justPressed;
    if (pressed->ESCAPE()) leave();
    const int step = FlxG::keys->pressed->SHIFT() ? 10 : 1;
    // The offset is subtracted when a sprite is drawn, so a larger one moves the figure left or
    // up. That is why LEFT and UP add, and RIGHT and DOWN take away.
    if (pressed->LEFT()) move(0, step);
    if (pressed->RIGHT()) move(0, -step);
    if (pressed->UP()) move(1, step);
    if (pressed->DOWN()) move(1, -step);
    if (pressed->SPACE() && curTypeSelected == player) selected()->animation->play("confirm", true);
}

// Offsets are whole numbers from then on, whatever the file had.
void Self::move(size_t axis, int by) {
    // Gives the record a list of its own if it has none, since the lines below change that list in
    // place.
    if (characterFile->get("position").kind() != Kind::List) characterFile->set("position", List<Value>{0, 0});
    // Shares its data with the record, so nothing is written back and `updateOffset` finds the new
    // numbers there.
    const List<int> position(characterFile->get("position").to<Ref<ListData>>());
    if (position.size() <= axis) position.resize(axis + 1);
    // Goes over all entries, as the one that doesn't move has to become whole too. From [0, 0],
    // LEFT with shift gives [10, 0], and DOWN after that [10, -1].
    for (size_t i = 0; i < position.size(); ++i) position.set(i, toInt(position[i] + (i == axis ? by : 0.0)));
    updateOffset();
}

} // namespace states::editors

CLASS(states::editors::MenuCharacterEditorState, "states.editors.MenuCharacterEditorState", backend::MusicBeatState) {
    MEMBERS(grpWeekCharacters, characterFile, txtOffsets, defaultCharacters, UI_typebox, UI_mainbox,
            blockPressWhileTypingOn, opponentCheckbox, boyfriendCheckbox, girlfriendCheckbox, curTypeSelected,
            imageInputText, idleInputText, confirmInputText, scaleStepper, flipXCheckbox, getEvent, addEditorBox,
            addTypeUI, addCharacterUI, updateCharTypeBox, updateCharacters, reloadSelectedCharacter, updateOffset);
    MEMBERS(_file, loadCharacter, saveCharacter, onLoadComplete, onLoadCancel, onLoadError, onSaveComplete,
            onSaveCancel, onSaveError);
}
