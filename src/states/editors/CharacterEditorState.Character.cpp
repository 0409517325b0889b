/*
 * Puts a character into the scene and keeps its file complete for saving. Either addCharacter
 * makes a new object from _char, or show loads a record into the present one, for the template and
 * for a file that is taken in. Both then complete the file, place the singer and rebuild the
 * animation list; show also refreshes the tabs, which addCharacter leaves to its callers. _char
 * and unnamed decide the path that work gives the file.
 */
#include "states/editors/CharacterEditorState.hpp"

#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/CharacterFile.hpp"
#include "objects/HealthIcon.hpp"
#include "states/editors/ContentFiles.hpp"

#include <filesystem>

namespace states::editors {

using backend::Paths;
using objects::Character, objects::CharacterAnimData;
using Self = CharacterEditorState;

// The signs of an opponent or a girlfriend win over those of a player: "bf-opponent" and "gf-dead"
// both give true, "someone-player" gives false. A name with none of these signs gives true.
bool Self::predictCharacterIsNotPlayer(const std::string& name) {
    const bool isPlayer =
        name == "bf" || name.starts_with("bf-") || name.ends_with("-player") || name.ends_with("-dead");
    return !isPlayer || name.ends_with("-opponent") || name.starts_with("gf-") || name.ends_with("-gf") || name == "gf";
}

// Instead of the present one, and as deep in the scene. One that is loaded anew stays on its side.
void Self::addCharacter(bool reload) {
    // With reload set there must be a character already, since its side is taken from it.
    const Ref<Character> old = character;
    const bool isPlayer = reload ? old->isPlayer : !predictCharacterIsNotPlayer(_char);
    character = make<Character>(0, 0, _char, isPlayer);
    completeFile();
    // A side that the file states wins over the guess from the name.
    if (!reload && character->editorIsPlayer.value_or(isPlayer) != isPlayer) {
        character->isPlayer = !isPlayer;
        // A player faces the opposite way to what the file says, an opponent faces as it says.
        character->flipX = character->isPlayer != character->originalFlipX;
    }
    unnamed = false;
    character->debugMode = true;
    if (old) {
        // The new one goes in while the old one still marks the place in members; after that the
        // old one can be taken out and destroyed.
        insert(members.indexOf(old), character);
        remove(old, true);
        old->destroy();
    } else add(character);
    updateCharacterPositions();
    reloadAnimList();
    // The bar and the icon may not exist yet when the first character is added.
    if (healthBar && healthIcon) updateHealthBar();
    showValues();
    // Comes last, because work gathers the completed file, the animation list and the side that
    // were set above.
    readFrom(Paths::getPath("characters/" + _char + ".json", "TEXT", "", true), work().record);
}

// What it doesn't say is written as the game reads that: others may count on it. One that can't be read says nothing.
void Self::completeFile() {
    const objects::CharacterFileData file(character->file);
    const List<int> shades;
    for (const int shade : file.healthbar_colors()) shades.push(shade);
    file.set("vocals_file", file.vocals_file());
    file.set("no_antialiasing", file.no_antialiasing());
    file.set("position", file.position());
    file.set("healthicon", file.healthicon());
    // The side matters to a missing flip_x, which is why take sets isPlayer before show gets here.
    file.set("flip_x", file.flip_x(!character->isPlayer));
    file.set("healthbar_colors", shades);
    file.set("camera_position", file.camera_position());
    file.set("sing_duration", file.sing_duration());
    file.set("scale", file.scale());
    // The character reads its fields back from the file, so this follows the last set.
    character->takeValues();
}

// With its animations and where the game would draw it, also at another scale.
void Self::reloadCharacterImage() {
    // Noted first, because new frames drop the animations and updateHitbox overwrites the offset.
    const std::string playing = character->getAnimationName();
    const double x = character->offset->x, y = character->offset->y;
    character->loadImage();
    character->set_color(FlxColor::WHITE);
    character->set_alpha(1);
    character->scale->set(character->jsonScale, character->jsonScale);
    character->updateHitbox();
    // Has to follow updateHitbox, which works out an offset of its own from the new scale.
    character->offset->set(x, y);
    for (const Value& entry : character->animationsArray)
        if (const auto data = entry.to<CharacterAnimData>(); data.isNamed())
            addAnimation(data.anim(), data.name(), data.fps(), data.loop(), data.indices());
    if (!playing.empty()) character->playAnim(playing, true);
}

void Self::reloadCharacterDropDown() {
    characterList = contentNames("characters", "data/characterList.txt");
    // Keeps the drop-down from being empty; chooseCharacter ignores an empty name.
    if (characterList.empty()) characterList.push("");
    charDropDown->setData(FlxUIDropDownMenu::makeStrIdLabelArray(characterList, true));
    charDropDown->set_selectedLabel(_char);
}

void Self::reloadCharacterOptions() {
    if (!UI_characterbox) return;
    showValues();
    reloadAnimationDropDown();
    editSelected();
    updateHealthBar();
}

void Self::updateHealthBar() {
    const auto& shades = character->healthColorArray;
    const int color = FlxColor::fromRGB(shades[0], shades[1], shades[2]);
    healthBar->setColors(color, color);
    healthIcon->changeIcon(character->healthIcon, false);
    // After changeIcon, as the presence asks the icon for its character.
    updatePresence();
}

void Self::updatePresence() {
    backend::DiscordClient::changePresence("Character Editor", "Character: " + _char, healthIcon->getCharacter());
}

void Self::loadTemplate() {
    const List<Value> animations;
    for (const auto& [anim, name] : {std::pair("idle", "BF idle dance"),
                                     {"singLEFT", "BF NOTE LEFT0"},
                                     {"singDOWN", "BF NOTE DOWN0"},
                                     {"singUP", "BF NOTE UP0"},
                                     {"singRIGHT", "BF NOTE RIGHT0"}})
        animations.push(newAnim(anim, name));
    const Ref<Record> file = new Record{{"animations", animations},
                                        {"vocals_file", nullptr},
                                        {"no_antialiasing", false},
                                        {"image", "characters/BOYFRIEND"},
                                        {"position", List<int>{0, 0}},
                                        {"healthicon", "face"},
                                        {"flip_x", false},
                                        {"healthbar_colors", List<int>{161, 161, 161}},
                                        {"camera_position", List<int>{0, 0}},
                                        {"sing_duration", 4},
                                        {"scale", 1}};
    // The callback holds the record itself, so it doesn't matter how late it runs.
    unlessUnsaved([this, file] {
        // From here on work names the file after its image, "characters/BOYFRIEND.json", and not
        // after the character that was shown before.
        unnamed = true;
        show(file);
    });
}

void Self::show(const Ref<Record>& file) {
    character->animOffsets.clear(); // those of the animations before
    character->loadCharacterFile(file);
    completeFile();
    character->set_color(FlxColor::WHITE);
    character->set_alpha(1);
    reloadAnimList();
    updateCharacterPositions();
    showCharacter();
}

EditorFiles::Work Self::work() {
    const Ref<Record> file = new Record;
    file->entries = character->file->entries;
    file->set("animations", anims);
    file->set("_editor_isPlayer", character->isPlayer);
    const std::string& picture = character->imageFile;
    // "characters/BOYFRIEND" becomes "BOYFRIEND". Without a slash rfind gives npos, and npos + 1
    // is 0, so the whole name is kept.
    return {file, "characters/" + (unnamed ? picture.substr(picture.rfind('/') + 1) : _char) + ".json"};
}

// Whoever was saved as somebody new is that one from then on, where the game finds him.
void Self::saved(const std::string&, const std::string& file) {
    const std::string name = std::filesystem::path(file).stem().string();
    // A file saved where the game wouldn't find it under that name leaves _char as it was.
    if (Paths::find(Paths::getPath("characters/" + name + ".json", "TEXT", "", true)) == file) {
        _char = name;
        unnamed = false;
        // work().path is asked after _char and unnamed are set, so it is already the new path.
        cameFrom(file, work().path);
    }
    reloadCharacterDropDown();
}

void Self::take(const Ref<Record>& file, const std::string& name) {
    _char = name;
    // A file that doesn't state a side leaves the present one.
    character->isPlayer = objects::CharacterFileData(file)._editor_isPlayer().value_or(character->isPlayer);
    show(file);
}

} // namespace states::editors
