/*
 * Turns the tokens of a script into a tree of nodes by recursive descent. The constructor splits
 * the source and pairs its brackets, then parse() reads statements and moves the finished tree
 * out, so a parser serves for one run. Expressions pass through ternary(), binary(), unary(),
 * postfix() and primary(), from the loosest binding to the tightest, and primary() goes back to
 * the statements for words such as `if`. All methods share the position `at`: each starts at the
 * token there and leaves it behind what it read.
 */
#include "interpreter/Parser.hpp"

#include <algorithm>
#include <fmt/format.h>

namespace interpreter {

// Partners start out as the last token, which is also what an unclosed bracket keeps. Whoever
// jumps behind a partner must therefore limit the result to the last index.
Parser::Parser(const Source& source)
    : source(source)
    , tokens(tokenize(source))
    , partners(tokens.size(), tokens.size() - 1) {
    // Brackets pair by nesting alone: in `([])` token 0 gets 3 and token 1 gets 2. The kinds
    // aren't compared, so `(]` pairs as well and is only noticed when the parser expects a `)`.
    std::vector<size_t> open;
    for (size_t i = 0; i < tokens.size(); ++i) {
        if (tokens[i].kind != Token::Symbol) continue;
        if (tokens[i].is("(") || tokens[i].is("{") || tokens[i].is("[")) open.push_back(i);
        else if ((tokens[i].is(")") || tokens[i].is("}") || tokens[i].is("]")) && !open.empty()) {
            partners[open.back()] = i;
            open.pop_back();
        }
    }
}

Tree Parser::parse() {
    // With no ends given, this reads to the last token. The outermost block is therefore made
    // after all that it contains.
    const Nodes all = lines({});
    make(token().line, Block{all});
    return std::move(tree);
}

// --- Tokens ---

bool Parser::accept(std::string_view text) {
    if (!is(text)) return false;
    ++at;
    return true;
}

void Parser::expect(std::string_view text) {
    if (!accept(text)) failExpecting(std::string(text));
}

// Refuses reserved words, so a script can't call a variable `if` or `null`.
std::string_view Parser::expectName(const char* what) {
    if (token().kind != Token::Name || isReserved(token().text)) failExpecting(what);
    return tokens[at++].text;
}

void Parser::failExpecting(const std::string& what) const {
    source.fail(token().line, fmt::format("Expected {} but found {}", what, token().text.substr(0, 40)));
}

// The operator at hand. The lexer leaves each > alone, here neighbours join to >= or >>.
std::string_view Parser::operatorText() const {
    std::string_view text = token().text;
    // The text of a literal never counts as an operator, or a string "+" would add.
    if (!is(">")) return token().kind == Token::Literal ? "" : text;
    // Tokens join only if they touch in the source, which the addresses show: `> >` stays a single
    // >. Four is the length of `>>>=`, the longest one, and an = ends it.
    for (size_t i = 1; i < 4 && (token(i).is(">") || token(i).is("=")) && token(i).text.data() == text.end(); ++i) {
        text = {text.data(), text.size() + 1};
        if (token(i).is("=")) break;
    }
    return text;
}

// An operator that begins with > consists of one token per character, so `>>=` takes three steps.
// Others are a single token, whatever their length.
void Parser::skipOperator(std::string_view text) { at += token().is(">") ? text.size() : 1; }

// --- Expressions ---

namespace {
struct BinaryOperator {
    std::string_view text;
    Operator meaning;
    int strength;
};
// A greater strength binds tighter. % stands above * and /, so 2 * 7 % 4 is 2 * 3, which is 6. The
// bit operators stand above the comparisons, so `a & 1 == 0` compares the result of the &.
constexpr BinaryOperator binaries[] = {
    {"%", Operator::Modulo, 10},
    {"*", Operator::Multiply, 9},
    {"/", Operator::Divide, 9},
    {"+", Operator::Add, 8},
    {"-", Operator::Subtract, 8},
    {"<<", Operator::ShiftLeft, 7},
    {">>", Operator::ShiftRight, 7},
    {">>>", Operator::ShiftRightZero, 7},
    {"&", Operator::And, 6},
    {"|", Operator::Or, 6},
    {"^", Operator::Xor, 6},
    {"==", Operator::Equal, 5},
    {"!=", Operator::NotEqual, 5},
    {"<", Operator::Less, 5},
    {"<=", Operator::LessOrEqual, 5},
    {">", Operator::Greater, 5},
    {">=", Operator::GreaterOrEqual, 5},
    {"...", Operator::Range, 4},
    {"is", Operator::Is, 3},
    {"&&", Operator::Both, 2},
    {"||", Operator::Either, 1},
    {"??", Operator::IfNull, 0},
};

const BinaryOperator* binaryOf(std::string_view text) {
    const auto* found = std::ranges::find(binaries, text, &BinaryOperator::text);
    return found == std::end(binaries) ? nullptr : found;
}
} // namespace

const Node* Parser::expression() {
    checkStack();
    const int line = token().line;
    const Node* target = ternary();
    // Read here and not in binary(), so that both sides may be whole expressions. Map literals get
    // their entries this way.
    if (accept("=>")) return make(line, Pair{target, expression()});
    const std::string_view text = operatorText();
    if (text.empty() || text.back() != '=') return target;
    // Without its = the text must be an operator: += leaves +, a plain = leaves nothing and gets
    // Operator::None. What is an operator as a whole, such as <=, is no assignment.
    const BinaryOperator* combined = binaryOf(text.substr(0, text.size() - 1));
    if (text != "=" && (!combined || binaryOf(text))) return target;
    if (!target->as<Name>() && !target->as<Field>() && !target->as<Index>())
        source.fail(line, "Only names, fields and entries can be assigned");
    skipOperator(text);
    // The right side is a whole expression again, so `a = b = 1` assigns to b first.
    return make(line, Assign{combined ? combined->meaning : Operator::None, target, expression()});
}

const Node* Parser::ternary() {
    const int line = token().line;
    const Node* condition = binary(0);
    if (!accept("?")) return condition;
    const Node* then = expression();
    expect(":");
    // The last part takes any further condition: `a ? b : c ? d : e` reads as `a ? b : (c ? d :
    // e)`.
    return make(line, Conditional{condition, then, expression()});
}

// Reads operators that are at least as strong as `weakest` and leaves weaker ones to the caller.
// The right side asks for one more than the operator's own strength, so equals group to the left:
// in 1 - 2 - 3 the right side stops at the second minus, giving (1 - 2) - 3. In 1 + 2 * 3 it asks
// for 9 and takes 2 * 3 whole.
const Node* Parser::binary(int weakest) {
    const Node* left = unary();
    for (;;) {
        const std::string_view text = operatorText();
        const BinaryOperator* found = binaryOf(text);
        if (!found || found->strength < weakest) return left;
        const int line = token().line;
        skipOperator(text);
        const Node* right = found->meaning == Operator::Is ? typePath() : binary(found->strength + 1);
        left = make(line, Binary{found->meaning, left, right});
    }
}

const Node* Parser::unary() {
    // Signs can follow each other without passing through expression(), so the depth is checked
    // here too.
    checkStack();
    const int line = token().line;
    if (accept("-")) {
        const Node* operand = unary();
        // The minus is applied to a literal number at once, so `case -1` compares with a literal
        // and not with an operation.
        const Literal* literal = operand->as<Literal>();
        if (literal && literal->value.kind() == Kind::Float) return make(line, Literal{-literal->value.asFloat()});
        if (literal && literal->value.kind() == Kind::Int) return make(line, Literal{int(-literal->value.asInt())});
        return make(line, Unary{Operator::Negate, operand});
    }
    if (accept("!")) return make(line, Unary{Operator::Not, unary()});
    if (accept("~")) return make(line, Unary{Operator::Complement, unary()});
    for (const auto& [text, by] : {std::pair("++", 1), std::pair("--", -1)})
        if (accept(text)) return make(line, Step{unary(), by, true});
    return postfix(primary());
}

// Each turn wraps what was read so far: `a.b[0](1)` becomes a call of an entry of a field. The
// name after a dot may be a reserved word.
const Node* Parser::postfix(const Node* node) {
    for (;;) {
        const int line = token().line;
        if (is(".") || is("?.")) {
            const bool optional = tokens[at++].is("?.");
            if (token().kind != Token::Name) failExpecting("the name of a field");
            node = make(line, Field{node, tokens[at++].text, optional});
        } else if (accept("[")) {
            const Node* key = expression();
            expect("]");
            node = make(line, Index{node, key});
        } else if (is("(")) node = make(line, Call{node, arguments()});
        else if (accept("++")) node = make(line, Step{node, 1, false});
        else if (accept("--")) node = make(line, Step{node, -1, false});
        else return node;
    }
}

const Node* Parser::primary() {
    skipMetadata();
    // Refers to the token itself, so its line and value stay at hand after `at` has moved on.
    const Token& first = token();
    if (first.kind == Token::Literal) return ++at, make(first.line, Literal{first.value});
    if (first.kind == Token::Name) {
        // Comes before the constructs, as a name in front of -> is a parameter.
        if (token(1).is("->")) return arrow(first.line);
        if (const Construct construct = constructOf(first.text)) return ++at, (this->*construct)(first.line);
        static const std::pair<std::string_view, Value> constants[] = {{"true", true}, {"false", false}, {"null", {}}};
        for (const auto& [name, value] : constants)
            if (accept(name)) return make(first.line, Literal{value});
        return make(first.line, Name{expectName("an expression")});
    }
    // Whether a ( opens parameters shows only behind its partner: `(a, b) -> a` is a function, `(a
    // + b) * c` isn't. The pairs from the constructor answer that without reading ahead.
    if (is("(") && tokens[std::min(partners[at] + 1, tokens.size() - 1)].is("->")) return arrow(first.line);
    if (accept("(")) return parentheses();
    if (accept("[")) return listOrMap(first.line);
    // Must come before the block, since both begin with {.
    if (startsRecord()) return ++at, record(first.line);
    if (accept("{")) return block(first.line);
    failExpecting("an expression");
}

const Node* Parser::parentheses() {
    const Node* inner = expression();
    // In `(x : Int)` the type is read and dropped.
    typeAnnotation();
    expect(")");
    return inner;
}

// Lists and maps take the same way: in `["a" => 1]` expression() returns a Pair as the item. A
// comma before the closing bracket is allowed.
const Node* Parser::listOrMap(int line) {
    if (is("for") || is("while")) {
        const Node* loop = unit();
        expect("]");
        return make(line, Comprehension{loop});
    }
    Nodes items;
    while (!accept("]")) {
        items.push_back(expression());
        if (!is("]")) expect(",");
    }
    return make(line, ListLiteral{std::move(items)});
}

// {} is a record here: where a block may stand, unit() has seen to it.
bool Parser::startsRecord() const {
    // Looks two tokens ahead: a name or literal followed by a colon makes a record, so `{a: 1}` is
    // one and `{a();}` is a block.
    return is("{") && (token(1).is("}") || (token(1).kind != Token::Symbol && token(2).is(":")));
}

const Node* Parser::record(int line) {
    RecordLiteral record;
    while (!accept("}")) {
        const Token& key = token();
        if (key.kind != Token::Name && !key.value.isString()) failExpecting("the name of a field");
        ++at;
        expect(":");
        // A bare name and a string mean the same field: `{a: 1}` and `{"a": 1}` give equal keys.
        record.fields.emplace_back(key.kind == Token::Name ? Value(key.text) : key.value, expression());
        if (!is("}")) expect(",");
    }
    return make(line, std::move(record));
}

const Node* Parser::creation(int line) {
    const Node* type = typePath();
    if (!is("(")) failExpecting("(");
    return make(line, New{type, arguments()});
}

// A cast leaves no node behind: the value passes unchanged and the type is dropped. Without
// parentheses it covers one operand, so `cast a + b` is `(cast a) + b`.
const Node* Parser::castValue(int) {
    if (!accept("(")) return unary();
    const Node* value = expression();
    if (accept(",")) type();
    expect(")");
    return value;
}

const Node* Parser::untypedValue(int) { return unary(); }

const Node* Parser::function(int line) {
    FunctionLiteral function{};
    if (!is("(") && !is("<")) function.name = expectName("the function's name or (");
    typeParameters();
    function.parameters = parameters(function.rest);
    typeAnnotation();
    // The body is a single unit, so `function f() return 1;` needs no braces.
    function.body = unit();
    return make(line, std::move(function));
}

const Node* Parser::arrow(int line) {
    FunctionLiteral function{};
    function.isArrow = true;
    if (is("(")) function.parameters = parameters(function.rest);
    else function.parameters.push_back({expectName("a parameter"), nullptr});
    expect("->");
    // unit() takes {} for an empty block, so `x -> {}` returns no record, while `x -> {a: 1}` does
    // hold one.
    function.body = unit();
    return make(line, std::move(function));
}

// `rest` has to be false on entry, or the first parameter is refused. After one with `...` only
// the closing bracket may follow.
std::vector<Parameter> Parser::parameters(bool& rest) {
    std::vector<Parameter> list;
    expect("(");
    while (!accept(")")) {
        skipMetadata();
        if (rest) failExpecting(")");
        rest = accept("...");
        // The question mark isn't recorded; a parameter without a default has null in its place.
        accept("?");
        const std::string_view name = expectName("a parameter");
        typeAnnotation();
        list.push_back({name, accept("=") ? expression() : nullptr});
        if (!is(")")) expect(",");
    }
    return list;
}

Nodes Parser::arguments() {
    Nodes list;
    expect("(");
    while (!accept(")")) {
        list.push_back(expression());
        if (!is(")")) expect(",");
    }
    return list;
}

// --- Types and paths ---

std::string Parser::typeAnnotation() { return accept(":") ? type() : ""; }

void Parser::typeParameters() {
    if (!accept("<")) return;
    do {
        if (token().kind == Token::Literal) ++at;
        else type();
        typeAnnotation();
    } while (accept(","));
    // Takes a single >, which works for `Array<Array<Int>>` because the lexer keeps them apart:
    // the first closes the inner list, the second the outer.
    expect(">");
}

std::string Parser::type() {
    checkStack();
    accept("?");
    std::string name;
    // Function parameters and record types are jumped over, and the name stays empty. Behind ->
    // the rest is read but dropped, so `Int -> Void` returns `Int`.
    if (is("(") || is("{")) at = std::min(partners[at] + 1, tokens.size() - 1);
    else {
        name = path();
        typeParameters();
    }
    if (accept("->")) type();
    return name;
}

// A dot is taken only if a name follows, so the `.*` of an import is left to the caller.
std::string Parser::path() {
    std::string path;
    do {
        if (token().kind != Token::Name) failExpecting("the name of a type");
        if (!path.empty()) path += '.';
        path += tokens[at++].text;
    } while (is(".") && token(1).kind == Token::Name && accept("."));
    return path;
}

// Builds nodes where path() builds text, since `new`, `is` and `catch` need the type as part of
// the tree: `a.b.C` becomes field C of field b of the name a. Its parameters are dropped.
const Node* Parser::typePath() {
    const int line = token().line;
    const Node* type = make(line, Name{expectName("the name of a type")});
    while (is(".") && token(1).kind == Token::Name) {
        type = make(line, Field{type, token(1).text, false});
        at += 2;
    }
    typeParameters();
    return type;
}

} // namespace interpreter
