/*
 * Counts down the functions it has handed out and runs `callback` when the count reaches zero. All
 * add() calls should come before the first of those functions is called: if one is added and fired
 * before the next is added, the count is already at zero and the callback runs too early, then
 * again later.
 */
#include "states/MultiCallback.hpp"

#include "core/Trace.hpp"

namespace states {

void MultiCallback::construct(const Function& whenDone, const Maybe<std::string>& name) {
    callback = whenDone;
    logId = name;
}

// The functions keep the counter alive, not the other way round.
Function MultiCallback::add(const Maybe<std::string>& name) {
    // The running number keeps ids unique even for equal names, as in "0:untitled" and
    // "1:untitled".
    const std::string id = std::to_string(length) + ":" + name.value_or("untitled");
    ++length;
    ++numRemaining;
    unfired.set(id, [self = Weak<MultiCallback>(this), id] { self->fire(id); });
    return [self = Ref(this), id] { self->fire(id); };
}

void MultiCallback::fire(const std::string& id) {
    // Calling the same function twice must not count twice, so only an id still in `unfired` goes
    // further.
    if (!unfired.remove(id)) return log("already fired " + id);
    fired.push(id);
    --numRemaining;
    log("fired " + id + ", " + std::to_string(numRemaining) + " remaining");
    if (numRemaining != 0) return;
    log("all callbacks fired");
    callback();
}

List<std::string> MultiCallback::getFired() const {
    const List<std::string> copy;
    for (const std::string& id : fired) copy.push(id);
    return copy;
}

List<std::string> MultiCallback::getUnfired() const {
    const List<std::string> ids;
    for (const auto& [id, function] : unfired.all()) ids.push(id);
    return ids;
}

void MultiCallback::log(const std::string& message) const {
    if (logId) trace(*logId + ": " + message);
}

} // namespace states

CLASS(states::MultiCallback, "states.MultiCallback", Object) {
    MEMBERS(callback, logId, length, numRemaining, unfired, fired, add, getFired, getUnfired, log);
}
