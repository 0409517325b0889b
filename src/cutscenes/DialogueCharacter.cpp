/*
 * Loads a portrait from its JSON file and plays its expressions. Each expression becomes two
 * animations, one for talking under its own name and one for the pose with IDLE_SUFFIX behind it.
 * After playAnim() has chosen one, moveLips() is to be called frame by frame: it repeats the
 * talking until all is said and then changes to the pose.
 */
#include "cutscenes/DialogueCharacter.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "core/Json.hpp"
#include "core/Trace.hpp"
#include "engine/window/Assets.hpp"

namespace cutscenes {

using backend::Paths;

void DialogueCharacter::construct(double atX, double atY, const Maybe<std::string>& character) {
    FlxSprite::construct(atX, atY);
    // The wanted name is kept even when the file of the default character has to stand in, so a
    // search by name still finds this portrait.
    curCharacter = character.value_or(DEFAULT_CHARACTER);
    // The file must be read first, as it names the image and the animations.
    reloadCharacterJson(curCharacter);
    set_frames(Paths::getSparrowAtlas("dialogue/" + jsonFile.image()));
    reloadAnimations();
}

// A broken file counts as a missing one.
void DialogueCharacter::reloadCharacterJson(const std::string& character) {
    const auto named = [](const std::string& name) { return "images/dialogue/" + name + ".json"; };
    const std::string usual = Paths::getSharedPath(named(DEFAULT_CHARACTER));
    // A missing file is passed over silently, a broken one is traced; both lead on to the default.
    // If that fails too, an empty record replaces what jsonFile held before.
    for (const std::string& path : {Paths::getPath(named(character), "TEXT", "", true), usual}) {
        const auto text = Assets::read(path);
        if (!text && path != usual) continue;
        try {
            if (!text) throw Error("the file can't be read");
            const Value read = json::parse(*text);
            if (read.kind() != Kind::Record) throw Error("it holds no portrait");
            jsonFile = read.to<DialogueCharacterFile>();
            return;
        } catch (const Error& error) { trace("Error loading the portrait \"" + character + "\": " + error.message); }
    }
    jsonFile = DialogueCharacterFile(new Record);
}

void DialogueCharacter::reloadAnimations() {
    antialiasing = backend::ClientPrefs::data->antialiasing && !jsonFile.no_antialiasing();
    dialogueAnimations.clear();
    for (const DialogueAnimation& expression : jsonFile.animations()) {
        if (!expression) continue;
        const std::string name = expression.anim();
        // Unless isGhost is set, the talking runs only once, since moveLips() waits for its end to
        // decide what follows.
        animation->addByPrefix(name, expression.loop_name(), 24, isGhost);
        animation->addByPrefix(name + IDLE_SUFFIX, expression.idle_name(), 24);
        dialogueAnimations.set(name, expression);
    }
}

void DialogueCharacter::playAnim(const Maybe<std::string>& wanted, bool playIdle) {
    std::string name = wanted.value_or("");
    const auto known = dialogueAnimations.all();
    // An unknown or missing name is replaced by a random expression among those loaded.
    if (!known.empty() && !dialogueAnimations.has(name))
        name = known[size_t(FlxG::random->int_(0, int(known.size()) - 1))].first;
    if (known.empty())
        trace("Offsets not found! Dialogue character is badly formatted, anim: " + name + ", " +
              (playIdle ? "idle anim" : "loop anim"));

    const DialogueAnimation expression = dialogueAnimations.get(name);
    const std::string loop = expression.loop_name();
    // Without a talking animation of its own, an expression shows its pose at once, with the
    // offsets of the pose.
    playIdle |= expression && (loop.empty() || loop == expression.idle_name());
    animation->play(playIdle ? name + IDLE_SUFFIX : name);
    const List<double> place = playIdle ? expression.idle_offsets() : expression.loop_offsets();
    offset->set(place[0], place[1]);
}

bool DialogueCharacter::animationIsLoop() const {
    return *animation->curAnim && !animation->curAnim->name->ends_with(IDLE_SUFFIX);
}

void DialogueCharacter::moveLips(bool saidAll) {
    const Ref<FlxAnimation> shown = animation->curAnim;
    if (!shown || !shown->finished) return;
    // The change to the pose waits for the end of the running animation, so the mouth doesn't stop
    // halfway.
    if (!saidAll) animation->play(shown->name, true);
    else if (animationIsLoop()) playAnim(*shown->name, true);
}

// Slower letters mean slower lips: 0.05 seconds give 24 frames a second, 0.1 give 19.2, and from
// 0.175 on it stays at 12.
void DialogueCharacter::talkAt(double secondsALetter) {
    if (const Ref<FlxAnimation> shown = animation->curAnim)
        shown->frameRate = std::clamp(24 - (secondsALetter - 0.05) / 5 * 480, 12.0, 48.0);
}

} // namespace cutscenes

CLASS(cutscenes::DialogueCharacter, "cutscenes.DialogueCharacter", FlxSprite) {
    STATICS(IDLE_SUFFIX, DEFAULT_CHARACTER, DEFAULT_SCALE);
    MEMBERS(jsonFile, dialogueAnimations, startingPos, isGhost, curCharacter, skiptimer, skipping, reloadCharacterJson,
            reloadAnimations, playAnim, animationIsLoop);
}
