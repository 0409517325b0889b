#pragma once

#include "engine/input/FlxKeyboard.hpp"
#include "engine/input/FlxMouse.hpp"
#include "engine/screens/FlxState.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "platform/FileDialog.hpp"

class FileList;
class FlxUIInputText;

// Our own dialog for files, where the desktop has none. It lies above all cameras. The screen goes on below, but what
// the player does is the browser's alone.
class FileBrowser : public FlxState {
public:
    using State = platform::FileDialog::State;
    static std::unique_ptr<platform::FileDialog> ask(const platform::FileQuestion& question);
    static inline Ref<FileBrowser> current; // the one that is open

    // The browser's part of a frame. In the rest of it nothing is pressed and the pointer stands still.
    class Turn {
    public:
        explicit Turn(double elapsed);
        ~Turn();

    private:
        void hide();
        Ref<FileBrowser> browser;
    };

    void construct(const platform::FileQuestion& question);
    void update(double elapsed) override;
    void drawAbove();

    void accept();
    bool takes(int key); // one that isn't for the text of its fields
    void finish(State newAnswer);

    State answer = State::Open;
    std::string path; // the chosen file's

private:
    void addFolderKeys();
    void addFile();
    void enter(const std::string& path);
    void showChosen();
    void cancel();
    // Beside the keys; nothing: the kind of file.
    void say(const std::string& text, bool asksToReplace = false);

    platform::FileQuestion question;
    std::string folder;
    bool replaces = false; // the next click writes over what is there
    Ref<FlxCamera> view;
    Ref<FlxKeyboard> stillKeys = make<FlxKeyboard>();
    Ref<FlxMouse> stillMouse = make<FlxMouse>();
    Ref<FlxUI> page;
    Ref<FileList> list;
    Ref<FlxUIInputText> place, name;
    Ref<FlxText> note;
    Ref<FlxButton> acceptKey;
};
