#include "core/Files.hpp"

#include "core/Error.hpp"
#include "core/TextTools.hpp"
#include "core/Utf16.hpp"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>
#include <unordered_set>

namespace fs = std::filesystem;

namespace {
constexpr uintmax_t largest = 1 << 30; // what is bigger was never meant to be read whole

std::optional<struct stat> status(const std::string& path) {
    struct stat result;
    if (path.find('\0') != path.npos || stat(path.c_str(), &result)) return {};
    return result;
}

// A new file that goes away again unless it takes its target's place.
class Replacement {
public:
    explicit Replacement(const std::string& target)
        : target(target)
        , path(target + "." + std::to_string(getpid()) + ".part")
        , file(check(open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666))) {}
    ~Replacement() {
        close(file);
        if (!done) unlink(path.c_str());
    }

    void fill(std::string_view text) {
        while (!text.empty()) text.remove_prefix(size_t(check(::write(file, text.data(), text.size()))));
        check(fsync(file));
    }

    void takePlace() {
        check(rename(path.c_str(), target.c_str()));
        done = true;
        const fs::path folder = fs::path(target).parent_path();
        const int entries = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (entries < 0) return;
        fsync(entries); // without it the new name may be lost, never the old file
        close(entries);
    }

private:
    ssize_t check(ssize_t result) const {
        if (result < 0) throw Error("Can't write " + target + ": " + std::strerror(errno));
        return result;
    }

    const std::string target, path;
    const int file;
    bool done = false;
};

std::atomic<unsigned> writes; // and whatever else may have changed a folder; also on other threads

// The names in a folder, read again when it has changed. Lookups come by the thousand, so the disk isn't asked each
// time: somebody else's file may be noticed a moment late.
class Folder {
public:
    // False when there is none.
    bool look(const std::string& path) {
        constexpr auto patience = std::chrono::milliseconds(20);
        const auto now = std::chrono::steady_clock::now();
        if (changed.tv_sec && known == writes && now - asked < patience) return true;
        known = writes;
        asked = now;
        const auto found = status(path);
        if (!found || !S_ISDIR(found->st_mode)) {
            changed = {};
            return false;
        }
        if (changed.tv_sec == found->st_mtim.tv_sec && changed.tv_nsec == found->st_mtim.tv_nsec) return true;
        names.clear();
        folded.clear();
        links.clear();
        for (const std::string& name : files::list(path)) {
            names.insert(name);
            folded.try_emplace(toLower(name), name);
        }
        // Times move in steps, on some disks of 2 seconds: a folder that has just changed may change again unseen.
        changed = std::abs(std::time(nullptr) - found->st_mtim.tv_sec) > 2 ? found->st_mtim : timespec{};
        return true;
    }

    const std::string* find(const std::string& name) const {
        if (const auto exact = names.find(name); exact != names.end()) return &*exact;
        const auto other = folded.find(toLower(name));
        return other == folded.end() ? nullptr : &other->second;
    }

    // Of a name as `find` gives it, with the folder's path.
    bool isLink(const std::string& path, const std::string& name) {
        if (!names.contains(name)) return false;
        const auto [known, isNew] = links.try_emplace(name);
        struct stat own;
        if (isNew) known->second = lstat((path + name).c_str(), &own) == 0 && S_ISLNK(own.st_mode);
        return known->second;
    }

private:
    timespec changed{}; // 0 when that says nothing
    unsigned known = 0;
    std::chrono::steady_clock::time_point asked;
    std::unordered_set<std::string> names;
    std::unordered_map<std::string, std::string> folded; // by their lower-case form
    std::unordered_map<std::string, bool> links;         // those that were asked for
};

// Those that were looked into, by their paths with a "/" at the end.
std::unordered_map<std::string, Folder>& folders() {
    static std::unordered_map<std::string, Folder> all;
    return all;
}

// A mod's folder may be a link as a whole. One inside of it that leads out would hand the player's files to whoever
// packed the mod. The path was just looked for.
bool linksOut(const std::string& path) {
    size_t home = path.find('/', path.find('/') + 1);
    if (home == path.npos) {
        if (files::isFolder(path)) return false;
        home = path.find('/');
    }
    for (size_t end = home; end < path.size();) {
        const std::string above = path.substr(0, end + 1);
        end = std::min(path.find('/', end + 1), path.size());
        const auto folder = folders().find(above);
        if (folder == folders().end()) return false; // there is nothing yet
        if (!folder->second.isLink(above, path.substr(above.size(), end - above.size()))) continue;
        std::error_code problem;
        const std::string target = fs::canonical(path.substr(0, end), problem),
                          allowed = fs::canonical(path.substr(0, home), problem);
        if (problem || !target.starts_with(allowed + "/")) return true;
    }
    return false;
}
} // namespace

bool files::isFile(const std::string& path) {
    const auto found = status(path);
    return found && S_ISREG(found->st_mode);
}

bool files::isFolder(const std::string& path) {
    const auto found = status(path);
    return found && S_ISDIR(found->st_mode);
}

std::optional<std::string> files::read(const std::string& path) {
    const auto found = status(path);
    if (!found || !S_ISREG(found->st_mode) || uintmax_t(found->st_size) > largest) return {};
    std::ifstream file(path, std::ios::binary);
    std::string text(size_t(found->st_size), '\0');
    file.read(text.data(), found->st_size);
    if (file.bad() || !file.is_open()) return {};
    text.resize(size_t(file.gcount())); // it may have become shorter meanwhile
    return Utf16::decode(std::move(text));
}

std::vector<std::string> files::list(const std::string& folder) {
    std::vector<std::pair<std::string, std::string>> names;
    std::error_code failure;
    for (fs::directory_iterator entry(folder, failure), end; !failure && entry != end; entry.increment(failure)) {
        const std::string name = entry->path().filename();
        names.emplace_back(toLower(name), name);
    }
    std::ranges::sort(names);
    std::vector<std::string> sorted;
    for (auto& [lower, name] : names) sorted.push_back(std::move(name));
    return sorted;
}

void files::write(const std::string& path, std::string_view text) {
    std::error_code ignored; // what is wrong shows when the file is made
    fs::create_directories(fs::path(path).parent_path(), ignored);
    fs::path target = path; // what a link leads to may not be there yet
    for (int links = 0; links < 40 && fs::is_symlink(target, ignored); ++links)
        target = target.parent_path() / fs::read_symlink(target, ignored);
    tidy(target);
    Replacement file(target);
    file.fill(text);
    file.takePlace();
    forget();
}

void files::tidy(const std::string& path) {
    const fs::path target = fs::path(path).is_absolute() ? path : "./" + path;
    const std::string start = target.filename().string() + ".";
    for (const std::string& name : list(target.parent_path())) {
        if (!name.starts_with(start) || !name.ends_with(".part")) continue;
        const int writer = parseInt(name.substr(start.size())).value_or(0);
        if (writer > 0 && kill(writer, 0) && errno == ESRCH) unlink((target.parent_path() / name).c_str());
    }
}

std::string files::shortened(const std::string& path) {
    std::error_code ignored;
    const std::string game = fs::current_path(ignored).string() + "/";
    return path.starts_with(game) ? path.substr(game.size()) : path;
}

void files::forget() { ++writes; }

std::optional<std::string> files::inside(std::string_view path, std::initializer_list<std::string_view> roots) {
    if (path.find('\0') != path.npos) return {};
    std::string plain = replaceAll(std::string(path), "\\", "/");
    const bool hasDetours = plain.find("//") != plain.npos || plain.find("/.") != plain.npos || plain.starts_with('.');
    if (hasDetours) plain = fs::path(plain).lexically_normal().string();
    const auto holds = [&](std::string_view root) {
        return plain.starts_with(root) && (plain.size() == root.size() || plain[root.size()] == '/');
    };
    if (std::ranges::none_of(roots, holds) || linksOut(find(plain).value_or(plain))) return {};
    return plain;
}

std::optional<std::string> files::reachable(std::string_view path) {
    const auto plain = inside(path);
    if (!plain || !plain->starts_with("mods/") || !isForeign) return plain;
    const std::string home = find(plain->substr(0, plain->find('/', 5))).value_or("");
    std::error_code ignored;
    return fs::is_symlink(home, ignored) && isForeign(home + "/") ? std::nullopt : plain;
}

std::optional<std::string> files::findInside(const std::string& path) {
    const auto plain = inside(path);
    return plain ? find(*plain) : plain;
}

std::optional<std::string> files::find(const std::string& path) {
    if (path.starts_with('/') && status(path)) return path; // the folders above may not be ours to read
    const size_t slash = path.find_last_of('/');
    const std::string name = path.substr(slash + 1);
    std::string above = path.starts_with('/') ? "/" : "";
    if (slash != path.npos && slash > 0) {
        const auto found = find(path.substr(0, slash));
        if (!found) return {};
        above = *found + "/";
    }
    if (name.empty()) return above.empty() ? std::nullopt : std::optional(above);
    if (name == "." || name == "..") return status(path) ? std::optional(path) : std::nullopt;
    Folder& folder = folders()[above];
    const std::string* found = folder.look(above.empty() ? "./" : above) ? folder.find(name) : nullptr;
    return found ? std::optional(above + *found) : std::nullopt;
}
