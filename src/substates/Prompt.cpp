/*
 * Builds a small dialog with a question and two buttons, each of which runs its callback and then
 * closes the dialog. construct stores the text and callbacks and makes the buttons, so it has to
 * run before create, which paints the two boxes, centres the parts and then moves the buttons
 * apart. With goAnyway set, create runs the accepting callback and closes without building the
 * panel.
 */
#include "substates/Prompt.hpp"

#include "engine/objects/FlxSpriteUtil.hpp"
#include "engine/text/FlxText.hpp"

namespace substates {

static int opaque(int color) { return int(0xFF000000) | color; }

void Prompt::construct(const std::string& text, int defaultSelected, const Function& okCallback,
                       const Function& cancelCallback, bool acceptOnDefault, const Maybe<std::string>& okLabel,
                       const Maybe<std::string>& cancelLabel) {
    selected = defaultSelected;
    okc = okCallback;
    cancelc = cancelCallback;
    theText = text;
    goAnyway = acceptOnDefault;
    // The places given here don't last: create centres both buttons and then sets them along the
    // lower edge of the panel.
    buttonAccept = button(473.3, okLabel.value_or("OK"), &Prompt::okc);
    buttonNo = button(633.3, cancelLabel.value_or("CANCEL"), &Prompt::cancelc);
    MusicBeatSubstate::construct();
}

// The button holds the prompt weakly, since the prompt holds the button and a strong reference
// would tie them in a ring. The member pointer makes a click run what okc or cancelc holds at that
// moment.
Ref<FlxButton> Prompt::button(double x, const std::string& label, Function Prompt::*callback) {
    return make<FlxButton>(x, 450, label, [self = Weak<Prompt>(this), callback] {
        // Keeps the prompt alive through the callback, so that it can still be closed afterwards.
        const Ref<Prompt> prompt = self.get();
        if (const Function call = (*prompt).*callback) call();
        prompt->close();
    });
}

void Prompt::create() {
    MusicBeatSubstate::create();
    if (goAnyway) {
        // Runs a copy, so the function outlives a destroy that empties okc meanwhile.
        if (const Function call = okc) call();
        return close();
    }
    panel = make<FlxSprite>();
    panelbg = make<FlxSprite>();
    makeSelectorGraphic(panel, 300, 150, opaque(paint::RIM));
    FlxSpriteUtil::drawRoundRect(panel, 1, 1, 298, 148, 18, 18, opaque(paint::GROUND));
    makeSelectorGraphic(panelbg, 304, 154, opaque(paint::INK));
    const auto text = make<FlxText>(buttonNo->width * 2, panel->y, 280, theText, 16);
    text->set_alignment("center");
    // This is also the drawing order. panelbg, 304 by 154, lies behind the 300 by 150 panel and
    // shows as a rim 2 pixels wide.
    for (const Ref<FlxSprite>& part :
         {panelbg, panel, Ref<FlxSprite>(buttonAccept), Ref<FlxSprite>(buttonNo), Ref<FlxSprite>(text)}) {
        part->scrollFactor->set();
        part->screenCenter();
        add(part);
    }
    // Both buttons are centred by now. With buttons 80 wide, each moves 53.3 outwards, which
    // leaves a gap of 26.7 between them.
    const double apart = buttonNo->width / 1.5, low = panel->y + panel->height - 30;
    buttonAccept->setPosition(buttonAccept->x - apart, low);
    buttonNo->setPosition(buttonNo->x + apart, low);
}

void Prompt::destroy() {
    okc = cancelc = nullptr; // they may hold the screen
    MusicBeatSubstate::destroy();
}

// Fills the box, clears a square in each corner and paints rows back into it, which leaves the
// corners round.
void Prompt::makeSelectorGraphic(const Ref<FlxSprite>& box, int width, int height, int color) {
    box->makeGraphic(width, height, color);
    const Ref<BitmapData> pixels = box->get_pixels();
    pixels->fillRect(make<FlxRect>(0, 190, box->width, 5), 0);
    for (const bool low : {false, true})
        for (const bool right : {false, true}) {
            pixels->fillRect(make<FlxRect>(right ? box->width - cornerSize : 0, low ? box->height - cornerSize : 0,
                                           cornerSize, cornerSize),
                             0);
            drawCircleCornerOnSelector(box, right, low, color);
        }
}

// Rows of pixels, each further in the nearer it lies to the edge. On the right side they begin where the corner does.
void Prompt::drawCircleCornerOnSelector(const Ref<FlxSprite>& box, bool flipX, bool flipY, int color) {
    constexpr struct {
        int x, y, width, height;
    } rows[] = {{1, 8, 10, 3}, {2, 6, 9, 2}, {3, 5, 8, 1}, {4, 4, 7, 1}, {5, 3, 6, 1}, {6, 2, 5, 1}, {8, 1, 3, 1}};
    // Downwards the rows are mirrored: in a box 150 high, the row at 8 with height 3 lands at 150
    // - 8 - 3 = 139.
    for (const auto& row : rows)
        box->get_pixels()->fillRect(make<FlxRect>(flipX ? box->width - cornerSize : row.x,
                                                  flipY ? box->height - row.y - row.height : row.y, row.width,
                                                  row.height),
                                    color);
}

} // namespace substates

CLASS(substates::Prompt, "substates.Prompt", backend::MusicBeatSubstate) {
    MEMBERS(selected, okc, cancelc, theText, goAnyway, panel, panelbg, buttonAccept, buttonNo, cornerSize,
            makeSelectorGraphic, drawCircleCornerOnSelector);
}
