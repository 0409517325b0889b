#pragma once

#include "options/OptionList.hpp"

namespace substates {

// Changes how all songs are played.
class GameplayChangersSubstate : public options::OptionList {
public:
    static bool wanted(); // CONTROL, or Y on a gamepad, was pressed

    void construct();
    void close() override;

    void getOptions();
    Ref<options::Option> getOptionByName(const std::string& name) const;

protected:
    double heldValue() const override;
    void resetValues() override;

private:
    void followScrollType();
};

} // namespace substates
