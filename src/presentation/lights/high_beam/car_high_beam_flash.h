#pragma once

#include "engine/objects/scene_object.h"
#include "presentation/lights/car_light_profile.h"

class CarLightGlowRenderer;
class MeshRenderer;
struct LightMesh;

// What is seen of a flash of the high beams: a beam from each side's lamps, a patch on the road, and light on the cars ahead.
// The shaders time the pulses themselves. Places are in the car's space.
class CarHighBeamFlash {
public:
    static constexpr uint32_t BeamSegments = 8, GroundRows = 7;
    static constexpr float GroundLift = 0.03f;     // m
    static constexpr float MaxSideReach = 3;       // m at which the road's camber is probed
    static constexpr float MaxCamber = 0.14f;      // more is a kerb
    static constexpr float BeamClipMargin = 0.3f;  // m that the beam stops short of a car
    static constexpr float BeamClipFade = 1.5f;    // m
    static constexpr float ScanMargin = 15;        // m
    static constexpr size_t MaxLitCars = 3;

    static void PushGlobals(const HighBeamFlashSettings& settings, float startClock, bool bloomTier);
    static void PushHoldGlobals(const HighBeamFlashSettings& settings, bool bloomTier);
    static void ClearGlobals();

    CarHighBeamFlash(const Ref<Transform>& carRoot, const Ref<CarLightGlowRenderer>& glowRenderer)
        : carRoot(carRoot), glowRenderer(glowRenderer) {}

    void Build(const HighBeamFlashSettings& next);
    void SetVisible(bool on);
    void FitToGround();  // each frame of a flash
    void UpdateCars();   // after that
    void Destroy();

    int LampCount = 0;  // sides that have headlights
    int LitCarCount = 0;

    struct CarBox {
        Ref<Transform> car;
        Bounds box;  // in its own space
    };
    static CarBox MeasureCar(const CarLightGlowRenderer& glow);

private:
    struct Road {  // below the beam
        Vector3 near, far;
        float camber = 0;
    };
    struct Candidate {
        float distance;
        CarBox measured;
    };

    List<Vector3> HeadlightsPerSide() const;  // in the glows' space
    void SetLampCentre(const List<Vector3>& lamps);
    void KeepPiece(Ref<MeshRenderer>& piece, const char* name, Transform* parent, const List<Ref<Material>>& materials);
    void FillBeam(const List<Vector3>& lamps);
    void FillGround();
    std::optional<float> RoadHeight(float x, float z) const;
    float CamberAt(float z, float height, float reach) const;
    Vector4 RoadPlane() const;

    // In high_beam_cards.cpp.
    bool LightsOtherCars() const;
    std::optional<float> ScanCars(bool beamOn, bool cardsOn);  // m at which the beam meets one
    std::optional<float> ClipBeamAt(const CarBox& other) const;
    void UpdateCards();
    void AddCardQuad(LightMesh& mesh, const CarBox& other, float z, float side, float margin) const;

    Ref<Transform> carRoot;
    Ref<CarLightGlowRenderer> glowRenderer;
    HighBeamFlashSettings settings;
    Ref<MeshRenderer> beam, ground, cards;

    Vector3 lampCentre, lampAxis = Vector3::Forward();
    float lampHalfSpread = 0;
    float groundPlaneY = 0;
    std::array<float, GroundRows> groundRowReach{};
    std::optional<Road> road;
    std::vector<Candidate> candidates;
};
