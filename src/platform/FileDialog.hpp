#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace platform {

// What the player is asked for.
struct FileQuestion {
    bool saves = false;
    std::string folder = {}, name = {};    // where it begins, and the proposed name of a file to save
    std::string kind = {}, extension = {}; // "JSON" and "json"; none: any file

    // A typed path with the ending of the proposed name.
    std::string withEnding(const std::string& path) const;
};

// A question for a file that somebody else shows. The game goes on meanwhile and asks now and then.
class FileDialog {
public:
    enum class State { Open, Chosen, Cancelled, Broken };

    virtual ~FileDialog() = default;
    virtual State look() = 0;

    std::string path; // the chosen file's
};

// The dialog of the player's desktop, shown by its own helper program. Null when there is none.
std::unique_ptr<FileDialog> desktopDialog(const FileQuestion& question);

} // namespace platform
