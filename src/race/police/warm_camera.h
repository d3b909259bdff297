#pragma once

#include "engine/objects/transform.h"
#include "foundation/events/subscriptions.h"

class Camera;

// Has a camera look at something else behind the loading screen. It stands there only while it draws, so nobody who steers
// it notices.
class WarmCamera : public Object {
public:
    void Begin(const Ref<Camera>& borrowed, Vector3 position, Quaternion rotation, int frames);
    void End();

private:
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };
    void OnBeforeRender(Camera& drawing);
    void OnAfterRender(Camera& drawing);

    Ref<Camera> camera;
    Pose warm;
    std::optional<Pose> own;  // while it is moved
    int lastFrame = -1;
    Subscriptions subscriptions{this};
};
