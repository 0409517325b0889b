#include "engine/values/FlxSave.hpp"

#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "platform/Machine.hpp"

#include <filesystem>
#include <future>
#include <nlohmann/json.hpp>

// The file is JSON that keeps 1 and 1.0 apart, and maps from records: a map is {"$map": {…}}. A record whose only field
// bears such a name gets one more "$" in front of it.
namespace {
using Json = nlohmann::ordered_json;

constexpr size_t deepest = 100; // levels

bool looksLikeMap(const std::string& name) { return name.find_first_not_of('$') > 0 && name.ends_with("$map"); }

class Writer {
public:
    // What holds itself ends where it comes again, and what would fill the disk somewhere.
    Json write(const Value& value) {
        if (above.size() == 1) left = 500'000; // so that one huge field doesn't empty those after it
        if (--left < 0 || above.size() > deepest || std::ranges::find(above, value) != above.end()) return nullptr;
        above.push_back(value);
        Json json = contents(value);
        above.pop_back();
        return json;
    }

private:
    Json contents(const Value& value) {
        switch (value.kind()) {
        case Kind::Bool:
            return value.asBool();
        case Kind::Int:
            return value.asInt();
        case Kind::Float:
            return value.asFloat();
        case Kind::String:
            return value.asString();
        case Kind::List: {
            Json items = Json::array();
            for (const Value& item : value.to<Ref<ListData>>()->items) items.push_back(write(item));
            return items;
        }
        case Kind::Map:
            return {{"$map", fields(value.to<Ref<MapData>>()->entries)}};
        case Kind::Record: {
            Json own = fields(value.to<Ref<Record>>()->entries);
            if (own.size() == 1 && looksLikeMap(own.begin().key()))
                return {{"$" + own.begin().key(), own.begin().value()}};
            return own;
        }
        default:
            return nullptr; // functions, classes and objects don't outlive the game
        }
    }

    Json fields(const Dict& entries) {
        Json fields = Json::object();
        for (const Dict::Entry& entry : entries.all())
            if (entry.live) fields[entry.key.toString()] = write(entry.value);
        return fields;
    }

    std::vector<Value> above;
    int left = 1;
};

Value fromJson(const Json& json, size_t depth = 0) {
    if (++depth > 2 * deepest) throw Error("Too many levels"); // a map is written as two
    switch (json.type()) {
    case Json::value_t::boolean:
        return json.get<bool>();
    case Json::value_t::number_integer:
    case Json::value_t::number_unsigned:
        return json.get<int64_t>();
    case Json::value_t::number_float:
        return json.get<double>();
    case Json::value_t::string:
        return json.get<std::string>();
    case Json::value_t::array: {
        const List<Value> list;
        for (const Json& item : json) list.push(fromJson(item, depth));
        return list;
    }
    case Json::value_t::object: {
        const bool marked = json.size() == 1 && looksLikeMap(json.begin().key());
        if (marked && json.begin().key() == "$map" && json.begin()->is_object()) {
            const Map<Value> map;
            for (const auto& [key, item] : json.begin()->items()) map.set(key, fromJson(item, depth));
            return map;
        }
        const Ref record = new Record;
        for (const auto& [key, item] : json.items()) record->set(marked ? key.substr(1) : key, fromJson(item, depth));
        return record;
    }
    default:
        return {};
    }
}

// A name that is free, so that nothing set aside earlier is lost.
std::string asideName(const std::string& file) {
    for (int i = 1;; ++i)
        if (const std::string name = file + ".broken" + std::to_string(i); !std::filesystem::exists(name)) return name;
}

// Null when there is nothing, or nothing that can be read.
Ref<Record> load(const std::string& file) {
    if (!std::filesystem::exists(file)) return nullptr;
    const auto text = files::read(file);
    const Json json = text ? Json::parse(*text, nullptr, false) : Json();
    try {
        if (json.is_object())
            if (const auto record = fromJson(json).to<Ref<Record>>()) return record;
    } catch (const Error&) {} // set aside like any other
    const std::string aside = asideName(file);
    std::filesystem::rename(file, aside);
    FlxG::log->warn("The save " + file + " can't be read. It is kept as " + aside);
    return nullptr;
}

// A file that is being written on another thread, and then what went wrong with it.
std::future<std::string> writing;

void finishWriting() {
    if (!writing.valid()) return;
    if (const std::string failure = writing.get(); !failure.empty()) FlxG::log->warn("Not saved: " + failure);
}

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

bool FlxSave::bind(const std::string& name, const std::string& path) try {
    std::string folder = platform::Machine::current().dataFolder();
    for (const std::string_view part : split(path, "/"))
        if (!part.empty()) folder += "/" + validate(std::string(part));
    file = folder + "/" + validate(name) + ".save";
    finishWriting();
    files::tidy(file);
    data = load(file);
    if (!*data) data = Ref(new Record);
    std::erase_if(bound(), [&](const auto& save) { return !save || save.get() == this; });
    bound().push_back(this);
    return true;
} catch (const std::exception& error) {
    FlxG::log->warn("The save " + name + " can't be used: " + error.what());
    file.clear();
    data = Ref(new Record); // so that the game goes on
    return false;
}

std::string FlxSave::toText() const {
    return Writer().write(data).dump(1, '\t', false, Json::error_handler_t::replace) + "\n";
}

bool FlxSave::flush() try {
    finishWriting();
    if (file.empty()) return false;
    files::write(file, toText());
    wanted = false;
    return true;
} catch (const std::exception& error) {
    FlxG::log->warn(std::string("Not saved: ") + error.what());
    return false;
}

bool FlxSave::erase() {
    if (!*data) return false;
    data = Ref(new Record);
    return flush();
}

void FlxSave::writeWanted() {
    for (const auto& save : bound()) {
        const Ref<FlxSave> open = save.get();
        if (!open || !open->wanted || open->file.empty()) continue;
        if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        finishWriting();
        open->wanted = false;
        writing = std::async(std::launch::async, [file = open->file, text = open->toText()]() -> std::string {
            try {
                files::write(file, text);
                return "";
            } catch (const std::exception& error) { return error.what(); }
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
