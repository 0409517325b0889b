/*
 * Builds the mod list screen and keeps what it shows in step with the chosen mod. create() reads
 * the list into modsList, then makes the rows, the button column and, if there are mods, the
 * detail panels with their five buttons; each part is placed from the edges of one made earlier,
 * so the order of these calls matters. After that, curSelectedMod and centerMod are the shared
 * state: updateModDisplayData() brings the window of rows, the icon, the name, the texts and the
 * button colours into line with them. Callbacks given to buttons hold the screen weakly.
 */
#include "states/ModsMenuState.hpp"

#include "backend/Controls.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Trace.hpp"
#include "engine/objects/FlxSpriteUtil.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Menus.hpp"
#include "states/MenuButton.hpp"
#include "states/ModItem.hpp"

namespace states {

using backend::Mods, backend::Paths;
namespace menus = objects::menus;

namespace {
constexpr int modIsOn = int(0xFF008000), modIsOff = int(0xFFFF6666);
constexpr double rowHeight = 86, nameRoom = 620, nameScale = 0.8;
} // namespace

ModsMenuState::ModsMenuState() = default;
ModsMenuState::~ModsMenuState() = default;

// The folder is only remembered here, since there are no rows before create(). addRows() turns it
// into an index; a name that isn't in the list leaves curSelectedMod as it was, at 0 for a new
// screen.
void ModsMenuState::construct(const Maybe<std::string>& folder) {
    MusicBeatState::construct();
    startMod = folder;
}

// Reads modsList anew on each call, so a caller sees a changed list at once and nothing has to be
// refreshed.
List<std::string> ModsMenuState::folders(const char* which) const {
    return modsList->get(which).to<List<std::string>>();
}

// The test for a negative index must come before the cast, which would turn −1 into a huge
// position.
Ref<ModItem> ModsMenuState::row(int index) const {
    return index < 0 ? nullptr : modsGroup->members[size_t(index)].as<ModItem>();
}

// The screen holds its buttons and they hold these functions, so a strong reference here would
// close a ring that never gets freed. Once the screen is gone, the function does nothing. The
// const_cast is needed because this method is const while the actions change the screen.
Function ModsMenuState::to(void (ModsMenuState::*action)()) const {
    return [screen = Weak(const_cast<ModsMenuState*>(this)), action] {
        if (const auto self = screen.get()) (self.get()->*action)();
    };
}

void ModsMenuState::create() {
    Paths::clearStoredMemory();
    Paths::clearUnusedMemory();
    persistentUpdate = false;
    modsList = Mods::parseList();
    Mods::currentModDirectory = folders("all")[0];
    backend::DiscordClient::changePresence("In the Menus");

    add(bg = menus::background("menuDesat", int(0xFF665AFF)));
    bgList = make<FlxSprite>(FlxG::width / 2.0 - 600, FlxG::height / 2.0 - 320); // all else is placed beside it
    bgList->makeGraphic(340, 440, FlxColor::TRANSPARENT, true);
    FlxSpriteUtil::drawRoundRectCorners(bgList, 0, 0, 340, 440, 15, 15, 15, 15, FlxColor::BLACK);
    bgList->set_alpha(0.6);
    // The rows come first because they also settle curSelectedMod and the background's first
    // colour. The button column has to exist before the empty notice, which changes two of its
    // buttons.
    addRows();
    addButtonColumn();
    if (folders("all").empty()) addEmptyNotice();
    else {
        addDetails();
        addModButtons();
        // Added only now, after its position and size have served the other parts, and just before
        // the rows, so that they are drawn on top of it.
        add(bgList);
        add(modsGroup);
        _lastControllerMode = get_controls()->controllerMode;
    }
    changeSelectedMod();
    MusicBeatState::create();
}

void ModsMenuState::addRows() {
    modsGroup = make<FlxSpriteGroup>();
    int place = 0;
    for (const std::string& folder : folders("all")) {
        if (startMod && folder == *startMod) curSelectedMod = place;
        const auto item = make<ModItem>(folder);
        item->showState(isOff(folder));
        modsGroup->add(item);
        ++place;
    }
    // Sets the colour directly, so the screen opens in the chosen mod's colour instead of fading
    // to it.
    if (const auto chosen = row(curSelectedMod)) bg->set_color(chosen->bgColor);
}

void ModsMenuState::addButtonColumn() {
    const auto addButton = [this](double y, const char* label, void (ModsMenuState::*action)()) {
        const auto button = make<MenuButton>(bgList->x, y, int(bgList->width), 80, Maybe<std::string>(label),
                                             Ref<FlxGraphic>(), to(action));
        add(button);
        return button;
    };
    // Gives a button its resting colour and puts it back whenever the focus leaves. The callback
    // holds the background weakly, so it doesn't keep the sprite alive.
    const auto coloured = [](const Ref<MenuButton>& button, int color) {
        button->bg->set_color(color);
        button->focusChangeCallback = [back = Weak(button->bg), color](bool focused) {
            if (const auto sprite = back.get(); sprite && !focused) sprite->set_color(color);
        };
    };
    buttonReload = addButton(bgList->y + bgList->height + 20, "RELOAD", &ModsMenuState::reload);
    const double below = buttonReload->y + buttonReload->bg->height + 20;
    // Both switches get the same `below`, so they lie on top of each other; checkToggleButtons()
    // makes sure that just one of them is visible and enabled. They are assigned inside the call
    // because that method reads the two fields.
    coloured(buttonEnableAll = addButton(below, "ENABLE ALL", &ModsMenuState::enableAll), modIsOn);
    coloured(buttonDisableAll = addButton(below, "DISABLE ALL", &ModsMenuState::disableAll), modIsOff);
    checkToggleButtons();
}

// Until a mod is there.
void ModsMenuState::addEmptyNotice() {
    // With no mods nothing is disabled, so checkToggleButtons() has just chosen DISABLE ALL. It is
    // hidden here and ENABLE ALL is shown in its place, still not enabled.
    buttonDisableAll->visible = false;
    buttonDisableAll->set_enabled(false);
    buttonEnableAll->visible = true;
    const double left = bgList->x + bgList->width + 20;
    noModsTxt = menus::outlined(left, 0, FlxG::width - left - 20, 32, "center",
                                "NO MODS INSTALLED\nPRESS BACK TO EXIT OR INSTALL A MOD", 2);
    add(noModsTxt);
    noModsTxt->screenCenter(FlxAxes::Y);
    add(menus::text(bgList->x + 15, bgList->y + 15, bgList->width - 30, 16, "left", "No Mods found."));
    // With autoPause off the game goes on updating while its window is out of focus, so the list
    // can be read again while the player is busy copying a mod in.
    FlxG::autoPause = false;
}

// Panels are added at once, so whatever belongs on one must be added after it. `top` and `bottom`
// are corner radii: the title panel takes 15 and 0, the description 0 and 15, which makes the two
// look like one box with a gap.
Ref<FlxSprite> ModsMenuState::addPanel(double x, double y, int width, int height, double top, double bottom) {
    const auto panel = make<FlxSprite>(x, y)->makeGraphic(width, height, FlxColor::TRANSPARENT, true);
    // Drawn in white because the tint multiplies the pixels: white takes on whatever colour is
    // set, while black would stay black.
    FlxSpriteUtil::drawRoundRectCorners(panel, 0, 0, width, height, top, top, bottom, bottom, FlxColor::WHITE);
    panel->set_color(FlxColor::BLACK);
    panel->set_alpha(0.6);
    add(panel);
    return panel;
}

void ModsMenuState::addDetails() {
    const double left = bgList->x + bgList->width + 20;
    bgTitle = addPanel(left, bgList->y, 840, 180, 15, 0);
    add(icon = make<FlxSprite>(left + 15, bgTitle->y + 15));
    // This is the middle line of the name, not its top: showName() subtracts half the height from
    // it, so that names of different scales stay centred on the same line.
    modNameInitialY = icon->y + 80;
    modName = make<objects::Alphabet>(icon->x + 165, modNameInitialY, "", true);
    add(modName);

    bgDescription = addPanel(left, bgTitle->y + 200, 840, 450, 0, 15);
    const double bottom = bgDescription->y + bgDescription->height;
    modDesc = menus::text(left + 15, bgDescription->y + 15, bgDescription->width - 30, 24);
    add(modDesc);
    modRestartText = menus::text(left + 15, bottom - 125, bgDescription->width - 30, 16, "right",
                                 "* Moving or Toggling On/Off this Mod will restart the game.");
    add(modRestartText);
    // Lies over the lowest 100 pixels of the description panel, hence the fainter alpha; the
    // restart note at `bottom` − 125 sits just above it.
    bgButtons = addPanel(left, bottom - 100, 840, 100, 0, 15);
    bgButtons->set_alpha(0.2);
}

void ModsMenuState::addModButtons() {
    void (ModsMenuState::*const actions[])() = {&ModsMenuState::moveToTop, &ModsMenuState::moveUp,
                                                &ModsMenuState::moveDown, &ModsMenuState::openSettings,
                                                &ModsMenuState::toggle};
    // The order of `actions` is a contract: the position becomes the index in `buttons`, the frame
    // in the picture and the place on the strip. Index 3 must stay the settings and 4 the switch,
    // as both are fetched by number below. The last button starts at 320 + 400 = 720 and ends at
    // 800 of the panel's 840 pixels.
    for (const auto action : actions) {
        const int place = int(buttons.size());
        const auto button = make<MenuButton>(bgButtons->x + 320 + 100 * place, bgButtons->y + 10, 80, 80,
                                             Maybe<std::string>(), Paths::image("modsMenuButtons"), to(action), 54, 54);
        if (button->icon) {
            button->icon->animation->add("icon", {place});
            button->icon->animation->play("icon");
        }
        buttons.push(button);
        add(button);
        // The first three move the mod, which makes no sense with fewer than two in the list.
        if (place < 3 && folders("all").size() < 2) button->set_enabled(false);
    }
    settingsButton = buttons[3];
    // The colour can't be fixed once as for the column's buttons, because it depends on the chosen
    // mod. It is looked up each time the focus is reported as lost.
    buttons[4]->focusChangeCallback = [screen = Weak(this)](bool focused) {
        const auto self = screen.get();
        const auto chosen = self && !focused ? self->row(self->curSelectedMod) : nullptr;
        if (chosen) self->buttons[4]->bg->set_color(self->isOff(chosen->folder) ? modIsOff : modIsOn);
    };
}

// One disabled mod is enough to offer ENABLE ALL; DISABLE ALL appears only when none is off. With
// three mods and one of them off, ENABLE ALL is shown. Must run again after modsList changes.
void ModsMenuState::checkToggleButtons() {
    const bool someOff = !folders("disabled").empty();
    for (const auto& [button, shown] : {std::pair(buttonEnableAll, someOff), {buttonDisableAll, !someOff}}) {
        button->visible = shown;
        button->set_enabled(shown);
    }
}

// Places every row relative to centerMod, which takes the third of five slots. With centerMod 2,
// rows 0 to 4 show and row 0 starts 5 pixels below the panel's top; with centerMod 3, rows 1 to 5
// show and row 0 lies one rowHeight above that spot, hidden.
void ModsMenuState::updateItemPositions() {
    const int last = std::max(4, centerMod + 2), first = std::max(0, centerMod - 2);
    for (int i = 0; i < modsGroup->get_length(); ++i) {
        const auto item = row(i);
        // A null member is logged and passed over so that the rows after it still get their
        // places.
        if (!item) {
            trace("Mod #" + std::to_string(i) + " is null, maybe it was " + folders("all")[size_t(i)]);
            continue;
        }
        item->visible = i >= first && i <= last;
        item->setPosition(bgList->x + 5, bgList->y + 5 + rowHeight * (i - centerMod + 2));
        item->set_alpha(i == curSelectedMod ? 1 : menus::unchosen);
        item->text->set_alpha(1); // small letters
        item->mark(i == curSelectedMod && hoveringOnMods);
    }
}

void ModsMenuState::updateModDisplayData() {
    const auto chosen = row(curSelectedMod);
    if (!chosen) return;
    menus::tint(this, chosen->bgColor);
    // Scrolls no further than needed to bring the chosen row to the edge of the window. From
    // centerMod 2, choosing row 5 gives 5 − 2 = 3, so rows 1 to 5 show; from centerMod 5, choosing
    // row 2 gives 2 + 2 = 4 and rows 2 to 6. It must come before updateItemPositions(), which
    // reads centerMod.
    if (std::abs(centerMod - curSelectedMod) > 2) centerMod = curSelectedMod + (centerMod < curSelectedMod ? -2 : 2);
    updateItemPositions();

    showIcon(*chosen);
    showName(chosen->name);
    modRestartText->visible = chosen->mustRestart;
    modDesc->set_text(chosen->desc);
    // Replays the present focus to each button, because the chosen mod has changed though the
    // focus hasn't. Without this the switch would keep the colour of the mod chosen before.
    for (const auto& button : buttons)
        if (button->focusChangeCallback) button->focusChangeCallback(*button->onFocus);
    settingsButton->set_enabled(chosen->settings && !chosen->settings.empty());
}

// In step with the small one.
void ModsMenuState::showIcon(const ModItem& item) {
    ModItem::loadIcon(icon, item.icon->get_graphic());
    icon->antialiasing = item.icon->antialiasing;
    if (item.totalFrames == 0) return;
    const auto& small = item.icon->animation->curAnim;
    icon->animation->add("icon", small->frames, item.iconFps);
    icon->animation->play("icon");
    // Starts at the frame the row's icon is on, otherwise the two would run apart by a few frames.
    icon->animation->curAnim->set_curFrame(small->curFrame);
}

// Shrinks a long name to fit nameRoom. The text is set at nameScale first, so dividing the
// measured width by that gives the unscaled one: 800 measured is 1000 unscaled, and 620 / 1000 =
// 0.62 across. The height shrinks less, by 1.35 times that but at most 0.8, so here it stays 0.8.
// The position comes last since it needs the final height.
void ModsMenuState::showName(const std::string& name) {
    modName->setScale(nameScale);
    modName->set_text(name);
    const double scale = std::min(nameRoom / (modName->width / nameScale), nameScale);
    modName->setScale(scale, std::min(scale * 1.35, nameScale));
    modName->set_y(modNameInitialY - modName->height / 2);
}

} // namespace states

CLASS(states::ModsMenuState, "states.ModsMenuState", backend::MusicBeatState) {
    MEMBERS(bg, icon, modName, modDesc, modRestartText, modsList, bgList, buttonReload, buttonEnableAll,
            buttonDisableAll, buttons, settingsButton, bgTitle, bgDescription, bgButtons, modsGroup, curSelectedMod,
            hoveringOnMods, curSelectedButton, modNameInitialY, noModsSine, noModsTxt, _lastControllerMode, startMod,
            nextAttempt, holdingMod, mouseOffsets, holdingElapsed, gottaClickAgain, holdTime, colorTween, centerMod,
            waitingToRestart);
    MEMBERS(reload, saveTxt, getButton, changeSelectedButton, changeSelectedMod, checkToggleButtons, moveModToPosition,
            updateItemPositions, updateModDisplayData);
}
