/*
 * Shows on a reflection probe the cube of the track point near the camera, or a blend of two
 * between points. LateUpdate first notices foreign changes to the probe, then loads or drops the
 * set that the tier asks for, and lets Step do the rest: locate the camera on the path, keep
 * nearby cubes loaded, pick a point or a blend and assign it. When something is missing or
 * switched off, the probe gets its original texture back. What stands on the probe is mirrored in
 * assigned, so changes go through Assign. Before cubes or the blend are released, the original has
 * to be restored.
 */
#include "graphics/road_reflections/track_reflection_driver.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/loaded_textures.h"
#include "engine/render/quality.h"
#include "engine/render/reflection_probe.h"
#include "engine/render/screen.h"
#include "engine/render/shader.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "foundation/graphics/graphics_log.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/graphics_settings_resolver.h"
#include "graphics/road_reflections/track_reflection_set.h"

using Driver = TrackReflectionDriver;

DESCRIBE_ENUM(TrackReflectionDriver::Holding, Original, A, B, Blend);
DESCRIBE(TrackReflectionDriver) {
    Order(Driver::ExecutionOrder);
    FIELD(standardSet);
    FIELD(highSet);
    // Build looks for an empty probe on its own object and takes the root of its transform for an
    // empty trackRoot. An empty shader is found by name in TrackReflectionBlend.
    FIELD(probe).MayBeEmpty();
    FIELD(trackRoot).MayBeEmpty();
    FIELD(blendShader).MayBeEmpty();
}

namespace {

constexpr int kMostLoggedMisses = 20;

// Resolved once, for use until settings are published; ResetStatics clears it.
std::optional<Driver::Tier> tierWithoutSettings;
const AtStart resetDriver(StartMoment::ResetStatics, Driver::ResetStatics);

// When this is false, cubes are not drawn ahead and blends are not finished early.
bool AreProbesSeen() { return Screen::IsDrawn() && !Quality::Current().plainShading; }
float MillisecondsSince(double began) { return static_cast<float>((Time::Real() - began) * 1000); }
double InMiB(int64_t bytes) { return static_cast<double>(bytes) / (1 << 20); }

}  // namespace

// --- what the tier asks for ---

Driver::Tier Driver::FromResolved(const ResolvedGraphicsSettings& resolved) {
    return {resolved.trackReflections, resolved.trackReflectionResolution, resolved.trackReflectionRate,
            resolved.trackReflectionWindow, resolved.trackReflectionSet};
}

Driver::Tier Driver::CurrentTier() {
    if (GraphicsSettingsState::HasValue()) return FromResolved(GraphicsSettingsState::Current());
    if (!tierWithoutSettings) {
        // A negative tier is raised to 0, so that the lowest row serves.
        const GraphicsUserSelection preset{.qualityLevel = std::max(GraphicsQualityLevels::CurrentTier(), 0)};
        tierWithoutSettings = FromResolved(GraphicsSettingsResolver::Resolve(GraphicsTierMatrix_SO::Load(), preset));
    }
    return *tierWithoutSettings;
}

void Driver::ResetStatics() {
    tierWithoutSettings.reset();
    // Below zero means no override, as 0 is a choice of its own: reflections forced off, or the
    // standard set.
    DebugMode = DebugSetLevel = -1;
    DebugRate = DebugWindow = -1;
    DebugResolution = 0;
    DebugLogInterval = 0;
    DebugResidentAll = DebugLogEvents = false;
    Active = nullptr;
    Target = nullptr;
}

void Driver::OnEnable() {
    Active = this;
    segment = -1;
    window = {};
    retryAt = 0;
    // Requested before Build, which then finds a load under way and reports "loading set" rather
    // than "no set".
    if (EffectiveOn()) RequestSet(EffectiveSetLevel());
    Build();
}

void Driver::OnDisable() {
    // Another driver may have become the active one meanwhile and must stay so.
    if (Active == this) Active = nullptr;
    Rest();
    ReleaseSet();
    // ReleaseSet returns early when no set was requested, as with an overriding set, so the cubes
    // are let go of here.
    cubes.Reset(nullptr);
}

// --- the set ---

std::optional<std::string> Driver::Validate(const Ref<TrackReflectionSet>& set, const Ref<ReflectionProbe>& probe) {
    if (!probe) return "no probe";
    if (!set) return "no set";
    if (set->Count() < 2) return "fewer than two points";
    for (int i = 0; i < set->Count(); ++i) {
        if (!set->points[i].HasCube()) return Format("P{0:000} has no cubemap", i);
        // Distances have to rise strictly. Written as a negation, the test also refuses NaN;
        // distances of 0, 40 and 40 give "P002 not after P001".
        if (i > 0 && !(set->points[i].distance > set->points[i - 1].distance))
            return Format("P{0:000} not after P{1:000}", i, i - 1);
    }
    return std::nullopt;
}

bool Driver::Build() {
    path = {};
    if (!probe) probe = Get<ReflectionProbe>();
    if (!trackRoot) trackRoot = transform->Root();
    invalid = Validate(Set(), probe);
    // Compares with the text that Validate returns, so the two must stay the same.
    if (invalid == "no set" && Loading()) invalid = "loading set";
    // A rebuild for the same set, as after the track root has moved, keeps the loaded cubes.
    if (invalid || cubes.Source() != Set()) {
        RestoreOriginal();
        cubes.Reset(invalid ? nullptr : Set());
        // Cubes have yet to arrive, so gaps count as jump frames and not as misses until the first
        // one is shown.
        jumping = true;
        logging.missedWindow = logging.missedPoint = -1;
    }
    if (invalid) return false;

    List<Vector3> places;
    List<float> distances;
    for (const TrackReflectionSet::Point& point : Set()->points) {
        places.push_back(trackRoot->ToWorld(point.position));
        distances.push_back(point.distance);
    }
    // Step compares the root with this and builds again when it differs, since the places are
    // stored in world space.
    builtFor = trackRoot->World();
    path = {std::move(places), std::move(distances), Set()->loopLength, Set()->closedLoop};
    // Without a last position the next Follow takes the move for a jump and leaves the speed
    // alone.
    lastPos.reset();
    return true;
}

std::string Driver::ReferenceFor(int level, int& effective) const {
    // Levels above 0 all mean the high set, and fall back to the standard one when the high set
    // does not exist.
    effective = level > 0 && Assets::Exists(highSet) ? 1 : 0;
    return effective == 1 ? highSet : standardSet;
}

void Driver::RequestSet(int level) {
    // Runs each frame while reflections are on, so the usual case ends here without looking up an
    // asset.
    if (overrideSet || (request.load && request.level == level)) return;
    int effective = 0;
    const std::string address = ReferenceFor(level, effective);
    if (address.empty()) return ReleaseSet();
    // With level 1 but no high set the effective level is 0, which may already be held. After a
    // failed load no new one starts before retryAt.
    if ((request.load && request.level == effective) || Time::Real() < retryAt) return;
    // The old set goes before the new one is asked for. It leaves "no set" as the reason, which is
    // replaced below.
    ReleaseSet();
    request = {Assets::LoadByAddress<TrackReflectionSet>(address), nullptr, effective, Time::Real(), Time::Frame()};
    FirstPairMs = -1;
    cubes.MaxHeld = 0;
    invalid = "loading set";
}

void Driver::OnSetLoaded() {
    LastLoadMs = MillisecondsSince(request.began);
    LastLoadFrames = Time::Frame() - request.beganInFrame;
    request.set = request.load->Result<TrackReflectionSet>();
    if (!request.set) {
        LogWarning(Format("TRACKREFL set level={0} failed: {1}", request.level, "there is no " + request.load->Address()));
        request = {};
        invalid = "set load failed";
        // The request is empty again, so RequestSet would otherwise start a new load in this very
        // frame.
        retryAt = Time::Real() + RetryDelay;
        return;
    }
    ++SetLoads;
    Build();
    // A segment number of the former set means nothing in this one.
    segment = -1;
    window = {};
    LogInfo(Format("TRACKREFL set level={0} name={1} points={2} res={3} ms={4:0.0} frames={5} frame={6} t={7:0.00} {8}",
                   request.level, Set()->name, Set()->Count(), Set()->resolution, LastLoadMs, LastLoadFrames, Time::Frame(),
                   Time::Real(), MemoryText()));
}

void Driver::ReleaseSet() {
    if (!request.load) return;
    Rest();
    // The request is emptied before its load is released, so Set no longer leads to it.
    std::exchange(request, {}).load->Release();
    // With an overriding set, the cubes and the path are left for Build to renew.
    if (overrideSet) return;
    cubes.Reset(nullptr);
    path = {};
    invalid = "no set";
}

void Driver::OverrideSet(const Ref<TrackReflectionSet>& other) {
    if (other == overrideSet) return;
    // Comes before the set changes, while the probe may still hold a cube of the old one. An empty
    // `other` goes back to the set of the tier, which the next LateUpdate requests.
    Rest();
    overrideSet = other;
    if (overrideSet) ReleaseSet();
    Build();
    segment = -1;
}

int Driver::PointId(int index) const { return Set() && index >= 0 && index < Set()->Count() ? Set()->points[index].id : -1; }

void Driver::DebugEvict(int index) {
    // Evict discards a loaded cube, so the probe has to let go of it first.
    if (index >= 0 && index < cubes.Count() && cubes.At(index) == assigned) RestoreOriginal();
    cubes.Evict(index);
}

// --- each frame ---

void Driver::LateUpdate() {
    if (!probe) return;
    // Runs before anything is assigned, so that a texture set by other code is kept as the
    // original and not lost.
    NoticeOthersTexture();
    if (EffectiveOn()) {
        if (Loading() && request.load->IsDone()) OnSetLoaded();
        // Follows the taking in of a finished load, and starts another if the level has changed
        // since.
        RequestSet(EffectiveSetLevel());
    } else {
        ReleaseSet();
    }
    if (EffectiveOn() && IsValid()) Step();
    else Rest();
    Log();
}

void Driver::Step() {
    if (trackRoot && trackRoot->World() != builtFor && !Build()) return;
    const Ref<Camera> camera = Camera::Main();
    if (!Target && !camera) return;
    // The order matters: Follow fills the sample and the speed, from which the cubes to keep are
    // chosen, and the pair and the pick below rely on both.
    Follow(Target ? Target->Position() : camera->transform->Position());
    KeepCubesAround();
    if (!PreparePair()) return;
    switch (TrackReflectionPath::Window(sample, EffectiveWindow(), alpha)) {
        case TrackReflectionPath::Pick::A: return ShowPoint(Holding::A, sample.a);
        case TrackReflectionPath::Pick::B: return ShowPoint(Holding::B, sample.b);
        case TrackReflectionPath::Pick::Blend: return ShowBlend();
    }
}

void Driver::NoticeOthersTexture() {
    if (probe->texture == assigned) return;
    if (!IsOurs(probe->texture)) original = probe->texture;
    // Counts just the cases in which a texture assigned here was replaced; the first look at the
    // probe finds assigned empty.
    Reasserts += static_cast<bool>(assigned);
    assigned = probe->texture;
    holding = Holding::Original;
}

void Driver::Follow(Vector3 place) {
    // With no last position the distance is infinite and thus counts as a jump.
    const float moved = lastPos ? Distance(place, *lastPos) : INFINITY, seconds = Time::UnscaledDelta();
    const bool hasJumped = moved > TeleportDistance;
    // Smooths independently of the frame rate: after SpeedSmoothing seconds about 63% of a change
    // has arrived. Moving 0.5 m in 0.02 s gives 25 m/s as the target. Jumps are left out, as they
    // would yield absurd speeds, and a time of 0 would divide by zero.
    if (!hasJumped && seconds > 0) speed = Lerp(speed, moved / seconds, 1 - std::exp(-seconds / SpeedSmoothing));
    if (path.Locate(place, segment, hasJumped, sample)) {
        jumping = true;
        ++FullSearches;
    }
    lastPos = place;
}

void Driver::KeepCubesAround() {
    Reach = TrackReflectionPath::Reach(speed, sample.segmentLength, ResidencyLead, MaxReach);
    const auto isWanted = [this](int index) {
        return DebugResidentAll || TrackReflectionPath::InRange(index, sample.a, Reach, path.PointCount(), path.Closed());
    };
    // After a jump the cubes left behind go at once instead of after ReleaseDelay. The assigned
    // one is passed along so that it stays while the probe shows it.
    cubes.Keep(isWanted, jumping ? 0 : ReleaseDelay, assigned.Get());
    if (AreProbesSeen()) cubes.DrawAhead();
}

// The first blend is drawn before any is shown, so that its shader is ready by then. False when there can be none.
bool Driver::PreparePair() {
    // True although a cube is missing, because ShowPoint and ShowBlend deal with that themselves.
    if (!cubes.At(sample.a) || !cubes.At(sample.b)) return true;
    if (!blend.Result()) {
        ResizeBlend();
        if (!BlendPair(0)) return false;
    }
    // The time is taken once per requested set; an overriding set has no request to measure from.
    if (FirstPairMs >= 0 || overrideSet) return true;
    FirstPairMs = MillisecondsSince(request.began);
    FirstPairFrames = Time::Frame() - request.beganInFrame;
    LogInfo(Format("TRACKREFL cubes ready pair={0:000}-{1:000} ms={2:0.0} frames={3} held={4} k={5} t={6:0.00}",
                   PointId(sample.a), PointId(sample.b), FirstPairMs, FirstPairFrames, HeldCubes(), Reach, Time::Real()));
    return true;
}

void Driver::ShowBlend() {
    if (!cubes.At(sample.a) || !cubes.At(sample.b)) return Missing(true, cubes.At(sample.a) ? sample.b : sample.a);
    jumping = false;
    // A rate of 0 or less gives an interval of 0, so a blend is then limited by AlphaEpsilon
    // alone.
    const double now = Time::UnscaledNow(), interval = EffectiveRate() > 0 ? 1.0 / EffectiveRate() : 0;
    const bool enters = window.segment != sample.segment;
    if (enters) ResizeBlend();
    // A new segment is blended at once, since the result still shows another pair. Otherwise the
    // update must be due and alpha must have moved enough to matter.
    if (enters || (now >= window.nextUpdate && std::abs(alpha - window.blendedAlpha) > AlphaEpsilon)) {
        if (!BlendPair(alpha)) return;
        // Counts on from the due time, so that small delays do not lower the rate. At 10 Hz, due
        // at 5.00 and run at 5.03, the next is due at 5.10; run at 5.25, more than an interval
        // late, it is due at 5.35, without catching up.
        const bool keepsTheBeat = !enters && now - window.nextUpdate <= interval;
        window = {sample.segment, alpha, (keepsTheBeat ? window.nextUpdate : now) + interval};
    }
    holding = Holding::Blend;
    Assign(blend.Result());
}

void Driver::ShowPoint(Holding which, int index) {
    // Forgets the window, so that the next blend starts as a new one even in the same segment.
    window = {};
    if (!cubes.At(index)) return Missing(false, index);
    jumping = false;
    holding = which;
    Assign(cubes.At(index));
}

void Driver::Missing(bool inWindow, int index) {
    window = {};
    RestoreOriginal();
    if (jumping) {
        ++JumpFrames;
        return;
    }
    const int missed = inWindow ? sample.segment : index;
    // The same gap is counted once and not again each frame: window gaps are told apart by
    // segment, point gaps by index.
    if (std::exchange(inWindow ? logging.missedWindow : logging.missedPoint, missed) == missed) return;
    ++(inWindow ? WindowMisses : HoldMisses);
    // The counters above go on after the log has fallen silent.
    if (++logging.misses > kMostLoggedMisses) return;
    LogWarning(Format("TRACKREFL miss {0} seg={1} id={2:000} held={3} k={4} kmh={5:0} t={6:0.00}", inWindow ? "window" : "point",
                      sample.segment, PointId(index), HeldCubes(), Reach, speed * 3.6f, Time::Real()));
}

void Driver::ResizeBlend() {
    // The larger cube sets the size before the cap applies: 128 and 256 without a cap give 256.
    // Both cubes must be there.
    const int larger = std::max(cubes.At(sample.a)->Width(), cubes.At(sample.b)->Width());
    const int size = TrackReflectionBlend::SizeFor(larger, EffectiveResolution());
    // Resize replaces the texture, so the probe must not be left holding the old one.
    if (blend.Result() && blend.Result()->Width() != size) RestoreOriginal();
    blend.Resize(size);
}

bool Driver::BlendPair(float share) {
    if (!blend.Blend(blendShader, cubes.At(sample.a), cubes.At(sample.b), share)) {
        // An invalid state makes LateUpdate rest from the next frame on, until a Build clears it.
        invalid = "blend shader missing or unsupported";
        return false;
    }
    if (AreProbesSeen()) blend.DrawNow();
    return true;
}

// --- the probe ---

void Driver::Assign(const Ref<CubeTexture>& cube) {
    // Blends are redrawn into the same texture, so those updates end here and do not count as
    // swaps.
    if (cube == assigned) return;
    probe->texture = assigned = cube;
    ++Swaps;
}

void Driver::RestoreOriginal() {
    holding = Holding::Original;
    // A texture put there by other code is left in place.
    if (probe && IsOurs(probe->texture)) Assign(original);
}

void Driver::Rest() {
    // Comes before the release, while the blend can still be recognised as ours. Repeating Rest
    // each frame does no harm.
    RestoreOriginal();
    blend.Release();
    window = {};
}

// --- for developers ---

void Driver::Log() {
    const int blended = holding == Holding::Blend ? window.segment : -1;
    // Two blends can share one texture, so the window's segment is compared as well.
    if (DebugLogEvents && (assigned.Id() != logging.texture || blended != logging.window)) {
        logging.texture = assigned.Id();
        logging.window = blended;
        LogInfo("TRACKREFL event " + StateText());
    }
    if (DebugLogInterval > 0 && Time::UnscaledNow() >= logging.next) {
        logging.next = Time::UnscaledNow() + DebugLogInterval;
        LogInfo("TRACKREFL live " + StateText());
    }
}

std::string Driver::StateText() const {
    const std::string level = Loading() ? "loading" : request.level < 0 ? "none" : ToText(request.level);
    const Ref<CubeTexture> shown = probe ? probe->texture : nullptr;
    // Names are made one word, so that the line can be split at its spaces.
    const std::string texture = !shown                    ? "none"
                                : shown == blend.Result() ? Format("RT{0}/r11", shown->Width())
                                                          : AsOneWord(shown->name);
    return Format("trk={0}({1}) res{2} hz{3:0.#} w{4:0.#} set{5}{6}/{7} ", EffectiveOn() ? "on" : "off",
                  DebugMode < 0    ? "tier"
                  : DebugMode != 0 ? "on"
                                   : "off",
                  EffectiveResolution(), EffectiveRate(), EffectiveWindow(), level, DebugSetLevel >= 0 ? "(knob)" : "",
                  Set() ? Set()->resolution : 0) +
           (invalid ? "invalid=" + AsOneWord(*invalid) + " " : "") +
           Format("seg={0} pair={1}-{2} ids={3:000}-{4:000} d={5:0.0} off={6:0.0} a={7:0.000} ", sample.segment, sample.a,
                  sample.b, PointId(sample.a), PointId(sample.b), sample.distance, std::sqrt(sample.sqrOffset), alpha) +
           Format("hold={0} tex={1} dec={2:0.00} upd={3} full={4} swaps={5} reassert={6} cpuMs={7:0.000} ", holding, texture,
                  probe ? probe->DecodeValues().x : 0, Updates(), FullSearches, Swaps, Reasserts, CpuMsPerUpdate()) +
           Format("cubes={0}/{1}{2} k={3} maxHeld={4} loads={5} rel={6} miss={7}/{8} jump={9} kmh={10:0}", HeldCubes(),
                  cubes.Count(), DebugResidentAll ? "(all)" : "", Reach, MaxHeldCubes(), CubeLoads(), CubeReleases(),
                  WindowMisses, HoldMisses, JumpFrames, speed * 3.6f);
}

std::string Driver::MemoryText() const {
    int64_t count = 0, bytes = 0;
    for (const Texture* texture : LoadedTextures()) {
        // Goes by name through the loaded textures, whoever holds them, so the figures can differ
        // from those of the slots.
        if (!texture->IsCube() || !texture->IsInGraphicsMemory() || texture->name.find("_Reflections_") == std::string::npos)
            continue;
        ++count;
        bytes += texture->Bytes();
    }
    return Format("setMiB={0:0.00} held={1} maxHeld={2} residentCubes={3} residentMiB={4:0.00}", InMiB(cubes.Bytes()),
                  HeldCubes(), MaxHeldCubes(), count, InMiB(bytes));
}
