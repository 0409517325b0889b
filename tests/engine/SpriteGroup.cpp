/*
 * Checks how a sprite group passes its place, alpha, scale, angle, flips and blend mode on to its
 * members. Members hold values of their own, so a change of the group has to be applied to each as
 * a difference or a ratio, and joining or leaving adds or takes off the group's place. Some
 * changes go through Value, the way by name, and must have the same effect.
 */
#include "engine/objects/FlxSpriteGroup.hpp"

#include "engine/Picture.hpp"

TEST_CASE_FIXTURE(Drawn, "Members of a sprite group share its place, alpha and scroll factor") {
    const auto group = add(make<FlxSpriteGroup>(10, 20));
    const auto one = make<FlxSprite>(5, 5)->makeGraphic(10, 10), other = make<FlxSprite>(30, 5)->makeGraphic(10, 20);
    group->scrollFactor->set(0.5, 0.5);
    group->set_alpha(0.5);
    group->add(one);
    group->add(other);
    other->visible = false;
    CHECK(one->x == 15);
    CHECK(one->alpha == 0.5);
    CHECK(one->scrollFactor->x == 0.5);
    // From the left edge at 15 to the right edge at 40 + 10, with the hidden member counted.
    CHECK(group->width == 35);
    CHECK(Value(group).get("height") == Value(20.0));
    CHECK(at(16, 26) == "808080");

    Value(group).get("scrollFactor").set("x", 2);
    CHECK(other->scrollFactor->x == 2);
    CHECK(other->scrollFactor->y == 0.5);
    group->scrollFactor->set(1, 1);
    group->setPosition(0, 0);
    group->scale->set(2, 3);
    CHECK(one->x == 5);
    CHECK(one->scale->y == 3);
    one->set_alpha(0.25);
    // The group goes from 0.5 to 1, so the member's 0.25 doubles as well.
    group->set_alpha(1);
    CHECK(one->alpha == 0.5);
    group->set_alpha(0);
    // From 0 there is no ratio to apply, so members take the group's alpha as it is.
    group->set_alpha(0.75);
    CHECK(one->alpha == 0.75);
    group->set_blend(BlendMode::ADD);
    CHECK(other->blend == BlendMode::ADD);
    group->set_x(100);
    group->remove(one);
    // Leaving takes the group's 100 off again.
    CHECK(one->x == 5);

    const auto fresh = group->recycle(&classOf<FlxSprite>());
    CHECK(fresh->x == 0);
    group->add(fresh);
    group->add(fresh);
    CHECK(fresh->x == 200); // each call places it
    CHECK(fresh->blend == BlendMode::ADD);
    CHECK(group->get_length() == 3); // the removed one left its slot
}

TEST_CASE_FIXTURE(Drawn, "Members of a sprite group turn and flip in their places") {
    const auto group = make<FlxSpriteGroup>(10, 10);
    const auto straight = make<FlxSprite>(1, 1), turned = make<FlxSprite>(5, 5);
    turned->angle = 30;
    turned->flipX = true;
    group->add(straight);
    group->add(turned);
    Value(group).set("angle", 90);
    Value(group).set("flipX", true);
    // Setting the same value twice must not flip the members back.
    Value(group).set("flipX", true);
    CHECK(straight->angle == 90);
    CHECK(turned->angle == 120);
    CHECK(straight->flipX);
    CHECK(!turned->flipX);
    // Only the member itself turns; its place in the group stays 10 + 5.
    CHECK(turned->x == 15);
}

TEST_CASE_FIXTURE(Drawn, "Groups in groups move without doubling the work at each level") {
    const auto inmost = make<FlxSprite>();
    Ref<FlxSprite> outer = inmost;
    // If each group passed a move on twice, 60 levels would make 2^60 calls and the test would
    // never end.
    for (int level = 0; level < 60; ++level) {
        const auto group = make<FlxSpriteGroup>();
        group->add(outer);
        outer = group;
    }
    outer->setPosition(3, 4);
    CHECK(inmost->x == 3);
    CHECK(inmost->y == 4);
}
