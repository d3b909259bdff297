// A polished or wet floor: shows the scene upside down in the floor's shader ("Showroom Floor"). The scene is drawn a second
// time for it, so it is for places with few things in them. The plainest quality level does without.
#pragma once

#include "engine/render/camera.h"

class Renderer;

class FloorMirror : public Component {
public:
    Ref<Camera> eye;      // a disabled one, which is moved below the floor
    Ref<Renderer> floor;  // level, at its object's height
    float size = 0.5f;    // of the mirrored picture, by that of the screen

    void OnEnable();
    void OnDisable();
    ~FloorMirror() override { OnDisable(); }

private:
    void Draw(Camera& camera);
    Ref<RenderTarget> picture;
};
