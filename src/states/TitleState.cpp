/*
 * Loads the saved data, shows the title screen and covers it with an intro whose lines come on the
 * beats of the menu music. create leads to startIntro, at once or after a delay, and that builds
 * the picture from back to front. From then on the music's time sets the Conductor's position,
 * beatHit counts beats and showIntroStep turns the count into lines, until beat 17 or a key calls
 * skipIntro. The next press goes to confirm, which leaves the screen. The static initialized tells
 * a first visit from later ones, and transitioning holds back input while a change or jingle is
 * under way.
 */
#include "states/TitleState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Highscore.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/time/FlxEase.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "shaders/ColorSwap.hpp"
#include "states/FlashingState.hpp"
#include "states/MainMenuState.hpp"
#include "states/OutdatedState.hpp"
#include "states/StoryMenuState.hpp"

namespace states {

using backend::ClientPrefs;
using backend::Paths;

namespace {
// Places are those of a screen of 1280 x 720, in the middle of the present one.
Ref<FlxSprite> sprite(double x, double y, const std::string& atlas) {
    return objects::menus::animated(x + (FlxG::width - 1280) / 2, y + (FlxG::height - 720) / 2, atlas);
}

// Both ends are included and follow what before already holds: numbers(0, 14, {30}) gives 30, then
// 0 to 14.
List<int> numbers(int first, int last, List<int> before = {}) {
    for (int i = first; i <= last; ++i) before.push(i);
    return before;
}

// Starts silent and rises to 0.7 within four seconds. playMusic comes first, since the fade acts
// on the music it sets.
void restartMusic() {
    FlxG::sound->playMusic(Paths::music("freakyMenu"), 0);
    FlxG::sound->music->fadeIn(4, 0, 0.7);
}
} // namespace

// A mod's file may be broken; the game's own is the next choice, then what stands here.
TitleScreenFileData TitleScreenFileData::load() {
    const std::string name = "images/gfDanceTitle.json";
    // The first round lets mods answer, the second ignores them. A file that isn't there is passed
    // over without a message.
    for (const bool ignoreMods : {false, true}) {
        const auto text = Paths::getTextFromFile(name, ignoreMods);
        if (!text) continue;
        try {
            // Text can be valid JSON without being an object; the throw sends that case the same
            // way as a parse error.
            if (const auto layout = json::parseLenient(*text).to<Ref<Record>>()) return TitleScreenFileData(layout);
            throw Error("no object");
        } catch (const Error& error) { trace(name + ": " + error.message); }
    }
    return TitleScreenFileData(new Record{
        {"titlex", 14}, {"titley", 60}, {"gfx", 616}, {"gfy", 22}, {"startx", 14}, {"starty", 540}, {"bpm", 120}});
}

// Zero, a negative number, NaN, infinity or no data at all gives 100. The 120 in load applies only
// when neither file could be used.
double TitleScreenFileData::bpm() const {
    const double beats = data ? data->get("bpm").to<double>() : 0;
    return beats > 0 && std::isfinite(beats) ? beats : 100;
}

TitleState::TitleState() = default;
TitleState::~TitleState() = default;

void TitleState::create() {
    Paths::clearStoredMemory();
    FlxG::save->bind("brisko", backend::CoolUtil::getSavePath()); // it may say which mods are on
    backend::Mods::pushGlobalMods();
    backend::Mods::loadTopMod();

    FlxG::fixedTimestep = false;
    FlxG::focusLostFramerate = 60;
    FlxG::keys->suppressedKeys = {FlxKey::TAB};

    // Read after the mods are set up, because their intro texts are merged in. Both bounds of the
    // random number are included, hence the size minus 1.
    const auto pairs = getIntroTextShit();
    if (!pairs.empty()) curWacky = pairs[size_t(FlxG::random->int_(0, int(pairs.size()) - 1))];
    MusicBeatState::create();
    // Has to precede both timers and startIntro, which use the preferences and titleJSON.
    loadSaved();
    FlxG::mouse->set_visible(false);

    // Without a stored choice about flashing lights the player is asked first. leftState keeps the
    // title from sending them there again once they have been.
    if (!FlxG::save->data->has("flashing") && !FlashingState::leftState) {
        skipNextTransIn = skipNextTransOut = true;
        return switchState(make<FlashingState>());
    }
    // A later visit needs no time for loading. On the first one, the pictures are loaded after 0.1
    // seconds and the intro begins after 1; the captured Ref keeps the state alive until then.
    if (initialized) return startIntro();
    make<FlxTimer>()->start(0.1, [self = Ref(this)] { self->loadPictures(); });
    make<FlxTimer>()->start(1, [self = Ref(this)] { self->startIntro(); });
}

// While there is nothing to see yet, so that the intro doesn't have to wait for them.
void TitleState::loadPictures() const {
    for (const char* name : {"logoBumpin", "gfDanceTitle", "titleEnter", "orbiloo_logo", "alphabet"})
        Paths::image(name);
    if (titleJSON.hasBackground()) Paths::image(titleJSON.backgroundSprite());
}

void TitleState::loadSaved() {
    ClientPrefs::loadPrefs();
    backend::Highscore::load();
    titleJSON = TitleScreenFileData::load();

    const Ref<Record> saved = FlxG::save->data;
    if (!initialized) {
        // Applied on the first visit only, so that coming back to the title doesn't undo a change
        // of window mode made since.
        if (saved->get("fullscreen") == Value(true)) FlxG::set_fullscreen(true);
        persistentUpdate = persistentDraw = true;
    }
    // Without an entry, the map in memory stays as it is; an entry that isn't such a map becomes
    // an empty one.
    if (saved->has("weekCompleted")) StoryMenuState::weekCompleted = saved->get("weekCompleted").or_(Map<bool>());
}

void TitleState::startIntro() {
    // Silent music is enough to move the song position, and so to bring the first beat, on which
    // restartMusic plays it from the start and fades it in.
    if (!initialized && !FlxG::sound->music) FlxG::sound->playMusic(Paths::music("freakyMenu"), 0);
    backend::Conductor::bpmChangeMap = {}; // those of the last song
    backend::Conductor::set_bpm(titleJSON.bpm());
    persistentUpdate = true;

    // Added from back to front: the intro's black screen comes last and hides the rest until
    // removeIntro.
    addBackground();
    addDancers();
    addPrompt();
    addIntro();
    // Tested before the flag is set, or the first intro would be skipped as well. update takes no
    // presses until the flag is set.
    if (initialized) skipIntro();
    initialized = true;
    Paths::clearUnusedMemory();
}

void TitleState::addBackground() {
    const auto background = make<FlxSprite>();
    background->antialiasing = ClientPrefs::data->antialiasing;
    if (!titleJSON.hasBackground()) background->makeGraphic(FlxG::width, FlxG::height, FlxColor::BLACK);
    else background->loadGraphic(Paths::image(titleJSON.backgroundSprite()));
    if (const double growth = backend::CoolUtil::screenGrowth(); growth > 1) {
        // updateHitbox takes over the scaled size, which screenCenter then needs to find the
        // middle.
        background->scale->set(growth, growth);
        background->updateHitbox();
        background->screenCenter();
    }
    add(background);
}

void TitleState::addDancers() {
    logoBl = sprite(titleJSON.titlex(), titleJSON.titley(), "logoBumpin");
    logoBl->animation->addByPrefix("bump", "logo bumpin", 24, false);
    logoBl->animation->play("bump");
    logoBl->updateHitbox();

    gfDance = sprite(titleJSON.gfx(), titleJSON.gfy(), "gfDanceTitle");
    // The frames of the dance are shared out between the two sides: 30 and 0 to 14 for the left,
    // 15 to 29 for the right.
    gfDance->animation->addByIndices("danceLeft", "gfDance", numbers(0, 14, {30}), "", 24, false);
    gfDance->animation->addByIndices("danceRight", "gfDance", numbers(15, 29), "", 24, false);

    add(gfDance);
    add(logoBl);
    // Without shaders swagShader stays null, and update then leaves the hue keys alone. With them,
    // one shader serves both sprites, so their hue changes together.
    if (!ClientPrefs::data->shaders) return;
    swagShader = make<shaders::ColorSwap>();
    gfDance->shader = logoBl->shader = swagShader->shader;
}

void TitleState::addPrompt() {
    titleText = sprite(titleJSON.startx(), titleJSON.starty(), "titleEnter");
    // Looks for the frames of the kind of atlas that can pulse. If there are none, the prompt uses
    // the other kind's name and newTitle stays false, which turns pulsePrompt off.
    const List<Ref<FlxFrame>> pulsing;
    titleText->animation->findByPrefix(pulsing, "ENTER IDLE", false);
    titleText->animation->findByPrefix(pulsing, "ENTER FREEZE", false);
    newTitle = !pulsing.empty();
    // With flashing lights turned off, a still picture answers the press, provided that the atlas
    // can pulse.
    const char* pressed = newTitle && !ClientPrefs::data->flashing ? "ENTER FREEZE" : "ENTER PRESSED";
    titleText->animation->addByPrefix("idle", newTitle ? "ENTER IDLE" : "Press Enter to Begin", 24);
    titleText->animation->addByPrefix("press", pressed, 24);
    titleText->animation->play("idle");
    titleText->updateHitbox();
    add(titleText);
}

void TitleState::addIntro() {
    credGroup = make<FlxSpriteGroup>();
    add(credGroup);
    // Isn't added to the screen itself: credGroup draws the lines, while this group only keeps
    // track of which are present.
    textGroup = make<FlxSpriteGroup>();
    blackScreen = make<FlxSprite>()->makeGraphic(FlxG::width, FlxG::height, FlxColor::BLACK);
    credGroup->add(blackScreen);

    portalLogo = make<FlxSprite>(0, FlxG::height * 0.52, Value(Paths::image("orbiloo_logo")));
    // Stands outside credGroup, so removeIntro has to take it away separately.
    add(portalLogo);
    portalLogo->visible = false;
    portalLogo->setGraphicSize(int(portalLogo->width * 0.8));
    portalLogo->updateHitbox();
    portalLogo->screenCenter(FlxAxes::X);
    portalLogo->antialiasing = ClientPrefs::data->antialiasing;
}

List<List<std::string>> TitleState::getIntroTextShit() const {
    const List<List<std::string>> entries;
    for (const std::string& line : backend::Mods::mergeAllTextsNamed("data/introText.txt", "assets/shared/")) {
        const List<std::string> parts;
        // A line such as "one--two" becomes the parts "one" and "two", which the intro shows on
        // different beats.
        for (const std::string_view part : split(line, "--")) parts.push(std::string(part));
        entries.push(parts);
    }
    return entries;
}

void TitleState::update(double elapsed) {
    if (FlxG::sound->music) backend::Conductor::songPosition = FlxG::sound->music->get_time();

    const auto pad = FlxG::gamepads->get_lastActive();
    const bool pressed =
        FlxG::keys->justPressed->ENTER() || get_controls()->get_ACCEPT() || (pad && pad->justPressed->START());
    if (newTitle) {
        // The timer runs from 0 to 2 and begins again. As a frame counts for at most 1 second, a
        // single subtraction always brings it back into range.
        titleTimer += std::clamp(elapsed, 0.0, 1.0);
        if (titleTimer > 2) titleTimer -= 2;
    }
    // One press does one thing: the branch that skips the intro can't also confirm in the same
    // frame.
    if (initialized && !skippedIntro) {
        if (pressed) skipIntro();
    } else if (initialized && !transitioning) {
        if (pressed) confirm();
        else if (newTitle) pulsePrompt();
    }
    if (swagShader) {
        // A held key turns the hue by 0.1 per second.
        if (get_controls()->get_UI_LEFT()) swagShader->set_hue(swagShader->hue - elapsed * 0.1);
        if (get_controls()->get_UI_RIGHT()) swagShader->set_hue(swagShader->hue + elapsed * 0.1);
    }
    MusicBeatState::update(elapsed);
}

void TitleState::pulsePrompt() {
    // The timer goes up to 1 and back down, so 0.5 and 1.5 look the same. With the standard values
    // both give a ratio of 0.5, the color 0xFF3399E5 and an alpha of 0.82.
    const double ratio = FlxEase::quadInOut(titleTimer < 1 ? titleTimer : 2 - titleTimer);
    const uint32_t from = uint32_t(titleTextColors[0]), to = uint32_t(titleTextColors[1]);
    uint32_t color = 0;
    // Each of the four channels is mixed by itself; mixing the whole number would carry from one
    // into the next.
    for (const int shift : {24, 16, 8, 0}) {
        const int start = from >> shift & 255, end = to >> shift & 255;
        color |= uint32_t(start + (end - start) * ratio) << shift;
    }
    titleText->set_color(int(color));
    titleText->set_alpha(std::lerp(titleTextAlphas[0], titleTextAlphas[1], ratio));
}

void TitleState::confirm() {
    // Takes back whatever color and alpha the pulse had reached.
    titleText->set_color(FlxColor::WHITE);
    titleText->set_alpha(1);
    titleText->animation->play("press");
    // In place of the intro's longer one, which would shine through the wipe.
    FlxG::get_camera()->flash(ClientPrefs::data->flashing ? FlxColor::WHITE : 0x4CFFFFFF, 1, {}, true);
    FlxG::sound->play(Paths::sound("confirmMenu"), 0.7);
    // Stops the pulse and further presses during the second in which the animation plays.
    transitioning = true;
    make<FlxTimer>()->start(1, [self = Ref(this)] {
        if (self->mustUpdate) switchState(make<OutdatedState>());
        else switchState(make<MainMenuState>());
        closedState = true;
    });
}

void TitleState::beatHit() {
    MusicBeatState::beatHit();
    // Beats can arrive before startIntro has made the sprites, hence the checks.
    if (logoBl) logoBl->animation->play("bump", true);
    if (gfDance) {
        danceLeft = !danceLeft;
        gfDance->animation->play(danceLeft ? "danceRight" : "danceLeft");
    }
    // An own count, which goes on when restartMusic sets the music back to its start on beat 1.
    if (initialized && !closedState) showIntroStep(++sickBeats);
}

void TitleState::showIntroStep(int beat) {
    // On show for beat 8 alone, together with the line that is added then.
    if (portalLogo) portalLogo->visible = beat == 8;
    switch (beat) {
    case 1:
        return restartMusic();
    case 2:
        return createCoolText({"Vexil Engine by"}, 40);
    case 4:
        addMoreText("the Tempovia", 40);
        return addMoreText("workshop", 40);
    case 5:
        return deleteCoolText();
    case 6:
        return createCoolText({"Not associated", "with"}, -40);
    case 8:
        return addMoreText("orbiloo", -40);
    case 9:
        return deleteCoolText();
    case 10:
        return addMoreText(curWacky[0]);
    case 12:
        return addMoreText(curWacky[1]);
    case 13:
        return deleteCoolText();
    case 14:
        return addMoreText("Tempovia");
    case 15:
        return addMoreText("goes");
    case 16:
        return addMoreText("Brisko");
    case 17:
        return skipIntro();
    }
}

// Each further line stands 60 pixels below the one before.
void TitleState::addLine(const std::string& text, size_t row, double offset) {
    // The row is counted from 0: with an offset of 40, the lines of beats 2 and 4 stand at 240,
    // 300 and 360.
    if (!credGroup || !textGroup) return;
    const auto line = make<objects::Alphabet>(0, 0, text);
    line->screenCenter(FlxAxes::X);
    line->set_y(200 + 60.0 * double(row) + offset);
    credGroup->add(line);
    textGroup->add(line);
}

void TitleState::createCoolText(const List<std::string>& lines, double offset) {
    for (size_t i = 0; i < lines.size(); ++i) addLine(lines[i], i, offset);
}

// The number of lines present is the next free row, so this continues a block that createCoolText
// began, or starts one after deleteCoolText.
void TitleState::addMoreText(const std::string& text, double offset) {
    if (textGroup) addLine(text, textGroup->members.size(), offset);
}

void TitleState::deleteCoolText() {
    while (textGroup && !textGroup->members.empty()) {
        const auto line = textGroup->members[0];
        // The true takes the entry out of the list instead of leaving a gap. The loop's end and
        // the rows in addMoreText depend on the shrinking size.
        credGroup->remove(line, true);
        textGroup->remove(line, true);
    }
}

// Reached from a press, from beat 17 and from startIntro on later visits; the flag lets only the
// first call through. playJingle is static and cleared here, so that a request is used up by one
// title.
void TitleState::skipIntro() {
    if (skippedIntro) return;
    skippedIntro = true;
    if (std::exchange(playJingle, false)) playEasterEgg();
    else removeIntro(4);
}

void TitleState::removeIntro(double flashSeconds) {
    remove(portalLogo);
    remove(credGroup);
    FlxG::get_camera()->flash(FlxColor::WHITE, flashSeconds);
}

void TitleState::playEasterEgg() {
    struct Jingle {
        std::string_view keyword;
        const char* sound;
        bool overMusic; // which goes on
    };
    constexpr Jingle jingles[] = {
        {"ORBILOO", "roll", false}, {"METRONOME", "stamp", false}, {"BRISKO", "record", true}};

    // Upper case on both sides, so the saved word may be written in either.
    const std::string keyword = toUpper(FlxG::save->data->get("vexilDevsEasterEgg").or_(std::string()));
    const auto* jingle = std::ranges::find(jingles, keyword, &Jingle::keyword);
    // An unknown word just ends the intro. It returns before transitioning is set, which nothing
    // would clear on this path.
    if (jingle == std::end(jingles)) {
        removeIntro(2);
        return restartMusic();
    }
    transitioning = true;
    const Ref self = this;
    // Such a sound plays over the running music, and the intro goes after 3.2 seconds. The others
    // drop the intro at once, and the menu music starts again when they end. In both cases input
    // waits until transitioning is cleared.
    if (jingle->overMusic) {
        FlxG::sound->play(Paths::sound(jingle->sound));
        make<FlxTimer>()->start(3.2, [self] {
            self->removeIntro(0.6);
            self->transitioning = false;
        });
        return;
    }
    removeIntro(3);
    FlxG::sound->play(Paths::sound(jingle->sound), 1, false, {}, true, [self] {
        restartMusic();
        self->transitioning = false;
    });
}

} // namespace states

CLASS(states::TitleState, "states.TitleState", backend::MusicBeatState) {
    STATICS(muteKeys, volumeDownKeys, volumeUpKeys, initialized, updateVersion, playJingle, closedState);
    MEMBERS(blackScreen, credGroup, textGroup, portalLogo, titleTextColors, titleTextAlphas, curWacky, mustUpdate,
            titleJSON, logoBl, gfDance, titleText, danceLeft, swagShader, transitioning, newTitle, titleTimer,
            sickBeats, skippedIntro, startIntro, skipIntro, getIntroTextShit, createCoolText, addMoreText,
            deleteCoolText);
}
