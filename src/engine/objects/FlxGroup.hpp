#pragma once

#include "engine/objects/FlxBasic.hpp"
#include "engine/values/FlxSort.hpp"

// What groups of basics and groups of sprites have in common: a list of members that may have empty slots, and that may
// change while it is walked.
template <class Member> class GroupOf : public Member {
public:
    void update(double elapsed) override;
    void draw() override;
    void destroy() override;
    void findWidget(WidgetSearch& search) override;

    int get_length() const { return int(members.size()); }
    virtual Ref<Member> add(const Ref<Member>& object);
    virtual Ref<Member> insert(int position, const Ref<Member>& object);
    virtual Ref<Member> remove(const Ref<Member>& object, bool splice = false);
    // The first dead member, of that class if one is given, brought back to life; else a new one.
    Ref<Member> recycle(const Class* type = nullptr, const Function& create = {});
    void forEach(const Function& call);
    void forEachAlive(const Function& call);
    void forEachDead(const Function& call);
    Ref<Member> replace(const Ref<Member>& old, const Ref<Member>& object); // in its place; returns the new one
    int countLiving() const;
    int countDead() const;
    Ref<Member> getFirstAlive() const;
    Ref<Member> getFirstDead() const;
    Ref<Member> getRandom() const;
    void clear();
    void sort(const Function& compare, Or<int, FlxSort::ASCENDING> order = {});

    List<Ref<Member>> members;

protected:
    // What groups of sprites do with a member that comes or goes. `add` says it anew for one that is in already.
    virtual void joined(Member&) {}
    virtual void left(Member&) {}
    void put(const Ref<Member>& object); // behind the last one, if it isn't in yet
    // Calls it with those that exist and are visible. They find the group's cameras.
    void eachShown(const auto& call);
    std::vector<Ref<Member>> snapshot() const;
};

class FlxTypedGroup : public GroupOf<FlxBasic> {};

class FlxGroup : public FlxTypedGroup {};

// A group that holds only objects of class T; to scripts the same as any other.
template <class T> class GroupFor : public FlxTypedGroup {
public:
    GroupFor() { members = List<Ref<FlxBasic>>(items.data); }
    List<Ref<T>> items; // the members
};
