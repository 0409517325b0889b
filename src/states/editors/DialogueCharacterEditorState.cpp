/*
 * Shows a dialogue portrait with its speech bubble and lets its file be edited through two tab
 * boxes and the keyboard. Widgets and keys write into the record behind file(), and
 * reloadCharacter or reloadAnimations builds the sprites from it again. The character has to exist
 * before the boxes, because filling them already reads that record. On each frame update moves the
 * lips and, unless a widget is in use, hands over to readKeys, which notices a change of tab and
 * lets followTab swap the talking portrait for the two ghosts.
 */
#include "states/editors/DialogueCharacterEditorState.hpp"

#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "backend/VexilCamera.hpp"
#include "core/TextTools.hpp"
#include "cutscenes/DialogueBoxVexil.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "objects/TypedAlphabet.hpp"
#include "states/editors/Form.hpp"

namespace states::editors {

using namespace cutscenes;
using Self = DialogueCharacterEditorState;

namespace {
// Lets one ghost show through the other while both are drawn. One shown alone is opaque.
constexpr double ghostAlpha = 0.6;

// Where the keys for left, up, right and down move a picture by lowering its offset, or a view.
constexpr struct { int x, y; } ways[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};

// Two numbers of a record, made where they are missing.
List<Value> pairOf(const backend::Fields& record, const char* key) {
    if (record.data->get(key).kind() != Kind::List) record.set(key, List<Value>());
    // This list shares its data with the record, so numbers pushed here or set by the caller land
    // in the file. A missing pair becomes [0, 0], and [5] becomes [5, 0].
    const List<Value> pair(record.data->get(key).to<Ref<ListData>>());
    while (pair.size() < 2) pair.push(0);
    return pair;
}
} // namespace

void Self::create() {
    persistentUpdate = persistentDraw = true;
    camGame = initVexilCamera();
    camGame->bgColor = FlxColor::GRAY;
    camHUD = make<FlxCamera>();
    camHUD->bgColor = FlxColor::TRANSPARENT;
    // With false, sprites don't draw to this camera by default, so what belongs on it has to name
    // camHUD itself.
    FlxG::cameras->add(camHUD, false);
    for (auto* group : {&mainGroup, &hudGroup}) {
        *group = make<FlxSpriteGroup>();
        (*group)->cameras = {camGame};
        add(*group);
    }
    character = make<DialogueCharacter>();
    character->scrollFactor->set();
    mainGroup->add(character);
    ghostLoop = addGhost(FlxColor::RED);
    ghostIdle = addGhost(FlxColor::BLUE);
    box = DialogueBoxVexil::makeBubble();
    hudGroup->add(box);
    addTexts();
    daText = DialogueBoxVexil::makeText();
    DialogueBoxVexil::write(daText, DEFAULT_TEXT);
    hudGroup->add(daText);
    // Comes after the character, whose record the widgets read, and before updateCharTypeBox,
    // which shows the values in them.
    addEditorBox();
    FlxG::mouse->set_visible(true);
    updateCharTypeBox();
    EditorFiles::create();
}

// Ghosts join the state and not mainGroup, so followTab can fade the group without them. In return
// readKeys has to carry the character's position over to them.
Ref<DialogueCharacter> Self::addGhost(int color) {
    const auto ghost = make<DialogueCharacter>();
    // Unseen at first, as the editor opens on the Character tab. followTab raises it.
    ghost->set_alpha(0);
    ghost->set_color(color);
    ghost->isGhost = true;
    ghost->cameras = {camGame};
    add(ghost);
    return ghost;
}

void Self::addTexts() {
    const auto text = [this](double y, double width, int size, const char* alignment, const std::string& words = "") {
        const auto made = objects::menus::outlined(10, y, width, size, alignment, words);
        made->cameras = {camHUD};
        add(made);
        return made;
    };
    tipText = text(10, FlxG::width - 20, 16, "right", TIP_TEXT_MAIN);
    offsetLoopText = text(10, 0, 32, "left");
    offsetIdleText = text(46, 0, 32, "left");
    animText = text(22, FlxG::width - 20, 24, "left");
    // These belong to the Animations tab, where followTab shows them in place of animText.
    offsetLoopText->visible = offsetIdleText->visible = false;
}

void Self::addEditorBox() {
    const auto addBox = [this](const Ref<FlxUITabMenu>& panel, double x) {
        // The bottom edge ends up 50 pixels above that of the screen: a panel 180 high on a screen
        // of 720 gets y = 490.
        panel->setPosition(x, FlxG::height - panel->height - 50);
        panel->cameras = {camHUD};
        add(panel);
    };
    UI_typebox = tabBox({"Character Type"}, 120, 180);
    addBox(UI_typebox, FlxG::width - 380);
    addTypeUI();
    UI_mainbox = tabBox({"Animations", "Character"}, 200, 250);
    // Begins where the type box ends, so that one must have its place already.
    addBox(UI_mainbox, UI_typebox->x + UI_typebox->width);
    addAnimationsUI();
    addCharacterUI();
    UI_mainbox->set_selected_tab_id("Character");
    // Has to match the open tab before the first frame, or readKeys would see a change and run
    // followTab.
    lastTab = UI_mainbox->get_selected_tab_id();
}

void Self::addTypeUI() {
    Form form(this, UI_typebox, "Character Type");
    // Makes the boxes act as one choice. Each is ticked when dialogue_pos equals its name; a click
    // writes that name and shows the values again, which clears the box that was ticked before.
    const auto side = [&](double y, const char* label, const char* name) {
        return form.check(
            10, y, label, [name](Self& editor) { return editor.file().dialogue_pos() == name; },
            [name](Self& editor) {
                editor.file().set("dialogue_pos", name);
                editor.updateCharTypeBox();
            });
    };
    leftCheckbox = side(20, "Left", "left");
    centerCheckbox = side(60, "Center", "center");
    rightCheckbox = side(100, "Right", "right");
}

void Self::addCharacterUI() {
    Form form(this, UI_mainbox, "Character", &Self::file);
    const Steps place{.by = 10, .min = -2000, .max = 2000};
    const Steps sizes{.by = 0.05, .min = 0.1, .max = 10, .decimals = 2};
    // Has no callback, unlike the steppers: a new name reaches the portrait with the next
    // reloadCharacter, for instance through Reload Image.
    imageInputText = form.field(10, 30, 80, Key("image"), "Image file name:");
    xStepper = form.stepper(10, 80, place, Key("position", 0, 2), "Position Offset:", &Self::reloadCharacter);
    yStepper = form.stepper(90, 80, place, Key("position", 1, 2), "", &Self::reloadCharacter);
    // A file without a scale counts as scale 1.
    scaleStepper = form.stepper(10, 130, sizes, Key{.name = "scale", .absent = 1}, "Scale:", &Self::reloadCharacter);
    form.check(90, 130, "No Antialiasing", Key("no_antialiasing"),
               [](Self& editor, bool rough) { editor.character->antialiasing = !rough; });
    form.button(10, 190, "Reload Image", &Self::reloadImage);
    form.button(110, 190, "Load Character", &Self::openAnother);
    form.button(110, 165, "Save Character", &Self::saveCharacter);
}

void Self::addAnimationsUI() {
    Form form(this, UI_mainbox, "Animations");
    // With empty keys these fields aren't tied to the file. They hold a draft, which addAnimation
    // writes when its button is pressed.
    animationInputText = form.field(15, 85, 80, "", "Animation name:");
    loopInputText = form.field(15, 120, 150, "", "Loop name on .XML file:");
    idleInputText = form.field(15, 160, 150, "", "Idle/Finished name on .XML file:");
    form.button(10, 190, "Add/Update", &Self::addAnimation);
    form.button(100, 190, "Remove", &Self::removeAnimation);
    // The row counts in animationArray, which leaves out null entries, and not in the file's list.
    animationDropDown = form.dropDown(
        10, 30, {""}, [](Self& editor, int row) { editor.pickAnimation(editor.animationArray[size_t(row)]); },
        "Animations:");
    reloadAnimationsDropDown();
}

// The file is named after the image up to its first underscore, in lower case and without spaces:
// "My Char_Dialogue" gives images/dialogue/mychar.json. Without an underscore find returns npos,
// and the whole name counts.
EditorFiles::Work Self::work() {
    const std::string image(trim(*imageInputText->text));
    const std::string name = replaceAll(toLower(image.substr(0, image.find('_'))), " ", "");
    return {file().data, "images/dialogue/" + name + ".json"};
}

// The record is replaced first, since the rest reads it through file(). The selection and the
// expression belonged to the old file, so they are reset before updateCharTypeBox selects and
// plays again.
void Self::take(const Ref<Record>& newFile, const std::string&) {
    character->jsonFile = DialogueCharacterFile(newFile);
    curSelectedAnim = {};
    curAnim = 0;
    updateCharTypeBox();
    reloadAnimationsDropDown();
    daText->resetDialogue();
}

// For changes that touch values, portrait and bubble alike, such as another side or a newly opened
// file.
void Self::updateCharTypeBox() {
    showValues();
    reloadCharacter();
    updateTextBox();
}

void Self::reloadCharacter() {
    for (const auto& portrait : {character, ghostLoop, ghostIdle}) {
        // The character gets its own file back here, while the ghosts come to share its record.
        portrait->jsonFile = file();
        portrait->set_frames(backend::Paths::getSparrowAtlas("dialogue/" + file().image()));
        portrait->reloadAnimations();
        DialogueBoxVexil::place(portrait);
    }
    // Adds the shift of mainGroup, which a group hands to its members only when it is moved
    // itself. With the group at x = 30, a portrait placed at 100 goes to 130 and stays in line
    // with its bubble.
    character->setPosition(character->x + mainGroup->x, character->y + mainGroup->y);
    playExpression(false);
    // Keeps the selection while its animation exists. Otherwise, as after take has cleared it, the
    // expression on show is selected.
    const bool isSelected = curSelectedAnim && character->dialogueAnimations.has(*curSelectedAnim);
    selectAnimation(isSelected ? *curSelectedAnim : expression().anim());
    backend::DiscordClient::changePresence("Dialogue Character Editor", "Editting: " + file().image());
}

// Artists draw on while they look at it here.
void Self::reloadImage() {
    refreshImage("dialogue/" + file().image());
    reloadCharacter();
}

// An unknown name changes nothing: ghosts and offset texts keep what they show.
void Self::selectAnimation(const std::string& name) {
    if (!character->dialogueAnimations.has(name)) return;
    // showOffsets reads the name from here, so this has to be set first.
    curSelectedAnim = name;
    showGhosts(name);
    showOffsets();
}

// Besides selecting, this fills the fields from which Add/Update and Remove take their names. A
// name without an animation, such as the blank row of an empty list, leaves everything as it is.
void Self::pickAnimation(const std::string& name) {
    const DialogueAnimation picked = character->dialogueAnimations.get(name);
    if (!picked) return;
    selectAnimation(name);
    animationDropDown->set_selectedLabel(name);
    animationInputText->set_text(picked.anim());
    loopInputText->set_text(picked.loop_name());
    idleInputText->set_text(picked.idle_name());
}

void Self::showGhosts(const std::string& name) {
    ghostLoop->playAnim(name);
    ghostIdle->playAnim(name, true);
}

// Needs curSelectedAnim to be set.
void Self::showOffsets() {
    const DialogueAnimation selected = character->dialogueAnimations.get(*curSelectedAnim);
    offsetLoopText->set_text("Loop: " + Value(selected.loop_offsets()).toString());
    offsetIdleText->set_text("Idle: " + Value(selected.idle_offsets()).toString());
}

// Counts in the file's list, null entries included, so the result fits for changing or erasing
// there. Names in the file are trimmed for the comparison, so the one asked for has to come
// trimmed, too. Of equal names the first is found.
int Self::indexOf(const std::string& name) const {
    const List<DialogueAnimation> all = file().animations();
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i] && trim(all[i].anim()) == name) return int(i);
    return -1;
}

void Self::addAnimation() {
    const std::string name(trim(*animationInputText->text));
    // The list must be in the record before it is fetched below, because a push has to reach the
    // file through the shared data.
    if (file().data->get("animations").kind() != Kind::List) file().set("animations", List<Value>());
    const List<DialogueAnimation> all = file().animations();
    const std::string loop = loopInputText->text, idle = idleInputText->text;
    if (character->dialogueAnimations.has(name)) {
        const DialogueAnimation known = all[size_t(indexOf(name))];
        // An update replaces only these two names, so the offsets already set by hand stay.
        known.set("loop_name", loop);
        known.set("idle_name", idle);
        reloadAnimations();
        // The animations were just built again, so ghosts that show this one have to start it
        // anew.
        if (curSelectedAnim == name) showGhosts(name);
        return;
    }
    all.push(DialogueAnimation(new Record{{"loop_name", loop},
                                          {"idle_offsets", List<int>{0, 0}},
                                          {"idle_name", idle},
                                          {"anim", name},
                                          {"loop_offsets", List<int>{0, 0}}}));
    listAnimations();
}

// Goes by the name in the text field, which may differ from what the drop-down shows.
void Self::removeAnimation() {
    const std::string name(trim(*animationInputText->text));
    const int index = indexOf(name);
    if (index < 0) return;
    const List<DialogueAnimation> all = file().animations();
    all.erase(size_t(index));
    listAnimations();
    // listAnimations has put the old label back, so this still tells whether the removed animation
    // was the one in the drop-down.
    if (all[0] && animationDropDown->selectedLabel == name) showGhosts(all[0].anim());
    for (const auto& field : {animationInputText, loopInputText, idleInputText}) field->set_text("");
}

void Self::reloadAnimations() {
    // The record is shared, but each portrait has animations of its own to build from it.
    for (const auto& portrait : {character, ghostLoop, ghostIdle}) portrait->reloadAnimations();
}

// After one came or went. The drop-down goes on showing what it showed.
void Self::listAnimations() {
    const std::string shown = animationDropDown->selectedLabel;
    reloadAnimations();
    reloadAnimationsDropDown();
    animationDropDown->set_selectedLabel(shown);
}

void Self::reloadAnimationsDropDown() {
    animationArray = {};
    for (const DialogueAnimation& each : file().animations())
        if (each) animationArray.push(each.anim());
    // Keeps a blank row 0 when there are no animations. pickAnimation ignores it.
    if (animationArray.empty()) animationArray.push("");
    animationDropDown->setData(FlxUIDropDownMenu::makeStrIdLabelArray(animationArray, true));
}

void Self::update(double elapsed) {
    if (!transitioning) {
        // Lips move while the text is being written. After that the loop gives way to the finished
        // pose, and asking for a loop first keeps that pose from starting over on each frame.
        if (!daText->finishedText) character->moveLips(false);
        else if (character->animationIsLoop()) character->playAnim(*character->animation->curAnim->name, true);
        // Otherwise letters typed into a field would act as keys, such as R resetting the view.
        if (!widgetInUse()) readKeys(elapsed);
    }
    EditorState::update(elapsed);
}

void Self::readKeys(double elapsed) {
    const auto& pressed = FlxG::keys->justPressed;
    if (pressed->SPACE() && isOnTab("Character")) {
        playExpression(false);
        daText->resetDialogue();
        updateTextBox();
    }
    moveView(elapsed);
    // Asks whether the animation still exists, because removeAnimation leaves its name in
    // curSelectedAnim.
    if (isOnTab("Animations") && curSelectedAnim && character->dialogueAnimations.has(*curSelectedAnim)) moveOffsets();
    if (pressed->H()) {
        if (isOnTab("Animations")) cycleGhosts();
        else hudGroup->visible = !hudGroup->visible;
    }
    if (pressed->R()) {
        camGame->set_zoom(1);
        mainGroup->setPosition(0, 0);
        hudGroup->visible = true;
    }
    // Compared here and not in a callback, so the change waits while a widget is in use.
    if (lastTab != UI_mainbox->get_selected_tab_id()) followTab();
    // On the Animations tab W and S belong to moveOffsets, which moves the red ghost with them.
    if (isOnTab("Character")) {
        if (pressed->W()) stepExpression(-1);
        if (pressed->S()) stepExpression(1);
    }
    if (pressed->ESCAPE()) leave();
    // Stands after moveView and whatever may have reloaded the character, so ghosts and bubble
    // follow within the same frame.
    for (const auto& ghost : {ghostLoop, ghostIdle}) ghost->setPosition(character->x, character->y);
    hudGroup->setPosition(mainGroup->x, mainGroup->y);
}

void Self::moveView(double elapsed) {
    const auto& held = FlxG::keys->pressed;
    // Pixels for this frame: J held for half a second moves the portrait by 150, with Shift by
    // 600.
    const double way = elapsed * (held->SHIFT() ? 1200 : 300);
    // In the order of ways: left, up, right, down. J pushes the portrait to the right, as if the
    // camera went left.
    const bool keys[] = {held->J(), held->I(), held->L(), held->K()};
    for (size_t i = 0; i < std::size(keys); ++i)
        if (keys[i]) mainGroup->setPosition(mainGroup->x + ways[i].x * way, mainGroup->y + ways[i].y * way);
    const double zoom = camGame->zoom;
    // The step is a share of the present zoom, so it looks even at any size: a frame of 0.02 s
    // leads from 1 to 0.98, but from 0.5 to 0.49.
    if (held->Q() && zoom > 0.1) camGame->set_zoom(std::max(zoom - zoom * elapsed, 0.1));
    if (held->E() && zoom < 1) camGame->set_zoom(std::min(zoom + zoom * elapsed, 1.0));
}

void Self::moveOffsets() {
    const auto& pressed = FlxG::keys->justPressed;
    const DialogueAnimation selected = character->dialogueAnimations.get(*curSelectedAnim);
    const double by = FlxG::keys->pressed->SHIFT() ? 10 : 1;
    const auto move = [&](const char* key, const Ref<DialogueCharacter>& ghost, const std::array<bool, 4>& keys) {
        for (size_t i = 0; i < keys.size(); ++i) {
            if (!keys[i]) continue;
            // This is the file's own list, so setting it changes what gets saved. A sprite is
            // drawn at its position minus its offset, hence A with Shift turns [0, 0] into [10, 0]
            // and the red ghost goes left.
            const List<Value> offset = pairOf(selected, key);
            offset.set(0, toInt(offset[0].to<int>() + ways[i].x * by));
            offset.set(1, toInt(offset[1].to<int>() + ways[i].y * by));
            // Moves the ghost at once, without building its animations again.
            ghost->offset->set(offset[0].to<int>(), offset[1].to<int>());
            showOffsets();
        }
    };
    move("loop_offsets", ghostLoop, {pressed->A(), pressed->W(), pressed->D(), pressed->S()});
    move("idle_offsets", ghostIdle, {pressed->LEFT(), pressed->UP(), pressed->RIGHT(), pressed->DOWN()});
}

void Self::cycleGhosts() {
    currentGhosts = (currentGhosts + 1) % 3;
    // From 0, the first press hides the red ghost, the second brings it back and hides the blue
    // one, the third shows both.
    ghostLoop->visible = currentGhosts != 1;
    ghostIdle->visible = currentGhosts != 2;
    for (const auto& ghost : {ghostLoop, ghostIdle}) ghost->set_alpha(currentGhosts == 0 ? ghostAlpha : 1);
}

void Self::followTab() {
    lastTab = UI_mainbox->get_selected_tab_id();
    const bool editsOffsets = isOnTab("Animations");
    // Fades by alpha and leaves visible alone, which the H key switches for the bubble and for the
    // ghosts.
    for (const auto& group : {mainGroup, hudGroup}) group->set_alpha(editsOffsets ? 0 : 1);
    for (const auto& ghost : {ghostLoop, ghostIdle}) ghost->set_alpha(editsOffsets ? ghostAlpha : 0);
    tipText->set_text(editsOffsets ? TIP_TEXT_OFFSET : TIP_TEXT_MAIN);
    offsetLoopText->visible = offsetIdleText->visible = editsOffsets;
    animText->visible = !editsOffsets;
    currentGhosts = 0;
    if (editsOffsets) return pickAnimation(expression().anim()); // the one that was on show
    updateTextBox();
    daText->resetDialogue();
    // Animations may have been removed on the other tab, so the index is brought back into range
    // before playExpression uses it.
    curAnim = objects::menus::wrapped(curAnim, file().animations().size());
    playExpression(false);
}

} // namespace states::editors

// Lists members by their C++ names, inherited ones such as transitioning included, so renaming one
// in its class means renaming it here. Private helpers such as pickAnimation aren't in the table.
CLASS(states::editors::DialogueCharacterEditorState, "states.editors.DialogueCharacterEditorState",
      backend::MusicBeatState) {
    STATICS(TIP_TEXT_MAIN, TIP_TEXT_OFFSET, DEFAULT_TEXT);
    MEMBERS(box, daText, tipText, offsetLoopText, offsetIdleText, animText, camGame, camHUD, mainGroup, hudGroup,
            character, ghostLoop, ghostIdle, curAnim, UI_typebox, UI_mainbox, leftCheckbox, centerCheckbox,
            rightCheckbox, curSelectedAnim, animationArray, animationDropDown, animationInputText, loopInputText,
            idleInputText, imageInputText, scaleStepper, xStepper, yStepper, blockPressWhileTypingOn, currentGhosts,
            lastTab, transitioning);
    MEMBERS(getEvent, addEditorBox, addTypeUI, addCharacterUI, addAnimationsUI, updateCharTypeBox, updateTextBox,
            reloadCharacter, reloadAnimationsDropDown);
    MEMBERS(_file, loadCharacter, saveCharacter, onLoadComplete, onLoadCancel, onLoadError, onSaveComplete,
            onSaveCancel, onSaveError);
}
