/*
 * Lets scripts look up and change fields, classes and enum cases by name while they run. Reflect
 * works on values and their fields, Type on classes and enums, and EnumTools passes its calls on
 * to Type. The helpers at the top tell records and enum cases from other values by their kind and
 * give null for the rest, so callers test the pointer instead of the kind. Lists of names or
 * values go back to scripts through listOf.
 */
#include "interpreter/Closure.hpp"
#include "interpreter/Enums.hpp"

#include <algorithm>

namespace {
Value listOf(std::vector<Value> items) { return Value(Ref(new ListData(std::move(items)))); }

std::vector<Value> namesOf(const std::vector<Member>& members) {
    std::vector<Value> names;
    for (const Member& member : members) names.emplace_back(member.name);
    return names;
}

// The cast is only valid once the kind has been checked. The pointer is borrowed, so the value has
// to outlive it.
Record* recordOf(const Value& value) {
    return value.kind() == Kind::Record ? static_cast<Record*>(value.asReference()) : nullptr;
}

const EnumValue* caseOf(const Value& value) {
    return value.kind() == Kind::Enum ? static_cast<EnumValue*>(value.asReference()) : nullptr;
}
} // namespace

// Everything by name. `field` touches the field itself, `getProperty` runs its getter.
struct Reflect {
    static Value field(const Value& object, const std::string& name) {
        return object.isNull() ? Value() : object.read(name);
    }
    static void setField(const Value& object, const std::string& name, const Value& value) {
        object.store(name, value);
    }
    static Value getProperty(const Value& object, const std::string& name) {
        return object.isNull() ? Value() : object.get(name);
    }
    static void setProperty(const Value& object, const std::string& name, const Value& value) {
        object.set(name, value);
    }
    static bool hasField(const Value& object, const std::string& name) { return !object.isNull() && object.has(name); }
    // Classes list their statics, objects the fields of their type, and records the keys they hold
    // at the moment. Whatever is left gives an empty list, not null.
    static Value fields(const Value& object) {
        if (const Class* type = toClass(object)) return listOf(namesOf(type->statics()));
        if (object.kind() == Kind::Object) return listOf(namesOf(object.type()->fields()));
        std::vector<Value> names;
        if (const Record* record = recordOf(object))
            for (const Dict::Entry& entry : record->entries.all())
                if (entry.live) names.push_back(entry.key);
        return listOf(std::move(names));
    }
    // The object plays no part: the function is invoked as it is. A null list counts as no
    // arguments.
    static Value callMethod(const Value& /*object*/, const Value& function, const List<Value>& arguments) {
        return function.invoke(arguments ? Arguments(arguments.data->items) : Arguments());
    }
    static bool isFunction(const Value& value) { return value.kind() == Kind::Function; }
    // Leans on the order of Kind: everything from String on counts, strings included, apart from
    // functions and enum cases. A kind added to the enum changes the answer depending on where it
    // is put.
    static bool isObject(const Value& value) {
        return value.kind() >= Kind::String && value.kind() != Kind::Function && !caseOf(value);
    }
    static bool isEnumValue(const Value& value) { return caseOf(value); }
    // Two strings compare as text, any other pair as numbers: "10" against "9" gives -1, but 10
    // against 9 gives 1. Equality is asked first, so a pair that is neither equal nor less, such
    // as one with NaN, ends up as 1.
    static int compare(const Value& a, const Value& b) {
        if (a == b) return 0;
        if (a.isString() && b.isString()) return a.asString() < b.asString() ? -1 : 1;
        return a.to<double>() < b.to<double>() ? -1 : 1;
    }
    static bool compareMethods(const Value& a, const Value& b) { return a == b; }
    // Only records can lose a field. Any other value, and a name that isn't there, gives false.
    static bool deleteField(const Value& object, const std::string& name) {
        Record* record = recordOf(object);
        const bool existed = record && record->has(name);
        if (existed) record->remove(name);
        return existed;
    }
    // Takes over the entries of a record without going into the values they hold. A value that
    // isn't a record gives a new, empty record.
    static Value copy(const Value& object) {
        const Ref<Record> made(new interpreter::MadeRecord);
        if (const Record* record = recordOf(object)) made->entries = record->entries;
        return made;
    }
    // Only declared here, as the body needs ManyArguments, which comes below.
    static Function makeVarArgs(const Function& function);
};

namespace {
// Packs however many arguments it is called with into one list: a call with 1, 2, 3 reaches the
// wrapped function as the single argument [1, 2, 3], and a call with none as an empty list.
class ManyArguments : public FunctionData {
public:
    explicit ManyArguments(Function function)
        : function(std::move(function)) {}
    Value call(Arguments arguments) override { return function(listOf({arguments.begin(), arguments.end()})); }

private:
    Function function;
};
} // namespace

Function Reflect::makeVarArgs(const Function& function) { return Ref<FunctionData>(new ManyArguments(function)); }

CLASS(Reflect, "Reflect") {
    STATICS(field, setField, getProperty, setProperty, hasField, fields, callMethod, isFunction, isObject, isEnumValue,
            compare, compareMethods, deleteField, copy, makeVarArgs);
}

struct Type {
    // Null, numbers and booleans come before String in Kind and have no class here; neither do
    // records and enum cases.
    static const Class* getClass(const Value& value) {
        return value.kind() >= Kind::String && value.kind() != Kind::Record && !caseOf(value) ? value.type() : nullptr;
    }
    static const Class* getEnum(const Value& value) { return caseOf(value) ? value.type() : nullptr; }
    static const Class* getSuperClass(const Class* type) { return type ? type->base : nullptr; }
    static Value getClassName(const Class* type) { return type ? Value(type->name) : Value(); }
    static Value getEnumName(const Class* type) { return getClassName(type); }
    static const Class* resolveClass(const std::string& name) { return Class::byName(name); }
    // A name that belongs to a class which is no enum gives null, where resolveClass would return
    // that class.
    static const Class* resolveEnum(const std::string& name) {
        const Class* type = Class::byName(name);
        return type && type->isEnum() ? type : nullptr;
    }
    static Value createInstance(const Class* type, const List<Value>& arguments) {
        if (!type) throw Error("There is no class to create an object of");
        return type->create(arguments ? Arguments(arguments.data->items) : Arguments());
    }
    static Value createEmptyInstance(const Class* type) { return createInstance(type, List<Value>()); }
    // Reading a case by name gives a function if the case takes parameters, and the finished value
    // if it doesn't. The first is called with the arguments; for the second they are ignored. A
    // null type and an unknown name end in the same error.
    static Value createEnum(const Class* type, const std::string& name, const List<Value>& arguments = Null()) {
        const Value made = type ? Value(type).get(name) : Value();
        if (made.isNull()) throw Error("There is no case " + name);
        return made.kind() == Kind::Function ? Reflect::callMethod({}, made, arguments) : made;
    }
    // Goes from the index to the name and then the usual way, so the index counts along the list
    // of getEnumConstructs.
    static Value createEnumIndex(const Class* type, int index, const List<Value>& arguments = Null()) {
        return createEnum(type, getEnumConstructs(type).at(index).toString(), arguments);
    }
    static Value getInstanceFields(const Class* type) {
        return listOf(type ? namesOf(type->members()) : std::vector<Value>());
    }
    static Value getClassFields(const Class* type) {
        return listOf(type ? namesOf(type->statics()) : std::vector<Value>());
    }
    static Value getEnumConstructs(const Class* type) {
        std::vector<Value> names;
        if (type)
            for (const auto& one : type->cases()) names.emplace_back(one->name);
        return listOf(std::move(names));
    }
    static Value allEnums(const Class* type) {
        std::vector<Value> values;
        // Cases with parameters read as functions and are left out, as there are no arguments to
        // make them with.
        if (type)
            for (const auto& one : type->cases())
                if (Value(type).get(one->name).kind() == Kind::Enum) values.push_back(Value(Kind::Enum, one.get()));
        return listOf(std::move(values));
    }
    static Value enumConstructor(const Value& value) { return caseOf(value) ? Value(caseOf(value)->name) : Value(); }
    // -1 stands for a value that is no enum case.
    static int enumIndex(const Value& value) { return caseOf(value) ? caseOf(value)->index : -1; }
    static Value enumParameters(const Value& value) {
        return listOf(caseOf(value) ? caseOf(value)->arguments : std::vector<Value>());
    }
    // Compares by content: two values made separately are equal if type, case and all arguments
    // match, and arguments that are enum cases are compared the same way. Anything else falls back
    // to ==.
    static bool enumEq(const Value& a, const Value& b) {
        // Arguments can nest as deep as a script likes, and each level is another call.
        checkStack();
        const EnumValue *one = caseOf(a), *other = caseOf(b);
        if (!one || !other) return a == b;
        return one->type == other->type && one->index == other->index &&
               std::ranges::equal(one->arguments, other->arguments, enumEq);
    }
    // The kind of a value as a value: TNull, TInt, TClass(String), …
    static Value typeof_(const Value& value) {
        const Value types(&interpreter::valueTypes());
        switch (value.kind()) {
        case Kind::Null:
            return types.get("TNull");
        case Kind::Int:
            return types.get("TInt");
        case Kind::Float:
            return types.get("TFloat");
        case Kind::Bool:
            return types.get("TBool");
        case Kind::Record:
        // A class used as a value is reported like a record, not as an instance of something.
        case Kind::Class:
            return types.get("TObject");
        case Kind::Function:
            return types.get("TFunction");
        // TEnum and TClass carry the type along, so they are called, while the other cases are
        // plain values to read.
        case Kind::Enum:
            return types.call("TEnum", {value.type()});
        default:
            return types.call("TClass", {value.type()});
        }
    }
};

// What every script may call on an enum itself.
struct EnumTools {
    static Value createAll(const Class* type) { return Type::allEnums(type); }
    static Value createByName(const Class* type, const std::string& name, const List<Value>& arguments = Null()) {
        return Type::createEnum(type, name, arguments);
    }
};

CLASS(EnumTools, "haxe.EnumTools") { STATICS(createAll, createByName); }
CLASS(Type, "Type") {
    STATICS(getClass, getEnum, getSuperClass, getClassName, getEnumName, resolveClass, resolveEnum, createInstance,
            createEmptyInstance, createEnum, createEnumIndex, getInstanceFields, getClassFields, getEnumConstructs,
            allEnums, enumConstructor, enumIndex, enumParameters, enumEq);
    // Registered by hand because the C++ name ends in an underscore that scripts must not see.
    CONSTANT("typeof", Function(Type::typeof_));
}
