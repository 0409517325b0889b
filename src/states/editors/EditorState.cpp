/*
 * Ties the widgets of an editor screen to the data it edits, and shows its notices. A change by
 * the player reaches `getEvent`, which runs the function that `listenTo` stored for that widget.
 * `showValues` goes the other way and runs the functions from `keepShown`, so the widgets follow
 * data that the program changed. Both lists grow while the forms are built. The rest handles
 * keyboard focus, reloading of pictures and the way back to the menu.
 */
#include "states/editors/EditorState.hpp"

#include "Main.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/ui/FlxButton.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "states/editors/MasterEditorMenu.hpp"

namespace states::editors {

using backend::ClientPrefs, backend::Paths;

void EditorState::create() {
    if (Main::fpsVar) Main::fpsVar->visible = false;
    MusicBeatState::create();
}

void EditorState::destroy() {
    // Back to the player's own setting, not simply to visible.
    if (Main::fpsVar) Main::fpsVar->visible = ClientPrefs::data->showFPS;
    MusicBeatState::destroy();
}

void EditorState::getEvent(const std::string&, const Value& sender, const Value&, const List<Value>&) {
    // The event's name plays no part, and the first entry for a widget ends the search: a second
    // `listenTo` on the same widget would never be called.
    for (const auto& [widget, changed] : listeners)
        if (sender == Value(widget)) return changed();
}

void EditorState::listenTo(const Ref<Widget>& widget, const std::function<void()>& changed) {
    listeners.push_back({widget, changed});
}

void EditorState::keepShown(const std::function<void()>& show) {
    shown.push_back(show);
    // Runs at once, so the data it reads has to exist before the form is built.
    show();
}

void EditorState::showValues() const {
    for (const auto& show : shown) show();
}

void EditorState::say(const std::string& words, bool isProblem) {
    notice = objects::menus::outlined(20, 0, FlxG::width - 40, 20, "center", words);
    notice->set_y(FlxG::height - notice->height - 8);
    if (isProblem) notice->set_color(FlxColor::fromRGB(255, 150, 150));
    const auto shade = objects::menus::shade(0, notice->y - 8, FlxG::width, int(notice->height) + 16, 0.8);
    shade->scrollFactor->set();
    // A new notice replaces the old one instead of lying over it.
    if (noticeBand) remove(noticeBand, true);
    noticeBand = make<FlxTypedGroup>();
    noticeBand->cameras = {FlxG::cameras->list.back()};
    noticeBand->add(shade);
    noticeBand->add(notice);
    add(noticeBand);
    // The timer holds its own band, so the end of an earlier notice doesn't take away a later one.
    make<FlxTimer>()->start(isProblem ? 8 : 4, [self = Ref(this), band = noticeBand] { self->remove(band, true); });
}

void EditorState::addButton(const std::string& label, double fromMiddle, double y, const Function& onClick) {
    const auto button = make<FlxButton>(0, y, label, onClick);
    button->screenCenter(FlxAxes::X);
    button->set_x(button->x + fromMiddle);
    add(button);
}

Ref<Widget> EditorState::widgetInUse(bool leftByEnter) {
    // Taken before ESCAPE or ENTER can free the keyboard, so the caller still sees the widget in
    // that frame and doesn't also act on the key.
    const auto widget = Focus::holder();
    const bool isField = bool(widget.as<FlxUIInputText>());
    const auto& pressed = FlxG::keys->justPressed;
    ClientPrefs::toggleVolumeKeys(!isField);
    if (pressed->ESCAPE() || (isField && leftByEnter && pressed->ENTER())) Focus::give(nullptr);
    return widget;
}

void EditorState::forgetImage(const std::string& key) {
    Paths::clearStoredMemory(); // also that a picture was broken
    const std::string sheet = "/images/" + key + ".png", atlas = "/images/" + key + "/spritemap";
    for (const auto& [path, graphic] : Paths::currentTrackedAssets.all()) {
        // Matches the single sheet by the end of its path, and the pages of an atlas by their
        // folder.
        if (!graphic || (!path.ends_with(sheet) && path.find(atlas) == path.npos)) continue;
        Paths::currentTrackedAssets.remove(path);
        graphic->destroyOnNoUse = true;
        graphic->destroy();
    }
}

void EditorState::refreshImage(const std::string& key) {
    forgetImage(key);
    if (noticeBand) remove(noticeBand, true); // perhaps about the name before
    if (const std::string lack = lackOf(key); !lack.empty()) say(lack, true);
}

std::string EditorState::lackOf(const std::string& image) {
    const std::string path = "images/" + image;
    // Either form counts: for `menucharacters/Menu_Dad` the sheet
    // `images/menucharacters/Menu_Dad.png`, or an `Animation.json` in the folder of that name.
    const bool isThere =
        Paths::fileExists(path + ".png", "IMAGE") || Paths::fileExists(path + "/Animation.json", "TEXT");
    return isThere ? "" : "There is no " + path + ".png";
}

void EditorState::leave() {
    FlxG::mouse->set_visible(false);
    switchState(make<MasterEditorMenu>());
    FlxG::sound->playMusic(Paths::music("freakyMenu"));
}

} // namespace states::editors
