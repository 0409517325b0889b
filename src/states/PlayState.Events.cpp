/*
 * Carries out the song events the engine knows and passes every event on to stages and scripts.
 * triggerEvent() parses both texts into an Event, looks the name up in builtIn, lets that handler
 * act, and then hands the same Event to the stages, so defaults and limits a handler writes into
 * number1 and number2 reach them too. Scripts come last and get the texts as they were given. A
 * name that isn't in the table skips the first step only.
 */
#include "states/PlayState.hpp"

#include "backend/BaseStage.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs, objects::Character, vexillua::LuaUtils;

namespace {
// The number a text begins with.
Maybe<double> leadingNumber(std::string_view text) {
    const double number = parseFloat(text);
    // Null stands for "no number given", so that each handler can choose its own default; an
    // infinite value counts as none too.
    return std::isfinite(number) ? number : Maybe<double>();
}

// Halves go up, also below zero: 2.5 gives 3 and −2.5 gives −2.
double rounded(double number) { return std::floor(number + 0.5); }

// An event on its way. Stages get the numbers as its own handling leaves them.
struct Event : backend::SongEvent {
    PlayState& play;

    double first(double otherwise) { return number(number1, otherwise); }
    double second(double otherwise) { return number(number2, otherwise); }
    static std::string word(const std::string& value) { return toLower(trim(value)); }

private:
    // Takes the field by reference on purpose: the default is stored in the event, not just
    // returned, and a later reader finds it there.
    static double number(Maybe<double>& number, double otherwise) {
        if (!number) number = otherwise;
        return *number;
    }
};

bool isGirlfriend(const std::string& name) { return name == "gf" || name.starts_with("gf-"); }

// 1 is the player, 2 the girlfriend, whatever else the opponent.
const Ref<Character>& numbered(PlayState& play, double number) {
    // Returns the field of `play` itself, which may hold null; callers have to test it.
    return number == 1 ? play.boyfriend : number == 2 ? play.gf : play.dad;
}

const Ref<Character>& named(PlayState& play, const std::string& word, double number) {
    if (word == "bf" || word == "boyfriend") return play.boyfriend;
    if (word == "gf" || word == "girlfriend") return play.gf;
    // Reached for each word that names neither of the two, such as "dad", whose number is then 0
    // and so means the opponent.
    return numbered(play, number);
}

void hey(Event& event) {
    const std::string who = Event::word(event.value1);
    // A word that fits neither test makes both of them pose.
    const bool onlyPlayer = who == "bf" || who == "boyfriend" || who == "0";
    const bool onlyGirlfriend = who == "gf" || who == "girlfriend" || who == "1";
    // A missing time becomes 0.6 through second(), and one of zero or less is overwritten with it,
    // so number2 is surely set on the next line.
    if (event.second(0.6) <= 0) event.number2 = 0.6;
    const double seconds = *event.number2;
    PlayState& play = event.play;
    // When the opponent is a girlfriend character, that one cheers in place of `gf`.
    const auto& girlfriend = play.dad->curCharacter.starts_with("gf") ? play.dad : play.gf;
    if (!onlyPlayer && girlfriend) girlfriend->pose("cheer", seconds);
    if (!onlyGirlfriend) play.boyfriend->pose("hey", seconds);
}

void setGfSpeed(Event& event) {
    // Speeds below 1 are raised to 1, as 0 would make the dance period 0 and stop her dancing.
    // Rounding affects only gfSpeed: for 1.5 it becomes 2, while stages still read 1.5.
    if (event.first(1) < 1) event.number1 = 1.0;
    event.play.gfSpeed = toInt(rounded(*event.number1));
}

void addCameraZoom(Event& event) {
    const auto camera = FlxG::get_camera();
    // Leaves before the defaults are filled in, so stages may find number1 and number2 null here.
    if (!ClientPrefs::data->camZooms || camera->zoom >= 1.35) return;
    camera->set_zoom(camera->zoom + event.first(0.015));
    event.play.camHUD->set_zoom(event.play.camHUD->zoom + event.second(0.03));
}

void playAnimation(Event& event) {
    const double number = event.number2 ? rounded(*event.number2) : 0;
    if (const auto& who = named(event.play, Event::word(event.value2), number)) who->pose(event.value1);
}

void cameraFollowPos(Event& event) {
    PlayState& play = event.play;
    if (!play.camFollow) return;
    // One number is enough to pin the camera, and the other then counts as 0: 100 with no second
    // number gives (100, 0). With neither, the flag is cleared and sections steer the camera
    // again.
    play.isCameraOnForcedPos = event.number1 || event.number2;
    if (play.isCameraOnForcedPos) play.camFollow->setPosition(event.first(0), event.second(0));
}

void altIdleAnimation(Event& event) {
    // The number is cut here, not rounded as in playAnimation(): 1.9 means 1, the player.
    const auto& who = named(event.play, Event::word(event.value1), std::trunc(event.number1.value_or(0)));
    if (!who) return;
    who->idleSuffix = event.value2;
    who->recalculateDanceIdle();
}

void screenShake(Event& event) {
    const std::pair<const std::string&, const Ref<FlxCamera>&> shakes[] = {{event.value1, event.play.camGame},
                                                                           {event.value2, event.play.camHUD}};
    for (const auto& [value, camera] : shakes) {
        const auto parts = split(value, ",");
        const auto part = [&](size_t i) { return i < parts.size() ? leadingNumber(parts[i]).value_or(0) : 0; };
        // Each value reads "seconds,strength", the reverse of what shake() takes: "0.5,0.01"
        // becomes shake(0.01, 0.5). A missing part counts as 0 and so means no shake.
        if (part(0) > 0 && part(1) != 0) camera->shake(part(1), part(0));
    }
}

// The one before stays where it is, out of sight, and can come back at once.
void replace(PlayState& play, Ref<Character>& present, const Map<Ref<Character>>& known, const std::string& name,
             int slot) {
    // Loads the character now if it wasn't preloaded. If it still isn't known afterwards, the
    // present one stays.
    if (!known.has(name)) play.addCharacterToList(name, slot);
    const auto next = known.get(name);
    if (!next) return;
    const double alpha = present->alpha;
    present->set_alpha(0.00001);
    // `present` refers to the field in PlayState, so this assignment is the actual switch. The
    // alpha was read before the old character was hidden, so the new one looks as faded as that
    // one did.
    present = next;
    present->set_alpha(alpha);
}

void changeCharacter(Event& event) {
    PlayState& play = event.play;
    const std::string slot = Event::word(event.value1), &name = event.value2;
    // These numbers differ from those of numbered(): here 0 is the player and 1 the opponent. "bf"
    // needs no case of its own, since a word without a number ends up as 0.
    const double number = slot == "gf" || slot == "girlfriend"  ? 2
                          : slot == "dad" || slot == "opponent" ? 1
                                                                : std::trunc(event.number1.value_or(0));
    if (number == 0) {
        if (play.boyfriend->curCharacter != name) {
            replace(play, play.boyfriend, play.boyfriendMap, name, 0);
            play.iconP1->changeIcon(play.boyfriend->healthIcon);
        }
        play.setOnScripts("boyfriendName", play.boyfriend->curCharacter);
    } else if (number == 1) {
        if (play.dad->curCharacter != name) {
            const bool wasGirlfriend = isGirlfriend(play.dad->curCharacter);
            replace(play, play.dad, play.dadMap, name, 1);
            // Keeps two girlfriends from standing on stage at once: `gf` is hidden when one takes
            // the opponent's place, and shown again when that one leaves.
            if (play.gf && isGirlfriend(play.dad->curCharacter)) play.gf->visible = false;
            else if (play.gf && wasGirlfriend) play.gf->visible = true;
            play.iconP2->changeIcon(play.dad->healthIcon);
        }
        play.setOnScripts("dadName", play.dad->curCharacter);
    } else if (number == 2 && play.gf) {
        if (play.gf->curCharacter != name) replace(play, play.gf, play.gfMap, name, 2);
        play.setOnScripts("gfName", play.gf->curCharacter);
    }
    // Runs even if nobody was replaced; the colours come after the switch because they have to
    // match the new characters.
    play.reloadHealthBarColors();
}

void changeScrollSpeed(Event& event) {
    PlayState& play = event.play;
    if (play.songSpeedType == "constant") return;
    const double setting = ClientPrefs::getGameplaySetting("scrollspeed").to<double>();
    // Always starts from the chart's speed, so repeated events don't add up: 2 × a setting of 1.5
    // × 1.2 = 3.6, whatever the speed was before.
    const double speed = PlayState::SONG.speed() * setting * event.first(1), seconds = event.second(0);
    if (seconds <= 0) {
        play.set_songSpeed(speed);
        return;
    }
    // The length is in song time, so 2 seconds at playback rate 2 take 1 real second.
    play.songSpeedTween = FlxTween::tween(Ref(&play), {{"songSpeed", speed}}, seconds / play.playbackRate,
                                          {.onComplete = [self = Ref(&play)] { self->songSpeedTween = nullptr; }});
}

// The value as the property wants it; an error when the text says no such thing.
Value fitted(const std::string& text, const Value& present) {
    if (present.isNumber()) {
        const auto number = leadingNumber(text);
        if (!number) throw Error("\"" + text + "\" is no number");
        return *number;
    }
    if (present.kind() == Kind::Bool && text != "true" && text != "false") throw Error("\"" + text + "\" is no flag");
    if (present.isReference() && !present.isString()) throw Error("No text can be stored there");
    return text;
}

void setProperty(Event& event) {
    PlayState& play = event.play;
    try {
        List<std::string> path;
        for (const auto part : split(event.value1, ".")) path.push(std::string(part));
        // A single name is looked up on PlayState itself; for a path such as "a.b.c" the loop
        // finds the object that owns the last part.
        const Value owner = path.size() == 1 ? Value(Ref(&play)) : LuaUtils::getPropertyLoop(path);
        if (owner.isNull()) throwNull();
        // Variables set by scripts have no fixed type, so they take the text as it is.
        const bool free = path.size() == 1 && play.variables.has(event.value1);
        const Value value = free ? event.value2 : fitted(event.value2, LuaUtils::getVarInArray(owner, path.back()));
        LuaUtils::setVarInArray(owner, path.back(), value);
    } catch (const std::exception& error) {
        // Only the first line of the error fits the on-screen debug text. The song goes on,
        // whatever the event asked for.
        const std::string message = error.what();
        play.addTextToDebug("ERROR (\"Set Property\" Event) - " + message.substr(0, message.find('\n')), FlxColor::RED);
    }
}

void playSound(Event& event) { FlxG::sound->play(backend::Paths::sound(event.value1), event.second(1)); }

const std::map<std::string, void (*)(Event&), std::less<>> builtIn = {
    {"Hey!", hey},
    {"Set GF Speed", setGfSpeed},
    {"Add Camera Zoom", addCameraZoom},
    {"Play Animation", playAnimation},
    {"Camera Follow Pos", cameraFollowPos},
    {"Alt Idle Animation", altIdleAnimation},
    {"Screen Shake", screenShake},
    {"Change Character", changeCharacter},
    {"Change Scroll Speed", changeScrollSpeed},
    {"Set Property", setProperty},
    {"Play Sound", playSound},
};
} // namespace

void PlayState::triggerEvent(const std::string& name, const Value& value1, const Value& value2,
                             const Maybe<double>& time) {
    const std::string text1 = value1.to<std::string>(), text2 = value2.to<std::string>();
    // Without a time the Event says 0, while scripts are given null and can tell the difference.
    Event event{{name, text1, text2, leadingNumber(text1), leadingNumber(text2), time.value_or(0)}, *this};
    if (const auto own = builtIn.find(name); own != builtIn.end()) own->second(event);
    stagesFunc([&](const Ref<backend::BaseStage>& stage) { stage->onEvent(event); });
    callOnScripts("onEvent", {name, text1, text2, Value(time)});
}

} // namespace states
