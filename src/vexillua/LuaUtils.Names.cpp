/*
 * Splits a path at its dots, walks from object to object and reads or writes the last segment. The
 * walk starts at a tagged object, a script variable or a field of the target instance, which is
 * the game or its game over screen. `readSegment` and `writeSegment` decide what a single segment
 * means, and the path functions are built on them. The group functions use plain fields instead,
 * where neither variables nor brackets count.
 */
#include "vexillua/LuaUtils.hpp"
#include "core/Suggestion.hpp"
#include "core/TextTools.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/text/FlxText.hpp"
#include "states/PlayState.hpp"
#include "substates/GameOverSubstate.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/LuaValues.hpp"

#include <cstdlib>

// How scripts reach objects and values by text: "boyfriend.scale.x", "unspawnNotes[3].strumTime".
namespace vexillua {

using states::PlayState;

namespace {
const PlayState& song() { return *PlayState::instance; }

// Records and maps may lack anything; a name that an object doesn't know is a mistake.
Value fieldOf(const Value& owner, std::string_view name) {
    // Nothing has no fields, so a path that breaks off in the middle reads as null instead of
    // failing.
    if (owner.isNull()) return {};
    const Value value = owner.get(name);
    const bool isObject = owner.kind() == Kind::Object || owner.kind() == Kind::Class;
    if (value.isNull() && isObject && wantsHints() && !owner.has(name)) {
        // For the target instance the hint says "There is no foo", for other objects it names
        // their type: "… has no foo". A field that exists but is null gives no hint.
        const bool isWhole = owner == LuaUtils::getTargetInstance();
        hint(fmt::format("{} {}{}", isWhole ? "There is no" : owner.typeName() + " has no", name,
                         suggestion(owner, name)));
    }
    return value;
}

// What doesn't fit into a field that holds an object empties it.
void setField(const Value& owner, std::string_view name, const Value& value) {
    owner.set(name, value);
    if (value.isNull() || !wantsHints()) return;
    // Reads the field back to see what became of the value. A hint follows if nothing is there
    // now, or if an object's place was given something that is neither object nor record.
    const Value held = owner.get(name);
    const bool suits = value.kind() == Kind::Object || value.kind() == Kind::Record; // records become objects
    if (held.isNull() || (held.kind() == Kind::Object && !suits))
        hint(fmt::format("{}.{} can't hold {}", owner.typeName(), name, value.toString()));
}

// The list behind "list[2][0]" and the indices in the brackets. The last character of each is dropped, whatever it is.
struct Indexed {
    Indexed(const Value& owner, std::string_view segment) {
        // "list[2][0]" splits into "list", "2]" and "0]", which gives the indices 2 and 0. What
        // doesn't start with a number counts as 0.
        auto pieces = split(segment, "[");
        const std::string_view name = pieces[0];
        list = song().variables.has(name) ? song().variables.get(name) : fieldOf(owner, name);
        for (size_t i = 1; i < pieces.size(); ++i) {
            const std::string digits(pieces[i].substr(0, pieces[i].empty() ? 0 : pieces[i].size() - 1));
            indices.push_back(std::strtol(digits.c_str(), nullptr, 10));
        }
    }
    // Only lists have elements; past their end is nothing.
    static Value element(const Value& list, int64_t index) {
        // An index into null fails, while one into something that isn't a list gives null. With
        // two indices, the second then fails on the null of the first.
        if (list.isNull()) throwNull();
        return list.kind() == Kind::List ? list.at(index) : Value();
    }

    Value list;
    std::vector<int64_t> indices;
};

Value readSegment(const Value& owner, std::string_view segment, bool allowMaps) {
    // The order decides what a name means: brackets first, then the entry of a map, then a script
    // variable, then a field. A variable hides a field of the same name on any owner, not just at
    // the start of a path. A variable that is null hides nothing here.
    if (segment.find('[') != segment.npos) {
        const Indexed indexed(owner, segment);
        Value value = indexed.list;
        for (const int64_t index : indexed.indices) value = Indexed::element(value, index);
        return value;
    }
    if (allowMaps && LuaUtils::isMap(owner)) return owner.call("get", {segment});
    if (const Value variable = song().variables.get(segment); !variable.isNull()) return variable;
    return fieldOf(owner, segment);
}

Value writeElement(const Value& owner, std::string_view segment, const Value& value) {
    const Indexed indexed(owner, segment);
    Value list = indexed.list;
    // Stops before the last index: for "grid[2][0]" it fetches element 2, and element 0 of that is
    // written below.
    for (size_t i = 0; i + 1 < indexed.indices.size(); ++i) list = Indexed::element(list, indexed.indices[i]);
    if (list.isNull()) throwNull();
    const int64_t index = indexed.indices.back();
    // Nothing is written to what isn't a list or at a negative index. Unlike other writes, this
    // function returns the container and not the value.
    if (list.kind() != Kind::List || index < 0) return list;
    // Keeps a mistaken index from making a list of enormous size.
    if (size_t(index) >= mostEntries) throw Error("A list can't have more than a million entries");
    list.put(index, value);
    return list;
}

Value writeSegment(const Value& owner, std::string_view segment, const Value& value, bool allowMaps) {
    // Goes in the same order as reading, except that a variable counts as soon as it exists, even
    // if it is null. If there is neither a variable nor an owner, nothing is written.
    if (segment.find('[') != segment.npos) return writeElement(owner, segment, value);
    if (allowMaps && LuaUtils::isMap(owner)) owner.call("set", {segment, value});
    else if (song().variables.has(segment)) song().variables.set(segment, value);
    else if (!owner.isNull()) setField(owner, segment, value);
    return value;
}

// The owner of the last segment.
Value ownerOf(const std::vector<std::string_view>& segments, bool allowMaps) {
    // A single segment belongs to the target instance itself. For "boyfriend.scale.x" this finds
    // boyfriend, reads scale and leaves x to the caller.
    if (segments.size() == 1) return LuaUtils::getTargetInstance();
    Value value = LuaUtils::getObjectDirectly(std::string(segments[0]));
    for (size_t i = 1; i + 1 < segments.size(); ++i) value = readSegment(value, segments[i], allowMaps);
    return value;
}

// The same for plain fields, which `variables` don't hide.
Value ownerIn(Value owner, const std::vector<std::string_view>& segments) {
    for (size_t i = 0; i + 1 < segments.size(); ++i) owner = fieldOf(owner, segments[i]);
    return owner;
}
} // namespace

Value LuaUtils::getPath(const std::string& path, bool allowMaps) {
    const auto segments = split(path, ".");
    return readSegment(ownerOf(segments, allowMaps), segments.back(), allowMaps);
}

Value LuaUtils::setPath(const std::string& path, const Value& value, bool allowMaps) {
    const auto segments = split(path, ".");
    const Value owner = ownerOf(segments, allowMaps);
    // The name is cut at the last dot: for "foo.bar.x" it says "There is no foo.bar".
    if (owner.isNull()) logProblem("There is no " + path.substr(0, path.rfind('.')));
    return writeSegment(owner, segments.back(), value, allowMaps);
}

Value LuaUtils::findObject(const std::string& path) {
    // `getPath` would read a single name from the target instance only. `getObjectDirectly` also
    // knows tagged objects and names such as "game".
    return path.find('.') == path.npos ? getObjectDirectly(path) : getPath(path);
}

Ref<FlxSprite> LuaUtils::findSprite(const std::string& name) {
    // The whole text is tried as a tag first, so a tag with a dot in it is found before it is
    // taken for a path.
    if (const Value tagged = PlayState::instance->getLuaObject(name); !tagged.isNull())
        return tagged.to<Ref<FlxSprite>>();
    return findObject(name).to<Ref<FlxSprite>>();
}

// Only the plain field: no tags, no variables, no hints.
Value LuaUtils::getField(const std::string& name) { return getTargetInstance().get(name); }

Value LuaUtils::getTargetInstance() {
    const Ref<substates::GameOverSubstate> gameOver = substates::GameOverSubstate::instance;
    // Both are needed: the song must be lost and the game over screen must exist. Otherwise names
    // refer to the PlayState.
    return song().isDead && gameOver ? Value(gameOver) : Value(PlayState::instance);
}

Value LuaUtils::getObjectDirectly(const std::string& name, Or<bool, true> texts, bool allowMaps) {
    // These names come before any tag and mean the PlayState even during game over, when other
    // names are looked up in the game over screen.
    if (name == "game" || name == "instance" || name == "this") return PlayState::instance;
    const Value tagged = PlayState::instance->getLuaObject(name, texts);
    return tagged.isNull() ? readSegment(getTargetInstance(), name, allowMaps) : tagged;
}

Value LuaUtils::getPropertyLoop(const List<std::string>& segments, Or<bool, true> texts, Or<bool, true> stopBeforeLast,
                                bool allowMaps) {
    Value value = getObjectDirectly(segments[0], texts);
    // `stopBeforeLast` counts as 1 or 0 in the sum. For a, b, c it reads only b when set, so the
    // result is the owner of c; otherwise it reads b and c. At least one segment is required.
    for (size_t i = 1; i + stopBeforeLast < segments.size(); ++i) value = readSegment(value, segments[i], allowMaps);
    return value;
}

Value LuaUtils::getVarInArray(const Value& owner, const std::string& segment, bool allowMaps) {
    return readSegment(owner, segment, allowMaps);
}

Value LuaUtils::setVarInArray(const Value& owner, const std::string& segment, const Value& value, bool allowMaps) {
    return writeSegment(owner, segment, value, allowMaps);
}

Value LuaUtils::getGroupStuff(const Value& group, const std::string& path, bool allowMaps) {
    const auto segments = split(path, ".");
    const Value owner = ownerIn(group, segments);
    return allowMaps && LuaUtils::isMap(owner) ? owner.call("get", {segments.back()}) : fieldOf(owner, segments.back());
}

Value LuaUtils::setGroupStuff(const Value& group, const std::string& path, const Value& value, bool allowMaps) {
    const auto segments = split(path, ".");
    const Value owner = ownerIn(group, segments);
    if (allowMaps && LuaUtils::isMap(owner)) owner.call("set", {segments.back(), value});
    else if (!owner.isNull()) setField(owner, segments.back(), value);
    return value;
}

bool LuaUtils::isMap(const Value& value) {
    // Null fails here, so with `allowMaps` a missing owner is an error, where without it the
    // result would be null.
    if (value.isNull()) throwNull();
    // Objects that have both of these members are treated as maps too, as they can be used in the
    // same way.
    return value.kind() == Kind::Map || (!value.get("exists").isNull() && !value.get("keyValueIterator").isNull());
}

bool LuaUtils::isOfTypes(const Value& value, const List<const Class*>& types) {
    // Empty entries in the list are skipped. A value without a class, like an empty list of types,
    // gives false.
    for (const Class* type : types)
        if (type && value.type() && value.type()->isA(*type)) return true;
    return false;
}

Ref<FlxText> LuaUtils::getTextObject(const std::string& name) {
    const auto& texts = song().modchartTexts;
    // Texts made by scripts come first, then a field of the PlayState with that name, even during
    // game over.
    return texts.has(name) ? texts.get(name) : Value(PlayState::instance).get(name).to<Ref<FlxText>>();
}

Ref<FlxSpriteGroup> LuaUtils::getLowestCharacterGroup() {
    const auto place = [](const Ref<FlxSpriteGroup>& group) { return song().members.indexOf(group); };
    Ref<FlxSpriteGroup> lowest = song().gfGroup;
    // Members are drawn in order, so the smallest index lies furthest back. With gf at 5,
    // boyfriend at 7 and dad at 3, the result is dad's group.
    for (const auto& group : {song().boyfriendGroup, song().dadGroup})
        if (place(group) < place(lowest)) lowest = group;
    return lowest;
}

} // namespace vexillua
