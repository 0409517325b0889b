/*
 * Steps its members and removes those that are leaving. add begins a member anew each time but
 * lists it once; update steps first and removes afterwards, so the list isn't shortened while it
 * is walked.
 */
#include "engine/time/Timed.hpp"

void TimedManager::add(const Ref<Timed>& timed) {
    timed->begin();
    if (std::exchange(timed->managed, true)) return;
    members.push_back(timed);
}

// What starts meanwhile waits for the next step.
void TimedManager::update(double elapsed) {
    const size_t count = members.size();
    for (size_t i = 0; i < count; ++i) {
        // Held by value, since a member added during this update may move the list in memory.
        const Ref<Timed> timed = members[i];
        if (timed->active && !timed->finished) timed->update(elapsed);
    }
    std::vector<Ref<Timed>> left; // their end may start others
    for (auto& timed : members)
        if (timed->leaving) {
            timed->managed = false;
            left.push_back(std::exchange(timed, nullptr));
        }
    std::erase(members, nullptr);
}

void TimedManager::forEach(const Function& call) {
    // A copy, as the call may add members.
    const auto all = members;
    for (const auto& timed : all)
        if (!timed->leaving) call(timed);
}

void TimedManager::clear() {
    const auto all = members;
    for (const auto& timed : all) timed->destroy();
}

CLASS(Timed, "Timed", Object) { MEMBERS(active, finished, cancel); }
