#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/ui/FlxUIInputText.hpp"

namespace states::editors {

// Base of the screens in which modders make what a mod holds. The frame counter rests there: its place is theirs.
class EditorState : public backend::MusicBeatState {
public:
    void create() override;
    void destroy() override;
    void getEvent(const std::string& name, const Value& sender, const Value& data,
                  const List<Value>& params = List<Value>(Null())) override;

    // For forms: what a change of that widget by the player does.
    void listenTo(const Ref<Widget>& widget, const std::function<void()>& changed);
    // For forms: shows something, and again at each `showValues`.
    void keepShown(const std::function<void()>& show);

    // For some seconds in front of everything: what was saved where, or why something didn't work.
    void say(const std::string& words, bool isProblem = false);
    Ref<FlxText> notice; // what was said last

protected:
    // After the program has changed what the forms edit.
    void showValues() const;

    // A button of the screen itself, so far to the right of its middle.
    void addButton(const std::string& label, double fromMiddle, double y, const Function& onClick);

    // The field or open list that has the keyboard, or null. While there is one, the editor's own keys rest, and beside
    // a field those for the volume. ESCAPE takes the keyboard away from it, and ENTER from a field, unless the editor
    // has other plans with that key.
    static Ref<Widget> widgetInUse(bool leftByEnter = true);

    // Whoever asks for the picture next gets what its file holds by then.
    static void forgetImage(const std::string& key);
    // The same for somebody who asks for it, and may have misspelt it.
    void refreshImage(const std::string& key);
    static std::string lackOf(const std::string& image); // what to say of it, or nothing if it is there

    // Back to the list of editors, with the menu's music.
    static void leave();

private:
    std::vector<std::pair<Ref<Widget>, std::function<void()>>> listeners;
    std::vector<std::function<void()>> shown;
    Ref<FlxTypedGroup> noticeBand;
};

} // namespace states::editors
