#pragma once

#include "options/BaseOptionsMenu.hpp"

namespace options {

// The settings that a mod declares in its data/settings.json.
class ModSettingsSubState : public BaseOptionsMenu {
public:
    void construct(const List<Value>& entries = {}, const std::string& folder = "", const std::string& name = "");
    void update(double elapsed) override;
    void close() override;

    Map<Value> save; // by the name of the setting
    std::string folder;
    bool _crashed = false; // there is nothing to show
};

} // namespace options
