// Words over a hand-made scene. Those that say so make their own label when none is given.
#pragma once

#include "engine/ui/rect_transform.h"
#include "foundation/events/hub.h"
#include "foundation/events/subscriptions.h"

class Label;

// A label that comes and goes with its root.
class SceneMessage : public Component {
public:
    Ref<SceneObject> root;

    void Hide();

protected:
    struct Look {
        const char *rootName, *labelName;
        Vector2 anchor, pivot, position, size;
        Color color;
        float letterSize, smallestLetterSize;
    };
    void ShowOn(const Ref<Label>& label, std::string message);
    Ref<Label> Build(const Look& look);  // its root too; nothing outside a canvas
};

class RaceCountdownUI : public SceneMessage {
public:
    Ref<Label> messageText;

    void Show(std::string message) { ShowOn(messageText, std::move(message)); }
    void Awake() { Hide(); }
};

namespace SceneScripts {

class RaceTimerMessage : public SceneMessage {
public:
    Ref<Label> timerText;
    bool createRuntimeUIIfMissing = true;

    void Show(std::string message);
    void Awake() { BuildIfMissing(); }

private:
    void BuildIfMissing();
};

}  // namespace SceneScripts

namespace NearMissEvents {
EVENT_AS(NearMissTriggered, RaiseNearMiss);
}

// On a trigger: each vehicle that enters it is a near miss, once.
class NearMissTrigger : public Component {
public:
    std::string vehicleLayerName = "Torvex_Vehicle";

    void Awake();
    void OnTriggerEnter(Collider& other);

private:
    uint32_t vehicleLayer = 0;  // as a mask; 0 when there is none of that name
    std::set<uint64_t> countedVehicles;
};

class NearMissUI : public SceneMessage {
public:
    Ref<Label> counterText;
    bool createRuntimeUIIfMissing = true;
    float visibleSeconds = 1;

    void ShowNearMiss();

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    Routine HideLater();

    RunningRoutine hideRoutine;
    Subscriptions subscriptions{this};
};
