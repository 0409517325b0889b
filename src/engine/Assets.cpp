/*
 * Turns ids into files on the disk and reads their text; exists() and getText() both go through
 * fileOf(), so they agree on what an id means.
 */
#include "engine/Assets.hpp"

#include "core/Files.hpp"

std::optional<std::string> Assets::fileOf(const std::string& id) {
    // Without a colon find() gives npos, and npos + 1 is 0, so the whole id is the path.
    const auto path = files::inside(id.substr(id.find(':') + 1));
    const auto found = path ? files::find(*path) : path;
    return found && files::isFile(*found) ? found : std::nullopt;
}

bool Assets::exists(const std::string& id, const std::string&) { return fileOf(id).has_value(); }

std::string Assets::getText(const std::string& id) {
    const auto file = fileOf(id);
    const auto text = file ? files::read(*file) : std::nullopt;
    if (!text) throw Error("There is no text " + id);
    return *text;
}

CLASS(Assets, "openfl.utils.Assets") { STATICS(exists, getText); }
ALSO_CLASS(Assets, "lime.utils.Assets")
