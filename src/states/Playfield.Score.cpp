/*
 * Judges a hit note and shows the result. popUpScore turns the distance between the note's time
 * and the clock into a rating, countHit writes that rating into the totals, and showPopUp throws
 * up sprites that remove themselves once faded. The sprites live in comboGroup, which must exist
 * before the first hit. fullCombo later reads the hit counters that countHit has raised in
 * ratingsData.
 */
#include "states/Playfield.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "backend/Rating.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/sound/FlxSound.hpp"
#include "objects/Note.hpp"
#include "states/PlayState.hpp"

namespace states {

using backend::ClientPrefs, backend::Conductor, backend::Paths, objects::Note;

namespace {
// With stageUI "pixel" on a pixel stage, "combo" becomes "pixelUI/combo-pixel"; with "normal" and
// no pixel stage it stays "combo".
std::string popUpImage(const std::string& name) {
    const std::string folder = PlayState::stageUI == "normal" ? "" : PlayState::stageUI + "UI/";
    return folder + name + (PlayState::get_isPixelStage() ? "-pixel" : "");
}

// Places 0 and 1 are x and y for the rating, 2 and 3 for the digits. Without saved offsets each is
// 0. Callers subtract the y values, so a positive one moves a sprite up.
int offset(size_t place) {
    const auto& offsets = ClientPrefs::data->comboOffset;
    return offsets ? offsets[place] : 0;
}
} // namespace

void Playfield::cachePopUpScore() {
    // Asks for the names through popUpImage as showPopUp does, so stageUI must be set before this
    // runs.
    for (const auto& rating : ratingsData)
        if (rating) Paths::image(popUpImage(rating->image));
    for (int digit = 0; digit < 10; ++digit) Paths::image(popUpImage("num" + std::to_string(digit)));
    Paths::image(popUpImage("combo"));
}

void Playfield::popUpScore(const Ref<Note>& note) {
    // Both times are in song time. Dividing by the rate below gives the player's own time: 90 ms
    // off at rate 2 is judged as 45 ms.
    const double difference = std::abs(note->strumTime - Conductor::songPosition + ClientPrefs::data->ratingOffset);
    vocals->set_volume(1);
    if (!ClientPrefs::data->comboStacking) clearPopUps();
    const auto rating = Conductor::judgeNote(Value(ratingsData).to<List<Value>>(), difference / playbackRate)
                            .to<Ref<backend::Rating>>();
    if (!rating) return;
    countHit(*rating, note);
    showPopUp(rating->image);
}

void Playfield::countHit(backend::Rating& rating, const Ref<Note>& note) {
    totalNotesHit += rating.ratingMod;
    note->ratingMod = rating.ratingMod;
    // Counted before the check for practice and cpuControlled, so fullCombo sees these hits there
    // too.
    if (!note->ratingDisabled) ++rating.hits;
    note->rating = rating.name;
    if (rating.noteSplash && !note->noteSplashData->disabled) spawnNoteSplashOnNote(note);
    if (practiceMode || cpuControlled) return;
    songScore += rating.score;
    // A note with its rating disabled still brings score, but leaves songHits and totalPlayed
    // alone.
    if (note->ratingDisabled) return;
    ++songHits;
    ++totalPlayed;
    RecalculateRating(false);
}

// Sprites that jump out, fall and fade: the rating, the word for a combo and its digits.
void Playfield::showPopUp(const std::string& image) {
    const auto& random = FlxG::random;
    const double rate = playbackRate, left = FlxG::width * 0.35, beat = Conductor::crochet / 1000 / rate;
    const bool pixel = PlayState::get_isPixelStage(), shown = !ClientPrefs::data->hideHud;
    const auto sprite = [&](const std::string& name, double x, double y, double size, double gravity, double jump) {
        const auto made = make<FlxSprite>()->loadGraphic(Paths::image(popUpImage(name)));
        made->screenCenter();
        made->setPosition(x, made->y + y);
        made->setGraphicSize(int(made->width * size));
        made->updateHitbox();
        // Speed grows with the rate and gravity with its square, so the arc keeps its height and
        // only runs faster. A jump of 150 against 550 rises about 20 pixels, and so does 300
        // against 2200 at rate 2.
        made->acceleration->set_y(gravity * rate * rate);
        made->velocity->set_y(-jump * rate);
        made->antialiasing = ClientPrefs::data->antialiasing && !pixel;
        made->visible = shown;
        return made;
    };
    const auto fade = [&](const Ref<FlxSprite>& faded, double beats, const Function& done) {
        FlxTween::tween(faded, {{"alpha", 0}}, 0.2 / rate, {.startDelay = beat * beats, .onComplete = done});
    };
    // Holds its own reference to the group, as it runs later from a tween.
    const auto drop = [group = comboGroup](const Ref<FlxSprite>& finished) {
        group->remove(finished, true);
        finished->destroy();
    };

    const double wordSize = pixel ? PlayState::daPixelZoom * 0.85 : 0.7;
    const auto word = sprite(image, left - 40 + offset(0), -60 - offset(1), wordSize, 550, random->int_(140, 175));
    word->velocity->set_x(-random->int_(0, 10) * rate);
    word->visible = shown && showRating;
    comboGroup->add(word);

    // Made even if showCombo is off, because the end of its fade also removes the rating.
    const auto comboWord =
        sprite("combo", left + offset(0), 60 - offset(1), wordSize, random->int_(200, 300), random->int_(140, 160));
    comboWord->velocity->set_x(random->int_(1, 10) * rate);
    comboWord->visible = shown && showCombo;
    if (showCombo) comboGroup->add(comboWord);

    // At least three digits: 7 gives "007" and 1234 gives "1234".
    const std::string digits = fmt::format("{:03}", combo);
    double right = 0;
    for (size_t i = 0; i < digits.size(); ++i) {
        const auto digit = sprite("num" + digits.substr(i, 1), left + 43 * double(i) - 90 + offset(2), 80 - offset(3),
                                  pixel ? PlayState::daPixelZoom : 0.5, random->int_(200, 300), random->int_(140, 160));
        digit->velocity->set_x(random->float_(-5, 5) * rate);
        if (showComboNum) comboGroup->add(digit);
        fade(digit, 2, [drop, digit] { drop(digit); });
        right = std::max<double>(right, digit->x);
    }
    // Replaces the x given above: the word stands 50 pixels right of the last digit's left edge.
    comboWord->set_x(right + 50);
    fade(word, 1, {});
    fade(comboWord, 2, [drop, comboWord, word] {
        drop(comboWord);
        drop(word);
    });
}

void Playfield::clearPopUps() {
    for (const auto& old : comboGroup->members)
        if (old) old->destroy();
    comboGroup->clear();
}

std::string Playfield::fullCombo() const {
    const auto hits = [this](size_t place) {
        const auto rating = ratingsData ? ratingsData[place] : nullptr;
        return rating ? rating->hits : 0;
    };
    // The first match wins, so misses outweigh ratings. Without misses, 50 hits in place 0 and 3
    // in place 1 give "GFC"; with no hits at all the result is empty.
    if (songMisses >= 10) return "Clear";
    if (songMisses > 0) return "SDCB";
    if (hits(2) > 0 || hits(3) > 0) return "FC";
    if (hits(1) > 0) return "GFC";
    return hits(0) > 0 ? "SFC" : "";
}

} // namespace states
