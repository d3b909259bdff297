/*
 * Runs a routine during a race that finds out how much memory the textures want and sets the
 * streaming budget from it. The routine waits for the intro to end, settles under a budget that
 * doesn't bind, sets the real one and then polls for changes that call for settling again.
 * Install() has to come before BeginRace(), since the routine needs a host, and the race hub's
 * event tells when the intro is over. All steps share one state record, and starting the routine
 * stops the one before.
 */
#include "graphics/adaptation/mip_streaming_budget.h"

#include "engine/app/loop.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/reflection_probe.h"
#include "engine/render/screen.h"
#include "engine/render/texture_streaming.h"
#include "foundation/events/hubs.h"
#include "graphics/adaptation/memory_pressure_brake.h"
#include "graphics/quality/graphics_quality_levels.h"

using Budget = MipStreamingBudget;

namespace {

// Pixels that the scene is drawn with.
std::pair<int, int> SurfaceSize() {
    const float share = Screen::SurfaceShare();
    return {RoundToInt(static_cast<float>(Window::Width()) * share), RoundToInt(static_cast<float>(Window::Height()) * share)};
}

// What the textures' wants depend on.
struct Demand {
    // Creating a Demand takes a snapshot of the present values, which ChangeSince() compares with
    // a newer one.
    int level = Quality::Level(), mipLimit = TextureDetail::MipLimit();
    std::pair<int, int> surface = SurfaceSize();
    Ref<Camera> camera = Camera::Main();
};

// inRace lasts from BeginRace() to EndRace(), while raceRunning turns true within it, once the
// race hub reports the start.
struct BudgetState {
    Ref<Component> host;
    RunningRoutine running;
    bool inRace = false, raceRunning = false, settling = false;
    std::string lastReason = "-";
    // The controller that last got the bias, so that releasing can clear it without looking for
    // the main camera again.
    Ref<StreamingController> biasController;
    List<Ref<Texture>> pinned;
    Ref<Material> pinnedSky;
};
[[clang::no_destroy]] BudgetState streaming;
const AtStart resetBudget(StartMoment::ResetStatics, Budget::ResetStatics);

float InMB(int64_t bytes) { return static_cast<float>(bytes) / (1 << 20); }
// Lies above the size of all textures, so it doesn't limit them: a total of 812.3 gives 814. Until
// a total is known, 4096 stands in.
float CeilingMB() { return TextureStreaming::Now().total > 0 ? std::ceil(InMB(TextureStreaming::Now().total)) + 1 : 4096; }
bool DesiredValid() {
    // The desired figure includes what doesn't stream, so a smaller one can't be complete yet.
    return TextureStreaming::Now().desired != 0 && TextureStreaming::Now().desired >= TextureStreaming::Now().nonStreaming;
}

void TellBudget(std::string_view what, std::string_view reason, int frames = 0) {
    if (!Budget::Sink) return;
    const TextureStreaming::Figures& now = TextureStreaming::Now();
    Budget::Sink(Format("MIPSTREAM {0} budgetMB={1:0} desiredMB={2:0.0} ", what, TextureStreaming::BudgetMB, InMB(now.desired)) +
                 Format("curMB={0:0.0} nonStreamMB={1:0.0} ", InMB(now.current), InMB(now.nonStreaming)) +
                 Format("totalMB={0:0.0} k={1:0.00} bias={2:0.0} reason={3} frames={4} ", InMB(now.total), Budget::CurrentK(),
                        Budget::MipBias, reason, frames) +
                 Format("renderers={0} tex={1} active={2} ", now.renderers, now.textures, int{TextureStreaming::IsActive()}) +
                 Format("surf={0}x{1} mipLimit={2} level={3} pinned={4}", SurfaceSize().first, SurfaceSize().second,
                        TextureDetail::MipLimit(), Quality::Level(), streaming.pinned.Count()));
}

// --- what is mirrored stays sharp ---

void Pin(const Ref<Texture>& texture) {
    // The check for duplicates matters because the sky, the environment and the probes may share a
    // texture.
    if (!texture || !texture->IsStreaming() || streaming.pinned.Contains(texture)) return;
    // Mip 0 is the copy in full size.
    texture->requestedMip = 0;
    streaming.pinned.push_back(texture);
}

void Unpin() {
    streaming.pinnedSky = nullptr;
    for (const Ref<Texture>& texture : std::exchange(streaming.pinned, {}))
        if (texture) texture->requestedMip.reset();
}

void PinSources() {
    Unpin();
    // With pinning off, a call only releases the old pins.
    if (!Budget::PinReflectionSources) return;
    streaming.pinnedSky = Environment::Current().sky;
    if (streaming.pinnedSky)
        for (const auto& [name, texture] : streaming.pinnedSky->Textures()) Pin(texture);
    Pin(Environment::Current().reflection);
    for (const ReflectionProbe* probe : ReflectionProbe::All()) Pin(probe->texture);
}

void RepinIfLost() {
    if (!Budget::PinReflectionSources) return;
    // A pin is lost when its texture is gone or its requested mip has been changed. One lost pin,
    // or another sky, renews them all.
    const auto lost =
        std::ranges::count_if(streaming.pinned, [](const Ref<Texture>& one) { return !one || one->requestedMip != 0; });
    const bool isOtherSky = Environment::Current().sky != streaming.pinnedSky;
    if (lost == 0 && !isOtherSky) return;
    PinSources();
    TellBudget("repin", isOtherSky ? "sky" : Format("lost{0}", lost));
}

// --- the steps ---

void ApplyBias(const Ref<Camera>& camera) {
    streaming.biasController = camera ? camera->Get<StreamingController>() : nullptr;
    // A controller is added only for a bias other than 0, but one that exists gets 0 too, which
    // clears an older bias.
    if (camera && !streaming.biasController && Budget::MipBias != 0)
        streaming.biasController = camera->object->Add<StreamingController>();
    if (streaming.biasController) streaming.biasController->mipBias = Budget::MipBias;
}

void ReleaseStreaming(const std::string& reason) {
    streaming.settling = false;
    if (streaming.biasController) streaming.biasController->mipBias = 0;
    Unpin();
    // Bias and pins are undone even when streaming is already off, but the reason and the log line
    // are kept for a real switch.
    if (!TextureStreaming::IsActive()) return;
    TextureStreaming::SetActive(false);
    streaming.lastReason = reason;
    TellBudget("off", reason);
}

Routine WaitForOtherTier() {
    ReleaseStreaming("tier");
    // Needed because ReleaseStreaming() leaves the reason alone when streaming was off already.
    streaming.lastReason = "tier";
    TellBudget("gate", "tier");
    // Ends at another quality level, whether or not it is allowed. KeepBudget() then checks the
    // tier again.
    for (const int level = Quality::Level(); Quality::Level() == level;) co_await RealSeconds(Budget::CheckSeconds);
}

// The intro's cameras stand closer than any of the race's.
Routine WaitForStart() {
    TellBudget("hold", "intro");
    // The time limit keeps a start that is never reported from holding up the budget for good.
    for (const double end = Time::Real() + Budget::IntroTimeoutSeconds; !streaming.raceRunning && Time::Real() < end;)
        co_await NextFrame();
}

// Each renderer is to be asked twice.
int LeastSettleFrames() {
    const int perFrame = std::max(1, TextureStreaming::RenderersPerFrame);
    // Rounds the passes up: 1000 renderers at 300 per frame take 4 frames, so 2 * 4 + 8 = 16.
    return 2 * ((TextureStreaming::Now().renderers + perFrame - 1) / perFrame) + Budget::MinSettleFrames;
}

Routine Settle(std::string reason) {
    streaming.settling = true;
    ApplyBias(Camera::Main());
    TextureStreaming::SetActive(true);
    TextureStreaming::BudgetMB = CeilingMB();
    PinSources();

    int frames = 0, stable = 0;
    int64_t last = 0;
    // Goes on until the least number of frames has passed, the figure has held still for
    // StableFrames in a row and it is valid, but for MaxSettleFrames at most.
    do {
        co_await NextFrame();
        const int64_t desired = TextureStreaming::Now().desired;
        // Still means within half a percent of the frame before, so 2 MB at 400 MB. A larger move
        // starts the count over, and a last figure of 0 doesn't count.
        stable = last != 0 && std::abs(desired - last) <= last / 200 ? stable + 1 : 0;
        last = desired;
    } while (++frames < Budget::MaxSettleFrames &&
             (frames < LeastSettleFrames() || stable < Budget::StableFrames || !DesiredValid()));

    streaming.settling = false;
    // The sky or a pin may have changed during the frames of settling.
    RepinIfLost();
    // Without a valid figure the budget stays at the ceiling, where it limits nothing.
    TextureStreaming::BudgetMB = DesiredValid() ? Budget::TargetMB() : CeilingMB();
    streaming.lastReason = reason + (!DesiredValid() ? "/noNeed" : frames >= Budget::MaxSettleFrames ? "/timeout" : "");
    TellBudget("set", streaming.lastReason, frames);
}

void RaiseIfNeeded() {
    // A smaller target is ignored here. When the memory brake lowers K, the budget comes down only
    // through the new settling that the brake's change of mip limit brings about.
    if (!DesiredValid() || Budget::TargetMB() <= TextureStreaming::BudgetMB) return;
    TextureStreaming::BudgetMB = Budget::TargetMB();
    streaming.lastReason = "raise";
    TellBudget("raise", "need");
}

// Empty while nothing has changed.
std::string_view ChangeSince(const Demand& settled, bool settledInIntro) {
    const Demand now;
    // Applies only if the intro outlasted its time limit: what was settled then was measured with
    // the intro's cameras.
    if (settledInIntro && streaming.raceRunning) return "race";
    if (now.level != settled.level) return "tier";
    // Streaming was switched off from elsewhere while the level stayed the same, and settling
    // switches it on again.
    if (!TextureStreaming::IsActive()) return "level";
    if (now.mipLimit != settled.mipLimit) return "mipLimit";
    if (now.surface != settled.surface) return "surface";
    return now.camera != settled.camera ? "camera" : "";
}

Routine KeepBudget(std::string reason) {
    for (;;) {
        if (!Budget::OnAtTier(GraphicsQualityLevels::CurrentTier())) {
            co_await WaitForOtherTier();
            reason = "tier";
            continue;
        }
        if (!streaming.raceRunning) co_await WaitForStart();
        // Still true after the wait only if the time ran out.
        const bool inIntro = !streaming.raceRunning;
        // Taken before settling, so that a change during it is noticed at the first check
        // afterwards.
        const Demand settled;
        co_await Settle(inIntro ? reason + "/introTimeout" : reason);
        for (;;) {
            co_await RealSeconds(Budget::CheckSeconds);
            reason = ChangeSince(settled, inIntro);
            if (!reason.empty()) break;
            RepinIfLost();
            RaiseIfNeeded();
        }
    }
}

void StartBudget(const std::string& reason) {
    if (!streaming.host) return;
    streaming.running.Stop();
    streaming.running = streaming.host->StartRoutine(KeepBudget(reason));
}

void StopBudget(const std::string& reason) {
    std::exchange(streaming.running, {}).Stop();
    // The routine has to be stopped first, or it would find streaming inactive and settle again.
    ReleaseStreaming(reason);
}

// A start reported outside of BeginRace() and EndRace() is ignored.
void OnRaceStarted() { streaming.raceRunning = streaming.inRace; }

}  // namespace

void Budget::Install(Component& host) {
    if (streaming.host) return;
    streaming.host = &host;
    // Removing it first keeps the handler from being registered twice.
    RaceHub::OnRaceStarted -= &OnRaceStarted;
    RaceHub::OnRaceStarted += &OnRaceStarted;
}

void Budget::Uninstall(Component& host) {
    // Only the host that is installed can end the budget.
    if (streaming.host.Raw() != &host) return;
    RaceHub::OnRaceStarted -= &OnRaceStarted;
    StopBudget("uninstall");
    streaming.inRace = streaming.raceRunning = false;
    streaming.host = nullptr;
}

void Budget::BeginRace() {
    streaming.inRace = true;
    streaming.raceRunning = false;
    // The flags above are set even when disabled, so that SetEnabled() can start the budget in
    // mid-race.
    if (Enabled) StartBudget("race");
}

void Budget::EndRace() {
    if (streaming.inRace) StopBudget("load");
    streaming.inRace = streaming.raceRunning = false;
}

void Budget::SetEnabled(bool on, const std::string& reason) {
    // Outside of a race only the flag changes, and the next BeginRace() reads it.
    if (std::exchange(Enabled, on) == on || !streaming.inRace) return;
    if (on) StartBudget(reason);
    else StopBudget(reason);
}

void Budget::Configure(bool on, float k, float bias, const std::string& reason) {
    // A new K needs no restart, as each check reads it: a larger one can raise the budget at once,
    // a smaller one waits for the next settling. Another bias changes what the textures want, so
    // it does restart.
    K = k;
    const bool isOtherBias = std::exchange(MipBias, bias) != bias;
    if (on && isOtherBias && Enabled && streaming.inRace) StartBudget(reason);
    else SetEnabled(on, reason);
}

void Budget::SetPin(bool on, const std::string& reason) {
    if (std::exchange(PinReflectionSources, on) != on && Enabled && streaming.inRace) StartBudget(reason);
}

bool Budget::InRace() { return streaming.inRace; }
bool Budget::RaceRunning() { return streaming.raceRunning; }
bool Budget::Settling() { return streaming.settling; }
const std::string& Budget::LastReason() { return streaming.lastReason; }

float Budget::CurrentK() { return MemoryPressureBrake::MipOffset > 0 ? KUnderBrake : K; }

float Budget::TargetMB() {
    const TextureStreaming::Figures& now = TextureStreaming::Now();
    return BudgetMB(InMB(now.nonStreaming), InMB(now.desired), InMB(now.total), CurrentK(), MinHeadroomMB);
}

float Budget::BudgetMB(float nonStreamingMB, float desiredMB, float totalMB, float k, float minHeadroomMB) {
    const float need = std::max(desiredMB - nonStreamingMB, 0.f);
    // The margin is a factor or a fixed minimum, whichever is more. With 100 not streaming, k 1.3
    // and a minimum of 16, a desired 300 gives 200 * 1.3 + 100 = 360, while 120 gives 20 + 16 +
    // 100 = 136.
    const float budget = std::max(need * std::max(k, 1.f), need + std::max(minHeadroomMB, 0.f)) + nonStreamingMB;
    // More than all textures together is pointless, yet the result never falls below what is
    // desired.
    return std::ceil(std::max(totalMB > 0 ? std::min(budget, totalMB) : budget, desiredMB));
}

void Budget::ResetStatics() {
    streaming = {};
    Sink = nullptr;
}
