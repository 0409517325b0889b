#pragma once

#include "core/Class.hpp"

#include <map>

namespace vexillua {

// What methods take, by the names in the sources: the class table only knows how to call them.
class Signatures {
public:
    explicit Signatures(const std::string& folder); // src/

    bool knows(const Class& type) const { return names.contains(type.name); }
    // "x, y = 0", or nothing where nothing is declared. `construct` takes what `new` does.
    Maybe<std::string> find(const Class& type, std::string_view method) const {
        return find(names.at(type.name), method);
    }

private:
    void read(std::string_view source);
    Maybe<std::string> find(const std::string& type, std::string_view method) const;

    struct Declaration {
        std::vector<std::string> bases;
        std::map<std::string, std::string, std::less<>> methods;
    };
    std::map<std::string, Declaration> types; // by their names in C++, without namespaces
    std::map<std::string, std::string> names; // in C++, by those that scripts use
};

} // namespace vexillua
