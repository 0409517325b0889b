/*
 * Draws small coloured boxes in a 200 x 100 game and compares single pixels, so cameras, effects
 * and shaders are judged by what reaches the picture. The Drawn fixture starts the game, and at()
 * draws anew on every call, so a changed property shows without a step. Time passes where a case
 * calls update or step, which keeps the numbers exact.
 */
#include "engine/Picture.hpp"

static Ref<FlxSprite> box(double x, double y, uint32_t color) {
    return make<FlxSprite>(x, y)->makeGraphic(20, 20, int(color));
}

TEST_CASE_FIXTURE(Drawn, "Cameras draw in their order, each what names it") {
    const auto hud = FlxG::cameras->add(make<FlxCamera>(), false);
    hud->bgColor = 0;
    const auto above = add(box(0, 0, 0xFFFF0000)), below = add(box(10, 0, 0xFF0000FF));
    above->cameras = {hud};
    CHECK(at(15, 5) == red);
    CHECK(at(25, 5) == blue);
    hud->visible = false;
    CHECK(at(15, 5) == blue);
    hud->visible = true;
    hud->set_alpha(0.6); // the whole view at once
    // Red at 0.6 gives 153, or 99 in hex, and the blue beneath keeps 0.4 of 255, which is 102 or
    // 66.
    CHECK(at(15, 5) == "990066");
    hud->set_alpha(0);
    CHECK(at(15, 5) == blue);

    const auto part = FlxG::cameras->add(make<FlxCamera>(100, 50, 50, 25), false);
    part->bgColor = int(0xFF00FF00);
    above->cameras = {part};
    above->setPosition(40, 0);
    CHECK(at(101, 51) == green);
    // The box spans 40 to 60 in a view 50 wide, so it shows from 140 to 150 on the screen and is
    // cut off there.
    CHECK(at(145, 51) == red);
    CHECK(at(155, 51) == black);
    part->angle = 90; // about its middle
    // The turned view covers about 112 to 138 across and 37 to 88 down, so its former corner is
    // empty and the box lies near the bottom.
    CHECK(at(125, 85) == red);
    CHECK(at(101, 51) == black);

    const auto dialog = make<FlxSubState>(int(0xFF00FF00));
    // The null entry must be skipped. The dialog's green then appears in hud alone, whose alpha is
    // still 0 at the first check.
    dialog->cameras = {nullptr, hud}; // as a misspelt name gives one
    (*FlxG::state)->openSubState(dialog);
    game->step(0.1);
    CHECK(at(5, 5) == black);
    hud->set_alpha(1);
    CHECK(at(5, 5) == green);
    CHECK_THROWS_AS(FlxG::cameras->add(nullptr), Error);
}

TEST_CASE_FIXTURE(Drawn, "A later window size scales the picture evenly") {
    add(box(100, 50, 0xFFFF0000));
    // A 200 x 100 game in a 100 x 100 window is halved and starts 25 down, so the box at 100, 50
    // lands at 50, 50.
    FlxG::fit = Fit(200, 100, 100, 100);
    CHECK(at(51, 51) == red);
    CHECK(at(51, 49) == black);
    CHECK(at(59, 59) == red);
    FlxG::fit = {};
}

TEST_CASE_FIXTURE(Drawn, "Flash, fade and shake") {
    const auto camera = FlxG::get_camera();
    int done = 0;
    const Function count = [&] { ++done; };
    camera->flash(int(0xFFFF0000), 1, count);
    // A flash that is still running isn't replaced: red stays, and the count rises once.
    camera->flash(int(0xFF00FF00), 1, count);
    CHECK(at(5, 5) == red);
    camera->update(0.5);
    CHECK(at(5, 5) == "800000");
    camera->update(0.6);
    CHECK(at(5, 5) == black);
    CHECK(done == 1);

    camera->fade(0x00FFFFFF, 1, false, count); // without an alpha it is opaque
    camera->update(2);
    camera->update(2);
    CHECK(at(5, 5) == white);
    CHECK(done == 2);
    camera->fade(int(0xFF0000FF), 0, true, count);
    CHECK(at(5, 5) == blue);
    camera->update(0.01);
    CHECK(at(5, 5) == black);
    CHECK(done == 3);

    camera->shake(0.1, 1, count);
    double farthest = 0;
    for (int i = 0; i < 50; ++i) {
        camera->update(0.01);
        farthest = std::max(farthest, std::abs(camera->flashSprite->x));
    }
    CHECK(farthest > 10);
    // Strength 0.1 of the 200 pixel width allows 20 at most.
    CHECK(farthest <= 20);
    camera->update(1);
    CHECK(camera->flashSprite->x == 0);
    CHECK(done == 4);
}

TEST_CASE_FIXTURE(Drawn, "A camera follows its target inside its bounds") {
    const auto camera = FlxG::get_camera();
    const auto target = make<FlxObject>(400, 300, 20, 20);
    camera->follow(target, FlxCamera::LOCKON, 0.5);
    camera->update(0.1);
    CHECK(camera->scroll->x == 155); // half of the way to 310
    camera->snapToTarget();
    // The target's middle, 410, 310, less half the view, 100, 50, gives 310, 260.
    CHECK(camera->scroll->x == 310);
    CHECK(camera->scroll->y == 260);
    camera->set_followLerp(0);
    target->setPosition();
    camera->update(0.1);
    CHECK(camera->scroll->x == 310);
    camera->focusOn(make<FlxPoint>(100, 50));
    CHECK(camera->scroll->x == 0);

    camera->scrollBounds = make<FlxRect>(0, 0, 300, 200);
    camera->set_zoom(2); // hides 50 on either side
    camera->target = nullptr;
    camera->scroll->set(-500, 500);
    camera->update(0.1);
    // Zoom 2 lets the scroll pass the left bound by 50; at the bottom, 200 - 100 + 25 gives 125.
    CHECK(camera->scroll->x == -50);
    CHECK(camera->scroll->y == 125);
}

TEST_CASE_FIXTURE(Drawn, "A camera looks ahead of its target in every style") {
    const auto camera = FlxG::get_camera();
    const auto target = make<FlxSprite>(100, 100);
    camera->followLead->set(2, 0);
    camera->follow(target, FlxCamera::SCREEN_BY_SCREEN, 1);
    camera->update(0.1);
    target->set_x(110);
    camera->update(0.1);
    CHECK(camera->scroll->x == 20);
    camera->scroll->set(50, 60);
    camera->follow(target, FlxCamera::SCREEN_BY_SCREEN, 1); // it is in view already
    camera->update(0.1);
    CHECK(camera->scroll->x == 50);
}

TEST_CASE_FIXTURE(Drawn, "Shaders on sprites and as filters") {
    // The fragment swaps red and blue in proportion to amount; unset, it counts as 0 and leaves
    // the picture as it was.
    const auto swapped = make<FlxRuntimeShader>(std::string(R"(
        #pragma header
        uniform float amount;
        void main() {
            vec4 color = flixel_texture2D(bitmap, openfl_TextureCoordv);
            gl_FragColor = mix(color, color.bgra, amount);
        })"));
    const auto one = add(box(0, 0, 0xFFFF0000)), other = add(box(50, 0, 0xFFFF0000));
    one->shader = swapped;
    CHECK(at(5, 5) == red);
    CHECK(swapped->getFloat("amount").isNull());
    Value(swapped).get("amount").set("value", List<Value>{1});
    CHECK(swapped->getFloat("amount") == Value(1));
    CHECK(at(5, 5) == blue);
    CHECK(at(55, 5) == red);
    one->set_alpha(0.5);
    CHECK(at(5, 5) == "000080");
    swapped->setFloat("unknown", 1);
    CHECK(Value(swapped).get("unknown").isNull());

    one->shader = nullptr;
    one->set_alpha(1);
    const auto camera = FlxG::get_camera();
    // A shader that doesn't compile must not spoil the chain: the first filter still turns red
    // into blue.
    camera->setFilters(
        {make<ShaderFilter>(swapped), make<ShaderFilter>(make<FlxRuntimeShader>(std::string("broken")))});
    camera->update(0.1);
    CHECK(at(5, 5) == blue);
    CHECK(at(30, 5) == black);
    camera->filtersEnabled = false;
    camera->update(0.1);
    CHECK(at(5, 5) == red);
    FlxG::game->filters = {make<ShaderFilter>(swapped)};
    CHECK(at(5, 5) == blue);
    FlxG::game->filters = List<Ref<BitmapFilter>>(Null());
    CHECK(at(5, 5) == red);
}
