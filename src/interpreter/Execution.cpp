/*
 * Runs compiled scripts on a stack of registers shared by all frames. C++ comes in through
 * Closure::call and Execution::call, which put the function and its arguments above the registers
 * in use, enter a frame and let run() go until that frame returns. Calls between scripts stay
 * inside run(): enter() and leave() change the frame, and the result replaces the function. An
 * error leaves run() as a C++ exception; recover() looks for a handler, and call() starts run()
 * again there. Closures share variables through cells in the list `open`, which point into the
 * registers until release() detaches them.
 */
#include "interpreter/Execution.hpp"

#include "interpreter/Enums.hpp"
#include "interpreter/Host.hpp"
#include "interpreter/Operations.hpp"

namespace interpreter {
namespace {
// A handful of instructions, where a dynamic_cast would be a call.
[[gnu::always_inline]] inline bool isClosure(const Value& value) {
    const auto is = [](const Counted& function) { return typeid(function) == typeid(Closure); };
    return value.kind() == Kind::Function && is(*value.asReference());
}

// The place of an entry that a list has, else null.
[[gnu::always_inline]] inline Value* entryOf(const Value& object, const Value& key) {
    if (object.kind() != Kind::List || key.kind() != Kind::Int) return nullptr;
    auto& items = static_cast<ListData*>(object.asReference())->items;
    // A negative index turns into a huge number as size_t, so one comparison rules out both ends.
    return size_t(key.asInt()) < items.size() ? &items[size_t(key.asInt())] : nullptr;
}
} // namespace

Execution& Execution::get() {
    static Execution& execution = *new Execution; // until the very end: what static variables hold may still run
    return execution;
}

Execution::Execution()
    : stack(static_cast<Value*>(std::calloc(stackSize, sizeof(Value))), &std::free) // nulls, in memory once used
    , frames(new Frame[mostFrames])
    , frame(frames.get()) {
    // The bottom frame has empty code, so call() can take registers and their count from `frame`
    // even when no script is running.
    static const Code nothing;
    *frame = {stack.get(), &nothing, nullptr, nullptr};
}

// C++ code calls back: a timer, a tween, a list that is sorted for a script. Only scripts can do something about an
// error, so without one around it ends here.
Value Closure::call(Arguments arguments) {
    Execution& execution = Execution::get();
    if (execution.isRunning()) return execution.call(this, arguments);
    try {
        return execution.call(this, arguments);
    } catch (const Error& error) {
        host.report(error.message);
        return {};
    }
}

// --- Calls from outside ---

Value Execution::call(const Ref<Closure>& function, Arguments arguments) {
    // end() has marked the script, whose names are cleared or soon will be, so a leftover callback
    // gets null instead of running.
    if (function->code->names->ended) return {};
    checkStack();
    const Budget::Call running;
    if (Budget::problem()) stop();
    // The first register past those of the current frame; a nested call from C++ must not
    // overwrite what the waiting script still needs.
    Value* place = frame->registers + frame->code->registers;
    if (place + arguments.size() + 1 >= stack.get() + stackSize) throw Error("Stack overflow");
    *place = Value(Kind::Function, function.get());
    std::ranges::copy(arguments, place + 1);
    enter(place, arguments.size());
    // Marks where this call began: run() returns when this frame does, and recover() looks no
    // further down.
    const Frame* entry = frame;
    for (;;) {
        try {
            // After a recovery the loop comes back here, and run() goes on at the handler that
            // recover() stored in frame->next.
            const Value result = run(entry);
            finish();
            return result;
        } catch (ScriptError& error) {
            // Caught by reference and thrown on as it is, so an Exhausted keeps its type, by which
            // recover() in an outer call knows it.
            if (!recover(entry, error)) throw;
        } catch (Error& error) {
            // The place is read before recover(), which may leave the frame that failed.
            ScriptError located(error.thrown, this->place());
            if (!recover(entry, located)) throw located;
        } catch (std::exception& error) {
            ScriptError located(error.what(), this->place());
            if (!recover(entry, located)) throw located;
        }
    }
}

// Looks for a catch in the frames that this entry began, and ends those without one.
bool Execution::recover(const Frame* entry, ScriptError& error) {
    constexpr size_t longest = 4000;
    for (;; leave()) {
        const Code& code = *frame->code;
        // frame->next is one past the instruction that failed or called: SAVE() at index 7 stores
        // 8, and 8 - 1 gives 7 again. A handler from 5 to 8 covers 5, 6 and 7.
        const auto at = uint32_t(frame->next - code.instructions.data() - 1);
        for (const Code::Handler& handler : code.handlers) {
            // The first handler that fits wins, so an inner one has to stand before the one around
            // it. Exhausted passes them all: a script can't catch it.
            if (at < handler.start || at >= handler.end || dynamic_cast<Exhausted*>(&error)) continue;
            // Variables captured inside the failed part are detached first, as their registers are
            // about to be used for the error and by the handler.
            release(frame->registers + handler.place);
            frame->registers[handler.place] = error.thrown;
            frame->next = code.instructions.data() + handler.target;
            return true;
        }
        // The length is tested before a line is added, so a deep recursion adds lines only until
        // the message has reached 4000 characters.
        if (error.message.size() < longest)
            error.message += "\n    in " + (code.name.empty() ? "a function" : code.name) + ", " + place();
        if (frame == entry) break;
    }
    // Taken before leave(), after which `frame` is the caller's. The function stands just below
    // its frame's registers, where leave() doesn't clear it.
    Value* const function = frame->registers - 1;
    leave();
    *function = {};
    finish();
    return false;
}

std::string Execution::place() const {
    return !isRunning() ? "" : placeOf(*frame->code->file, frame->code->lineOf(frame->next));
}

void Execution::end(const Ref<Names>& names) {
    // Set at once, so that call() turns away further calls, while the names themselves are kept
    // until finish() finds no script running.
    names->ended = true;
    ending.push_back(names);
    finish();
}

// Whatever waits for the moment at which no script runs.
void Execution::finish() {
    if (isRunning()) return;
    if (!ending.empty()) {
        // The list is swapped out first, so a script that ends while names are cleared goes into a
        // new list and doesn't disturb this loop.
        for (const Ref<Names>& names : std::exchange(ending, {})) names->clear();
        Collector::everything();
    }
    Collector::afterFrame();
}

// --- Frames ---

// The function stands in a register, its arguments follow.
inline void Execution::enter(Value* function, size_t given) {
    auto* closure = static_cast<Closure*>(function->asReference());
    const Code& code = *closure->code;
    // The arguments aren't copied: with the function in the caller's register 4, the caller's
    // registers 5 and 6 become 0 and 1 of the new frame.
    Value* registers = function + 1;
    if (frame + 1 == frames.get() + mostFrames || registers + code.registers >= stack.get() + stackSize)
        throw Error("Stack overflow");
    if (given != code.parameters || code.rest) gather(registers, given, code);
    *++frame = {registers, &code, closure, code.instructions.data()};
}

inline void Execution::leave() {
    // Has to come before the clearing below, since captured cells still point at these registers.
    if (open) release(frame->registers);
    for (Value *one = frame->registers, *end = one + frame->code->registers; one != end; ++one)
        if (one->isReference()) *one = {}; // a number may stay: nothing reads a register before it writes it
    --frame;
}

// Missing arguments are null; what is too much is dropped, or collected by the last parameter.
void Execution::gather(Value* registers, size_t given, const Code& code) {
    // With 3 parameters, the last one collecting, and 5 arguments, `named` is 2: registers 2, 3
    // and 4 go into the list and are emptied, then the list goes into register 2. Emptying matters
    // for those past the function's own registers, which leave() doesn't reach.
    const size_t named = code.parameters - size_t(code.rest);
    const Value rest = code.rest ? MadeList::make() : Value();
    for (size_t i = named; i < given; ++i) {
        if (code.rest) static_cast<ListData*>(rest.asReference())->items.push_back(registers[i]);
        registers[i] = {};
    }
    for (size_t i = given; i < named; ++i) registers[i] = {};
    if (code.rest) registers[named] = rest;
}

// --- Captured variables ---

Ref<Shared> Execution::capture(Value* place) {
    // `open` is ordered from the highest register down, with one cell at most for a register, so
    // closures that capture the same variable share it. With cells at 9 and 6, capturing 7 passes
    // 9, stops at 6 and inserts between them.
    Ref<Shared>* next = &open;
    while (*next && (*next)->at > place) next = &(*next)->outer;
    if (!*next || (*next)->at != place) *next = new Captured(place, *next);
    return *next;
}

void Execution::release(const Value* from) {
    // The order of the list lets this stop at the first cell below `from`.
    while (open && open->at >= from) {
        // Holds the cell while it is taken out of the list, which may have had the only reference
        // to it.
        const Ref<Shared> cell = open;
        open = std::exchange(cell->outer, nullptr);
        cell->keep();
    }
}

Value Execution::makeClosure(const Code& code, Value* registers, const Closure& function) {
    const Ref<Closure> made(new Closure(const_cast<Code*>(&code)));
    // A variable of the running function is captured from its register; one from further out comes
    // from a cell that this function has itself. The order of `captures` gives the numbers that
    // GetCaptured and SetCaptured use.
    for (const Code::Capture& one : code.captures)
        made->cells.push_back(one.fromRegister ? capture(registers + one.index) : function.cells[one.index]);
    return Value(Kind::Function, made.get());
}

// --- Methods ---

// Calls a method in C++. For one of a script it returns true and leaves it in place, to be entered.
bool Execution::callMethod(Value* place, size_t count, Site& site) {
    const Arguments arguments(place + 1, count);
    const std::string& name = site.name.asString();
    const Member* member = place->kind() == Kind::Null || place->kind() == Kind::Record ? nullptr : site.find(*place);
    if (member && member->call) {
        const Budget::Service service;
        *place = member->call(place->isReference() ? place->asReference() : nullptr, arguments);
        return false;
    }
    Value function = operations::getField(site, *place);
    if (function.isNull()) {
        // Extensions count only when the object has no such field, and in their order. The object
        // becomes the first argument: x.f(1) calls f(x, 1) on the first class that knows f.
        for (const Class* extension : frame->code->names->extensions) {
            const Member* known = extension->fixed(name);
            if (!known) continue;
            std::vector<Value> all{*place};
            all.insert(all.end(), arguments.begin(), arguments.end());
            *place = Value(extension).call(name, all);
            return false;
        }
        *place = place->call(name, arguments); // an error that says so
        return false;
    }
    *place = function;
    // The function has replaced the object, while the arguments still follow it: the layout that
    // both enter() and callOther() expect.
    if (isClosure(function)) return true;
    callOther(place, count);
    return false;
}

void Execution::callOther(Value* place, size_t count) {
    const Budget::Service service;
    *place = place->invoke(Arguments(place + 1, count));
}

// --- Execution ---

#define PLACE(letter) registers[at->letter]
// The right side of a calculation.
#define RIGHT() (at->flag ? constants : registers)[at->c]
// Needed before whatever may throw or enter another function: recover() and place() find the
// instruction through frame->next, and Return goes on from it.
#define SAVE() frame->next = at + 1
// Wherever code may go on for ever.
#define CHECK()                                                                                                        \
    if (Budget::problem()) [[unlikely]] {                                                                              \
        SAVE();                                                                                                        \
        stop();                                                                                                        \
    }
// Steps first, so `at` must stand one before the instruction wanted. A jump from 10 to 15
// therefore holds 4: 10 + 4 is 14, and the step makes it 15.
#define NEXT() goto* labels[int((++at)->op)]
#define CASE(name)                                                                                                     \
    name:
// After a test comes a jump, taken or skipped at once.
#define TEST(outcome)                                                                                                  \
    do {                                                                                                               \
        at += (outcome) == bool(at->flag) ? at[1].wide + 1 : 1;                                                        \
        NEXT();                                                                                                        \
    } while (false)
// `x` and `y` are the numbers. Whole ones wrap at 32 bits, so they are added up without a sign.
#define ARITHMETIC(name, whole, otherwise)                                                                             \
    CASE(name) {                                                                                                       \
        const Value &left = PLACE(b), &right = RIGHT();                                                                \
        if (left.kind() == Kind::Int && right.kind() == Kind::Int) {                                                   \
            const auto x = uint32_t(left.asInt()), y = uint32_t(right.asInt());                                        \
            PLACE(a) = whole;                                                                                          \
            NEXT();                                                                                                    \
        }                                                                                                              \
        otherwise;                                                                                                     \
        SAVE();                                                                                                        \
        PLACE(a) = operations::arithmetic(Opcode::name, left, right);                                                  \
        NEXT();                                                                                                        \
    }
// Reached when not both sides are Int, so one Float is enough: 1 + 0.5 is 1.5. x and y are copies,
// so the result may go to the register of an operand.
#define FRACTIONS(result)                                                                                              \
    if (left.isNumber() && right.isNumber()) {                                                                         \
        const double x = left.asNumber(), y = right.asNumber();                                                        \
        PLACE(a) = result;                                                                                             \
        NEXT();                                                                                                        \
    }
// With the test at 20 and its jump at 21 holding 5, an outcome equal to `flag` moves `at` by 6 to
// 26, and NEXT() runs 27, the jump's target. Otherwise `at` becomes 21 and 22 runs. Negating by
// `flag` keeps NaN right: "not less" holds for it, though "greater or equal" doesn't.
#define COMPARISON(name, sign, function)                                                                               \
    CASE(name) {                                                                                                       \
        const Value &left = PLACE(a), &right = PLACE(b);                                                               \
        if (left.kind() == Kind::Int && right.kind() == Kind::Int) TEST(left.asInt() sign right.asInt());              \
        if (left.isNumber() && right.isNumber()) TEST(left.asNumber() sign right.asNumber());                          \
        SAVE();                                                                                                        \
        TEST(operations::function(left, right));                                                                       \
    }
// The right side is the number in the instruction itself. `function` is a whole expression here,
// because GreaterInteger has to swap the sides for less().
#define INTEGER_COMPARISON(name, sign, function)                                                                       \
    CASE(name) {                                                                                                       \
        const Value& left = PLACE(a);                                                                                  \
        if (left.kind() == Kind::Int) TEST(left.asInt() sign at->wide);                                                \
        if (left.kind() == Kind::Float) TEST(left.asFloat() sign at->wide);                                            \
        SAVE();                                                                                                        \
        TEST(operations::function);                                                                                    \
    }

// Runs until the entry's frame returns. Each instruction ends by jumping to the next one's code.
Value Execution::run(const Frame* entry) {
    // Indexed by opcode, so the order of OPCODES must be that of Opcode's numbers. An opcode
    // without a CASE below doesn't compile.
    static const void* const labels[] = {
#define X(name) &&name,
        OPCODES(X)
#undef X
    };
    // These copies belong to the current frame and must be loaded again wherever it changes, as
    // Call and Return do.
    Value* registers = frame->registers;
    const Code* code = frame->code;
    const Value* constants = code->constants.data();
    const Instruction* at = frame->next - 1;
    NEXT();

    CASE(Move) {
        PLACE(a) = PLACE(b);
        NEXT();
    }
    CASE(Null) {
        PLACE(a) = {};
        NEXT();
    }
    CASE(Boolean) {
        PLACE(a) = at->wide != 0;
        NEXT();
    }
    CASE(Integer) {
        PLACE(a) = at->wide;
        NEXT();
    }
    CASE(Constant) {
        PLACE(a) = constants[at->wide];
        NEXT();
    }

    // Names
    CASE(GetName) {
        Variable& variable = *code->variables[size_t(at->wide)];
        if (variable.at) PLACE(a) = *variable.at;
        else {
            SAVE();
            PLACE(a) = code->names->get(variable);
        }
        NEXT();
    }
    CASE(SetName) {
        Variable& variable = *code->variables[size_t(at->wide)];
        if (variable.at) *variable.at = PLACE(a);
        else {
            SAVE();
            code->names->set(variable, PLACE(a));
        }
        NEXT();
    }
    CASE(DefineName) {
        code->variables[size_t(at->wide)]->define(PLACE(a));
        NEXT();
    }
    CASE(ShareName) {
        Variable& variable = *code->variables[size_t(at->wide)];
        // The variable goes to the head of `open` without a search, so its register must lie above
        // those already open; otherwise release() would stop too early.
        variable.open(&PLACE(a), open);
        open = &variable;
        NEXT();
    }
    CASE(GetCaptured) {
        // Reading through the cell's `at` spares the code from knowing whether the variable still
        // lives in a register or was detached by release().
        PLACE(a) = *frame->function->cells[size_t(at->wide)]->at;
        NEXT();
    }
    CASE(SetCaptured) {
        *frame->function->cells[size_t(at->wide)]->at = PLACE(a);
        NEXT();
    }
    CASE(Release) {
        // Detaches captured variables while the function goes on, so their registers can serve
        // other variables without changing what closures see.
        release(registers + at->a);
        NEXT();
    }

    // Numbers and texts
    ARITHMETIC(Add, int(x + y), FRACTIONS(x + y))
    ARITHMETIC(Subtract, int(x - y), FRACTIONS(x - y))
    ARITHMETIC(Multiply, int(x * y), FRACTIONS(x * y))
    ARITHMETIC(Divide, double(int(x)) / int(y), FRACTIONS(x / y))
    ARITHMETIC(And, int(x & y), )
    ARITHMETIC(Or, int(x | y), )
    ARITHMETIC(Xor, int(x ^ y), )
    ARITHMETIC(ShiftLeft, int(x << (y & 31)), )
    ARITHMETIC(ShiftRight, int(x) >> (y & 31), )
    ARITHMETIC(ShiftRightZero, int(x >> (y & 31)), )
    CASE(Modulo) {
        const Value &left = PLACE(b), &right = RIGHT();
        const int by = right.kind() == Kind::Int ? int(right.asInt()) : 0; // cut to 32 bits, it may be 0 or -1
        // The result has the sign of the left side: -7 % 3 is -1. A right side of 4294967296 is
        // cut to 0 and so takes the slow way.
        if (left.kind() == Kind::Int && by > 0) {
            PLACE(a) = int(left.asInt()) % by;
            NEXT();
        }
        SAVE();
        PLACE(a) = operations::arithmetic(Opcode::Modulo, left, right);
        NEXT();
    }
    CASE(Negate) {
        SAVE();
        PLACE(a) = operations::negate(PLACE(b));
        NEXT();
    }
    CASE(Complement) {
        SAVE();
        // Flips all bits, since -1 has all of them set: 5 becomes -6.
        PLACE(a) = operations::arithmetic(Opcode::Xor, PLACE(b), -1);
        NEXT();
    }
    CASE(Join) {
        SAVE();
        // The `c` parts stand side by side from register `b` on and are joined in one go.
        PLACE(a) = operations::join({&PLACE(b), at->c});
        NEXT();
    }

    // Tests
    COMPARISON(Less, <, less)
    COMPARISON(LessOrEqual, <=, lessOrEqual)
    INTEGER_COMPARISON(LessInteger, <, less(left, at->wide))
    INTEGER_COMPARISON(GreaterInteger, >, less(at->wide, left))
    CASE(Equal) { TEST(PLACE(a) == PLACE(b)); }
    CASE(EqualConstant) { TEST(PLACE(a) == constants[at->wide]); }
    CASE(True) {
        const Value& value = PLACE(a);
        TEST(value.kind() == Kind::Bool ? value.asBool() : value.to<bool>());
    }
    CASE(IsNull) { TEST(PLACE(a).isNull()); }
    CASE(Is) { TEST(operations::isOfType(PLACE(a), PLACE(b))); }
    CASE(IsCase) { TEST(isOfCase(PLACE(a), PLACE(b))); }
    CASE(IsList) { TEST(PLACE(a).kind() == Kind::List && int(PLACE(a).size()) == at->wide); }
    // Relies on the order of Kind: whatever counts as having fields must come at List or after it.
    CASE(HasFields) { TEST(PLACE(a).kind() >= Kind::List); }

    // Jumps and loops
    CASE(Jump) {
        at += at->wide;
        NEXT();
    }
    CASE(Loop) {
        // Comes before `at` moves, so an error is placed at this instruction.
        CHECK();
        at += at->wide;
        NEXT();
    }
    CASE(RangeStart) {
        // One less than the first number, because RangeNext adds before it compares. In 64 bits
        // even the smallest int has room for that.
        PLACE(a) = int64_t(PLACE(a).to<int>()) - 1;
        registers[at->a + 1] = registers[at->a + 1].to<int>();
        NEXT();
    }
    CASE(RangeNext) {
        // Three registers: the count, the end and the script's variable. From 0 to 3 the count
        // starts at -1, gives 0, 1 and 2, and at 3 goes on past the loop. The variable is a copy,
        // so assigning to it in the body doesn't change the count.
        Value* range = &PLACE(a);
        const int64_t number = range[0].asInt() + 1;
        if (number >= range[1].asInt()) NEXT();
        range[0] = number;
        range[2] = number;
        CHECK();
        at += at->wide;
        NEXT();
    }
    CASE(EachStart) {
        SAVE();
        operations::startEach(&PLACE(a), at->flag);
        NEXT();
    }
    CASE(EachNext) {
        SAVE();
        CHECK();
        if (operations::nextEach(&PLACE(a), at->flag)) at += at->wide;
        NEXT();
    }

    // Fields and entries
    CASE(GetLength) { // a list's, or else a field like any other
        // What isn't a list falls through into GetField, which must stay right below; the
        // instruction therefore carries a site in `c` as well.
        const Value& object = PLACE(b);
        if (object.kind() == Kind::List) {
            PLACE(a) = int(static_cast<ListData*>(object.asReference())->items.size());
            NEXT();
        }
    }
    CASE(GetField) {
        SAVE();
        PLACE(a) = operations::getField(const_cast<Site&>(code->sites[at->c]), PLACE(b));
        NEXT();
    }
    CASE(SetField) {
        SAVE();
        operations::setField(const_cast<Site&>(code->sites[at->c]), PLACE(a), PLACE(b));
        NEXT();
    }
    CASE(GetIndex) {
        if (const Value* entry = entryOf(PLACE(b), PLACE(c))) PLACE(a) = *entry;
        else {
            SAVE();
            PLACE(a) = operations::getIndex(PLACE(b), PLACE(c));
        }
        NEXT();
    }
    CASE(SetIndex) {
        Value* const entry = entryOf(PLACE(a), PLACE(b));
        // A list with `coerce` set goes through setIndex, and so does an index outside the list,
        // for which entryOf() gives null.
        if (entry && !static_cast<ListData*>(PLACE(a).asReference())->coerce) *entry = PLACE(c);
        else {
            SAVE();
            operations::setIndex(PLACE(a), PLACE(b), PLACE(c));
        }
        NEXT();
    }

    // Calls
    CASE(CallMethod) {
        SAVE();
        // The closure now stands in register `a` with its `b` arguments behind it, and Call reads
        // both operands in the same way.
        if (callMethod(&PLACE(a), at->b, const_cast<Site&>(code->sites[at->c]))) goto Call;
        NEXT();
    }
    CASE(Call) {
        SAVE();
        Value* place = &PLACE(a);
        if (!isClosure(*place)) {
            callOther(place, at->b);
            NEXT();
        }
        enter(place, at->b);
        // From here on the callee runs in this same loop, so calls between scripts don't deepen
        // the C++ stack.
        registers = frame->registers;
        code = frame->code;
        constants = code->constants.data();
        at = frame->next - 1;
        // Checked on entry, as recursion may go on for ever without a Loop. `at` is still one
        // before the callee's first instruction, so SAVE() leaves frame->next as it was.
        CHECK();
        NEXT();
    }
    CASE(New) {
        SAVE();
        Value* place = &PLACE(a);
        *place = operations::create(*place, Arguments(place + 1, at->b));
        NEXT();
    }
    CASE(Return) {
        // Has to be known before leave(), which changes `frame`.
        const bool isLast = frame == entry;
        {                                                         // a computed jump out of here wouldn't end the value
            Value result = open ? PLACE(a) : std::move(PLACE(a)); // functions may have captured it
            leave();
            // `registers` still belongs to the frame just left, so -1 is where the function stood.
            // A calling script finds the result there; for a call from C++ the register is only
            // emptied.
            registers[-1] = {};
            if (isLast) return result;
            registers[-1] = std::move(result);
        }
        registers = frame->registers;
        code = frame->code;
        constants = code->constants.data();
        // The caller's SAVE() stored the instruction after its call, so this points to the call
        // itself and NEXT() moves past it.
        at = frame->next - 1;
        NEXT();
    }
    CASE(Throw) {
        SAVE();
        // call() catches this, adds the place and lets recover() search, so a throw in a script
        // takes the same way as an error from C++.
        throw Error(PLACE(a));
    }

    // What literals make
    CASE(Closure) {
        PLACE(a) = makeClosure(*code->functions[size_t(at->wide)], registers, *frame->function);
        NEXT();
    }
    CASE(NewList) {
        PLACE(a) = MadeList::make();
        NEXT();
    }
    CASE(NewMap) {
        PLACE(a) = MadeMap::make();
        NEXT();
    }
    CASE(NewRecord) {
        PLACE(a) = MadeRecord::make();
        static_cast<Record*>(PLACE(a).asReference())->entries.reserve(size_t(at->wide));
        NEXT();
    }
    CASE(Push) {
        // The cast isn't checked: the code must have put a list into `a`, as NewList does.
        static_cast<ListData*>(PLACE(a).asReference())->items.push_back(PLACE(b));
        NEXT();
    }
    CASE(Parameter) {
        // Here too the cast relies on the code: `b` must hold an enum value by now, which a passed
        // IsCase for a case with arguments ensures.
        const auto& arguments = static_cast<EnumValue*>(PLACE(b).asReference())->arguments;
        PLACE(a) = at->c < arguments.size() ? arguments[at->c] : Value(); // a pattern may name more than there are
        NEXT();
    }
}

} // namespace interpreter
