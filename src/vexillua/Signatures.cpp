/*
 * Finds out what methods take by scanning the C++ sources as text, without a real parser. The
 * constructor feeds the .hpp and .cpp files below a folder to read, which walks them line by line
 * and records classes, their bases and the parameter lists of their methods. A list is cut up by
 * parameters, and parameter and valueOf turn its pieces into what a script would write. Lookups
 * come afterwards and climb from a class to its bases. It relies on the layout of the sources, so
 * a change of formatting can lose entries.
 */
#include "vexillua/Signatures.hpp"

#include "core/Files.hpp"
#include "core/TextTools.hpp"

#include <filesystem>

namespace vexillua {

namespace {
// "states::PlayState" is PlayState, "const Value& graphic" is graphic.
std::string_view lastName(std::string_view text) {
    // Cuts off what follows the last name, then what precedes it. Where nothing is found, npos + 1
    // is 0, so a bare name stays whole and a text without letters becomes empty.
    constexpr auto letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_0123456789";
    text = text.substr(0, text.find_last_of(letters) + 1);
    return text.substr(text.find_last_not_of(letters) + 1);
}

// As a script would write it.
std::string valueOf(std::string_view type, std::string_view value) {
    // The default sits in the type here: "Or<int, -1> " is cut after the comma and space to "-1>
    // ", then before the last bracket to "-1".
    if (const size_t standard = type.find("Or<"); standard != type.npos) {
        value = type.substr(type.find(',') + 2);
        value = value.substr(0, value.rfind('>'));
    }
    // Has to precede the next line, which would make null of an empty list.
    if (value == "{}" && type.starts_with("const List<")) return "[]";
    if (value == "{}" || value == "nullptr" || value == "INT_MAX" || value.find("Null()") != value.npos) return "null";
    // Drops the four characters of "int(" and the closing bracket: "int(0xFF00FF00)" becomes
    // "0xFF00FF00".
    if (value.starts_with("int(0x")) return std::string(value.substr(4, value.size() - 5));
    if (value.ends_with(".0")) value.remove_suffix(2);
    return std::string(value.find("::") == value.npos ? value : lastName(value));
}

// "Or<bool, true> allowGPU" becomes "allowGPU = true", "const Value& graphic" just "graphic". The
// type keeps its trailing space, hence the one in "Arguments ".
std::string parameter(std::string_view text) {
    const size_t equals = text.find(" = ");
    const std::string_view declared = text.substr(0, equals), name = lastName(declared);
    const std::string_view type = declared.substr(0, declared.size() - name.size());
    if (type == "Arguments ") return "...";
    if (equals == text.npos && type.find("Or<") == type.npos) return std::string(name);
    return fmt::format("{} = {}", name, valueOf(type, equals == text.npos ? "" : text.substr(equals + 3)));
}

// What stands up to the closing bracket, without what a method in a table has in front: its object.
std::string parameters(std::string_view text, bool hasSelf = false) {
    std::string list;
    // Starts behind the opening bracket, so the closing one takes the depth to -1 and ends the
    // loop. "const Map<int, bool>& a, int b = 0)" gives "a, b = 0": the first comma lies at depth
    // 1 and doesn't cut.
    int depth = 0;
    bool isText = false;
    for (size_t i = 0, start = 0; i < text.size() && depth >= 0; ++i) {
        const char sign = text[i];
        // Brackets and commas within quotes don't count.
        if (sign == '"') isText = !isText;
        if (isText) continue;
        depth += (sign == '(' || sign == '<' || sign == '{') - (sign == ')' || sign == '>' || sign == '}');
        if (depth >= 0 && (depth > 0 || sign != ',')) continue;
        const std::string_view one = trim(text.substr(start, i - start));
        // exchange is true for the first piece at most, which drops the object; the empty piece of
        // "()" adds nothing.
        if (!std::exchange(hasSelf, false) && !one.empty()) list += (list.empty() ? "" : ", ") + parameter(one);
        start = i + 1;
    }
    return list;
}
} // namespace

Signatures::Signatures(const std::string& folder) {
    // A file that can't be read counts as empty.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".hpp" || entry.path().extension() == ".cpp")
            read(files::read(entry.path()).value_or(""));
}

// The sources are formatted by a tool, so the indentation of a line says where it belongs.
void Signatures::read(std::string_view source) {
    // Pointers into the map stay valid as it grows. A line indented no deeper than the innermost
    // class closes it, unless it ends in a colon as "public:" does. Methods are looked for exactly
    // four columns further in.
    std::vector<std::pair<size_t, Declaration*>> around; // the classes that a line stands in
    Declaration* listed = nullptr;                       // the one whose names follow
    for (size_t end = 0; !source.empty(); source.remove_prefix(std::min(end + 1, source.size()))) {
        end = std::min(source.find('\n'), source.size());
        const size_t indentation = source.find_first_not_of(' ');
        if (indentation >= end) continue;
        std::string_view line = source.substr(indentation, end - indentation);
        // Skipped before classes are closed, as directives may stand at the margin inside one.
        if (line.starts_with("#")) continue;
        if (line.starts_with("template <")) line.remove_prefix(line.find('>') + 2);
        while (!around.empty() && indentation <= around.back().first && !line.ends_with(':')) around.pop_back();

        // These views run on past the line, so a declaration may be spread over several.
        const std::string_view head = source.substr(0, source.find('{')), after = source.substr(source.find('(') + 1);
        const std::string_view label = after.substr(0, after.find(','));
        // A semicolon before the next brace means a mere forward declaration.
        if ((line.starts_with("class ") || line.starts_with("struct ")) && head.find(';') == head.npos) {
            // "class A : public B<C>, public D" gives A with the bases B and D.
            const auto parts = split(head, " public ");
            Declaration& type = types[std::string(lastName(parts[0].substr(0, parts[0].find(" :"))))];
            for (size_t i = 1; i < parts.size(); ++i)
                type.bases.emplace_back(lastName(parts[i].substr(0, parts[i].find('<'))));
            around.emplace_back(indentation, &type);
        } else if (indentation == 0 && (line.starts_with("CLASS(") || line.starts_with("ENUM("))) {
            const std::string type(lastName(label));
            names[std::string(split(line, "\"").at(1))] = type;
            // METHOD lines further down in the same source belong to this type until the next
            // CLASS or ENUM. emplace keeps the first entry of a name, so a later overload doesn't
            // replace it.
            listed = &types[type];
        } else if (line.starts_with("METHOD(") && listed)
            listed->methods.emplace(label, parameters(after.substr(after.find("](") + 2), true));
        else if (!around.empty() && indentation == around.back().first + 4 && line.find('(') != line.npos)
            around.back().second->methods.emplace(lastName(source.substr(0, source.find('('))), parameters(after));
    }
}

// The class's own method wins, then the bases in the order they are declared, each with its own
// bases. A type that no source declares gives nothing.
Maybe<std::string> Signatures::find(const std::string& type, std::string_view method) const {
    const auto found = types.find(type);
    if (found == types.end()) return {};
    const Declaration& declared = found->second;
    if (const auto own = declared.methods.find(method); own != declared.methods.end()) return own->second;
    for (const std::string& base : declared.bases)
        if (const auto inherited = find(base, method)) return inherited;
    return {};
}

} // namespace vexillua
