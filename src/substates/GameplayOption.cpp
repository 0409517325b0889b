/*
 * Ties an option row to the preferences through two closures set in construct, so that reading or
 * changing the row goes straight to the stored settings.
 */
#include "substates/GameplayOption.hpp"

#include "backend/ClientPrefs.hpp"
#include "objects/Alphabet.hpp"

namespace substates {

void GameplayOption::construct(const std::string& label, const std::string& key, const Maybe<std::string>& kind,
                               const Value& standard, const List<std::string>& choices) {
    describe(label, key, kind.value_or("bool"), choices, standard);
    // The closures are stored in this object, so a strong reference to itself would keep it alive
    // for ever.
    const auto self = Weak(this);
    getValue = [self] { return backend::ClientPrefs::data->gameplaySettings.get(self->variable); };
    setValue = [self](const Value& value) { backend::ClientPrefs::data->gameplaySettings.set(self->variable, value); };
    settle();
}

// The mapped type is stored too, so later reads of the field agree with it.
std::string GameplayOption::get_type() { return type = Option::get_type() == "keybind" ? "bool" : type; }

void GameplayOption::setChild(const Ref<objects::Alphabet>& widget) { child = widget; }

} // namespace substates

CLASS(substates::GameplayOption, "substates.GameplayOption", options::Option) { MEMBERS(setChild); }
