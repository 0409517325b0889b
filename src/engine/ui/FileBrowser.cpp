/*
 * Runs a file dialog drawn by the program itself and answers through the platform's FileDialog
 * interface. `ask` opens one browser at a time and hands out a Question, which reports the answer
 * and closes the browser when it is destroyed. The fields offer their keys to `takes`; the list
 * and the buttons have callbacks. These lead to `enter` for folders, `accept` for what is chosen
 * or typed, or `cancel`, and the last two may end in `finish`. A Turn updates the browser with the
 * real input, then puts idle devices in place for as long as it lives.
 */
#include "engine/ui/FileBrowser.hpp"

#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/ui/FileList.hpp"
#include "engine/ui/FlxUIInputText.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "platform/Gpu.hpp"

#include <cmath>
#include <filesystem>

namespace fs = std::filesystem;

namespace {
constexpr int width = 360, height = 300, rows = 11;
constexpr int dimmed = int(0x80000000) | paint::INK, warning = 0xFF0000;

// A small key with a word on it, or with an arrow up.
class FolderKey : public Widget {
public:
    void construct(double x, double y, int newWidth, const std::string& newWord, const Function& newOnClick) {
        Widget::construct(x, y, newWidth, 20);
        word = newWord;
        onClick = newOnClick;
    }
    void click(double, double) override { onClick(); }

protected:
    void paint(Painter& painter) override {
        painter.key(painter.at(0, 0, get_width(), get_height()), state());
        const int sunk = state() == paint::State::Down ? 1 : 0;
        if (word.empty()) painter.chevron(6, 6 + sunk, paint::WHITE, true);
        else painter.write(std::floor((get_width() - Painter::widthOf(word)) / 2), 13 + sunk, word, paint::WHITE);
    }

private:
    std::string word;
    Function onClick;
};

// Keys that mean nothing in a line are for the list.
class Field : public FlxUIInputText {
public:
    // The local Ref keeps the browser alive while `takes` closes it, which clears `current`. Text
    // events go straight to the field.
    void type(const platform::InputEvent& event, bool shift, bool control) override {
        const auto browser = FileBrowser::current;
        const bool isKey = event.kind == platform::InputEvent::Kind::KeyDown;
        if (!isKey || !browser || !browser->takes(event.code)) FlxUIInputText::type(event, shift, control);
    }
};

class Question : public platform::FileDialog {
public:
    explicit Question(Ref<FileBrowser> browser)
        : browser(std::move(browser)) {}
    ~Question() override {
        browser->finish(State::Cancelled);
        browser->destroy();
    }
    State look() override {
        path = browser->path;
        return browser->answer;
    }

private:
    Ref<FileBrowser> browser;
};
} // namespace

// Gives null while another browser is open. The Question holds a Ref of its own, so path and
// answer can still be fetched after `finish` has cleared `current`.
std::unique_ptr<platform::FileDialog> FileBrowser::ask(const platform::FileQuestion& question) {
    if (current) return nullptr;
    current = make<FileBrowser>(question);
    return std::make_unique<Question>(current);
}

void FileBrowser::construct(const platform::FileQuestion& newQuestion) {
    question = newQuestion;
    view = make<FlxCamera>();
    view->bgColor = dimmed;
    cameras = List<Ref<FlxCamera>>{view};
    // The idle mouse gets the present position, so that the pointer doesn't jump for the screen
    // below when the devices are swapped.
    stillMouse->take(
        {.kind = platform::InputEvent::Kind::PointerMove, .x = FlxG::mouse->screenX, .y = FlxG::mouse->screenY});
    stillMouse->endFrame();
    const auto panel = make<FlxUITabMenu>(
        nullptr, List<Ref<FlxUIButton>>(),
        List<Ref<Record>>{new Record{{"name", "file"}, {"label", question.saves ? "Save the file" : "Open a file"}}});
    panel->resize(width, height);
    panel->screenCenter();
    panel->setPosition(std::floor(panel->x), std::floor(panel->y));
    add(panel);
    page = make<FlxUI>();
    page->name = "file";
    panel->addGroup(page);
    addFolderKeys();
    addFile();
    // `enter` writes to the place, the list, the note and the accept key, so both add methods must
    // have run.
    enter(question.folder);
    name->set_hasFocus(true);
    // Selects the name without its ending: the first four letters of "song.json". Without a dot,
    // `rfind` gives npos and the whole name is selected.
    name->select(0, question.name.rfind('.'));
    Focus::window = this;
    platform::Input::showPointer(true);
}

void FileBrowser::addFolderKeys() {
    const auto key = [&](double x, int keyWidth, const std::string& word, const std::string& target) {
        page->add(make<FolderKey>(x, 10, keyWidth, word, [this, target] {
            enter(target.empty() ? fs::path(folder).parent_path().string() : target);
        }));
    };
    key(10, 20, "", "");
    place = make<Field>(36, 12, 214);
    place->showsEnd = true;
    page->add(place);
    key(256, 45, "mods", "mods");
    key(305, 45, "assets", "assets");
}

void FileBrowser::addFile() {
    list = make<FileList>(
        10, 36, width - 20, rows, [this] { showChosen(); }, [this] { accept(); });
    page->add(list);
    page->add(make<FlxText>(8, 224, 0, "File name:"));
    name = make<Field>(70, 223, width - 80, question.name);
    // Typing drops the chosen entry, since `accept` prefers that to the typed name. `set_text`
    // doesn't call this, so `showChosen` can fill in the name without losing the choice.
    name->callback = [this] {
        list->choose(-1);
        say("");
    };
    page->add(name);
    note = make<FlxText>(8, 252);
    page->add(note);
    acceptKey = make<FlxButton>(width - 180, 250, "", [this] { accept(); });
    page->add(acceptKey);
    page->add(make<FlxButton>(width - 90, 250, "Cancel", [this] { cancel(); }));
}

void FileBrowser::enter(const std::string& target) {
    // The added slash is what `parent_path` strips again: "/a/b/../c" becomes "/a/b/../c/", then
    // "/a/c/" and at last "/a/c".
    folder = (fs::absolute(target) / "").lexically_normal().parent_path(); // links keep their names
    place->set_text(files::shortened(folder));

    std::vector<FileList::Entry> folders, others;
    for (const std::string& entry : files::list(folder)) {
        if (entry.starts_with('.')) continue;
        if (files::isFolder(folder + "/" + entry)) folders.push_back({entry, true});
        else if (question.extension.empty() || toLower(entry).ends_with("." + question.extension))
            others.push_back({entry, false});
    }
    folders.insert(folders.end(), others.begin(), others.end());
    list->show(std::move(folders));
    say("");
}

void FileBrowser::showChosen() {
    const FileList::Entry* entry = list->chosen();
    // A folder leaves the typed name alone, so a name for saving survives a step into another
    // folder.
    if (!entry->isFolder) name->set_text(entry->name);
    say("");
}

bool FileBrowser::takes(int key) {
    switch (key) {
    case FlxKey::UP:
    case FlxKey::DOWN:
        list->move(key == FlxKey::UP ? -1 : 1);
        return true;
    case FlxKey::PAGEUP:
    case FlxKey::PAGEDOWN:
        list->move(key == FlxKey::PAGEUP ? -rows : rows);
        return true;
    case FlxKey::ENTER:
        if (!place->get_hasFocus()) accept();
        else if (files::isFolder(place->text)) enter(place->text);
        else say("There is no such folder.");
        return true;
    case FlxKey::ESCAPE:
        cancel();
        return true;
    case FlxKey::BACKSPACE: // with nothing left to delete
        if (!name->get_hasFocus() || !name->text->empty()) return false;
        enter(fs::path(folder).parent_path());
        return true;
    default:
        return false;
    }
}

void FileBrowser::accept() {
    const FileList::Entry* entry = list->chosen();
    const std::string typed(trim(*name->text));
    if (!entry && typed.empty()) return;
    // Joining paths lets an absolute name replace the folder, so "/tmp/a" can be typed anywhere,
    // and ".." leads to the parent.
    std::string target = fs::path(folder) / (entry ? entry->name : typed);
    if (files::isFolder(target)) return enter(target);
    // The ending is added before the check for a file, so that the question about replacing
    // concerns the very file that is returned.
    if (question.saves) target = question.withEnding(target);
    const bool isThere = files::isFile(target);
    if (!question.saves && !isThere) return say("There is no such file.");
    // The first try only asks and sets `replaces`; the next one goes through unless another `say`
    // has withdrawn the question.
    if (question.saves && isThere && !replaces) return say("It is there already. Replace it?", true);
    path = target;
    finish(State::Chosen);
}

// While the question about replacing stands, this only takes it back; the next call closes the
// browser.
void FileBrowser::cancel() {
    if (replaces) say("");
    else finish(State::Cancelled);
}

// Each call sets `replaces` anew, so one without the second argument also withdraws a standing
// question.
void FileBrowser::say(const std::string& text, bool asksToReplace) {
    const std::string kind = question.extension.empty() ? "" : question.kind + " (*." + question.extension + ")";
    note->set_text(text.empty() ? kind : text);
    replaces = asksToReplace;
    acceptKey->label->set_text(replaces ? "Replace" : question.saves ? "Save" : "Open");
    acceptKey->set_color(replaces ? warning : paint::WHITE);
}

void FileBrowser::finish(State newAnswer) {
    // Only the first answer counts. The call from ~Question changes nothing once the browser has
    // been answered.
    if (current != this) return;
    answer = newAnswer;
    current = nullptr;
    Focus::window = nullptr;
    Focus::give(nullptr);
    platform::Input::showPointer(FlxG::mouse->visible);
}

void FileBrowser::update(double elapsed) {
    FlxState::update(elapsed);
    // `current` is checked after the update, which may have closed the browser; it mustn't take
    // the focus back then.
    if (current == this && !name->get_hasFocus() && !place->get_hasFocus()) name->set_hasFocus(true);
}

void FileBrowser::drawAbove() {
    auto* const gpu = platform::Gpu::current();
    if (!gpu) return;
    view->begin(FlxG::fit);
    drawAll();
    view->render(*gpu);
    gpu->setTarget(nullptr);
}

// The Ref is kept even if the update closes the browser, so the destructor still swaps the devices
// back. A browser opened later isn't part of this Turn, and nothing is swapped for it.
FileBrowser::Turn::Turn(double elapsed)
    : browser(current) {
    if (!browser) return;
    browser->updateAll(elapsed);
    hide();
}

FileBrowser::Turn::~Turn() {
    if (browser) hide();
}

// Swapping twice restores the devices, so the same method hides them and brings them back.
void FileBrowser::Turn::hide() {
    Ref<FlxKeyboard>& keys = FlxG::keys;
    Ref<FlxMouse>& mouse = FlxG::mouse;
    std::swap(keys, browser->stillKeys);
    std::swap(mouse, browser->stillMouse);
}
