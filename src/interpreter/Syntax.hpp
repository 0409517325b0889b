#pragma once

#include "core/Value.hpp"

#include <deque>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// A script as a tree. Names are parts of its source text, which outlives the tree.
namespace interpreter {

struct Node;
using Nodes = std::vector<const Node*>;

// clang-format off
enum class Operator : uint8_t {
    None, Add, Subtract, Multiply, Divide, Modulo, And, Or, Xor, ShiftLeft, ShiftRight, ShiftRightZero,
    Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual, Range, Is, Both, Either, IfNull,
    Not, Negate, Complement,
};

struct Literal { Value value; };
struct Name { std::string_view text; };
struct Field { const Node* object; std::string_view name; bool optional; };
struct Index { const Node* object; const Node* key; };
struct Call { const Node* callee; Nodes arguments; };
struct New { const Node* type; Nodes arguments; };
struct Unary { Operator op; const Node* operand; };
struct Binary { Operator op; const Node* left; const Node* right; };
struct Assign { Operator op; const Node* target; const Node* value; }; // `op` for += and its like
struct Step { const Node* target; int by; bool before; };              // ++x, x--
struct ListLiteral { Nodes items; bool isMap = false; };               // an empty one may say that it is
struct Pair { const Node* key; const Node* value; };                   // in [a => 1]; such lists are maps
struct RecordLiteral { std::vector<std::pair<Value, const Node*>> fields; };
struct Comprehension { const Node* loop; };

struct Parameter { std::string_view name; const Node* fallback; };
struct FunctionLiteral {
    std::string_view name;
    std::vector<Parameter> parameters;
    bool rest;    // the last parameter takes all further arguments as a list
    bool isArrow; // its value is that of its body
    const Node* body;
};

struct Variables { std::vector<std::pair<std::string_view, const Node*>> list; };
struct Block { Nodes lines; };
struct Conditional { const Node* condition; const Node* then; const Node* otherwise; };
struct While { const Node* condition; const Node* body; bool bodyFirst; };
struct For { std::string_view key, value; const Node* source; const Node* body; };
struct Break {};
struct Continue {};
struct Return { const Node* value; };
struct Throw { const Node* value; };
struct Catch { std::string_view name; const Node* type; const Node* body; };
struct Try { const Node* body; std::vector<Catch> catches; };
struct Case { Nodes patterns; const Node* guard; const Node* body; }; // no patterns: default
struct Switch { const Node* subject; std::vector<Case> cases; };

struct Import { std::string path, name; }; // a name of "*" takes everything in it
struct Using { std::string path; };
struct Enum { std::string_view name; std::vector<std::pair<std::string_view, int>> cases; }; // with their arguments

// clang-format on

struct Node {
    int line;
    // How many assignments and calls were read up to its end. So two nodes show whether one of these is between them.
    uint32_t effects;
    std::variant<Literal, Name, Field, Index, Call, New, Unary, Binary, Assign, Step, ListLiteral, Pair, RecordLiteral,
                 Comprehension, FunctionLiteral, Variables, Block, Conditional, While, For, Break, Continue, Return,
                 Throw, Try, Switch, Import, Using, Enum>
        what;

    template <class T> const T* as() const { return std::get_if<T>(&what); }
};

using Tree = std::deque<Node>; // owns the nodes, the last one is the whole script

} // namespace interpreter
