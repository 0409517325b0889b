#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files by path, relative to the working directory. Nothing here throws but `write`.
namespace files {
bool isFile(const std::string& path);
bool isFolder(const std::string& path);
// Nothing for a folder or what can't be read. Text in UTF-16 comes as UTF-8.
std::optional<std::string> read(const std::string& path);
std::vector<std::string> list(const std::string& folder); // names, sorted without regard to case

// Replaces the whole file or leaves the old one, whatever happens meanwhile, and makes missing folders. Returns when
// the text has reached the disk; else an error that says why.
void write(const std::string& path, std::string_view text);
// Removes what lies beside a file from processes that ended while they wrote it.
void tidy(const std::string& path);

// The way every name from outside takes, from scripts and from files: the path without detours, "\\" read as "/", or
// nothing when it leads out of these folders, be it by a link.
std::optional<std::string> inside(std::string_view path,
                                  std::initializer_list<std::string_view> roots = {"assets", "mods"});

// The path as the disk spells it, or nothing when neither file nor folder is there. Looked up exactly first, then
// without regard to case, folder by folder: many mods were made where case doesn't count.
std::optional<std::string> find(const std::string& path);
// What a script may read and write: as `inside`, but a linked mod folder is for its own scripts alone. Else a link
// that lies beside a mod would lead it to the player's files.
std::optional<std::string> reachable(std::string_view path);
// Whether a script runs that lies elsewhere than in that folder, "mods/x/". Whoever runs scripts puts the answer here.
inline bool (*isForeign)(const std::string& folder) = nullptr;

// The same for a path from outside: nothing that lies elsewhere than in the game's folders.
std::optional<std::string> findInside(const std::string& path);
// What a player sees of a path: the part within the game's folder, if it lies there.
std::string shortened(const std::string& path);
// After the working directory has changed, or files by other means than `write` that are looked up at once.
void forget();
} // namespace files
