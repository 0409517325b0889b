#pragma once

#include "engine/window/FileReference.hpp"

namespace states::editors {

// How every editor opens and saves its files: a second base of the screen, which lists `_file` and the handlers among
// its members. One dialog at a time; a request while it is open does nothing.
class EditorFiles {
public:
    void onLoadComplete(const Ref<Event>& event = {});
    void onLoadCancel(const Ref<Event>& event = {});
    void onLoadError(const Ref<Event>& event = {});
    void onSaveComplete(const Ref<Event>& event = {});
    void onSaveCancel(const Ref<Event>& event = {});
    void onSaveError(const Ref<Event>& event = {});

    Ref<FileReference> _file;

protected:
    ~EditorFiles() { forgetFile(); }
    void openFile();
    // The path is where the game looks for it in a mod; there the dialog opens when the player works on one.
    void saveFile(const Value& record, const std::string& path);
    // For `destroy`: nobody hears of the answer any more. What the player still confirms is written all the same.
    void forgetFile();

    // For an editor that opens files: whether a chosen one is of its kind. What isn't JSON comes as an empty record.
    virtual bool accepts(const Record&) { return false; }
    virtual void take(const Ref<Record>& /*file*/, const std::string& /*name*/) {} // the name without ".json"
    virtual void saved() {}

    std::string savedMessage = "Successfully saved file.", failedMessage = "Problem saving file";

private:
    using Handler = void (EditorFiles::*)(const Ref<Event>&);
    Ref<FileReference> finish(); // the one whose dialog was open
    void listen(Handler select, Handler cancel, Handler error);
};

} // namespace states::editors
