#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "presentation/player_reflections/material_twins.h"
#include "vehicle_bridge/parts/car_component.h"

class Camera;
class CubeTexture;
class RaceCameraDirector;
class RenderTarget;
struct ReflectionLevelSettings;

// The surroundings as the player's car mirrors them: a small cube that a hidden camera above the car refreshes face by face.
// Only renderers with the profile's rendering layer read it.
class CarRealtimeReflection : public RaceCarComponent {
public:
    static constexpr int FaceForward = 4;
    static constexpr int ChaseMaxResolution = 256;

    Ref<CarRealtimeReflectionProfile_SO> profile;

    // For the benchmark.
    Ref<Transform> carRoot;
    Ref<Camera> captureCamera;
    int FacesRendered = 0;
    float LastCaptureCpuMs = 0;
    int SharedRendererCount = 0;
    bool ReflectsVehicles = false;

    static uint32_t RenderingLayerBit(std::string_view name);  // 0 for an unknown one
    static std::vector<int> BuildFaceOrder(bool bonnet, bool skipBottom, int skipMask);
    const Ref<CubeTexture>& Cube() const { return cube; }
    bool Bonnet() const;
    ReflectionLevelSettings CurrentLevel() const;
    int SwappedMaterialCount() const { return twins.Count(); }
    int ShareCandidateCount() const { return shareCandidates.Count(); }

    void RenderFullCube();  // all faces at once
    void ApplyGlassSwap(bool want);

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroy();

private:
    void OnModeChanged(RaceCameraMode previous, RaceCameraMode current);
    void Refresh();
    void SetActive(bool on);
    void Mark(const List<Ref<Renderer>>& renderers, bool on) const;
    void EnsureResources(int resolution);
    void ReleaseCube();
    void PushGlobals();
    void RescanShare();
    void UpdateShare();

    void BeforePicture(Camera& camera);
    void RefreshFaceOrder();
    void RenderNextFace(const ReflectionLevelSettings& row);
    void Capture(const ReflectionLevelSettings& row);

    Ref<RaceCameraDirector> director;
    List<Ref<Renderer>> carRenderers;
    List<Ref<Renderer>> shareCandidates;  // of other cars
    uint32_t layerBit = 0;
    MaterialTwins twins;

    bool modeAllows = true, bonnetMode = false;
    bool active = false, glassSwapped = false;
    int activeLevel = 0;

    Ref<CubeTexture> cube;
    Ref<RenderTarget> faceTarget;
    bool cubeIsBonnet = false;
    std::vector<int> faceOrder;
    std::optional<std::tuple<bool, bool, int>> faceOrderFor;  // what it was built from
    size_t faceCursor = 0;
    int pictures = 0;  // that were drawn while it was active
    Subscriptions subscriptions{this};
};
