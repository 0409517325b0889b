/*
 * Holds an outcome that is known when the object is made, so onComplete and onError call their
 * function at once or not at all, and return the same object for chaining.
 */
#include "engine/window/Future.hpp"

Ref<Future> Future::completed(const Value& value) {
    const auto future = make<Future>();
    future->value = value;
    return future;
}

Ref<Future> Future::failed(const Value& error) {
    const auto future = make<Future>();
    future->error = error;
    return future;
}

Ref<Future> Future::onComplete(const Function& call) {
    if (error.isNull()) call(value);
    return this;
}

Ref<Future> Future::onError(const Function& call) {
    if (!error.isNull()) call(error);
    return this;
}

CLASS(Future, "Future", Object) {
    STATICS(completed);
    MEMBERS(onComplete, onError);
}
