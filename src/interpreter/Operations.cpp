/*
 * Works out operators, field and index access, construction and loops for the interpreter's
 * values. What doesn't fit an operation, such as a field of null, ends in an Error thrown by
 * fail(). Field access asks a Site for the entry or member first and falls back to a lookup by
 * name. A loop keeps its whole state in registers: startEach() fills three of them and must run
 * before nextEach(), with the same withKey, as nextEach() relies on what it finds there.
 */
#include "interpreter/Operations.hpp"

#include "core/Iterator.hpp"
#include "interpreter/Closure.hpp"

#include <charconv>
#include <cmath>
#include <fmt/format.h>

namespace interpreter::operations {
namespace {
[[noreturn]] void fail(const std::string& what) { throw Error(what); }

// Relies on the order of Kind: what comes before String converts, String and all after it throw.
double numberOf(const Value& value) {
    if (value.kind() >= Kind::String) fail("Expected a number but found " + value.typeName());
    return value.to<double>();
}

bool isWhole(const Value& value) { return value.kind() <= Kind::Int; }
} // namespace

Value arithmetic(Opcode op, const Value& left, const Value& right) {
    // One string is enough to join: 1 + "2" gives "12". This must come before numberOf(), which
    // would throw on the string.
    if (op == Opcode::Add && (left.isString() || right.isString())) return join(std::array{left, right});
    const double a = numberOf(left), b = numberOf(right);
    const int x = toInt(a), y = toInt(b);
    const bool whole = isWhole(left) && isWhole(right);
    switch (op) {
    case Opcode::Add:
        // Unsigned numbers wrap where signed overflow would be undefined: 2147483647 + 1 gives
        // -2147483648.
        return whole ? Value(int(uint32_t(x) + uint32_t(y))) : Value(a + b);
    case Opcode::Subtract:
        return whole ? Value(int(uint32_t(x) - uint32_t(y))) : Value(a - b);
    case Opcode::Multiply:
        return whole ? Value(int(uint32_t(x) * uint32_t(y))) : Value(a * b);
    case Opcode::Divide:
        // Two ints also divide as floats: 7 / 2 is 3.5.
        return a / b;
    case Opcode::Modulo:
        // 64 bits, because the smallest int % -1 overflows in 32. A zero divisor goes to fmod(),
        // which gives NaN. The sign follows the left side: -7 % 3 is -1.
        return whole && y ? Value(int(int64_t(x) % y)) : Value(std::fmod(a, b));
    case Opcode::And:
        return x & y;
    case Opcode::Or:
        return x | y;
    case Opcode::Xor:
        return x ^ y;
    case Opcode::ShiftLeft:
        // Only the low five bits of the count matter, as a shift by 32 or more is undefined: 1 <<
        // 33 is 2.
        return int(uint32_t(x) << (y & 31));
    case Opcode::ShiftRight:
        return x >> (y & 31);
    case Opcode::ShiftRightZero:
        return int(uint32_t(x) >> (y & 31));
    default:
        return {};
    }
}

Value negate(const Value& value) {
    if (isWhole(value)) return int(0u - uint32_t(value.to<int>()));
    return -numberOf(value);
}

bool less(const Value& left, const Value& right) {
    if (left.isString() && right.isString()) return left.asString() < right.asString();
    return numberOf(left) < numberOf(right);
}

// Not the opposite of less(right, left): with NaN on either side both must be false.
bool lessOrEqual(const Value& left, const Value& right) {
    if (left.isString() && right.isString()) return left.asString() <= right.asString();
    return numberOf(left) <= numberOf(right);
}

bool isOfType(const Value& value, const Value& type) {
    const Class* wanted = toClass(type);
    if (!wanted || value.isNull()) return false;
    if (wanted->name == "Dynamic") return true;
    if (wanted->name == "Float" && value.kind() == Kind::Int) return true;
    // A float passes as Int if it equals one: 2.0 does, 2.5 and 3e9 don't.
    if (wanted->name == "Int" && value.kind() == Kind::Float) return value.asFloat() == toInt(value.asFloat());
    return value.type() && value.type()->isA(*wanted);
}

std::string join(Arguments parts) {
    std::string text;
    size_t size = 0;
    // 11 is the length of the longest int, -2147483648. For other kinds it is a guess, and the
    // text grows if they need more.
    for (const Value& part : parts) size += part.isString() ? part.asString().size() : 11;
    text.reserve(Text::checked(size));
    for (const Value& part : parts) {
        if (part.isString()) text += part.asString();
        else if (part.kind() == Kind::Int) {
            char digits[24];
            text.append(digits, std::to_chars(digits, std::end(digits), part.asInt()).ptr);
        } else text += part.toString();
    }
    return text;
}

// --- Members ---

Value getField(Site& site, const Value& object) {
    if (object.isNull()) fail(fmt::format("Null Object Reference: null has no {}", site.name.asString()));
    if (object.kind() == Kind::Record) {
        // A field that the record lacks reads as null, without an error.
        const Value* value = site.find(*static_cast<Record*>(object.asReference()));
        return value ? *value : Value();
    }
    const Value held = object; // a getter may change the variable that the object stands in
    const Member* member = site.find(held);
    if (!member) return held.get(site.name.asString());
    Counted* const self = held.isReference() ? held.asReference() : nullptr;
    return member->get ? member->get(self) : member->value(self);
}

void setField(Site& site, const Value& object, const Value& value) {
    if (object.isNull()) fail(fmt::format("Null Object Reference: null has no {}", site.name.asString()));
    if (object.kind() == Kind::Record) {
        auto& record = *static_cast<Record*>(object.asReference());
        Value* const entry = site.find(record);
        if (!entry) return record.entries.set(site.name, value);
        const Value old = std::exchange(*entry, value); // its end may reach back into this record
        return;
    }
    const Value held = object, given = value; // a setter may change the variables that these stand in
    const Member* member = site.find(held);
    // Without a setter, or when it can't hold the value, the lookup by name below takes over.
    if (member && member->set) try {
            return member->set(held.asReference(), given);
        } catch (const CantHold&) {} // the longer way names the field
    held.set(site.name.asString(), given);
}

Value getIndex(const Value& object, const Value& key) {
    if (object.isNull()) fail("Null Object Reference: null has no entries");
    if (object.kind() == Kind::List && !key.isNumber()) fail("A list's entries have numbers, not " + key.typeName());
    return Value(object).at(key);
}

void setIndex(const Value& object, const Value& key, const Value& value) {
    if (object.isNull()) fail("Null Object Reference: null has no entries");
    if (object.kind() == Kind::List && !key.isNumber()) fail("A list's entries have numbers, not " + key.typeName());
    Value(object).put(key, value);
}

Value create(const Value& value, Arguments arguments) {
    const Class* type = toClass(value);
    if (!type) fail("Expected a class after new but found " + value.typeName());
    // Lists and maps are recognized by the address of their class and made empty; the arguments
    // aren't looked at.
    if (type == &classOf<ListData>()) return MadeList::make();
    if (type == &classOf<MapData>()) return MadeMap::make();
    return type->create(arguments);
}

// --- Walking ---

namespace {
// Copies one column of the map's live entries. Two calls in a row walk the same entries in the
// same order, so key i belongs to value i, and later changes to the map don't disturb the loop.
template <class Column> Value snapshot(const Value& map, Column column) {
    const Value list = MadeList::make();
    for (const Dict::Entry& entry : static_cast<MapData*>(map.asReference())->entries.all())
        if (entry.live) static_cast<ListData*>(list.asReference())->items.push_back(entry.*column);
    return list;
}
} // namespace

void startEach(Value* place, bool withKey) {
    Value& source = place[0];
    place[1] = 0;
    place[2] = {};
    // A list is walked itself, not a copy, so items appended during the loop are visited too.
    if (source.kind() == Kind::List) return;
    if (source.kind() == Kind::Map) {
        // The keys come first, since the next step overwrites the map with its values.
        if (withKey) place[2] = snapshot(source, &Dict::Entry::key);
        source = snapshot(source, &Dict::Entry::value);
        return;
    }
    if (source.isNull()) fail("Null Object Reference: null has nothing to go through");
    if (source.has("hasNext")) {
        // An Iterator is replaced by its list and position, which spares the calls of hasNext and
        // next. The Ref keeps it alive while source, perhaps its last owner, is overwritten. Other
        // iterators stay in place and nextEach() calls them.
        const auto iterator = source.to<Ref<Iterator>>();
        if (!iterator || withKey) return;
        place[1] = int(iterator->at);
        source = iterator->list;
        return;
    }
    if (const Value members = source.kind() == Kind::Object ? source.get("members") : Value();
        members.kind() == Kind::List && !withKey) {
        source = MadeList::make(); // of a group: all that it holds now, without its empty slots
        std::ranges::copy_if(static_cast<ListData*>(members.asReference())->items,
                             std::back_inserter(static_cast<ListData*>(source.asReference())->items),
                             [](const Value& member) { return !member.isNull(); });
        return;
    }
    const char* method = withKey ? "keyValueIterator" : "iterator";
    if (!source.has(method)) fail(source.typeName() + " has nothing to go through");
    source = source.call(method);
    // A second pass unwraps an Iterator that the method returned. It goes no deeper, as whatever
    // has hasNext returns before this point.
    if (!source.isNull() && source.has("hasNext")) startEach(place, withKey);
}

bool nextEach(Value* place, bool withKey) {
    if (place[0].kind() != Kind::List) {
        if (!place[0].call("hasNext").to<bool>()) return false;
        const Value next = place[0].call("next");
        place[3] = withKey ? next.get("key") : next;
        if (withKey) place[4] = next.get("value");
        return true;
    }
    const auto& items = static_cast<ListData*>(place[0].asReference())->items;
    const auto at = size_t(place[1].asInt());
    if (at >= items.size()) return false;
    place[1] = int(at + 1);
    place[withKey ? 4 : 3] = items[at];
    // Without a list of keys the position is the key: ["a", "b"] gives 0 and "a", then 1 and "b".
    if (withKey) place[3] = place[2].isNull() ? Value(int(at)) : place[2].at(int(at));
    return true;
}

} // namespace interpreter::operations
