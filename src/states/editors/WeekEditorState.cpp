/*
 * Edits a week as the story menu will show it, with its title picture, characters, background and
 * song list around a form. Most fields are bound to weekFile by a key, and callbacks redraw the
 * part of the view that depends on them. reloadAllShit goes the other way and fills form and view
 * from weekFile, at the start and after a file was loaded. The file name isn't part of the week
 * and lives in the static weekFileName. The freeplay page receives weekFile when the user switches
 * over.
 */
#include "states/editors/WeekEditorState.hpp"

#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/MenuItem.hpp"
#include "objects/Menus.hpp"
#include "states/editors/Form.hpp"
#include "states/editors/WeekEditorFreeplayState.hpp"

namespace states::editors {

using backend::Paths;
using backend::WeekData;
using backend::WeekFileData;
using Self = WeekEditorState;

namespace {
bool isPicture(const std::string& name) { return Paths::fileExists("images/" + name + ".png", "IMAGE"); }
} // namespace

// Both are static and act through the current page, which is how the freeplay page can use
// saveWeek as well.
void Self::loadWeek() { current()->openFile(); }
void Self::saveWeek(const WeekFileData& week) { current()->save(week); }

Self::WeekEditorState() = default;
Self::~WeekEditorState() = default;

// A given week comes from the other page, so the file name is kept. Without one, the editor starts
// over with a new week and the default name.
void Self::construct(const WeekFileData& week) {
    WeekPage::construct();
    weekFile = week ? week : WeekData::createWeekFile();
    if (week) return;
    weekFileName = "week1";
    loadedWeek = {}; // chosen after the last visit was over
}

// The title and the form must exist before reloadAllShit, which writes to their sprites and
// fields.
void Self::create() {
    addTitle();
    addWeekView(*this, weekFile.weekCharacters(), bandTop + 435);
    addEditorBox();
    reloadAllShit();
    FlxG::mouse->set_visible(true);
    WeekPage::create();
}

void Self::addTitle() {
    weekThing = make<objects::MenuItem>(0, bandTop + 396, weekFileName);
    weekThing->set_y(weekThing->y + weekThing->height + 20);
    add(weekThing);
    add(make<FlxSprite>()->makeGraphic(FlxG::width, bandTop, FlxColor::BLACK));

    lock = objects::menus::animated(0, 0, "campaign_menu_UI_assets");
    lock->animation->addByPrefix("lock", "lock");
    lock->animation->play("lock");
    add(lock);
    missingFileText = objects::menus::outlined(0, 0, FlxG::width / 2.0, 24, "center", "", 2);
    missingFileText->visible = false;
    add(missingFileText);
}

void Self::addEditorBox() {
    UI_box = tabBox({"Week", "Other"}, 250, 375);
    UI_box->setPosition(FlxG::width - UI_box->width, FlxG::height - UI_box->height);
    addWeekUI();
    addOtherUI();
    UI_box->set_selected_tab_id("Week");
    add(UI_box);
    addButton("Load Week", -120, 650, [self = Ref(this)] { self->openAnother(); });
    addButton("Freeplay", 0, 650,
              [self = Ref(this)] { self->handOver(*make<WeekEditorFreeplayState>(self->weekFile)); });
    addButton("Save Week", 120, 650, [self = Ref(this)] { saveWeek(self->weekFile); });
}

void Self::addWeekUI() {
    Form form(this, UI_box, "Week", &Self::weekFile);
    form.trims = true;
    // Not bound to a key, because the one text stands for a whole list of songs; writeSongs takes
    // it apart.
    songsInputText = form.field(10, 30, 200, "", "Songs:", &Self::writeSongs);
    opponentInputText = form.field(10, 70, 70, Key("weekCharacters", 0, 3), "Characters:", &Self::updateText);
    boyfriendInputText = form.field(85, 70, 70, Key("weekCharacters", 1, 3), "", &Self::updateText);
    girlfriendInputText = form.field(160, 70, 70, Key("weekCharacters", 2, 3), "", &Self::updateText);
    backgroundInputText = form.field(10, 110, 120, Key("weekBackground"), "Background Asset:", &Self::reloadBG);
    displayNameInputText = form.field(10, 170, 200, Key("storyName"), "Display Name:", &Self::updateText);
    weekNameInputText = form.field(10, 230, 150, Key("weekName"), "Week Name (for Reset Score Menu):");
    // Goes to the static name instead of the week, so it outlasts a visit to the freeplay page.
    weekFileInputText = form.field(10, 270, 100, "", "Week File:", [](Self& editor, const std::string& name) {
        weekFileName = name;
        editor.reloadWeekThing();
    });
    hideCheckbox = form.check(10, 310, "Hide Week from Story Mode?", Key("hideStoryMode"));
}

void Self::addOtherUI() {
    Form form(this, UI_box, "Other", &Self::weekFile);
    form.trims = true;
    // The box says the opposite of what the week stores, so it is turned around here and again in
    // reloadAllShit.
    lockedCheckbox = form.check(10, 30, "Week starts Locked", false, [](Self& editor, bool locked) {
        editor.weekFile.set("startUnlocked", !locked);
        editor.showLock();
    });
    hiddenUntilUnlockCheckbox = form.check(10, 55, "Hidden until Unlocked", Key("hiddenUntilUnlocked"), nullptr, 110);
    form.text(10, 82, "Week File name of the Week you have\nto finish for Unlocking:");
    weekBeforeInputText = form.field(10, 110, 100, Key("weekBefore"));
    form.text(10, 150, "Difficulties:");
    difficultiesInputText = form.field(10, 170, 200, Key("difficulties"));
    form.text(10, 190, "Default difficulties are \"Easy, Normal, Hard\"\nwithout quotes.");
}

// The song names are joined as "A, B", the form that writeSongs splits again. Fields come before
// the view: showLock reads the checkbox, and reloadWeekThing reads the file name from its field.
void Self::reloadAllShit() {
    std::string songs;
    for (size_t i = 0; i < weekFile.songs().size(); ++i)
        songs += (i ? ", " : "") + weekFile.song(i)[0].to<std::string>();
    songsInputText->set_text(songs);
    weekFileInputText->set_text(weekFileName);
    lockedCheckbox->set_checked(!weekFile.startUnlocked());
    showValues();
    showLock();
    reloadBG();
    reloadWeekThing();
    updateText();
}

void Self::showLock() {
    lock->visible = lockedCheckbox->checked;
    // Only dimmed, as the setting matters for a week that starts locked.
    hiddenUntilUnlockCheckbox->set_alpha(lock->visible ? 1 : 0.4);
}

// A background without a picture is passed on as an empty name instead of the missing one.
void Self::reloadBG() {
    const std::string name = weekFile.weekBackground();
    showBackground(isPicture("menubackgrounds/menu_" + name) ? name : "");
}

// Shows either the title picture or the message about the missing file, never both. An empty name
// counts as missing. The position is worked out last, since a new picture can have another width.
void Self::reloadWeekThing() {
    const std::string name(trim(*weekFileInputText->text)), picture = "storymenu/" + name;
    weekThing->visible = !name.empty() && isPicture(picture);
    missingFileText->visible = !weekThing->visible;
    if (weekThing->visible) weekThing->loadGraphic(Paths::image(picture));
    else missingFileText->set_text("MISSING FILE: images/" + picture + ".png");
    recalculateStuffPosition();
    backend::DiscordClient::changePresence("Week Editor", "Editting: " + weekFileName);
}

// Centres both, but the lock follows the visible one, 10 pixels to its right: a title at x = 400
// that is 480 wide puts it at 890.
void Self::recalculateStuffPosition() {
    for (const Ref<FlxSprite>& title : {Ref<FlxSprite>(weekThing), Ref<FlxSprite>(missingFileText)}) {
        title->screenCenter(FlxAxes::X);
        if (title->visible) lock->set_x(title->x + title->width + 10);
    }
}

void Self::updateText() { showWeek(weekFile.storyName(), weekFile.weekCharacters(), weekFile.songs()); }

// By their places: icons and colours stay where they are.
void Self::writeSongs(const std::string& text) {
    const auto names = split(text, ",");
    const auto songs = weekFile.songs();
    weekFile.set("songs", songs); // there may have been none
    // Entries past the last name are dropped: typing "A, B" over three songs removes the third.
    // Added names get an entry from song(i) in the loop.
    songs.resize(names.size());
    for (size_t i = 0; i < names.size(); ++i) {
        const List<Value> song = weekFile.song(i);
        song.set(0, trim(names[i]));
        songs.set(i, song);
    }
    updateText();
}

void Self::update(double elapsed) {
    if (loadedWeek) {
        // Taken out of loadedWeek in the same step, so that the reload happens once and doesn't
        // undo edits in later frames. The page stays and only its contents change.
        weekFile = std::exchange(loadedWeek, {});
        reloadAllShit();
    }
    if (!widgetInUse() && FlxG::keys->justPressed->ESCAPE()) leave();
    WeekPage::update(elapsed);
    // After WeekPage::update, so that the lock and the message stand at the height the title has
    // in this frame.
    lock->set_y(*weekThing->y);
    missingFileText->set_y(weekThing->y + 36);
}

} // namespace states::editors

CLASS(states::editors::WeekEditorState, "states.editors.WeekEditorState", backend::MusicBeatState) {
    MEMBERS(txtWeekTitle, bgSprite, lock, txtTracklist, grpWeekCharacters, weekThing, missingFileText, weekFile, UI_box,
            blockPressWhileTypingOn, songsInputText, backgroundInputText, displayNameInputText, weekNameInputText,
            weekFileInputText, opponentInputText, boyfriendInputText, girlfriendInputText, hideCheckbox,
            weekBeforeInputText, difficultiesInputText, lockedCheckbox, hiddenUntilUnlockCheckbox);
    MEMBERS(getEvent, addEditorBox, addWeekUI, addOtherUI, reloadAllShit, reloadBG, reloadWeekThing,
            recalculateStuffPosition, updateText);
    STATICS(weekFileName, loadedWeek, _file, loadWeek, saveWeek, onLoadComplete, onLoadCancel, onLoadError,
            onSaveComplete, onSaveCancel, onSaveError);
}
