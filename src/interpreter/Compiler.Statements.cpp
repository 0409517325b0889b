// The part of the compiler that knows statements: blocks, loops, patterns, declarations.
#include "interpreter/Compiler.hpp"
#include "interpreter/Enums.hpp"

#include <algorithm>

namespace interpreter {

// What is declared in the part ends with it. Returns the first register that a function captured there, or -1.
int Compiler::scope(const Part& part) {
    const size_t known = level->locals.size();
    const int free = level->free;
    ++level->blocks;
    part();
    --level->blocks;
    const auto own = level->locals.begin() + ptrdiff_t(known);
    const auto captured = std::find_if(own, level->locals.end(), [](const Local& local) { return local.captured; });
    const int first = captured == level->locals.end() ? -1 : captured->place;
    if (first >= 0) emit(Opcode::Release, first);
    level->locals.resize(known, {{}, 0});
    // The part's registers are free again from here, so a result that must outlive it goes to a
    // register taken before scope() is called.
    level->free = free;
    return first;
}

void Compiler::body(const Node& node, int place) {
    scope([&] { into(node, place); });
}

void Compiler::code(const Variables& variables, int place) {
    for (const auto& [name, value] : variables.list) {
        // The value is compiled before the name is declared, so in `var x = x + 1` the right side
        // still means an earlier x. Without a value the register is set to null, since other code
        // may have left something in it.
        const int own = take();
        if (value) into(*value, own);
        else emit(Opcode::Null, own);
        if (isTop()) declareName(name, own);
        else declare(name, own);
    }
    if (place != nowhere) emit(Opcode::Null, place);
}

void Compiler::code(const Block& block, int place) {
    if (place != nowhere) emit(Opcode::Null, place);
    // The script's own block, known by its address, opens no scope, so its variables stay until
    // the end of the script's code.
    if (&block != script->as<Block>()) return void(scope([&] { run(block.lines, place); }));
    // A script's functions are there before its first line runs.
    Nodes lines = block.lines;
    const auto isFunction = [](const Node* line) {
        const FunctionLiteral* function = line->as<FunctionLiteral>();
        return function && !function->name.empty();
    };
    // Both groups keep their order: `a; function f; b; function g` runs as f, g, a, b, and b gives
    // the value. If there are functions alone, `others` is empty and the null from above stays.
    const auto others = std::ranges::stable_partition(lines, isFunction);
    run(Nodes(lines.begin(), others.begin()), nowhere);
    run(Nodes(others.begin(), others.end()), place);
}

void Compiler::run(const Nodes& lines, int place) {
    for (const Node* line : lines) into(*line, line == lines.back() ? place : nowhere);
}

void Compiler::code(const Conditional& conditional, int place) {
    Jumps otherwise;
    branch(*conditional.condition, false, otherwise);
    body(*conditional.then, place);
    // No jump over the other side is needed when there is none and nobody wants the value; a
    // wanted value must become null where the condition fails.
    if (!conditional.otherwise && place == nowhere) return land(otherwise);
    const Jumps end{jump()};
    land(otherwise);
    if (conditional.otherwise) body(*conditional.otherwise, place);
    else emit(Opcode::Null, place);
    land(end);
}

// --- Loops ---

void Compiler::code(const While& all, int place) {
    loop(all, [&] { run(*all.body); });
    if (place != nowhere) emit(Opcode::Null, place);
}

void Compiler::code(const For& all, int place) {
    loop(all, [&] { run(*all.body); });
    if (place != nowhere) emit(Opcode::Null, place);
}

void Compiler::loop(const While& all, const Part& part) {
    Loop marks;
    level->loops.push_back(&marks);
    const size_t start = here();
    if (!all.bodyFirst) branch(*all.condition, false, marks.breaks);
    const int captured = scope([&] {
        part();
        land(marks.continues);
    });
    // A do-while tests after the scope has ended, so its condition can't see variables of the
    // body; `continue` lands before that and still meets the test.
    if (all.bodyFirst) branch(*all.condition, false, marks.breaks);
    jumpBack(emitWide(Opcode::Loop, 0), start);
    land(marks.breaks);
    // A break jumps past the Release that scope() put at the end of the round, so it is repeated
    // where the breaks land; a continue lands ahead of it and needs no copy.
    if (captured >= 0) emit(Opcode::Release, captured);
    level->loops.pop_back();
}

void Compiler::loop(const For& all, const Part& part) {
    Loop marks;
    const Binary* range = all.source->as<Binary>();
    const bool isRange = range && range->op == Operator::Range && all.key.empty();
    // In `for (i in 0...3)` the registers start with 0 and 3, followed by the one for i. Otherwise
    // `first` has the source, first + 3 the key or, without one, the value, and first + 4 the
    // value beside a key. A range with a key takes the second way and fails when its source is
    // compiled.
    const int first = take(isRange ? 3 : 5);
    if (isRange) {
        into(*range->left, first);
        into(*range->right, first + 1);
        emit(Opcode::RangeStart, first);
    } else {
        into(*all.source, first);
        emit(Opcode::EachStart, first, 0, 0, !all.key.empty());
    }
    level->loops.push_back(&marks);
    // Enters at the Next instruction below, which decides on the first round as on the others, so
    // an empty source never runs the body.
    const Jumps toNext{jump()};
    const size_t start = here();
    const int captured = scope([&] {
        if (!all.key.empty()) declare(all.key, first + 3);
        declare(all.value, first + (isRange ? 2 : all.key.empty() ? 3 : 4));
        part();
        land(marks.continues);
    });
    land(toNext);
    jumpBack(emitWide(isRange ? Opcode::RangeNext : Opcode::EachNext, first, 0, !all.key.empty()), start);
    land(marks.breaks);
    if (captured >= 0) emit(Opcode::Release, captured);
    level->loops.pop_back();
}

void Compiler::code(const Break&, int) {
    // Loops belong to the level of one function, so a break in a function inside a loop finds none
    // of its own and fails.
    if (level->loops.empty()) fail("break belongs into a loop");
    level->loops.back()->breaks.push_back(jump());
}

void Compiler::code(const Continue&, int) {
    if (level->loops.empty()) fail("continue belongs into a loop");
    level->loops.back()->continues.push_back(jump());
}

// --- Leaving ---

void Compiler::code(const Return& result, int) {
    const auto* either = result.value ? result.value->as<Conditional>() : nullptr;
    // The recursion also takes apart chains: `return if (a) x else if (b) y else z` becomes three
    // returns, with no shared register or jump to a common end. Without an else the condition goes
    // through operand(), which gives null when it fails.
    if (either && either->otherwise) { // each side returns by itself
        Jumps otherwise;
        branch(*either->condition, false, otherwise);
        scope([&] { code(Return{either->then}, nowhere); });
        land(otherwise);
        scope([&] { code(Return{either->otherwise}, nowhere); });
    } else if (result.value) emit(Opcode::Return, operand(*result.value));
    else {
        const int null = take();
        emit(Opcode::Null, null);
        emit(Opcode::Return, null);
    }
}

void Compiler::code(const Throw& thrown, int) { emit(Opcode::Throw, operand(*thrown.value)); }

void Compiler::code(const Try& attempt, int place) {
    const int thrown = take();
    const auto start = uint32_t(here());
    body(*attempt.body, place);
    const auto end = uint32_t(here());
    Jumps done{jump()};
    // The body is compiled first, so a try inside it has its entry ahead of this one. The range
    // ends before the catches: what they throw, or the rethrow below, lies outside it.
    level->code->handlers.push_back({start, end, uint32_t(here()), uint16_t(thrown)});
    for (const Catch& handler : attempt.catches) {
        Jumps next;
        scope([&] {
            int caught = thrown;
            const Name* name = handler.type ? handler.type->as<Name>() : nullptr;
            const Field* path = handler.type ? handler.type->as<Field>() : nullptr;
            // `haxe.Exception` counts by its last part, "Exception"; a catch without a type takes
            // everything, like Dynamic.
            const std::string_view type = name ? name->text : path ? path->name : "Dynamic";
            if (type == "Exception") { // whatever was thrown, in the form that has a message
                // New expects the class in the first register and the arguments behind it, and
                // leaves the object in the first, as in code(const New&).
                caught = take(2);
                load(Class::byName("haxe.Exception"), caught);
                move(caught + 1, thrown);
                emit(Opcode::New, caught, 1);
            } else if (type != "Dynamic" && type != "Any")
                test(Opcode::Is, thrown, operand(*handler.type), false, next);
            declare(handler.name, caught);
            into(*handler.body, place);
        });
        done.push_back(jump());
        land(next);
    }
    emit(Opcode::Throw, thrown);
    land(done);
}

// --- Switch ---

void Compiler::code(const Switch& cases, int place) {
    const int subject = take();
    // The subject gets a register of its own even if it is a variable, so a guard that assigns to
    // that variable doesn't alter what later cases compare.
    into(*cases.subject, subject);
    const Case* otherwise = nullptr;
    Jumps done;
    for (const Case& one : cases.cases) {
        if (one.patterns.empty()) {
            // The default is compiled after the other cases, wherever it stands among them.
            otherwise = &one;
            continue;
        }
        Jumps misses;
        scope([&] {
            match(one, subject, misses);
            if (one.guard) branch(*one.guard, false, misses);
            into(*one.body, place);
        });
        done.push_back(jump());
        land(misses);
    }
    if (otherwise) body(*otherwise->body, place);
    else if (place != nowhere) emit(Opcode::Null, place);
    land(done);
}

void Compiler::match(const Case& one, int subject, Jumps& misses) {
    Jumps matched;
    for (const Node* pattern : one.patterns) {
        // With the patterns 1, 2 and 3, a miss on 1 or 2 goes to the next alternative and a miss
        // on 3 leaves the case; a hit on 1 or 2 jumps past the rest.
        if (pattern == one.patterns.back()) {
            match(*pattern, subject, misses);
            break;
        }
        Jumps next;
        match(*pattern, subject, next);
        matched.push_back(jump());
        land(next);
    }
    land(matched);
}

// Goes on when the subject fits, with the pattern's names declared; else jumps.
void Compiler::match(const Node& pattern, int subject, Jumps& misses) {
    checkStack();
    if (const auto* name = pattern.as<Name>(); name && isCapture(name->text)) {
        if (name->text == "_") return;
        const Local* known = local(*level, name->text); // another alternative of the same case may have it
        move(known && known->place > subject ? known->place : declare(name->text, take()), subject);
    } else if (const auto* named = pattern.as<Assign>()) {
        match(*named->value, subject, misses);
        match(*named->target, subject, misses);
    } else if (const auto* asked = pattern.as<Pair>()) { // the call gets the subject as `_`
        // Taken outside the scope: `_` ends with it, while the outcome is still matched
        // afterwards.
        const int outcome = take();
        scope([&] {
            declare("_", subject);
            into(*asked->key, outcome);
        });
        match(*asked->value, outcome, misses);
    } else if (const auto* either = pattern.as<Binary>(); either && either->op == Operator::Or) {
        match({{either->left, either->right}, nullptr, nullptr}, subject, misses);
    } else if (const auto* list = pattern.as<ListLiteral>()) {
        // The expected length goes into this test, ahead of the reads by index. Below, `item`
        // first holds the index i and then the element found there.
        testWide(Opcode::IsList, subject, int64_t(list->items.size()), false, misses);
        for (size_t i = 0; i < list->items.size(); ++i) {
            const int item = take();
            load(int(i), item);
            emit(Opcode::GetIndex, item, subject, item);
            match(*list->items[i], item, misses);
        }
    } else if (const auto* record = pattern.as<RecordLiteral>()) {
        test(Opcode::HasFields, subject, 0, false, misses);
        for (const auto& [field, value] : record->fields) {
            const int item = take();
            emit(Opcode::GetField, item, subject, site(field.asString()));
            match(*value, item, misses);
        }
    } else if (const auto* made = pattern.as<Call>()) {
        test(Opcode::IsCase, subject, operand(*made->callee), false, misses);
        for (size_t i = 0; i < made->arguments.size(); ++i) {
            const int item = take();
            emit(Opcode::Parameter, item, subject, int(i));
            match(*made->arguments[i], item, misses);
        }
    } else if (const auto* literal = pattern.as<Literal>())
        testWide(Opcode::EqualConstant, subject, constant(literal->value), false, misses);
    else test(Opcode::Equal, subject, operand(pattern), false, misses);
}

// In a pattern small names capture; large ones, and the cases of the script's own enums, are compared.
bool Compiler::isCapture(std::string_view name) const {
    const Variable* known = names->find(name);
    return !(name[0] >= 'A' && name[0] <= 'Z') && !(known && isEnumCase(*known->at));
}

// --- Declarations ---

// A class that isn't there is no error yet: many are imported for the sake of annotations.
void Compiler::code(const Import& import, int place) {
    if (place != nowhere) emit(Opcode::Null, place);
    if (import.name == "*") {
        for (const Class* type : Class::all()) {
            const size_t dot = type->name.rfind('.');
            // `import flixel.*` takes flixel.FlxSprite but not flixel.util.FlxColor, whose part
            // before the last dot is flixel.util.
            if (dot != std::string::npos && std::string_view(type->name).substr(0, dot) == import.path)
                names->define(type->name.substr(dot + 1), type);
        }
        return;
    }
    if (const Class* type = Class::byName(import.path)) return names->define(import.name, type);
    // Else it may be a static field of a class, or a class that Haxe keeps in the file of another one.
    const size_t dot = import.path.rfind('.');
    const Class* type = dot == std::string::npos ? nullptr : Class::byName(import.path.substr(0, dot));
    if (!type) return;
    // For a.b.C.D, `last` is D and `folder` is "a.b.", so the class a.b.D is tried before the
    // field D of a.b.C. For C.D there is no earlier dot: npos + 1 is 0, the folder is empty and
    // the class is plain D.
    const std::string last = import.path.substr(dot + 1),
                      folder = import.path.substr(0, import.path.rfind('.', dot - 1) + 1);
    const Class* neighbour = Class::byName(folder + last);
    names->define(import.name, neighbour ? Value(neighbour) : Value(type).get(last));
}

void Compiler::code(const Using& use, int place) {
    if (place != nowhere) emit(Opcode::Null, place);
    const Class* type = Class::byName(use.path);
    if (!type) fail("There is no class " + use.path);
    auto& extensions = names->extensions;
    if (std::ranges::find(extensions, type) == extensions.end()) extensions.push_back(type);
}

void Compiler::code(const Enum& list, int place) {
    if (place != nowhere) emit(Opcode::Null, place);
    const Class& type = makeEnum(list.name, list.cases);
    names->define(list.name, &type);
    // The names are defined while compiling, so isCapture() knows the cases in patterns that are
    // compiled after this line.
    for (const auto& [name, arguments] : list.cases) names->define(name, Value(&type).get(name));
}

} // namespace interpreter
