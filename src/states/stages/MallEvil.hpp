#pragma once

#include "backend/BaseStage.hpp"

namespace states::stages {

// The arcade after closing time. In story mode its lamps come on first.
class MallEvil : public backend::BaseStage {
public:
    void create() override;
    void winterHorrorlandCutscene();
};

} // namespace states::stages
