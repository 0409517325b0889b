#pragma once

#include "core/Class.hpp"

// Something that was asked for and is there already, or can't be had.
class Future : public Object {
public:
    static Ref<Future> completed(const Value& value);
    static Ref<Future> failed(const Value& error);

    Ref<Future> onComplete(const Function& call); // gets the value
    Ref<Future> onError(const Function& call);    // gets the error

private:
    Value value, error;
};
