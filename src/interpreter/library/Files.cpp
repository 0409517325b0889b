// Files and JSON as scripts reach them. No path leads out of the folders of the game's content.
#include "core/Files.hpp"
#include "core/Class.hpp"
#include "core/Json.hpp"

#include <filesystem>

namespace {
// Gives the path to work with, or throws if it is out of reach. When nothing is found there, the
// plain path is returned, which is what lets scripts create new files and folders.
std::string allowed(const std::string& path) {
    if (const auto plain = files::reachable(path)) return files::find(*plain).value_or(*plain);
    throw Error("Scripts only reach files in assets/ and mods/, not " + path);
}

// Whether something is there is no secret worth an error.
std::string existing(const std::string& path) {
    // Unlike allowed() this doesn't throw: for exists(), a path out of reach is the same as one
    // where nothing is.
    const auto plain = files::reachable(path);
    return plain ? files::find(*plain).value_or("") : "";
}
} // namespace

namespace sys {
struct FileSystem {
    static bool exists(const std::string& path) { return !existing(path).empty(); }
    static bool isDirectory(const std::string& path) { return files::isFolder(existing(path)); }
    static List<std::string> readDirectory(const std::string& path) {
        const std::string folder = allowed(path);
        if (!files::isFolder(folder)) throw Error("There is no folder " + path);
        List<std::string> names;
        for (const std::string& name : files::list(folder)) names.push(name);
        return names;
    }
    static void createDirectory(const std::string& path) {
        std::error_code problem;
        std::filesystem::create_directories(allowed(path), problem);
        // This comes before the check because a failure may come after some of the parent folders
        // have been made.
        files::forget();
        if (problem) throw Error("Can't make the folder " + path + ": " + problem.message());
    }
    static void deleteFile(const std::string& path) {
        std::error_code problem;
        // remove() would also delete an empty folder, so only files get that far. With the error
        // code it returns false on failure instead of throwing an exception that isn't an Error.
        if (!files::isFile(allowed(path)) || !std::filesystem::remove(allowed(path), problem))
            throw Error("Can't delete " + path);
        files::forget();
    }
};

namespace io {
struct File {
    static std::string getContent(const std::string& path) {
        if (auto text = files::read(allowed(path))) return *std::move(text);
        throw Error("Can't read " + path);
    }
    static void saveContent(const std::string& path, const std::string& text) { files::write(allowed(path), text); }
};
} // namespace io
} // namespace sys

CLASS(sys::FileSystem, "sys.FileSystem") { STATICS(exists, isDirectory, readDirectory, createDirectory, deleteFile); }
CLASS(sys::io::File, "sys.io.File") { STATICS(getContent, saveContent); }

namespace haxe {
struct Json {
    static Value parse(const std::string& text) { return json::parse(text); }
    // With a replacer the value is first rebuilt from what that function returns, and then the new
    // value is printed.
    static std::string stringify(const Value& value, const Function& replacer = {}, const std::string& space = "") {
        return json::print(replacer ? replaced("", value, replacer, 0) : value, space);
    }

private:
    // Works from the outside in: the replacer sees a value before its parts, and the parts visited
    // are those of what it returned. For {a: [1]} it gets the whole record, then "a" with [1],
    // then 0 with 1. Lists and records are built anew, so this function leaves the script's own
    // ones as they are.
    static Value replaced(const Value& key, const Value& old, const Function& replacer, int depth) {
        constexpr int deepest = 500;
        // The limit also ends the walk through a value that contains itself, or a replacer that
        // keeps returning new lists.
        if (depth > deepest) throw Error("This value is nested too deeply for JSON");
        const Value value = replacer(key, old);
        if (value.kind() == Kind::List) {
            const Ref<ListData> list(new ListData);
            for (size_t i = 0; i < value.size(); ++i)
                list->push(replaced(int(i), value.at(int(i)), replacer, depth + 1));
            return list;
        }
        // Only lists and records are gone through; anything else goes to the printer as the
        // replacer returned it.
        if (value.kind() != Kind::Record) return value;
        const Ref<Record> record(new Record);
        // The entries are copied first, as the replacer may change the record during the loop.
        // Those that aren't live are left out.
        const std::vector<Dict::Entry> entries = static_cast<Record*>(value.asReference())->entries.all();
        for (const Dict::Entry& entry : entries)
            if (entry.live) record->entries.set(entry.key, replaced(entry.key, entry.value, replacer, depth + 1));
        return record;
    }
};
} // namespace haxe

namespace tjson {
struct TJSON {
    static Value parse(const std::string& text) { return json::parseLenient(text); }
};
} // namespace tjson

CLASS(haxe::Json, "haxe.Json") { STATICS(parse, stringify); }
CLASS(tjson::TJSON, "tjson.TJSON") { STATICS(parse); }
