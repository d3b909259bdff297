#pragma once

#include "vehicle/core/component.h"

class RigidBody;
class Torvex_AeroDynamics;
class Torvex_Audio;
class Torvex_Axle;
class Torvex_Axles;
class Torvex_Clutch;
class Torvex_Customizer;
class Torvex_Damage;
class Torvex_DamageMechanics;
class Torvex_DeformationSolver;
class Torvex_Differential;
class Torvex_Engine;
class Torvex_Gearbox;
class Torvex_Input;
class Torvex_Lights;
class Torvex_Lod;
class Torvex_OtherAddons;
class Torvex_Particles;
class Torvex_Stability;
class Torvex_WheelCollider;

// What the car controller knows about the parts of its car.
//
// A part that the car doesn't have reads as empty, and every caller asks for that. Before the car is active its parts are
// looked for on the direct children of its root; from then on they make themselves known. What a getter answers may also be
// written to: car->Engine() = engine.
class Torvex_MainComponent : public Component, public Torvex_Shared {
public:
    const Ref<Torvex_CarController>& CarController();  // itself
    const Ref<RigidBody>& Rigid();

    Ref<Torvex_Engine>& Engine();
    Ref<Torvex_Clutch>& Clutch();
    Ref<Torvex_Gearbox>& Gearbox();
    Ref<Torvex_Axles>& AxleManager();
    Ref<Torvex_AeroDynamics>& AeroDynamics();
    Ref<Torvex_Input>& Inputs();
    Ref<Torvex_Audio>& Audio();
    Ref<Torvex_Lights>& Lights();
    Ref<Torvex_Stability>& Stability();
    Ref<Torvex_Damage>& Damage();
    Ref<Torvex_DamageMechanics>& DamageMechanics();
    Ref<Torvex_DeformationSolver>& DeformationSolver();
    Ref<Torvex_Particles>& Particles();
    Ref<Torvex_Customizer>& Customizer();
    Ref<Torvex_Lod>& LOD();
    Ref<Torvex_OtherAddons>& OtherAddonsManager();

    // Everywhere below the root, inactive ones included.
    List<Ref<Torvex_Differential>>& Differentials();
    void UpdateDifferentials();  // looks for them again
    List<Ref<Torvex_WheelCollider>>& AllWheelColliders();
    int ActiveDifferentials();  // those that are at work and drive an axle

    // Found anew on every call. A car with fewer than two axles has neither a front nor a rear one.
    Ref<Torvex_Axle> FrontAxle();
    Ref<Torvex_Axle> RearAxle();
    const List<Ref<Torvex_Axle>>& PoweredAxles();
    const List<Ref<Torvex_Axle>>& BrakedAxles();
    const List<Ref<Torvex_Axle>>& SteeredAxles();
    const List<Ref<Torvex_Axle>>& HandbrakedAxles();

    // The middle of what is seen of the car, in the world; it moves with the car.
    Vector3 CenterPosition();

    List<Ref<ITorvex_Component>> components;  // all parts, in the order of the hierarchy
    List<Ref<ITorvex_UpgradeComponent>> upgradeComponents;

    void Awake();

protected:
    void GetAllComponents();
    static bool IsDriving(const Ref<Torvex_Differential>& differential);

private:
    template <class T>
    Ref<T>& Part(Ref<T>& part);
    const List<Ref<Torvex_Axle>>& AxlesWith(bool Torvex_Axle::*flag, List<Ref<Torvex_Axle>>& axles);
    Ref<Torvex_Axle> OutermostAxle(float direction);

    bool partsKnown = false;  // they have made themselves known
    Ref<Torvex_CarController> carController;
    Ref<RigidBody> rigid;
    Ref<Torvex_Engine> engine;
    Ref<Torvex_Clutch> clutch;
    Ref<Torvex_Gearbox> gearbox;
    Ref<Torvex_Axles> axleManager;
    Ref<Torvex_AeroDynamics> aeroDynamics;
    Ref<Torvex_Input> inputs;
    Ref<Torvex_Audio> audio;
    Ref<Torvex_Lights> lights;
    Ref<Torvex_Stability> stability;
    Ref<Torvex_Damage> damage;
    Ref<Torvex_DamageMechanics> damageMechanics;
    Ref<Torvex_DeformationSolver> deformationSolver;
    Ref<Torvex_Particles> particles;
    Ref<Torvex_Customizer> customizer;
    Ref<Torvex_Lod> lod;
    Ref<Torvex_OtherAddons> otherAddons;
    std::optional<List<Ref<Torvex_Differential>>> differentials;
    List<Ref<Torvex_WheelCollider>> wheelColliders;
    List<Ref<Torvex_Axle>> poweredAxles, brakedAxles, steeredAxles, handbrakedAxles;
    Ref<Transform> centerPosition;
};
