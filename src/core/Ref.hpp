#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

[[noreturn]] void throwNull();

// Base of everything that is shared by counting. One thread, so the count is a plain integer.
class Counted {
public:
    Counted() = default;
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;
    virtual ~Counted();

    void retain() const { ++references; }
    void release() const {
        if (--references == 0) end();
    }
    uint32_t shares() const { return references; }

private:
    template <class> friend class Weak;
    struct Cell {
        const Counted* target;
        uint32_t references;
    };
    void end() const;
    Cell* weakCell() const;
    static void releaseCell(Cell* cell);

    static constexpr uint32_t dying = 1u << 30;
    mutable uint32_t references = 0;
    mutable Cell* cell = nullptr;
};

// An owning pointer. Following an empty one throws an error that scripts and screens can catch.
template <class T> class Ref {
public:
    using Target = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object)
        : object(object) {
        retain();
    }
    Ref(const Ref& other)
        : object(other.object) {
        retain();
    }
    Ref(Ref&& other) noexcept
        : object(std::exchange(other.object, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : Ref(other.get()) {}
    ~Ref() {
        if (object) object->release();
    }

    Ref& operator=(Ref other) noexcept {
        std::swap(object, other.object);
        return *this;
    }

    T* get() const { return object; }
    T* operator->() const {
        if (!object) [[unlikely]]
            throwNull();
        return object;
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return object; }
    template <class U> bool operator==(const Ref<U>& other) const { return object == other.get(); }
    template <class U> bool operator==(U* other) const { return object == other; }
    bool operator==(std::nullptr_t) const { return !object; }

    // The same object as a derived class, or null when it isn't one.
    template <class U> Ref<U> as() const { return dynamic_cast<U*>(object); }

private:
    void retain() const {
        if (object) object->retain();
    }

    T* object = nullptr;
};

// A link that doesn't keep its target alive: get() is null once the target is gone.
template <class T> class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* target)
        : cell(target ? target->weakCell() : nullptr) {}
    Weak(const Ref<T>& target)
        : Weak(target.get()) {}
    Weak(const Weak& other)
        : cell(other.cell) {
        if (cell) ++cell->references;
    }
    Weak(Weak&& other) noexcept
        : cell(std::exchange(other.cell, nullptr)) {}
    ~Weak() {
        if (cell) Counted::releaseCell(cell);
    }
    Weak& operator=(Weak other) noexcept {
        std::swap(cell, other.cell);
        return *this;
    }

    Ref<T> get() const { return cell && cell->target ? static_cast<T*>(const_cast<Counted*>(cell->target)) : nullptr; }
    Ref<T> operator->() const { return get(); }
    explicit operator bool() const { return cell && cell->target; }

private:
    Counted::Cell* cell = nullptr;
};
