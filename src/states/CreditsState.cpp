/*
 * Shows a scrolling list of credits, those of enabled mods first and the built-in ones after them.
 * Text becomes rows in creditsStuff, and each row gets one label at the same index, so an index
 * means the same in both. Rows with a single part are headings or gaps and can't be chosen.
 * changeSelection picks a row and updates colours and description at once, while moveLabels brings
 * the labels there frame by frame.
 */
#include "states/CreditsState.hpp"

#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxEase.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Alphabet.hpp"
#include "objects/AttachedText.hpp"
#include "objects/Menus.hpp"
#include "states/MainMenuState.hpp"

namespace states {

using backend::Mods, backend::Paths;
using objects::Alphabet, objects::AttachedSprite;
namespace menus = objects::menus;

namespace {
// Lines of the form that mods use, too. With two empty ones between them no heading gets under the description.
constexpr std::string_view madeWith = R"(Fonts
Cherry Bomb::round-letter::Lettering, words and digits\nby Satsuyako, SIL Open Font License::github.com/satsuyako/CherryBomb::FF7FB0
DotGothic16::dotted-letter::The same in pixels\nby Fontworks, SIL Open Font License::github.com/fontworks-fonts/DotGothic16::7C5AB4
Hermit::small-letter::Small text\nby Pablo Caro, SIL Open Font License::pcaro.es/hermit::4FB3A5
Open Sans::plain-letter::The editors' text\nby Steve Matteson, Apache License::github.com/googlefonts/opensans::FFC93C


Instruments
FluidR3 GM::piano::Everything that the band plays\nby Frank Wen, MIT License::member.keymusician.com/Member/FluidR3_GM::F2784B
FluidSynth::tones::Plays it::www.fluidsynth.org::5B8DEF


Drawing
Cairo::brush::Draws every picture::www.cairographics.org::E55777
libpng::landscape::Keeps them::www.libpng.org::7652B8


The Engine
SDL::window::Window, keys, gamepads and pictures::www.libsdl.org::4C7FD0
libepoxy::chip::Speaks with the graphics card::github.com/anholt/libepoxy::8E6FD8
FreeType::nib::Turns fonts into letters::freetype.org::4FB37A
libsndfile::loudspeaker::Opens music and sounds::libsndfile.github.io/libsndfile::FF9F43
Vorbis::suitcase::Keeps them small::xiph.org/vorbis::E0637C
mpg123::cassette::Opens those that come as MP3::www.mpg123.de::5FA8D3
LuaJIT::scroll::Runs the Lua scripts of mods::luajit.org::3F5FBF
PCRE2::lens::Finds patterns in text::www.pcre.org::C98B4B
{fmt}::abacus::Writes numbers and text::fmt.dev::3FA7A0
libbacktrace::plaster::Knows where something went wrong::github.com/ianlancetaylor/libbacktrace::D71A39


Tools
GCC and Clang::gear::Build the game::gcc.gnu.org::B05FC0
CMake::ruler::Knows how::cmake.org::5AA469
Ninja::bolt::Does it fast::ninja-build.org::6C7A89
doctest::tick::Keeps it working::github.com/doctest/doctest::FFC93C)";

// Each line is a row. The mod's folder comes behind all that a line can say.
void pushRows(const List<CreditsEntry>& rows, std::string_view text, const std::string& folder = "") {
    for (const std::string_view line : split(text, "\n")) {
        // A backslash followed by n, as typed in the file, becomes a real line break. This comes
        // after the split into lines, or it would start a new row.
        const std::string escaped = replaceAll(std::string(line), "\\n", "\n");
        const CreditsEntry row;
        // The parts are name, picture, description, link and colour, in this order.
        for (const std::string_view part : split(escaped, "::")) row.push(std::string(part));
        // Short rows are filled up to five parts so that the folder lands at place 5, where
        // addIcon reads it: a row of three gets two empty parts first. Headings stay at one part,
        // as a second would make them selectable.
        if (row.size() > 1 && !folder.empty()) {
            while (row.size() < 5) row.push("");
            row.push(folder);
        }
        rows.push(row);
    }
}
} // namespace

CreditsState::CreditsState() = default;
CreditsState::~CreditsState() = default;

// Places are 0 name, 1 picture, 2 description, 3 link, 4 colour and 5 the mod's folder.
std::string CreditsState::part(int index, size_t place) const { return creditsStuff[size_t(index)][place]; }

bool CreditsState::unselectableCheck(int index) const { return creditsStuff[size_t(index)].size() <= 1; }

int CreditsState::colorOf(int index) const { return backend::CoolUtil::colorFromString(part(index, 4)); }

void CreditsState::pushModCreditsToList(const std::string& folder) {
    // A blank folder name stands for the mods folder itself.
    const std::string path =
        trim(folder).empty() ? std::string("mods/data/credits.txt") : "mods/" + folder + "/data/credits.txt";
    // A mod without credits is normal and passes silently; only a file that is there but can't be
    // read is reported.
    if (!files::isFile(path)) return;
    const auto text = files::read(path);
    if (!text) return trace(path + " can't be read");
    pushRows(creditsStuff, *text, folder);
    // An empty row keeps a gap between this mod's list and the next.
    creditsStuff.push({""});
}

void CreditsState::create() {
    backend::DiscordClient::changePresence("In the Menus");
    persistentUpdate = true;
    add(bg = menus::background());
    add(grpOptions = make<GroupFor<Alphabet>>());
    for (const std::string& mod : Mods::enabled()) pushModCreditsToList(mod);
    pushRows(creditsStuff, madeWith);
    Mods::currentModDirectory = "";
    // All rows are in place by now. addRow also sets curSelected to the first row that can be
    // chosen, which the colour below depends on.
    for (int i = 0; i < int(creditsStuff.size()); ++i) addRow(i);
    addDescription();
    // Set before changeSelection, which compares with intendedColor and starts a tint where the
    // two differ.
    bg->set_color(intendedColor = colorOf(curSelected));
    changeSelection();
    MusicBeatState::create();
}

void CreditsState::addRow(int index) {
    const bool selectable = !unselectableCheck(index);
    const auto label = make<Alphabet>(FlxG::width / 2.0, 300, part(index, 0), !selectable);
    label->isMenuItem = true;
    label->targetY = index;
    // The sideways place is left to moveLabels.
    label->changeX = false;
    label->snapToPosition();
    grpOptions->add(label);
    // Headings are done here: they get no icon and can't become the first choice.
    if (!selectable) return void(label->set_alignment(objects::Alignment::CENTERED));
    addIcon(label, index);
    if (curSelected == -1) curSelected = index;
}

void CreditsState::addIcon(const Ref<Alphabet>& label, int index) {
    // Has to come before the lookups, so that the picture is searched for in the folder of the mod
    // that the row came from.
    const Mods::Within mod(part(index, 5));
    std::string picture = "credits/missing_icon";
    if (const std::string name = part(index, 1); !name.empty())
        for (const char* suffix : {"-pixel", ""}) // the plain one wins
            if (Paths::fileExists("images/credits/" + name + suffix + ".png", "IMAGE"))
                picture = "credits/" + name + suffix;
    const auto icon = make<AttachedSprite>(picture);
    if (picture.ends_with("-pixel")) icon->antialiasing = false;
    // Puts the icon 10 pixels to the right of its name, wherever the label moves.
    icon->xAdd = label->width + 10;
    icon->sprTracker = label;
    iconArray.push(icon);
    add(icon);
}

void CreditsState::addDescription() {
    descBox = make<AttachedSprite>();
    // One black pixel is enough, as changeSelection stretches it to the size of each description.
    // It is added before the text and so lies behind it.
    descBox->makeGraphic(1, 1, FlxColor::BLACK);
    descBox->xAdd = descBox->yAdd = -10;
    descBox->alphaMult = 0.6;
    descBox->set_alpha(0.6);
    add(descBox);
    descText = menus::text(50, FlxG::height + offsetThing - 25, FlxG::width - 100, 32, "center");
    descText->scrollFactor->set();
    descBox->sprTracker = descText;
    add(descText);
}

void CreditsState::changeSelection(int change) {
    menus::playSound("scrollMenu", 0.4);
    const int count = int(creditsStuff.size());
    int tries = 0;
    do { // some steps would never meet a row that can be chosen
        // In a list of six, steps of 3 from row 0 only ever meet rows 3 and 0; if both are
        // headings that would go on forever. After as many tries as there are rows it goes one by
        // one, which ends because the built-in list has rows to choose.
        const int step = tries++ < count ? change : change < 0 ? -1 : 1;
        curSelected = menus::wrapped(curSelected + step, size_t(count));
    } while (unselectableCheck(curSelected));

    if (const int color = colorOf(curSelected); color != intendedColor) menus::tint(this, intendedColor = color);
    for (int i = 0; i < count; ++i) {
        const auto label = grpOptions->items[size_t(i)];
        // The distance in rows from the chosen one, negative above it; moveLabels places the
        // labels by it.
        label->targetY = i - curSelected;
        if (!unselectableCheck(i)) label->set_alpha(label->targetY == 0 ? 1 : menus::unchosen);
    }

    descText->set_text(part(curSelected, 2));
    descBox->visible = !descText->text->empty();
    // The text starts 75 pixels above its resting place and slides down. This has to come before
    // the tween, whose goal is reckoned from the y set here.
    descText->set_y(FlxG::height - descText->height + offsetThing - 60);
    // The tween of the description before would otherwise keep pulling the text to its own goal.
    if (moveTween) moveTween->cancel();
    moveTween = FlxTween::tween(descText, {{"y", descText->y + 75}}, 0.25, {.ease = FlxEase::sineOut});
    // 20 wider and 25 higher than the text; with the box offset by -10 that leaves 10 pixels left,
    // right and above, and 15 below.
    descBox->setGraphicSize(int(descText->width + 20), int(descText->height + 25));
    descBox->updateHitbox();
}

void CreditsState::update(double elapsed) {
    const Ref<FlxSound> music = FlxG::sound->music;
    // Fades the music in by 0.5 a second until it reaches 0.7, so from silence it takes 1.4
    // seconds.
    if (music && music->get_playing() && music->volume < 0.7) music->set_volume(music->volume + 0.5 * elapsed);
    // Once the player leaves, keys are ignored but the labels keep moving until the switch.
    if (!quitting) handleInput(elapsed);
    moveLabels(elapsed);
    MusicBeatState::update(elapsed);
}

void CreditsState::handleInput(double elapsed) {
    const auto controls = get_controls();
    const int step = FlxG::keys->pressed->SHIFT() ? 3 : 1;
    for (const auto& [pressed, change] :
         {std::pair(controls->get_UI_UP_P(), -step), std::pair(controls->get_UI_DOWN_P(), step)}) {
        if (!pressed) continue;
        changeSelection(change);
        // A fresh press starts the waiting time for repeats anew.
        holdTime = 0;
    }
    const bool up = controls->get_UI_UP();
    // Several repeats due in one frame are made as one change: two of them with Shift held move by
    // 6 rows.
    if (up || controls->get_UI_DOWN())
        if (const int more = menus::repeatsOf(holdTime, elapsed)) changeSelection(more * (up ? -step : step));
    // Links of four characters or fewer, the empty one included, open nothing.
    if (const std::string link = part(curSelected, 3); controls->get_ACCEPT() && link.size() > 4)
        backend::CoolUtil::browserLoad(link);
    if (controls->get_BACK()) leave();
}

void CreditsState::leave() {
    quitting = true;
    if (colorTween) colorTween->cancel();
    menus::playSound("cancelMenu");
    switchState(make<MainMenuState>());
}

// The chosen one glides to the middle, the others stand the further to the left the further away they are. Those beyond
// the screen rest until they come near.
void CreditsState::moveLabels(double elapsed) {
    // The share of the way still left after this frame. Being exponential it doesn't depend on the
    // frame rate: about 0.82 at 60 frames a second, and two half frames leave as much as one
    // whole.
    const double rest = std::exp(-elapsed * 12);
    for (int i = 0; i < int(grpOptions->items.size()); ++i) {
        const auto& label = grpOptions->items[size_t(i)];
        // Where the row belongs at this moment: glided is the chosen index as it moves, so the row
        // it has reached stands at startPosition and the others whole pitches away.
        const double pitch = 1.3 * label->distancePerItem->y, from = label->startPosition->y + pitch * (i - glided);
        const bool wasNear = label->active;
        // The margin of two pitches above and one below lets a label wake before it comes into
        // view.
        label->active = label->visible = from > -2 * pitch && from < FlxG::height + pitch;
        if (!label->active) continue;
        // A label that rested still has its old place, so it is put straight where it belongs
        // instead of flying across the screen.
        if (!wasNear) label->set_y(from);
        if (label->bold) continue;
        // The chosen label is centred, less 70 pixels. Others stand at 160 one row away, 120 at
        // two and 40 from four rows on.
        const double place = label->targetY == 0 ? (FlxG::width - label->width) / 2 - 70
                                                 : std::max(200 - 40 * std::abs(label->targetY), 40);
        // A factor of 0 puts a label that has just woken at its place at once; the others cover
        // part of the way.
        label->set_x(std::lerp(place, label->x, wasNear ? rest : 0));
    }
    // Icons rest together with the label they follow, so none is left behind on the screen.
    for (const auto& icon : iconArray) icon->active = icon->visible = icon->sprTracker->active;
    // Moves after the loop, so the labels above used the position of the frame before.
    glided = std::lerp(curSelected, glided, std::exp(-elapsed * 9.6));
}

} // namespace states

CLASS(states::CreditsState, "states.CreditsState", backend::MusicBeatState) {
    MEMBERS(curSelected, grpOptions, iconArray, creditsStuff, bg, descText, intendedColor, colorTween, descBox,
            offsetThing, quitting, holdTime, moveTween, pushModCreditsToList, unselectableCheck, changeSelection);
}
