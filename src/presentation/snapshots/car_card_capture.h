// A card is a small picture of a car on a clear ground. It is put together from three: over black and over white, which tell
// how much each pixel covers, and one with the scene's grading, which gives the colours.
#pragma once

#include "engine/objects/scene_object.h"

class Camera;
class CarReferenceHolderOnCarPrefab;
class Material;
class RenderTarget;
class Sprite;
class Texture;
enum class BlobShadowMode;

class CarSnapshotHelper {
public:
    static constexpr float WheelAngleMultiplier = 1;
    struct WheelPose {
        Ref<Transform> model;
        Vector3 position;
        Quaternion rotation;
    };

    static void SetSnapshotCameraProperties(Camera& camera);
    static bool HasSnapshotRig(const Transform& car, std::string* missingPart = nullptr);
    // Both answer how it was before.
    static bool SetDriverActive(const CarReferenceHolderOnCarPrefab& car, bool active);
    static List<WheelPose> SetWheelModels(const SceneObject& car, Quaternion view, float multiplier = WheelAngleMultiplier);
    static void RevertWheelModels(const List<WheelPose>& before);

    // Without its driver, in full detail, and with the front wheels turned to show their rims. The car is left as it was.
    static void RenderCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation, const Ref<RenderTarget>& into);
    // The same, and on into a texture, a sprite (a new one for none), or a new texture.
    static void TakeSnapshotOfCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                  const Ref<RenderTarget>& target, Texture& into);
    static Ref<Sprite> TakeSnapshotOfCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                         const Ref<RenderTarget>& target, const Ref<Sprite>& sprite);
    static Ref<Texture> TakeSnapshotOfCar(SceneObject& car, Camera& camera, Vector3 position, Quaternion rotation,
                                          const Ref<RenderTarget>& target);
};

// For one shot.
class CarCardCapture {
public:
    static constexpr int Width = 360, Height = 204;  // pixels
    static constexpr int Supersample = 4, GameOverSupersample = 2;
    static constexpr int ShadowFadeRows = 10;  // at the card's foot

    // While it lasts, cars have the flat shadow that travels with them.
    class ShadowModeScope {
    public:
        ShadowModeScope();
        ShadowModeScope(const ShadowModeScope&) = delete;
        ~ShadowModeScope();

    private:
        BlobShadowMode previous;
    };
    static ShadowModeScope LegacyShadow() { return {}; }

    CarCardCapture(const Ref<Material>& resolveMaterial, int supersample);  // throws std::invalid_argument
    CarCardCapture(const CarCardCapture&) = delete;
    ~CarCardCapture();

    void Capture(SceneObject& car, Texture& card);  // throws std::invalid_argument for a texture of another size

    float LastCaptureMs = 0;
    int LastIsolatedLights = 0;

private:
    Ref<RenderTarget> RenderOver(Color background, bool graded, SceneObject& car) const;
    void Resolve(const Ref<RenderTarget>& overBlack, const Ref<RenderTarget>& overWhite, const Ref<RenderTarget>& graded,
                 Texture& card) const;

    Ref<Material> resolveMaterial;
    int supersample;
    Ref<Camera> camera;
};
