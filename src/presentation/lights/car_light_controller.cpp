/*
 * Runs the life of one car's lamps and its brake light. Init binds the material copies and may
 * start the siren; UpdateInit then polls the driver's input, while quality and bloom changes come
 * in as events. A change of brake or tier ends in Apply, which brings the lamps up to the present
 * state. Polling and events do nothing until initialized is set, and OnDestroy clears it again.
 */
#include "presentation/lights/car_light_controller.h"

#include "cars/paint/post_fx_runtime_state.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/lights/car_light_profile.h"
#include "presentation/lights/high_beam/car_high_beam_flash.h"
#include "presentation/lights/siren/car_siren_ground_light.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE_ENUM(EmissionMapSource, Profile, BaseMap, MaterialOnly);
DESCRIBE(SirenZone) {
    FIELD(center);
    FIELD(size);
    FIELD(group);
}
DESCRIBE(CarLightController) {
    FIELD(profile).MayBeEmpty();
    FIELD(emissionMapSource);
    FIELD(headlightSlots);
    FIELD(tailLightSlots);
    FIELD(brakeLightSlots);
    FIELD(leftSignalSlots);
    FIELD(rightSignalSlots);
    FIELD(leftSignalHeadSlots);
    FIELD(rightSignalHeadSlots);
    FIELD(leftSignalTailSlots);
    FIELD(rightSignalTailSlots);
    // The mask counts only together with its planes: HasGradientMask wants at least six, two for
    // each of three lamps.
    FIELD(gradientMask).MayBeEmpty();
    FIELD(gradientMaskProjection);
    FIELD(sequentialTailSteps);
    FIELD(sequentialHeadSteps);
    FIELD(sequentialLeftSign);
    FIELD(sirenSlots);
    FIELD(sirenZones);
}

void CarLightController::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    CarComponent::Init(controller, isRaceScene);
    dravikProxy = controller->GetCarComponent<DravikProxyControllerBase>();
    if (dravikProxy) dravikProxy->TurnSignalPressed += Bind<&CarLightController::OnTurnSignalPressed>(this);
    BindMaterials();
    if (isRaceScene && IsSirenWantedInRace()) SetSiren(true);
    isPlayerCar = dravikProxy && dravikProxy->isPlayer();
    if (isPlayerCar) InitHighBeam();
}

void CarLightController::OnEnableInit() {
    subscriptions.Add(Quality::OnChanged, Bind<&CarLightController::OnQualityChanged>(this));
    subscriptions.Add(PostFXRuntimeState::Changed, Bind<&CarLightController::OnBloomChanged>(this));
    // Changes made while the car was disabled reached no subscription, so the tier is compared
    // once by hand. Before the materials are bound this does nothing.
    OnBloomChanged();
    RefreshRoadLight();
}

void CarLightController::OnDisableInit() {
    subscriptions.Clear();
    DestroyRoadLight();  // it is no child of the car, and would stay behind
}

void CarLightController::UpdateInit(float) {
    if (!initialized) return;
    const float input = dravikProxy ? dravikProxy->RealizedBrakeInput() : 0;
    // Two thresholds keep the lamp from flickering. With the defaults it comes on above 0.1 and
    // goes off at 0.05 or less, so an input of 0.07 leaves it as it was.
    if (const bool brakes = input > (braking ? profile->brakeInputOff : profile->brakeInputOn); brakes != braking)
        SetBrake(brakes);
    reversing = dravikProxy && dravikProxy->Dravik_IsGearboxInReverse();
    TickHighBeamFlash();
    if (isPlayerCar) ClickWithSignal();
    if (captureZone) captureZone->Tick(false);
}

void CarLightController::OnDestroy() {
    // The permission is static and outlives this car, so it must not stay withdrawn.
    if (isPlayerCar) AllowHighBeam(true);
    StopHighBeamFlash();
    if (highBeamFlash) std::exchange(highBeamFlash, {})->Destroy();
    StopSiren();
    // The slots get their own materials back before the copies are let go.
    originals.Restore();
    copies = {};
    initialized = false;
}

void CarLightController::SetBrake(bool on) {
    braking = on;
    Apply();
}

bool CarLightController::IsBloomTier() {
    return PostFXRuntimeState::HasValue() ? PostFXRuntimeState::BloomActive()
                                          : Quality::Current().hdr && Quality::Current().bloom;
}

void CarLightController::OnBloomChanged() {
    if (initialized && bloomTier != IsBloomTier()) RefreshTier();
}

void CarLightController::RefreshTier() {
    bloomTier = IsBloomTier();
    captureDirty = true;
    CarLightGlowRenderer::PushTierGlobal();
    if (highBeamActive) PushHighBeamGlobals();
    Apply();
}
