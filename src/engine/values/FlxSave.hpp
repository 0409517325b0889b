#pragma once

#include "core/Class.hpp"

// A slot: a record that lives in a file of the player's data folder. What others write there meanwhile stays, unless it
// has changed here, too.
class FlxSave : public Object {
public:
    // True when the slot can be used. What couldn't be read is kept beside it under another name.
    bool bind(const std::string& name, const std::string& path);
    bool flush();
    // Has it written when the frame is over, once and without waiting for the disk.
    void flushSoon() { wanted = true; }
    static void writeWanted();
    bool erase();
    static std::string validate(const std::string& name);
    // An orderly exit writes all slots that are still in use.
    static void flushAll();

    Watched<Ref<Record>, FlxSave> data; // null until it is bound

private:
    std::string toText() const;
    static void finishWriting();

    std::string file;
    std::string known; // what it held when it was last read or written
    bool wanted = false;
};
