#pragma once

#include "core/Value.hpp"

class Class;
template <class T> Class& classOf();

// Base of everything that scripts reach by name.
//
// Objects come from make<T>(…). A C++ constructor only sets fields; `construct` is what scripts call `new`: it takes
// the arguments, may call overridden methods, and a class that has none uses that of its base. `destroy` lets go of
// what the object holds and may come twice; the memory goes with the last Ref, and until then every method is harmless.
class Object : public Counted {
public:
    Object() { ++alive; }
    ~Object() override { --alive; }

    void construct() {}
    virtual void destroy() {}
    virtual std::string toString() const;
    const Class& type() const;

    // Names that aren't in the class table, for objects whose fields follow from data.
    virtual bool readOther(std::string_view, Value&) const { return false; }

    static inline int alive = 0; // objects whose memory isn't free yet

private:
    template <class T, class... A> friend Ref<T> make(A&&... arguments);
    friend class Class;
    const Class* ownClass = nullptr;
};

template <class T, class... A> Ref<T> make(A&&... arguments) {
    const Ref<T> object(new T);
    object->ownClass = &classOf<T>();
    object->construct(std::forward<A>(arguments)...);
    return object;
}
