#pragma once

#include "core/Class.hpp"

// What timers and tweens have in common: a manager steps them until they are over.
class Timed : public Object {
public:
    virtual void update(double elapsed) = 0;
    virtual void cancel() { end(true); }
    void destroy() override { cancel(); }

    bool active = true;
    Watched<bool, Timed> finished;

protected:
    // It is done; one that leaves isn't stepped any more.
    void end(bool leaves) {
        finished = true;
        leaving = leaves;
    }

private:
    friend class TimedManager;
    void begin() {
        finished = false;
        leaving = false;
    }
    bool leaving = false, managed = false;
};

// Steps timers or tweens in the order in which they were started. They may come, end and be cleared meanwhile.
class TimedManager : public Object {
public:
    // Starts it, or starts it again.
    void add(const Ref<Timed>& timed);
    void update(double elapsed);
    void forEach(const Function& call);
    void clear();
    void destroy() override { clear(); }

private:
    std::vector<Ref<Timed>> members;
};
