#include "presentation/race_cameras/rig/camera_switcher.h"

#include "cars/spawning/dravik_proxy.h"
#include "engine/text/words.h"
#include "foundation/events/hubs.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "presentation/race_cameras/rig/camera_mode_set.h"
#include "presentation/race_cameras/rig/camera_tuning_applier.h"

DESCRIBE(InRaceCamRigCameraSwitcher) {
    FIELD(director);
    FIELD(autoReverseView);
    FIELD(reverseEnterSpeed);
    FIELD(reverseEnterDelay);
    FIELD(reverseExitSpeed);
}

// --- life ---

void InRaceCamRigCameraSwitcher::FirstInit() {
    if (!director) director = Get<RaceCameraDirector>();
}

void InRaceCamRigCameraSwitcher::Configure(const Ref<RaceCameraModeSet_SO>& modes, RaceCameraMode preferred,
                                           const RaceCameraTuning& playerTuning, const Ref<RaceCameraTuningRanges_SO>& ranges) {
    DealWithFirstInit();
    modeSet = modes;
    preferredMode = preferred;
    tuning = &playerTuning;
    if (modeSet) TakeBlendsOf(*modeSet);
    tuningApplier = New<RaceCameraTuningApplier>(director, ranges);
    tuningApplier->ApplyAll(*tuning);
    if (Enabled) ApplyStartMode();
}

void InRaceCamRigCameraSwitcher::TakeBlendsOf(const RaceCameraModeSet_SO& modes) {
    director->defaultBlend = modes.defaultBlend;
    if (modes.customBlends) director->customBlends = modes.customBlends;
    else if (director->customBlends)
        LogError(modes.name + ": CustomBlends atanmamis, ama rig'de '" + director->customBlends->name +
                 "' authorlanmis. Mod setine de atanmali, aksi halde hangi tablonun gecerli oldugu belirsiz kalir.");
}

void InRaceCamRigCameraSwitcher::OnEnableInit() {
    if (Enabled) return;
    MonoInit_Base::OnEnableInit();
    subscriptions.Add(RaceHub::OnChangeCamera, Bind<&InRaceCamRigCameraSwitcher::CycleMode>(this));
    subscriptions.Add(RaceHub::OnLookBackCamera, Bind<&InRaceCamRigCameraSwitcher::OnLookBackCamera>(this));
    subscriptions.Add(RaceHub::OnPlayerCarResetPlaced, Bind<&InRaceCamRigCameraSwitcher::OnPlayerCarResetPlaced>(this));
    // The intro shows the car with its windows and its driver's head, until its last shot has arrived behind it.
    subscriptions.Add(RaceHub::OnRaceIntroStarted, Bind<&InRaceCamRigCameraSwitcher::OnIntroStarted>(this));
    subscriptions.Add(RaceHub::OnShowButtonsBeforeRaceStart, Bind<&InRaceCamRigCameraSwitcher::OnIntroEnding>(this));
    subscriptions.Add(RaceHub::OnChangeDravikCameraMode, Bind<&InRaceCamRigCameraSwitcher::OnChangeDravikCameraMode>(this));
    director->ModeChanged += Bind<&InRaceCamRigCameraSwitcher::OnDirectorModeChanged>(this);
    ApplyStartMode();
}

void InRaceCamRigCameraSwitcher::OnDisableInit() {
    if (!Enabled) return;
    MonoInit_Base::OnDisableInit();
    subscriptions.Clear();
    director->ModeChanged -= Bind<&InRaceCamRigCameraSwitcher::OnDirectorModeChanged>(this);
    isLookBackHeld = isReversing = false;
    reverseTimer = 0;
    ApplyLookBack(false);
}

void InRaceCamRigCameraSwitcher::OnIntroStarted() { director->SetFilmed(true); }
void InRaceCamRigCameraSwitcher::OnIntroEnding() { director->SetFilmed(false); }

// --- modes ---

RaceCameraMode InRaceCamRigCameraSwitcher::ActiveMode() const { return director->ActiveMode; }
Ref<VirtualCameraBase> InRaceCamRigCameraSwitcher::InRaceCamera() const { return Get<VirtualCameraBase>(); }
bool InRaceCamRigCameraSwitcher::SetMode(RaceCameraMode mode, bool cut) { return director->SetMode(mode, cut); }

void InRaceCamRigCameraSwitcher::ApplyStartMode() {
    SetMode(modeSet ? modeSet->ResolveStartMode(preferredMode) : director->fallbackMode, true);
}

void InRaceCamRigCameraSwitcher::CycleMode() {
    if (const std::optional<RaceCameraMode> next = modeSet ? modeSet->TryGetNext(ActiveMode()) : std::nullopt)
        SetMode(*next, false);
}

std::string InRaceCamRigCameraSwitcher::OnChangeDravikCameraMode(std::string modeName) {
    const std::string before = EnumName(ActiveMode());
    const std::vector<RaceCameraMode> modes = EnumValues<RaceCameraMode>();
    const auto named =
        std::ranges::find_if(modes, [&](RaceCameraMode mode) { return EqualIgnoringCase(EnumName(mode), modeName); });
    if (named != modes.end()) SetMode(*named, false);
    else LogError("Bilinmeyen kamera modu: " + modeName);
    return before;
}

void InRaceCamRigCameraSwitcher::OnDirectorModeChanged(RaceCameraMode previous, RaceCameraMode current) {
    if (tuningApplier) tuningApplier->ApplyShakeForActiveMode(*tuning);
    ModeChanged(previous, current);
}

// The camera is behind the car at once, and does not swing round from where it crashed.
void InRaceCamRigCameraSwitcher::OnPlayerCarResetPlaced(Ref<Transform> car, Vector3, Quaternion) {
    if (car == transform->Root()) director->previousStateIsValid = false;
}

// --- looking back ---

void InRaceCamRigCameraSwitcher::OnLookBackCamera(bool held) {
    isLookBackHeld = held;
    ApplyLookBack(true);
}

void InRaceCamRigCameraSwitcher::Update() {
    if (!Enabled || !autoReverseView) return;
    if (!vehicle) vehicle = transform->Root()->GetInChildren<IDravikProxy>(true);
    if (!vehicle || WantsReverseView() == isReversing) return;
    isReversing = !isReversing;
    reverseTimer = 0;
    ApplyLookBack(false);
}

bool InRaceCamRigCameraSwitcher::WantsReverseView() {
    const bool eligible = vehicle->Dravik_IsInReverseGear() && ActiveMode() != RaceCameraMode::Cockpit;
    const float backwards = -vehicle->Dravik_Speed();
    if (isReversing) return eligible && backwards >= reverseExitSpeed;
    const bool fastEnough = eligible && backwards > reverseEnterSpeed;
    reverseTimer = fastEnough ? reverseTimer + Time::Delta() : 0;
    return fastEnough && reverseTimer >= reverseEnterDelay;
}

void InRaceCamRigCameraSwitcher::ApplyLookBack(bool cut) {
    if (isLookBackHeld || isReversing) director->PushOverride(RaceCameraOverrideMode::LookBack, cut);
    else director->PopOverride(RaceCameraOverrideMode::LookBack, cut);
}
