#pragma once

#include "core/Value.hpp"

#include <algorithm>

// Turns itself into whatever the parameter it is given for wants.
struct Arg {
    const Value* value;
    template <class T> operator T() const { return value->to<std::remove_cvref_t<T>>(); }
};

// Calls C++ code with a list of values. It takes as many as it has parameters; nulls at the end count as not given, and
// the default arguments of C++ stand for what is missing.
namespace calls {
inline const Value missing{};
constexpr size_t mostArguments = 13;
template <size_t I> using Each = std::enable_if_t<(I < mostArguments), Arg>;

template <size_t Count, class F, class... Self> constexpr bool fits() {
    return []<size_t... I>(std::index_sequence<I...>) { return std::is_invocable_v<F, Self..., Each<I>...>; }
    (std::make_index_sequence<Count>());
}
template <size_t Count, class F, class... Self> constexpr size_t least() {
    if constexpr (Count > mostArguments) return Count;
    else if constexpr (fits<Count, F, Self...>()) return Count;
    else return least<Count + 1, F, Self...>();
}
template <size_t Count, class F, class... Self> constexpr size_t most() {
    if constexpr (Count < mostArguments && fits<Count + 1, F, Self...>()) return most<Count + 1, F, Self...>();
    else return Count;
}
template <class F, class... Self> constexpr bool possible() { return least<0, F, Self...>() <= mostArguments; }

template <size_t Count, class F, class... Self> Value with(F& call, Arguments given, Self&... self) {
    return [&]<size_t... I>(std::index_sequence<I...>)->Value {
        using Result = std::invoke_result_t<F&, Self&..., Each<I>...>;
        const auto argument = [&](size_t i) { return Arg{i < given.size() ? &given[i] : &missing}; };
        if constexpr (std::is_void_v<Result>) return call(self..., argument(I)...), Value();
        else return Value(call(self..., argument(I)...));
    }
    (std::make_index_sequence<Count>());
}
template <size_t Count, size_t Most, class F, class... Self>
Value choose(size_t count, F& call, Arguments given, Self&... self) {
    if constexpr (Count < Most)
        if (count > Count) return choose<Count + 1, Most>(count, call, given, self...);
    return with<Count>(call, given, self...);
}

template <class F, class... Self> Value apply(F& call, Arguments given, Self&... self) {
    constexpr size_t fewest = least<0, F&, Self&...>();
    static_assert(fewest <= mostArguments, "a parameter has a type that no value converts to");
    size_t count = given.size();
    while (count > fewest && given[count - 1].isNull()) --count;
    return choose<fewest, most<fewest, F&, Self&...>()>(count, call, given, self...);
}
} // namespace calls
