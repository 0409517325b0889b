#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "backend/Rating.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Note.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs, backend::Conductor, backend::Paths, objects::Note, vexillua::LuaUtils;

void PlayState::RecalculateRating(bool badHit) {
    setOnScripts("score", songScore);
    setOnScripts("misses", songMisses);
    setOnScripts("hits", songHits);
    setOnScripts("combo", combo);
    if (callOnScripts("onRecalculateRating", List<Value>(Null()), true) != LuaUtils::Function_Stop) {
        ratingName = "?";
        if (totalPlayed != 0) {
            ratingPercent = std::clamp(totalNotesHit / totalPlayed, 0.0, 1.0);
            nameRating();
        }
        fullComboFunction();
    }
    updateScore(badHit);
    setOnScripts("rating", ratingPercent);
    setOnScripts("ratingName", ratingName);
    setOnScripts("ratingFC", ratingFC);
}

// The first row whose threshold lies above the accuracy; the last one is for everything hit exactly.
void PlayState::nameRating() {
    const size_t rows = ratingStuff ? ratingStuff.size() : 0;
    const auto above = [this](const Value& row) {
        return row.kind() == Kind::List && row.at(1).to<double>() > ratingPercent;
    };
    size_t row = 0;
    while (row + 1 < rows && (ratingPercent >= 1 || !above(ratingStuff[row]))) ++row;
    if (row < rows && ratingStuff[row].kind() == Kind::List) ratingName = ratingStuff[row].at(0).to<std::string>();
}

void PlayState::nameFullCombo() {
    const auto hits = [this](size_t place) {
        const auto rating = ratingsData ? ratingsData[place] : nullptr;
        return rating ? rating->hits : 0;
    };
    if (songMisses >= 10) ratingFC = "Clear";
    else if (songMisses > 0) ratingFC = "SDCB";
    else if (hits(2) > 0 || hits(3) > 0) ratingFC = "FC";
    else if (hits(1) > 0) ratingFC = "GFC";
    else ratingFC = hits(0) > 0 ? "SFC" : "";
}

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
    if (scoreTxtTween) scoreTxtTween->cancel();
    scoreTxt->scale->set(1.075, 1.075);
    scoreTxtTween = FlxTween::tween(scoreTxt->scale, {{"x", 1}, {"y", 1}}, 0.2,
                                    {.onComplete = [self = Ref(this)] { self->scoreTxtTween = nullptr; }});
}

namespace {
std::string popUpImage(const std::string& name) {
    const std::string folder = PlayState::stageUI == "normal" ? "" : PlayState::stageUI + "UI/";
    return folder + name + (PlayState::get_isPixelStage() ? "-pixel" : "");
}

int offset(size_t place) {
    const auto& offsets = ClientPrefs::data->comboOffset;
    return offsets ? offsets[place] : 0;
}
} // namespace

void PlayState::cachePopUpScore() {
    for (const auto& rating : ratingsData)
        if (rating) Paths::image(popUpImage(rating->image));
    for (int digit = 0; digit < 10; ++digit) Paths::image(popUpImage("num" + std::to_string(digit)));
    Paths::image(popUpImage("combo"));
}

void PlayState::popUpScore(const Ref<Note>& note) {
    const double difference = std::abs(note->strumTime - Conductor::songPosition + ClientPrefs::data->ratingOffset);
    vocals->set_volume(1);
    if (!ClientPrefs::data->comboStacking) clearPopUps();
    const auto rating = Conductor::judgeNote(Value(ratingsData).to<List<Value>>(), difference / playbackRate)
                            .to<Ref<backend::Rating>>();
    if (!rating) return;
    count(*rating, note);
    showPopUp(rating->image);
}

void PlayState::count(backend::Rating& rating, const Ref<Note>& note) {
    totalNotesHit += rating.ratingMod;
    note->ratingMod = rating.ratingMod;
    if (!note->ratingDisabled) ++rating.hits;
    note->rating = rating.name;
    if (rating.noteSplash && !note->noteSplashData->disabled) spawnNoteSplashOnNote(note);
    if (practiceMode || cpuControlled) return;
    songScore += rating.score;
    if (note->ratingDisabled) return;
    ++songHits;
    ++totalPlayed;
    RecalculateRating(false);
}

// Sprites that jump out, fall and fade: the rating, the word for a combo and its digits.
void PlayState::showPopUp(const std::string& image) {
    const auto& random = FlxG::random;
    const double rate = playbackRate, left = FlxG::width * 0.35, beat = Conductor::crochet / 1000 / rate;
    const bool pixel = get_isPixelStage(), shown = !ClientPrefs::data->hideHud;
    const auto sprite = [&](const std::string& name, double x, double y, double size, double gravity, double jump) {
        const auto made = make<FlxSprite>()->loadGraphic(Paths::image(popUpImage(name)));
        made->screenCenter();
        made->setPosition(x, made->y + y);
        made->setGraphicSize(int(made->width * size));
        made->updateHitbox();
        made->acceleration->set_y(gravity * rate * rate);
        made->velocity->set_y(-jump * rate);
        made->antialiasing = ClientPrefs::data->antialiasing && !pixel;
        made->visible = shown;
        return made;
    };
    const auto fade = [&](const Ref<FlxSprite>& faded, double beats, const Function& done) {
        FlxTween::tween(faded, {{"alpha", 0}}, 0.2 / rate, {.startDelay = beat * beats, .onComplete = done});
    };
    const auto drop = [self = Ref(this)](const Ref<FlxSprite>& finished) {
        if (self->comboGroup) self->comboGroup->remove(finished, true);
        finished->destroy();
    };

    const double wordSize = pixel ? daPixelZoom * 0.85 : 0.7;
    const auto word = sprite(image, left - 40 + offset(0), -60 - offset(1), wordSize, 550, random->int_(140, 175));
    word->velocity->set_x(-random->int_(0, 10) * rate);
    word->visible = shown && showRating;
    comboGroup->add(word);

    const auto comboWord =
        sprite("combo", left + offset(0), 60 - offset(1), wordSize, random->int_(200, 300), random->int_(140, 160));
    comboWord->velocity->set_x(random->int_(1, 10) * rate);
    comboWord->visible = shown && showCombo;
    if (showCombo) comboGroup->add(comboWord);

    const std::string digits = fmt::format("{:03}", combo);
    double right = 0;
    for (size_t i = 0; i < digits.size(); ++i) {
        const auto digit = sprite("num" + digits.substr(i, 1), left + 43 * double(i) - 90 + offset(2), 80 - offset(3),
                                  pixel ? daPixelZoom : 0.5, random->int_(200, 300), random->int_(140, 160));
        digit->velocity->set_x(random->float_(-5, 5) * rate);
        if (showComboNum) comboGroup->add(digit);
        fade(digit, 2, [drop, digit] { drop(digit); });
        right = std::max<double>(right, digit->x);
    }
    comboWord->set_x(right + 50);
    fade(word, 1, {});
    fade(comboWord, 2, [drop, comboWord, word] {
        drop(comboWord);
        drop(word);
    });
}

void PlayState::clearPopUps() {
    for (const auto& old : comboGroup->members)
        if (old) old->destroy();
    comboGroup->clear();
}

} // namespace states
