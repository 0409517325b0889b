#pragma once

#include "interpreter/Lexer.hpp"
#include "interpreter/Syntax.hpp"

namespace interpreter {

// Reads a script, by recursive descent: each method reads one construct and leaves `at` behind it. An error names the
// line and what was expected there. Types are read and forgotten.
class Parser {
public:
    explicit Parser(const Source& source);
    Tree parse();

    static bool isReserved(std::string_view word);

private:
    using Construct = const Node* (Parser::*)(int line);
    static Construct constructOf(std::string_view word);

    // Statements
    Nodes lines(std::initializer_list<std::string_view> ends);
    const Node* statement();
    const Node* unit();
    void endStatement();
    void skipMetadata();
    const Node* variables(int line);
    const Node* package(int line);
    const Node* import(int line);
    const Node* use(int line);
    const Node* typedefinition(int line);
    const Node* enumeration(int line);
    [[noreturn]] const Node* noClass(int line);

    // Expressions made of statements
    const Node* block(int line);
    const Node* conditional(int line);
    const Node* whileLoop(int line);
    const Node* doLoop(int line);
    const Node* forLoop(int line);
    const Node* switchCases(int line);
    const Node* tryCatch(int line);
    const Node* returnValue(int line);
    const Node* throwValue(int line);
    const Node* breakLoop(int line);
    const Node* continueLoop(int line);
    void beforeContinuation(std::string_view word);
    const Node* inParentheses();

    // Expressions
    const Node* expression();
    const Node* ternary();
    const Node* binary(int weakest);
    const Node* pattern();
    const Node* unary();
    const Node* postfix(const Node* node);
    const Node* primary();
    const Node* parentheses();
    const Node* listOrMap(int line);
    const Node* record(int line);
    const Node* creation(int line);
    const Node* castValue(int line);
    const Node* untypedValue(int line);
    const Node* function(int line);
    const Node* arrow(int line);
    std::vector<Parameter> parameters(bool& rest);
    Nodes arguments();
    bool startsRecord() const;

    // Types and paths
    std::string type();
    void typeParameters();
    std::string typeAnnotation(); // the name of the type, if it has one
    const Node* typePath();
    std::string path();

    // Tokens
    const Token& token(size_t ahead = 0) const { return tokens[std::min(at + ahead, tokens.size() - 1)]; }
    bool is(std::string_view text) const { return token().is(text); }
    bool accept(std::string_view text);
    void expect(std::string_view text);
    std::string_view expectName(const char* what);
    std::string_view operatorText() const;
    void skipOperator(std::string_view text);
    [[noreturn]] void failExpecting(const std::string& what) const;

    template <class T> const Node* make(int line, T what) {
        using std::is_same_v;
        if constexpr (is_same_v<T, Assign> || is_same_v<T, Step> || is_same_v<T, Call> || is_same_v<T, New>) ++effects;
        tree.push_back({line, effects, std::move(what)});
        return &tree.back();
    }

    const Source& source;
    std::vector<Token> tokens;
    std::vector<size_t> partners; // for each opening bracket the place of its closing one
    size_t at = 0;
    uint32_t effects = 0;
    Tree tree;
};

} // namespace interpreter
