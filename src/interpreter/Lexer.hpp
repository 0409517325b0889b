#pragma once

#include "interpreter/Source.hpp"

#include <string_view>
#include <vector>

namespace interpreter {

struct Token {
    enum Kind { Name, Symbol, Literal, End };
    Kind kind;
    std::string_view text; // as in the source, so that neighbours can be told
    int line;
    Value value; // of a literal

    bool is(std::string_view wanted) const { return text == wanted && (kind == Name || kind == Symbol); }
};

// Cuts a source into tokens, the last one an End. Conditional code is decided here; texts with `$name` and `${…}` come
// out as a sum in parentheses, regular expressions as `new EReg(…)`. A `>` always stands alone, for it may close a
// type.
std::vector<Token> tokenize(const Source& source);

} // namespace interpreter
