#pragma once

#include "platform/FileDialog.hpp"

#include <atomic>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace platform {

// What the game wants from the computer besides window, sound and files. Tests and the robot put another in its place.
class Machine {
public:
    virtual ~Machine() = default;

    static Machine& current();
    static void replace(std::unique_ptr<Machine> machine); // null brings back the real one

    virtual void alert(const std::string& message, const std::string& title) = 0; // waits for the answer
    // Shows an address or a folder with the desktop's own program for it. The command that ran, empty if none could.
    virtual std::string open(const std::string& target) = 0;
    // Null when there is no dialog but our own.
    virtual std::unique_ptr<FileDialog> askForFile(const FileQuestion& question) = 0;
    virtual std::string clipboard() = 0;
    virtual void setClipboard(const std::string& text) = 0;
    virtual double seconds() = 0; // since the start, never backwards
    virtual double date() = 0;    // seconds since 1970
    virtual uint32_t randomSeed() = 0;
    virtual std::string dataFolder() = 0; // for saves and whatever else belongs to the player

    static uint64_t memory();                      // bytes in use by this process
    static inline std::atomic<int64_t> loaded = 0; // bytes of all pictures and sounds that were ever read
};

// Starts a helper program and doesn't wait for it. False when there is none of that name.
bool launch(const std::vector<std::string>& command);

// Remembers what it is told. Its time stands still until somebody moves it.
class StandInMachine : public Machine {
public:
    void alert(const std::string& message, const std::string& title) override;
    std::string open(const std::string& target) override;
    std::unique_ptr<FileDialog> askForFile(const FileQuestion& question) override;
    std::string clipboard() override { return copied; }
    void setClipboard(const std::string& text) override { copied = text; }
    double seconds() override { return time; }
    double date() override { return start + time; }
    uint32_t randomSeed() override { return seed; }
    std::string dataFolder() override { return folder; }

    static constexpr double start = 1'700'000'000;
    double time = 0;
    uint32_t seed = 1;
    std::string folder, copied;
    std::vector<std::string> alerts, opened;
    // For the next file dialogs: a path, a folder with "/" at its end for the proposed name, or nothing to cancel.
    std::deque<std::string> answers;
    FileQuestion asked; // the last one
};

} // namespace platform
