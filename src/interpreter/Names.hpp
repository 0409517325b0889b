#pragma once

#include "core/Class.hpp"

#include <unordered_map>

namespace interpreter {

// A variable that functions share. While the code that declared it runs, it lives in a register there.
class Shared : public Counted {
public:
    void open(Value* place, Ref<Shared> next) {
        at = place;
        outer = std::move(next);
    }
    void keep() {
        own = std::move(*at);
        at = &own;
    }

    bool isInRegister() const { return at && at != &own; }

    Value* at = nullptr; // null for a name that isn't defined
    Ref<Shared> outer;   // the next one that lives in a register

protected:
    Value own;
};

// A name that a script speaks of. It may be defined later, or never.
class Variable final : public Shared {
public:
    void define(const Value& value) {
        if (!at) at = &own;
        *at = value;
    }
    void clear() {
        at = nullptr;
        const Value old = std::exchange(own, {}); // its end may reach back here
    }

    Value name;
    // What it means in the script's special object, once it was looked up there.
    const Class* type = nullptr;
    const Member* member = nullptr;
};

// Everything a script knows by name beyond the variables inside its functions: its own functions and variables, the
// values given to it, the names shared by all scripts, the fields of its special object, classes without a package.
class Names : public Counted {
public:
    Variable& variable(std::string_view name); // made when it is first spoken of
    const Variable* find(std::string_view name) const;

    Value get(Variable& variable);
    void set(Variable& variable, const Value& value);
    void define(std::string_view name, const Value& value);

    void setSpecial(const Value& object, bool withFunctions, std::vector<std::string> exclusions);
    void clear();

    // Classes whose functions stand in for methods, by `using`.
    std::vector<const Class*> extensions{Class::byName("haxe.EnumTools")};
    bool ended = false;

    static inline Map<Value> shared; // names that all scripts know

private:
    const Member* specialMember(Variable& variable);
    bool hasOtherSpecial(std::string_view name) const;
    bool isExcluded(std::string_view name) const;

    std::unordered_map<std::string_view, Ref<Variable>> variables;
    Value special;
    bool specialFunctions = true;
    std::vector<std::string> excluded;
};

} // namespace interpreter
