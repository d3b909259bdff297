#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class CanvasGroup;

// Shows the high-beam button only while the camera allows a flash.
class HighBeamButtonVisibility : public Component {
public:
    Ref<CanvasGroup> group;  // left empty: that of its object

    void OnEnable();
    void OnDisable();

private:
    void Show(bool allowed);

    Subscriptions subscriptions{this};
};
