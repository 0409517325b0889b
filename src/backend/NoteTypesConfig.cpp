/*
 * Reads the text files that set properties of notes and applies them to each note.
 * loadNoteTypeData turns the lines into records of path and value and keeps the list by name, so
 * later notes of the same type share one reading. applyNoteTypeData walks each path down from the
 * note and writes the value at its end. An error spoils only its own property, and its message is
 * traced once until clearNoteTypesData forgets both the lists and the messages.
 */
#include "backend/NoteTypesConfig.hpp"

#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"

namespace backend {

namespace {
// A ':' wins over a '=' wherever they stand, and a line with neither gives null, which the loader
// skips. "a.b[1]: 2" becomes the segments "a" and "b[1]" with the number 2.
Value parseLine(const std::string& line) {
    size_t separator = line.find(':');
    if (separator == line.npos) separator = line.find('=');
    if (separator == line.npos) return {};
    const List<std::string> path;
    for (const std::string_view segment : split(trim(line).substr(0, separator), "."))
        path.push(std::string(trim(segment)));
    const std::string value(trim(std::string_view(line).substr(separator + 1)));
    return Ref<Record>(new Record{{"property", path}, {"value", NoteTypesConfig::_interpretValue(value)}});
}

void apply(const Value& note, const List<std::string>& path, const Value& value) {
    const size_t last = path.size() - 1;
    if (path[0] == "noteType") return; // a type can't change itself
    if (path[0] == "extraData" && last > 0) return note.get("extraData").put(path[1], value);
    Value target = note;
    // Only the last segment is written, the ones before it are read to reach its holder: "a.b[1]"
    // gets a, then replaces entry 1 of its b.
    for (size_t i = 0; i < last; ++i) target = NoteTypesConfig::_propCheckArray(target, path[i]);
    NoteTypesConfig::_propCheckArray(target, path[last], true, value);
}
} // namespace

List<Value> NoteTypesConfig::loadNoteTypeData(const std::string& name) {
    if (noteTypesData.has(name)) return noteTypesData.get(name);
    const List<Value> properties;
    for (const std::string& line : linesOf(Paths::getTextFromFile("custom_notetypes/" + name + ".txt").value_or("")))
        if (const Value property = parseLine(line); !property.isNull()) properties.push(property);
    // A missing file counts as empty text. Its empty list is kept too, so the disk isn't asked
    // again for every note.
    noteTypesData.set(name, properties);
    return properties;
}

void NoteTypesConfig::applyNoteTypeData(const Value& note, const std::string& name) {
    for (const Value& property : loadNoteTypeData(name)) {
        const auto path = property.get("property").to<List<std::string>>();
        try {
            apply(note, path, property.get("value"));
        } catch (const Error& error) {
            const std::string problem = "Note type " + name + ", " + path[0] + ": " + error.message;
            if (toldProblems.insert(problem).second) trace(problem);
        }
    }
}

void NoteTypesConfig::clearNoteTypesData() {
    noteTypesData.clear();
    toldProblems.clear();
}

Value NoteTypesConfig::_propCheckArray(Value object, const std::string& segment, bool write, const Value& value) {
    // "list[0][1]" splits at each "[" into the name and one piece per index. A piece without a
    // number counts as index 0.
    const auto parts = split(segment, "[");
    const std::string name(trim(parts[0]));
    if (parts.size() == 1) {
        if (!write) return object.get(name);
        object.set(name, value);
        return value;
    }
    object = object.get(name);
    for (size_t i = 1; i < parts.size(); ++i) {
        const int index = parseInt(parts[i]).value_or(0);
        // The throw leaves the note as it was and ends in the catch of applyNoteTypeData, which
        // goes on with the next property.
        if (index < 0 || size_t(index) >= object.size())
            throw Error("no entry " + std::to_string(index) + " in " + name);
        if (write && i + 1 == parts.size()) {
            object.put(index, value);
            return value;
        }
        object = object.at(index);
    }
    return object;
}

Value NoteTypesConfig::_interpretValue(const std::string& text) {
    // Quotes keep a value text that would otherwise be read as something else: 'true' in quotes is
    // a string. A lone quote mark stays as it is.
    if (text.starts_with('\'') || text.starts_with('"'))
        return text.size() == 1 ? text : text.substr(1, text.size() - 2);
    if (text == "true") return true;
    if (text == "false") return false;
    if (text == "null") return nullptr;
    if (text.find('.') != text.npos) return parseFloat(text);
    const auto number = parseInt(text);
    // What is neither quoted, a keyword nor a number ends as null.
    return number ? Value(*number) : Value();
}

} // namespace backend

CLASS(backend::NoteTypesConfig, "backend.NoteTypesConfig") {
    STATICS(noteTypesData, loadNoteTypeData, applyNoteTypeData, clearNoteTypesData, _interpretValue, _propCheckArray);
}
