// The simulation's own lamps: real lights that fade, and break. The cars of a race have those of presentation/lights instead.
#pragma once

#include "engine/render/light.h"
#include "vehicle/core/component.h"
#include "vehicle/core/generic_component.h"

class LensFlare;
class MeshRenderer;

// Glass that glows with a lamp.
struct Torvex_EmissiveRenderer {
    Ref<MeshRenderer> emissiveRenderer;
    int emissiveMaterialIndex = 0;
    Ref<Material> emissiveMaterial;  // left empty: the renderer's own
    Color emissiveColor;             // at intensity 1
    std::string shaderKeywordEmissionEnable = "_EMISSION";
    std::string shaderKeywordEmissionColor = "_EmissionColor";

    void FindMaterial();
    void Glow(float lightIntensity) const;
};

// One lamp of a car. It drives the Light on its object.
class Torvex_Light : public Torvex_Component, public Torvex_EmissiveRenderer {
public:
    enum class LightType {
        Headlight_LowBeam,
        Headlight_HighBeam,
        Brakelight,
        Taillight,
        Reverselight,
        IndicatorLeftLight,
        IndicatorRightLight,
    };
    LightType lightType = LightType::Headlight_LowBeam;
    LightRenderMode lightRendererMode = LightRenderMode::Auto;
    bool overrideRenderMode = false;  // else the settings choose it
    float intensity = 1;
    float smoothness = 0.5f;  // greater: it follows its switch faster
    List<Torvex_EmissiveRenderer> additionalEmissiveRenderers;

    bool useLensFlares = true;  // the one on its object
    float flareBrightness = 1.5f;
    float finalFlareBrightness = 0;

    bool isBreakable = true;
    float strength = 100;
    int breakPoint = 35;
    float orgStrength = 100;
    bool broken = false;

    Light& LightSource();
    Color GetLightColor() { return LightSource().color; }
    void SetLightColor(Color color) { LightSource().color = color; }
    void OnCollision(float impulse);
    void OnRepair();

    void Start();
    void Update();
    void Reload() override;

protected:
    bool JoinCar(Torvex_CarController& car) override;
    bool NeedsCar() const override { return false; }  // a trailer's lamps get theirs later

private:
    void ChooseRenderMode();
    float WantedIntensity();
    void UpdateFlare();

    Ref<Light> lightSource;
    Ref<LensFlare> lensFlare;
};

// The switches of a car's lamps. The lamps show whatever they hold.
class Torvex_Lights : public Torvex_Component {
public:
    bool lowBeamHeadlights = false;
    bool highBeamHeadlights = false;
    bool highBeamWithLowBeamOnly = false;
    bool brakeLights = false, reverseLights = false;  // follow the car
    bool indicatorsLeft = false;
    bool indicatorsRight = false;
    bool indicatorsAll = false;
    float indicatorTimer = 0;  // s; lit in the first half of each

    List<Ref<Torvex_Light>> lights;
    bool tailLightFound = false;
    bool highBeamLightFound = false;
    void RegisterLight(const Ref<Torvex_Light>& light);
    void GetAllLights();

    List<Ref<Torvex_Light>> Headlights() const { return OfTypes(Type::Headlight_LowBeam, Type::Headlight_HighBeam); }
    List<Ref<Torvex_Light>> Brakelights() const { return OfTypes(Type::Brakelight, Type::Taillight); }
    List<Ref<Torvex_Light>> Reverselights() const { return OfTypes(Type::Reverselight, Type::Reverselight); }
    List<Ref<Torvex_Light>> Indicatorlights() const { return OfTypes(Type::IndicatorLeftLight, Type::IndicatorRightLight); }

    void Update();

protected:
    void Reload() override { indicatorTimer = 0; }
    bool JoinCar(Torvex_CarController& car) override;

private:
    using Type = Torvex_Light::LightType;
    List<Ref<Torvex_Light>> OfTypes(Type one, Type other) const;
};

// Marks a lamp's housing.
class Torvex_LightBox : public Torvex_GenericComponent {};
