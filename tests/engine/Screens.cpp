/*
 * Checks when screens, dialogs, group members and stage children come and go, and that nothing
 * stays alive afterwards. The screens and dialogs here write their calls into the shared list
 * happened, and step() empties it, runs one frame of 0.1 seconds and returns what was added, so a
 * test can compare the exact order. Requests to open, close or reset are made between steps and
 * show their effect in the next one. Leaks are found by comparing Object::alive before and after a
 * game, which needs the log dropped and local references gone first.
 */
#include "engine/screens/FlxGame.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"

#include <doctest/doctest.h>

namespace {
std::vector<std::string> happened;

// Closes itself at a moment chosen by its name: "brief" while it is being created, "self-closing"
// in its first update. Other names stay open.
struct Dialog : FlxSubState {
    std::string name;
    void construct(const std::string& newName = "") { name = newName; }
    void create() override {
        happened.push_back(name + " created");
        if (name == "brief") close();
    }
    void update(double) override {
        happened.push_back(name + " updated");
        if (name == "self-closing") close();
    }
    void destroy() override {
        happened.push_back(name + " destroyed");
        FlxSubState::destroy();
    }
};

struct Screen : FlxState {
    void create() override { happened.push_back("created"); }
    void update(double elapsed) override {
        FlxState::update(elapsed);
        happened.push_back("updated");
    }
    // Logged before the base class acts, so a dialog's own close() shows up here as well.
    void closeSubState() override {
        happened.push_back("closes");
        FlxState::closeSubState();
    }
    void destroy() override {
        happened.push_back("destroyed");
        FlxState::destroy();
    }
};

// Clearing first drops what was logged between two steps, such as the "created" from start().
std::vector<std::string> step() {
    happened.clear();
    FlxG::game->step(0.1);
    return happened;
}
using Log = std::vector<std::string>;

// Leaves everything running when it goes.
struct BusyScreen : FlxState {
    void create() override {
        const auto lamp = make<FlxSprite>(), broken = make<FlxSprite>();
        add(lamp);
        add(broken);
        // The callback holds the screen and the lamp, so both live on for as long as the tween
        // does. The screen can only be freed if a switch drops its tweens.
        FlxTween::tween(lamp, {{"x", 100}}, 5, {.onComplete = [screen = Ref(this), lamp] { screen->remove(lamp); }});
        FlxTween::tween(broken, {{"alpha", 0}}, 5, {.type = FlxTweenType::PINGPONG});
        // Zero loops means without end, so this timer never lets go of the screen by itself.
        make<FlxTimer>()->start(
            3, [screen = Ref(this)] { screen->create(); }, 0);
        FlxG::sound->play(nullptr, 1, true, {}, true, [screen = Ref(this)] { screen->create(); });
        const auto dialog = make<Dialog>("open");
        dialog->add(make<FlxSprite>());
        openSubState(dialog);
        // Destroyed while the group and a running tween still refer to it, which both have to
        // bear.
        broken->destroy();
    }
};
} // namespace

// Class::byName finds the screens by these names when a game is made.
CLASS(Screen, "test.Screen", FlxState) {}
CLASS(BusyScreen, "test.BusyScreen", FlxState) {}

TEST_CASE("nothing outlives the screen it belongs to") {
    const int alive = Object::alive;
    make<FlxGame>(1280, 720, Class::byName("test.BusyScreen"))->start();
    int after = 0;
    for (int i = 0; i < 5; ++i) {
        step();
        step();
        FlxG::resetState();
        // Counted after the second round, so that what the first one makes once and keeps isn't
        // taken for a leak. The final count is read at the same point of a round, with a reset
        // asked for but not yet done.
        if (i == 1) after = Object::alive;
    }
    CHECK(Object::alive == after);
    FlxG::game->end();
    FlxG::log = nullptr;
    CHECK(Object::alive == alive);
}

TEST_CASE("screens and dialogs change when they should") {
    const int alive = Object::alive;
    {
        make<FlxGame>(1280, 720, Class::byName("test.Screen"))->start();
        // This reference also keeps the old screen's address from being used again, so the
        // comparison after the reset means something. The block around it ends before the objects
        // are counted.
        const Ref<FlxState> screen = *FlxG::state;
        CHECK(step() == Log{"updated"});

        screen->openSubState(make<Dialog>("lost"));
        // The later request replaces the earlier one, so "lost" is never created. The close that
        // follows finds nothing open and leaves the request standing.
        screen->openSubState(make<Dialog>("self-closing"));
        screen->closeSubState();
        CHECK(step() == Log{"updated", "self-closing created", "self-closing updated", "closes"});
        // The screen isn't updated in this frame, as the dialog was still open when it began.
        CHECK(step() == Log{"self-closing destroyed"});
        CHECK(step() == Log{"updated"});

        screen->openSubState(make<Dialog>("brief"));
        // Closing in create() doesn't spare the dialog its update in the same frame. It is
        // destroyed in the next one, just before its successor is created.
        CHECK(step() == Log{"updated", "brief created", "closes", "brief updated"});
        screen->openSubState(make<Dialog>("next"));
        CHECK(step() == Log{"brief destroyed", "next created", "next updated"});
        // Opening what is already open must neither destroy nor create it again.
        screen->openSubState(*screen->subState);
        CHECK(step() == Log{"next updated"});

        FlxG::resetState();
        // The screen logs before it calls its base class, which then destroys the dialog, hence
        // this order.
        CHECK(step() == Log{"destroyed", "next destroyed", "created", "updated"});
        CHECK(*FlxG::state != screen);
        FlxG::game->end();
    }
    FlxG::log = nullptr;
    CHECK(Object::alive == alive);
}

TEST_CASE("groups may change while they are walked") {
    const auto group = make<FlxGroup>();
    std::vector<Ref<FlxBasic>> objects;
    for (int i = 0; i < 4; ++i) {
        objects.push_back(make<FlxBasic>());
        objects.back()->ID = i;
        group->add(objects.back());
    }
    const auto order = [&] {
        std::string text;
        for (const auto& member : group->members) text += member ? std::to_string(member->ID) : "-";
        return text;
    };
    group->remove(objects[1]);
    group->remove(objects[3]);
    CHECK(order() == "0-2-");
    group->add(objects[3]);
    // The free slot at the end is filled here, not the one at 1.
    CHECK(order() == "0-23");
    // An empty slot at the position is filled, so nothing moves.
    group->insert(1, objects[1]);
    CHECK(order() == "0123");
    group->remove(objects[0], true);
    group->insert(-5, objects[0]);
    group->insert(99, make<FlxBasic>());
    // Positions outside the list end up at its front or back. The last member has the ID -1; no
    // slot is empty here.
    CHECK(order() == "0123-1");
    group->sort([](int order, const Ref<FlxBasic>& a, const Ref<FlxBasic>& b) { return (a->ID - b->ID) * -order; });
    CHECK(order() == "-10123");

    int calls = 0;
    group->forEachAlive([&](const Ref<FlxBasic>& member) {
        ++calls;
        member->kill();
        objects[2]->kill();
    });
    // In the order -1, 0, 1, 2, 3 the first call kills member 2 too, so the walk passes over it.
    CHECK(calls == 4);
    CHECK(group->recycle() == group->members[0]);
    // The call before has revived the first member, so the second one is next.
    CHECK(group->recycle(&classOf<FlxBasic>()) == group->members[1]);
    const auto fresh = group->recycle(&classOf<FlxState>());
    CHECK(group->members.back() == fresh);
    CHECK(group->members.size() == 6);
}

TEST_CASE("who leaves the stage in a frame doesn't take the next one's turn") {
    const auto stage = make<Stage>();
    const auto leaving = make<Sprite>(), next = make<Sprite>();
    int heard = 0;
    // Removing the first child moves the next one to its index, where a walk that simply counts on
    // would miss it.
    leaving->addEventListener("enterFrame", [&] { stage->removeChild(leaving); });
    next->addEventListener("enterFrame", [&] { ++heard; });
    for (const auto& child : {leaving, next}) stage->addChild(child);
    stage->broadcast(make<Event>("enterFrame"));
    CHECK(heard == 1);
}

TEST_CASE("who comes onto the stage hears of it once") {
    const auto stage = make<Stage>();
    const auto parent = make<Sprite>(), child = make<Sprite>();
    int heard = 0;
    child->addEventListener("addedToStage", [&] { ++heard; });
    // The child is added while the stage is still telling the parent. It hears of it then, and
    // must not be told again when the stage goes on to the parent's children.
    parent->addEventListener("addedToStage", [&] { parent->addChild(child); });
    stage->addChild(parent);
    CHECK(heard == 1);
}
