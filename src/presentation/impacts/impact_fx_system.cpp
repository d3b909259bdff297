// The system's life, its budgets, and what it does in every frame.
#include "presentation/impacts/impact_fx_system.h"

#include "engine/app/loop.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "foundation/events/common.h"
#include "foundation/events/race_flow.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "presentation/impacts/props/prop_impact_events.h"

DESCRIBE_ENUM(ImpactFxReject, None, Intensity, Disabled, Distance, Frustum, BurstBudget, ScrapeBudget, EmitBudget, AiRule,
              Cooldown, NotOwner, Duplicate);
DESCRIBE(ImpactFxSystem) { Order(32100); }  // when the race has moved its camera

namespace {

const PropertyId kCabinClipId("_FxCabinClip"), kCabinMatrixId("_FxCabinWorldToLocal");
const PropertyId kCabinCenterId("_FxCabinCenter"), kCabinExtentsId("_FxCabinExtents");

const AtStart resetImpactFx(StartMoment::ResetStatics, &ImpactFxSystem::ResetStatics);

}  // namespace

// Statics outlive the component, so an earlier run's player, override and bench totals would
// otherwise leak into the next. The timing fields of ImpactHaptics are reset here as well.
void ImpactFxSystem::ResetStatics() {
    Instance = {};
    Player = {};
    PlayerBody.reset();
    TierOverride = -1;
    EditorPreview = benchDisabled = BenchTiming = ImpactHaptics::TimePulses = false;
    BenchGc = true;
    BenchTicks = BenchGcBytes = ImpactHaptics::PulseTicks = 0;
}

// The first call decides: once an Instance exists, later settings and scenes are ignored. Init
// sets Instance, which is why it can be returned at the end.
Ref<ImpactFxSystem> ImpactFxSystem::Ensure(const Ref<ImpactFxSettings_SO>& settings, const Ref<Scene>& scene) {
    if (Instance) return Instance;
    const Ref<SceneObject> object = SceneObject::Make("ImpactFxSystem");
    // A scene that is absent or not loaded leaves the object where it was made.
    if (scene && scene->IsLoaded() && scene.Get() != object->GetScene()) Scenes::MoveTo(*object, scene);
    object->Add<ImpactFxSystem>()->Init(settings);
    return Instance;
}

// The order matters: ApplyTier reads settings, and InitHaptics fills the optional that LateStep
// and the event handlers use without a test.
void ImpactFxSystem::Init(const Ref<ImpactFxSettings_SO>& given) {
    Instance = this;
    settings = given;
    particles.Build(*transform, settings);
    ApplyTier();
    subscriptions.Add(PropImpactEvents::PropHit, Bind<&ImpactFxSystem::OnPropHit>(this));
    InitHaptics();
}

// Subscriptions go first, so that no event reaches a half-dismantled system. haptics is tested
// because it is empty until Init has run.
void ImpactFxSystem::OnDestroy() {
    subscriptions.Clear();
    if (haptics) haptics->Stop();
    // Only the current instance clears the pointer; another one that has taken its place stays.
    if (Instance.Get() == this) Instance = {};
    // Shader globals do not end with the component, so the cabin clip must be switched off by
    // hand.
    ShaderGlobals::Values().SetFloat(kCabinClipId, 0);
}

void ImpactFxSystem::NotifyTierChanged() {
    if (Instance) Instance->ApplyTier();
}

// An override of 0 or more wins, then the provider's answer; a negative result takes the fallback.
// tier itself is not clamped: with five tiers, an override of 7 stays 7 here while the budget is
// that of tier 4.
void ImpactFxSystem::ApplyTier() {
    tier = TierOverride >= 0 ? TierOverride : TierProvider ? TierProvider() : -1;
    if (tier < 0) tier = settings->fallbackTier;
    budget = settings->GetBudget(tier);
}

ImpactFxSystem::Stats ImpactFxSystem::CurrentStats() const {
    Stats all = stats;
    all.emitted = particles.Emitted();
    return all;
}

// --- each frame ---

void ImpactFxSystem::LateUpdate() {
    if (benchDisabled) return;
    if (!BenchTiming) return LateStep();
    const int64_t heap = BenchGc ? HeapInUse() : 0;
    const auto begun = std::chrono::steady_clock::now();
    LateStep();
    BenchTicks += std::chrono::nanoseconds(std::chrono::steady_clock::now() - begun).count();
    // A frame in which the heap shrank counts as 0, so that it does not cancel the growth of
    // others.
    if (BenchGc) BenchGcBytes += std::max<int64_t>(HeapInUse() - heap, 0);
}

void ImpactFxSystem::LateStep() {
    // When time stands still, scrapes and the camera follow are skipped, but the cabin clip,
    // voices and haptics still run.
    if (const float seconds = Time::Delta(); seconds > 0) {
        if (const Camera* camera = EnsureCamera()) particles.FollowCamera(camera->transform->Position(), seconds);
        for (int index = 0; index < MaxScrapeSlots; ++index) StepScrape(index, seconds);
    }
    UpdateCabinClip();
    popVoices.UpdatePopVoices();
    haptics->Tick();
}

Camera* ImpactFxSystem::EnsureCamera() {
    if (!cam || !cam->IsActiveAndEnabled()) {
        cam = Camera::Main();
        particles.ForgetCamera();
        // Planes already computed in this frame belong to the old camera; -1 makes InView compute
        // them again.
        planesFrame = -1;
    }
    return cam.Get();
}

void ImpactFxSystem::UpdateCabinClip() {
    PropertyValues& globals = ShaderGlobals::Values();
    const bool inside = PlayerBody && Player && cam && PlayerBody->Contains(Player->ToLocal(cam->transform->Position()));
    if (inside) {
        // The box shrinks by 0.05 m on each side, so a camera right at its edge can count as
        // inside while the clipped volume ends a little before it.
        const Vector3 center = PlayerBody->center, extents = PlayerBody->extents - Vector3::One() * CabinMargin;
        globals.SetArray(kCabinMatrixId, std::bit_cast<std::array<Vector4, 4>>(Player->World().Inverse()));
        globals.SetVector(kCabinCenterId, {center.x, center.y, center.z, 0});
        globals.SetVector(kCabinExtentsId, {extents.x, extents.y, extents.z, 0});
    }
    // The matrix and box are refreshed in each frame inside, as the car moves, but the switch is
    // written only when it flips. It comes last, so it is never on with values from an earlier
    // stay.
    if (std::exchange(cabinClip, inside) != inside) globals.SetFloat(kCabinClipId, inside ? 1 : 0);
}

// --- budgets ---

bool ImpactFxSystem::Reject(ImpactFxReject reason) {
    using enum ImpactFxReject;
    LastReject = reason;
    stats.rejectDistance += reason == Distance;
    stats.rejectFrustum += reason == Frustum;
    stats.rejectBudget += reason == BurstBudget || reason == ScrapeBudget || reason == EmitBudget;
    stats.rejectAi += reason == AiRule;
    return false;
}

// The cheap distance test comes before the frustum. Without a camera everything counts as in view.
// Success leaves LastReject untouched, so it is only meaningful after a refusal.
bool ImpactFxSystem::InView(Vector3 point) {
    const Camera* camera = EnsureCamera();
    if (EditorPreview || !camera) return true;
    if (Distance(point, camera->transform->Position()) > budget.maxDistance) return Reject(ImpactFxReject::Distance);
    // The planes are computed at most once a frame for a camera, on the first point that gets this
    // far.
    if (std::exchange(planesFrame, Time::Frame()) != Time::Frame()) planes = camera->Frustum();
    return Touches(planes, {point, Vector3::One() * FrustumMargin}) || Reject(ImpactFxReject::Frustum);
}

// A missing player or a tier without aiAi is refused as AiRule, like too great a distance. A
// contact near the player must still pass InView, which may give its own reason.
bool ImpactFxSystem::AllowsAiContact(Vector3 point) {
    const bool near = budget.aiAi && Player && Distance(point, Player->Position()) <= settings->aiMaxDistance;
    return near ? InView(point) : Reject(ImpactFxReject::AiRule);
}

// With the default aiMaxDistance of 60 the limit is 65 m, so a long body whose middle lies beyond
// 60 m is not dropped before its contact point is known.
bool ImpactFxSystem::NearPlayerForAi(Vector3 position) const {
    return budget.aiAi && Player && Distance(position, Player->Position()) <= settings->aiMaxDistance + NearSlack;
}

// Requests are served in order of arrival. With 64 a frame, wishes for 50 and then 30 get 50 and
// 14, and later ones get 0 until the next frame refills the budget.
int ImpactFxSystem::TakeEmits(int wanted) {
    if (std::exchange(emitFrame, Time::Frame()) != Time::Frame() || EditorPreview) emitsLeft = budget.emitsPerFrame;
    const int granted = std::min(wanted, emitsLeft);
    emitsLeft -= granted;
    return granted;
}

void ImpactFxSystem::Remember(ImpactFxType type, Vector3 point, Vector3 normal, bool scrape) {
    // A ring: with 16 places, the 17th contact overwrites the first.
    recent[recentNext++ % recent.size()] = {point, normal, type, Time::Now(), scrape};
}

// --- haptics ---

void ImpactFxSystem::InitHaptics() {
    namespace Common = Quenbrel::Common::EventManager;
    namespace Race = Quenbrel::InGameSystem::Events::EventManager;
    haptics.emplace(settings->haptics, ImpactHaptics::CreatePlatformBackend(settings->haptics));
    haptics->SetSetting(ReadVibrationSetting());

    // Each cause of a pause keeps its own flag, so ending one does not lift another: resuming the
    // game after the race is over leaves the haptics paused.
    const auto note = [this](bool& reason, bool holds) {
        reason = holds;
        ApplyHapticsPause();
    };
    subscriptions.Add(Common::OnVibrationChanged, [this](bool on) { haptics->SetSetting(on); });
    // note is copied into the handlers because the local one is gone when this method returns.
    subscriptions.Add(Common::OnGamePaused, [=, this](bool paused) { note(hapticsGamePaused, paused); });
    subscriptions.Add(Race::OnRaceStarted, [=, this] {
        haptics->SetSetting(ReadVibrationSetting());
        // Undoes the flag set by the end or quitting of a race, which would otherwise mute the
        // next one.
        note(hapticsRaceOver, false);
    });
    subscriptions.Add(Race::OnRaceEnd, [=, this] { note(hapticsRaceOver, true); });
    subscriptions.Add(Race::OnQuitRace, [=, this] { note(hapticsRaceOver, true); });
    subscriptions.Add(Loop::OnPause, [=, this](bool paused) { note(hapticsBackground, paused); });
    // Shares its flag with OnPause, so the later of the two events decides.
    subscriptions.Add(Loop::OnFocus, [=, this](bool focused) { note(hapticsBackground, !focused); });
}

// A missing holder or variable reads as off.
bool ImpactFxSystem::ReadVibrationSetting() {
    const Ref<GlobalVariablesHolder_SO> holder = GlobalVariablesHolder_SO::Instance();
    if (!holder || !holder->settingsVariablesHolder_SO) return false;
    const Ref<BoolVariable>& isOn = holder->settingsVariablesHolder_SO->isVibrationOn;
    return isOn && isOn->Value;
}

void ImpactFxSystem::ApplyHapticsPause() { haptics->SetPaused(hapticsGamePaused || hapticsRaceOver || hapticsBackground); }

// --- the benchmark ---

void ImpactFxSystem::SetBenchDisabled(bool off) {
    // Clears only on the change from on to off; a repeated call with true does nothing. LateUpdate
    // then returns at once, so particles and pulses left running would get no further steps from
    // here.
    if (std::exchange(benchDisabled, off) != off && off && Instance) Instance->ClearForBench();
}

void ImpactFxSystem::ClearForBench() {
    particles.Clear();
    for (ScrapeSlot& slot : scrapes) slot.active = false;
    burstEnds.fill(0);
    haptics->Stop();
}
