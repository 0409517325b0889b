/*
 * Lets code handle a value without knowing its kind: conversion, access by name or key, calls,
 * hashing, comparison and printing. Named access goes straight to a record's entries; for the rest
 * member looks up what the class offers, and get, set, read, store and call use the functions of
 * the member it finds. hash and operator== must agree, as values serve as keys. Printing shares
 * one growing string and a depth counter per thread, which put an end to values that hold
 * themselves.
 */
#include "core/Class.hpp"
#include "core/Suggestion.hpp"
#include "core/TextTools.hpp"
#include "core/Utf16.hpp"

#include <cmath>
#include <fmt/format.h>
#include <numeric>

size_t Text::hash() const {
    // 0 stands for not yet computed, so a text that really hashes to 0 is hashed again each time.
    // The result can be kept because chars is const.
    if (!known) known = hashText(chars);
    return known;
}

bool Text::isAscii() const {
    if (ascii < 0) ascii = Utf16::isAscii(chars);
    return ascii;
}

size_t Text::checked(size_t size) {
    constexpr size_t longest = size_t(1) << 26;
    if (size > longest) throw Error("This text is too long");
    return size;
}

int toInt(double number) {
    // Comes first because NaN passes through clamp and has no int to convert to.
    if (std::isnan(number)) return 0;
    // 3000000000 becomes 3000000000 - 2^32 = -1294967296, while 5000000000 ends at 2147483647.
    if (number >= 2147483648.0 && number < 4294967296.0) return int(uint32_t(number));
    return int(std::clamp(number, -2147483648.0, 2147483647.0));
}

std::string numberText(double number) {
    if (std::isnan(number)) return "NaN";
    char buffer[32];
    return std::string(buffer, std::snprintf(buffer, sizeof buffer, "%.15g", number));
}

double toDouble(const Value& value) {
    switch (value.kind()) {
    case Kind::Int:
        return double(value.asInt());
    case Kind::Float:
        return value.asFloat();
    case Kind::Bool:
        return value.asBool();
    case Kind::String:
        // strtod takes the number in front and ignores the rest: "12px" gives 12, "abc" gives 0.
        return std::strtod(value.asString().c_str(), nullptr);
    case Kind::Enum:
        return static_cast<EnumValue*>(value.asReference())->index;
    default:
        return 0;
    }
}

// Among strings just the exact text "true" counts, so "1" and "True" are false. NaN is true, as it
// differs from 0.
bool toBool(const Value& value) {
    switch (value.kind()) {
    case Kind::Bool:
        return value.asBool();
    case Kind::Int:
    case Kind::Float:
        return value.asNumber() != 0;
    case Kind::String:
        return value.asString() == "true";
    default:
        return false;
    }
}

const Class* Value::type() const {
    switch (tag) {
    case Kind::Null:
        return nullptr;
    case Kind::Bool:
        return &classOf<bool>();
    case Kind::Int:
        return &classOf<int>();
    case Kind::Float:
        return &classOf<double>();
    case Kind::String:
        return &classOf<Text>();
    case Kind::List:
        return &classOf<ListData>();
    case Kind::Map:
        return &classOf<MapData>();
    case Kind::Record:
        return &classOf<Record>();
    case Kind::Function:
        return &classOf<FunctionData>();
    case Kind::Class:
        return &classOf<Class>();
    case Kind::Enum:
        return static_cast<EnumValue*>(reference)->type;
    case Kind::Object:
        return &static_cast<Object*>(reference)->type();
    }
    return nullptr;
}

std::string Value::typeName() const {
    const Class* self = toClass(*this);
    return isNull() ? "null" : (self ? self : type())->name;
}

// A class answers with its statics before the members that classes have in general. Numbers and
// booleans have none, and a record's fields are entries, not members.
const Member* Value::member(std::string_view name) const {
    if (isNull()) throwNull();
    if (const Class* self = toClass(*this))
        if (const Member* fixed = self->fixed(name)) return fixed;
    if (!isReference() || tag == Kind::Record) return nullptr;
    // type() of an enum value is the enum it belongs to, so the members common to enum values come
    // from EnumValue.
    return (tag == Kind::Enum ? classOf<EnumValue>() : *type()).member(name);
}

namespace {
Record& recordOf(const Value& value) { return *static_cast<Record*>(value.asReference()); }

Object* objectOf(const Value& value) {
    return value.kind() == Kind::Object ? static_cast<Object*>(value.asReference()) : nullptr;
}

// How many letters to add, drop or exchange.
size_t distance(const std::string& from, const std::string& to) {
    // row[j] is the distance from the letters of `from` handled so far to the first j letters of
    // `to`. At the start none are handled, so it is j: all must be added.
    std::vector<size_t> row(to.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < from.size(); ++i) {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < to.size(); ++j) {
            const size_t exchanged = diagonal + (from[i] != to[j]);
            // Saves the value of the previous row for the next column before it is overwritten.
            // Plus one it is the price of dropping from[i]; row[j] + 1 is that of adding to[j].
            diagonal = row[j + 1];
            row[j + 1] = std::min({exchanged, diagonal + 1, row[j] + 1});
        }
    }
    return row.back();
}

} // namespace

// The value must not be null, as its type is asked for members. set and call have ruled that out
// through member.
std::string suggestion(const Value& value, std::string_view name) {
    const Class* self = toClass(value);
    const std::string wanted = toLower(name);
    // One more than the greatest distance accepted: names of one or two letters may differ in case
    // only, three or four allow one change, longer ones two.
    size_t least = std::min<size_t>(3, (wanted.size() + 1) / 2);
    std::string_view nearest;
    for (const Member& member : self ? self->statics() : value.type()->members()) {
        const size_t size = member.name.size();
        // Each letter of difference in length costs at least one change, so these can't come
        // nearer than least. Adding instead of subtracting keeps size_t from wrapping.
        if (size >= wanted.size() + least || wanted.size() >= size + least) continue;
        if (const size_t far = distance(wanted, toLower(member.name)); far < least) {
            least = far;
            nearest = member.name;
        }
    }
    return nearest.empty() ? "" : fmt::format(", did you mean {}?", nearest);
}

bool Value::has(std::string_view name) const {
    if (tag == Kind::Record) return recordOf(*this).has(name);
    Value ignored;
    return member(name) || (objectOf(*this) && objectOf(*this)->readOther(name, ignored));
}

Value Value::get(std::string_view name) const {
    if (tag == Kind::Record) return recordOf(*this).get(name);
    if (const Member* found = member(name)) return found->value(reference);
    Value other;
    if (Object* object = objectOf(*this)) object->readOther(name, other);
    return other;
}

Value Value::read(std::string_view name) const {
    if (tag == Kind::Record) return recordOf(*this).get(name);
    const Member* found = member(name);
    return found && found->read ? found->read(reference) : get(name);
}

void Value::set(std::string_view name, const Value& value) const {
    if (tag == Kind::Record) return recordOf(*this).set(name, value);
    if (const Member* found = member(name)) {
        if (!found->set) throw Error(fmt::format("{}.{} can't be written", typeName(), name));
        try {
            return found->set(reference, value);
        } catch (const CantHold&) {
            throw Error(fmt::format("{}.{} can't be emptied, nor hold {}", typeName(), name, value.toString()));
        }
    }
    throw Error(fmt::format("Invalid field:{} of {}{}", name, typeName(), suggestion(*this, name)));
}

void Value::store(std::string_view name, const Value& value) const {
    if (tag == Kind::Record) return recordOf(*this).set(name, value);
    const Member* found = member(name);
    // Without a direct store, set decides, and it also raises the error for an unknown name.
    found && found->store ? found->store(reference, value) : set(name, value);
}

Value Value::call(std::string_view method, std::initializer_list<Value> arguments) const {
    return call(method, Arguments(arguments.begin(), arguments.size()));
}

Value Value::call(std::string_view method, Arguments arguments) const {
    // A member that can be called runs directly. Otherwise the name is read like a field and its
    // content invoked, which is how functions kept in records are called.
    if (tag != Kind::Record)
        if (const Member* found = member(method); found && found->call) return found->call(reference, arguments);
    const Value function = get(method);
    if (function.isNull())
        throw Error(fmt::format("{} has no method {}{}", typeName(), method, suggestion(*this, method)));
    return function.invoke(arguments);
}

Value Value::invoke(Arguments arguments) const {
    if (tag == Kind::Null) throwNull();
    if (tag != Kind::Function) throw Error("Not a function: " + toString());
    return to<Function>().call(arguments);
}

Value Value::at(const Value& key) const {
    switch (tag) {
    // throwNull must not return, or null would be taken for a list here.
    case Kind::Null:
        throwNull();
    case Kind::List:
        return key.isNumber() ? static_cast<ListData*>(reference)->at(size_t(key.to<int64_t>())) : Value();
    case Kind::Map:
        return static_cast<MapData*>(reference)->at(key);
    default:
        return get(key.toString());
    }
}

void Value::put(const Value& key, const Value& value) const {
    switch (tag) {
    case Kind::Null:
        throwNull();
    case Kind::List:
        return static_cast<ListData*>(reference)->put(size_t(key.to<int64_t>()), value);
    case Kind::Map:
        return static_cast<MapData*>(reference)->put(key, value);
    default:
        return set(key.toString(), value);
    }
}

size_t Value::size() const {
    switch (tag) {
    case Kind::List:
        return static_cast<ListData*>(reference)->items.size();
    case Kind::Map:
        return static_cast<MapData*>(reference)->entries.size();
    case Kind::Record:
        return recordOf(*this).entries.size();
    default:
        return 0;
    }
}

// Whatever operator== finds equal must get the same number, else a map would miss it. Integers
// beyond 2^53 may share a hash, which equality then sorts out.
size_t Value::hash() const {
    switch (tag) {
    case Kind::Null:
        return 1;
    case Kind::Bool:
        return truth ? 2 : 3;
    case Kind::Int:
        return std::hash<double>()(double(integer)); // 1 and 1.0 are one key
    case Kind::Float:
        return std::hash<double>()(number);
    case Kind::String:
        return asText().hash();
    case Kind::Function:
        return 4; // equal ones may be different objects
    default:
        return std::hash<const void*>()(reference);
    }
}

bool Value::operator==(const Value& other) const {
    // Two integers are compared exactly, since 2^53 + 1 as a double would equal 2^53. An integer
    // and a float meet as doubles, so 1 == 1.0.
    if (isNumber() && other.isNumber())
        return tag == other.tag && tag == Kind::Int ? integer == other.integer : asNumber() == other.asNumber();
    if (tag != other.tag) return false;
    switch (tag) {
    case Kind::Null:
        return true;
    case Kind::Bool:
        return truth == other.truth;
    case Kind::String:
        return reference == other.reference || asString() == other.asString();
    case Kind::Function:
        return to<Function>() == other.to<Function>();
    default:
        return reference == other.reference;
    }
}

namespace {
void print(std::string& out, const Value& value);

// How deep in others the value is that is being printed. Objects count, too: some print what they hold.
thread_local int depth = 0;
struct Deeper {
    Deeper() { ++depth; }
    ~Deeper() { --depth; }
};

// Entries in a row; lists and records that hold themselves end somewhere.
template <class Entries, class Print>
void printAll(std::string& out, const char* brackets, const char* between, const Entries& entries, Print print) {
    // 2^20 bytes. The limit on depth isn't enough: a list that holds itself ten times would branch
    // by ten at each level. As nested entries write to the same string, the outer rows stop, too,
    // and each still closes its bracket.
    constexpr size_t longest = 1 << 20;
    out += brackets[0];
    bool first = true;
    for (const auto& entry : entries) {
        if (!std::exchange(first, false)) out += between;
        print(entry);
        if (out.size() > longest) break;
    }
    out += brackets[1];
}

void printDict(std::string& out, const char* brackets, const char* arrow, const Dict& entries) {
    // Dead entries are left out beforehand, so that printAll puts no separator for them. The
    // pointers rely on the dictionary not changing meanwhile.
    std::vector<const Dict::Entry*> live;
    for (const Dict::Entry& entry : entries.all())
        if (entry.live) live.push_back(&entry);
    printAll(out, brackets, ", ", live, [&](const Dict::Entry* entry) {
        print(out, entry->key);
        out += arrow;
        print(out, entry->value);
    });
}

void print(std::string& out, const Value& value) {
    constexpr int deepest = 8;
    // The outermost value sees depth 0, so nine levels are printed and the tenth becomes "...": a
    // list that holds only itself gives nine pairs of brackets around it.
    if (depth > deepest) {
        out += "...";
        return;
    }
    // Counts until the function is left, by an exception as well. An object whose toString prints
    // other values goes on with the same count.
    const Deeper deeper;
    Counted* data = value.isReference() ? value.asReference() : nullptr;
    switch (value.kind()) {
    case Kind::Null:
        out += "null";
        break;
    case Kind::Bool:
        out += value.asBool() ? "true" : "false";
        break;
    case Kind::Int:
        out += std::to_string(value.asInt());
        break;
    case Kind::Float:
        out += numberText(value.asFloat());
        break;
    case Kind::String:
        out += value.asString();
        break;
    case Kind::List:
        printAll(out, "[]", ",", static_cast<ListData*>(data)->items, [&](const Value& item) { print(out, item); });
        break;
    case Kind::Map:
        printDict(out, "[]", " => ", static_cast<MapData*>(data)->entries);
        break;
    case Kind::Record:
        printDict(out, "{}", " : ", static_cast<Record*>(data)->entries);
        break;
    case Kind::Function:
        out += "<function>";
        break;
    case Kind::Class:
        out += static_cast<Class*>(data)->name;
        break;
    case Kind::Enum: {
        const auto& one = *static_cast<EnumValue*>(data);
        out += one.name;
        if (!one.arguments.empty())
            printAll(out, "()", ",", one.arguments, [&](const Value& item) { print(out, item); });
        break;
    }
    case Kind::Object:
        out += static_cast<Object*>(data)->toString();
        break;
    }
}
} // namespace

std::string Value::toString() const {
    // Comes before print, so that a text is whole even when an object at the deepest level asks
    // for it.
    if (tag == Kind::String) return asString();
    std::string out;
    print(out, *this);
    return out;
}
