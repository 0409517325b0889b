/*
 * Gives Lua scripts access to fields, methods and classes by name. Dotted paths are resolved one
 * segment at a time through LuaUtils, starting from the song, a class or a member of a group.
 * Objects can't be written directly among call arguments, so instanceArg makes a text that stands
 * for one, and parseInstances swaps it for the object just before callMethod or
 * callMethodFromClass makes the call. createInstance stores new objects in the song's `variables`,
 * from where addInstance puts them on display. reflectionFunctions lists it all for registration.
 */
#include "core/TextTools.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using states::PlayState;

// The part that is also registered as a class of its own, while the helpers below stay private to
// the callbacks.
class ReflectionFunctions {
public:
    // instanceArg writes this and parseInstances measures against its length. It must not contain
    // "::" itself, because the first "::" in a text marks where the path begins.
    static inline std::string instanceStr = "##VEXILLUA_STRINGTOOBJ";
    // Puts objects in the place of the texts that instanceArg made, in the list itself.
    static List<Value> parseInstances(const List<Value>& arguments);
    static Value callMethodFromObject(const Value& object, const std::string& path,
                                      const List<Value>& arguments = Null());
};

namespace {
// Follows a path from an object, field by field.
Value follow(Value object, std::string_view path, bool maps = false) {
    // The result of each step is the owner for the next, and spaces around a segment don't count:
    // "a . b" is the same as "a.b".
    for (const std::string_view part : split(path, "."))
        object = LuaUtils::getVarInArray(object, std::string(trim(part)), maps);
    return object;
}

// The owner of a path's last field, and the name of that field.
std::pair<Value, std::string> ownerIn(const Class* type, const std::string& path, bool maps) {
    // Splits at the last dot, since a write needs the owner and not the old value. "a.b.c" gives
    // what a.b leads to and the name "c"; "bpm" has no dot and gives the class itself and "bpm".
    const size_t dot = path.rfind('.');
    if (dot == path.npos) return {type, path};
    return {follow(type, path.substr(0, dot), maps), path.substr(dot + 1)};
}

// Logs an unknown class and returns null, so callers have to stop or pass the null on.
const Class* findClass(const std::string& name) {
    const Class* type = Class::byName(name);
    if (!type) logProblem("There is no class " + name);
    return type;
}

Value getPropertyFromClass(const std::string& name, const std::string& path, bool maps) {
    const Class* type = Class::byName(name);
    // Reports in its own words through complain, where setPropertyFromClass leaves the message to
    // findClass.
    if (!type) {
        complain("getPropertyFromClass: Class " + name + " not found");
        return {};
    }
    const auto [owner, field] = ownerIn(type, path, maps);
    return LuaUtils::getVarInArray(owner, field, maps);
}

Value setPropertyFromClass(const std::string& name, const std::string& path, const Value& value, bool maps) {
    const Class* type = findClass(name);
    // An unknown class gives null; otherwise the written value comes back, whatever the field made
    // of it.
    if (!type) return {};
    const auto [owner, field] = ownerIn(type, path, maps);
    LuaUtils::setVarInArray(owner, field, value, maps);
    return value;
}

// A group or list by its path. A single name is a field, nothing else.
Value findGroup(const std::string& path, bool maps) {
    const Value group = path.find('.') == path.npos ? LuaUtils::getField(path) : LuaUtils::getPath(path, maps);
    // Thrown here so that the callers can use the group without checking it again.
    if (group.isNull()) throw Error("Null Object Reference: there is no " + path);
    return group;
}

Value getPropertyFromGroup(const std::string& path, int index, const Value& field, bool maps) {
    const Value group = findGroup(path, maps);
    // Groups of the engine keep their objects in `members`, other values are indexed directly. The
    // index counts from 0 in both cases, unlike in Lua's own tables.
    if (const auto typed = group.to<Ref<FlxTypedGroup>>())
        return LuaUtils::getGroupStuff(typed->members[size_t(index)], field.toString(), maps);
    const Value element = group.at(index);
    if (element.isNull()) {
        complain(fmt::format("getPropertyFromGroup: Object #{} from group: {} doesn't exist!", index, path));
        return {};
    }
    // A number as field means that the element is itself indexable, as in a list of lists: index 2
    // and field 0 read the first item of the third list. A text is followed as a path.
    return field.isNumber() ? element.at(field) : LuaUtils::getGroupStuff(element, field.toString(), maps);
}

Value setPropertyFromGroup(const std::string& path, int index, const Value& field, const Value& value, bool maps) {
    const Value group = findGroup(path, maps);
    const auto typed = group.to<Ref<FlxTypedGroup>>();
    const Value element = typed ? Value(typed->members[size_t(index)]) : group.at(index);
    // Writing to a missing element does nothing and raises no complaint, unlike reading one.
    if (element.isNull()) return value;
    // Members of an engine group are objects, so there even a number is taken as a field's name.
    if (field.isNumber() && !typed) element.put(field, value);
    else LuaUtils::setGroupStuff(element, field.toString(), value, maps);
    return value;
}

void removeFromGroup(const std::string& name, int index, bool keepAlive) {
    const Value group = LuaUtils::getField(name);
    const auto typed = group.to<Ref<FlxTypedGroup>>();
    if (!typed) {
        // Anything but an engine group has to bring its own `remove`, which gets the element
        // rather than the index. keepAlive plays no part in this branch.
        group.call("remove", {group.at(index)});
        return;
    }
    // Holding the member here matters: it leaves the group before destroy is called on it.
    const Ref<FlxBasic> member = typed->members[size_t(index)];
    if (!keepAlive) member->kill();
    // With true the slot is cut out, so the members behind it move down by one. A script that
    // removes several should go from the highest index to the lowest.
    typed->remove(member, true);
    if (!keepAlive) member->destroy();
}

// The path starts at the song, and texts made by instanceArg are replaced by their objects before
// the method sees them.
Value callMethod(const std::string& path, const List<Value>& arguments) {
    return ReflectionFunctions::callMethodFromObject(PlayState::instance, path,
                                                     ReflectionFunctions::parseInstances(arguments));
}

// Works like callMethod, but the path starts at the class, so it reaches static methods.
Value callMethodFromClass(const std::string& name, const std::string& path, const List<Value>& arguments) {
    return ReflectionFunctions::callMethodFromObject(findClass(name), path,
                                                     ReflectionFunctions::parseInstances(arguments));
}

bool createInstance(const std::string& variable, const std::string& type, const List<Value>& arguments) {
    // Dots would split the name when it is later used in a path, so they are dropped: " my.sprite
    // " is kept as "mysprite".
    const std::string name = replaceAll(std::string(trim(variable)), ".", "");
    const auto variables = PlayState::instance->variables;
    // A name in use is refused rather than replaced, so the object already kept there stays
    // reachable.
    if (variables.has(name)) {
        complain("createInstance: Variable " + name + " is already being used and cannot be replaced!");
        return false;
    }
    const Class* wanted = findClass(type);
    if (!wanted) return false;
    if (!wanted->isA(classOf<Object>())) { // it has nothing but statics
        complain("createInstance: Failed to create " + name + ", arguments are possibly wrong.");
        return false;
    }
    // The arguments go to the constructor as they are, without the step through parseInstances. No
    // list counts as no arguments.
    variables.set(name, wanted->create(arguments ? Arguments(arguments.data->items) : Arguments()));
    return true;
}

void addInstance(const std::string& name, bool inFront) {
    const Ref<PlayState> song = PlayState::instance;
    if (!song->variables.has(name)) return complain("addInstance: Can't add what doesn't exist~ (" + name + ")");
    const Value object = song->variables.get(name), target = LuaUtils::getTargetInstance();
    // `add` appends to the target, and later members are drawn over earlier ones.
    if (inFront) {
        target.call("add", {object});
        return;
    }
    // The object goes in at the place of the character to stay behind, which moves that one and
    // all after it up by one. In the song this is the lowest character group, on the game-over
    // screen its boyfriend.
    const Value behind = target != Value(song) ? target.get("boyfriend") : Value(LuaUtils::getLowestCharacterGroup());
    target.call("insert", {target.get("members").call("indexOf", {behind}), object});
}

std::string instanceArg(const std::string& path, const Maybe<std::string>& type) {
    // With a class the text ends in a second "::" and the class name. Without one the path is
    // later followed from the song.
    return ReflectionFunctions::instanceStr + "::" + path + (type ? "::" + *type : "");
}
} // namespace

Value ReflectionFunctions::callMethodFromObject(const Value& object, const std::string& path,
                                                const List<Value>& arguments) {
    // A null object ends the call quietly, while a path that leads to nothing is logged.
    if (object.isNull()) return {};
    const Value method = follow(object, path);
    if (method.isNull()) {
        logProblem("There is no method " + path);
        return {};
    }
    return method.invoke(arguments ? Arguments(arguments.data->items) : Arguments());
}

List<Value> ReflectionFunctions::parseInstances(const List<Value>& arguments) {
    if (!arguments) return {};
    for (size_t i = 0, count = arguments.size(); i < count; ++i) {
        // Values that aren't texts become an empty text here and are skipped by the length test
        // below.
        const std::string text = arguments[i].isString() ? arguments[i].asString() : "";
        const size_t start = text.find("::");
        // The text must be longer than the marker and contain "::", or the argument stays as it
        // is.
        if (text.size() <= instanceStr.size() || start == text.npos) continue;
        const std::string path = text.substr(start + 2);
        // The last "::" parts the class from the path: after the marker, "bpm::backend.Conductor"
        // means the field "bpm" of the class backend.Conductor.
        const size_t type = path.rfind("::");
        arguments.set(i, type == path.npos ? follow(PlayState::instance, path)
                                           : follow(Class::byName(path.substr(type + 2)), path.substr(0, type)));
    }
    return arguments;
}

// Each entry holds the name for scripts, its parameters, a help text and the function. The
// parameter text and the function's signature have to be changed together.
Callbacks reflectionFunctions() {
    return {
        {"getProperty", "path, maps = false",
         "Reads any field: \"boyfriend.x\", \"healthBar.visible\", \"members[0].alpha\".",
         [](const std::string& path, bool maps) { return LuaUtils::getPath(path, maps); }},
        {"setProperty", "path, value, maps = false", "Writes any field.",
         [](const std::string& path, const Value& value, bool maps) {
             // The script gets true, not the value that setPath returns.
             LuaUtils::setPath(path, value, maps);
             return true;
         }},
        {"getPropertyFromClass", "class, path, maps = false", "Reads a static field: \"backend.Conductor\", \"bpm\".",
         getPropertyFromClass},
        {"setPropertyFromClass", "class, path, value, maps = false",
         "Writes a static field. It stays so after the song.", setPropertyFromClass},
        {"getPropertyFromGroup", "group, index, field, maps = false",
         "Reads a field of a group's member: \"playerStrums\", 0, \"x\".", getPropertyFromGroup},
        {"setPropertyFromGroup", "group, index, field, value, maps = false", "Writes a field of a group's member.",
         setPropertyFromGroup},
        {"removeFromGroup", "group, index, keepAlive = false", "Takes a member out and destroys it, unless it is kept.",
         removeFromGroup},
        {"callMethod", "path, arguments = {}", "Calls any method of the song: \"boyfriend.playAnim\", {\"hey\", true}.",
         callMethod},
        {"callMethodFromClass", "class, path, arguments = {}", "Calls a static method.", callMethodFromClass},
        {"createInstance", "name, class, arguments = {}",
         "Makes an object of any class and keeps it under that name; true when it worked.", createInstance},
        {"addInstance", "name, inFront = false", "Shows an object made by createInstance.", addInstance},
        {"instanceArg", "path, class = nil", "Stands for an object among the arguments of callMethod.", instanceArg},
    };
}

} // namespace vexillua

CLASS(vexillua::ReflectionFunctions, "vexillua.ReflectionFunctions") {
    STATICS(instanceStr, parseInstances, callMethodFromObject);
}
