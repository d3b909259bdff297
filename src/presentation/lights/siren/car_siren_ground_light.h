#pragma once

#include "engine/objects/scene_object.h"
#include "presentation/lights/siren/road_relief.h"

class MeshRenderer;
struct EmergencyLightsSettings;

// What a siren throws on the road: four flashing wedges and, in a chase, the ring within which the car arrests, with a curtain
// of light on it. One mesh follows the car and hugs the road.
class CarSirenGroundLight {
public:
    static constexpr const char* ObjectName = "__Siren Capture Zone";
    static constexpr int RaysPerFrame = 3;
    static constexpr float Lift = 0.04f;            // m above the road
    static constexpr float RefitThreshold = 0.01f;  // m

    // The ring shows most where the hunted car is.
    static inline std::optional<Vector3> PlayerPosition;  // none outside a chase
    static void SetPlayerPosition(Vector3 position);
    static void ClearPlayerPosition();
    static uint32_t RoadMask();

    CarSirenGroundLight(const Ref<Transform>& carRoot, int layer) : carRoot(carRoot), layer(layer) {}

    void Build(const EmergencyLightsSettings& settings, float radius, int patternRow, float phase, bool withRing);
    void Tick(bool allSamples);
    void Destroy();

    const Ref<MeshRenderer>& Renderer() const { return renderer; }

private:
    void Place();
    void Refit();

    Ref<Transform> carRoot;
    int layer;
    Ref<MeshRenderer> renderer;
    std::vector<Vector3> flat;  // the vertices on a level road at height 0
    Bounds bounds;
    float restY = 0;

    RoadRelief relief;
    std::array<std::optional<float>, RoadRelief::Samples> pending;
    int nextSample = 0;
    std::optional<std::array<float, RoadRelief::Samples>> fitted;  // the heights that the mesh shows
};
