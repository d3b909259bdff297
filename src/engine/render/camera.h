// Looks at the scene from its object's place along its forward axis, in every frame or when it is asked to.
#pragma once

#include "engine/events/event.h"
#include "engine/objects/scene_object.h"

class RenderTarget;

enum class ClearMode { Sky, Color, Depth, Nothing };   // Depth: what was drawn before stays behind
enum class CameraKind { Game, Reflection, Preview };
// After drawing. Blur is the cheapest; the others follow each edge to its ends, further and further.
enum class EdgeSmoothing { Off, Blur, TracedLow, TracedMedium, TracedHigh };
// The copy of how far away things are, which see-through things read. Off: those that need it are not drawn.
// UsePipelineSettings: it is made in the frames in which one of them is in sight.
enum class DepthTextureOption { Off, On, UsePipelineSettings };

class Camera : public Component {
public:
    CameraKind kind = CameraKind::Game;
    float fieldOfView = 60;            // degrees, from top to bottom
    float near = 0.2f, far = 1500;     // m
    bool orthographic = false;
    float orthographicSize = 5;        // half the height that it sees, in m
    ClearMode clear = ClearMode::Sky;
    Color background = Color::Black();
    uint32_t cullingMask = ~0u;        // layers that it sees
    float order = 0;                   // greater ones draw later, over the others
    Rect area = {0, 0, 1, 1};          // of the target, in parts of its size
    bool postEffects = true;
    uint32_t volumeMask = ~0u;         // layers whose PostVolumes count
    DepthTextureOption depthTexture = DepthTextureOption::UsePipelineSettings;
    bool antiAliasing = true;          // as the quality level says; false: none
    std::optional<EdgeSmoothing> smoothEdges;  // in place of the quality level's
    bool hdr = true;                   // where the quality level has it
    bool keepsLight = false;           // its target gets the light itself, not the colours that a screen shows for it
    bool drawsShadows = true;
    bool usesReflectionProbes = true;
    bool isCovered = false;            // the interface hides what it would draw onto the screen, so it doesn't
    Ref<RenderTarget> target;          // empty: the screen
    // Objects of a layer are left out beyond so many metres; 0: as far as the camera sees.
    std::array<float, 32> layerDistances{};
    bool layerDistancesAreSpherical = false;   // measured from the camera, not along its view
    // In place of what the members above say.
    std::optional<Matrix> ownProjection, ownView;

    // Draws now, whether the camera is enabled or not: into its target, or another one. What was drawn into before goes on.
    void Render();
    void Render(RenderTarget& into);

    Matrix View() const;               // from the world to the camera
    Matrix Projection(float aspect) const;
    Matrix Projection() const { return Projection(Aspect()); }
    float Aspect() const;              // width by height
    Vector2 TargetSize() const;        // in pixels of its area
    std::array<Plane, 6> Frustum() const;
    // Pixels from the lower left corner of the target, z: metres in front of the camera.
    Vector3 ToScreen(Vector3 point) const;
    Ray FromScreen(Vector2 pixel) const;

    int sceneWidth = 0, sceneHeight = 0;  // pixels in which it last drew the scene

    static Ref<Camera> Main();         // with the tag "MainCamera", or any that draws onto the screen
    static const std::vector<Camera*>& All();   // that are active

    static Event<Camera&> OnBeforeRender;   // it may still be moved, and renderers switched
    static Event<Camera&> OnAfterRender;

    void OnEnable();
    void OnDisable();
    ~Camera() override { OnDisable(); }
};

// What has been drawn since the program began; shadows count too.
struct DrawCounts {
    static int64_t draws, objects, triangles, depthCopies;
};
