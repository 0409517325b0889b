// The part of the parser that reads statements, also where they stand for a value.
#include "interpreter/Parser.hpp"

#include <algorithm>

namespace interpreter {

// What begins with a word of its own.
Parser::Construct Parser::constructOf(std::string_view word) {
    // primary() has already taken the word when it calls one of these, so each method starts at
    // the token after it and gets the word's line.
    static constexpr std::pair<std::string_view, Construct> constructs[] = {
        {"if", &Parser::conditional},     {"for", &Parser::forLoop},
        {"while", &Parser::whileLoop},    {"do", &Parser::doLoop},
        {"switch", &Parser::switchCases}, {"try", &Parser::tryCatch},
        {"return", &Parser::returnValue}, {"throw", &Parser::throwValue},
        {"break", &Parser::breakLoop},    {"continue", &Parser::continueLoop},
        {"var", &Parser::variables},      {"final", &Parser::variables},
        {"function", &Parser::function},  {"new", &Parser::creation},
        {"cast", &Parser::castValue},     {"untyped", &Parser::untypedValue},
        {"import", &Parser::import},      {"using", &Parser::use},
        {"package", &Parser::package},    {"typedef", &Parser::typedefinition},
        {"enum", &Parser::enumeration},   {"class", &Parser::noClass},
        {"interface", &Parser::noClass},  {"abstract", &Parser::noClass},
    };
    const auto* found = std::ranges::find(constructs, word, &std::pair<std::string_view, Construct>::first);
    return found == std::end(constructs) ? nullptr : found->second;
}

// Words that begin a construct, and those that only stand inside one, can't be names. Only
// expectName() asks; a field after a dot may still be called `new`.
bool Parser::isReserved(std::string_view word) {
    static constexpr std::string_view others[] = {"else", "case", "default", "catch", "in", "true", "false", "null"};
    return constructOf(word) || std::ranges::find(others, word) != std::end(others);
}

// Stops in front of the first of the given ends and leaves it to the caller. Without ends it reads
// up to the last token; with them, running out of tokens is an error that names the first one.
Nodes Parser::lines(std::initializer_list<std::string_view> ends) {
    Nodes list;
    for (;;) {
        while (accept(";")) {}
        if (std::ranges::any_of(ends, [&](std::string_view end) { return is(end); })) return list;
        if (token().kind == Token::End) {
            if (ends.size()) failExpecting(std::string(*ends.begin()));
            return list;
        }
        list.push_back(statement());
    }
}

const Node* Parser::statement() {
    // These words have no effect and are skipped, but only in front of another name: `static var
    // x` starts at `var`, while `dynamic = 1` still assigns to a variable.
    static constexpr std::string_view modifiers[] = {"public", "private", "static", "inline", "override", "dynamic"};
    skipMetadata();
    while (token(1).kind == Token::Name && std::ranges::find(modifiers, token().text) != std::end(modifiers)) ++at;
    const Node* statement = unit();
    endStatement();
    return statement;
}

// One statement, or the body of another. What ends with a block ends there: `if (a) { … } -1` is no difference.
const Node* Parser::unit() {
    checkStack();
    static constexpr std::string_view withBlock[] = {"if", "for", "while", "do", "switch", "try", "function", "{"};
    skipMetadata();
    // Must come before startsRecord(), which takes {} for a record.
    const bool isEmpty = is("{") && token(1).is("}");
    if (isEmpty) return at += 2, make(token().line, Block{});
    // A record such as `{a: 1}` also begins with {, so it has to be told apart before the list of
    // blocks is tried.
    if (startsRecord() || token(1).is("->")) return expression();
    return std::ranges::any_of(withBlock, [&](std::string_view word) { return is(word); }) ? primary() : expression();
}

// A semicolon may be missing after } and before the end of a block.
void Parser::endStatement() {
    // Looks back at the last token read, so `var f = {a: 1}` needs no semicolon either. Bodies
    // read by unit() don't come here on their own, which is why `if (a) b() else c()` works.
    if (accept(";") || tokens[at - 1].is("}")) return;
    if (!is("}") && !is("case") && !is("default") && token().kind != Token::End) failExpecting(";");
}

void Parser::skipMetadata() {
    while (accept("@")) {
        accept(":");
        path();
        // Jumps over the arguments without reading them. An unclosed bracket has the last token as
        // its partner, so one further would leave the list; the minimum prevents that.
        if (is("(")) at = std::min(partners[at] + 1, tokens.size() - 1);
    }
}

const Node* Parser::variables(int line) {
    Variables variables;
    do {
        const std::string_view name = expectName("a variable's name");
        if (accept("(")) { // (get, set)
            while (!accept(")")) at < tokens.size() - 1 ? void(++at) : failExpecting(")");
        }
        // The type counts only here: `var m:Map<String, Int> = []` has to start as a map, though
        // [] alone reads as a list. type() returns the path without its parameters, so the ending
        // is still `Map`.
        const bool isMap = typeAnnotation().ends_with("Map");
        const Node* value = accept("=") ? expression() : nullptr;
        if (const auto* list = value ? value->as<ListLiteral>() : nullptr; isMap && list && list->items.empty())
            value = make(value->line, ListLiteral{{}, true});
        variables.list.emplace_back(name, value);
    } while (accept(","));
    return make(line, std::move(variables));
}

// The name is read and dropped; an empty block stands for a statement that does nothing.
const Node* Parser::package(int line) {
    if (!is(";")) path();
    return make(line, Block{});
}

const Node* Parser::import(int line) {
    Import import{path(), ""};
    // path() takes a dot only in front of a name, so for `a.b.*` it stops before the last dot.
    // Without `*` or an alias the last part is the name: `a.b.C` gives `C`. In a path without dots
    // rfind() gives npos, and adding 1 wraps to 0, the whole path.
    if (accept(".")) {
        expect("*");
        import.name = "*";
    } else if (accept("as") || accept("in")) import.name = expectName("a name for the class");
    else import.name = import.path.substr(import.path.rfind('.') + 1);
    return make(line, std::move(import));
}

const Node* Parser::use(int line) { return make(line, Using{path()}); }

const Node* Parser::typedefinition(int line) {
    path();
    typeParameters();
    expect("=");
    type();
    while (accept("&")) type();
    return make(line, Block{});
}

const Node* Parser::enumeration(int line) {
    const bool isAbstract = accept("abstract");
    Enum list{expectName("the enum's name"), {}};
    typeParameters();
    if (isAbstract) {
        while (!is("{") && token().kind != Token::End) ++at;
        if (!is("{")) failExpecting("{");
        // The whole body of an `enum abstract` is jumped over, and none of its values get defined.
        at = std::min(partners[at] + 1, tokens.size() - 1);
        return make(line, Block{});
    }
    expect("{");
    while (!accept("}")) {
        skipMetadata();
        const std::string_view name = expectName("the name of a case");
        bool rest = false;
        // Only the number of parameters is kept: `A` has 0, `B(x:Int, y:Int)` has 2.
        list.cases.emplace_back(name, is("(") ? int(parameters(rest).size()) : 0);
        if (!is("}")) expect(";");
    }
    return make(line, std::move(list));
}

const Node* Parser::noClass(int line) {
    source.fail(line, "A script can't have classes of its own: expected functions and variables");
}

const Node* Parser::block(int line) {
    Nodes list = lines({"}"});
    expect("}");
    return make(line, Block{std::move(list)});
}

const Node* Parser::inParentheses() {
    expect("(");
    const Node* inner = expression();
    expect(")");
    return inner;
}

// `a(); else b();`: the semicolon belongs to the part, not to the whole.
void Parser::beforeContinuation(std::string_view word) {
    // Without the word behind it the semicolon stays, for endStatement() to take.
    if (is(";") && token(1).is(word)) ++at;
}

const Node* Parser::conditional(int line) {
    const Node* condition = inParentheses();
    const Node* then = unit();
    beforeContinuation("else");
    // A nested `if` is read first and takes the `else`, so in `if (a) if (b) x(); else y();` it
    // belongs to b.
    return make(line, Conditional{condition, then, accept("else") ? unit() : nullptr});
}

const Node* Parser::whileLoop(int line) {
    const Node* condition = inParentheses();
    // The semicolon of `while (a);` isn't taken here but ends the statement. The last value tells
    // this loop from doLoop(), which runs its body before the first check.
    return make(line, While{condition, is(";") ? make(line, Block{}) : unit(), false});
}

const Node* Parser::doLoop(int line) {
    const Node* body = unit();
    beforeContinuation("while");
    expect("while");
    return make(line, While{inParentheses(), body, true});
}

const Node* Parser::forLoop(int line) {
    For loop{};
    expect("(");
    accept("var");
    loop.value = expectName("the loop's variable");
    // Only the arrow shows that the first name was the key: in `for (k => v in map)` k is read as
    // the value, then moved.
    if (accept("=>")) {
        loop.key = loop.value;
        loop.value = expectName("the loop's second variable");
    }
    expect("in");
    loop.source = expression();
    expect(")");
    loop.body = is(";") ? make(line, Block{}) : unit();
    return make(line, std::move(loop));
}

const Node* Parser::switchCases(int line) {
    Switch cases{expression(), {}};
    expect("{");
    while (!accept("}")) {
        Case one{};
        // `default` becomes a case with no patterns and no guard.
        if (!accept("default")) {
            expect("case");
            do {
                accept("var");
                one.patterns.push_back(pattern());
            } while (accept(","));
            if (accept("if")) one.guard = inParentheses();
        }
        const int first = token().line;
        expect(":");
        // The next `case` or `default` ends the body and stays unread for the next turn of this
        // loop.
        one.body = make(first, Block{lines({"}", "case", "default"})});
        cases.cases.push_back(std::move(one));
    }
    return make(line, std::move(cases));
}

// What a `case` compares with; also `name = pattern` and `call(_) => pattern`.
const Node* Parser::pattern() {
    // binary(0) leaves =, => and ? alone, so the first two can be handled here. Their right side
    // is a pattern again, which lets them nest.
    const Node* first = binary(0);
    if (accept("=")) return make(first->line, Assign{Operator::None, first, pattern()});
    if (accept("=>")) return make(first->line, Pair{first, pattern()});
    return first;
}

const Node* Parser::tryCatch(int line) {
    Try attempt{unit(), {}};
    beforeContinuation("catch");
    if (!is("catch")) failExpecting("catch");
    while (accept("catch")) {
        expect("(");
        Catch handler{expectName("a name for what was thrown"), nullptr, nullptr};
        // Without an annotation the type stays null.
        if (accept(":")) handler.type = typePath();
        expect(")");
        handler.body = unit();
        attempt.catches.push_back(handler);
        // Needed after each handler, so that `catch (a) x(); catch (b) y();` keeps its second
        // part.
        beforeContinuation("catch");
    }
    return make(line, std::move(attempt));
}

const Node* Parser::returnValue(int line) {
    // One of these tokens right after the word means there is no value, and the node holds null.
    const bool ends = is(";") || is("}") || is(")") || is("else") || is("case") || token().kind == Token::End;
    return make(line, Return{ends ? nullptr : expression()});
}

const Node* Parser::throwValue(int line) { return make(line, Throw{expression()}); }
const Node* Parser::breakLoop(int line) { return make(line, Break{}); }
const Node* Parser::continueLoop(int line) { return make(line, Continue{}); }

} // namespace interpreter
