/*
 * Builds a song's notes from its chart, scrolls them to the receptors and keeps the clock beside
 * the music. loadTracks has to come before makeNotes, which asks the tracks for the song's length.
 * Notes wait in unspawnNotes, ordered by time, until spawnNotes moves them to the notes group;
 * moveNote then lets them follow their receptor, be hit or missed, and finally removes them.
 * Conductor::songPosition is the time that these steps share: moveClock advances it, and
 * stayWithMusic pulls the tracks together when they drift apart.
 */
#include "states/Playfield.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "backend/Rating.hpp"
#include "core/Sort.hpp"
#include "core/Trace.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/window/EventDispatcher.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "states/PlayState.hpp"

#include <cmath>

namespace states {

using backend::ChartNote;
using backend::ChartSection;
using backend::ClientPrefs;
using backend::Conductor;
using backend::Paths;
using backend::Tracks;
using objects::Note;

// The listeners capture this object by pointer, so they must not be called after it is gone.
Playfield::Playfield(Object& screen)
    : strumLineNotes(make<GroupFor<objects::StrumNote>>())
    , opponentStrums(make<GroupFor<objects::StrumNote>>())
    , playerStrums(make<GroupFor<objects::StrumNote>>())
    , grpNoteSplashes(make<GroupFor<objects::NoteSplash>>())
    , ratingsData(backend::Rating::loadDefault())
    , screen(screen)
    , pressListener([this](const Ref<KeyboardEvent>& event) { onKeyPress(event); })
    , releaseListener([this](const Ref<KeyboardEvent>& event) { onKeyRelease(event); })
    , padListener([this](int button, bool down) { onPadButton(button, down); }) {}

Playfield::~Playfield() = default;

// These hooks do nothing until a screen overrides them, except showStrum, which sets the alpha at
// once.
void Playfield::tellOfNote(const char*, const Ref<Note>&) {}
void Playfield::noteSpawned(const Ref<Note>&) {}
void Playfield::showStrum(const Ref<objects::StrumNote>& strum, double alpha) { strum->set_alpha(alpha); }
void Playfield::playerSings(const Ref<Note>&) {}
void Playfield::opponentSings(const Ref<Note>&) {}
void Playfield::reward(const Ref<Note>&) {}
void Playfield::pressedNothing(int) {}

namespace {
// Speeds are used as divisors, so zero, infinity and NaN are refused. A negative speed passes.
bool usable(double speed) { return std::isfinite(speed) && speed != 0; }

// Keeps out what later arithmetic couldn't bear: a NaN time has no place in a sorted list, and an
// infinite or negative lane has no receptor.
bool isNote(const ChartNote& entry) {
    if (!entry.list || !entry.list->at(0).isNumber()) return false;
    const double lane = entry.list->at(1).to<double>();
    return std::isfinite(entry.time()) && std::isfinite(entry.length()) && std::isfinite(lane) && lane >= 0;
}

// With middle scroll the opponent's lanes lie on both sides of the player's.
double middleScrollShift(int lane) { return 310 + (lane > 1 ? FlxG::width / 2 + 25 : 0); }

// The player's lanes lie on the right half.
void moveToSide(Note& note) {
    // In a window 1280 wide the player's notes move 640 to the right. With middle scroll the
    // opponent's lanes 0 and 1 move 310, and lanes 2 and 3 move 975.
    if (note.mustPress) note.set_x(note.x + FlxG::width / 2);
    else if (ClientPrefs::data->middleScroll) note.set_x(note.x + middleScrollShift(note.noteData));
}
} // namespace

void Playfield::readSpeed() {
    auto& song = PlayState::SONG;
    // Written as a negated comparison so that NaN is caught too. The correction goes into the song
    // itself.
    if (!(song.speed() > 0) || !std::isfinite(song.speed())) song.set("speed", 1.0);
    const double ofChart = song.speed();
    const double chosen = ClientPrefs::getGameplaySetting("scrollspeed").to<double>();
    songSpeedType = ClientPrefs::getGameplaySetting("scrolltype").to<std::string>();
    // A chart speed of 2.5 with a chosen 1.2 gives 3 when multiplicative and 1.2 when constant;
    // another type keeps 2.5.
    set_songSpeed(songSpeedType == "multiplicative" ? ofChart * chosen
                  : songSpeedType == "constant"     ? chosen
                                                    : ofChart);
}

// What is missing or can't be read is silent.
void Playfield::loadTracks(const std::string& ownVoice, const std::string& otherVoice) {
    const auto& song = PlayState::SONG;
    // All three sounds are made even for a song without voices, so their lengths can be asked
    // without a check for null.
    for (Ref<FlxSound>* track : {&vocals, &opponentVocals, &inst}) FlxG::sound->list->add(*track = make<FlxSound>());
    inst->loadEmbedded(Paths::inst(song.song()));
    if (song.needsVoices()) {
        vocals->loadEmbedded(Tracks::ownVoice(song.song(), ownVoice));
        opponentVocals->loadEmbedded(Tracks::opponentVoice(song.song(), otherVoice));
    }
    Tracks{vocals, opponentVocals}.set_pitch(playbackRate);
}

// Put together anew at each call, so it has whichever music is current.
Tracks Playfield::tracks() const { return {FlxG::sound->music, vocals, opponentVocals}; }

void Playfield::startMusic(const Function& whenOver) {
    startingSong = false;
    // inst only lends its sound. What is heard and timed from here on is FlxG::sound->music, so
    // the pitch and the ending are set there.
    FlxG::sound->playMusic(inst->sound, 1, false);
    const Ref<FlxSound> music = FlxG::sound->music;
    music->set_pitch(playbackRate);
    music->onComplete = whenOver;
    songLength = music->get_length();
}

// A last note at 60,000 and voices of 58,000 ms give 61,000. Only the start of a hold counts, not
// its length.
double Playfield::lengthWithoutMusic() const {
    double last = 0;
    for (const ChartSection& section : PlayState::SONG.notes())
        for (const Value& list : section.sectionNotes())
            if (const ChartNote entry(list); isNote(entry)) last = std::max(last, entry.time() + 1000);
    return std::max({last, vocals->get_length(), opponentVocals->get_length()});
}

void Playfield::makeNotes(double from) {
    const auto& song = PlayState::SONG;
    const double end = inst->get_length() > 0 ? inst->get_length() : lengthWithoutMusic();
    int broken = 0;
    for (const ChartSection& section : song.notes())
        for (const Value& list : section.sectionNotes()) {
            const ChartNote entry(list);
            if (!isNote(entry)) ++broken;
            else if (entry.time() >= from) makeNote(entry, section, end);
        }
    if (broken) trace(song.song() + ": left out " + std::to_string(broken) + " notes without a time or lane");
    // Sections needn't be in order of time, but spawnNotes stops at the first note that is still
    // far off.
    sortByStrumTime(unspawnNotes.data);
}

void Playfield::makeNote(const ChartNote& entry, const ChartSection& section, double end) {
    const double data = entry.list->at(1).to<double>();
    const auto head = make<Note>(entry.time(), int(std::fmod(data, 4)), unspawnNotes.back());
    // Lanes 4 and up belong to the other side. In a section that the player must hit, data 5
    // becomes lane 1 of the opponent; in any other section it is the player's.
    head->mustPress = section.mustHitSection() != (data > 3);
    const double start = std::max(entry.time(), 0.0); // no hold is longer than the song
    // The inner max keeps the upper bound from falling below the lower one when a note starts
    // after the end, which clamp doesn't allow. A hold at 59,000 in a song of 60,000 lasts at most
    // 1,000.
    head->sustainLength = std::clamp(entry.length(), 0.0, std::max(end - start, 0.0));
    head->gfNote = section.gfSection() && data < 4;
    head->set_noteType(entry.type());
    head->scrollFactor->set();
    unspawnNotes.push(head);

    constexpr size_t mostNotes = 200'000; // a mistyped tempo or length would fill the memory with pieces
    constexpr double hair = 1e-6;         // files hold 15 digits, which may lack the last bit of a whole step
    // A hold of 300 with steps of 100 has 3 steps and, as both ends count, 4 pieces: at 0, 100,
    // 200 and 300 after the head. One shorter than a step gets none.
    const int steps = toInt(head->sustainLength / Conductor::stepCrochet + hair);
    for (int step = 0; steps > 0 && step <= steps && unspawnNotes.size() < mostNotes; ++step)
        makePiece(head, entry.time() + Conductor::stepCrochet * step);
    moveToSide(*head);
    if (!noteTypes.contains(entry.type())) noteTypes.push(entry.type());
}

void Playfield::makePiece(const Ref<Note>& head, double time) {
    // The head for the first piece, afterwards the piece made last. Nothing else may be pushed
    // between a head and its pieces.
    const Ref<Note> before = unspawnNotes.back();
    const auto piece = make<Note>(time, head->noteData, before, true, false, &screen);
    piece->mustPress = head->mustPress;
    piece->gfNote = head->gfNote;
    piece->set_noteType((*head->noteType).value_or(""));
    piece->scrollFactor->set();
    piece->parent = head;
    unspawnNotes.push(piece);
    head->tail.push(piece);

    const bool pixel = PlayState::get_isPixelStage();
    piece->correctionOffset = !pixel && ClientPrefs::data->downScroll ? 0 : head->height / 2;
    // A piece is stretched only when its successor is made, so the last one keeps its size as the
    // end of the hold. The division by the rate matches moveNote, where notes scroll at songSpeed
    // / playbackRate.
    if (before->isSustainNote) {
        if (!pixel && before->frameHeight > 0)
            before->scale->set_y(before->scale->y * Note::SUSTAIN_SIZE / before->frameHeight);
        before->scale->set_y(before->scale->y / playbackRate);
        before->updateHitbox();
    }
    moveToSide(*piece);
}

void Playfield::generateStaticArrows(int player) {
    const auto& settings = *ClientPrefs::data;
    const double x = settings.middleScroll ? PlayState::STRUM_X_MIDDLESCROLL : PlayState::STRUM_X,
                 y = settings.downScroll ? FlxG::height - 150 : 50;
    // Receptors are made even when their alpha is 0, since moveNote finds them by lane and leaves
    // a note alone that has none.
    const double shown = player >= 1 ? 1 : !settings.opponentStrums ? 0 : settings.middleScroll ? 0.35 : 1;
    for (int lane = 0; lane < 4; ++lane) {
        const auto strum = make<objects::StrumNote>(x, y, lane, player);
        strum->downScroll = settings.downScroll;
        showStrum(strum, shown);
        if (player < 1 && settings.middleScroll) strum->set_x(strum->x + middleScrollShift(lane));
        (player >= 1 ? playerStrums : opponentStrums)->add(strum);
        strumLineNotes->add(strum);
        strum->postAddedToGroup();
    }
}

// Stable: a head stays before its first piece.
void Playfield::sortByStrumTime(const Ref<ListData>& list) {
    sortSafely(list->items, [](const Value& a, const Value& b) { return PlayState::sortByTime(a, b) < 0; });
}

// Notes are resized from the last usable speed, not from the last one set. Going from 2 to 0 and
// then to 3 scales them by 3 / 2, where a division by 0 would have ruined their size.
double Playfield::set_songSpeed(double value) {
    if (usable(value)) {
        resizeNotes(value / drawnSpeed);
        drawnSpeed = value;
    }
    // Faster notes leave the screen sooner and may go sooner, but not within a step: with steps of
    // 100 at rate 1, speed 2 gives 175 ms, and speed 10 gives 100 instead of 35.
    noteKillOffset = usable(value) ? std::max(Conductor::stepCrochet, 350 / value * playbackRate) : 350;
    return songSpeed = value;
}

// A rate that is zero, negative or not finite is ignored and the old one stays.
double Playfield::set_playbackRate(double value) {
    if (!std::isfinite(value) || value <= 0) return playbackRate;
    if (notes) tracks().set_pitch(value);
    // Needs the old rate, so it comes before the assignment. From 1 to 2 the ratio is 0.5, as
    // notes then scroll half as far per ms of song time.
    resizeNotes(playbackRate / value);
    // Measured in song time, so it widens with the rate and stays equally long for the player.
    Conductor::safeZoneOffset = ClientPrefs::data->safeFrames / 60 * 1000 * value;
    return playbackRate = value;
}

void Playfield::resizeNotes(double ratio) {
    if (ratio == 1 || !notes) return;
    for (const auto& list : {notes->items, unspawnNotes})
        for (const auto& note : list)
            if (note) note->resizeByRatio(ratio);
}

void Playfield::spawnNotes() {
    while (!unspawnNotes.empty() && !unspawnNotes[0]) unspawnNotes.erase(0); // scripts leave holes
    const Ref<Note> first = unspawnNotes[0];
    if (!first) return;
    // Slow notes need longer to cross the screen: 2000 ms at speed 0.5 become 4000. Only the first
    // waiting note's multSpeed counts, for the others as well.
    double ahead = spawnTime * playbackRate;
    if (songSpeed < 1 && songSpeed > 0) ahead /= songSpeed;
    if (first->multSpeed < 1 && first->multSpeed > 0) ahead /= first->multSpeed;

    std::vector<Ref<Note>> due; // those that scripts add meanwhile wait for the next frame
    for (size_t i = 0; i < unspawnNotes.size(); ++i) {
        const Ref<Note> note = unspawnNotes[i];
        if (note && note->strumTime - Conductor::songPosition >= ahead) break;
        if (note) due.push_back(note);
    }
    for (const auto& note : due) {
        // noteSpawned for an earlier note may have taken this one out.
        if (!unspawnNotes.contains(note)) continue;
        notes->insert(0, note);
        note->spawned = true;
        noteSpawned(note);
        // Comes after noteSpawned, so during that call the note is in both lists.
        unspawnNotes.remove(note);
    }
}

// The copy holds references, so a note that is removed meanwhile lives until the loop ends.
// Whether it is alive is asked just before its call, which skips notes that an earlier call has
// killed.
void Playfield::eachNote(const std::function<void(const Ref<Note>&)>& call) {
    std::vector<Ref<Note>> present;
    present.reserve(notes->items.size());
    for (const auto& note : notes->items) present.push_back(note);
    for (const auto& note : present)
        if (note && note->exists && note->alive) call(note);
}

void Playfield::moveNote(const Ref<Note>& note) {
    const auto strum = (note->mustPress ? playerStrums : opponentStrums)->items[size_t(note->noteData)];
    if (!strum) return;
    note->followStrumNote(strum, 0, songSpeed / playbackRate);
    if (note->mustPress) {
        // Under cpuControlled a head waits for its exact time, while a piece is hit as soon as it
        // can be.
        const bool due = note->isSustainNote || note->strumTime <= Conductor::songPosition;
        if (cpuControlled && !note->blockHit && note->canBeHit && due) goodNoteHit(note);
    } else if (note->wasGoodHit && !note->hitByOpponent && !note->ignoreNote) opponentNoteHit(note);
    if (note->isSustainNote && strum->sustainReduce) note->clipToStrumNote(strum);

    if (Conductor::songPosition - note->strumTime <= noteKillOffset) return;
    // With guitarHeroSustains a piece whose head wasn't hit goes without a miss of its own.
    const bool countsForHead = guitarHeroSustains && note->parent && !note->parent->wasGoodHit;
    if (note->mustPress && !cpuControlled && !note->ignoreNote && !endingSong && !countsForHead &&
        (note->tooLate || !note->wasGoodHit))
        noteMiss(note);
    // Reached by hit and missed notes alike once they are older than noteKillOffset.
    invalidateNote(note);
}

void Playfield::invalidateNote(const Ref<Note>& note) {
    const Ref<Note> held = note; // the list may hold it last
    held->kill();
    notes->remove(held, true);
    held->destroy();
}

void Playfield::orderNotes() {
    // With downScroll the receptors are at the bottom, so the largest y has to come last;
    // otherwise the smallest.
    notes->sort([](int order, const Ref<FlxObject>& a, const Ref<FlxObject>& b) { return FlxSort::byY(order, a, b); },
                ClientPrefs::data->downScroll ? FlxSort::ASCENDING : FlxSort::DESCENDING);
}

// Real time. It is multiplied by the rate when compared with song time, so 1.5 allows 30.
static constexpr double mostDrift = 20; // ms

// The clock goes evenly by itself and leans towards the music, so slightly that nobody sees it.
void Playfield::moveClock(double elapsed) {
    double step = elapsed * 1000 * playbackRate;
    const auto& music = FlxG::sound->music;
    // Before the music plays and once the song is ending, the clock runs on elapsed time alone.
    if (!startingSong && !finishTimer && !endingSong && music && music->get_playing()) {
        const double behind = music->get_time() + Conductor::offset - Conductor::songPosition - step;
        const bool isLost = std::abs(behind) > mostDrift * playbackRate; // after a stop of the machine
        // In a frame of 16 ms at rate 1, a clock 10 ms behind gains 10 * 0.016 * 5 = 0.8 ms, with
        // 1.6 as the limit. When lost it jumps, and lands exactly on the music's time plus the
        // offset.
        step += isLost ? behind : std::clamp(behind * elapsed * 5, -step / 10, step / 10);
    }
    Conductor::songPosition += step;
}

void Playfield::stayWithMusic() {
    const auto& music = FlxG::sound->music;
    // With a noteOffset of -100 the check begins 100 ms into the music.
    if (!startingSong && music && music->get_time() >= -ClientPrefs::data->noteOffset && hasDrifted()) resyncVocals();
}

// A voice that has ended before the band can't be beside it any more.
bool Playfield::hasDrifted() const {
    // Takes out the offset that moveClock adds, so it compares with the tracks' own times. The
    // music must exist, which stayWithMusic has checked.
    const double position = Conductor::songPosition - Conductor::offset;
    const auto isOff = [&](const Ref<FlxSound>& track) {
        return std::abs(track->get_time() - position) > mostDrift * playbackRate;
    };
    const auto voiceIsOff = [&](const Ref<FlxSound>& track) {
        return track && track->get_length() > 0 && position <= track->get_length() && isOff(track);
    };
    return isOff(FlxG::sound->music) || voiceIsOff(vocals) || voiceIsOff(opponentVocals);
}

void Playfield::resyncVocals() {
    // Once the song is ending, tracks that have finished must not be started again.
    if (finishTimer || endingSong) return;
    tracks().set_pitch(playbackRate);
    tracks().play();
    Conductor::songPosition = FlxG::sound->music->get_time();
}

} // namespace states
