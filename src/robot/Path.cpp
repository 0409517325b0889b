/*
 * Resolves a dotted path once, down to the owner of its last part, so that reading, writing and
 * calling all work on that owner. The constructor cuts the text into parts, finds the class or
 * state that begins it and steps through all but the last part. Later changes further up the path
 * are therefore seen only by a new Path.
 */
#include "robot/Path.hpp"

#include "core/Class.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"

#include <cmath>

namespace {
// "a.b[2].c" as a, b, 2, c
std::vector<Value> partsOf(const std::string& text) {
    std::vector<Value> parts;
    for (const std::string_view piece : split(text, ".")) {
        const size_t bracket = piece.find('[');
        parts.push_back(piece.substr(0, bracket));
        for (size_t at = bracket; at < piece.size(); at = piece.find('[', at + 1)) {
            const std::string index(piece.substr(at + 1, piece.find(']', at) - at - 1));
            // Digits become an integer and go through at(); other text in brackets is treated as a
            // name.
            const bool isNumber = !index.empty() && index.find_first_not_of("0123456789") == std::string::npos;
            parts.push_back(isNumber ? Value(std::stoi(index)) : Value(index));
        }
    }
    return parts;
}

Value step(const Value& owner, const Value& part) {
    return part.isString() ? owner.get(part.asString()) : owner.at(part);
}

// The longest beginning that names a class, and how many parts it takes.
std::pair<Value, size_t> start(const std::vector<Value>& parts, const std::string& text) {
    if (parts[0] == Value("state")) return {*FlxG::state, 1};
    std::string name;
    std::pair<Value, size_t> best;
    // Goes on after a match, so that a longer class name replaces a shorter one.
    for (size_t i = 0; i < parts.size() && parts[i].isString(); ++i) {
        name += (i ? "." : "") + parts[i].asString();
        if (const Class* type = Class::byName(name)) best = {type, i + 1};
    }
    if (best.second == 0) throw Error("No class begins the path " + text);
    return best;
}
} // namespace

Path::Path(const std::string& text) {
    const std::vector<Value> parts = partsOf(text);
    size_t next = 0;
    std::tie(owner, next) = start(parts, text);
    // `last` stays null: the path is the class or state itself.
    if (next == parts.size()) return;
    for (; next + 1 < parts.size(); ++next) owner = step(owner, parts[next]);
    last = parts.back();
}

Value Path::get() const { return last.isNull() ? owner : step(owner, last); }

void Path::set(const Value& value) const {
    if (last.isNull()) throw Error("Nothing to write to");
    last.isString() ? owner.set(last.asString(), value) : owner.put(last, value);
}

Value Path::call(Arguments arguments) const {
    // An indexed element is fetched first and then invoked, without its owner.
    return last.isString() ? owner.call(last.asString(), arguments) : get().invoke(arguments);
}
