/*
 * Turns the text of a source into tokens in one pass from left to right. run() skips blanks and
 * leaves each start to token(), which chooses a reader by the first characters. What the readers
 * find goes through push(), which drops it while the innermost conditional branch is inactive. The
 * text of a token points into the source or into constants, so the text of the source must outlive
 * the tokens.
 */
#include "interpreter/Lexer.hpp"

#include "core/Utf16.hpp"

#include <climits>

namespace interpreter {
namespace {
#ifdef _WIN32
constexpr std::string_view system = "windows";
#else
constexpr std::string_view system = "linux";
#endif

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isNameStart(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }
bool isNamePart(char c) { return isNameStart(c) || isDigit(c); }

class Lexer {
public:
    explicit Lexer(const Source& source)
        : source(source)
        , text(source.text) {}

    std::vector<Token> run() {
        while (skipBlank(), at < text.size()) token();
        if (!branches.empty()) source.fail(branches.back().line, "#if without #end");
        tokens.push_back({Token::End, "the end", line, {}});
        return std::move(tokens);
    }

private:
    // Gives '\0' past the end, so the readers may look ahead without checking the length first.
    char peek(size_t ahead = 0) const { return at + ahead < text.size() ? text[at + ahead] : '\0'; }
    bool startsWith(std::string_view start) const { return text.substr(at, start.size()) == start; }
    bool accept(std::string_view start) {
        if (!startsWith(start)) return false;
        at += start.size();
        return true;
    }
    [[noreturn]] void fail(const std::string& what) const { source.fail(line, what); }

    // Code that is cut out is still read in full and only loses its tokens here, so a text without
    // an end is an error there too.
    void push(Token::Kind kind, std::string_view part, Value value = {}) {
        if (branches.empty() || branches.back().active) tokens.push_back({kind, part, line, std::move(value)});
    }
    void symbol(const char* part) { push(Token::Symbol, part); }
    void literal(Value value, size_t start) {
        push(Token::Literal, text.substr(start, std::max<size_t>(at, start) - start), std::move(value));
    }

    void skipBlank() {
        while (at < text.size()) {
            if (peek() == '\n') ++line, ++at;
            else if (peek() == ' ' || peek() == '\t' || peek() == '\r' || startsWith("\uFEFF"))
                at += peek() < 0 ? 3 : 1;
            else if (startsWith("//")) at = std::min(text.find('\n', at), text.size());
            else if (startsWith("/*")) skipComment();
            else return;
        }
    }
    void skipComment() {
        const size_t end = text.find("*/", at + 2);
        if (end == text.npos) fail("This comment has no end: expected */");
        line += int(std::ranges::count(text.substr(at, end - at), '\n'));
        at = end + 2;
    }

    void token() {
        const char c = peek();
        if (isNameStart(c)) push(Token::Name, name());
        else if (isDigit(c) || (c == '.' && isDigit(peek(1)))) number();
        else if (c == '"') plainText();
        else if (c == '\'') template_();
        else if (c == '#') directive();
        else if (startsWith("~/")) expression();
        else operator_();
    }

    std::string_view name() {
        const size_t start = at;
        while (isNamePart(peek())) ++at;
        return text.substr(start, at - start);
    }

    void operator_() {
        // Longer ones first.
        static constexpr std::string_view symbols[] = {
            "<<=", "...", "?\?=", "=>", "->", "==", "!=", "<=", "&&", "||", "??", "?.", "++", "--", "+=", "-=",
            "*=",  "/=",  "%=",   "&=", "|=", "^=", "<<", "+",  "-",  "*",  "/",  "%",  "&",  "|",  "^",  "~",
            "!",   "<",   ">",    "=",  "?",  ":",  ";",  ",",  ".",  "(",  ")",  "[",  "]",  "{",  "}",  "@",
        };
        for (const std::string_view one : symbols) {
            // In `a?.5:b` the `?` stands alone and `.5` is a number, so `?.` is passed over when a
            // digit follows.
            if (!startsWith(one) || (one == "?." && isDigit(peek(2)))) continue;
            push(Token::Symbol, text.substr(at, one.size()));
            at += one.size();
            return;
        }
        std::string_view rest = text.substr(at);
        std::string character;
        Utf16::append(character, Utf16::take(rest));
        fail("Unexpected character " + character);
    }

    // --- Numbers ---

    void number() {
        const size_t start = at;
        std::string digits;
        // An underscore is dropped only if a fitting digit follows: `1_000` gives 1000, while in
        // `1_x` the number ends after the 1.
        const auto take = [&](auto belongs) {
            for (; belongs(peek()) || (peek() == '_' && belongs(peek(1))); ++at)
                if (peek() != '_') digits += peek();
        };
        if (accept("0x") || accept("0X")) {
            take([](char c) { return bool(std::isxdigit(uint8_t(c))); });
            // The 32 bits are taken as a signed number: 0xFFFFFFFF becomes -1.
            return literal(int(uint32_t(std::strtoull(digits.c_str(), nullptr, 16))), start);
        }
        take(isDigit);
        bool whole = true;
        // In `0...5` the dots are an operator and in `1.x` the dot leads to a name, so neither
        // starts a fraction; a lone `1.` does make a floating-point number.
        if (peek() == '.' && peek(1) != '.' && !isNameStart(peek(1))) {
            whole = false;
            digits += text[at++];
            take(isDigit);
        }
        // Setting the bit 0x20 turns `E` into `e`. Without digits behind it the letter is no
        // exponent and stays for the next token.
        if ((peek() | 0x20) == 'e' && (isDigit(peek(1)) || ((peek(1) == '-' || peek(1) == '+') && isDigit(peek(2))))) {
            whole = false;
            digits += text[at++];
            digits += text[at++];
            take(isDigit);
        }
        const double value = std::strtod(digits.c_str(), nullptr);
        // 2147483647 is still an int; 2147483648 becomes a double, as do `1.0` and `1e3`.
        if (whole && value <= INT_MAX) literal(int(value), start);
        else literal(value, start);
    }

    // --- Texts ---

    void plainText() {
        const size_t start = at++;
        std::string content;
        while (!closes('"', start)) character(content);
        literal(std::move(content), start);
    }

    // `'a$b'` becomes `("a" + b)` and `'$a$b'` becomes `("" + a + b)`: the first part is written
    // even when it is empty, so that the sum starts with a text, while later empty parts are left
    // out. Without any `$` part, a single literal comes out.
    void template_() {
        checkStack();
        const size_t start = at++;
        std::string content;
        bool joined = false;
        const auto flush = [&] {
            if (joined && content.empty()) return;
            symbol(joined ? "+" : "(");
            literal(std::exchange(content, {}), at);
            joined = true;
        };
        while (!closes('\'', start)) {
            if (accept("$$")) content += '$';
            else if (accept("${")) {
                flush();
                symbol("+");
                embedded();
            } else if (peek() == '$' && isNameStart(peek(1))) {
                ++at;
                flush();
                symbol("+");
                push(Token::Name, name());
            } else character(content);
        }
        if (!joined) return literal(std::move(content), start);
        flush();
        symbol(")");
    }

    void embedded() {
        symbol("(");
        const int first = line;
        // Braces are counted only where a token starts, so one inside a nested text doesn't end
        // this part. At the end of the source peek() gives '\0', which enters the loop once more
        // and fails there.
        for (int depth = 0; skipBlank(), depth || peek() != '}';) {
            if (at >= text.size()) source.fail(first, "Expected } after ${");
            depth += (peek() == '{') - (peek() == '}');
            token();
        }
        ++at;
        symbol(")");
    }

    // Steps over the quote if it is there. Because this fails at the end of the source, the loops
    // around character() need no check of their own. By then `line` has moved on, so the line
    // breaks since the start are taken off again.
    bool closes(char quote, size_t start) {
        if (at >= text.size()) {
            const int opened = line - int(std::ranges::count(text.substr(start), '\n'));
            source.fail(opened, std::string("This text has no end: expected ") + quote);
        }
        return peek() == quote && ++at;
    }

    void character(std::string& content) {
        const char c = text[at++];
        if (c == '\n') ++line;
        if (c != '\\') {
            content += c;
            return;
        }
        // The length is given because the last meaning is a zero byte, which would otherwise end
        // the text. Characters without a meaning stand for themselves, so `\$` puts a plain `$`
        // into a template.
        static constexpr std::string_view names = "ntr0", meanings{"\n\t\r\0", 4};
        const char escaped = peek();
        if (at < text.size()) ++at;
        if (escaped == 'x') Utf16::append(content, hex(2));
        else if (escaped == 'u') Utf16::append(content, unicode());
        else if (const size_t place = names.find(escaped); place != names.npos) content += meanings[place];
        else content += escaped;
    }

    char32_t unicode() {
        if (accept("{")) {
            const char32_t code = hex(6);
            if (!accept("}")) fail("Expected } after \\u{");
            return code;
        }
        const char32_t first = hex(4);
        if (first >> 10 != 0xD800 >> 10 || !accept("\\u")) return first;
        return 0x10000 + ((first & 0x3FF) << 10) + (hex(4) & 0x3FF); // written as two UTF-16 units
    }

    char32_t hex(int most) {
        const size_t start = at;
        while (at < start + size_t(most) && std::isxdigit(uint8_t(peek()))) ++at;
        if (at == start) fail("Expected hexadecimal digits");
        return char32_t(std::stoul(std::string(text.substr(start, at - start)), nullptr, 16));
    }

    void expression() {
        const size_t start = at += 2;
        while (peek() != '/') {
            if (at >= text.size() || peek() == '\n') fail("This regular expression has no end: expected /");
            // A backslash takes the next character along, so `\/` doesn't end the pattern, and
            // both stay in it. If this jumps past the end, peek() gives '\0' and the next turn
            // fails.
            at += peek() == '\\' ? 2 : 1;
        }
        const std::string_view pattern = text.substr(start, at++ - start);
        push(Token::Name, "new");
        push(Token::Name, "EReg");
        symbol("(");
        literal(pattern, at);
        symbol(",");
        literal(name(), at);
        symbol(")");
    }

    // --- Conditional code ---

    struct Branch {
        bool outside; // whether the code around it counts
        bool taken;   // whether one of its parts did
        bool active;
        int line;
    };

    void directive() {
        ++at;
        const std::string_view word = name();
        if (word == "if") {
            // The condition is read even where the code around it is cut out, for `at` has to move
            // past it. Such a branch can't become active, whatever its condition says.
            const bool outside = branches.empty() || branches.back().active, holds = condition();
            return branches.push_back({outside, holds, outside && holds, line});
        }
        if (word != "elseif" && word != "else" && word != "end") fail("Unknown directive #" + std::string(word));
        if (branches.empty()) fail("#" + std::string(word) + " without #if");
        if (word == "end") return branches.pop_back();
        const bool holds = word == "else" || condition();
        Branch& branch = branches.back();
        // `taken` must be read before it is updated. Once a part has held, no later `#elseif` or
        // `#else` of the same `#if` becomes active.
        branch.active = branch.outside && !branch.taken && holds;
        branch.taken |= holds;
    }

    // `&&` and `||` have the same rank and go from left to right: `true || cpp && js` means `(true
    // || cpp) && js` and is false, as `js` isn't defined. `&=` and `|=` call term() in either
    // case, which is needed to move past the name.
    bool condition() {
        bool holds = term();
        for (;;) {
            skipBlank();
            if (accept("&&")) holds &= term();
            else if (accept("||")) holds |= term();
            else return holds;
        }
    }

    bool term() {
        checkStack();
        static constexpr std::string_view defined[] = {"true", "desktop", "sys", "cpp", system};
        skipBlank();
        if (accept("!")) return !term();
        if (accept("(")) {
            const bool holds = condition();
            if (!accept(")")) fail("Expected ) in a condition");
            return holds;
        }
        const std::string_view word = name();
        if (word.empty()) fail("Expected a name in a condition");
        return std::ranges::find(defined, word) != std::end(defined);
    }

    const Source& source;
    const std::string_view text;
    size_t at = 0;
    int line = 1;
    std::vector<Token> tokens;
    std::vector<Branch> branches;
};
} // namespace

std::vector<Token> tokenize(const Source& source) { return Lexer(source).run(); }

} // namespace interpreter
