// For a level, polished surface: just before a camera draws, its view is drawn as that surface mirrors it. Shaders find the
// picture in "_PlanarReflectionTex", as light, at the place that their pixel has on the screen. The plainest level does without.
#pragma once

#include "engine/assets/layer_set.h"
#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class Camera;
class Material;
class RenderTarget;

class PlanarReflection : public Component {
public:
    float planeHeight = 0;          // m, in the world
    float clipPlaneOffset = 0.02f;  // m above it from which on things are mirrored: so the surface itself is not
    LayerSet reflectedLayers{~0u};
    bool renderShadows = false;
    int resolutionDivisor = 2;     // of the camera's pixels, to each side
    int framesBetweenUpdates = 1;  // while the camera moves
    int lodOffset = 2;             // levels of detail by which it is coarser
    float lodBiasScale = 1;        // counts only below 1
    float idlePositionThreshold = 0.0015f;    // m; a camera that moves less is still, and nothing is drawn anew
    float idleRotationThreshold = 0.2f;       // degrees
    float contentChangeRedrawSeconds = 0.5f;  // after a car has come, gone or changed its looks
    List<Ref<Material>> targetMaterials;      // empty: all materials get the picture

    static Matrix ReflectionMatrix(Vector3 normal, Vector3 point);
    static Matrix MakeOblique(Matrix projection, Vector4 clipPlane);  // whose near end is that plane, in the camera's space
    bool CanMirror(const Camera& source) const;

    void OnEnable();
    void OnDisable();

private:
    void OnBeginCameraRendering(Camera& source);
    void EnsureResources(const Camera& source);
    bool ShouldRedraw(const Camera& source);
    void SetUpMirror(const Camera& source);
    void Redraw(const Camera& source);
    void Publish(const Ref<RenderTarget>& picture) const;
    void Release();

    Ref<Camera> mirrorCamera;
    Ref<RenderTarget> target;
    bool hasRendered = false;
    Vector3 lastPosition;  // of the camera, when it last was
    Quaternion lastRotation;
    int frameCounter = 0;
    int seenContentVersion = -1;
    double contentRedrawUntil = 0;  // s of real time
    Subscriptions subscriptions{this};
};
