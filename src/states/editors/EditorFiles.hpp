#pragma once

#include "engine/window/FileReference.hpp"
#include "states/editors/EditorState.hpp"

namespace states::editors {

// Base of the editors that open and save files, and ask before unsaved work is lost. There is one dialog at a time; a
// request while it is open does nothing.
class EditorFiles : public EditorState {
public:
    void create() override;
    void destroy() override;

    // The editor on the screen hears how a dialog ended.
    static void onLoadComplete(const Ref<Event>& event = {});
    static void onLoadCancel(const Ref<Event>& event = {});
    static void onLoadError(const Ref<Event>& event = {});
    static void onSaveComplete(const Ref<Event>& event = {});
    static void onSaveCancel(const Ref<Event>& event = {});
    static void onSaveError(const Ref<Event>& event = {});

    static inline Ref<FileReference> _file;

protected:
    // What is edited, and where the game looks for it in a mod.
    struct Work {
        Value record;
        std::string path;
    };
    virtual Work work() { return {}; } // nothing: the editor takes care of it itself

    void openFile();
    void saveFile() { saveFile(work()); }
    // What came from a file goes back there, anything new to the same mod, or else to the chosen one.
    void saveFile(const Work& work);
    // For work that didn't come through the dialog: which file holds it, and what is there.
    void readFrom(const std::string& file, const Value& record);
    // A later save for that path is proposed as that file.
    void cameFrom(const std::string& file, const std::string& path);

    // Whether a chosen file, or what is left of kept work, is of its kind. What isn't JSON comes as an empty record.
    virtual bool accepts(const Record&) { return true; }
    virtual void take(const Ref<Record>& /*record*/, const std::string& /*name*/) {} // the name without ".json"
    virtual void saved(const std::string& /*path*/, const std::string& /*file*/) {}  // what is in a mod for that path
    // Whether to go on with work of that name that a closed window left behind.
    virtual bool wants(const std::string& /*name*/) { return true; }

    void openAnother() {
        unlessUnsaved([this] { openFile(); });
    }
    // For a change that isn't the player's: what was saved still counts as saved.
    void mend(const std::function<void()>& change);
    // Goes on at once, or when the player agrees to lose what isn't saved.
    void unlessUnsaved(const std::function<void()>& goOn);
    void leave();
    virtual void goBack() { EditorState::leave(); }
    // To a screen that edits the same.
    void handOver(EditorFiles& next);

    std::string savedMessage = "Successfully saved file.", failedMessage = "Problem saving file";

private:
    using Handler = void (*)(const Ref<Event>&);
    static void listen(Handler select, Handler cancel, Handler error);
    static void forgetFile();
    static Ref<FileReference> finish(); // the one whose dialog was open

    std::string placeFor(const std::string& path) const;
    bool isUnsaved();
    void keepForLater();
    void takeUp();

    struct Memory {
        std::vector<std::pair<std::string, std::string>> homes; // files by the paths they were for, the last one last
        std::string known;                                      // the work as it was last read or written
        std::string path, text;                                 // of the save that the dialog is open for
    };
    Memory memory;
    bool handedOver = false;
};

} // namespace states::editors
