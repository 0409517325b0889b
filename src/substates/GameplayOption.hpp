#pragma once

#include "options/Option.hpp"

namespace substates {

// A row of the gameplay changers, bound to the entry of that name in the preferences' gameplay settings.
class GameplayOption : public options::Option {
public:
    void construct(const std::string& name = "", const std::string& variable = "", const Maybe<std::string>& type = {},
                   const Value& defaultValue = {}, const List<std::string>& options = List<std::string>(Null()));

    std::string get_type() override; // no keys here
    void setChild(const Ref<objects::Alphabet>& widget);
};

} // namespace substates
