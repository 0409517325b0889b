#pragma once

#include "core/Call.hpp"
#include "core/Stack.hpp"

// A function as values hold it: C++ code, a method bound to its object, a function of a script.
class FunctionData : public Counted {
public:
    virtual Value call(Arguments arguments) = 0;
    // Two readings of one method of one object are the same function.
    virtual bool same(const FunctionData& other) const { return this == &other; }
};

// Any function, or none. Made from a lambda whose parameters say what they want: more arguments are dropped, missing
// ones are null. A lambda that is stored somewhere holds its object by a Ref, never by a bare `this`.
class Function {
public:
    Function() = default;
    Function(std::nullptr_t) {}
    Function(Ref<FunctionData> data)
        : data(std::move(data)) {}
    template <class F>
    requires(!std::is_convertible_v<F, Ref<FunctionData>> && !std::is_same_v<F, Function> && calls::possible<F&>())
        Function(F code)
        : data(new Native<F>(std::move(code))) {}

    explicit operator bool() const { return bool(data); }
    bool operator==(const Function& other) const {
        return data == other.data || (data && other.data && data->same(*other.data));
    }

    Value call(Arguments arguments) const {
        checkStack();
        const Ref<FunctionData> running = data; // it may replace itself
        return running->call(arguments);
    }
    template <class... A> Value operator()(const A&... arguments) const {
        if constexpr (sizeof...(A) == 0) return call({});
        else {
            const Value list[] = {Value(arguments)...};
            return call(list);
        }
    }

    Ref<FunctionData> data;

private:
    template <class F> class Native : public FunctionData {
    public:
        explicit Native(F code)
            : code(std::move(code)) {}
        Value call(Arguments arguments) override { return calls::apply(code, arguments); }

    private:
        F code;
    };
};
