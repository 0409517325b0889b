/*
 * Turns the hit counters into an accuracy, a rating name and the score line on the screen.
 * RecalculateRating gives scripts the raw counters, lets them veto the calculation, publishes the
 * results and ends with updateScore, which the constructor binds to writeScore. fullComboFunction
 * is bound to nameFullCombo in the same way, so a replaced function takes effect here too.
 */
#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/CoolUtil.hpp"
#include "engine/text/FlxText.hpp"
#include "vexillua/LuaUtils.hpp"

namespace states {

using backend::ClientPrefs, vexillua::LuaUtils;

void PlayState::RecalculateRating(bool badHit) {
    setOnScripts("score", songScore);
    setOnScripts("misses", songMisses);
    setOnScripts("hits", songHits);
    setOnScripts("combo", combo);
    // A stop skips just the calculation: the last rating values are still published and the score
    // line is still written.
    if (callOnScripts("onRecalculateRating", List<Value>(Null()), true) != LuaUtils::Function_Stop) {
        ratingName = "?";
        if (totalPlayed != 0) {
            ratingPercent = std::clamp(totalNotesHit / totalPlayed, 0.0, 1.0);
            nameRating();
        }
        fullComboFunction();
    }
    setOnScripts("rating", ratingPercent);
    setOnScripts("ratingName", ratingName);
    setOnScripts("ratingFC", ratingFC);
    updateScore(badHit);
}

// The first row whose threshold lies above the accuracy; the last one is for everything hit exactly.
void PlayState::nameRating() {
    const size_t rows = ratingStuff ? ratingStuff.size() : 0;
    const auto above = [this](const Value& row) {
        return row.kind() == Kind::List && row.at(1).to<double>() > ratingPercent;
    };
    // An accuracy of 0.8 passes the row of 0.8, since that isn't above it, and stops at 0.9,
    // "Great". At 1 no threshold is compared, so the last row is reached.
    size_t row = 0;
    while (row + 1 < rows && (ratingPercent >= 1 || !above(ratingStuff[row]))) ++row;
    if (row < rows && ratingStuff[row].kind() == Kind::List) ratingName = ratingStuff[row].at(0).to<std::string>();
}

void PlayState::nameFullCombo() { ratingFC = fullCombo(); }

void PlayState::writeScore(bool miss) {
    if (callOnScripts("preUpdateScore", {miss}, true) == LuaUtils::Function_Stop) return;
    std::string rating = ratingName;
    if (totalPlayed != 0)
        rating += fmt::format(" ({}%) - {}", numberText(backend::CoolUtil::floorDecimal(ratingPercent * 100, 2)),
                              ratingFC.value_or(""));
    const std::string misses = instakillOnMiss ? "" : fmt::format(" | Misses: {}", songMisses);
    scoreTxt->set_text(fmt::format("Score: {}{} | Rating: {}\n", songScore, misses, rating));
    if (!miss && !cpuControlled) doScoreBop();
    callOnScripts("onUpdateScore", {miss});
}

void PlayState::doScoreBop() {
    if (!ClientPrefs::data->scoreZoom) return;
    // Two tweens at once would both write the scale, so the running one has to end first.
    if (scoreTxtTween) scoreTxtTween->cancel();
    scoreTxt->scale->set(1.075, 1.075);
    scoreTxtTween = FlxTween::tween(scoreTxt->scale, {{"x", 1}, {"y", 1}}, 0.2,
                                    {.onComplete = [self = Ref(this)] { self->scoreTxtTween = nullptr; }});
}

} // namespace states
