#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "vehicle_bridge/parts/car_component.h"

class Camera;
class Material;
class RaceCameraDirector;
class Renderer;
class RenderTarget;
class Shader;

// In the cockpit view the car's mirrors show the road behind. One small picture from the driver's eye serves all three.
class CockpitMirrorRenderer : public RaceCarComponent {
public:
    static constexpr float SideThreshold = 0.4f;  // m from the middle beyond which a mirror is a side mirror
    static constexpr int FrameInterval = 2;
    static constexpr float EdgeMargin = 0.01f;  // of the picture, which no mirror shows

    Ref<Shader> mirrorShader;
    std::string mirrorMaterialName = "Mirror";
    float verticalFov = 22;  // degrees, as the next three
    float sideYaw = 12, sidePitch = -3, centerPitch = -2;
    float sideZoom = 1.8f, centerZoom = 1.2f;  // at most
    float nearClipMargin = 0.3f;               // m behind the car
    float farClipRatio = 0.25f;                // of the scene's detail distance
    float lodBiasRatio = 0.5f;
    List<std::string> excludedLayers = {"UI", "MainCameraOnly"};

    static int Interval();
    bool UpdatePose();  // false without a main camera

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroy();

private:
    struct Slot {  // in the car's space
        std::optional<Vector3> center;
        float halfHeight = 0;
        Vector3 looksAlong;
        float zoom = 1;
    };
    struct Glass {
        Ref<Renderer> renderer;
        int part;
        Ref<Material> original;
    };

    void FindGlasses();
    void OnModeChanged(RaceCameraMode previous, RaceCameraMode current);
    void Refresh();
    void SetActive(bool on);
    void SwapGlasses();
    void EnsureResources();
    void ReleaseTexture();
    void BeforePicture(Camera& camera);
    Vector4 NormalAndZoom(const Slot& slot, const Matrix& toPicture, Vector3 eye) const;

    Ref<RaceCameraDirector> director;
    Ref<Transform> carRoot;
    float carRearLocalZ = 0;
    std::array<Slot, 3> slots;  // left, centre, right
    std::vector<Glass> glasses;

    Ref<Material> runtimeMaterial;
    Ref<Camera> mirrorCamera;
    bool inCockpit = false, active = false;
    int pictures = 0;  // since it became active
    Subscriptions subscriptions{this};
};
