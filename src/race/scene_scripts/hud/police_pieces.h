// What a hand-made scene can show of a chase.
#pragma once

#include "engine/events/event.h"
#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class CanvasGroup;
class EscapeFromPoliceObjective;
class Label;
class Sequence;
class Slider;

// On a trigger behind a road block: tells once that the player has come through.
class RoadBlockEvadeTrigger : public Component {
public:
    [[clang::no_destroy]] static inline constinit Event<std::string> OnEvaded;  // the message

    int score = 0;
    std::string message;

    void Init(int points, std::string text);
    void OnTriggerEnter(Collider& other);

private:
    bool triggered = false;
};

// Pops that message up, and lets it fade.
class RoadBlockEvadeUI : public Component {
public:
    Ref<CanvasGroup> group;
    Ref<Label> messageText;
    float visibleDuration = 1.2f;  // s

    void Show(std::string message);

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    Ref<Sequence> sequence;
    Subscriptions subscriptions{this};
};

// How near the played race's police are to a bust.
class PoliceBustedBar : public Component {
public:
    Ref<Slider> slider;  // left empty: the first on or below it

    void Awake();
    void Update();

private:
    Ref<EscapeFromPoliceObjective> objective;
    bool objectiveSearched = false;
};
