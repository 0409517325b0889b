#include "engine/values/FlxSave.hpp"

#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "platform/Machine.hpp"

#include <fcntl.h>
#include <filesystem>
#include <future>
#include <sys/file.h>
#include <unistd.h>

// The file is JSON that keeps 1 and 1.0 apart, and maps from records: a map is {"$map": {…}}. A record whose only field
// bears such a name gets one more "$" in front of it.
namespace {
constexpr size_t deepest = 100; // levels

bool looksLikeMap(const std::string& name) { return name.find_first_not_of('$') > 0 && name.ends_with("$map"); }

// The name of a record's only field if it looks like a map's, else nothing.
std::string mark(const Record& record) {
    if (record.entries.size() != 1) return "";
    const std::string name = std::ranges::find(record.entries.all(), true, &Dict::Entry::live)->key.toString();
    return looksLikeMap(name) ? name : "";
}

class Writer {
public:
    // What holds itself ends where it comes again, and what would fill the disk somewhere.
    Value write(const Value& value) {
        if (above.size() == 1) left = 500'000; // so that one huge field doesn't empty those after it
        if (--left < 0 || above.size() > deepest || std::ranges::find(above, value) != above.end()) return nullptr;
        above.push_back(value);
        const Value written = contents(value);
        above.pop_back();
        return written;
    }

private:
    Value contents(const Value& value) {
        switch (value.kind()) {
        case Kind::List: {
            const List<Value> items;
            for (const Value& item : value.to<Ref<ListData>>()->items) items.push(write(item));
            return items;
        }
        case Kind::Map:
            return Ref(new Record{{"$map", fields(value.to<Ref<MapData>>()->entries)}});
        case Kind::Record: {
            const Ref<Record> own = fields(value.to<Ref<Record>>()->entries);
            const std::string name = mark(*own);
            return name.empty() ? own : Ref(new Record{{("$" + name).c_str(), own->get(name)}});
        }
        default:
            return value.kind() <= Kind::String ? value : Value(); // functions and objects don't outlive the game
        }
    }

    Ref<Record> fields(const Dict& entries) {
        const Ref fields = new Record;
        for (const Dict::Entry& entry : entries.all())
            if (entry.live) fields->set(entry.key.toString(), write(entry.value));
        return fields;
    }

    std::vector<Value> above;
    int left = 1;
};

// What was written, as it was before.
Value restored(const Value& written, size_t depth = 0) {
    if (++depth > 2 * deepest) throw Error("Too many levels"); // a map is written as two
    if (written.kind() == Kind::List) {
        const List<Value> list;
        for (const Value& item : written.to<Ref<ListData>>()->items) list.push(restored(item, depth));
        return list;
    }
    if (written.kind() != Kind::Record) return written;
    const Ref<Record> record = written.to<Ref<Record>>(), own = new Record;
    const std::string name = mark(*record);
    const Map<Value> map;
    const bool isMap = name == "$map" && record->get(name).kind() == Kind::Record;
    for (const Dict::Entry& entry : (isMap ? record->get(name).to<Ref<Record>>() : record)->entries.all()) {
        if (!entry.live) continue;
        if (isMap) map.set(entry.key.toString(), restored(entry.value, depth));
        else own->set(entry.key.toString().substr(name.empty() ? 0 : 1), restored(entry.value, depth));
    }
    return isMap ? Value(map) : Value(own);
}

std::string textOf(const Value& written) { return json::print(written, "\t", true) + "\n"; }

// The names that a list holds, as those of unlocked achievements do; nothing for any other list.
std::optional<std::vector<std::string>> namesIn(const Value& list) {
    std::vector<std::string> names;
    if (list.isNull()) return names;
    if (list.kind() != Kind::List) return {};
    for (const Value& item : list.to<Ref<ListData>>()->items) {
        if (!item.isString()) return {};
        names.push_back(item.toString());
    }
    return names;
}

// Both have added names, or taken some away.
Value mergedNames(const std::vector<std::string>& before, const std::vector<std::string>& now,
                  const std::vector<std::string>& disk) {
    const auto has = [](const auto& list, const std::string& name) {
        return std::ranges::find(list, name) != list.end();
    };
    const List<std::string> both;
    for (const std::string& name : disk)
        if (has(now, name) || !has(before, name)) both.push(name);
    for (const std::string& name : now)
        if (!has(before, name) && !has(disk, name)) both.push(name);
    return both;
}

// Another copy of the game may have written to the slot meanwhile: of what lies on the disk, only that is replaced
// which has changed here since `before`. A new 0 is no change: menus put one for each result that isn't there.
Value merged(const Value& before, const Value& now, const Value& disk) {
    if (textOf(now) == textOf(before) || (before.isNull() && !disk.isNull() && now == Value(0))) return disk;
    if (textOf(disk) == textOf(before)) return now;
    if (now.kind() == Kind::List && disk.kind() == Kind::List)
        if (const auto old = namesIn(before), own = namesIn(now), theirs = namesIn(disk); old && own && theirs)
            return mergedNames(*old, *own, *theirs);
    if (now.kind() != Kind::Record || disk.kind() != Kind::Record) return now;
    const Ref<Record> own = now.to<Ref<Record>>(), old = before.to<Ref<Record>>(), both = new Record;
    for (const Dict::Entry& entry : disk.to<Ref<Record>>()->entries.all()) {
        const std::string name = entry.key.toString();
        if (entry.live && (own->has(name) || !old || !old->has(name))) both->set(name, entry.value);
    }
    for (const Dict::Entry& entry : own->entries.all()) {
        if (!entry.live) continue;
        const std::string name = entry.key.toString();
        const Value value = merged(old ? old->get(name) : Value(), entry.value, both->get(name));
        if (!value.isNull()) both->set(name, value);
    }
    return both;
}

// Makes other copies of the game wait that want to write to the same folder. Ends with its process at the latest; a
// disk that can't lock lets everybody go on.
class Turn {
public:
    explicit Turn(const std::filesystem::path& file) {
        std::error_code ignored; // what is wrong shows when the file is written
        std::filesystem::create_directories(file.parent_path(), ignored);
        folder = open(file.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        flock(folder, LOCK_EX);
    }
    Turn(const Turn&) = delete;
    ~Turn() { close(folder); }

private:
    int folder;
};

// Brings a slot's file up to date. Runs on any thread, on values of its own.
void write(const std::string& file, const std::string& before, const std::string& now) {
    const Turn turn(file);
    const std::string disk = files::read(file).value_or("");
    if (disk.empty() || disk == before) {
        if (disk != now) files::write(file, now);
        return;
    }
    if (now == before) return;
    std::string text = now;
    try {
        text = textOf(merged(before.empty() ? Value() : json::parse(before), json::parse(now), json::parse(disk)));
    } catch (const Error&) {} // it is broken
    files::write(file, text);
}

// A name that is free, so that nothing set aside earlier is lost.
std::string asideName(const std::string& file) {
    for (int i = 1;; ++i)
        if (const std::string name = file + ".broken" + std::to_string(i); !std::filesystem::exists(name)) return name;
}

// Null when there is nothing, or nothing that can be read.
Ref<Record> load(const std::string& file) {
    const Turn turn(file);
    files::tidy(file);
    if (!std::filesystem::exists(file)) return nullptr;
    try {
        const auto text = files::read(file);
        if (const auto record = text ? restored(json::parse(*text)).to<Ref<Record>>() : nullptr) return record;
    } catch (const Error&) {}
    const std::string aside = asideName(file);
    std::filesystem::rename(file, aside);
    FlxG::log->warn("The save " + file + " can't be read. It is kept as " + aside);
    return nullptr;
}

// What is being written on another thread; its end says what went wrong.
struct {
    std::future<std::string> end;
    Weak<FlxSave> save;
    std::string text;
} writing;

std::vector<Weak<FlxSave>>& bound() {
    static std::vector<Weak<FlxSave>> saves;
    return saves;
}
} // namespace

std::string FlxSave::validate(const std::string& name) {
    std::string valid;
    for (const char c : name)
        valid +=
            uint8_t(c) < ' ' || std::string_view(" ~%&\\/;:\"',<>?#|*").find(c) != std::string_view::npos ? '-' : c;
    return valid.find_first_not_of('.') == std::string::npos ? "-" + valid : valid; // "." and ".." are folders
}

void FlxSave::finishWriting() {
    if (!writing.end.valid()) return;
    const std::string failure = writing.end.get();
    if (!failure.empty()) FlxG::log->warn("Not saved: " + failure);
    else if (const auto save = writing.save.get()) save->known = writing.text;
}

bool FlxSave::bind(const std::string& name, const std::string& path) try {
    std::string folder = platform::Machine::current().dataFolder();
    for (const std::string_view part : split(path, "/"))
        if (!part.empty()) folder += "/" + validate(std::string(part));
    const std::string slot = folder + "/" + validate(name) + ".save";
    if (slot == file) return true; // it is open, and may hold what isn't on the disk yet
    for (const auto& save : bound())
        if (const Ref<FlxSave> other = save.get(); other && other->wanted && other->file == slot) other->flush();
    finishWriting();
    file = slot;
    data = load(file);
    known = data ? toText() : "";
    if (!data) data = Ref(new Record);
    std::erase_if(bound(), [&](const auto& save) { return !save || save.get() == this; });
    bound().push_back(this);
    return true;
} catch (const std::exception& error) {
    FlxG::log->warn("The save " + name + " can't be used: " + error.what());
    file.clear();
    data = Ref(new Record); // so that the game goes on
    return false;
}

std::string FlxSave::toText() const { return textOf(Writer().write(data)); }

bool FlxSave::flush() try {
    finishWriting();
    if (file.empty()) return false;
    const std::string text = toText();
    write(file, known, text);
    known = text;
    wanted = false;
    return true;
} catch (const std::exception& error) {
    FlxG::log->warn(std::string("Not saved: ") + error.what());
    return false;
}

bool FlxSave::erase() {
    if (!data) return false;
    data = Ref(new Record);
    std::error_code ignored;
    std::filesystem::remove(file, ignored); // whoever wrote it
    return flush();
}

void FlxSave::writeWanted() {
    for (const auto& save : bound()) {
        const Ref<FlxSave> open = save.get();
        if (!open || !open->wanted || open->file.empty()) continue;
        if (writing.end.valid() && writing.end.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        finishWriting();
        open->wanted = false;
        writing.save = open;
        writing.text = open->toText();
        writing.end = std::async(std::launch::async, [file = open->file, before = open->known, now = writing.text] {
            try {
                write(file, before, now);
                return std::string();
            } catch (const std::exception& error) { return std::string(error.what()); }
        });
    }
}

void FlxSave::flushAll() {
    for (const auto& save : bound())
        if (const Ref<FlxSave> open = save.get()) open->flush();
}

CLASS(FlxSave, "flixel.util.FlxSave", Object) {
    MEMBERS(data, bind, flush, erase);
    STATICS(validate);
}
