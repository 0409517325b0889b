#pragma once

#include "interpreter/Budget.hpp"
#include "interpreter/Closure.hpp"
#include "interpreter/Source.hpp"

#include <memory>

namespace interpreter {

// Runs the code of all scripts, on one stack of registers. A script's function that calls another one only gets a new
// frame; when C++ code calls back into a script, execution begins anew above what runs.
class Execution {
public:
    static Execution& get();

    Value call(const Ref<Closure>& function, Arguments arguments);
    bool isRunning() const { return frame != frames.get(); }
    // Where the innermost script is: file and line.
    std::string place() const;
    // Empties what a script knew, as soon as none of its functions runs.
    void end(const Ref<Names>& names);

private:
    struct Frame {
        Value* registers;
        const Code* code;
        Closure* function;
        const Instruction* next; // as of the last instruction that could fail
    };
    // Not even a script's own catch stops it.
    class Exhausted : public ScriptError {
        using ScriptError::ScriptError;
    };

    Execution();
    Value run(const Frame* entry);
    bool recover(const Frame* entry, ScriptError& error);
    void enter(Value* function, size_t given);
    void leave();
    void gather(Value* registers, size_t given, const Code& code);
    Ref<Shared> capture(Value* place);
    void release(const Value* from);
    Value makeClosure(const Code& code, Value* registers, const Closure& function);
    bool callMethod(Value* place, size_t count, Site& site);
    void callOther(Value* place, size_t count); // what isn't a function of a script
    [[noreturn]] void stop() const { throw Exhausted(Budget::problem(), place()); }
    void finish();

    static constexpr size_t stackSize = 200'000, mostFrames = 10'000;
    std::unique_ptr<Value[], decltype(&std::free)> stack;
    std::unique_ptr<Frame[]> frames;
    Frame* frame;     // the one that runs; the first holds nothing
    Ref<Shared> open; // shared variables that live in registers, the latest first
    std::vector<Ref<Names>> ending;
};

} // namespace interpreter
