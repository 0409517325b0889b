/*
 * Fails when the scripting documentation and the sources drift apart. Two cases compare stored
 * Markdown byte for byte with freshly generated text; the others hold tables of names against what
 * regular expressions pull out of the C++ sources, or against the members of a class. SOURCES has
 * to expand to a string literal, as it is joined to the paths at compile time.
 */
#include "vexillua/Guide.hpp"

#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "states/PlayState.hpp"

#include <doctest/doctest.h>
#include <filesystem>
#include <regex>
#include <set>

TEST_CASE("the guide to scripting is up to date") {
    // `game/robot --guide > docs/scripting.md` brings it there.
    CHECK((files::read(SOURCES "/docs/scripting.md") == vexillua::scriptingGuide()));
}

TEST_CASE("the list of classes is up to date") {
    // `game/robot --classes src > docs/classes.md` brings it there.
    CHECK((files::read(SOURCES "/docs/classes.md") == vexillua::classGuide(SOURCES "/src")));
}

TEST_CASE("every variable that Lua scripts find is in the guide, and no other") {
    const std::string source = files::read(SOURCES "/src/vexillua/BriskoLua.Globals.cpp").value_or("");
    // Only an entry that begins an indented line counts, so a second entry on the same line would
    // be missed.
    const std::regex entry(R"re(\n +\{"([A-Za-z_]+)", )re");
    std::set<std::string> set, known;
    for (std::sregex_iterator found(source.begin(), source.end(), entry), end; found != end; ++found)
        set.insert((*found)[1]);
    for (const auto& group : vexillua::variables)
        for (const std::string_view name : split(group.names, " ")) known.emplace(name);
    CHECK(set == known);
}

TEST_CASE("a song has all objects that the guide names") {
    for (const auto& group : vexillua::objects)
        for (const std::string_view name : split(group.names, " "))
            CHECK_MESSAGE(classOf<states::PlayState>().member(name), name);
}

TEST_CASE("every hook that the game calls is in the guide, and no other") {
    // The name is the third group, as the first two belong to the caller; it is found only where
    // it stands as a literal right behind the bracket.
    const std::regex call(R"re((callOn(Scripts|Luas|HScript)|tellOfNote|tell|script->call)\("([A-Za-z]+)")re");
    std::set<std::string> called, known;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SOURCES "/src")) {
        if (entry.path().extension() != ".cpp") continue;
        const std::string text = files::read(entry.path()).value_or("");
        for (std::sregex_iterator found(text.begin(), text.end(), call), end; found != end; ++found)
            called.insert((*found)[3]);
    }
    for (const vexillua::Hook& hook : vexillua::hooks) known.insert(hook.name);
    CHECK(called == known);
}
