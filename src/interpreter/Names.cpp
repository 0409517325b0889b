/*
 * Finds what the names in a script stand for. Each name has one Variable, which stays even when
 * its value is cleared, so that code can hold on to it. get() and set() try the variable's own
 * value first, then the shared names, then the special object; get() ends with the classes.
 * setSpecial() decides which members of that object count, and specialMember() remembers the
 * answer in the variable.
 */
#include "interpreter/Names.hpp"

#include <algorithm>

namespace interpreter {

Variable& Names::variable(std::string_view name) {
    if (const auto found = variables.find(name); found != variables.end()) return *found->second;
    const Ref<Variable> made(new Variable);
    made->name = name;
    // The key views the name held by the variable itself, for the caller's text may not last as
    // long as the map.
    const std::string_view key = made->name.asString();
    return *variables.emplace(key, made).first->second;
}

const Variable* Names::find(std::string_view name) const {
    const auto found = variables.find(name);
    return found == variables.end() || !found->second->at ? nullptr : found->second.get();
}

Value Names::get(Variable& variable) {
    if (variable.at) return *variable.at;
    const std::string& name = variable.name.asString();
    if (const Value* common = shared.data->entries.find(variable.name)) return *common;
    if (const Member* member = specialMember(variable)) return member->value(special.asReference());
    if (hasOtherSpecial(name)) return special.get(name);
    if (const Class* type = Class::byName(name)) {
        define(name, type); // found once, it needn't be looked for again
        return type;
    }
    const bool isMethod = special.kind() == Kind::Object && special.member(name);
    throw Error("Unknown name: " + name +
                (isMethod ? ", methods of " + special.typeName() + " need the object before them" : ""));
}

// An unknown name is an error here; only define() gives a name its first value.
void Names::set(Variable& variable, const Value& value) {
    const std::string& name = variable.name.asString();
    if (variable.at) *variable.at = value;
    else if (shared.has(name)) shared.set(name, value);
    else if (specialMember(variable) || hasOtherSpecial(name)) special.set(name, value);
    else throw Error("Unknown name: " + name);
}

void Names::define(std::string_view name, const Value& value) { variable(name).define(value); }

void Names::setSpecial(const Value& object, bool withFunctions, std::vector<std::string> exclusions) {
    special = object;
    specialFunctions = withFunctions;
    excluded = std::move(exclusions);
    // Forgetting the types makes specialMember() look again, even if the new object has the same
    // class but other exclusions.
    for (auto& [name, variable] : variables) variable->type = nullptr;
}

const Member* Names::specialMember(Variable& variable) {
    if (special.kind() != Kind::Object) return nullptr;
    const Class* type = special.type();
    // An answer holds until the class changes, also the answer that there is no such member.
    if (std::exchange(variable.type, type) == type) return variable.member;
    variable.member = isExcluded(variable.name.asString()) ? nullptr : special.member(variable.name.asString());
    if (variable.member && variable.member->call && !specialFunctions) variable.member = nullptr;
    return variable.member;
}

// Fields that are in no class table: those of records, and of objects that follow from data.
bool Names::hasOtherSpecial(std::string_view name) const {
    if (special.isNull() || isExcluded(name) || !special.has(name)) return false;
    // A function that specialMember() holds back is still in the class table, so it doesn't come
    // in this way either.
    return special.kind() == Kind::Record || !special.member(name);
}

bool Names::isExcluded(std::string_view name) const { return std::ranges::find(excluded, name) != excluded.end(); }

// The names stay, for code that still runs speaks of them.
void Names::clear() {
    special = {};
    for (auto& [name, variable] : variables) variable->clear();
}

} // namespace interpreter
