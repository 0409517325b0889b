#pragma once

#include "core/Convert.hpp"
#include "core/ForEach.hpp"

#include <memory>

// What a class offers by name. Each class lists its names once, at the end of its own .cpp file and outside of every
// namespace:
//
//     CLASS(backend::Conductor, "backend.Conductor") {
//         STATICS(crochet, songPosition, bpm, set_bpm, getStep);
//     }
//     CLASS(FlxSprite, "flixel.FlxSprite", FlxObject) {
//         MEMBERS(frames, alpha, loadGraphic, updateHitbox);
//     }
//
// A name may be a field, a method, or a property of which only `get_name()` or `set_name(value)` exist. Where these two
// exist, property access runs them; plain access touches the field. They can be called by their names, too. A Watched
// field without a setter can only be read.
struct Member {
    std::string_view name;
    const Class* owner = nullptr;
    Value (*get)(Counted* self) = nullptr;
    void (*set)(Counted* self, const Value& value) = nullptr;
    Value (*read)(Counted* self) = nullptr;
    void (*store)(Counted* self, const Value& value) = nullptr;
    Value (*call)(Counted* self, Arguments arguments) = nullptr; // a method, not a field
    Value constant = {};
    bool isData = false; // a field, and none that holds a function

    // The field's value, or the method bound to its object.
    Value value(Counted* self) const;
};

// Member names in their order, found by hash.
class MemberTable {
public:
    const Member* find(std::string_view name) const;
    void add(const Member& member); // replaces one of the same name, in its place
    const std::vector<Member>& all() const { return members; }

private:
    void enter(size_t place);
    std::vector<Member> members;
    std::vector<uint32_t> slots;
};

// A value of an enum: of C++ or of a script.
class EnumValue : public Counted {
public:
    EnumValue(const Class* type, int index, std::string name, std::vector<Value> arguments = {})
        : type(type)
        , index(index)
        , name(std::move(name))
        , arguments(std::move(arguments)) {}
    const Class* type;
    int index;
    std::string name;
    std::vector<Value> arguments;
};

class Class : public Counted {
public:
    std::string name;
    const Class* base = nullptr;

    const Member* member(std::string_view name) const { return tables().members.find(name); } // inherited ones too
    const Member* fixed(std::string_view name) const { return tables().statics.find(name); }  // its own statics
    const std::vector<Member>& members() const { return tables().members.all(); }
    std::vector<Member> fields() const; // the members that are data: its own in their order, then those of its base
    const std::vector<Member>& statics() const { return tables().statics.all(); }
    const std::vector<Ref<EnumValue>>& cases() const { return tables().cases; }
    bool isEnum() const { return !cases().empty(); }

    bool isA(const Class& other) const {
        for (const Class* type = this; type; type = type->base)
            if (type == &other) return true;
        return false;
    }
    // `new` by name. An error for what can't be made.
    Value create(Arguments arguments = {}) const;

    static const Class* byName(std::string_view name);
    static std::vector<const Class*> all(); // sorted by name

    // For the macros below.
    template <class Self, class Field, class Get, class Set, class Call>
    void add(std::string_view getter, std::string_view setter, bool isStatic);
    template <class Self, class Code> void method(std::string_view name);
    template <class Self, class Code> void getter(std::string_view name);
    void constant(std::string_view name, const Value& value);
    void enumCase(std::string_view name, int index);
    void announce(std::string_view name, const Class* base, void (*list)(Class&));
    void alias(std::string_view name);
    template <class T> void makes();

private:
    struct Tables {
        MemberTable members, statics;
        std::vector<Ref<EnumValue>> cases;
    };
    const Tables& tables() const;
    template <class Self> static Self& self(Counted* object);

    friend class Object;
    void (*list)(Class&) = nullptr; // fills the tables when they're first asked for
    mutable std::unique_ptr<Tables> known;
    Ref<Object> (*allocate)() = nullptr;
    Value (*construct)(Counted* self, Arguments arguments) = nullptr;
    bool (*holds)(const Object& object) = nullptr;
    mutable const Class* nearest = nullptr; // stands in for a type that isn't announced
    mutable size_t knownClasses = 0;        // when that was looked up
};

template <class T> Class& classOf() {
    static Class* const type = [] {
        static Class own;
        own.retain(); // it ends with the program, not with a count
        return &own;
    }();
    return *type;
}

template <class Self> Self& Class::self(Counted* object) {
    if constexpr (std::is_base_of_v<Counted, Self>)
        if (object) return static_cast<Self&>(*object);
    alignas(64) static char nobody[64]; // static members need no object, but C++ wants to see one
    return reinterpret_cast<Self&>(nobody);
}

template <class Self, class Field, class Get, class Set, class Call>
void Class::add(std::string_view getter, std::string_view setter, bool isStatic) {
    MemberTable& table = isStatic ? known->statics : known->members;
    constexpr bool isField = [] {
        if constexpr (!std::is_invocable_v<Field, Self&>) return false;
        else return !std::is_function_v<std::remove_reference_t<std::invoke_result_t<Field, Self&>>>;
    }();
    constexpr bool hasGetter = std::is_invocable_v<Get, Self&>;
    constexpr bool hasSetter = std::is_invocable_v<Set, Self&, Arg>;
    Member member{.name = getter.substr(4), .owner = this};
    if constexpr (isField) {
        using Type = std::remove_cvref_t<std::invoke_result_t<Field, Self&>>;
        member.read = [](Counted* object) { return Value(Field()(self<Self>(object))); };
        member.get = member.read;
        if constexpr (!std::is_const_v<std::remove_reference_t<std::invoke_result_t<Field, Self&>>>) {
            constexpr bool isOpen = std::is_assignable_v<Type&, Type>;
            member.isData = !std::is_same_v<Type, Function>;
            if constexpr (isOpen || hasSetter)
                member.store = [](Counted* object, const Value& value) {
                    Plain::store(Field()(self<Self>(object)), value);
                };
            if constexpr (isOpen) member.set = member.store;
        }
    }
    if constexpr (hasGetter) member.get = [](Counted* object) { return Value(Get()(self<Self>(object))); };
    if constexpr (hasSetter)
        member.set = [](Counted* object, const Value& value) { Set()(self<Self>(object), Arg{&value}); };
    if constexpr (!isField && !hasGetter && !hasSetter) {
        static_assert(calls::possible<Call&, Self&>(), "no such field or method, or one with a type no value has");
        member.call = [](Counted* object, Arguments arguments) {
            Call call;
            return calls::apply(call, arguments, self<Self>(object));
        };
    }
    table.add(member);

    const auto addMethod = [&]<size_t Parameters, class Code>(std::string_view name) {
        table.add({.name = name, .owner = this, .call = [](Counted* object, Arguments arguments) {
                       Code code;
                       return calls::with<Parameters>(code, arguments, self<Self>(object));
                   }});
    };
    if constexpr (hasGetter) addMethod.template operator()<0, Get>(getter);
    if constexpr (hasSetter) addMethod.template operator()<1, Set>(setter);
}

template <class Self, class Code> void Class::method(std::string_view name) {
    known->members.add({.name = name, .owner = this, .call = [](Counted* object, Arguments arguments) {
                            Code code;
                            if constexpr (std::is_invocable_v<Code, Self&, Arguments>) // it wants them all as they are
                                return Value(code(self<Self>(object), arguments));
                            else return calls::apply(code, arguments, self<Self>(object));
                        }});
}

template <class Self, class Code> void Class::getter(std::string_view name) {
    known->members.add(
        {.name = name, .owner = this, .get = [](Counted* object) { return Value(Code()(self<Self>(object))); }});
}

template <class T> void Class::makes() {
    if constexpr (std::is_base_of_v<Object, T>) {
        holds = [](const Object& object) { return dynamic_cast<const T*>(&object) != nullptr; };
        if constexpr (std::is_default_constructible_v<T>) allocate = []() -> Ref<Object> { return new T; };
        construct = [](Counted* object, Arguments arguments) {
            if constexpr (requires(T & self) { self.construct(arguments); }) { // it wants them all as they are
                static_cast<T&>(*object).construct(arguments);
                return Value();
            } else {
                auto call = [](T& self, auto... given) -> decltype(self.construct(given...)) {
                    return self.construct(given...);
                };
                return calls::apply(call, arguments, static_cast<T&>(*object));
            }
        };
    }
}

template <class T> struct Description;
template <class T, class Base = void> struct Announcement {
    explicit Announcement(std::string_view name) {
        const Class* base = nullptr;
        if constexpr (!std::is_void_v<Base>) base = &classOf<Base>();
        else if constexpr (std::is_base_of_v<Object, T> && !std::is_same_v<Object, T>) base = &classOf<Object>();
        classOf<T>().template makes<T>();
        classOf<T>().announce(name, base, Description<T>::list);
    }
};

#define JOIN_(a, b) a##b
#define JOIN(a, b) JOIN_(a, b)

#define CLASS(Type, text, ...)                                                                                         \
    template <> struct Description<Type> {                                                                             \
        using Self = Type;                                                                                             \
        static void list(Class& table);                                                                                \
    };                                                                                                                 \
    static const Announcement<Type __VA_OPT__(, ) __VA_ARGS__> JOIN(announcement, __COUNTER__){text};                  \
    void Description<Type>::list([[maybe_unused]] Class& table)

// A second name for a class.
#define ALSO_CLASS(Type, text) static const bool JOIN(alias, __COUNTER__) = (classOf<Type>().alias(text), true);

// An enum of C++: ENUM(FlxAxes, "flixel.util.FlxAxes", X, Y, XY)
#define ENUM(Type, text, ...)                                                                                          \
    CLASS(Type, text) { FOR_EACH(ENUM_CASE_, __VA_ARGS__) }
#define ENUM_CASE_(label) table.enumCase(#label, int(Self::label));

#define MEMBERS(...) FOR_EACH(MEMBER_, __VA_ARGS__)
#define STATICS(...) FOR_EACH(STATIC_, __VA_ARGS__)
// For names that aren't members of the C++ class: METHOD(push, [](ListData& self, const Value& item) { … })
#define METHOD(label, ...) EXTRA_(method, label, __VA_ARGS__)
#define GETTER(label, ...) EXTRA_(getter, label, __VA_ARGS__)
#define EXTRA_(kind, label, ...)                                                                                       \
    {                                                                                                                  \
        auto code = __VA_ARGS__;                                                                                       \
        table.kind<Self, decltype(code)>(#label);                                                                      \
    }
#define CONSTANT(label, value) table.constant(label, value)
#define MEMBER_(label) ENTRY_(label, false)
#define STATIC_(label) ENTRY_(label, true)
#define ENTRY_(label, isStatic)                                                                                        \
    {                                                                                                                  \
        auto field = [](auto& self) -> decltype((self.label)) { return self.label; };                                  \
        auto get = [](auto& self) -> decltype(self.get_##label()) { return self.get_##label(); };                      \
        auto set = [](auto& self, auto value) -> decltype(self.set_##label(value)) {                                   \
            return self.set_##label(value);                                                                            \
        };                                                                                                             \
        auto call = [](auto& self, auto... given) -> decltype(self.label(given...)) { return self.label(given...); };  \
        table.add<Self, decltype(field), decltype(get), decltype(set), decltype(call)>("get_" #label, "set_" #label,   \
                                                                                       isStatic);                      \
    }
