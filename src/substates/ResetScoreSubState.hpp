#pragma once

#include "substates/YesNoSubState.hpp"

namespace objects {
class HealthIcon;
}

namespace substates {

// Asks before it takes a score away.
class ResetScoreSubState : public YesNoSubState {
public:
    ResetScoreSubState();
    ~ResetScoreSubState() override;

    // With a week, that of the whole week.
    void construct(const std::string& song = "", int difficulty = 0, const Maybe<std::string>& character = {},
                   Or<int, -1> week = {});
    void update(double elapsed) override;
    void updateOptions() override;

    Ref<FlxSprite> bg;
    List<Ref<objects::Alphabet>> alphabetArray; // what fades in
    Ref<objects::HealthIcon> icon;
    std::string song;
    int difficulty = 0, week = -1;

private:
    std::string weekFile() const;
    std::string subject() const;
    Ref<objects::Alphabet> addLine(double y, const std::string& text, double scale = 1);
    void addIcon(const Maybe<std::string>& character, double scale);
    void answer() override;
};

} // namespace substates
