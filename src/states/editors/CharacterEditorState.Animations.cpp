/*
 * Lists the character's animations, on screen and in a drop-down, and edits them. anims is the
 * character's animationsArray, and curAnim is the place in it that the lines, the drop-down and
 * the fields share. Changes go into the entries of anims and into the loaded character, after
 * which reloadAnimList rebuilds the display and selects the first animation again. Line i of
 * animsTxtGroup belongs to anims[i], so both must keep the same order.
 */
#include "states/editors/CharacterEditorState.hpp"

#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"
#include "objects/CharacterFile.hpp"
#include "objects/Menus.hpp"
#include "states/editors/Form.hpp"

#include <cmath>

namespace states::editors {

using objects::CharacterAnimData;
using Self = CharacterEditorState;

namespace {
std::string lineFor(const CharacterAnimData& entry) {
    return entry.anim() + ": " + entry.get<Value>("offsets").toString();
}
} // namespace

void Self::addAnimationsUI() {
    Form form(this, UI_characterbox, "Animations");
    animationInputText = form.field(15, 85, 80, "", "Animation name:");
    animationNameInputText = form.field(15, 120, 150, "", "Animation Symbol Name/Tag:");
    animationIndicesInputText = form.field(15, 160, 250, "", "ADVANCED - Animation Indices:");
    animationFramerate = form.stepper(185, 85, {.by = 1, .min = 0, .max = 240}, 24, "Framerate:");
    animationLoopCheckBox = form.check(185, 119, "Should it Loop?", false);
    form.button(70, 220, "Add/Update", &Self::updateAnimation);
    form.button(180, 220, "Remove", &Self::removeAnimation);
    animationDropDown = form.dropDown(15, 30, {""}, &Self::fillAnimationFields, "Animations:");
    reloadAnimList();
    editSelected();
}

// Needs curAnim to lie within anims. The result stands for the record in the list, so what
// storeOffset sets on it is saved along with anims.
CharacterAnimData Self::selected() const { return anims[size_t(curAnim)].to<CharacterAnimData>(); }

void Self::reloadAnimList() {
    anims = character->animationsArray;
    curAnim = 0;
    // The offset kept for undo belongs to the animation that was selected before.
    undoOffsets = List<double>(Null());
    if (!anims.empty()) character->playAnim(selected().anim(), true);

    // As large as usual, or so that all of them have room above the icon.
    const double top = 32, height = std::min(20.0, (FlxG::height - 150 - top) / double(anims.size()));
    // recycle takes killed lines again from the front, which keeps line i for anims[i].
    for (const auto& line : animsTxtGroup->items) line->kill();
    for (size_t i = 0; i < anims.size(); ++i) {
        const auto line = animsTxtGroup->recycle(&classOf<FlxText>()).as<FlxText>();
        // On a screen 720 high, 40 lines share 538 pixels: 13.45 each, with letters of size 10. Up
        // to 26 lines get the full 20.
        line->setFormat({}, int(height * 0.8), FlxColor::WHITE, "left", FlxTextBorderStyle::OUTLINE_FAST,
                        FlxColor::BLACK);
        line->setPosition(10, top + height * double(i));
        line->set_text(lineFor(anims[i].to<CharacterAnimData>()));
        line->scrollFactor->set();
    }
    updateTextColors();
    // The drop-down is missing until addAnimationsUI has made it, which then calls this method
    // again.
    if (animationDropDown) reloadAnimationDropDown();
}

void Self::updateTextColors() {
    for (size_t i = 0; i < animsTxtGroup->items.size(); ++i)
        animsTxtGroup->items[i]->set_color(int(i) == curAnim ? FlxColor::LIME : FlxColor::WHITE);
}

void Self::reloadAnimationDropDown() {
    List<std::string> names;
    for (const Value& entry : anims) names.push(entry.to<CharacterAnimData>().anim());
    if (names.empty()) names.push("NO ANIMATIONS");
    // The ids are the places in the list as text, so editSelected can select by curAnim even if
    // two entries share a name.
    animationDropDown->setData(FlxUIDropDownMenu::makeStrIdLabelArray(names, true));
}

void Self::storeOffset() {
    const CharacterAnimData entry = selected();
    if (!entry.isNamed()) return;
    const auto& offset = character->offset;
    // The entry holds whole numbers, while the character gets the offset as it is.
    entry.set("offsets", List<int>{toInt(offset->x), toInt(offset->y)});
    animsTxtGroup->items[size_t(curAnim)]->set_text(lineFor(entry));
    character->addOffset(entry.anim(), offset->x, offset->y);
}

void Self::editSelected() {
    animationDropDown->set_selectedId(std::to_string(curAnim));
    fillAnimationFields(curAnim);
}

void Self::fillAnimationFields(int index) {
    const auto entry = anims[size_t(index)].to<CharacterAnimData>();
    if (!entry) return;
    animationInputText->set_text(entry.anim());
    animationNameInputText->set_text(entry.name());
    animationLoopCheckBox->set_checked(entry.loop());
    animationFramerate->set_value(entry.fps());
    const std::string indices = Value(entry.indices()).toString();
    animationIndicesInputText->set_text(indices.substr(1, indices.size() - 2)); // without the brackets
}

// A single number without a comma isn't a list.
List<int> Self::writtenIndices() const {
    const List<int> indices;
    const auto pieces = split(trim(*animationIndicesInputText->text), ",");
    for (const auto piece : pieces) {
        // "4,,x,-2" gives 4 and 0: empty pieces and negative numbers are left out, and an
        // unreadable piece counts as 0.
        const int index = parseInt(piece).value_or(0);
        if (pieces.size() > 1 && !piece.empty() && index >= 0) indices.push(index);
    }
    return indices;
}

// The last of that name, which is the one that the game plays, or -1.
int Self::indexOf(const std::string& name) const {
    int index = int(anims.size()) - 1;
    while (index >= 0 && anims[size_t(index)].to<CharacterAnimData>().anim() != name) --index;
    return index;
}

void Self::updateAnimation() {
    const std::string name = animationInputText->text;
    if (name.empty()) return objects::menus::playSound("cancelMenu");
    // An unknown name is added at the end, a known one is changed in place. The push has to reach
    // the character's own list too, because reloadAnimList reads that one again.
    if (indexOf(name) < 0) anims.push(newAnim(name, ""));
    const int index = indexOf(name);
    const auto entry = anims[size_t(index)].to<CharacterAnimData>();
    entry.set("name", animationNameInputText->text);
    entry.set("fps", int(std::floor(animationFramerate->value + 0.5)));
    entry.set("loop", *animationLoopCheckBox->checked);
    entry.set("indices", writtenIndices());
    entry.set("offsets", entry.get("offsets", Value(List<int>{0, 0})));

    // Removed first, so that the animation is made from the new values. Its offset stays in
    // animOffsets, and addAnimation leaves an existing offset alone.
    character->removeAnimation(name);
    addAnimation(name, entry.name(), entry.fps(), entry.loop(), entry.indices());
    reloadAnimList();
    // reloadAnimList has gone back to 0, so the edited entry is selected after it, and the fields
    // and colors are brought in line once more.
    curAnim = index;
    editSelected();
    updateTextColors();
    character->playAnim(name, true);
    trace("Added/Updated animation: " + name);
}

// The name in the text field decides, not the drop-down. Unlike an update, this drops the offset
// as well, or a later animation of the same name would inherit it.
void Self::removeAnimation() {
    const std::string name = animationInputText->text;
    const int index = indexOf(name);
    if (index < 0) return;
    character->removeAnimation(name);
    character->animOffsets.remove(name);
    anims.erase(size_t(index));
    reloadAnimList();
    trace("Removed animation: " + name);
}

void Self::addAnimation(const std::string& anim, const std::string& name, double fps, bool loop,
                        const List<int>& indices) {
    character->addAnimation(anim, name, fps, loop, indices);
    if (!character->animOffsets.has(anim)) character->addOffset(anim);
}

Ref<Record> Self::newAnim(const std::string& anim, const std::string& name) {
    return new Record{{"offsets", List<int>{0, 0}},
                      {"indices", List<int>()},
                      {"fps", 24},
                      {"anim", anim},
                      {"loop", false},
                      {"name", name}};
}

} // namespace states::editors
