#pragma once

#include "interpreter/Names.hpp"

// What the compiler makes of a function: instructions on numbered registers. Registers 0… hold the parameters, then
// the variables and what is computed in between.
namespace interpreter {

// In the comments: r is a register, k a constant. A test is followed by a Jump, taken when the outcome equals `flag`.
// clang-format off
#define OPCODES(X)                                                                                                    \
    X(Move)                          /* r[a] = r[b] */                                                                \
    X(Null)                          /* r[a] = null */                                                                \
    X(Boolean)                       /* r[a] = wide != 0 */                                                           \
    X(Integer)                       /* r[a] = wide */                                                                \
    X(Constant)                      /* r[a] = k[wide] */                                                             \
    X(GetName)                       /* r[a] = the script's name number `wide` */                                     \
    X(SetName)                       /* the other way */                                                              \
    X(DefineName)                    /* the same for a declaration: it makes the name the script's own */             \
    X(ShareName)                     /* the same, and until this code ends the name's value lives in r[a] */          \
    X(GetCaptured)                   /* r[a] = variable `wide` of the functions around */                             \
    X(SetCaptured)                   /* the other way */                                                              \
    X(Release)                       /* the variables from r[a] on end; functions that captured them keep them */     \
    X(Add) X(Subtract) X(Multiply)   /* r[a] = r[b] … r[c], or with `flag` k[c] */                                    \
    X(Divide) X(Modulo)              /* the same */                                                                   \
    X(And) X(Or) X(Xor)              /* the same */                                                                   \
    X(ShiftLeft) X(ShiftRight)       /* the same */                                                                   \
    X(ShiftRightZero)                /* the same */                                                                   \
    X(Negate) X(Complement)          /* r[a] = … r[b] */                                                              \
    X(Join)                          /* r[a] = the texts of r[b] and the c - 1 after it */                            \
    X(Less) X(LessOrEqual) X(Equal)  /* test r[a] … r[b] */                                                           \
    X(LessInteger) X(GreaterInteger) /* test r[a] … wide */                                                           \
    X(EqualConstant)                 /* test r[a] == k[wide] */                                                       \
    X(True) X(IsNull)                /* test r[a] */                                                                  \
    X(Is)                            /* test whether r[a] is of type r[b] */                                          \
    X(IsCase)                        /* test whether r[a] was made by the enum case r[b] */                           \
    X(IsList)                        /* test whether r[a] is a list of `wide` items */                                \
    X(HasFields)                     /* test whether r[a] has fields: it's neither null nor a plain value */          \
    X(Jump)                          /* by wide */                                                                    \
    X(Loop)                          /* the same, backwards; counts the steps of scripts that never end */            \
    X(RangeStart)                    /* r[a] and r[a + 1] become integers, r[a] one before the first */               \
    X(RangeNext)                     /* r[a + 2] = ++r[a], then a jump by wide; at the end neither */                 \
    X(EachStart)                     /* r[a] becomes something to walk, r[a + 1] its position */                      \
    X(EachNext)                      /* r[a + 3] = the next item, or with `flag` key and item; then a jump by wide */ \
    X(GetField)                      /* r[a] = r[b].site[c] */                                                        \
    X(GetLength)                     /* the same for the name length */                                               \
    X(SetField)                      /* r[a].site[c] = r[b] */                                                        \
    X(GetIndex)                      /* r[a] = r[b][r[c]] */                                                          \
    X(SetIndex)                      /* r[a][r[b]] = r[c] */                                                          \
    X(Call)                          /* r[a] = r[a](the b registers after it) */                                      \
    X(CallMethod)                    /* r[a] = r[a].site[c](the b registers after it) */                              \
    X(New)                           /* r[a] = new r[a](the b registers after it) */                                  \
    X(Return) X(Throw)               /* r[a] */                                                                       \
    X(Closure)                       /* r[a] = function `wide`, with the variables it captures */                     \
    X(NewList) X(NewMap)             /* r[a] = an empty one */                                                        \
    X(NewRecord)                     /* r[a] = a record with room for `wide` fields */                                \
    X(Push)                          /* r[a].push(r[b]) */                                                            \
    X(Parameter)                     /* r[a] = argument c of the enum value r[b] */
// clang-format on

enum class Opcode : uint8_t {
#define X(name) name,
    OPCODES(X)
#undef X
};

struct Instruction {
    Opcode op;
    uint8_t flag;
    uint16_t a;
    union {
        struct {
            uint16_t b, c;
        };
        int32_t wide;
    };
};

// A place in the code where a member is named. It remembers what the name meant for the last type met there.
class Site {
public:
    explicit Site(Value name)
        : name(std::move(name)) {}
    // Null when the value's class doesn't list the name.
    const Member* find(const Value& object) {
        const Counted* const held = object.asReference();
        const void* which = nullptr; // of the kind: an object's type in C++, or the class itself
        if (object.kind() == Kind::Object) which = &typeid(*held);
        else if (object.kind() == Kind::Class) which = held;
        if (type != which || kind != object.kind()) {
            member = object.member(name.asString());
            type = which;
            kind = object.kind();
        }
        return member;
    }

    // Null when the record hasn't it.
    Value* find(Record& record) { return record.entries.find(name, place); }

    const Value name;

private:
    size_t place = 0; // in the last record
    Kind kind = Kind::Null;
    const void* type = nullptr;
    const Member* member = nullptr;
};

class Code : public Counted {
public:
    struct Capture {
        bool fromRegister; // of the function around, else one of its own captures
        uint16_t index;
    };
    struct Handler { // code from start to before end: what it throws goes into a register and on to target
        uint32_t start, end, target;
        uint16_t place;
    };

    int lineOf(const Instruction* next) const {
        return lines[size_t(std::max<ptrdiff_t>(next - 1 - instructions.data(), 0))];
    }

    std::string name;
    std::shared_ptr<const std::string> file;
    Ref<Names> names;
    uint16_t parameters = 0, registers = 0;
    bool rest = false;
    std::vector<Instruction> instructions;
    std::vector<int> lines; // of each instruction
    std::vector<Value> constants;
    std::vector<Variable*> variables;
    std::vector<Site> sites;
    std::vector<Capture> captures;
    std::vector<Handler> handlers; // inner ones first
    std::vector<Ref<Code>> functions;
};

} // namespace interpreter
