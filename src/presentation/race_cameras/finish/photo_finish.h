#pragma once

#include "engine/objects/scene_object.h"

// A trigger over the last metres: knows whether the rival whom the player must beat is in it.
class PhotoFinishAIController : public Component {
public:
    bool IsOpponentAIIsInFinishLine = false;

    void OnTriggerEnter(Collider& other) { Note(other, true); }
    void OnTriggerExit(Collider& other) { Note(other, false); }

private:
    void Note(const Collider& other, bool inside);

    Ref<Transform> opponentAICarTransform;
};

// A trigger before the finish: when the player passes it with his rival at hand, it is a photo finish.
class PhotoFinishController : public Component {
public:
    bool isAlwaysEnable = false;
    Ref<PhotoFinishAIController> photoFinishAIController;

    void OnTriggerEnter(Collider& other);
    void OnTriggerExit(Collider& other);

private:
    bool isTriggered = false;
};
