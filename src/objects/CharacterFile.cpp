#include "objects/CharacterFile.hpp"

#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/Trace.hpp"
#include "objects/Character.hpp"

namespace objects {

CharacterFileData readCharacterFile(const std::string& name, bool& failed) {
    const auto find = [](const std::string& who) {
        return backend::Paths::find(backend::Paths::getPath("characters/" + who + ".json", "TEXT", "", true));
    };
    auto path = find(name);
    failed = !path;
    if (!path) path = find(Character::DEFAULT_CHARACTER);
    try {
        const auto text = path ? files::read(*path) : std::nullopt;
        if (!text) throw Error("the file can't be read");
        if (const auto file = json::parse(*text).to<Ref<Record>>()) return CharacterFileData(file);
        throw Error("it holds no character");
    } catch (const Error& error) { trace("Error loading character file of \"" + name + "\": " + error.message); }
    failed = true;
    return CharacterFileData(new Record);
}

} // namespace objects
