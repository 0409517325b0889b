/*
 * Registers a few small classes and an enum with the CLASS, MEMBERS, STATICS and ENUM macros, then
 * reads, writes and calls them by name through Value. Changes are checked from the C++ side as
 * well, which shows that a Value leads to the object itself and not to a copy. The last tests
 * cover what such access rests on: conversion of numbers and enums, typed lists, and the Dict with
 * mixed keys.
 */
#include "core/Class.hpp"

#include <doctest/doctest.h>

namespace {
struct Point : Object {
    double x = 0, y = 0;
    void construct(double atX = 0, double atY = 0) {
        x = atX;
        y = atY;
    }
    // Or gives a value for an argument that is left out: set(3) by name makes y 5, while set(3, 4)
    // makes it 4.
    Ref<Point> set(double newX = 0, Or<double, 5.0> newY = {}) {
        x = newX;
        y = newY;
        return this;
    }
};
struct Figure : Object {
    Watched<double, Figure> alpha{1};
    // Without a set_length, writing this by name throws, though it is listed as a member.
    Watched<int, Figure> length{3};
    // Empty at first; reading a field through it by name must throw an Error, whereas an unknown
    // name on a real object reads as null.
    Ref<Point> scale;
    List<Ref<Point>> members;
    std::string name = "nobody";
    Function onEnd;
    static inline int count = 7;
    // Runs when alpha is set by name, so 3 becomes 1. store goes round it and leaves 3 as it is.
    double set_alpha(double value) { return alpha = std::clamp(value, 0.0, 1.0); }
    // Makes half a member that is worked out on each reading and can't be written, as it has no
    // setter.
    double get_half() { return alpha / 2; }
    static int twice(int number) { return number * 2; }
    void end(const std::string& how) { onEnd(how, 2); }
};
// Has no CLASS of its own on purpose: its type() is then that of the nearest registered base,
// test.Point.
struct Unlisted : Point {};
struct Hero : Figure {
    int fame = 0, x = 0;
};
// With Y at 4 a conversion by position would differ from one by value: the number 4 must give Y.
enum class Axes { X, Y = 4 };
} // namespace

CLASS(Point, "test.Point", Object) { MEMBERS(x, y, set); }
CLASS(Figure, "test.Figure", Object) {
    MEMBERS(alpha, length, scale, members, name, onEnd, half, end);
    STATICS(count, twice);
}
CLASS(Hero, "test.Hero", Figure) { MEMBERS(fame, x); }
ENUM(Axes, "test.Axes", X, Y)

TEST_CASE("objects by name") {
    const auto figure = make<Figure>();
    const Value value = figure;
    value.set("alpha", 3);
    CHECK(figure->alpha == 1.0);
    value.store("alpha", 3);
    CHECK(figure->alpha == 3.0);
    CHECK(value.get("half") == Value(1.5));
    CHECK(value.call("set_alpha", {0.5}) == Value(0.5));
    CHECK(value.call("get_half") == Value(0.25));
    CHECK_THROWS_AS(value.set("length", 4), Error);
    CHECK_THROWS_AS(value.set("half", 4), Error);
    CHECK_THROWS_AS(value.set("nothing", 4), Error);
    CHECK(value.get("nothing").isNull());
    CHECK_THROWS_AS(value.get("scale").get("x"), Error);

    const Value type = Value(Class::byName("test.Figure"));
    CHECK(type.get("count") == Value(7));
    CHECK(type.call("twice", {21}) == Value(42));
    type.set("count", 8);
    CHECK(Figure::count == 8);

    std::string heard;
    // Takes one parameter more than end passes; the third must arrive as null, hence "well2null".
    figure->onEnd = [&](const std::string& how, int times, const Value& missing) {
        heard = how + std::to_string(times) + missing.toString();
    };
    value.call("end", {"well"});
    CHECK(heard == "well2null");
    CHECK(value.get("end") == value.get("end"));
}

TEST_CASE("the fields of a class are its data, its own first") {
    std::string names;
    // The fields of Figure follow those of Hero. Methods, the callback onEnd, the computed half
    // and the statics don't count as data and are absent.
    for (const Member& field : Class::byName("test.Hero")->fields()) names += std::string(field.name) + " ";
    CHECK(names == "fame x alpha length scale members name ");
}

TEST_CASE("methods take what they're given") {
    const Value point = Class::byName("test.Point")->create(std::vector<Value>{1, 2});
    CHECK(point.get("y") == Value(2.0));
    point.call("set", {3});
    CHECK(point.to<Ref<Point>>()->y == 5);
    point.call("set", {3, 4, "too many"});
    CHECK(point.to<Ref<Point>>()->y == 4);
    CHECK(make<Unlisted>()->type().name == "test.Point");
}

TEST_CASE("typed lists stay typed whoever writes") {
    const auto figure = make<Figure>();
    // Shares its items with the figure's typed list. Writing at 1 first fills place 0 with an
    // empty reference, and a text, being no Point, is stored as empty too.
    const Value list = Value(figure).get("members");
    list.put(1, make<Point>(7, 8));
    list.put(2, "no point");
    CHECK(list.size() == 3);
    CHECK(figure->members[1]->x == 7);
    CHECK(!figure->members[0]);
    CHECK(!figure->members[2]);
    CHECK(list.at(99).isNull());
    // Place 0 is empty and place 1 holds the point, at which the list is cleared. The loop must
    // then stop, having seen 2 of the former 3 items, without touching what is gone.
    int seen = 0;
    for (const auto& point : figure->members) {
        if (point) figure->members.clear();
        ++seen;
    }
    CHECK(seen == 2);
}

TEST_CASE("numbers and texts") {
    // A number beyond int that still fits 32 bits keeps its bits, as colours with full alpha need;
    // one far beyond is held at the greatest int.
    CHECK(toInt(4278190080.0) == int(0xFF000000));
    CHECK(toInt(1e18) == 2147483647);
    CHECK(toInt(-1.9) == -1);
    CHECK(Value(1) == Value(1.0));
    CHECK(Value(0.1 + 0.2).toString() == "0.3");
    CHECK(Value(Ref(new Record{{"a", 1}, {"b", List<int>{1, 2}}})).toString() == "{a : 1, b : [1,2]}");
    CHECK(Value(Axes::Y).toString() == "Y");
    CHECK(Value("Y").to<Axes>() == Axes::Y);
    CHECK(Value("y").to<Axes>() == Axes::Y);
    CHECK(Value(4).to<Axes>() == Axes::Y);
}

TEST_CASE("maps keep their order and survive changes") {
    Dict dict;
    // 1000 numbers less the 500 even ones, plus "name", leave 501. What remains must still be
    // found after so many removals, 999 also when asked for as 999.0.
    for (int i = 0; i < 1000; ++i) dict.set(Value(i), Value(i));
    for (int i = 0; i < 1000; i += 2) CHECK(dict.erase(Value(i)));
    dict.setText("name", 1);
    CHECK(dict.size() == 501);
    CHECK(!dict.find(Value(2)));
    CHECK(*dict.find(Value(999.0)) == Value(999));
    CHECK(dict.findText("name"));
}
