#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/ui/Focus.hpp"
#include "engine/ui/Painter.hpp"

// What all widgets have in common. A widget paints itself below its members and has a size of its own. It is fixed to
// the screen, unless a group says otherwise.
class Widget : public FlxSpriteGroup {
public:
    Widget() { ++count; }
    ~Widget() override { --count; }
    void construct(double x, double y, int width, int height);
    void draw() override;
    void destroy() override;

    double get_width() const override { return FlxObject::width; }
    double get_height() const override { return FlxObject::height; }
    double set_width(double value) override { return FlxObject::set_width(value); }
    double set_height(double value) override { return FlxObject::set_height(value); }
    bool overlapsPoint(const Ref<FlxPoint>& point, const Ref<FlxCamera>& camera = {}) const override {
        return FlxObject::overlapsPoint(point, camera);
    }

    // What the player does with it. Places count from its corner.
    virtual void press(double /*x*/, double /*y*/, bool /*shift*/) {}
    virtual void drag(double /*x*/, double /*y*/) {}
    virtual void click(double /*x*/, double /*y*/) {} // pressed and let go inside
    virtual void wheel(int /*steps*/) {}
    virtual void type(const platform::InputEvent& /*event*/, bool /*shift*/, bool /*control*/) {}
    virtual void leave() {} // it has lost the focus

    void findWidget(WidgetSearch& search) override;
    // Draws what hangs over everything else of a screen: the list that is open.
    static void drawOpenList();
    // A place of the screen, as that camera shows it.
    struct Place {
        double x, y;
    };
    Place placeOn(const FlxCamera& camera, double x, double y) const;

    std::string name; // for the screen to tell its events apart
    static inline int count = 0;

protected:
    virtual void paint(Painter& painter) = 0;
    virtual void paintAbove(Painter& /*painter*/) {} // over the rest of the screen, while it has the focus
    virtual bool hangsOver(double /*x*/, double /*y*/) const { return false; }
    virtual bool covers(double x, double y) const { return x >= 0 && y >= 0 && x < get_width() && y < get_height(); }
    void drawOn(FlxCamera& camera) override;
    paint::State state() const;
    Place pointer() const;                                 // where it is, while it is over this widget
    void tellScreen(const char* event, const Value& data); // to the screen, after an act of the player

private:
    Painter painterFor(FlxCamera& camera) const;
    static inline Weak<Widget> focused; // as it was drawn in this frame, and where
    static inline List<Ref<FlxCamera>> shownOn{Null()};
};
