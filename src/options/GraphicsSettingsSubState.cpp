/*
 * Builds the page of graphics options, together with a dancing character that serves as a sample
 * for smooth edges. He is made first and hidden, and changeSelection shows him while the
 * anti-aliasing row is selected. That row's place is noted as it's added. A change of
 * anti-aliasing is carried over to the sprites already on the page, and a change of framerate is
 * applied through the preferences.
 */
#include "options/GraphicsSettingsSubState.hpp"

#include "backend/ClientPrefs.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Character.hpp"
#include "options/Option.hpp"

namespace options {

using backend::ClientPrefs;

GraphicsSettingsSubState::GraphicsSettingsSubState() = default;
GraphicsSettingsSubState::~GraphicsSettingsSubState() = default;

void GraphicsSettingsSubState::construct() {
    title = "Graphics";
    rpcTitle = "Graphics Settings Menu";
    // changeSelection uses him without a check, so he has to exist before any row can be selected.
    boyfriend = make<objects::Character>(840, 170, "bf", true);
    boyfriend->setGraphicSize(int(boyfriend->width * 0.75));
    boyfriend->updateHitbox();
    boyfriend->dance();
    // Starts the dance again whenever an animation ends, as there is no beat here to do it.
    boyfriend->animation->finishCallback = [self = Ref(this)] { self->boyfriend->dance(); };
    boyfriend->visible = false;

    const auto add = [this](const char* name, const char* description, const char* variable,
                            const char* type = "bool") {
        return addOption(make<Option>(name, description, variable, type));
    };
    add("Low Quality",
        "If checked, disables some background details,\ndecreases loading times and improves performance.",
        "lowQuality");
    add("Anti-Aliasing", "If unchecked, disables anti-aliasing, increases performance\nat the cost of sharper visuals.",
        "antialiasing")
        ->onChange = [self = Ref(this)] { self->onChangeAntiAliasing(); };
    // The row just added is the last one: with two in the list its place is 1. This has to stay
    // right behind that row.
    antialiasingOption = int(optionsArray.size()) - 1;
    add("Shaders",
        "If unchecked, disables shaders.\nIt's used for some visual effects, and also CPU intensive for weaker PCs.",
        "shaders");
    add("GPU Caching",
        "If checked, allows the GPU to be used for caching textures, decreasing RAM usage.\n"
        "Don't turn this on if you have a shitty Graphics Card.",
        "cacheOnGPU");
    const auto framerate = add("Framerate", "Pretty self explanatory, isn't it?", "framerate", "int");
    framerate->minValue = 60;
    framerate->maxValue = 240;
    framerate->defaultValue = ClientPrefs::displayRate();
    framerate->displayFormat = "%v FPS";
    framerate->onChange = [self = Ref(this)] { self->onChangeFramerate(); };

    BaseOptionsMenu::construct();
    // Second in drawing order: over the page's first member and under the others.
    insert(1, boyfriend);
}

void GraphicsSettingsSubState::destroy() {
    // The callback holds a reference to the page, which holds the character. It's cleared first,
    // while the animation is still there.
    boyfriend->animation->finishCallback = nullptr;
    BaseOptionsMenu::destroy();
}

void GraphicsSettingsSubState::changeSelection(int change) {
    // The base moves `curSelected`, so the comparison has to come after it.
    BaseOptionsMenu::changeSelection(change);
    boyfriend->visible = curSelected == antialiasingOption;
}

void GraphicsSettingsSubState::onChangeAntiAliasing() {
    // A text is a sprite too, so it needs a test of its own to be left out. Members that aren't
    // sprites are passed over.
    for (const auto& member : members)
        if (const auto sprite = member.as<FlxSprite>(); sprite && !member.as<FlxText>())
            sprite->antialiasing = ClientPrefs::data->antialiasing;
}

void GraphicsSettingsSubState::onChangeFramerate() { ClientPrefs::applyFramerate(); }

} // namespace options

CLASS(options::GraphicsSettingsSubState, "options.GraphicsSettingsSubState", options::BaseOptionsMenu) {
    MEMBERS(antialiasingOption, boyfriend, onChangeAntiAliasing, onChangeFramerate);
}
