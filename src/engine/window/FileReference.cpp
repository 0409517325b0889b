/*
 * Lets the player choose a file to read or write without stopping the game. browse and save put a
 * question to the desktop, or to FileBrowser when it offers no dialog, and the object joins the
 * waiting list. hearAnswers then looks at each dialog between frames, and finish writes the text,
 * if there is any, and dispatches the result. Whether text is set tells a save from a browse.
 */
#include "engine/window/FileReference.hpp"

#include "core/Files.hpp"
#include "core/Trace.hpp"
#include "engine/ui/FileBrowser.hpp"
#include "platform/Machine.hpp"

#include <filesystem>

namespace fs = std::filesystem;
using State = platform::FileDialog::State;

void FileReference::browse(const List<Ref<FileFilter>>& filters) {
    text = {};
    const auto filter = filters ? filters[0] : nullptr;
    ask({.kind = filter ? filter->description : "", .extension = filter ? filter->extension : ""});
}

void FileReference::save(const std::string& data, const std::string& defaultName) {
    text = data;
    // "a/b.json" becomes "b.json"; without a slash, npos + 1 wraps to 0 and the whole name stays.
    ask({.saves = true, .name = defaultName.substr(defaultName.find_last_of('/') + 1)});
}

void FileReference::ask(const platform::FileQuestion& newQuestion) {
    if (dialog) return;
    std::error_code ignored;
    if (!files::isFolder(folder)) folder = fs::absolute(files::isFolder("mods") ? "mods" : ".", ignored);
    question = newQuestion;
    question.folder = home.empty() ? folder : home;
    dialog = platform::Machine::current().askForFile(question);
    if (!dialog) dialog = FileBrowser::ask(question);
    // The list holds a reference, so the object lives until its answer even if the script drops
    // it.
    waiting.push_back(this);
}

void FileReference::hearAnswers() {
    // A copy, because finish calls listeners that may open another dialog and so change the list.
    for (const Ref<FileReference>& one : std::vector(waiting)) {
        State state = one->dialog ? one->dialog->look() : State::Cancelled; // there was no room for another
        if (state == State::Broken) {
            one->dialog = FileBrowser::ask(one->question);
            // The replacement is looked at in the next round; if there is none, that round counts
            // as cancelled.
            state = State::Open;
        }
        if (state == State::Chosen && one->asksAgain()) state = State::Open;
        if (state == State::Open) continue;
        // Removed before finish, so that a listener that asks again gets a new entry that stays.
        std::erase(waiting, one);
        one->finish(state);
    }
}

// The desktop has asked before it replaces a file, but not about the one that is meant by a name without its ending.
bool FileReference::asksAgain() {
    const std::string path = text ? question.withEnding(dialog->path) : dialog->path;
    // The full path is stored, so once the browser's answer has its ending, the path no longer
    // differs and the question isn't repeated.
    const bool isOther = path != std::exchange(dialog->path, path);
    if (!isOther || !files::isFile(path)) return false;
    question.folder = fs::path(path).parent_path();
    question.name = fs::path(path).filename();
    dialog = FileBrowser::ask(question);
    if (dialog) FileBrowser::current->accept();
    return true;
}

void FileReference::finish(State state) {
    // Cleared before any event, since ask does nothing while a dialog is set and a listener may
    // want to ask again.
    const auto answered = std::exchange(dialog, nullptr);
    if (state == State::Cancelled) return dispatchEvent(make<Event>("cancel"));
    const fs::path path = answered->path;
    try {
        if (text) files::write(path, *text);
    } catch (const Error& error) {
        // The message is set before "ioError" so that listeners can read it; name and __path keep
        // their old values.
        trace(problem = error.message);
        return dispatchEvent(make<Event>("ioError"));
    }
    __path = path.string();
    name = path.filename().string();
    folder = path.parent_path();
    dispatchEvent(make<Event>("select"));
}

void FileReference::closeAll() {
    // The dialogs go without any event, not even "cancel".
    for (const Ref<FileReference>& one : std::exchange(waiting, {})) one->dialog = nullptr;
}

CLASS(FileFilter, "openfl.net.FileFilter", Object) { MEMBERS(description, extension); }
CLASS(FileReference, "openfl.net.FileReference", EventDispatcher) { MEMBERS(name, __path, browse, save); }
