// What the player sees of the start.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "ui/framework/core/element_base.h"

class Animator;
class WorldText;

// "GO", once a race. Its animation calls DisableObject when it ends.
class RaceStartGoAnimationUI : public ElementBase {
public:
    Ref<Animator> animator;
    Event<> OnGoAnimationFinished;

    void Suspend();  // out of the way of the countdown after a pause
    void ReplayIfSuspended();
    void DisableObject();

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Play();
    bool played = false, suspended = false;
    Subscriptions subscriptions{this};
};

// Signs on the grid, with what the first objective asks.
class Countdown3DObjects : public MonoInit_Base {
public:
    struct CountDownObject {
        Ref<Transform> parentTransform;
        int assignTo = 0;  // 0: the player's slot; 1: the opponent's, where there is one
    };
    List<CountDownObject> countDownObjects;
    Ref<WorldText> targetVerbText, targetText;

    void FirstInit() override;
};

// Skips the intro, while that allows it.
class SkipButtonUI : public Component {
public:
    Ref<SceneObject> skipButton;

    void OnClick();
    void OnPauseGame(bool isPaused);

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

private:
    void Withdraw();
    void OnCinematicSkippableChanged(bool skippable);
    void OnBurnoutBeforeRace(RaceType, bool fullThrottle);

    bool isOffered = false;
    Subscriptions subscriptions{this};
};
