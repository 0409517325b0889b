#include "states/Song.hpp"
#include "states/editors/ChartingState.hpp"
#include "states/editors/EditorPlayState.hpp"

#include "engine/text/FlxText.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"

#include <doctest/doctest.h>

using backend::ClientPrefs, backend::Conductor;
using states::editors::ChartingState, states::editors::EditorPlayState;

namespace {
constexpr const char* empty = R"({"song": "Test", "bpm": 100, "notes": []})";

// Somebody who charts a song of ten seconds.
class Charter : public Song {
public:
    explicit Charter(const std::string& chart = empty)
        : Song(chart) {
        ChartingState::lastSong = "";
        ChartingState::quantization = 16;
        ChartingState::curQuant = 3;
        record(10);
        editor = enter<ChartingState>();
        pass(0.7); // until the wipe is gone
    }

    // Column 0 holds the events, then come the lanes.
    void point(int column, double step) {
        const double x = 280 + ChartingState::GRID_SIZE * (column + 0.5);
        const double y = 360 - editor->strumLine->y + ChartingState::GRID_SIZE * (step + 0.5);
        FlxG::game->take({.kind = platform::InputEvent::Kind::PointerMove, .x = x, .y = y});
    }
    void click(int column, double step) {
        using enum platform::InputEvent::Kind;
        point(column, step);
        pass(1 / 60.0);
        FlxG::game->take({.kind = PointerDown, .x = FlxG::mouse->screenX, .y = FlxG::mouse->screenY});
        pass(1 / 60.0);
        FlxG::game->take({.kind = PointerUp, .x = FlxG::mouse->screenX, .y = FlxG::mouse->screenY});
        pass(1 / 60.0);
    }
    void clickWith(int key, int column, double step) {
        this->key(key);
        click(column, step);
        this->key(key, false);
    }
    std::string notes(size_t section = 0) const { return json::print(editor->_song.notes()[section].sectionNotes()); }
    std::string events() const { return json::print(editor->_song.events()); }

    Ref<ChartingState> editor;
};
} // namespace

TEST_CASE("clicks place, select and remove what stands on the grid") {
    Charter charter;
    CHECK(charter.editor->_song.notes().size() == 6); // as many as the song is long
    charter.click(2, 4);
    CHECK(charter.notes() == "[[600,1,0]]");
    charter.clickWith(FlxKey::CONTROL, 8, 2);
    CHECK(charter.notes() == "[[600,1,0],[300,7,0],[300,3,0]]");
    charter.press({FlxKey::E});
    CHECK(charter.notes() == "[[600,1,0],[300,7,150],[300,3,0]]");
    charter.clickWith(FlxKey::CONTROL, 2, 4);
    charter.press({FlxKey::Q});
    charter.press({FlxKey::E});
    CHECK(charter.notes() == "[[600,1,150],[300,7,150],[300,3,0]]");
    charter.editor->currentType = 3;
    charter.clickWith(FlxKey::ALT, 2, 4);
    CHECK(charter.notes() == R"([[600,1,150,"Hurt Note"],[300,7,150],[300,3,0]])");
    charter.editor->currentType = 2;
    charter.clickWith(FlxKey::ALT, 2, 4);
    CHECK(charter.notes() == R"([[600,1,150,"Hey!"],[300,7,150],[300,3,0]])");
    charter.click(8, 2);
    charter.click(4, 2);
    CHECK(charter.notes() == R"([[600,1,150,"Hey!"]])");

    charter.editor->value1InputText->set_text("BF");
    charter.editor->eventDropDown->set_selectedId("2");
    charter.click(0, 3);
    CHECK(charter.events() == R"([[450,[["Hey!","BF",""]]]])");
    charter.click(0, 3);
    CHECK(charter.events() == "[]");
}

TEST_CASE("times and places of the grid are those of each other") {
    Charter charter(R"({"song": "Test", "bpm": 100, "notes": [
        {"sectionNotes": [], "sectionBeats": 4}, {"sectionNotes": [], "sectionBeats": 3, "changeBPM": true, "bpm": 200},
        {"sectionNotes": [], "sectionBeats": 1.5}]})");
    auto& editor = *charter.editor;
    struct Case {
        int section, zoom;
        double start, height, step; // ms, pixels, pixels
    };
    for (const auto& [section, zoom, start, height, step] :
         {Case{0, 2, 0, 640, 40}, Case{0, 0, 0, 160, 10}, Case{1, 2, 2400, 480, 40}, Case{1, 4, 2400, 1440, 120},
          Case{2, 2, 3300, 240, 40}, Case{2, 0, 3300, 40, 10}}) {
        CAPTURE(section);
        CAPTURE(zoom);
        editor.curZoom = zoom;
        editor.changeSection(section);
        editor.updateZoom();
        const double beats = editor.getSectionBeats();
        CHECK(editor.sectionStartTime() == doctest::Approx(start));
        CHECK(*editor.gridBG->height == height);
        CHECK(editor.getYfromStrumNotes(Conductor::stepCrochet, beats) == doctest::Approx(step));
        // The play line covers the whole height in the whole time of the section, whatever was cut off.
        Conductor::songPosition = editor.sectionStartTime(1);
        editor.strumLineUpdateY();
        CHECK(*editor.strumLine->y == doctest::Approx(height));
        CHECK(editor.getStrumTime(height * beats / 4, false) == doctest::Approx(beats * 4 * Conductor::stepCrochet));
    }
}

TEST_CASE("the playtest plays what is charted from there, and gives the editor back as it was") {
    Charter charter(R"({"song": "Test", "bpm": 100, "notes": [
        {"mustHitSection": true, "sectionNotes": [[300, 0, 0], [600, 0, 0], [900, 1, 600], [1200, 4, 0]]},
        {"mustHitSection": true, "sectionNotes": [], "changeBPM": true, "bpm": 150}]})");
    FlxG::sound->music->set_time(600);
    charter.pass(1 / 60.0);
    charter.press({FlxKey::ESCAPE});
    const auto play = (*charter.editor->subState).as<EditorPlayState>();
    REQUIRE(play);
    CHECK(play->unspawnNotes.size() + play->notes->items.size() == 8); // without the first, with five pieces
    charter.pass(0.6 - 1 / 60.0);
    charter.key(FlxKey::A);
    play->onKeyPress(make<KeyboardEvent>("keyDown", int(FlxKey::A)));
    charter.key(FlxKey::A, false);
    CHECK(play->songHits == 1);
    charter.pass(2.5);
    CHECK(play->songMisses == 1); // the hold is one note
    CHECK(play->scoreTxt->text == "Hits: 1 | Misses: 1 | Rating: 50% - SDCB");
    charter.press({FlxKey::ESCAPE});
    CHECK_FALSE(*charter.editor->subState);
    CHECK(FlxG::sound->music->get_time() == doctest::Approx(600));
    CHECK_FALSE(FlxG::sound->music->get_playing());
    CHECK(*Conductor::bpm == 100);
    CHECK_FALSE(charter.editor->playtesting);
}
