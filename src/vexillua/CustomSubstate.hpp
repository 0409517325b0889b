#pragma once

#include "backend/MusicBeatState.hpp"
#include "vexillua/Callbacks.hpp"

namespace vexillua {

// A dialog that scripts open over the song and fill by hooks. One is open at a time.
class CustomSubstate : public backend::MusicBeatSubstate {
public:
    static inline std::string name = "unnamed"; // of the one opened last
    static inline Ref<CustomSubstate> instance;

    static void openCustomSubstate(const std::string& name, bool pauseGame = false);
    static bool closeCustomSubstate();
    static bool insertToCustomSubstate(const std::string& tag, Or<int, -1> position = {});

    static Callbacks implement();

    void construct(const std::string& newName = "");
    void create() override;
    void update(double elapsed) override;
    void destroy() override;

private:
    void tell(const char* hook, const std::vector<Value>& more = {}) const;

    static inline Weak<CustomSubstate> latest; // which `name` and the variables of scripts speak of
    std::string ownName;
    bool created = false;
};

} // namespace vexillua
