#pragma once

#include "core/Class.hpp"

namespace states {

// Waits for several things at once: hands out a function for each, and calls back when all of them were called.
class MultiCallback : public Object {
public:
    void construct(const Function& callback = {}, const Maybe<std::string>& logId = {});
    Function add(const Maybe<std::string>& id = {});
    List<std::string> getFired() const;
    List<std::string> getUnfired() const;
    void log(const std::string& message) const;

    Function callback;
    Maybe<std::string> logId; // null: no log
    int length = 0, numRemaining = 0;
    Map<Function> unfired;
    List<std::string> fired;

private:
    void fire(const std::string& id);
};

} // namespace states
