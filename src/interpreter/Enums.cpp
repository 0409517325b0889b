/*
 * Makes the classes behind script enums and tells whether a value belongs to a case. makeEnum
 * builds a class once for each distinct list of cases and keeps it in a static table; a case with
 * arguments also gets an EnumCase there, whose call makes the EnumValue. isOfCase later compares
 * type and index, so it depends on equal enums sharing one class.
 */
#include "interpreter/Enums.hpp"

#include <map>

namespace interpreter {
namespace {
class EnumCase : public FunctionData {
public:
    EnumCase(const Class* type, int index, std::string_view name, int arguments)
        : type(type)
        , index(index)
        , name(name)
        , arguments(size_t(arguments)) {}

    Value call(Arguments given) override {
        // Extra arguments are dropped and missing ones become null, so a value has exactly as many
        // as its case declares: with 2 declared, one given makes {x, null} and three given keep
        // the first two.
        std::vector<Value> all(given.begin(), given.begin() + ptrdiff_t(std::min(given.size(), arguments)));
        all.resize(arguments);
        return Value(Kind::Enum, new EnumValue(type, index, name, std::move(all)));
    }

    const Class* type;
    int index;
    std::string name;
    size_t arguments;
};

const EnumCase* caseOf(const Value& value) {
    return value.kind() == Kind::Function ? dynamic_cast<const EnumCase*>(value.asReference()) : nullptr;
}
} // namespace

const Class& makeEnum(std::string_view name, const std::vector<std::pair<std::string_view, int>>& cases) {
    static std::map<std::string, Ref<Class>> known;
    std::string text(name);
    // The key holds name, labels and counts in order, such as "ValueType TNull 0 TInt 0", so enums
    // with one name but other cases stay apart.
    for (const auto& [label, arguments] : cases) text += ' ' + std::string(label) + ' ' + std::to_string(arguments);
    // A reference into the table: assigning to it below is what stores the new class.
    Ref<Class>& type = known[text];
    if (type) return *type;
    type = new Class;
    type->name = name;
    type->cases(); // makes the table that is filled now
    for (size_t i = 0; i < cases.size(); ++i) {
        const auto& [label, arguments] = cases[i];
        type->enumCase(label, int(i));
        if (!arguments) continue;
        const Ref<EnumCase> maker(new EnumCase(type.get(), int(i), label, arguments));
        type->constant(maker->name, Value(Kind::Function, maker.get()));
    }
    return *type;
}

const Class& valueTypes() {
    static const Class& types = makeEnum("ValueType", {{"TNull", 0},
                                                       {"TInt", 0},
                                                       {"TFloat", 0},
                                                       {"TBool", 0},
                                                       {"TObject", 0},
                                                       {"TFunction", 0},
                                                       {"TClass", 1},
                                                       {"TEnum", 1},
                                                       {"TUnknown", 0}});
    return types;
}

bool isEnumCase(const Value& value) { return value.kind() == Kind::Enum || caseOf(value); }

bool isOfCase(const Value& value, const Value& enumCase) {
    if (value.kind() != Kind::Enum) return false;
    const EnumCase* maker = caseOf(enumCase);
    const auto& made = *static_cast<EnumValue*>(value.asReference());
    return maker ? made.type == maker->type && made.index == maker->index : value == enumCase;
}

} // namespace interpreter
