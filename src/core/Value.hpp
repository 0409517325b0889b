#pragma once

#include "core/Ref.hpp"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

class Class;
struct Member;
class Value;

// How a C++ type becomes a value and back: `static Value from(const T&)` and `static T to(const Value&)`.
template <class T, class = void> struct Convert;

enum class Kind : uint8_t { Null, Bool, Int, Float, String, List, Map, Record, Function, Class, Enum, Object };

// An unchangeable string that values share.
class Text : public Counted {
public:
    explicit Text(std::string chars)
        : chars(std::move(chars)) {}
    size_t hash() const;
    bool isAscii() const;               // then bytes and UTF-16 units are the same
    static size_t checked(size_t size); // an error instead of a text so long that it fills the memory

    const std::string chars;

private:
    mutable size_t known = 0;
    mutable signed char ascii = -1;
};

struct Arg; // an argument on its way into a C++ function, see Class.hpp

// Anything that fields, scripts and files hold. Numbers, booleans and strings are compared by value, the rest by
// identity: lists, maps and records are shared and edited in place.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) {}
    template <std::same_as<bool> T> // no pointer becomes a boolean
    Value(T truth)
        : tag(Kind::Bool)
        , truth(truth) {}
    Value(int number)
        : tag(Kind::Int)
        , integer(number) {}
    Value(uint32_t number)
        : Value(int(number)) {} // colours keep their bits
    Value(int64_t number)
        : tag(Kind::Int)
        , integer(number) {}
    Value(uint64_t number)
        : Value(int64_t(number)) {}
    Value(double number)
        : tag(Kind::Float)
        , number(number) {}
    Value(std::string text)
        : Value(Kind::String, new Text(std::move(text))) {}
    Value(std::string_view text)
        : Value(std::string(text)) {}
    Value(const char* text)
        : Value(std::string(text)) {}
    Value(Kind kind, const Counted* reference)
        : tag(reference ? kind : Kind::Null)
        , reference(const_cast<Counted*>(reference)) {
        if (reference) reference->retain();
    }
    template <class T>
    requires(!std::is_same_v<T, Arg> && requires(const T& given) { Convert<T>::from(given); }) Value(const T& given)
        : Value(Convert<T>::from(given)) {}

    Value(const Value& other)
        : tag(other.tag)
        , integer(other.integer) {
        if (isReference()) reference->retain();
    }
    Value(Value&& other) noexcept
        : tag(std::exchange(other.tag, Kind::Null))
        , integer(other.integer) {}
    Value& operator=(Value other) noexcept {
        std::swap(tag, other.tag);
        std::swap(integer, other.integer);
        return *this;
    }
    ~Value() {
        if (isReference()) reference->release();
    }

    Kind kind() const { return tag; }
    bool isNull() const { return tag == Kind::Null; }
    bool isNumber() const { return tag == Kind::Int || tag == Kind::Float; }
    bool isString() const { return tag == Kind::String; }
    bool isReference() const { return tag >= Kind::String; }

    // What is inside, without conversion. Only for the kind that it is.
    bool asBool() const { return truth; }
    int64_t asInt() const { return integer; }
    double asFloat() const { return number; }
    double asNumber() const { return tag == Kind::Int ? double(integer) : number; }
    const Text& asText() const { return *static_cast<const Text*>(reference); }
    const std::string& asString() const { return asText().chars; }
    Counted* asReference() const { return reference; }

    // Converted as in an assignment to a field of that type: what doesn't fit becomes 0, false, null.
    template <class T> T to() const { return Convert<T>::to(*this); }
    // The same, but with a default for null and for what isn't of that type at all.
    template <class T> T or_(T fallback) const { return Convert<T>::fits(*this) ? to<T>() : fallback; }

    // By name, whatever it is: object, record, class, list, string. `get` and `set` run getters and setters, `read` and
    // `store` touch the field itself. An unknown name reads null; writing one is an error, except in records.
    bool has(std::string_view name) const;
    Value get(std::string_view name) const;
    void set(std::string_view name, const Value& value) const;
    Value read(std::string_view name) const;
    void store(std::string_view name, const Value& value) const;
    Value call(std::string_view method, std::initializer_list<Value> arguments = {}) const;
    Value call(std::string_view method, std::span<const Value> arguments) const;

    // What the name means here: a static of a class, else what the type offers. Null for a record's fields.
    const Member* member(std::string_view name) const;

    // Calls it as a function.
    Value invoke(std::span<const Value> arguments) const;
    Value invoke(std::initializer_list<Value> arguments = {}) const {
        return invoke(std::span(arguments.begin(), arguments.size()));
    }

    // By index or key: entries of lists and maps, fields of records. Null where there is none.
    Value at(const Value& key) const;
    void put(const Value& key, const Value& value) const;
    size_t size() const; // of a list, map or record, else 0

    const Class* type() const;    // of everything but null
    std::string typeName() const; // for errors: a class's own name, else that of its class
    std::string toString() const; // as the game prints it: floats by "%.15g", lists [1,2], records {a : 1}
    size_t hash() const;
    bool operator==(const Value& other) const;

private:
    Kind tag = Kind::Null;
    union {
        bool truth;
        int64_t integer = 0;
        double number;
        Counted* reference;
    };
};

using Arguments = std::span<const Value>;

// Cut toward zero. 2^31 to 2^32 - 1 become the negative number with the same bits, as colours from Lua arrive so; what
// lies beyond saturates, and what is no number is 0.
int toInt(double number);
// The C format "%.15g".
std::string numberText(double number);
