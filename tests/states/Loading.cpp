/*
 * Shows the loading screen for a song whose sounds don't exist, and checks that it still leads on
 * to the menu it was given.
 */
#include "states/LoadingState.hpp"

#include "Visitor.hpp"
#include "states/MultiCallback.hpp"

using namespace states;

TEST_CASE("The loading screen goes on, also without the sounds it waits for") {
    Visitor player;
    PlayState::SONG = backend::ChartSong(new Record{{"song", "Gone"}, {"needsVoices", true}});
    const auto screen =
        Class::byName("states.LoadingState")->create(std::vector<Value>{make<MainMenuState>(), true, "cellar"});
    FlxG::switchState(screen.to<Ref<FlxState>>());
    player.pass(0.1);
    const auto loading = player.now<LoadingState>();
    // Missing sounds count as done, so just one of the four is still awaited. It ends between 1.1
    // and 2.6 seconds after the start.
    CHECK(loading->callbacks->length == 4);
    CHECK(loading->callbacks->getUnfired().size() == 1);
    player.pass(1);
    CHECK(player.screen() == "states.LoadingState");
    player.pass(1.5);
    CHECK(player.screen() == "states.MainMenuState");
}
