/*
 * Turns a syntax tree into instructions for a register machine, function by function. compile()
 * opens a Level with its own registers, locals and code, linked to the level around it, so that
 * names can be sought outwards. into() puts a node's value into a given register, operand() says
 * in which register a value lies, and branch() turns a condition into jumps. Jumps are collected
 * in lists while their targets are unknown, and land() fills them in. Registers are handed out as
 * from a stack: take() raises `free`, and it is set back once temporaries are done with.
 */
#include "interpreter/Compiler.hpp"

#include <algorithm>

namespace interpreter {

Compiler::Compiler(const Source& source, Ref<Names> names)
    : source(source)
    , names(std::move(names))
    , file(std::make_shared<const std::string>(source.name)) {}

Ref<Code> Compiler::program(const Tree& tree) {
    FunctionLiteral whole{};
    whole.isArrow = true;
    // `script` points into the tree, so the tree must outlive the compiling. As an arrow function,
    // the whole script returns its value.
    whole.body = script = &tree.back();
    return compile(whole);
}

Ref<Code> Compiler::compile(const FunctionLiteral& function) {
    Level inner{level, new Code};
    Code& made = *inner.code;
    made.name = function.name;
    made.file = file;
    made.names = names;
    made.parameters = uint16_t(function.parameters.size());
    made.rest = function.rest;
    level = &inner;
    // Parameters go first, so number i lies in register i; the null tests below rely on that. As
    // they are all declared by then, a fallback may refer to other parameters.
    for (const Parameter& parameter : function.parameters) declare(parameter.name, take());
    for (size_t i = 0; i < function.parameters.size(); ++i) {
        if (!function.parameters[i].fallback) continue;
        Jumps given;
        // The test is for null, so a null passed on purpose gets the fallback, too.
        test(Opcode::IsNull, int(i), 0, false, given);
        into(*function.parameters[i].fallback, int(i));
        land(given);
    }
    if (function.isArrow) emit(Opcode::Return, operand(*function.body));
    else {
        run(*function.body);
        code(Return{nullptr}, nowhere);
    }
    level = inner.outer;
    return inner.code;
}

// --- Values ---

void Compiler::into(const Node& node, int place) {
    checkStack();
    // Instructions take their line from `line`; it is set back afterwards so that what the parent
    // still emits counts for the parent's line.
    const int free = level->free, outer = std::exchange(line, node.line);
    std::visit([&](const auto& what) { code(what, place); }, node.what);
    line = outer;
    // Gives back temporary registers but keeps those of variables declared by the node: with
    // `free` at 5, a `var x` in register 5 leaves it at 6, a plain expression at 5.
    level->free = std::max(free, level->locals.empty() ? 0 : level->locals.back().place + 1);
}

// The register that holds a value: a variable's own, unless `later` could change it before it is used.
int Compiler::operand(const Node& node, const Node* later) {
    // In `x + x++` x must be copied first, which is what differing `effects` numbers lead to; with
    // equal ones the variable's own register is returned. Callers may read that register but
    // mustn't write to it, as that would change the variable.
    if (const Name* name = node.as<Name>(); name && (!later || later->effects == node.effects))
        if (const Local* known = local(*level, name->text)) return known->place;
    const int place = take();
    into(node, place);
    return place;
}

void Compiler::code(const Literal& literal, int place) {
    if (place != nowhere) load(literal.value, place);
}

void Compiler::code(const Name& name, int place) {
    if (const Local* known = local(*level, name.text)) return move(place, known->place);
    const int index = capture(*level, name.text);
    if (index >= 0) emitWide(Opcode::GetCaptured, placeFor(place), index);
    else emitWide(Opcode::GetName, placeFor(place), variable(name.text));
}

// In a?.b.c() all that follows is left out when a is null.
template <class Link> void Compiler::chain(const Link& link, int place) {
    Jumps nulls;
    const int result = placeFor(place);
    // `result` is filled either way: by access() when the chain runs through, or by the Null that
    // the null tests in it jump to.
    access(link, result, nulls);
    if (nulls.empty()) return;
    const Jumps end{jump()};
    land(nulls);
    emit(Opcode::Null, result);
    land(end);
}

void Compiler::access(const Field& field, int place, Jumps& nulls) {
    // A path that names a class is loaded as a value at once, so packages need no object of their
    // own.
    if (const Class* type = classAt(field)) return load(type, place);
    const int from = object(*field.object, nulls);
    if (field.optional) test(Opcode::IsNull, from, 0, true, nulls);
    emit(field.name == "length" ? Opcode::GetLength : Opcode::GetField, place, from, site(field.name));
}

void Compiler::access(const Index& index, int place, Jumps& nulls) {
    const int from = object(*index.object, nulls);
    emit(Opcode::GetIndex, place, from, operand(*index.key));
}

void Compiler::access(const Call& call, int place, Jumps& nulls) {
    const int base = callBase(place);
    const Field* method = call.callee->as<Field>();
    if (method && !classAt(*method)) {
        // The instruction names just the base and a count, so the arguments must lie right behind
        // the base: with base 6, two arguments go to 7 and 8. That is why objectInto() gives back
        // its temporaries. The result replaces the base.
        objectInto(*method->object, base, nulls);
        if (method->optional) test(Opcode::IsNull, base, 0, true, nulls);
        arguments(call.arguments);
        emit(Opcode::CallMethod, base, int(call.arguments.size()), site(method->name));
    } else {
        into(*call.callee, base);
        arguments(call.arguments);
        emit(Opcode::Call, base, int(call.arguments.size()));
    }
    move(place, base);
}

int Compiler::object(const Node& node, Jumps& nulls) {
    if (node.as<Name>()) return operand(node);
    const int place = take();
    objectInto(node, place, nulls);
    return place;
}

void Compiler::objectInto(const Node& node, int place, Jumps& nulls) {
    checkStack();
    const int free = level->free;
    // Passing `nulls` down, instead of going through into(), lets the null test on a in a?.b.c()
    // jump past the call as well.
    if (const auto* field = node.as<Field>()) access(*field, place, nulls);
    else if (const auto* index = node.as<Index>()) access(*index, place, nulls);
    else if (const auto* call = node.as<Call>()) access(*call, place, nulls);
    else return into(node, place);
    level->free = free;
}

void Compiler::code(const New& creation, int place) {
    const int base = callBase(place);
    into(*creation.type, base);
    arguments(creation.arguments);
    emit(Opcode::New, base, int(creation.arguments.size()));
    move(place, base);
}

void Compiler::arguments(const Nodes& list) {
    // The registers are taken in one piece before a value is compiled, so temporaries of the
    // arguments lie above them and the arguments stay side by side.
    const int first = take(int(list.size()));
    for (size_t i = 0; i < list.size(); ++i) into(*list[i], first + int(i));
}

void Compiler::code(const Unary& unary, int place) {
    if (unary.op == Operator::Not) {
        Jumps yes;
        branch(*unary.operand, false, yes);
        return truth(yes, placeFor(place));
    }
    const Opcode op = unary.op == Operator::Negate ? Opcode::Negate : Opcode::Complement;
    const int from = operand(*unary.operand);
    emit(op, placeFor(place), from);
}

void Compiler::code(const Binary& binary, int place) {
    if (binary.op == Operator::Range) fail("a...b belongs into a for loop");
    // Relies on the order of Operator: up to ShiftRightZero stand the operators that arithmetic()
    // can turn into an opcode.
    if (binary.op <= Operator::ShiftRightZero) {
        if (join(binary, place)) return;
        const int left = operand(*binary.left, binary.right);
        return arithmetic(binary.op, placeFor(place), left, *binary.right);
    }
    const int result = placeFor(place);
    Jumps end, yes;
    if (binary.op != Operator::IfNull) {
        branch(binary, true, yes);
        return truth(yes, result);
    }
    into(*binary.left, result);
    test(Opcode::IsNull, result, 0, false, end);
    into(*binary.right, result);
    land(end);
}

// The outcome of a condition as a value: false here, true where the jumps go.
void Compiler::truth(const Jumps& yes, int place) {
    emitWide(Opcode::Boolean, place, false);
    const Jumps end{jump()};
    land(yes);
    emitWide(Opcode::Boolean, place, true);
    land(end);
}

void Compiler::arithmetic(Operator op, int place, int left, const Node& right) {
    const Literal* literal = right.as<Literal>();
    const int other = literal ? constant(literal->value) : operand(right);
    // Opcode and Operator must list the arithmetic in the same order: the distance from Add is
    // carried over. The flag tells that `other` is an index into the constants, not a register.
    emit(Opcode(int(Opcode::Add) + int(op) - int(Operator::Add)), place, left, other, bool(literal));
}

// A sum that is a text from its first or second part on: joined in one go.
bool Compiler::join(const Binary& binary, int place) {
    if (binary.op != Operator::Add) return false;
    const bool known = &binary == noText;
    // In a + b + c + d the left side a + b + c has the same first two parts, so it needs no second
    // look. Marking it lets the nested sums pass straight through, and a long sum is taken apart
    // once.
    noText = binary.left->as<Binary>(); // unless there is a text: it begins with the same parts
    if (known) return false;
    Nodes parts;
    const Binary* sum = &binary;
    for (; sum && sum->op == Operator::Add; sum = parts.back()->as<Binary>()) {
        if (!parts.empty()) parts.pop_back();
        // Right before left, so parts.back() is the leftmost part found and gets split next; a + b
        // + c ends up as c, b, a.
        parts.insert(parts.end(), {sum->right, sum->left});
    }
    const auto isText = [](const Node* part) { return part->as<Literal>() && part->as<Literal>()->value.isString(); };
    // Later texts don't count: 1 + 2 + "a" is 3 and then "3a", while joining the parts would give
    // "12a".
    if (parts.size() < 2 || (!isText(parts.back()) && !isText(parts[parts.size() - 2]))) return false;
    noText = nullptr;
    const int count = int(parts.size()), first = take(count);
    for (int i = 0; i < count; ++i) into(*parts[size_t(count - 1 - i)], first + i);
    emit(Opcode::Join, placeFor(place), first, count);
    return true;
}

// --- Conditions ---

// Jumps when the node's truth is `when`, else goes on.
void Compiler::branch(const Node& node, bool when, Jumps& jumps) {
    checkStack();
    const int free = level->free;
    const Unary* unary = node.as<Unary>();
    const Binary* binary = node.as<Binary>();
    const Literal* literal = node.as<Literal>();
    // A `!` costs no instruction; it turns the wanted truth round.
    if (unary && unary->op == Operator::Not) branch(*unary->operand, !when, jumps);
    else if (binary && binary->op >= Operator::Equal && binary->op != Operator::IfNull) branch(*binary, when, jumps);
    else if (literal && literal->value.kind() == Kind::Bool) {
        // A constant condition needs no test: `while (true)` asks for a jump when false and gets
        // none.
        if (literal->value.asBool() == when) jumps.push_back(jump());
    } else test(Opcode::True, operand(node), 0, when, jumps);
    level->free = std::max(free, level->locals.empty() ? 0 : level->locals.back().place + 1);
}

void Compiler::branch(const Binary& binary, bool when, Jumps& jumps) {
    if (binary.op != Operator::Both && binary.op != Operator::Either) return compare(binary, when, jumps);
    const bool decides = binary.op == Operator::Either; // the truth of the left side that settles it
    Jumps settled;
    // For `a || b` with `when` false, a true left side settles it and jumps past b to the code
    // that goes on. For `a && b`, a false left side goes straight to `jumps`, and `settled` stays
    // empty.
    branch(*binary.left, decides, decides == when ? jumps : settled);
    branch(*binary.right, when, jumps);
    land(settled);
}

void Compiler::compare(const Binary& binary, bool when, Jumps& jumps) {
    const int left = operand(*binary.left, binary.right);
    const Literal* literal = binary.right->as<Literal>();
    const bool isInteger = literal && literal->value.kind() == Kind::Int;
    if (binary.op == Operator::NotEqual) when = !when;
    switch (binary.op) {
    case Operator::Equal:
    case Operator::NotEqual:
        if (literal) return testWide(Opcode::EqualConstant, left, constant(literal->value), when, jumps);
        return test(Opcode::Equal, left, operand(*binary.right), when, jumps);
    case Operator::Less:
        if (isInteger) return testWide(Opcode::LessInteger, left, literal->value.asInt(), when, jumps);
        return test(Opcode::Less, left, operand(*binary.right), when, jumps);
    case Operator::Greater:
        if (isInteger) return testWide(Opcode::GreaterInteger, left, literal->value.asInt(), when, jumps);
        // a > b is tested as b < a. The left side was compiled before the switch, so the order of
        // evaluation stays.
        return test(Opcode::Less, operand(*binary.right), left, when, jumps);
    case Operator::LessOrEqual:
        return test(Opcode::LessOrEqual, left, operand(*binary.right), when, jumps);
    case Operator::GreaterOrEqual:
        return test(Opcode::LessOrEqual, operand(*binary.right), left, when, jumps);
    case Operator::Is:
        return test(Opcode::Is, left, operand(*binary.right), when, jumps);
    default:
        fail("a...b belongs into a for loop");
    }
}

// --- Assignment ---

Compiler::Target Compiler::target(const Node& node, const Node& value) {
    if (const Name* name = node.as<Name>()) {
        if (const Local* known = local(*level, name->text)) return {Target::Register, known->place};
        const int index = capture(*level, name->text);
        return index >= 0 ? Target{Target::Captured, index} : Target{Target::Named, variable(name->text)};
    }
    // The object and key are compiled once and their registers serve both read() and write(), so
    // `list[i++] += 1` steps i once. Variables among them are copied if the value could change
    // them.
    if (const Field* field = node.as<Field>())
        return {Target::Member, operand(*field->object, &value), site(field->name)};
    const Index* index = node.as<Index>();
    if (!index) fail("Only names, fields and entries can be assigned");
    const int object = operand(*index->object, &value);
    return {Target::Entry, object, operand(*index->key, &value)};
}

void Compiler::read(const Target& target, int place) {
    switch (target.kind) {
    case Target::Register:
        return move(place, target.a);
    case Target::Captured:
        return void(emitWide(Opcode::GetCaptured, place, target.a));
    case Target::Named:
        return void(emitWide(Opcode::GetName, place, target.a));
    case Target::Member:
        return void(emit(Opcode::GetField, place, target.a, target.b));
    case Target::Entry:
        return void(emit(Opcode::GetIndex, place, target.a, target.b));
    }
}

void Compiler::write(const Target& target, int value) {
    switch (target.kind) {
    case Target::Register:
        return move(target.a, value);
    case Target::Captured:
        return void(emitWide(Opcode::SetCaptured, value, target.a));
    case Target::Named:
        return void(emitWide(Opcode::SetName, value, target.a));
    case Target::Member:
        return void(emit(Opcode::SetField, target.a, value, target.b));
    case Target::Entry:
        return void(emit(Opcode::SetIndex, target.a, target.b, value));
    }
}

namespace {
// Whether its code reads everything before it writes the result, so that x = x + 1 needs no copy.
bool writesLast(const Node& node) {
    if (const Binary* binary = node.as<Binary>()) return binary->op <= Operator::ShiftRightZero;
    if (const Unary* unary = node.as<Unary>()) return unary->op != Operator::Not;
    return node.as<Literal>() || node.as<Field>() || node.as<Index>();
}
} // namespace

void Compiler::code(const Assign& assign, int place) {
    const Target to = target(*assign.target, *assign.value);
    const bool isRegister = to.kind == Target::Register;
    int result = isRegister ? to.a : take();
    if (assign.op == Operator::None) {
        if (isRegister && !writesLast(*assign.value)) result = take();
        into(*assign.value, result);
        write(to, result);
    } else if (assign.op == Operator::IfNull) {
        Jumps end;
        read(to, result);
        test(Opcode::IsNull, result, 0, false, end);
        into(*assign.value, result);
        write(to, result);
        land(end);
    } else {
        int old = result;
        // In `x += x++` the old x must survive the right side, so it moves to a register of its
        // own; a target that isn't a register is read into a fresh one anyway.
        if (isRegister && assign.value->effects != assign.target->effects) old = take();
        read(to, old);
        arithmetic(assign.op, result, old, *assign.value);
        write(to, result);
    }
    move(place, result);
}

void Compiler::code(const Step& step, int place) {
    const Target to = target(*step.target, *step.target);
    const int result = to.kind == Target::Register ? to.a : take();
    read(to, result);
    // `x++` hands out the value before the change, `++x` the one after. With x at 5 and a step of
    // 1, the instruction computes 5 - (-1) = 6.
    if (!step.before) move(place, result);
    emit(Opcode::Subtract, result, result, constant(-step.by), true); // a sum would join texts
    write(to, result);
    if (step.before) move(place, result);
}

// --- Lists, maps, records, functions ---

void Compiler::code(const ListLiteral& list, int place) {
    const int result = placeFor(place);
    const bool isMap = list.items.empty() ? list.isMap : bool(list.items[0]->as<Pair>());
    emit(isMap ? Opcode::NewMap : Opcode::NewList, result);
    for (const Node* item : list.items) {
        if (bool(item->as<Pair>()) != isMap) fail("A map needs key => value for each entry");
        collect(*item, result);
    }
}

void Compiler::code(const Pair&, int) { fail("key => value belongs into a map"); }

void Compiler::code(const RecordLiteral& record, int place) {
    const int result = placeFor(place), free = level->free;
    emitWide(Opcode::NewRecord, result, int64_t(record.fields.size()));
    for (const auto& [name, value] : record.fields) {
        emit(Opcode::SetField, result, operand(*value), site(name.asString()));
        // Gives back the field's temporary registers, so a record with many fields needs no more
        // of them than its most demanding one.
        level->free = free;
    }
}

void Compiler::code(const Comprehension& comprehension, int place) {
    const Node* inner = comprehension.loop;
    // List or map must be known before the first entry is made, so this walks to the innermost
    // part: loops by their body, blocks by their last line, conditions by their `then`. `[for (i
    // in a) if (i > 0) i => 1]` ends at the pair and makes a map.
    for (const Node* next = inner; next;) {
        inner = next;
        const auto* block = inner->as<Block>();
        const auto* conditional = inner->as<Conditional>();
        const auto* loop = inner->as<For>();
        const auto* whileLoop = inner->as<While>();
        next = loop          ? loop->body
               : whileLoop   ? whileLoop->body
               : conditional ? conditional->then
               : block       ? (block->lines.empty() ? nullptr : block->lines.back())
                             : nullptr;
    }
    const int list = take();
    emit(inner->as<Pair>() ? Opcode::NewMap : Opcode::NewList, list);
    collect(*comprehension.loop, list);
    move(place, list);
}

// Adds what the innermost part of loops and conditions yields.
void Compiler::collect(const Node& node, int list) {
    checkStack();
    const int free = level->free;
    if (const auto* all = node.as<For>()) loop(*all, [&] { collect(*all->body, list); });
    else if (const auto* whileLoop = node.as<While>()) loop(*whileLoop, [&] { collect(*whileLoop->body, list); });
    else if (const auto* conditional = node.as<Conditional>()) {
        Jumps otherwise;
        branch(*conditional->condition, false, otherwise);
        collect(*conditional->then, list);
        const Jumps end{jump()};
        land(otherwise);
        // Without an else an entry is simply left out, where code(const Conditional&) would give
        // null.
        if (conditional->otherwise) collect(*conditional->otherwise, list);
        land(end);
    } else if (const auto* block = node.as<Block>(); block && !block->lines.empty()) {
        scope([&] {
            for (size_t i = 0; i + 1 < block->lines.size(); ++i) run(*block->lines[i]);
            collect(*block->lines.back(), list);
        });
    } else if (const auto* pair = node.as<Pair>()) {
        const int key = operand(*pair->key, pair->value);
        emit(Opcode::SetIndex, list, key, operand(*pair->value));
    } else emit(Opcode::Push, list, operand(node));
    level->free = free;
}

void Compiler::code(const FunctionLiteral& function, int place) {
    if (isTop() || function.name.empty()) {
        const int result = placeFor(place);
        emitWide(Opcode::Closure, result, add(level->code->functions, compile(function)));
        if (!function.name.empty()) emitWide(Opcode::DefineName, result, variable(function.name));
        return;
    }
    const int own = declare(function.name, take()); // known before its body, which may call it
    // The closure is made while its own register is already captured, and that may hold what
    // earlier code left there.
    emit(Opcode::Null, own);
    emitWide(Opcode::Closure, own, add(level->code->functions, compile(function)));
    move(place, own);
}

// --- Names ---

const Compiler::Local* Compiler::local(Level& level, std::string_view name) const {
    // From the back, so the latest declaration of a name hides earlier ones. The result points
    // into `locals` and may not be kept across a declare().
    const auto found = std::find_if(level.locals.rbegin(), level.locals.rend(),
                                    [&](const Local& local) { return local.name == name; });
    return found == level.locals.rend() ? nullptr : &*found;
}

// The place among the function's captures of a variable of the functions around it, or -1.
int Compiler::capture(Level& level, std::string_view name) {
    if (!level.outer) return -1;
    const Local* known = local(*level.outer, name);
    // The script's own variables are reached by name from other functions, hence -1 and not a
    // capture.
    if (known && known->isName) return -1;
    // When h in g in f uses f's x from register 2, g first captures {true, 2} as its number 0, and
    // h then captures {false, 0} from g. So the functions in between pass the variable on.
    const int index = known ? known->place : capture(*level.outer, name);
    if (index < 0) return -1;
    if (known) const_cast<Local*>(known)->captured = true;
    auto& captures = level.code->captures;
    const auto same = [&](const Code::Capture& one) { return one.fromRegister == bool(known) && one.index == index; };
    const auto found = std::ranges::find_if(captures, same);
    if (found != captures.end()) return int(found - captures.begin());
    return add(captures, {bool(known), uint16_t(index)});
}

int Compiler::declare(std::string_view name, int place) {
    level->locals.push_back({name, place});
    return place;
}

// The script's own variables live in registers, too, while its lines run. When these lead to more code of the same
// script, that leaves them where they are.
void Compiler::declareName(std::string_view name, int place) {
    // A second `var x` writes into the register of the first, so the name keeps one place.
    if (const Local* known = local(*level, name)) return move(known->place, place);
    const bool isElsewhere = names->variable(name).isInRegister();
    emitWide(isElsewhere ? Opcode::DefineName : Opcode::ShareName, place, variable(name));
    if (!isElsewhere) level->locals.push_back({.name = name, .place = place, .isName = true});
}

// The class that a path like flixel.FlxSprite names. Only variables of a function or block hide packages, for what the
// script itself declares isn't known yet in functions above.
const Class* Compiler::classAt(const Field& field) {
    constexpr size_t longest = 200;
    std::string path(field.name);
    const Node* object = field.object;
    // Each field in a chain asks for its own path, so the cap bounds the work on long chains. When
    // it stops the loop, `object` is still a Field, there is no root and no class is found.
    for (; object->as<Field>() && path.size() < longest; object = object->as<Field>()->object)
        path.insert(0, std::string(object->as<Field>()->name) + '.');
    const Name* root = object->as<Name>();
    if (!root) return nullptr;
    for (Level* around = level; around; around = around->outer)
        if (const Local* variable = local(*around, root->text); variable && !variable->isName) return nullptr;
    return Class::byName(std::string(root->text) + '.' + path);
}

// --- Instructions ---

int Compiler::take(int count) {
    constexpr int most = 50'000;
    const int first = level->free;
    level->free += count;
    // Must come before the cast below: up to 50,000 a register number fits into the 16 bits it has
    // in an instruction.
    if (level->free > most) fail("This function is too large");
    level->code->registers = std::max(level->code->registers, uint16_t(level->free));
    return first;
}

void Compiler::load(const Value& value, int place) {
    if (value.isNull()) emit(Opcode::Null, place);
    else if (value.kind() == Kind::Bool) emitWide(Opcode::Boolean, place, value.asBool());
    else if (value.kind() == Kind::Int) emitWide(Opcode::Integer, place, value.asInt());
    else emitWide(Opcode::Constant, place, constant(value));
}

void Compiler::move(int place, int from) {
    if (place != nowhere && place != from) emit(Opcode::Move, place, from);
}

size_t Compiler::emit(Opcode op, int a, int b, int c, int flag) {
    Instruction instruction{op, uint8_t(flag), uint16_t(a), {}};
    instruction.b = uint16_t(b);
    instruction.c = uint16_t(c);
    level->code->instructions.push_back(instruction);
    level->code->lines.push_back(line);
    return here() - 1;
}

size_t Compiler::emitWide(Opcode op, int a, int64_t wide, int flag) {
    const size_t at = emit(op, a, 0, 0, flag);
    level->code->instructions[at].wide = int32_t(wide);
    return at;
}

void Compiler::test(Opcode op, int a, int b, bool when, Jumps& jumps) {
    emit(op, a, b, 0, when);
    // The test and its jump are two instructions; the list keeps the second, which is the one
    // land() fills in. `when` travels as the flag of the first.
    jumps.push_back(jump());
}

void Compiler::testWide(Opcode op, int a, int64_t wide, bool when, Jumps& jumps) {
    emitWide(op, a, wide, when);
    jumps.push_back(jump());
}

void Compiler::land(const Jumps& jumps) {
    // Counted from the instruction after the jump: one at 10 that lands at 15 gets 4.
    for (const size_t jump : jumps) level->code->instructions[jump].wide = int32_t(here() - jump - 1);
}

template <class T> int Compiler::add(std::vector<T>& list, T item) {
    // Indexes travel in 16 bits; the last one given out is 65,534.
    if (list.size() >= UINT16_MAX) fail("This function is too large");
    list.push_back(std::move(item));
    return int(list.size()) - 1;
}

int Compiler::constant(const Value& value) {
    auto& constants = level->code->constants;
    // Looks back 32 entries at most, so the search doesn't grow with the function; an older equal
    // constant just gets a second place. Kinds are compared, so that equal values of different
    // kinds stay apart.
    for (size_t i = constants.size() - std::min<size_t>(constants.size(), 32); i < constants.size(); ++i)
        if (constants[i].kind() == value.kind() && constants[i] == value) return int(i);
    return add(constants, value);
}

int Compiler::variable(std::string_view name) {
    // The code keeps the variable's address, so `names` must not move its variables; made.names in
    // compile() holds on to the table.
    Variable* variable = &names->variable(name);
    auto& variables = level->code->variables;
    const auto found = std::ranges::find(variables, variable);
    return found == variables.end() ? add(variables, variable) : int(found - variables.begin());
}

// Unlike constants and variables, sites aren't shared: two uses of the same field name get two
// entries.
int Compiler::site(std::string_view name) { return add(level->code->sites, Site{names->variable(name).name}); }

} // namespace interpreter
