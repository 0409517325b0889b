/*
 * Keeps an ordered list of members and passes updates, drawing and searches on to them. The list
 * may have gaps: remove leaves a null by default of its splice argument being false, and put and
 * insert fill gaps again, so loops test for null. Calls into foreign code mostly go over a
 * snapshot, which lets them change the group. joined and left tell a derived group about members
 * that come and go. While members are drawn or searched, FlxBasic::enclosing names the cameras
 * they inherit.
 */
#include "engine/objects/FlxGroup.hpp"

#include "core/Sort.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxSprite.hpp"

namespace {
// Goes down through nested groups of the same Member type; other objects count as having no
// members.
template <class Member> bool holds(const Member* object, const Member* wanted) {
    if (object == wanted) return true;
    const auto* group = dynamic_cast<const GroupOf<Member>*>(object);
    if (!group) return false;
    for (const auto& member : group->members)
        if (member && holds(member.get(), wanted)) return true;
    return false;
}

// Such a group would be updated without end.
template <class Member> void refuseCircle(const Ref<Member>& object, const Member* group) {
    // Also catches the group itself, since holds is true when both are the same.
    if (holds(object.get(), group)) throw Error("A group can't be put into itself");
}
} // namespace

template <class Member> void GroupOf<Member>::update(double elapsed) {
    Member::update(elapsed);
    // Visibility isn't asked for here: hidden members go on updating, while killed ones are
    // skipped because kill clears exists.
    for (const auto& member : members)
        if (member && member->exists && member->active) member->update(elapsed);
}

template <class Member> void GroupOf<Member>::draw() {
    eachShown([](Member& member) { member.draw(); });
}

template <class Member> void GroupOf<Member>::findWidget(WidgetSearch& search) {
    eachShown([&](Member& member) {
        if (member.active) member.findWidget(search);
    });
}

template <class Member> void GroupOf<Member>::eachShown(const auto& call) {
    const auto* outer = FlxBasic::enclosing;
    // A group without cameras leaves the outer ones in force, so members get those of the nearest
    // group that has some.
    if (this->cameras) FlxBasic::enclosing = &this->cameras;
    for (const auto& member : members)
        if (member && member->exists && member->visible) call(*member);
    // Put back so that siblings drawn after this group don't inherit its cameras.
    FlxBasic::enclosing = outer;
}

template <class Member> void GroupOf<Member>::destroy() {
    // The snapshot also keeps the members alive once the list has let go of them.
    const auto present = snapshot();
    members.clear(); // first, for one of them may hold this group
    for (const auto& member : present) member->destroy();
    Member::destroy();
}

// Adds without calling joined, which is left to the caller. Null and present members are ignored.
template <class Member> void GroupOf<Member>::put(const Ref<Member>& object) {
    if (!object || members.contains(object)) return;
    refuseCircle<Member>(object, this);
    // Goes back over the gaps at the end: in [a, null, null] the object lands at 1. Gaps between
    // members stay, so a new member comes after the others in drawing order.
    size_t place = members.size();
    while (place > 0 && !members[place - 1]) --place;
    members.set(place, object);
}

template <class Member> Ref<Member> GroupOf<Member>::add(const Ref<Member>& object) {
    put(object);
    if (object) joined(*object);
    return object;
}

template <class Member> Ref<Member> GroupOf<Member>::insert(int position, const Ref<Member>& object) {
    if (!object || members.contains(object)) return object;
    refuseCircle<Member>(object, this);
    // Negative positions count as 0.
    const size_t place = size_t(std::max(position, 0));
    // A gap at the position is filled without moving the others; otherwise later members shift by
    // one.
    if (place < members.size() && !members[place]) members.set(place, object);
    else members.insert(place, object);
    joined(*object);
    return object;
}

template <class Member> Ref<Member> GroupOf<Member>::remove(const Ref<Member>& object, bool splice) {
    // Null is sorted out first, for a search for it could find a gap.
    const int place = object ? members.indexOf(object) : -1;
    if (place < 0) return nullptr;
    // Without splice the other members keep their indices, so code that goes through them by index
    // skips none.
    if (splice) members.erase(size_t(place));
    else members.set(size_t(place), nullptr);
    left(*object);
    return object;
}

// Brings back the first member that doesn't exist and fits the type, where no type fits all. If
// there is none, a new one is made, by create if given and else from the type.
template <class Member> Ref<Member> GroupOf<Member>::recycle(const Class* type, const Function& create) {
    for (const auto& member : members)
        if (member && !member->exists && (!type || member->type().isA(*type))) {
            member->revive();
            return member;
        }
    if (!create && !type) return nullptr;
    const auto fresh = (create ? create() : type->create()).template to<Ref<Member>>();
    put(fresh);
    return fresh;
}

// Holds references and no gaps, so the callers below needn't test for null.
template <class Member> std::vector<Ref<Member>> GroupOf<Member>::snapshot() const {
    std::vector<Ref<Member>> present;
    for (const auto& member : members)
        if (member) present.push_back(member);
    return present;
}

template <class Member> void GroupOf<Member>::forEach(const Function& call) {
    for (const auto& member : snapshot()) call(member);
}

template <class Member> void GroupOf<Member>::forEachAlive(const Function& call) {
    for (const auto& member : snapshot())
        if (member->exists && member->alive) call(member);
}

// Goes by alive alone, so members that are dead but still exist are included.
template <class Member> void GroupOf<Member>::forEachDead(const Function& call) {
    for (const auto& member : snapshot())
        if (!member->alive) call(member);
}

template <class Member> Ref<Member> GroupOf<Member>::replace(const Ref<Member>& old, const Ref<Member>& object) {
    const int place = old ? members.indexOf(old) : -1;
    if (place < 0) return nullptr;
    // Leaves a gap at the old place, which insert then fills, so order and length stay. With a
    // null object the gap remains.
    remove(old);
    return insert(place, object);
}

template <class Member> int GroupOf<Member>::countLiving() const {
    return int(std::ranges::count_if(snapshot(), [](auto& member) { return member->exists && member->alive; }));
}

template <class Member> int GroupOf<Member>::countDead() const {
    return int(std::ranges::count_if(snapshot(), [](auto& member) { return !member->alive; }));
}

template <class Member> Ref<Member> GroupOf<Member>::getFirstAlive() const {
    for (const auto& member : members)
        if (member && member->exists && member->alive) return member;
    return nullptr;
}

template <class Member> Ref<Member> GroupOf<Member>::getFirstDead() const {
    for (const auto& member : members)
        if (member && !member->alive) return member;
    return nullptr;
}

template <class Member> Ref<Member> GroupOf<Member>::getRandom() const {
    const auto present = snapshot();
    // An empty group gives null before a number is drawn, as the range would run from 0 to -1.
    return present.empty() ? nullptr : present[size_t(FlxG::random->int_(0, int(present.size()) - 1))];
}

template <class Member> void GroupOf<Member>::clear() {
    const auto present = snapshot();
    // Emptied before left is called, so that it finds the members already gone.
    members.clear();
    for (const auto& member : present) left(*member);
}

template <class Member> void GroupOf<Member>::sort(const Function& compare, Or<int, FlxSort::ASCENDING> order) {
    auto sorted = snapshot();
    const size_t size = members.size();
    sortSafely(sorted, [&](const Ref<Member>& a, const Ref<Member>& b) {
        // The comparison gets the order as its first argument and has to apply it itself; a
        // negative result puts a before b.
        return compare(order.value, a, b).template to<int>() < 0;
    });
    // Gaps move to the end and the length stays: [c, null, a] becomes [a, c, null] when ascending.
    for (size_t i = 0; i < size; ++i) members.set(i, i < sorted.size() ? sorted[i] : nullptr);
}

// The method bodies are in this source file, so a group of another member type needs a line here
// to link.
template class GroupOf<FlxBasic>;
template class GroupOf<FlxSprite>;

CLASS(FlxTypedGroup, "flixel.group.FlxTypedGroup", FlxBasic) {
    MEMBERS(members, length, add, insert, remove, replace, recycle, forEach, forEachAlive, forEachDead, countLiving,
            countDead, getFirstAlive, getFirstDead, getRandom, clear, sort);
}
CLASS(FlxGroup, "flixel.group.FlxGroup", FlxTypedGroup) {}
