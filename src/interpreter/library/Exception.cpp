/*
 * Gives every thrown value one type to be caught as. Wrapping another Exception takes over its
 * inner value, so wrappers don't nest; the text is that of the value.
 */
#include "core/Class.hpp"

namespace haxe {
// What `catch (e:haxe.Exception)` gets, whatever was thrown.
class Exception : public Object {
public:
    void construct(const Value& thrown) {
        if (const auto other = thrown.to<Ref<Exception>>()) value = other->value;
        else value = thrown;
    }
    std::string get_message() const { return value.toString(); }
    std::string details() const { return get_message(); }
    std::string toString() const override { return get_message(); }

    Value value;
};
} // namespace haxe

CLASS(haxe::Exception, "haxe.Exception", Object) { MEMBERS(value, message, details); }
