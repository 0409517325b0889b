/*
 * Keeps the program's classes by name and finds their members for scripts. A class announces
 * itself with a name, a base and a function that lists its members; that function runs only when
 * the tables are first asked for, on top of a copy of the base's members. Lookups go through a
 * small hash table that gives back fields, constants or methods bound to their object. Objects
 * know their class by a pointer, or search the registry for the nearest announced one.
 */
#include "core/Class.hpp"

#include "core/TextTools.hpp"

#include <algorithm>
#include <cstring>
#include <unordered_map>

namespace {
// Classes announce themselves while static objects are being made, in no fixed order across files,
// so the map is created on first use.
std::unordered_map<std::string_view, const Class*>& registry() {
    static std::unordered_map<std::string_view, const Class*> classes;
    return classes;
}

// Member names are short and known: both ends and the length tell them apart well enough, in a few instructions.
size_t nameHash(std::string_view name) {
    // The two words may overlap: a name of 5 letters is read as letters 1 to 4 and 2 to 5, never
    // past either end.
    const auto bits = [&]<class Word>(Word) {
        Word first, last;
        std::memcpy(&first, name.data(), sizeof first);
        std::memcpy(&last, name.data() + name.size() - sizeof last, sizeof last);
        return uint64_t(first) * 31 ^ uint64_t(last);
    };
    const uint64_t ends = name.size() >= 8   ? bits(uint64_t())
                          : name.size() >= 4 ? bits(uint32_t())
                          : name.empty()     ? 0
                                             : bits(uint8_t()) + uint8_t(name[name.size() / 2]) * 1031;
    return size_t(((ends + name.size()) * 0x9E3779B97F4A7C15u) >> 40);
}

// A method read without calling it.
class BoundMethod : public FunctionData {
public:
    BoundMethod(Counted* self, const Member* member)
        : self(self)
        , member(member) {}
    Value call(Arguments arguments) override { return member->call(self.get(), arguments); }
    // Compares the call and not the Member, because a derived class holds its own copy of each
    // inherited Member at another address.
    bool same(const FunctionData& other) const override {
        const auto* method = dynamic_cast<const BoundMethod*>(&other);
        return method && method->self == self && method->member->call == member->call;
    }

private:
    Ref<Counted> self;
    const Member* member;
};
} // namespace

Value Member::value(Counted* self) const {
    if (get) return get(self);
    if (call) return Value(Kind::Function, new BoundMethod(self, this));
    return constant;
}

const Member* MemberTable::find(std::string_view name) const {
    if (slots.empty()) return nullptr;
    const size_t mask = slots.size() - 1;
    // A slot holds the member's place plus one, and 0 means empty. Since add keeps at least two
    // thirds of the slots empty, the search always ends.
    for (size_t slot = nameHash(name) & mask; slots[slot]; slot = (slot + 1) & mask)
        if (members[slots[slot] - 1].name == name) return &members[slots[slot] - 1];
    return nullptr;
}

void MemberTable::add(const Member& member) {
    if (const Member* old = find(member.name)) {
        // The name is the same, so its slot stays right and the member keeps its place in the
        // order.
        const_cast<Member&>(*old) = member;
        return;
    }
    members.push_back(member);
    // The mask needs a power of two: 16, then doubled. The sixth member wants 18 slots, so 16
    // become 32 and all are entered anew under the new mask.
    if (slots.size() < members.size() * 3) {
        slots.assign(std::max<size_t>(16, slots.size() * 2), 0);
        for (size_t i = 0; i < members.size(); ++i) enter(i);
    } else enter(members.size() - 1);
}

void MemberTable::enter(size_t place) {
    const size_t mask = slots.size() - 1;
    size_t slot = nameHash(members[place].name) & mask;
    while (slots[slot]) slot = (slot + 1) & mask;
    slots[slot] = uint32_t(place + 1);
}

const Class::Tables& Class::tables() const {
    if (known) return *known;
    // Set before the list function runs, because that adds its entries through `known`. Statics
    // and cases are not taken over from the base.
    known = std::make_unique<Tables>();
    if (base) known->members = base->tables().members;
    if (list) list(const_cast<Class&>(*this));
    return *known;
}

Value Class::create(Arguments arguments) const {
    if (!allocate) throw Error("Cannot create an object of " + name);
    const Ref<Object> object = allocate();
    // Comes before construct, so that type() already answers with this class while the constructor
    // runs.
    object->ownClass = this;
    construct(object.get(), arguments);
    return object;
}

void Class::announce(std::string_view text, const Class* parent, void (*entries)(Class&)) {
    name = text;
    base = parent;
    list = entries;
    alias(text);
}

// The registry stores only a view, so the text must outlive it, as the literals given to CLASS do.
void Class::alias(std::string_view text) { registry()[text] = this; }

std::vector<Member> Class::fields() const {
    std::vector<Member> fields;
    for (const Class* type = this; type; type = type->base)
        std::ranges::copy_if(members(), std::back_inserter(fields),
                             [=](const Member& member) { return member.isData && member.owner == type; });
    return fields;
}

const Class* Class::byName(std::string_view name) {
    const auto found = registry().find(name);
    return found == registry().end() ? nullptr : found->second;
}

std::vector<const Class*> Class::all() {
    std::vector<const Class*> classes;
    // An alias is registered under a key that differs from the class's name, so each class comes
    // out once.
    for (const auto& [name, type] : registry())
        if (name == type->name) classes.push_back(type);
    std::ranges::sort(classes, {}, &Class::name);
    return classes;
}

void Class::constant(std::string_view label, const Value& value) {
    // Needs `known`, so it may be called only once tables() has begun filling.
    known->statics.add({.name = label, .owner = this, .constant = value});
}

void Class::enumCase(std::string_view label, int index) {
    const Ref<EnumValue> one(new EnumValue(this, index, std::string(label)));
    known->cases.push_back(one);
    // The table keeps a view of the name, so it is given the string inside the EnumValue, which
    // `cases` holds on to, and not the caller's label.
    constant(one->name, Value(Kind::Enum, one.get()));
}

// For C++ types that aren't in the table, the nearest one above them. Looked up once a type, or again when classes have
// announced themselves since: some objects are made before all have.
const Class& Object::type() const {
    if (ownClass && !ownClass->name.empty()) return *ownClass;
    if (ownClass && ownClass->knownClasses == registry().size()) return *ownClass->nearest;
    const Class* nearest = &classOf<Object>();
    for (const Class* type : Class::all())
        if (type->holds && type->isA(*nearest) && type->holds(*this)) nearest = type;
    if (ownClass) {
        ownClass->nearest = nearest;
        ownClass->knownClasses = registry().size();
    }
    return *nearest;
}

CLASS(Object, "Object") { MEMBERS(destroy, toString); }

std::string Object::toString() const { return type().name; }

Object* toObject(const Value& value, const Class& wanted) {
    if (value.kind() != Kind::Object) return nullptr;
    auto* object = static_cast<Object*>(value.asReference());
    return object->type().isA(wanted) ? object : nullptr;
}

const Class* toClass(const Value& value) {
    return value.kind() == Kind::Class ? static_cast<const Class*>(value.asReference()) : nullptr;
}

Value Convert<const Class*>::from(const Class* type) { return Value(Kind::Class, type); }

Value enumValue(const Class& type, int index) {
    for (const auto& one : type.cases())
        if (one->index == index) return Value(Kind::Enum, one.get());
    // A number without a case stays a plain number.
    return index;
}

// Scripts may also give the number or the name, in any case.
int enumIndex(const Class& type, const Value& value) {
    if (value.kind() == Kind::Enum) return static_cast<EnumValue*>(value.asReference())->index;
    if (!value.isString()) return value.to<int>();
    const std::string name = toLower(value.asString());
    for (const auto& one : type.cases())
        if (toLower(one->name) == name) return one->index;
    // An unknown name counts as 0.
    return 0;
}
