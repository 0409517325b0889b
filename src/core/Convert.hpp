/*
 * Carries values between scripts' dynamic `Value` and typed C++ fields and parameters. One
 * `Convert` specialization is picked per C++ type: `from` wraps, `to` converts, and `fits` tests
 * whether a value already suits the type. For references `to` answers a mismatch with null rather
 * than an error, so whoever can't take null must check afterwards, as `Plain` does. The wrapper
 * types at the top carry such rules in their type, and their conversions hand the work on to the
 * type inside.
 */
#pragma once

#include "core/Collections.hpp"
#include "core/Error.hpp"
#include "core/Function.hpp"
#include "core/Object.hpp"

#include <optional>

// A parameter whose default isn't 0, false or null: converted from null it becomes that.
template <class T, auto Default> struct Or {
    // Stands for a missing value. Both other conversions are implicit, so code can pass an Or
    // wherever a T is wanted.
    Or()
        : value(Default) {}
    Or(T value)
        : value(value) {}
    operator T() const { return value; }
    T value;
};

// Something that may be null.
template <class T> struct Maybe : std::optional<T> {
    Maybe() = default;
    Maybe(std::nullptr_t) {}
    Maybe(T value)
        : std::optional<T>(std::move(value)) {}
    // Lets a literal become a Maybe text directly. Without it that would take two user-defined
    // conversions, to string and then to Maybe, and C++ applies only one implicitly.
    Maybe(const char* text) requires std::is_same_v<T, std::string> : std::optional<T>(text) {}
};

// A field whose write has an effect: everybody reads it, only its owner's setter stores into it. Without a setter it
// can't be written from outside.
template <class T, class Owner> class Watched {
public:
    Watched() = default;
    explicit Watched(T value)
        : value(std::move(value)) {}
    Watched(const Watched&) = default;

    operator const T&() const { return value; }
    const T& operator*() const { return value; }
    // When the value has an arrow of its own, as a Ref or an optional does, this forwards to it,
    // so that `field->x` reaches the object. Else it gives the address of the value itself.
    decltype(auto) operator->() const {
        if constexpr (requires { value.operator->(); }) return value.operator->();
        else return &value;
    }
    template <class U> bool operator==(const U& other) const { return value == other; }
    // Whether there is anything: for references, functions and what may be null.
    explicit operator bool() const requires(!std::is_arithmetic_v<T> && std::is_constructible_v<bool, const T&>) {
        return bool(value);
    }

private:
    // Assignment is private, so this friendship is what lets the owner's setter store, and the
    // next one lets `Plain` store without running the setter.
    friend Owner;
    friend struct Plain;
    // Declared here to keep it private: a public one would let anybody overwrite the field by
    // assigning another Watched.
    Watched& operator=(const Watched&) = default;
    Watched& operator=(T given) {
        value = std::move(given);
        return *this;
    }
    T value{};
};

// A field that code relies on to hold an object. Only C++ empties it.
template <class T> class Always : public Ref<T> {
public:
    // Starts out empty, so C++ has to fill it before anything relies on it. The type itself checks
    // nothing; the refusal of null is in `Plain::given`.
    Always() = default;
    explicit Always(T* object)
        : Ref<T>(object) {}
    Always(Ref<T> object)
        : Ref<T>(std::move(object)) {}
    using Ref<T>::operator=;
};

// A list that may be missing. Any other list or map is always there, if only empty.
template <class T> class MaybeList : public List<T> {
public:
    // Asks for a list without data.
    MaybeList()
        : List<T>(Null()) {}
    using List<T>::operator=;
};

// Looks at the exact type: MaybeList derives from List but doesn't match the List case, so it
// stays false there and may be emptied.
template <class T> constexpr bool neverNull = false;
template <class T> constexpr bool neverNull<Always<T>> = true;
template <class T> constexpr bool neverNull<List<T>> = true;
template <class T> constexpr bool neverNull<Map<T>> = true;

// `Value::set` adds the field's name.
struct CantHold : Error {
    explicit CantHold(const Value& value)
        : Error("This field can't be emptied, nor hold " + value.toString()) {}
};

// Writes a field past its setter, for plain access by name.
struct Plain {
    // Chosen over the general overload for watched fields, so that T is the type inside and
    // `neverNull` is asked about that, not about the wrapper.
    template <class T, class Owner> static void store(Watched<T, Owner>& field, const Value& value) {
        field = given<T>(value);
    }
    template <class T> static void store(T& field, const Value& value) { field = given<T>(value); }

private:
    template <class T> static T given(const Value& value) {
        // Converts and checks before anything is stored, so a refused value leaves the field as it
        // was. An Always field given the number 5 gets null from the conversion, and CantHold is
        // thrown.
        T converted = value.to<T>();
        if constexpr (neverNull<T>)
            if (!converted) throw CantHold(value);
        return converted;
    }
};

double toDouble(const Value& value);
bool toBool(const Value& value);
const Class* toClass(const Value& value);
// The object as that class, or null.
Object* toObject(const Value& value, const Class& wanted);
Value enumValue(const Class& type, int index);
int enumIndex(const Class& type, const Value& value);

// A bool is an integral type too. This full specialization wins over the partial one below, so
// truth is decided by `toBool` and not by way of a number.
template <> struct Convert<bool> {
    static bool to(const Value& value) { return toBool(value); }
    static bool fits(const Value& value) { return value.kind() == Kind::Bool; }
};
template <class T> struct Convert<T, std::enable_if_t<std::is_integral_v<T>>> {
    static Value from(T number) { return Value(int64_t(number)); }
    static T to(const Value& value) {
        if constexpr (sizeof(T) > sizeof(int))
            if (value.kind() == Kind::Int) return T(value.asInt());
        return T(toInt(toDouble(value)));
    }
    static bool fits(const Value& value) { return value.isNumber(); }
};
template <class T> struct Convert<T, std::enable_if_t<std::is_floating_point_v<T>>> {
    static Value from(T number) { return Value(double(number)); }
    static T to(const Value& value) { return T(toDouble(value)); }
    static bool fits(const Value& value) { return value.isNumber(); }
};
template <> struct Convert<std::string> {
    // Null gives an empty text here, not whatever `toString` writes for it.
    static std::string to(const Value& value) { return value.isNull() ? "" : value.toString(); }
    static bool fits(const Value& value) { return value.isString(); }
};
template <> struct Convert<Value> {
    // Gives back the argument itself, not a copy, so the result lives no longer than the argument
    // does.
    static const Value& to(const Value& value) { return value; }
    static bool fits(const Value& value) { return !value.isNull(); }
};

// The kinds of references.
template <class T, Kind kind> struct ConvertData {
    static Value from(const Ref<T>& data) { return Value(kind, data.get()); }
    // The kind is compared before the cast, so null and values of other kinds both end as a null
    // reference.
    static Ref<T> to(const Value& value) { return fits(value) ? trusted(value) : nullptr; }
    static bool fits(const Value& value) { return value.kind() == kind; }
    // Skips the comparison of kinds. The caller must already know that the value is null or of
    // this kind, else the cast yields a pointer to the wrong type.
    static Ref<T> trusted(const Value& value) {
        return static_cast<T*>(value.isNull() ? nullptr : value.asReference());
    }
};
template <> struct Convert<Ref<ListData>> : ConvertData<ListData, Kind::List> {};
template <> struct Convert<Ref<MapData>> : ConvertData<MapData, Kind::Map> {};
template <> struct Convert<Ref<Record>> : ConvertData<Record, Kind::Record> {};
template <> struct Convert<Ref<FunctionData>> : ConvertData<FunctionData, Kind::Function> {};

template <class T> struct Convert<Ref<T>, std::enable_if_t<std::is_base_of_v<Object, T>>> {
    static Value from(const Ref<T>& object) { return Value(Kind::Object, object.get()); }
    static Ref<T> to(const Value& value) {
        // For plain Object the kind is enough. A derived class also needs `toObject` to compare
        // the object's class, before the cast down to T.
        if constexpr (std::is_same_v<T, Object>)
            return value.kind() == Kind::Object ? static_cast<Object*>(value.asReference()) : nullptr;
        else return static_cast<T*>(toObject(value, classOf<T>()));
    }
    static bool fits(const Value& value) { return bool(to(value)); }
    // Checks neither kind nor class, only null: for values already known to hold a T.
    static Ref<T> trusted(const Value& value) {
        return value.isNull() ? nullptr : static_cast<T*>(static_cast<Object*>(value.asReference()));
    }
};
template <class T> struct Convert<T*, std::enable_if_t<std::is_base_of_v<Object, T>>> {
    static Value from(T* object) { return Value(Kind::Object, object); }
    // The temporary Ref ends here, so the pointer keeps nothing alive. It's good only while the
    // value or somebody else holds the object.
    static T* to(const Value& value) { return value.to<Ref<T>>().get(); }
};
template <class T> struct Convert<Weak<T>> {
    static Value from(const Weak<T>& object) { return object.get(); }
    static Weak<T> to(const Value& value) { return value.to<Ref<T>>(); }
};
template <class T> struct Convert<List<T>> {
    static Value from(const List<T>& list) { return list.data; }
    // Only the kind of the whole is looked at here; no element is compared with T.
    static List<T> to(const Value& value) { return List<T>(value.to<Ref<ListData>>()); }
    static bool fits(const Value& value) { return value.kind() == Kind::List; }
};
template <class T> struct Convert<Map<T>> {
    static Value from(const Map<T>& map) { return map.data; }
    static Map<T> to(const Value& value) { return Map<T>(value.to<Ref<MapData>>()); }
    static bool fits(const Value& value) { return value.kind() == Kind::Map; }
};
template <class T> struct Convert<Always<T>> : Convert<Ref<T>> {
    // May still come out empty when the value doesn't match.
    static Always<T> to(const Value& value) { return value.to<Ref<T>>(); }
};
template <class T> struct Convert<MaybeList<T>> : Convert<List<T>> {
    // Goes through an assignment because MaybeList has no constructor from a List.
    static MaybeList<T> to(const Value& value) {
        MaybeList<T> list;
        list = value.to<List<T>>();
        return list;
    }
};
template <> struct Convert<Function> {
    static Value from(const Function& function) { return function.data; }
    static Function to(const Value& value) { return value.to<Ref<FunctionData>>(); }
    static bool fits(const Value& value) { return value.kind() == Kind::Function; }
};
template <> struct Convert<const Class*> {
    static Value from(const Class* type);
    static const Class* to(const Value& value) { return toClass(value); }
    static bool fits(const Value& value) { return value.kind() == Kind::Class; }
};
template <class T> struct Convert<T, std::enable_if_t<std::is_enum_v<T>>> {
    // An enumerator travels as its number, which serves as the index within its class.
    static Value from(T value) { return enumValue(classOf<T>(), int(value)); }
    static T to(const Value& value) { return T(enumIndex(classOf<T>(), value)); }
    static bool fits(const Value& value) { return value.kind() == Kind::Enum; }
};
template <class T, auto Default> struct Convert<Or<T, Default>> {
    static Value from(const Or<T, Default>& value) { return value.value; }
    // Only null brings the default. With a default of 5, null becomes 5 but a given 0 stays 0.
    static Or<T, Default> to(const Value& value) {
        return value.isNull() ? Or<T, Default>() : Or<T, Default>(value.to<T>());
    }
};
template <class T> struct Convert<Maybe<T>> {
    // Asks whether something is there, not whether it's true: a Maybe holding false becomes false,
    // and only an empty one becomes null.
    static Value from(const Maybe<T>& value) { return value ? Value(*value) : Value(); }
    static Maybe<T> to(const Value& value) { return value.isNull() ? Maybe<T>() : Maybe<T>(value.to<T>()); }
};
template <class T, class Owner> struct Convert<Watched<T, Owner>> {
    static Value from(const Watched<T, Owner>& field) { return Value(*field); }
    // Gives the bare T, since the store itself is left to the owner's setter or to `Plain`.
    static T to(const Value& value) { return value.to<T>(); }
};
