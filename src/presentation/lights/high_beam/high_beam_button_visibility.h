#pragma once

#include "engine/objects/scene_object.h"

class CanvasGroup;

// Shows the high-beam button only while the camera allows a flash.
class HighBeamButtonVisibility : public Component {
public:
    Ref<CanvasGroup> group;  // left empty: that of its object

    void OnEnable();
    void OnDisable();

private:
    void Show(bool allowed);
};
