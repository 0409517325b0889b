/*
 * Checks what Paths keeps of pictures, sounds and atlases, and when it lets go of them. Files are
 * made in a fresh folder, asked for through Paths, and then the tracked lists, the log or the
 * drawn pixels tell what happened. Two lists matter: what is loaded, and in localTrackedAssets
 * what was asked for since the last clearing. Clearing compares them, so the order of requests and
 * clearings is part of each test.
 */
#include "Content.hpp"
#include "SoundFolder.hpp"
#include "backend/ClientPrefs.hpp"
#include "core/Json.hpp"
#include "engine/Picture.hpp"

using namespace backend;

namespace {
// Emptied on both sides, since the lists are static and outlive a test. The destructor's body runs
// before the bases are torn down, so the assets go while the folder and the drawing are still
// there.
struct Caches : Content, Drawn {
    Caches() { empty(); }
    ~Caches() { empty(); }
    static void empty() {
        Paths::currentTrackedAssets.clear();
        Paths::currentTrackedSounds.clear();
        Paths::localTrackedAssets = {};
    }
    static void picture(const std::string& path, uint32_t color) {
        files::write(path, ""); // makes the folders
        platform::Picture(4, 4, platform::Picture::pixelOf(color)).savePng(path);
    }
    static void sound(const std::string& path) {
        files::write(path, "");
        // The default format is WAV, so a file named .ogg holds WAV data here and the loader has
        // to go by the content.
        SoundFolder::write(path, 100);
    }
};
} // namespace

TEST_CASE_FIXTURE(Caches, "caches: a picture is read once, from the mod first") {
    picture("mods/A/images/p.png", 0xFFFF0000);
    picture("assets/shared/images/p.png", 0xFF00FF00);
    Mods::currentModDirectory = "A";
    const auto graphic = Paths::image("p");
    // Red is the mod's picture, green would be the shared one.
    CHECK(graphic->bitmap->getPixel32(0, 0) == int(0xFFFF0000));
    CHECK(Paths::image("p") == graphic);
    // A request is noted even when the picture is already loaded, hence the same path twice.
    CHECK(json::print(Value(Paths::localTrackedAssets)) == R"(["mods/A/images/p.png","mods/A/images/p.png"])");
    Mods::currentModDirectory = "";
    CHECK(Paths::image("p") != graphic);

    files::write("assets/shared/images/broken.png", "not a picture");
    // Asking again must neither find something nor log more: the counts below are for all three
    // rounds.
    for (int i = 0; i < 3; ++i) {
        CHECK(!Paths::image("none"));
        CHECK(!Paths::image("broken"));
    }
    CHECK(said("oh no its returning null NOOOO (assets/shared/images/none.png)") == 1);
    CHECK(said("broken.png") == 2); // why it can't be read, and that it is missing
}

TEST_CASE_FIXTURE(Caches, "caches: a mod's name may hold what ids and descriptions have") {
    // The " = " of the second name, for one, is also what parts a frame's name from its numbers in
    // the text file below.
    for (const char* mod : {"Re: Mix", "Me = You", "<3", "Say \"A\""}) {
        CAPTURE(mod);
        const std::string folder = "mods/" + std::string(mod);
        picture(folder + "/images/a.png", 0xFFFF0000);
        files::write(folder + "/images/a.txt", "frame = 0 0 2 2");
        sound(folder + "/sounds/x.ogg");
        Mods::currentModDirectory = mod;
        const auto atlas = Paths::getAtlas("a");
        REQUIRE(atlas);
        CHECK(atlas->frames->size() == 1);
        CHECK(Paths::sound("x"));
        // Given a path, the sprite shows the whole picture, 4 wide, and not the atlas's frame of
        // 2.
        CHECK(make<FlxSprite>(0, 0, Value(folder + "/images/a.png"))->frameWidth == 4);
    }
}

TEST_CASE_FIXTURE(Caches, "caches: clearing frees what nobody uses, and nothing that is still shown") {
    picture("assets/shared/images/old.png", 0xFFFF0000);
    picture("assets/shared/images/new.png", 0xFF00FF00);
    // On just for the loading of "old", whose pixels then leave main memory, as the null image
    // below shows. Asking for it again later finds the one already loaded.
    ClientPrefs::data->cacheOnGPU = true;
    const auto shown = add(make<FlxSprite>(0, 0, Paths::image("old")));
    ClientPrefs::data->cacheOnGPU = false;
    CHECK(Paths::image("old")->bitmap->get_image().isNull());
    const auto plain = add(make<FlxSprite>(50, 0)->makeGraphic(10, 10, int(0xFF0000FF)));

    // The order counts: this forgets earlier requests, the next line makes "new" a wanted picture
    // again, and the last clearing then drops "old", which nobody has asked for since.
    Paths::clearStoredMemory();
    Paths::image("new");
    Paths::clearUnusedMemory();
    CHECK(!Paths::currentTrackedAssets.has("assets/shared/images/old.png"));
    CHECK(Paths::currentTrackedAssets.has("assets/shared/images/new.png"));
    CHECK(FlxG::bitmap->cache.size() == 1);
    // Both sprites must still draw: one whose picture is no longer tracked, and one whose picture
    // never came from a file.
    CHECK(at(1, 1) == "FF0000");
    CHECK(at(51, 1) == "0000FF");
}

TEST_CASE_FIXTURE(Caches, "caches: sounds go with the second clearing after their last use") {
    sound("assets/shared/sounds/x.ogg");
    sound("assets/shared/music/freakyMenu.ogg");
    sound("assets/songs/my-song/Inst.ogg");
    sound("mods/songs/my-song/Voices-Player.ogg");
    // The four files that exist become tracked. "My Song" is looked up as my-song, and the voices
    // without a suffix have no file, so they are null and add nothing.
    const auto played = Paths::sound("x");
    CHECK(played);
    CHECK(Paths::sound("x") == played);
    CHECK(Paths::music("freakyMenu"));
    CHECK(Paths::inst("My Song"));
    CHECK(Paths::voices("My Song", "Player"));
    CHECK(!Paths::voices("My Song"));
    CHECK(Paths::currentTrackedSounds.has("assets/songs/my-song/Inst.ogg"));
    // The four were asked for since the last clearing, so this one keeps them and just empties the
    // list of requests. The next one finds that list empty and drops three.
    Paths::clearStoredMemory();
    CHECK(Paths::localTrackedAssets.empty());
    CHECK(Paths::currentTrackedSounds.size() == 4);
    Paths::clearStoredMemory();
    CHECK(Paths::currentTrackedSounds.size() == 1);
}

TEST_CASE_FIXTURE(Caches, "caches: an atlas in whichever format there is") {
    for (const char* name : {"a", "b", "c"}) picture("assets/shared/images/" + std::string(name) + ".png", 0xFFFF0000);
    const std::string xml =
        R"(<TextureAtlas><SubTexture name="xml0000" x="0" y="0" width="2" height="2"/></TextureAtlas>)";
    const std::string json = R"({"frames": {"json": {"frame": {"x": 0, "y": 0, "w": 2, "h": 2}, "duration": 100}}})";
    files::write("assets/shared/images/a.xml", xml);
    files::write("assets/shared/images/a.json", json);
    files::write("assets/shared/images/b.json", json);
    files::write("assets/shared/images/c.txt", "txt = 0 0 2 2");
    // The frame's name tells which description was read.
    const auto frame = [](const char* name) { return std::string((*Paths::getAtlas(name)->frames)[0]->name); };
    // Both an XML and a JSON file lie beside this picture, and the XML goes first.
    CHECK(frame("a") == "xml0000");
    CHECK(frame("b") == "json");
    CHECK(frame("c") == "txt");
    // The description may come from the mods folder while its picture stays in assets, and a
    // comment after the root element must not count as a frame.
    files::write("mods/images/a.xml", xml + "<!-- -->");
    CHECK(Paths::getSparrowAtlas("a")->frames->size() == 1);
}
