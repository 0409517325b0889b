/*
 * Builds a page from the options added to it and keeps the description in step with the selection.
 * Keybind options take a path of their own: accepting one puts up a prompt, and while bindingKey
 * is set, update hands its time to the key listener instead of the list. The key that arrives in
 * bind is stored by name, and updateBind shows it in readable form.
 */
#include "options/BaseOptionsMenu.hpp"

#include "backend/Controls.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/InputFormatter.hpp"
#include "engine/FlxG.hpp"
#include "objects/Menus.hpp"
#include "options/Option.hpp"

namespace options {

using backend::InputFormatter;
namespace menus = objects::menus;

BaseOptionsMenu::BaseOptionsMenu() = default;
BaseOptionsMenu::~BaseOptionsMenu() = default;

void BaseOptionsMenu::construct() {
    OptionList::construct();
    // Only texts left null get a default. This has to come before the heading, which dereferences
    // title.
    if (!title) title = "Options";
    if (!rpcTitle) rpcTitle = "Options Menu";
    backend::DiscordClient::changePresence(rpcTitle);

    add(bg = menus::background("menuDesat", int(0xFFEA71FD)));
    addRows({.x = 210,
             .y = 260,
             .switchShift = 80,
             .gap = 60,
             .evenly = true,
             .bold = false,
             .scale = 1,
             .boxX = 0,
             .boxY = 0,
             .top = 0,
             .bottom = FlxG::height / 2.0 + 160},
            false);
    add(descBox = menus::shade(0, 0, 1, 1));

    const auto heading = make<objects::Alphabet>(75, 45, *title, true);
    heading->setScale(0.6);
    heading->set_alpha(0.4);
    add(heading);

    descText = menus::outlined(50, 600, FlxG::width - 100, 32, "center", "", 2.4);
    add(descText);

    // Fills descText and places descBox, so both must exist by now.
    changeSelection();
    reloadCheckboxes();
}

Ref<Option> BaseOptionsMenu::addOption(const Ref<Option>& option) {
    optionsArray.push(option);
    return option;
}

void BaseOptionsMenu::changeSelection(int change) {
    OptionList::changeSelection(change);
    descText->set_text(curOption->description);
    descText->screenCenter(FlxAxes::Y);
    // Centring first keeps the middle of the text 270 below the middle of the screen, however many
    // lines it has.
    descText->set_y(descText->y + 270);
    descBox->setPosition(descText->x - 10, descText->y - 10);
    // The box is 20 wider than the text and starts 10 to its left, which leaves a margin of 10 on
    // either side.
    descBox->setGraphicSize(int(descText->width + 20), int(descText->height + 25));
    descBox->updateHitbox();
}

void BaseOptionsMenu::updateTextFrom(const Ref<Option>& option) {
    // The option is passed along because the row being refreshed need not be the chosen one.
    if (option->get_type() == "keybind") updateBind({}, option);
    else OptionList::updateTextFrom(option);
}

void BaseOptionsMenu::update(double elapsed) {
    if (!bindingKey) return OptionList::update(elapsed);
    // Steps past OptionList, so that a key pressed for a binding does not also work the list.
    MusicBeatSubstate::update(elapsed);
    bindingKeyUpdate(elapsed);
}

bool BaseOptionsMenu::bindsGamepad() const { return get_controls()->controllerMode; }

void BaseOptionsMenu::accept() {
    if (curOption->get_type() != "keybind") return OptionList::accept();
    ask(*this, curOption->name, bg->color);
    bindingKey = true;
}

void BaseOptionsMenu::bind(int key) {
    // A code that has no name is stored as NONE.
    const Maybe<std::string> name = bindsGamepad() ? FlxGamepadInputID::toString(key) : FlxKey::toString(key);
    curOption->keys->set(Option::device(), name.value_or("NONE"));
    curOption->setValue(name.value_or("NONE"));
    updateBind();
}

void BaseOptionsMenu::closeBinding() {
    bindingKey = false;
    stopAsking(*this);
}

void BaseOptionsMenu::resetValues() {
    if (curOption->get_type() != "keybind") return OptionList::resetValues();
    curOption->setValue(curOption->defaultKeys->get(Option::device()));
    updateBind();
    curOption->change();
}

void BaseOptionsMenu::updateBind(const Maybe<std::string>& text, const Ref<Option>& given) {
    const Ref<Option> option = given ? given : curOption;
    const auto nameOf = [&](const std::string& key) {
        // The option stores a key's name, so it is turned into a code first, which is what the
        // formatter takes.
        return bindsGamepad() ? InputFormatter::getGamepadName(FlxGamepadInputID::fromString(key))
                              : InputFormatter::getKeyName(FlxKey::fromString(key));
    };
    option->set_text(text ? *text : nameOf(option->getValue().toString()));
    fitKeyName(option->child, MAX_KEYBIND_WIDTH);
}

} // namespace options

CLASS(options::BaseOptionsMenu, "options.BaseOptionsMenu", options::OptionList) {
    MEMBERS(descBox, descText, title, rpcTitle, bg, bindingKey, holdingEsc, bindingBlack, bindingText, bindingText2,
            MAX_KEYBIND_WIDTH, addOption, updateBind, bindingKeyUpdate, closeBinding, playstationCheck);
}
