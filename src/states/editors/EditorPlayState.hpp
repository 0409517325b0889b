#pragma once

#include "backend/MusicBeatState.hpp"
#include "states/Playfield.hpp"

class FlxText;

namespace states::editors {

// Plays the chart that the editor holds, from its place in the song: without a stage, characters, events and scripts.
class EditorPlayState : public backend::MusicBeatSubstate, public Playfield {
public:
    EditorPlayState();
    void construct(Or<double, 1.0> rate = {});
    void update(double elapsed) override;
    void destroy() override;
    void stepHit() override;
    void beatHit() override;
    void sectionHit() override;

    void generateSong(const std::string& song);
    Value loadCharacterFile(const std::string& name);
    void startSong();
    void finishSong();
    void endSong();

    void keyPressed(int lane) override;
    void noteMissCommon(int lane, const Ref<objects::Note>& note = {}) override;
    void RecalculateRating(bool badHit = false) override;
    void fullComboUpdate();
    void updateScore();

    double startOffset = 0, timerToStart = 0; // ms of the lead-in, in all and left
    double startPos = 0;                      // ms, the editor's place in the song
    Ref<FlxText> scoreTxt, dataTxt;
};

} // namespace states::editors
