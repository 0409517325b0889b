/*
 * Builds the chart editor, takes it back after a playtest and winds it down. create depends on its
 * order: takeChart settles _song, loadSong makes the tracks and mends the sections, the grid is
 * laid out from those, and the box comes later because its controls start from the tracks and the
 * song. closeSubState brings back the editor's music and position, and destroy saves what is
 * pending and clears what the Note classes share.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Difficulty.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/NoteTypesConfig.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxSave.hpp"
#include "objects/AttachedText.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "states/PlayState.hpp"
#include "states/editors/AttachedFlxText.hpp"
#include "states/editors/Form.hpp"

namespace states::editors {

using backend::ChartSection, backend::Conductor, backend::Paths;

namespace {
constexpr const char* help = "W/S or Mouse Wheel - Change Conductor's strum time\n"
                             "A/D - Go to the previous/next section\n"
                             "Left/Right - Change Snap\n"
                             "Up/Down - Change Conductor's Strum Time with Snapping\n"
                             "Left Bracket / Right Bracket - Change Song Playback Rate (SHIFT to go Faster)\n"
                             "ALT + Left Bracket / Right Bracket - Reset Song Playback Rate\n"
                             "Hold Shift to move 4x faster\n"
                             "Hold Control and click on an arrow to select it\n"
                             "Z/X - Zoom in/out\n"
                             "Esc - Test your chart inside Chart Editor\n"
                             "Enter - Play your chart\n"
                             "Q/E - Decrease/Increase Note Sustain Length\n"
                             "Space - Stop/Resume song";

Ref<Record> newChart() {
    // Has no sections yet; mendSections adds them once the length of the music is known.
    return new Record{{"song", "Test"},      {"notes", List<Value>()}, {"events", List<Value>()}, {"bpm", 150},
                      {"needsVoices", true}, {"player1", "bf"},        {"player2", "dad"},        {"gfVersion", "gf"},
                      {"speed", 1},          {"stage", "stage"}};
}
} // namespace

ChartingState::ChartingState()
    : eventStuff(builtInEvents()) {
    savedMessage = "Successfully saved LEVEL DATA.";
    failedMessage = "Problem saving Level data";
}

ChartingState::~ChartingState() = default;

void ChartingState::create() {
    takeChart();
    findNoteTypes();
    const auto background = objects::menus::background("menuDesat", int(0xFF222222));
    background->scrollFactor->set();
    add(background);
    add(gridLayer = make<FlxTypedGroup>());
    add(waveformSprite = make<FlxSprite>(GRID_SIZE, 0)->makeGraphic(1, 1, 0x00FFFFFF));
    addIcons();
    // Made before reloadGridLayer so that the groups exist when the grid is built, but added to
    // the state further down.
    curRenderedSustains = make<GroupFor<FlxSprite>>();
    curRenderedNotes = make<GroupFor<objects::Note>>();
    curRenderedNoteType = make<GroupFor<AttachedFlxText>>();
    nextRenderedSustains = make<GroupFor<FlxSprite>>();
    nextRenderedNotes = make<GroupFor<objects::Note>>();
    FlxG::mouse->set_visible(true);

    updateJsonData();
    loadSong();
    reloadGridLayer();
    addPlayLine();
    addBox();
    updateHeads();
    // Taken after loadSong, so the text includes the sections that were filled in.
    latest = json::print(_song.data);
    // Members are drawn in the order they were added, so the notes come out above the grid, the
    // waveform and the play line.
    for (const Ref<FlxBasic>& group : std::initializer_list<Ref<FlxBasic>>{
             curRenderedSustains, curRenderedNotes, curRenderedNoteType, nextRenderedSustains, nextRenderedNotes})
        add(group);
    zoomTxt = addText(10, 10, "Zoom: 1 / 1");
    cameFrom(backend::Song::fileOf(_song), inFolder(nameOfFile()));
    EditorFiles::create();
}

void ChartingState::takeChart() {
    // A chart that the game already holds is edited as it is. Otherwise the new one goes to
    // PlayState::SONG as well, so that game and editor have the same song.
    if (PlayState::SONG) _song = PlayState::SONG;
    else {
        backend::Difficulty::resetList();
        PlayState::SONG = _song = backend::ChartSong(newChart());
    }
    backend::Song::onLoadJson(_song); // it may come from a script
    mendEvents();
    showPresence();
    // Read here and not left to the boxes, since the grid is first built before the Charting tab
    // exists.
    vortex = FlxG::save->data->get("chart_vortex").to<bool>();
    ignoreWarnings = FlxG::save->data->get("ignoreWarnings").to<bool>();
    currentSongName = Paths::formatToSongPath(_song.song());
    // Puts the new key in and compares the old one: the same song keeps its section, another
    // starts at 0. mendSections later fits a kept number to the sections there are.
    if (std::exchange(lastSong, currentSongName) != currentSongName) curSec = 0;
    Conductor::set_bpm(_song.bpm());
    Conductor::mapBPMChanges(_song);
}

void ChartingState::showPresence() {
    backend::DiscordClient::changePresence("Chart Editor", replaceAll(_song.song(), "-", " "));
}

void ChartingState::addIcons() {
    const auto events = make<FlxSprite>(-GRID_SIZE - 5, -90)->loadGraphic(Paths::image("eventArrow"));
    events->antialiasing = backend::ClientPrefs::data->antialiasing;
    events->setGraphicSize(30, 30);
    add(events);
    leftIcon = make<objects::HealthIcon>("bf");
    rightIcon = make<objects::HealthIcon>("dad");
    for (const auto& [icon, x] : {std::pair(leftIcon, GRID_SIZE + 10.0), std::pair(rightIcon, GRID_SIZE * 5.2)}) {
        icon->scrollFactor->set(1, 1);
        // A width of 0 lets it follow from the height, so the icon keeps its proportions.
        icon->setGraphicSize(0, 45);
        icon->setPosition(x, -100);
        add(icon);
    }
}

Ref<FlxText> ChartingState::addText(double x, double y, const std::string& words) {
    const auto text = make<FlxText>(x, y, 0, words, 16);
    // Without arguments this sets both factors to 0, which holds the text still on the screen
    // while the camera follows the song.
    text->scrollFactor->set();
    add(text);
    return text;
}

void ChartingState::addPlayLine() {
    bpmTxt = addText(FlxG::width / 2 + CAM_OFFSET, 50);
    add(strumLine = make<FlxSprite>(0, 50)->makeGraphic(GRID_SIZE * columns, 4));
    quant = make<objects::AttachedSprite>("chart_quant", "chart_quant");
    quant->animation->addByPrefix("q", "chart_quant", 0, false);
    // With a frame rate of 0 the animation stands on frame curQuant, so the picture serves as a
    // pointer to the chosen snap.
    quant->animation->play("q", true, false, curQuant);
    quant->sprTracker = strumLine;
    quant->xAdd = -32;
    quant->yAdd = 8;
    add(quant);
    add(strumLineNotes = make<GroupFor<objects::StrumNote>>());
    for (int lane = 0; lane < 8; ++lane) {
        // Column 0 is left free, so lane 0 stands one cell to the right. Lanes 0 to 3 and 4 to 7
        // repeat the same four directions. playNotes looks strums up by lane, so they must be
        // added in this order.
        const auto strum = make<objects::StrumNote>(GRID_SIZE * (lane + 1), strumLine->y, lane % 4, 0);
        strum->setGraphicSize(GRID_SIZE, GRID_SIZE);
        strum->updateHitbox();
        strum->playAnim("static", true);
        strum->scrollFactor->set(1, 1);
        strumLineNotes->add(strum);
    }
    camPos = make<FlxObject>(strumLine->x + CAM_OFFSET, strumLine->y, 1, 1);
    dummyArrow = make<FlxSprite>()->makeGraphic(GRID_SIZE, GRID_SIZE);
    add(dummyArrow);
}

void ChartingState::addBox() {
    UI_box = tabBox({"Song", "Section", "Note", "Events", "Charting", "Data"}, 300, 400);
    UI_box->setPosition(FlxG::width / 2 + GRID_SIZE / 2, 25); // the grid ends in the middle of the screen
    // The help is placed by the box's position and height, so the box has to be made and moved
    // first.
    addHelp();
    add(UI_box);
    addSongUI();
    addSectionUI();
    addNoteUI();
    addEventsUI();
    addChartingUI();
    addDataUI();
}

// Between the box and the screen's lower edge.
void ChartingState::addHelp() {
    text = help;
    const auto lines = linesOf(text);
    const double top = UI_box->y + UI_box->height + 8;
    // Lines move closer together when they would run off the screen. With 287 pixels left, the 13
    // lines could have 22.08 each and get 22; more lines would get less.
    const double lineHeight = std::min(22.0, (FlxG::height - top) / double(lines.size()));
    for (size_t i = 0; i < lines.size(); ++i) {
        const double y = top + lineHeight * double(i);
        const auto line = objects::menus::text(UI_box->x, y, 0, 12, "left", std::string(lines[i]));
        line->scrollFactor->set();
        add(line);
    }
}

// The playtest had the music, and has left its own tempo.
void ChartingState::closeSubState() {
    // Clears the flag as it is read, so that closing some other substate later doesn't restart the
    // music and move the song.
    if (std::exchange(playtesting, false)) {
        generateSong();
        // Must follow generateSong, which sets an onComplete of its own.
        FlxG::sound->music->onComplete = playtestingOnComplete;
        // Pauses the music that generateSong has started and puts the voices and the Conductor at
        // playtestingTime too.
        seek(playtestingTime);
        updateGrid();
        showPresence();
    }
    EditorState::closeSubState();
}

void ChartingState::destroy() {
    // A negative changedAgo means that no change is waiting, so nothing is written. Saving comes
    // before the base class takes the editor apart.
    if (changedAgo >= 0) autosaveSong(); // somebody closed the window
    // These shaders belong to the Note class and not to this state, so they would stay on for the
    // next one.
    objects::Note::globalRgbShaders = {};
    backend::NoteTypesConfig::clearNoteTypesData();
    EditorFiles::destroy();
}

} // namespace states::editors
