#pragma once

#include "engine/objects/FlxGroup.hpp"

class FlxSubState;

// A screen. One is current at a time; dialogs lie over it and over each other.
class FlxState : public FlxGroup {
public:
    virtual void create() {}
    void update(double elapsed) override;
    // Requests with one slot: the dialog opened last comes at the end of the update, and a close doesn't take it back.
    virtual void openSubState(const Ref<FlxSubState>& dialog);
    virtual void closeSubState();
    Ref<FlxSubState> nextDialog() const { return requested || closing ? requested : *subState; } // after this frame
    virtual void onFocus() {}
    virtual void onFocusLost() {}
    void destroy() override;

    // A frame of this screen and of everything open above it.
    void updateAll(double elapsed);
    void drawAll();

    bool persistentUpdate = false, persistentDraw = true;
    Watched<Ref<FlxSubState>, FlxState> subState;

private:
    void changeDialog();

    Ref<FlxSubState> requested;
    bool closing = false;
};

// A dialog over a screen or over another dialog.
class FlxSubState : public FlxState {
public:
    void construct(int backgroundColor = 0) { bgColor = backgroundColor; }
    virtual void close();
    void draw() override;

    int bgColor = 0;

private:
    friend FlxState;
    Weak<FlxState> parent;
};

class TransitionData : public Object {};

class FlxTransitionableState : public FlxState {
public:
    void construct(const Ref<TransitionData>& in = {}, const Ref<TransitionData>& out = {});

    static inline bool skipNextTransIn = false, skipNextTransOut = false;
    Ref<TransitionData> transIn, transOut;
    static inline Ref<TransitionData> defaultTransIn, defaultTransOut;
};

// A screen with widgets, whose events it gets.
class FlxUIState : public FlxTransitionableState {
public:
    virtual void getEvent(const std::string& /*name*/, const Value& /*sender*/, const Value& /*data*/,
                          const List<Value>& /*params*/ = List<Value>(Null())) {}
};

class FlxUISubState : public FlxSubState {};
