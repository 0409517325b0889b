#pragma once

#include "interpreter/Code.hpp"
#include "interpreter/Source.hpp"
#include "interpreter/Syntax.hpp"

#include <functional>

namespace interpreter {

// Turns the tree of a script into code. Here it is decided once what a name means: a register, a variable of a function
// around, or one of the script's names.
//
// Values are computed into a register that the caller chooses, or `nowhere` when only the effect counts. What the
// register held before is lost at any moment of that.
class Compiler {
public:
    Compiler(const Source& source, Ref<Names> names);
    Ref<Code> program(const Tree& tree);

private:
    using Jumps = std::vector<size_t>; // waiting for their target
    static constexpr int nowhere = -1;

    struct Local {
        std::string_view name;
        int place;
        bool captured = false;
        bool isName = false; // other functions reach it by name
    };
    struct Loop {
        Jumps breaks, continues;
    };
    struct Level { // one for each function around the code at hand
        Level* outer;
        Ref<Code> code;
        std::vector<Local> locals = {};
        std::vector<Loop*> loops = {};
        int free = 0; // the first register not in use
        int blocks = 0;
    };
    // Something that can be assigned.
    struct Target {
        enum { Register, Captured, Named, Member, Entry } kind;
        int a = 0, b = 0;
    };

    // Values
    void into(const Node& node, int place);
    void run(const Node& node) { into(node, nowhere); }
    void run(const Nodes& lines, int place); // the last one's value
    void body(const Node& node, int place);  // with variables of its own
    int operand(const Node& node, const Node* later = nullptr);
    void branch(const Node& node, bool when, Jumps& jumps);
    void branch(const Binary& binary, bool when, Jumps& jumps);
    void compare(const Binary& binary, bool when, Jumps& jumps);

    void code(const Literal& literal, int place);
    void code(const Name& name, int place);
    template <class Link> void chain(const Link& link, int place);
    void code(const Field& field, int place) { chain(field, place); }
    void code(const Index& index, int place) { chain(index, place); }
    void code(const Call& call, int place) { chain(call, place); }
    void access(const Field& field, int place, Jumps& nulls);
    void access(const Index& index, int place, Jumps& nulls);
    void access(const Call& call, int place, Jumps& nulls);
    int object(const Node& node, Jumps& nulls);
    void objectInto(const Node& node, int place, Jumps& nulls);
    void code(const New& creation, int place);
    void code(const Unary& unary, int place);
    void truth(const Jumps& yes, int place);
    void code(const Binary& binary, int place);
    void arithmetic(Operator op, int place, int left, const Node& right);
    bool join(const Binary& binary, int place);
    void code(const Assign& assign, int place);
    void code(const Step& step, int place);
    void code(const ListLiteral& list, int place);
    void code(const Pair& pair, int place);
    void code(const RecordLiteral& record, int place);
    void code(const Comprehension& comprehension, int place);
    void collect(const Node& node, int list);
    void code(const FunctionLiteral& function, int place);
    Ref<Code> compile(const FunctionLiteral& function);

    // Statements
    void code(const Variables& variables, int place);
    void code(const Block& block, int place);
    void code(const Conditional& conditional, int place);
    void code(const While& loop, int place);
    void code(const For& loop, int place);
    void code(const Break&, int place);
    void code(const Continue&, int place);
    void code(const Return& result, int place);
    void code(const Throw& thrown, int place);
    void code(const Try& attempt, int place);
    void code(const Switch& cases, int place);
    void code(const Import& import, int place);
    void code(const Using& use, int place);
    void code(const Enum& list, int place);
    using Part = std::function<void()>;
    int scope(const Part& part);
    void loop(const While& loop, const Part& part);
    void loop(const For& loop, const Part& part);
    void match(const Case& one, int subject, Jumps& misses);
    void match(const Node& pattern, int subject, Jumps& misses);
    bool isCapture(std::string_view name) const;

    // Names
    const Local* local(Level& level, std::string_view name) const;
    int capture(Level& level, std::string_view name);
    int declare(std::string_view name, int place);
    void declareName(std::string_view name, int place);
    bool isTop() const { return !level->outer && !level->blocks; }
    const Class* classAt(const Field& path);
    Target target(const Node& node, const Node& value);
    void read(const Target& target, int place);
    void write(const Target& target, int value);

    // Instructions
    int take(int count = 1);
    int placeFor(int place) { return place == nowhere ? take() : place; }
    int callBase(int place) { return place == level->free - 1 && place != nowhere ? place : take(); }
    void arguments(const Nodes& list);
    void load(const Value& value, int place);
    void move(int place, int from);
    size_t emit(Opcode op, int a, int b = 0, int c = 0, int flag = 0);
    size_t emitWide(Opcode op, int a, int64_t wide = 0, int flag = 0);
    size_t jump() { return emitWide(Opcode::Jump, 0); }
    void test(Opcode op, int a, int b, bool when, Jumps& jumps);
    void testWide(Opcode op, int a, int64_t wide, bool when, Jumps& jumps);
    size_t here() const { return level->code->instructions.size(); }
    void land(const Jumps& jumps);
    void jumpBack(size_t jump, size_t at) { level->code->instructions[jump].wide = int32_t(at - jump - 1); }
    int constant(const Value& value);
    int variable(std::string_view name);
    int site(std::string_view name);
    template <class T> int add(std::vector<T>& list, T item);
    [[noreturn]] void fail(const std::string& what) const { source.fail(line, what); }

    const Source& source;
    Ref<Names> names;
    std::shared_ptr<const std::string> file;
    const Node* script = nullptr;
    Level* level = nullptr;
    int line = 1;
    const Binary* noText = nullptr; // a sum that isn't to be joined
};

} // namespace interpreter
