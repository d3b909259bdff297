#pragma once

#include "engine/events/event.h"
#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class HologramRoadFit;
class WorldText;

// A hologram over the road that shows a speed. It notices the player once, and shrinks away behind him.
class SpeedTrapGate : public Component {
public:
    Ref<Collider> trigger;
    Ref<SceneObject> visualRoot;
    Ref<HologramRoadFit> roadFit;
    Ref<WorldText> speedText, unitText;
    float hideDelaySeconds = 0.6f;
    float textFadeSeconds = 0.15f;

    int Index = 0;  // in the series
    float TargetKmh = 0;

    void Init(int index, float targetKmh, Handler<SpeedTrapGate&> passed);
    static bool IsPlayer(const Collider& collider);
    void SetTextAlpha(float alpha);

    void OnTriggerEnter(Collider& other);

private:
    void ShowTarget();
    void Hide();

    Handler<SpeedTrapGate&> onPassed;
    bool isPassed = false;
    List<Ref<WorldText>> texts;
    Subscriptions subscriptions{this};
};
