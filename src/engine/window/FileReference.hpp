#pragma once

#include "engine/window/EventDispatcher.hpp"
#include "platform/FileDialog.hpp"

// Which files a dialog offers.
class FileFilter : public Object {
public:
    void construct(const std::string& newDescription = "", const std::string& newExtension = "") {
        description = newDescription;
        extension = newExtension;
    }
    std::string description, extension;
};

// A file that the player chooses. The game goes on meanwhile; "select", "cancel" or "ioError" tells how it ended.
class FileReference : public EventDispatcher {
public:
    void browse(const List<Ref<FileFilter>>& filters = List<Ref<FileFilter>>(Null()));
    // "select" comes when the text has reached the disk.
    void save(const std::string& data, const std::string& defaultName = "");

    Watched<Maybe<std::string>, FileReference> name, __path; // null until "select"
    std::string problem;                                     // of "ioError"

    std::string home; // the folder in which its dialog opens, there or not; empty: that of the last file
    static inline std::string folder;

    // Between two frames: those whose dialog has been answered hear of it.
    static void hearAnswers();
    static void closeAll();

private:
    void ask(const platform::FileQuestion& newQuestion);
    bool asksAgain();
    void finish(platform::FileDialog::State state);

    static inline std::vector<Ref<FileReference>> waiting;
    platform::FileQuestion question;
    std::unique_ptr<platform::FileDialog> dialog;
    std::optional<std::string> text; // to be written
};
