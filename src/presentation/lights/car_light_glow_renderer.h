#pragma once

#include "engine/objects/scene_object.h"
#include "vehicle_bridge/extras/car_light_states.h"

class CarLightController;
class CarLightGlow;
class Mesh;
class MeshRenderer;
class Texture;
struct LightMesh;

// Draws all glows that are marked below it as one mesh, which never changes: one word tells the shader what is on.
// The engine sends the meshes of all cars out in one call.
class CarLightGlowRenderer : public Component {
public:
    enum class CarClass { Player, AI, Traffic };
    struct State {
        bool braking = false;
        bool lightsOff = false;
        CarClass carClass = CarClass::Player;
        TurnSignal signal = TurnSignal::Off;
        float signalPhase = 0;
        bool sirenOn = false;
        float sirenPhase = 0;
        int sirenRow = 0;
        bool reversing = false;
    };

    Ref<MeshRenderer> glowRenderer;
    Ref<CarLightController> controller;  // none on traffic, which is asked through ICarLightBrakeState and ICarLightSignalState
    CarClass fallbackCarClass = CarClass::Player;
    float mirrorCentreX = 0;  // between left and right

    static const std::vector<CarLightGlowRenderer*>& Active();
    static uint32_t EncodeState(const State& state);  // as "Car Glow.shader" reads it
    static void PushTierGlobal();

    void Configure(const Ref<MeshRenderer>& renderer, const Ref<CarLightController>& lights, CarClass fallback);
    void Build();

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    Ref<Mesh> MeshOf(const List<Ref<CarLightGlow>>& glows) const;
    void AddGlow(LightMesh& quads, const CarLightGlow& glow) const;
    void BuildOverride(const Ref<Texture>& texture, const List<Ref<CarLightGlow>>& glows);
    bool IsBeyondTrafficFade() const;
    CarClass ResolveClass();
    State ReadState();

    bool isBuilt = false;
    std::map<Ref<Texture>, Ref<MeshRenderer>> overrides;  // for the glows with a texture of their own
    std::optional<CarClass> carClass;
    int classAttempts = 0;
    std::optional<uint32_t> lastState;

    Ref<ICarLightBrakeState> brakeState;
    Ref<ICarLightSignalState> signalState;
    bool statesSearched = false;
    TurnSignal lastSignal = TurnSignal::Off;
    float signalPhase = 0;
};
