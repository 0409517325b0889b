#pragma once

#include "engine/text/FlxText.hpp"
#include "engine/ui/Widget.hpp"

// A line of text to write in.
class FlxUIInputText : public Widget {
public:
    void construct(double x = 0, double y = 0, int width = 150, const std::string& text = "", Or<int, 8> size = {});
    void update(double elapsed) override;
    void destroy() override;

    std::string set_text(const std::string& value);
    bool get_hasFocus() const { return Focus::has(*this); }
    bool set_hasFocus(bool value);
    int get_caretIndex() const; // counted as scripts count
    int set_caretIndex(int value);
    void select(size_t from, size_t to); // in bytes; the caret stands behind the last one

    Watched<std::string, FlxUIInputText> text;
    bool showsEnd = false; // of a long text, not its beginning, while nobody writes in it
    Function callback;     // with the text and "input", "delete", "cut", "paste" or "enter"

    void press(double x, double y, bool shift) override;
    void drag(double x, double y) override;
    void type(const platform::InputEvent& event, bool shift, bool control) override;
    void leave() override;

protected:
    void paint(Painter& painter) override;
    virtual std::string accepted(const std::string& typed) const; // what of it may stand here
    virtual void edited(const std::string& action);
    int corners = paint::All; // fewer where it is a part of another widget

private:
    struct Range {
        size_t from, to;
    };
    Range selected() const { return {std::min(anchor, caret), std::max(anchor, caret)}; }
    size_t offsetAt(double x) const;
    void moveTo(size_t offset, bool selecting);
    void replace(Range range, const std::string& by, const std::string& action);
    void copy() const;
    void show();

    Ref<FlxText> letters;
    size_t caret = 0, anchor = 0; // in bytes; what lies between them is selected
    double scrolled = 0, blinking = 0;
    double lastPress = -1;  // seconds
    bool wordTaken = false; // by a double click
};
