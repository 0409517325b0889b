/*
 * Keeps a deep copy of the static fields that can be both read and written, taken on the first
 * reset, and puts it back on each later one. Values are copied on the way in and again on the way
 * out, so a test that changes a list or map in place never touches the kept one. A few fields are
 * set by hand first.
 */
#include "Statics.hpp"

#include "backend/Controls.hpp"
#include "engine/FlxG.hpp"
#include "states/editors/MasterEditorMenu.hpp"

namespace {
// Declared ahead, as it and copyEntries call each other for nested values.
Value copyOf(const Value& value);

void copyEntries(const Dict& from, Dict& to) {
    for (const Dict::Entry& entry : from.all())
        if (entry.live) to.set(entry.key, copyOf(entry.value));
}

// With all that belongs to it alone.
Value copyOf(const Value& value) {
    switch (value.kind()) {
    case Kind::List: {
        const auto list = value.to<Ref<ListData>>();
        const Ref copy = new ListData;
        // The copy has to convert what is put into it just as the original does.
        copy->coerce = list->coerce;
        for (const Value& item : list->items) copy->items.push_back(copyOf(item));
        return copy;
    }
    case Kind::Map: {
        const auto map = value.to<Ref<MapData>>();
        const Ref copy = new MapData;
        copy->coerce = map->coerce;
        copyEntries(map->entries, copy->entries);
        return copy;
    }
    case Kind::Record: {
        const Ref copy = new Record;
        copyEntries(value.to<Ref<Record>>()->entries, copy->entries);
        return copy;
    }
    // A new object of the same class, whose fields are then overwritten with copies of the
    // original's.
    case Kind::Object: {
        const Value copy = value.type()->create();
        for (const Member& field : value.type()->fields())
            field.store(copy.to<Ref<Object>>().get(), copyOf(field.read(value.to<Ref<Object>>().get())));
        return copy;
    }
    default:
        return value;
    }
}

std::vector<std::pair<const Member*, Value>> staticFields() {
    std::vector<std::pair<const Member*, Value>> fields;
    for (const Class* type : Class::all())
        for (const Member& field : type->statics())
            if (field.read && field.store) fields.emplace_back(&field, copyOf(field.read(nullptr)));
    return fields;
}
} // namespace

void resetStatics() {
    // Taken once, so the first call must come before anything has changed a static field.
    static const auto initial = staticFields();
    states::editors::MasterEditorMenu::chosen = {}; // has no name; those below can't be emptied by theirs
    FlxG::log = nullptr;
    backend::Controls::instance = nullptr;
    backend::ClientPrefs::defaultKeys = backend::ClientPrefs::defaultButtons = backend::ClientPrefs::Bindings(Null());
    for (const auto& [field, value] : initial)
        if (value != field->read(nullptr)) field->store(nullptr, copyOf(value));
}
