/*
 * Drives the chart editor with simulated clicks, keys and passing time, then compares what is left
 * in the chart with expected JSON text. Charter prepares a song, opens the editor on it and turns
 * grid cells or spots in the tabbed box into clicks; some cases call the editor's methods and
 * callbacks directly instead. On opening, the editor takes its chart from PlayState::SONG, so a
 * case that assigns another chart there has to call open() afterwards. Some state is static, such
 * as the current section, and outlives a screen, so a reopened editor carries on from it.
 */
#include "states/Song.hpp"
#include "states/editors/ChartingState.hpp"
#include "states/editors/EditorPlayState.hpp"

#include "backend/Difficulty.hpp"
#include "backend/Song.hpp"
#include "core/Files.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"

#include <doctest/doctest.h>

using backend::ClientPrefs, backend::Conductor;
using states::editors::ChartingState, states::editors::EditorPlayState;

namespace {
// At 100 beats a minute a beat lasts 60000 / 100 = 600 ms, a step 150 ms and a section of four
// beats 2400 ms. Most of the expected times below are multiples of these.
constexpr const char* empty = R"({"song": "Test", "bpm": 100, "notes": []})";

// Somebody who charts a song of ten seconds.
class Charter : public Song {
public:
    // The chart is JSON text and the files are pairs of path and contents. With zero seconds
    // nothing is recorded.
    explicit Charter(const std::string& chart = empty,
                     std::initializer_list<std::pair<const char*, const char*>> files = {}, double seconds = 10)
        : Song(chart, files) {
        // This has to come before open(), so that the editor finds the recording when it starts.
        if (seconds > 0) record(seconds);
        open();
    }

    // Also serves to reopen the editor in the middle of a case. It replaces the editor member, so
    // a reference taken from it earlier still means the former screen; go through charter.editor
    // afterwards.
    void open() {
        editor = enter<ChartingState>();
        pass(0.7); // until the wipe is gone
    }
    // What lies there on that page of the box.
    void use(int tab, double x, double y) {
        // The page is turned first, because a click reaches what is shown at that moment. The 20
        // steps over the row of tabs, and the 8 puts the click inside the widget instead of on its
        // corner.
        editor->UI_box->set_selected_tab(tab);
        clickAt(editor->UI_box->x + x + 8, editor->UI_box->y + 20 + y + 8);
    }

    // Column 0 holds the events, then come the lanes.
    void click(int column, double step) {
        // The grid scrolls beneath the play line, which stays at 360 on the screen, so the top of
        // the grid lies at 360 minus the line's own y. The halves aim at the middle of a cell.
        // With cells of 40 pixels and the line at 0, column 2 and step 4 give x = 280 + 100 = 380
        // and y = 360 + 180 = 540. A step is one cell high here, which holds at zoom 2.
        clickAt(280 + ChartingState::GRID_SIZE * (column + 0.5),
                360 - editor->strumLine->y + ChartingState::GRID_SIZE * (step + 0.5));
    }
    void clickWith(int key, int column, double step) {
        // The key stays down during the click and is let go afterwards, so that it doesn't change
        // what the next click means.
        this->key(key);
        click(column, step);
        this->key(key, false);
    }
    // As text, a comparison covers the order of the notes and how many fields each one has, not
    // just their values. A note is its time, lane and hold length, then perhaps its type.
    std::string notes(size_t section = 0) const { return json::print(editor->_song.notes()[section].sectionNotes()); }
    std::string events() const { return json::print(editor->_song.events()); }

    Ref<ChartingState> editor;
};
} // namespace

TEST_CASE("clicks place, select and remove what stands on the grid") {
    Charter charter;
    CHECK(charter.editor->_song.notes().size() == 6); // as many as the song is long
    charter.click(2, 4);
    // Step 4 is 4 * 150 = 600 ms, and column 2 is lane 1, since column 0 belongs to the events.
    CHECK(charter.notes() == "[[600,1,0]]");
    charter.clickWith(FlxKey::CONTROL, 8, 2);
    // With CONTROL on an empty cell a second note appears four lanes away, here lane 3 for lane 7.
    CHECK(charter.notes() == "[[600,1,0],[300,7,0],[300,3,0]]");
    charter.press({FlxKey::E});
    // E adds one step of 150 ms to the selected note, which is the one clicked and not its twin.
    CHECK(charter.notes() == "[[600,1,0],[300,7,150],[300,3,0]]");
    // On a cell that is taken, CONTROL selects the note instead of removing it.
    charter.clickWith(FlxKey::CONTROL, 2, 4);
    // The note has no hold yet, so Q must leave it at 0. Were it to go down to -150, the E after
    // it would give 0 and not 150.
    charter.press({FlxKey::Q});
    charter.press({FlxKey::E});
    CHECK(charter.notes() == "[[600,1,150],[300,7,150],[300,3,0]]");
    charter.editor->currentType = 3;
    // ALT gives the current type to the note that is already there, and keeps its time, lane and
    // hold.
    charter.clickWith(FlxKey::ALT, 2, 4);
    CHECK(charter.notes() == R"([[600,1,150,"Hurt Note"],[300,7,150],[300,3,0]])");
    charter.editor->currentType = 2;
    charter.clickWith(FlxKey::ALT, 2, 4);
    CHECK(charter.notes() == R"([[600,1,150,"Hey!"],[300,7,150],[300,3,0]])");
    // Plain clicks on taken cells remove the notes, one at a time: the twins of lanes 7 and 3 go
    // separately.
    charter.click(8, 2);
    charter.click(4, 2);
    CHECK(charter.notes() == R"([[600,1,150,"Hey!"]])");

    charter.editor->value1InputText->set_text("BF");
    charter.editor->eventDropDown->set_selectedId("2");
    charter.click(0, 3);
    charter.clickWith(FlxKey::ALT, 0, 3); // it has no type
    CHECK(charter.events() == R"([[450,[["Hey!","BF",""]]]])");
    charter.click(0, 3);
    CHECK(charter.events() == "[]");
}

TEST_CASE("times and places of the grid are those of each other") {
    Charter charter(R"({"song": "Test", "bpm": 100, "notes": [
        {"sectionNotes": [], "sectionBeats": 4}, {"sectionNotes": [], "sectionBeats": 3, "changeBPM": true, "bpm": 200},
        {"sectionNotes": [], "sectionBeats": 1.5}]})");
    auto& editor = *charter.editor;
    // The height is that of the whole grid and the step that of one step of time, both at the
    // given zoom.
    struct Case {
        int section, zoom;
        double start, height, step; // ms, pixels, pixels
    };
    // Section 1 starts at 4 * 600 = 2400 ms. It has three beats of 300 ms, so section 2 starts at
    // 3300 and keeps the tempo of 200. At zoom 2 a step is 40 pixels: 3 beats * 4 steps * 40 =
    // 480. In the last case six steps of 10 pixels would need 60, but the grid ends after one full
    // cell of 40.
    for (const auto& [section, zoom, start, height, step] :
         {Case{0, 2, 0, 640, 40}, Case{0, 0, 0, 160, 10}, Case{1, 2, 2400, 480, 40}, Case{1, 4, 2400, 1440, 120},
          Case{2, 2, 3300, 240, 40}, Case{2, 0, 3300, 40, 10}}) {
        CAPTURE(section);
        CAPTURE(zoom);
        editor.curZoom = zoom;
        editor.changeSection(section);
        // The zoom index is set by hand above, so the grid has to be rebuilt before it is
        // measured.
        editor.updateZoom();
        const double beats = editor.getSectionBeats();
        CHECK(editor.sectionStartTime() == doctest::Approx(start));
        CHECK(*editor.gridBG->height == height);
        CHECK(editor.getYfromStrumNotes(Conductor::stepCrochet, beats) == doctest::Approx(step));
        // The play line covers the whole height in the whole time of the section, whatever was cut off.
        Conductor::songPosition = editor.sectionStartTime(1);
        // The position is now the start of the following section, which is the end of this one, so
        // the line has to stand at the lower edge of the grid.
        editor.strumLineUpdateY();
        CHECK(*editor.strumLine->y == doctest::Approx(height));
        CHECK(editor.getStrumTime(height * beats / 4, false) == doctest::Approx(beats * 4 * Conductor::stepCrochet));
    }
}

TEST_CASE("the playtest plays what is charted from there, and gives the editor back as it was") {
    Charter charter(R"({"song": "Test", "bpm": 100, "notes": [
        {"mustHitSection": true, "sectionNotes": [[300, 0, 0], [600, 0, 0], [900, 1, 600], [1200, 4, 0]]},
        {"mustHitSection": true, "sectionNotes": [], "changeBPM": true, "bpm": 150}]})");
    // The playtest begins where the music stands, so the note at 300 ms is left out.
    FlxG::sound->music->set_time(600);
    charter.pass(1 / 60.0);
    charter.press({FlxKey::ESCAPE});
    const auto play = (*charter.editor->subState).as<EditorPlayState>();
    REQUIRE(play);
    // Three notes remain, and the hold of 600 ms is 600 / 150 = 4 steps long, which makes five
    // pieces. Both lists are added up because notes move from one to the other as they come due.
    CHECK(play->unspawnNotes.size() + play->notes->items.size() == 8); // without the first, with five pieces
    charter.pass(0.6 - 1 / 60.0);
    charter.key(FlxKey::A);
    // The key state and the key event are separate inputs, so the test supplies both for a single
    // hit.
    play->onKeyPress(make<KeyboardEvent>("keyDown", int(FlxKey::A)));
    charter.key(FlxKey::A, false);
    CHECK(play->songHits == 1);
    charter.pass(2.5);
    // The note at 1200 is in lane 4, on the opponent's side, and counts neither as a hit nor as a
    // miss. One hit out of two makes the 50% below.
    CHECK(play->songMisses == 1); // the hold is one note
    CHECK(play->scoreTxt->text == "Hits: 1 | Misses: 1 | Rating: 50% - SDCB");
    CHECK(*Conductor::bpm == 150); // of the section that it has reached
    charter.press({FlxKey::ESCAPE});
    CHECK_FALSE(*charter.editor->subState);
    // Time, tempo and playing state return to what they were before the playtest, although it had
    // run on into the second section.
    CHECK(FlxG::sound->music->get_time() == doctest::Approx(600));
    CHECK_FALSE(FlxG::sound->music->get_playing());
    CHECK(*Conductor::bpm == 100);
    CHECK_FALSE(charter.editor->playtesting);
}

TEST_CASE("the tools of a section copy, swap and clear its notes and events") {
    Charter charter(R"({"song": "Test", "bpm": 100, "events": [[100, [["A", "1", ""]]]], "notes": [
        {"sectionNotes": [[0, 0, 0], [600, 5, 300, "Hey!"]]}, {"sectionNotes": []}]})");
    const std::string first = R"([[100,[["A","1",""]]]])", both = R"([[100,[["A","1",""]]],[2500,[["A","1",""]]]])";
    // Copying happens in section 0. Going on to section 1 must leave what was copied in place for
    // the first row below.
    charter.use(1, 10, 190); // copy
    charter.press({FlxKey::D});
    // The rows build on each other, so their order matters. Pasting moves times by one section: 0
    // becomes 2400, and the event at 100 becomes 2500. Swapping changes sides, lane 0 to 4 and 5
    // to 1. Mirroring turns each side round, 4 to 7 and 1 to 2. The duet adds each note again on
    // the other side. Clearing takes the event of this section along but spares the one of section
    // 0.
    const struct {
        const char* tool;
        double x, y;
        std::string notes, events;
    } cases[] = {
        {"paste", 110, 190, R"([[2400,0,0],[3000,5,300,"Hey!"]])", both},
        {"swap", 10, 255, R"([[2400,4,0],[3000,1,300,"Hey!"]])", both},
        {"mirror", 110, 330, R"([[2400,7,0],[3000,2,300,"Hey!"]])", both},
        {"duet", 10, 330, R"([[2400,7,0],[3000,2,300,"Hey!"],[2400,3,0],[3000,6,300,"Hey!"]])", both},
        {"clear", 210, 190, "[]", first},
        {"copy the last one", 10, 285, R"([[2400,0,0],[3000,5,300,"Hey!"]])", both},
    };
    for (const auto& [tool, x, y, notes, events] : cases) {
        CAPTURE(tool);
        charter.use(1, x, y);
        CHECK(charter.notes(1) == notes);
        CHECK(charter.events() == events);
    }
    // All the tools worked on section 1, so the section they were copied from must be unchanged.
    CHECK(charter.notes() == R"([[0,0,0],[600,5,300,"Hey!"]])");
}

TEST_CASE("charts open whatever they hold, and keep what nobody knows") {
    // What is kept is the text of section 0 after opening. Type number 3 turns into its name,
    // while 0, 99 and an empty name are dropped. An empty name stays if another field follows it,
    // since that field would otherwise move up into its place.
    const struct {
        std::string chart, kept;
        double seconds;
    } cases[] = {
        {R"({"notes": []})", "[]", 0},
        {R"({"bpm": -100, "notes": [null, 5]})", "[]", 1},
        {R"({"bpm": 1e9, "notes": [{"sectionBeats": 1e9, "sectionNotes": [[0, 0, 1e300]]}]})", "[[0,0,1e+300]]", 1},
        {R"({"bpm": 100, "notes": [{"sectionNotes": [[0, 2147483647, -1e300]]}]})", "[[0,2147483647,-1e+300]]", 1},
        {R"({"bpm": 100, "notes": [{"sectionBeats": 0, "sectionNotes": [[0, 0, 0]]}]})", "[[0,0,0]]", 1},
        {R"({"bpm": 100, "events": [[0, []], [0, 5]], "notes": [{"sectionNotes": [[0, 9], [0]]}]})", "[[0,9],[0]]", 1},
        {R"({"bpm": 100, "notes": [{"sectionNotes":
            [[0, 1, 0, 3], [0, 1, 0, 0], [0, 1, 0, ""], [0, 1, 0, "", 7], [0, 1, 0, 99], [0, 1, 0, "Own", 7]]}]})",
         R"([[0,1,0,"Hurt Note"],[0,1,0],[0,1,0],[0,1,0,"",7],[0,1,0],[0,1,0,"Own",7]])", 1},
    };
    // Apart from the checks, the steps in this loop just have to come to an end without failing,
    // on charts with absurd tempos, lengths and lanes.
    for (const auto& [chart, kept, seconds] : cases) {
        CAPTURE(chart);
        Charter charter(chart, {}, seconds);
        CHECK(ChartingState::curSec == 0);
        CHECK(charter.notes() == kept);
        charter.clickWith(FlxKey::CONTROL, 0, 0); // an event, where there is one
        charter.use(3, 250, 50);
        charter.use(1, 10, 285); // copies nothing without end
        charter.press({FlxKey::D});
        charter.use(1, 10, 285);
        charter.press({FlxKey::A});
        charter.press({FlxKey::DOWN});
        charter.press({FlxKey::SPACE});
        charter.pass(0.2);
        charter.press({FlxKey::ESCAPE}); // the playtest
        charter.pass(0.7);
        charter.press({FlxKey::ESCAPE});
        // A section before the first counts as the first.
        charter.editor->changeSection(-5);
        CHECK(ChartingState::curSec == 0);
    }
}

TEST_CASE("keys move through the song, whatever the player's delay") {
    Charter charter;
    ClientPrefs::data->noteOffset = 500;
    const auto& music = FlxG::sound->music;
    // Each row starts from where the one before it stopped. From section 0, A goes round to 9600,
    // the last section start within the ten seconds, and another A goes back 2400 to 7200. The
    // offset of 500 ms must not show up in any of these times.
    const struct {
        int key;
        double time;
    } cases[] = {{FlxKey::DOWN, 150}, {FlxKey::DOWN, 300}, {FlxKey::UP, 150}, {FlxKey::D, 2400},
                 {FlxKey::UP, 2250},  {FlxKey::R, 0},      {FlxKey::A, 9600}, {FlxKey::A, 7200}};
    for (const auto& [key, time] : cases) {
        charter.press({key});
        CHECK(music->get_time() == doctest::Approx(time).epsilon(1e-4));
    }
    // A held lane draws its note out to the play line, but never back beyond its start.
    ChartingState::vortex = true;
    charter.key(FlxKey::ONE);
    charter.pass(1 / 60.0);
    // Three presses down move the line by 450 ms, and the hold comes out one step shorter, at 300.
    // Three presses up bring the line back to the note, and the length stops at 0.
    for (const auto& [key, length] : {std::pair(FlxKey::DOWN, 300), std::pair(FlxKey::UP, 0)}) {
        for (int i = 0; i < 3; ++i) {
            charter.press({key});
            charter.pass(0.15);
        }
        CHECK(charter.editor->curSelectedNote[2].to<double>() == doctest::Approx(length));
    }
    charter.key(FlxKey::ONE, false);
    // At its end the song waits at its beginning.
    music->set_time(9900);
    // The music stands 100 ms before its end, so the 0.3 seconds below carry it past that.
    charter.press({FlxKey::SPACE});
    charter.pass(0.3);
    CHECK(ChartingState::curSec == 0);
    for (const auto& track : {music, charter.editor->vocals}) {
        CHECK_FALSE(track->get_playing());
        CHECK(track->get_time() == 0);
    }
}

TEST_CASE("the waveform covers the section at any zoom") {
    Charter charter(R"({"song": "Test", "bpm": 100, "notes": [{"sectionBeats": 7}, {}]})");
    FlxG::save->data->set("chart_waveformInst", true);
    auto& editor = *charter.editor;
    // The zoom is an index, and the last round returns to 2 to show that the picture also shrinks
    // and grows again after extreme values.
    for (const int zoom : {0, 10, 2}) {
        editor.curZoom = zoom;
        editor.updateZoom();
        CHECK(*editor.waveformSprite->height == *editor.gridBG->height);
        // There has to be at least one sample for each row of pixels, or the lower part of the
        // picture would have nothing to draw.
        CHECK(editor.wavData[0].at(0).size() >= size_t(editor.waveformSprite->get_pixels()->height));
    }
}

TEST_CASE("what begins a section still does when it comes back from a file") {
    // At 108 a beat is 555.55... ms and a section 2222.22... ms, so section starts have no exact
    // decimal form. A note that loses its last digits in the file could fall just before its own
    // section.
    Charter charter(R"({"song": "Test", "bpm": 108, "notes": [{}, {}, {}, {}, {}, {}]})");
    auto& editor = *charter.editor;
    for (int section = 0; section < 4; ++section) {
        charter.click(0, 0);
        charter.click(1, 0);
        charter.press({FlxKey::D});
    }
    // Five steps make six pieces, by the same count as the four steps and five pieces in the
    // playtest case.
    editor._song.notes()[3].sectionNotes()[0].put(2, 5 * Conductor::stepCrochet); // a hold of six pieces
    // Goes through text and back, as saving and loading would, so that any loss of digits really
    // happens.
    states::PlayState::SONG = json::parse(json::print(editor._song.data, "\t")).to<backend::ChartSong>();
    charter.open();
    for (int section = 0; section < 4; ++section) {
        charter.editor->changeSection(section);
        // The event and the note, both at the very start of the section.
        CHECK(charter.editor->curRenderedNotes->get_length() == 2);
        charter.press({FlxKey::ESCAPE});
        const auto play = (*charter.editor->subState).as<EditorPlayState>();
        REQUIRE(play);
        // From section 0 all four notes remain, from section 3 just one. The six pieces belong to
        // the last note, so they are there each time.
        CHECK(play->unspawnNotes.size() + play->notes->items.size() == size_t(4 - section + 6));
        charter.press({FlxKey::ESCAPE});
    }
}

TEST_CASE("a shorter chart of the same song opens at its end") {
    Charter charter;
    // The section is static and survives the reopening below, where section 5 no longer exists.
    charter.editor->changeSection(5);
    states::PlayState::SONG =
        json::parse(R"({"song": "Test", "bpm": 100, "notes": [{}, {}]})").to<backend::ChartSong>();
    charter.open();
    // The last of two sections, which starts at 2400 ms.
    CHECK(ChartingState::curSec == 1);
    CHECK(FlxG::sound->music->get_time() == doctest::Approx(2400));
}

TEST_CASE("another tempo moves the grid with it") {
    Charter charter;
    auto& editor = *charter.editor;
    FlxG::save->data->set("chart_waveformInst", true);
    charter.press({FlxKey::D});
    editor.stepperSectionBPM->set_value(200);
    // Setting a value in code doesn't tell the editor, so the event that a user's click would send
    // is passed on by hand.
    editor.getEvent("change_numeric_stepper", editor.stepperSectionBPM, 200);
    editor.check_changeBPM->set_checked(true);
    editor.getEvent("click_check_box", editor.check_changeBPM, {});
    // The waveform must already fit the new tempo at this point: drawing it once more may not
    // change anything.
    const std::string waveform = json::print(editor.wavData);
    editor.updateWaveform();
    CHECK(json::print(editor.wavData) == waveform);
    charter.press({FlxKey::DOWN});
    // At 200 a step is 75 ms, so one step from 2400 leads to 2475, and the section ends at 2400 +
    // 4 * 300 = 3600.
    CHECK(FlxG::sound->music->get_time() == doctest::Approx(2475).epsilon(1e-4));
    charter.click(1, 1);
    CHECK(charter.notes(1) == "[[2475,0,0]]");
    charter.press({FlxKey::D});
    CHECK(FlxG::sound->music->get_time() == doctest::Approx(3600));
    const auto ofSong = editor.blockPressWhileTypingOnStepper[0];
    ofSong->set_value(120);
    editor.getEvent("change_numeric_stepper", ofSong, {});
    // The metronome follows the tempo of the song, not that of a section.
    CHECK(editor.metronomeStepper->value == 120);
}

TEST_CASE("what is copied keeps its place in sections of another tempo, and is shown on its line") {
    Charter charter(R"({"song": "Test", "bpm": 100, "events": [[150, [["A", "1", ""]]]], "notes": [
        {"sectionNotes": [[300, 0, 600]]}, {"sectionBeats": 3}, {"changeBPM": true, "bpm": 200}, {}, {}]})");
    auto& editor = *charter.editor;
    charter.use(1, 10, 190); // copy
    editor.changeSection(2);
    charter.use(1, 110, 190); // paste
    // Places are kept in steps, not in milliseconds. The note stood at step 2 with a hold of four
    // steps; section 2 starts at 2400 + 1800 = 4200 with steps of 75 ms, which gives 4200 + 150 =
    // 4350 and a hold of 300.
    CHECK(charter.notes(2) == "[[4350,0,300]]");
    CHECK(charter.events() == R"([[150,[["A","1",""]]],[4275,[["A","1",""]]]])");
    // The sections before it have 16 and 12 steps.
    CHECK(editor.curStep == 28);
    editor.changeSection(3);
    charter.use(1, 10, 285); // copy the last one
    CHECK(charter.notes(3) == "[[5550,0,300]]");
    editor.changeSection(1);
    // The following section is drawn beneath the grid, measured by its own tempo: 150 ms are two
    // steps of 75 and so 80 pixels. By the tempo of section 1 they would be a single step.
    CHECK(*editor.nextRenderedNotes->items[0]->y == doctest::Approx(*editor.gridBG->height + 80));
    // Four steps of 40 pixels and half a cell more.
    CHECK(*editor.nextRenderedSustains->items[0]->height == 180);
    editor.changeSection(3);
    charter.open();
    CHECK(charter.editor->stepperSusLength->stepSize == 75); // half a step of the song
    // The editor was reopened in section 3, where the tempo is 200. The stepper must hold the
    // song's tempo all the same, or this event would write 200 into the song.
    charter.editor->getEvent("change_numeric_stepper", charter.editor->blockPressWhileTypingOnStepper[0], {});
    CHECK(charter.editor->_song.bpm() == 100); // not that of the section
}

TEST_CASE("changes can be taken back and made again") {
    Charter charter;
    auto& editor = *charter.editor;
    const auto with = [&](int key) { charter.press({FlxKey::CONTROL, key}); };
    charter.click(1, 0);
    charter.press({FlxKey::D});
    charter.click(0, 0);
    charter.use(1, 210, 190); // clear
    // A selection that outlived the clearing would let later keys change a note that is no longer
    // in the chart.
    CHECK(!editor.curSelectedNote);
    with(FlxKey::Z);
    CHECK(charter.events() == R"([[2400,[["","",""]]]])");
    // Just the event, as the note lies in section 0 and the editor still shows section 1.
    CHECK(editor.curRenderedNotes->get_length() == 1);
    with(FlxKey::Z);
    with(FlxKey::Z);
    with(FlxKey::Z); // there is nothing more
    CHECK(charter.notes() == "[]");
    // CONTROL with Z must not change the zoom as well.
    CHECK(editor.curZoom == 2);
    with(FlxKey::Y);
    CHECK(charter.notes() == "[[0,0,0]]");
    // A new change after taking something back discards what could have been made again.
    charter.click(1, 0);
    with(FlxKey::Y); // what was taken back is gone
    CHECK(charter.events() == "[]");
    charter.press({FlxKey::E});
    with(FlxKey::Z);
    CHECK(charter.notes(1) == "[[2400,0,0]]");
    // The selection has to follow the restored note. If it still meant the one from before, E
    // would lengthen something outside the chart.
    charter.press({FlxKey::E}); // it is still selected
    CHECK(charter.notes(1) == "[[2400,0,150]]");
    Value(charter.editor).set("curSelectedNote", {}); // as a script does
    charter.press({FlxKey::E});
    CHECK(charter.notes(1) == "[[2400,0,150]]");
}

TEST_CASE("all that a chart holds can be taken back, and a typed text at once") {
    Charter charter(R"({"song": "Test", "bpm": 100, "notes": [], "player2": "dad", "own": 7})",
                    {{"assets/shared/data/characterList.txt", "pico\ndad"}});
    auto& editor = *charter.editor;
    const auto chart = [&] { return json::print(editor._song.data); };
    // Clicks into a field and types three letters, a frame apart. Together they have to count as
    // one change.
    const auto write = [&](int tab, double x, double y) {
        charter.use(tab, x, y);
        for (const char* letter : {"1", "2", "3"}) {
            FlxG::game->take({.kind = platform::InputEvent::Kind::Text, .text = letter});
            charter.pass(1 / 60.0);
        }
    };
    // Each entry must make exactly one step that can be taken back, even if it consists of many
    // small ones: three letters, or a button held for a second. The two text fields follow each
    // other directly and still have to stay separate.
    const std::function<void()> changes[] = {
        [&] { write(5, 10, 25); }, // the character of the game over, straight on to
        [&] { write(5, 10, 60); }, // its sound
        [&] {
            editor.UI_box->set_selected_tab(0);
            charter.point(editor.UI_box->x + 58, editor.UI_box->y + 98); // the tempo's plus, held
            charter.button(true);
            charter.pass(1);
            charter.button(false);
        },
        [&] { charter.use(0, 50, 105); },
        [&] {
            charter.use(0, 10, 230); // the opponents
            charter.use(0, 10, 251);
        },
        [&] { charter.click(1, 0); },
    };
    // Holds the chart before the first change and after each one, so there is one entry more than
    // there are changes.
    std::vector<std::string> charts{chart()};
    for (const auto& change : changes) {
        change();
        CHECK(chart() != charts.back());
        charts.push_back(chart());
    }
    CHECK(editor._song.gameOverChar() == "123");
    CHECK(editor._song.player2() == "pico");
    CHECK(editor._song.bpm() > 105);
    CHECK(editor.metronomeStepper->value == editor._song.bpm());
    const auto with = [&](int key) { charter.press({FlxKey::CONTROL, key}); };
    // Starts at the last entry but one, since the last is the present state, and ends with the
    // untouched chart at 0.
    for (size_t i = charts.size() - 1; i-- > 0;) {
        with(FlxKey::Z);
        CHECK(chart() == charts[i]);
    }
    // The widgets have to go back along with the chart, otherwise they would show values that it
    // no longer has.
    CHECK(*editor.gameOverCharacterInputText->text == "");
    CHECK(*editor.blockPressWhileScrolling[2]->selectedLabel == "dad");
    CHECK(editor.metronomeStepper->value == 100);
    for (size_t i = 1; i < charts.size(); ++i) with(FlxKey::Y);
    CHECK(chart() == charts.back());
}

TEST_CASE("what is chosen for the next note or event leaves those of other sections alone") {
    Charter charter;
    auto& editor = *charter.editor;
    const Function chooseEvent = editor.eventDropDown->callback, chooseType = editor.noteTypeDropDown->callback;
    charter.click(0, 0);
    chooseEvent("2"); // it is still there to be seen
    charter.press({FlxKey::D});
    // The event selected earlier is in section 0 and out of sight now, so this choice is for the
    // next event and must not touch it.
    chooseEvent("3");
    CHECK(charter.events() == R"([[0,[["Hey!","",""]]]])");
    charter.click(1, 0);
    charter.press({FlxKey::D});
    chooseType("2");
    CHECK(charter.notes(1) == "[[2400,0,0]]");

    // A hurting note between others.
    ChartingState::vortex = true;
    chooseType("0");
    charter.press({FlxKey::ONE});
    // SHIFT affects just the note placed with it; the next one has no type again.
    charter.press({FlxKey::SHIFT, FlxKey::TWO});
    charter.press({FlxKey::THREE});
    CHECK(charter.notes(2) == R"([[4800,0,0],[4800,1,0,"Hurt Note"],[4800,2,0]])");

    // A hold can be drawn out into the next section, while its key is down.
    FlxG::sound->music->set_time(7050);
    // 7050 is the last step of section 2, which ends at 7200.
    charter.pass(1 / 60.0);
    charter.key(FlxKey::EIGHT);
    for (int i = 0; i < 4; ++i) {
        charter.pass(0.15);
        charter.press({FlxKey::DOWN});
    }
    CHECK(ChartingState::curSec == 3);
    // Four steps were gone and the hold is one shorter: 3 * 150 = 450.
    CHECK(editor.curSelectedNote[2].to<double>() == doctest::Approx(450));
    charter.key(FlxKey::EIGHT, false);
    charter.pass(1 / 60.0);
    // Once the key is up, the note belongs to a section that is no longer shown, so the selection
    // is dropped.
    CHECK(!editor.curSelectedNote);
}

TEST_CASE("hasty keys do what they say") {
    Charter charter(R"({"song": "Test", "bpm": 104, "notes": []})");
    auto& editor = *charter.editor;
    ChartingState::vortex = true;
    // The keys follow each other without extra waiting. Each note must land on the step reached by
    // then, 1 and 3, even if the view is still catching up.
    for (const int key : {FlxKey::DOWN, FlxKey::TWO, FlxKey::DOWN, FlxKey::DOWN, FlxKey::THREE}) charter.press({key});
    const double step = 15000 / 104.0;
    CHECK(editor._song.notes()[0].sectionNotes()[0].at(0).to<double>() == doctest::Approx(step));
    CHECK(editor._song.notes()[0].sectionNotes()[1].at(0).to<double>() == doctest::Approx(3 * step));
    CHECK(editor.curStep == 3);
    charter.press({FlxKey::E});
    charter.press({FlxKey::Q});
    // Compared exactly, without tolerance: adding a step and taking it off again may not leave a
    // tiny remainder.
    CHECK(editor.curSelectedNote[2].to<double>() == 0);

    charter.use(0, 10, 70); // the tempo
    // Leaves the field, so that the D after it reaches the editor again instead of being taken as
    // typing.
    charter.press({FlxKey::ENTER});
    charter.press({FlxKey::D});
    CHECK(ChartingState::curSec == 1);
    charter.use(0, 150, 150); // the stages
    charter.press({FlxKey::ESCAPE});
    // ESCAPE closes the open list and must not open the playtest with the same press.
    CHECK_FALSE(editor.stageDropDown->get_listOpen());
    CHECK_FALSE(*editor.subState);
}

TEST_CASE("no work is lost") {
    Charter charter(empty, {{"assets/shared/data/test/events.json", R"({"song": {"events": [[1, )"}});
    auto& editor = *charter.editor;
    // Tells whether there was a message and takes it away, so that each call answers for what
    // happened since the last one.
    const auto complains = [&] { return std::exchange(editor.missingText, nullptr) != nullptr; };
    charter.use(0, 200, 68);
    CHECK(*editor.notice->text == "There is no autosave yet.");
    charter.click(0, 3);
    const std::string events = charter.events();
    charter.use(0, 200, 98); // a broken file
    CHECK(complains());
    // Loading has to fail as a whole: the events already in the chart stay.
    CHECK(charter.events() == events);

    CHECK(FlxG::save->data->get("autosave").isNull());
    // A step of sixty seconds makes the autosave come due at once.
    editor.update(60);
    // The autosave is chart text inside the stored save data. It is read from there afresh on each
    // call.
    const auto kept = [&] { return json::parse(charter.saved()->get("autosave").to<std::string>()).get("song"); };
    CHECK(json::print(kept().get("events")) == events);
    const Function chooseStage = editor.stageDropDown->callback;
    chooseStage("0");
    editor.update(60);
    CHECK(kept().get("stage") == Value("stage"));
    charter.click(1, 0);
    charter.open(); // which ends the screen as closing the window does
    CHECK(json::print(kept().get("notes").at(0).get("sectionNotes")) == "[[0,0,0]]");

    charter.editor->playbackSpeed = 2;
    charter.press({FlxKey::BACKSPACE});
    CHECK(*FlxG::sound->music->pitch == 1); // that of the menu
}

TEST_CASE("a chart goes back to the file that it came from, whatever was played last") {
    Charter charter(
        empty, {{"assets/shared/data/test/test.json", R"({"song": {"song": "Test", "speed": 1, "notes": []}})"},
                {"assets/shared/data/test/test-hard.json", R"({"song": {"song": "Test", "speed": 3, "notes": []}})"},
                {"assets/shared/data/else/else.json", R"({"song": {"song": "Else", "speed": 5, "notes": []}})"}});
    // Puts back the standard list, in which 1 is the normal difficulty and 2 the hard one.
    backend::Difficulty::resetList();
    const auto save = [&] {
        // The dialog is answered with a folder alone, so the name of the file is the editor's
        // choice, and that is what is tested.
        charter.machine->answers = {(std::filesystem::current_path() / "new/").string()};
        charter.editor->saveLevel();
        charter.pass(1 / 60.0);
    };
    const auto load = [&](double y) { // by the button there
        charter.use(0, 200, y);
        charter.pass(1.4); // both wipes
        // Loading replaces the screen, so the member has to be fetched anew before anything is
        // read from it.
        charter.editor = charter.now<ChartingState>();
        return charter.editor->_song.speed();
    };
    constexpr double reloadButton = 38, autosaveButton = 68;
    FlxG::save->data->set("ignoreWarnings", true);
    // The difficulty played last is deliberately not that of the file: 2 with the normal chart, 1
    // with the hard one. Were the name taken from it, the wrong file would be loaded and saved.
    for (const auto& [played, name, speed] : {std::tuple(2, "test", 1), std::tuple(1, "test-hard", 3)}) {
        CAPTURE(name);
        states::PlayState::SONG = backend::Song::loadFromJson(name, "test");
        states::PlayState::storyDifficulty = played;
        charter.open();
        // The 2 exists just in memory, so the speed after loading shows which source was read: 1
        // or 3 from the first file, 4 from the autosave or the new file.
        charter.editor->_song.set("speed", 2);
        CHECK(load(reloadButton) == speed);
        charter.editor->_song.set("speed", 4);
        charter.editor->autosaveSong();
        CHECK(load(autosaveButton) == 4);
        save();
        CHECK(files::isFile(fmt::format("new/{}.json", name)));
        charter.editor->_song.set("speed", 2);
        CHECK(load(reloadButton) == 4); // from the new place
    }
    // With another title it is another song.
    charter.editor->_song.set("song", "Else");
    save();
    CHECK(files::isFile("new/else.json"));
    states::PlayState::SONG = {};
    charter.open();
    charter.editor->_song.set("song", "Else");
    // This is the file among the assets. The one saved above under the same title has a speed of
    // 4.
    CHECK(load(reloadButton) == 5);
    save();
    charter.press({FlxKey::BACKSPACE}); // without a question
    charter.pass(1);
    CHECK(charter.screen() == "states.editors.MasterEditorMenu");
}

TEST_CASE("ENTER plays the chart for itself, with the pictures of its stage") {
    Charter charter(R"({"song": "Test", "bpm": 100, "stage": "attic", "notes": []})",
                    {{"assets/shared/stages/attic.json", R"({"directory": "upstairs"})"}});
    // Left as it is, the flag would make the chart play as part of a story week.
    states::PlayState::isStoryMode = true; // somebody looked into that menu before
    charter.press({FlxKey::ENTER});
    CHECK_FALSE(states::PlayState::isStoryMode);
    CHECK(backend::Paths::currentLevel == "upstairs");
    // The level is static, so it is put back for the cases that run after this one.
    backend::Paths::setCurrentLevel("shared");
}
