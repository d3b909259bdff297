#include "vehicle/core/main_component.h"

#include "engine/physics/rigid_body.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/children.h"
#include "vehicle/damage_fx/customization/customizer.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/damage/damage_mechanics.h"
#include "vehicle/damage_fx/deformation/solver.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/lod.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/stability.h"
#include "vehicle/effects/particles.h"

const Ref<Torvex_CarController>& Torvex_MainComponent::CarController() {
    if (!carController) carController = Get<Torvex_CarController>();
    return carController;
}
const Ref<RigidBody>& Torvex_MainComponent::Rigid() {
    if (!rigid) rigid = Get<RigidBody>();
    return rigid;
}

// Looking for parts that a car doesn't have would cost a walk over its children on every read, many times each step. So
// once they have made themselves known, only one that has ended is looked for again.
template <class T>
Ref<T>& Torvex_MainComponent::Part(Ref<T>& part) {
    const bool mayExist = !partsKnown || part.Id() != 0;
    if (!part && mayExist) part = Torvex_TryGetComponentInChildren::Get<T>(*transform);
    return part;
}
Ref<Torvex_Engine>& Torvex_MainComponent::Engine() { return Part(engine); }
Ref<Torvex_Clutch>& Torvex_MainComponent::Clutch() { return Part(clutch); }
Ref<Torvex_Gearbox>& Torvex_MainComponent::Gearbox() { return Part(gearbox); }
Ref<Torvex_Axles>& Torvex_MainComponent::AxleManager() { return Part(axleManager); }
Ref<Torvex_AeroDynamics>& Torvex_MainComponent::AeroDynamics() { return Part(aeroDynamics); }
Ref<Torvex_Input>& Torvex_MainComponent::Inputs() { return Part(inputs); }
Ref<Torvex_Audio>& Torvex_MainComponent::Audio() { return Part(audio); }
Ref<Torvex_Lights>& Torvex_MainComponent::Lights() { return Part(lights); }
Ref<Torvex_Stability>& Torvex_MainComponent::Stability() { return Part(stability); }
Ref<Torvex_Damage>& Torvex_MainComponent::Damage() { return Part(damage); }
Ref<Torvex_DamageMechanics>& Torvex_MainComponent::DamageMechanics() { return Part(damageMechanics); }
Ref<Torvex_DeformationSolver>& Torvex_MainComponent::DeformationSolver() { return Part(deformationSolver); }
Ref<Torvex_Particles>& Torvex_MainComponent::Particles() { return Part(particles); }
Ref<Torvex_Customizer>& Torvex_MainComponent::Customizer() { return Part(customizer); }
Ref<Torvex_Lod>& Torvex_MainComponent::LOD() { return Part(lod); }
Ref<Torvex_OtherAddons>& Torvex_MainComponent::OtherAddonsManager() { return Part(otherAddons); }

List<Ref<Torvex_Differential>>& Torvex_MainComponent::Differentials() {
    if (!differentials) UpdateDifferentials();
    return *differentials;
}
void Torvex_MainComponent::UpdateDifferentials() { differentials = GetAllInChildren<Torvex_Differential>(true); }

List<Ref<Torvex_WheelCollider>>& Torvex_MainComponent::AllWheelColliders() {
    if (wheelColliders.empty()) wheelColliders = GetAllInChildren<Torvex_WheelCollider>(true);
    return wheelColliders;
}

int Torvex_MainComponent::ActiveDifferentials() {
    return static_cast<int>(std::ranges::count_if(Differentials(), &Torvex_MainComponent::IsDriving));
}
bool Torvex_MainComponent::IsDriving(const Ref<Torvex_Differential>& differential) {
    return differential && differential->IsActiveAndEnabled() && differential->connectedAxle;
}

// The axle whose wheels stand furthest along the car in one direction; of equal ones the last.
Ref<Torvex_Axle> Torvex_MainComponent::OutermostAxle(float direction) {
    Ref<Torvex_Axle> outermost;
    if (!AxleManager() || AxleManager()->Axles().size() < 2) return outermost;
    float furthest = -INFINITY;
    for (const Ref<Torvex_Axle>& axle : AxleManager()->Axles()) {
        if (!axle) continue;
        const Ref<Torvex_WheelCollider>& wheel = axle->leftWheelCollider ? axle->leftWheelCollider : axle->rightWheelCollider;
        if (!wheel) continue;
        const float place = direction * wheel->transform->LocalPosition().z;
        if (place < furthest) continue;
        furthest = place;
        outermost = axle;
    }
    return outermost;
}
Ref<Torvex_Axle> Torvex_MainComponent::FrontAxle() { return OutermostAxle(1); }
Ref<Torvex_Axle> Torvex_MainComponent::RearAxle() { return OutermostAxle(-1); }

const List<Ref<Torvex_Axle>>& Torvex_MainComponent::AxlesWith(bool Torvex_Axle::*flag, List<Ref<Torvex_Axle>>& axles) {
    axles.clear();
    if (AxleManager())
        for (const Ref<Torvex_Axle>& axle : AxleManager()->Axles())
            if (axle && (*axle).*flag) axles.push_back(axle);
    return axles;
}
const List<Ref<Torvex_Axle>>& Torvex_MainComponent::PoweredAxles() { return AxlesWith(&Torvex_Axle::isPower, poweredAxles); }
const List<Ref<Torvex_Axle>>& Torvex_MainComponent::BrakedAxles() { return AxlesWith(&Torvex_Axle::isBrake, brakedAxles); }
const List<Ref<Torvex_Axle>>& Torvex_MainComponent::SteeredAxles() { return AxlesWith(&Torvex_Axle::isSteer, steeredAxles); }
const List<Ref<Torvex_Axle>>& Torvex_MainComponent::HandbrakedAxles() {
    return AxlesWith(&Torvex_Axle::isHandbrake, handbrakedAxles);
}

void Torvex_MainComponent::Awake() { GetAllComponents(); }

void Torvex_MainComponent::GetAllComponents() {
    Engine(), Clutch(), Gearbox(), Differentials(), AxleManager(), AllWheelColliders(), AeroDynamics(), Inputs(), Audio(),
        Lights();
    Stability(), Damage(), DamageMechanics(), DeformationSolver(), Particles(), Customizer(), LOD(), OtherAddonsManager();
    partsKnown = true;

    components = GetAllInChildren<ITorvex_Component>(true);
    upgradeComponents = GetAllInChildren<ITorvex_UpgradeComponent>(true);
    const Ref<Torvex_CarController> car = CarController();
    for (const Ref<ITorvex_Component>& part : components) part->Initialize(car);
    for (const Ref<ITorvex_UpgradeComponent>& part : upgradeComponents) part->Initialize(car);
}

Vector3 Torvex_MainComponent::CenterPosition() {
    if (!centerPosition) {
        centerPosition = SceneObject::Make("_CenterPosition", transform)->transform;
        centerPosition->SetPose(Torvex_GetBounds::GetBoundsCenter(*transform), transform->Rotation());
    }
    return centerPosition->Position();
}
