#include "states/editors/EditorFiles.hpp"

#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "states/editors/EditorState.hpp"

#include <filesystem>

namespace states::editors {

namespace {
Ref<Record> readRecord(const std::string& path) {
    try {
        const auto text = files::read(path);
        if (!text) throw Error("can't be read");
        const Value read = json::parse(*text);
        if (read.kind() == Kind::Record) return read.to<Ref<Record>>();
    } catch (const Error& error) { trace(path + ": " + error.message); }
    return new Record;
}

void startInMod(const std::string& path) {
    namespace fs = std::filesystem;
    const std::string& mod = backend::Mods::currentModDirectory;
    const auto file = files::inside(backend::Paths::mods(mod + "/" + path));
    if (mod.empty() || !file) return;
    std::error_code ignored;
    const fs::path folder = fs::absolute(*file, ignored).parent_path();
    fs::create_directories(folder, ignored);
    FileReference::folder = folder;
}

void tell(const std::string& words, bool isProblem = false) {
    if (const auto editor = (*FlxG::state).as<EditorState>()) editor->say(words, isProblem);
}
} // namespace

void EditorFiles::openFile() {
    if (_file) return;
    listen(&EditorFiles::onLoadComplete, &EditorFiles::onLoadCancel, &EditorFiles::onLoadError);
    _file->browse({make<FileFilter>("JSON", "json")});
}

void EditorFiles::saveFile(const Value& record, const std::string& path) {
    if (_file) return;
    const std::string text = json::print(record, "\t");
    listen(&EditorFiles::onSaveComplete, &EditorFiles::onSaveCancel, &EditorFiles::onSaveError);
    startInMod(path);
    _file->save(text, path);
}

void EditorFiles::listen(Handler select, Handler cancel, Handler error) {
    _file = make<FileReference>();
    const std::pair<const char*, Handler> handlers[] = {{"select", select}, {"cancel", cancel}, {"ioError", error}};
    for (const auto& [type, handler] : handlers)
        _file->addEventListener(type, [this, handler](const Ref<Event>& event) { (this->*handler)(event); });
}

void EditorFiles::forgetFile() {
    if (const auto file = std::exchange(_file, nullptr)) file->destroy();
}

Ref<FileReference> EditorFiles::finish() {
    const auto file = _file;
    forgetFile();
    return file;
}

void EditorFiles::onLoadComplete(const Ref<Event>&) {
    const auto chosen = finish();
    if (!chosen) return;
    const Ref<Record> record = readRecord((*chosen->__path).value_or(""));
    if (!accepts(*record)) return;
    std::string name = (*chosen->name).value_or("");
    name.resize(name.size() - std::min<size_t>(name.size(), 5));
    trace("Successfully loaded file: " + name);
    take(record, name);
}

void EditorFiles::onLoadCancel(const Ref<Event>&) {
    if (finish()) trace("Cancelled file loading.");
}

void EditorFiles::onLoadError(const Ref<Event>&) {
    if (finish()) trace("Problem loading file");
}

void EditorFiles::onSaveComplete(const Ref<Event>&) {
    const auto written = finish();
    if (!written) return;
    FlxG::log->notice(savedMessage);
    tell("Saved to " + files::shortened((*written->__path).value_or("")));
    saved();
}

void EditorFiles::onSaveCancel(const Ref<Event>&) { finish(); }

void EditorFiles::onSaveError(const Ref<Event>&) {
    const auto unwritten = finish();
    if (!unwritten) return;
    FlxG::log->error(failedMessage, true);
    tell(unwritten->problem, true);
}

} // namespace states::editors
