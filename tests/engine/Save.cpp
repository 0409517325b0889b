#include "TestFolder.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxSave.hpp"
#include "platform/Machine.hpp"

#include <doctest/doctest.h>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// The base is built before the members, so current_path() is asked after TestFolder is set up.
// file is made from home and has to stay declared below it.
struct Player : TestFolder {
    const std::string home = std::filesystem::current_path() / "home";
    const std::string file = home + "/Company/Game/slot.save";
    Player() {
        auto machine = std::make_unique<platform::StandInMachine>();
        machine->folder = home;
        platform::Machine::replace(std::move(machine));
        if (!FlxG::log) FlxG::log = make<LogFrontEnd>();
    }
    ~Player() { platform::Machine::replace(nullptr); }
    static Ref<FlxSave> open(const std::string& name = "slot") {
        const auto save = make<FlxSave>();
        CHECK(save->bind(name, "Company/Game"));
        return save;
    }
    // Runs play in this process as "first" and in a forked one as "second". The child leaves
    // through _exit, so neither the fixture's destructor nor the rest of the test run happens
    // twice, and its result comes back only as the exit code. The parent waits before it checks,
    // so both have finished writing when this returns.
    static void inTwoGames(const std::function<bool(const std::string& player)>& play) {
        const pid_t other = fork();
        const bool went = play(other ? "first" : "second");
        if (!other) _exit(went ? 0 : 1);
        int status = 0;
        waitpid(other, &status, 0);
        CHECK(went);
        CHECK(status == 0);
    }
};
} // namespace

TEST_CASE_FIXTURE(Player, "Values come back from a slot as what they were") {
    const auto save = open();
    const List<int> keys{65, 66};
    save->data->set("keys", keys);
    save->data->set("volume", 1.0);
    // This is 2^53 + 1, which a double can't hold: on a way through floating point it would come
    // back as 9007199254740992.
    save->data->set("id", int64_t(9007199254740993));
    save->data->set("scores", Map<double>{{"a", 0.1}, {"$map", 1.0}});
    save->data->set("empty", Map<int>());
    // A record whose own field is called $map has to stay a record, and not be taken for a map.
    save->data->set("odd", Ref(new Record{{"$map", Ref(new Record{{"x", true}})}}));
    // The byte 0xFF never occurs in UTF-8. Only the field's name is asked for afterwards, not its
    // text.
    save->data->set("odder", Ref(new Record{{"$$map", "\xFF text"}}));
    keys.push(67); // a later change counts too
    FlxSave::flushAll();

    // Holding the record itself keeps it alive after the FlxSave from open() is gone at the end of
    // this line.
    const Ref<Record> data = *open()->data;
    CHECK(data->get("keys").toString() == "[65,66,67]");
    CHECK(data->get("volume").kind() == Kind::Float);
    CHECK(data->get("id") == Value(int64_t(9007199254740993)));
    CHECK(data->get("scores").kind() == Kind::Map);
    CHECK(data->get("scores").at("$map") == Value(1.0));
    CHECK(data->get("empty").kind() == Kind::Map);
    CHECK(data->get("odd").get("$map").get("x") == Value(true));
    CHECK(data->get("odder").has("$$map"));
    CHECK(data->get("missing").isNull());
    CHECK(save->erase());
    CHECK(open()->data->entries.size() == 0);
}

TEST_CASE_FIXTURE(Player, "An open slot keeps what isn't written yet, and others see it") {
    const auto save = open();
    save->data->set("volume", 0.5);
    // Binding the same slot again must not replace the unwritten 0.5 with what the file holds.
    CHECK(save->bind("slot", "Company/Game"));
    CHECK(save->data->get("volume") == Value(0.5));
    save->flushSoon();
    CHECK(open()->data->get("volume") == Value(0.5));
}

TEST_CASE_FIXTURE(Player, "Two games leave each other what they have written") {
    const auto first = open();
    first->data->set("volume", 0.5);
    first->data->set("old", 1);
    first->data->set("scores", Map<int>{{"a", 1}});
    first->data->set("unlocked", List<std::string>{"a", "locked again"});
    first->flush();
    const auto second = open();
    second->data->get("scores").put("b", 2);
    second->data->get("scores").put("c", 3);
    second->data->get("unlocked").put(2, "b");
    second->data->remove("old");
    CHECK(second->flush());
    first->data->set("volume", 0.7);
    first->data->get("scores").put("a", 4);
    first->data->get("scores").put("b", 0); // as menus do for what isn't there
    first->data->set("unlocked", List<std::string>{"a", "c"});
    CHECK(first->flush());
    // The second game still has volume 0.5 and a => 1 from its start. It hasn't changed them, so
    // this flush must not put them over the 0.7 and 4 that the first one wrote.
    CHECK(second->flush());
    const Ref<Record> data = *open()->data;
    CHECK(data->get("volume") == Value(0.7));
    CHECK(!data->has("old"));
    // Changes of both sides are merged key by key. The first game's 0 for b gives way to the 2
    // already written, as b was missing when it last read.
    CHECK(data->get("scores").toString() == "[a => 4, b => 2, c => 3]");
    // "locked again" was taken out by the first game, while b and c were each added by one side,
    // so both stay.
    CHECK(data->get("unlocked").toString() == "[a,b,c]");
}

TEST_CASE_FIXTURE(Player, "Two games that save at the same moment lose nothing") {
    inTwoGames([](const std::string& player) {
        const auto save = open();
        for (int i = 0; i < 50; ++i) {
            save->data->set(player + std::to_string(i), i);
            save->flush();
        }
        return true;
    });
    CHECK(open()->data->entries.size() == 100);
}

TEST_CASE_FIXTURE(Player, "Two games that start at the same moment both set a broken slot aside") {
    inTwoGames([this](const std::string&) {
        int usable = 0;
        for (int i = 0; i < 50; ++i) {
            // The other process may move or replace the file between this write and the bind
            // below, and bind still has to succeed.
            files::write(file, "{\"volume\": 1");
            usable += make<FlxSave>()->bind("slot", "Company/Game");
        }
        return usable == 50;
    });
}

TEST_CASE_FIXTURE(Player, "A slot that can't be read is kept, and the game goes on") {
    // Well-formed but 200,000 levels deep, which would exhaust the stack of a reader that calls
    // itself for each level.
    const std::string deep = "{\"a\": " + std::string(200'000, '[') + std::string(200'000, ']') + "}";
    for (const std::string& broken :
         {std::string(), std::string("{\"volume\": 1"), std::string("[1]"), std::string("{\"$map\": {}}"), deep}) {
        files::write(file, broken);
        const auto save = open();
        CHECK(save->data->entries.size() == 0);
        save->data->set("volume", 1);
        CHECK(save->flush());
    }
    // The second input is found under number 2 and the fifth under 5, so the empty file, which
    // came first, was set aside as well.
    CHECK(files::read(file + ".broken2") == "{\"volume\": 1");
    CHECK(files::read(file + ".broken5"));
    CHECK(open()->data->get("volume") == Value(1));

    // A folder where the file should be can't be read as one. The result of bind is left open
    // here, but data must exist.
    std::filesystem::create_directories(home + "/Company/Game/folder.save");
    const auto save = make<FlxSave>();
    save->bind("folder", "Company/Game");
    CHECK(*save->data);
}

TEST_CASE_FIXTURE(Player, "Names from outside stay in the player's folder") {
    const auto save = make<FlxSave>();
    CHECK(save->bind("../a/b", "../..//x:y"));
    CHECK(save->flush());
    // In the path, parent steps get a dash in front, the empty part vanishes and the colon becomes
    // a dash. In the name the slashes become dashes, so its leading dots no longer lead upwards.
    CHECK(std::filesystem::exists(home + "/-../-../x-y/..-a-b.save"));
}

TEST_CASE_FIXTURE(Player, "What fills the disk takes no other field with it") {
    const auto save = open();
    const List<int> huge;
    huge.data->items.resize(600'000, 1);
    save->data->set("huge", huge);
    save->data->set("score", 1);
    CHECK(save->flush());
    CHECK((*open()->data)->get("score") == Value(1));
}

TEST_CASE_FIXTURE(Player, "What holds itself ends somewhere") {
    const auto save = open();
    const Ref<Record> circle = new Record;
    // With two ways back to itself the record doubles at each level: 30 levels down there would be
    // over a billion copies, so a limit on depth alone wouldn't end this in time.
    circle->set("a", circle);
    circle->set("b", circle);
    save->data->set("score", 1);
    save->data->set("circle", circle);
    CHECK(save->flush());
    CHECK((*open()->data)->get("score") == Value(1));
    // The record holds references to itself, so its count would never reach zero without this.
    circle->entries.clear();
}
