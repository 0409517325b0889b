/*
 * Finds a character's JSON file and wraps what it holds in typed accessors, falling back to the
 * default character and, in the second function, turning an Error into a log line and an empty
 * record.
 */
#include "objects/CharacterFile.hpp"

#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/Trace.hpp"
#include "objects/Character.hpp"

namespace objects {

using backend::Paths;

CharacterFileData openCharacterFile(const std::string& name, bool& missing) {
    const auto fileOf = [](const std::string& who) { return "characters/" + who + ".json"; };
    auto path = Paths::find(Paths::getPath(fileOf(name), "TEXT", "", true));
    missing = !path;
    // The flag stays true although the default character's data is returned, so a caller can tell
    // the two apart.
    if (missing) {
        trace("There is no " + fileOf(name));
        path = Paths::find(Paths::getSharedPath(fileOf(Character::DEFAULT_CHARACTER)));
    }
    const auto text = path ? files::read(*path) : std::nullopt;
    if (!text) throw Error("the file can't be read");
    return json::parse(*text).to<CharacterFileData>();
}

CharacterFileData readCharacterFile(const std::string& name, bool& failed) {
    try {
        if (const auto file = openCharacterFile(name, failed)) return file;
        throw Error("it holds no character");
    } catch (const Error& error) { trace("Error loading character file of \"" + name + "\": " + error.message); }
    // Covers a file that exists but can't be parsed, for which the opener left the flag false.
    failed = true;
    return CharacterFileData(new Record);
}

} // namespace objects
