// What stands at the end of a stretch, beside the trigger with the tag "Finish".
#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class FinishLineSwitch {
public:
    static inline bool Enabled = true;
    static void DisableInScene();  // the trigger, the gantry and the photo finish
};

// Keeps the gantry hidden until the player comes near.
class FinishPointCustomDrawer : public Component {
public:
    List<Ref<SceneObject>> sceneObjectsToShowWhenTriggered;

    void ShowObjects(bool show);
    void HideFinishLine();

    void OnEnable();
    void OnDisable();

private:
    void OnShowFinishLineObjects();

    Subscriptions subscriptions{this};
};

// On a trigger before the finish: the player is near.
class ShowFinishLineObjects : public Component {
public:
    void OnTriggerEnter(Collider& other);
};
