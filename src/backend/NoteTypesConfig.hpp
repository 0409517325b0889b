#pragma once

#include "core/Class.hpp"

#include <set>

namespace backend {

// Text files of mods that set properties of every note of a custom type: "multAlpha: 0.5".
class NoteTypesConfig {
public:
    // Records of `property`, the segments of its path, and `value`. A file is read once until the next clearing.
    static List<Value> loadNoteTypeData(const std::string& name);
    static void applyNoteTypeData(const Value& note, const std::string& name);
    static void clearNoteTypesData();
    // Reads or writes one segment of a path, which may end with indices: "list[0][1]".
    static Value _propCheckArray(Value object, const std::string& segment, bool write = false, const Value& value = {});
    static Value _interpretValue(const std::string& text);

    static inline Map<List<Value>> noteTypesData;

private:
    static inline std::set<std::string> toldProblems; // one line each, however many notes have them
};

} // namespace backend
