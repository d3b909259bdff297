/*
 * Declares the component that keeps a car's level of detail, along with references to the parts
 * concerned, whose types need only be declared here.
 */
#pragma once

#include "vehicle/core/component.h"

class Torvex_AeroDynamics;
class Torvex_Audio;
class Torvex_Damage;
class Torvex_Lights;
class Torvex_Particles;
class Torvex_Stability;
class Torvex_WheelBlur;
class Torvex_WheelCollider;

// Switches off what nobody notices on a car that is far away.
class Torvex_Lod : public Torvex_Component {
public:
    bool forceToFirstLevel = false;
    bool forceToLatestLevel = false;
    int currentLODLevel = 0;  // 0 near to 3 far
    float lodFactor = 0.8f;
    // The default 0.8 gives 0.7 / 0.9 + 0.5 = 1.28. Settings of 0.1 or less all end at 0.5, and
    // those of 1 or more at 1.5.
    float LODFactor() const { return Clamp01((lodFactor - 0.1f) / 0.9f) + 0.5f; }  // on the distances, 0.5 to 1.5

    void Reload() override;
    void Awake() override;
    void Update();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    int LevelByDistance();
    void LevelChanged();

    int currentLODLevel_Old = 0;
    List<Ref<Torvex_WheelCollider>> wheelColliders;
    Ref<Torvex_Lights> lights;
    Ref<Torvex_Audio> audios;
    Ref<Torvex_AeroDynamics> aeroDynamics;
    Ref<Torvex_Stability> stability;
    Ref<Torvex_Damage> damage;
    Ref<Torvex_Particles> particles;
    Ref<Torvex_WheelBlur> wheelBlur;
};
