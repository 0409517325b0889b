/*
 * Opens and saves the work of an editor through a file dialog and keeps track of what is unsaved.
 * Unsaved means that the work, printed as JSON, differs from memory.known; reading, saving and
 * mending move that text along. The dialog's answers arrive in static handlers, which first call
 * finish() to free _file and then look up the editor on the screen. Work left when the screen is
 * destroyed goes into the game's save, and create() offers it to the next editor of that folder.
 */
#include "states/editors/EditorFiles.hpp"

#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxSave.hpp"
#include "states/editors/MasterEditorMenu.hpp"
#include "substates/Prompt.hpp"

#include <filesystem>

namespace states::editors {

namespace fs = std::filesystem;
using backend::Mods;

namespace {
std::string textOf(const Value& record) { return json::print(record, "\t"); }

// Never fails: a missing file, broken JSON or a list at the top all end as an empty record, which
// accepts() then has to judge.
Ref<Record> readRecord(const std::string& path) {
    try {
        const auto text = files::read(path);
        if (!text) throw Error("can't be read");
        const Value read = json::parse(*text);
        if (read.kind() == Kind::Record) return read.to<Ref<Record>>();
    } catch (const Error& error) { trace(path + ": " + error.message); }
    return new Record;
}

// "mods/" itself may hold the files of a mod, too.
std::string modFolderOf(const std::string& file) {
    // Expects a path that starts with "mods/", whose 5 characters are skipped.
    // "mods/abc/data/x.json" gives "mods/abc/", unless "abc" is among the ignored folders; then it
    // is "mods/".
    const size_t end = file.find('/', 5);
    const bool isMod = end != file.npos && !Mods::ignoreModFolders.contains(toLower(file.substr(5, end - 5)));
    return isMod ? file.substr(0, end + 1) : "mods/";
}

Ref<EditorFiles> editor() { return (*FlxG::state).as<EditorFiles>(); }
} // namespace

void EditorFiles::create() {
    EditorState::create();
    // Already filled when another screen handed over its memory, and then kept, so changes made
    // there still count as unsaved.
    if (memory.known.empty()) memory.known = textOf(work().record);
    takeUp();
}

void EditorFiles::destroy() {
    // After a handover the next screen owns the open dialog and the work. After leave() nothing
    // counts as unsaved, so only work that was never asked about is kept.
    if (!handedOver) {
        forgetFile();
        if (isUnsaved()) keepForLater(); // somebody closed the window
    }
    EditorState::destroy();
}

void EditorFiles::openFile() {
    if (_file) return;
    listen(&onLoadComplete, &onLoadCancel, &onLoadError);
    if (const auto folder = fs::path(placeFor(work().path)).parent_path(); files::isFolder(folder))
        _file->home = fs::absolute(folder);
    _file->browse({make<FileFilter>("JSON", "json")});
}

void EditorFiles::saveFile(const Work& work) {
    if (_file) return;
    listen(&onSaveComplete, &onSaveCancel, &onSaveError);
    memory.path = work.path;
    // The text is fixed when the dialog opens. Edits made until the answer comes are not in the
    // file, and since onSaveComplete() makes this very text the known one, they still count as
    // unsaved.
    memory.text = textOf(work.record);
    std::string place = placeFor(work.path);
    if (place.empty()) place = files::inside("mods/" + work.path).value_or(""); // where the game looks, too
    if (!place.empty()) _file->home = fs::absolute(place).parent_path();
    _file->save(memory.text, place.empty() ? work.path : place);
}

// Tries the file this path came from, then the mod of the latest file, then the current or chosen
// mod. With "mods/abc/data/a.json" as the latest, "data/b.json" becomes "mods/abc/data/b.json".
// Empty means that no place is known.
std::string EditorFiles::placeFor(const std::string& path) const {
    for (const auto& [known, file] : memory.homes)
        if (known == path) return file;
    if (!memory.homes.empty()) return files::inside(modFolderOf(memory.homes.back().second) + path).value_or("");
    std::string mod = Mods::currentModDirectory;
    if (mod.empty()) mod = MasterEditorMenu::chosen.value_or(""); // songs of the game play without one
    return mod.empty() ? "" : files::inside("mods/" + mod + "/" + path).value_or("");
}

void EditorFiles::readFrom(const std::string& file, const Value& record) {
    memory = {{}, textOf(record), {}, {}};
    cameFrom(file, work().path);
}

void EditorFiles::cameFrom(const std::string& file, const std::string& path) {
    if (!file.starts_with("mods/")) return;
    // Removing the old entry first keeps one file for each path and puts the newest last, where
    // placeFor() looks for the mod.
    std::erase_if(memory.homes, [&](const auto& home) { return home.first == path; });
    memory.homes.emplace_back(path, file);
}

void EditorFiles::listen(Handler select, Handler cancel, Handler error) {
    _file = make<FileReference>();
    const std::pair<const char*, Handler> handlers[] = {{"select", select}, {"cancel", cancel}, {"ioError", error}};
    for (const auto& [type, handler] : handlers) _file->addEventListener(type, handler);
}

// Nobody hears of the answer any more. What the player still confirms is written all the same.
void EditorFiles::forgetFile() {
    // _file is cleared before the dialog is destroyed, so the class counts as free from then on.
    if (const auto file = std::exchange(_file, nullptr)) file->destroy();
}

// Returns null when no dialog was open. The caller's reference keeps the object, so its path and
// name can still be read.
Ref<FileReference> EditorFiles::finish() {
    const auto file = _file;
    forgetFile();
    return file;
}

void EditorFiles::onLoadComplete(const Ref<Event>&) {
    const auto chosen = finish();
    const auto screen = editor();
    if (!chosen || !screen) return;
    const std::string path = (*chosen->__path).value_or("");
    const Ref<Record> record = readRecord(path);
    if (!screen->accepts(*record)) return;
    std::string name = (*chosen->name).value_or("");
    // Cuts the five characters of ".json": "intro.json" becomes "intro". A shorter name ends up
    // empty instead of underflowing.
    name.resize(name.size() - std::min<size_t>(name.size(), 5));
    trace("Successfully loaded file: " + name);
    screen->take(record, name);
    // Follows take(), because work() has to describe the new file by now, and anything mended into
    // the record while it was taken belongs to the known text.
    screen->readFrom(files::shortened(path), record);
}

void EditorFiles::onLoadCancel(const Ref<Event>&) {
    if (finish()) trace("Cancelled file loading.");
}

void EditorFiles::onLoadError(const Ref<Event>&) {
    if (finish()) trace("Problem loading file");
}

void EditorFiles::onSaveComplete(const Ref<Event>&) {
    const auto written = finish();
    const auto screen = editor();
    if (!written || !screen) return;
    const std::string file = files::shortened((*written->__path).value_or(""));
    screen->memory.known = screen->memory.text;
    screen->cameFrom(file, screen->memory.path);
    FlxG::log->notice(screen->savedMessage);
    screen->say("Saved to " + file);
    screen->saved(screen->memory.path, file);
}

void EditorFiles::onSaveCancel(const Ref<Event>&) { finish(); }

void EditorFiles::onSaveError(const Ref<Event>&) {
    const auto unwritten = finish();
    const auto screen = editor();
    if (!unwritten || !screen) return;
    FlxG::log->error(screen->failedMessage, true);
    screen->say(unwritten->problem, true);
}

bool EditorFiles::isUnsaved() {
    const auto& [record, path] = work();
    return !path.empty() && textOf(record) != memory.known;
}

void EditorFiles::mend(const std::function<void()>& change) {
    const bool was = isUnsaved();
    change();
    // If the player had changes already, the known text stays, or mending would pass them off as
    // saved.
    if (!was) memory.known = textOf(work().record);
}

void EditorFiles::unlessUnsaved(const std::function<void()>& goOn) {
    if (!isUnsaved()) return goOn();
    const bool went = std::exchange(persistentUpdate, false); // its keys rest meanwhile
    // Wraps either answer so that updates come back before anything else happens. The reference to
    // the editor keeps it alive until the prompt is answered.
    const auto answered = [self = Ref(this), went](const std::function<void()>& then) {
        return [self, went, then] {
            self->persistentUpdate = went;
            if (then) then();
        };
    };
    const auto prompt = make<substates::Prompt>("Your last changes aren't saved.\n\nGo on without them?", 0,
                                                answered(goOn), answered({}), false, "GO ON", "STAY");
    prompt->cameras = {FlxG::cameras->list.back()};
    openSubState(prompt);
}

void EditorFiles::leave() {
    unlessUnsaved([self = Ref(this)] {
        // The player has agreed to lose the changes, so they are marked as known; otherwise
        // destroy() would keep them for later.
        self->memory.known = textOf(self->work().record);
        self->goBack();
    });
}

void EditorFiles::handOver(EditorFiles& next) {
    next.memory = memory;
    handedOver = true;
    switchState(&next);
}

// Beside the chart editor's "autosave".
static std::string slotFor(const std::string& path) { return "autosave " + path.substr(0, path.rfind('/')); }

// One slot serves a whole folder: "data/dialogue.json" goes to "autosave data" under the name
// "dialogue". It is flushed at once because the game may be closing.
void EditorFiles::keepForLater() {
    const auto& [record, path] = work();
    const Ref<Record> kept =
        new Record{{"name", fs::path(path).stem().string()}, {"file", placeFor(path)}, {"record", record}};
    FlxG::save->data->set(slotFor(path), kept);
    FlxG::save->flush();
}

void EditorFiles::takeUp() {
    const std::string slot = slotFor(work().path);
    const auto kept = FlxG::save->data->get(slot).to<Ref<Record>>();
    if (!kept || !wants(kept->get("name").toString())) return;
    // Work of an unwanted name stays in the slot, but from here on it is cleared even if the
    // record is refused, so a bad one can't return at every start.
    FlxG::save->data->set(slot, nullptr);
    const auto record = kept->get("record").to<Ref<Record>>();
    if (!record || !accepts(*record)) return;
    // memory.known still holds the text from before, so the work taken up counts as unsaved until
    // it is written.
    take(record, kept->get("name").toString());
    cameFrom(kept->get("file").toString(), work().path);
    say("These changes weren't saved when the game was closed.");
}

} // namespace states::editors
