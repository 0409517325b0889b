/*
 * Builds the page of options for looks and sound, with a row of receptors that slides into view
 * while the note skin row is chosen. The receptors and options are made before the base class sets
 * up the page, since selecting a row already uses them. Most options just store their value; a few
 * have a callback that applies it at once to the receptors, the FPS counter or the music. Music
 * that was tried out is replaced by the menu tune when the page goes, unless a paused song is
 * waiting.
 */
#include "options/VisualsUISubState.hpp"

#include "Main.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTween.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSkin.hpp"
#include "objects/StrumNote.hpp"
#include "options/Option.hpp"
#include "options/OptionsState.hpp"

#include <cmath>

namespace options {

using backend::ClientPrefs;
using backend::Paths;
using objects::Note, objects::StrumNote;

namespace {
// Above the upper edge of the screen, where the receptors wait.
constexpr double hiddenY = -200;

// Has to be repeated when the texture changes, as another skin may have frames of another size.
void centerOnFrame(StrumNote& note) {
    note.centerOffsets();
    note.origin->set(note.frameWidth / 2.0, note.frameHeight / 2.0);
}

// The names that the game and its mods list, behind the usual one. A choice that no list has any more becomes that.
List<std::string> skinsOf(const std::string& folder, std::string& chosen, const std::string& usual) {
    const auto skins = backend::Mods::mergeAllTextsNamed("images/" + folder + "/list.txt");
    if (skins.empty()) return skins;
    if (!skins.contains(chosen)) chosen = usual;
    skins.insert(0, usual);
    return skins;
}
} // namespace

VisualsUISubState::VisualsUISubState() = default;
VisualsUISubState::~VisualsUISubState() = default;

void VisualsUISubState::construct() {
    title = "Visuals and UI";
    rpcTitle = "Visuals & UI Settings Menu";
    addReceptors();
    addSkins();
    addRest();
    BaseOptionsMenu::construct();
    // Added last, so that the receptors are drawn over the rows.
    add(notes);
}

void VisualsUISubState::addReceptors() {
    notes = make<GroupFor<StrumNote>>();
    const int lanes = int(Note::colArray.size());
    for (int lane = 0; lane < lanes; ++lane) {
        // Lanes share 560 pixels, starting 270 left of the middle: four of them stand 140 apart,
        // at -270, -130, 10 and 150.
        const auto note = make<StrumNote>(FlxG::width / 2.0 - 270 + 560.0 / lanes * lane, hiddenY, lane, 0);
        centerOnFrame(*note);
        note->playAnim("static");
        notes->add(note);
    }
}

void VisualsUISubState::addSkins() {
    auto& data = *ClientPrefs::data;
    const auto& usual = *ClientPrefs::defaultData;
    if (const auto skins = skinsOf("noteSkins", data.noteSkin, usual.noteSkin); !skins.empty()) {
        // Taken before the option is added, when the size of the list is the index that the new
        // row will get.
        noteOptionID = int(optionsArray.size());
        addOption(make<Option>("Note Skins:", "Select your prefered Note skin.", "noteSkin", "string", skins))
            ->onChange = [self = Ref(this)] { self->onChangeNoteSkin(); };
    }
    if (const auto skins = skinsOf("noteSplashes", data.splashSkin, usual.splashSkin); !skins.empty())
        addOption(make<Option>("Note Splashes:", "Select your prefered Note Splash variation or turn it off.",
                               "splashSkin", "string", skins));
}

void VisualsUISubState::addRest() {
    // Within this function the name hides the state's own add(). Rows appear in the order of these
    // calls.
    const auto add = [this](const char* name, const char* description, const char* variable, const char* type = "bool",
                            const List<std::string>& choices = List<std::string>(Null())) {
        return addOption(make<Option>(name, description, variable, type, choices));
    };
    // Coarser than the usual percentage: a press moves by 10 percent, and one decimal is enough to
    // store that. Held down, a key crosses the whole range in about 0.6 seconds.
    const auto addOpacity = [&](const char* name, const char* description, const char* variable) {
        const auto option = add(name, description, variable, "percent");
        option->scrollSpeed = 1.6;
        option->changeValue = 0.1;
        option->decimals = 1;
    };
    addOpacity("Note Splash Opacity", "How much transparent should the Note Splashes be.", "splashAlpha");
    add("Hide HUD", "If checked, hides most HUD elements.", "hideHud");
    add("Time Bar:", "What should the Time Bar display?", "timeBarType", "string",
        {"Time Left", "Time Elapsed", "Song Name", "Disabled"});
    add("Flashing Lights", "Uncheck this if you're sensitive to flashing lights!", "flashing");
    add("Camera Zooms", "If unchecked, the camera won't zoom in on a beat hit.", "camZooms");
    add("Score Text Zoom on Hit", "If unchecked, disables the Score text zooming\neverytime you hit a note.",
        "scoreZoom");
    addOpacity("Health Bar Opacity", "How much transparent should the health bar and icons be.", "healthBarAlpha");
    add("FPS Counter", "If unchecked, hides FPS Counter.", "showFPS")->onChange = [self = Ref(this)] {
        self->onChangeFPSCounter();
    };
    // The texts are both what is shown and what is stored, and onChangePauseMusic() compares with
    // "None", so a new wording has to be changed in both places.
    add("Pause Screen Song:", "What song do you prefer for the Pause Screen?", "pauseMusic", "string",
        {"None", "Breakfast", "Tea Time"})
        ->onChange = [self = Ref(this)] { self->onChangePauseMusic(); };
    add("Discord Rich Presence",
        "Uncheck this to prevent accidental leaks, it will hide the Application from your \"Playing\" box on Discord",
        "discordRPC");
    add("Combo Stacking",
        "If unchecked, Ratings and Combo won't stack, saving on System Memory and making them easier to read",
        "comboStacking");
}

void VisualsUISubState::changeSelection(int change) {
    // Comes first, as it updates the selection that the target depends on.
    BaseOptionsMenu::changeSelection(change);
    // There is no skin row if no skins are listed, and the receptors then stay hidden.
    if (noteOptionID < 0) return;
    const double target = curSelected == noteOptionID ? noteY : hiddenY;
    for (size_t i = 0; i < notes->items.size(); ++i) {
        const auto note = notes->items[i];
        // A slide that is still under way would go on pulling at the same position as the new one.
        if (const auto sliding = notesTween[i]) sliding->cancel();
        // The time depends on where the receptor is now. With a noteY of 90, coming in from -200
        // takes 200 / 290 / 3, about 0.23 seconds, and leaving from 90 about 0.1.
        notesTween.set(i, FlxTween::tween(note, {{"y", target}}, std::abs(note->y / (noteY - hiddenY)) / 3,
                                          {.ease = FlxEase::quadInOut}));
    }
}

// The new skin is already in the preferences when this runs, as the list stores a value before it
// calls back.
void VisualsUISubState::onChangeNoteSkin() {
    for (const auto& note : notes->items) {
        changeNoteSkin(note);
        centerOnFrame(*note);
    }
}

void VisualsUISubState::changeNoteSkin(const Ref<StrumNote>& note) {
    const std::string chosen = Note::defaultNoteSkin + Note::getNoteSkinPostfix();
    // Not every skin need exist in the chosen variant, so the default texture steps in.
    note->set_texture(objects::NoteSkin::exists(chosen) ? chosen : Note::defaultNoteSkin);
    note->playAnim("static");
}

void VisualsUISubState::onChangeFPSCounter() {
    // The counter may not exist, in which case the preference alone changes.
    if (Main::fpsVar) Main::fpsVar->visible = ClientPrefs::data->showFPS;
}

// Plays the chosen song as a sample. "None" turns down whatever is playing, and either way the
// page remembers that the music is no longer the menu's.
void VisualsUISubState::onChangePauseMusic() {
    const std::string& song = ClientPrefs::data->pauseMusic;
    if (song != "None") FlxG::sound->playMusic(Paths::music(Paths::formatToSongPath(song)));
    else if (FlxG::sound->music) FlxG::sound->music->set_volume(0);
    changedMusic = true;
}

void VisualsUISubState::destroy() {
    // With a paused song behind the menu, the tune isn't brought back, as leaving the menu leads
    // to the song and silences the music anyway.
    if (changedMusic && !OptionsState::onPlayState) FlxG::sound->playMusic(Paths::music("freakyMenu"), 1, true);
    changedMusic = false;
    BaseOptionsMenu::destroy();
}

} // namespace options

CLASS(options::VisualsUISubState, "options.VisualsUISubState", options::BaseOptionsMenu) {
    MEMBERS(noteOptionID, notes, notesTween, noteY, changedMusic, onChangeNoteSkin, changeNoteSkin, onChangeFPSCounter,
            onChangePauseMusic);
}
