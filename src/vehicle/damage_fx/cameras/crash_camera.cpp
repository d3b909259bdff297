/*
 * Shows a hard crash of the player's car in slow motion, from a free spot near the point of
 * impact. A collision is weighed by the change of speed it causes, then a spot is searched, and
 * only when one is found are the camera mode, time and sound pitch taken over. LateUpdate moves
 * the shot on until a reason to end turns up, and ending hands all of it back. The shot runs on
 * unscaled time, so its lengths don't stretch with the slow motion.
 */
#include "vehicle/damage_fx/cameras/crash_camera.h"

#include "engine/app/loop.h"
#include "engine/audio/audio_mixer.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/cameras/photo_mode.h"
#include "vehicle/damage_fx/deformation/solver.h"
#include "vehicle/driving/input.h"

DESCRIBE(Torvex_CrashCamera) {
    FIELD(autoTrigger);
    FIELD(minimumDeltaV);
    FIELD(retriggerCooldown);
    FIELD(slowMotionScale);
    FIELD(minimumDuration);
    FIELD(maximumDuration);
    FIELD(recoverDuration);
    FIELD(shotDistance);
    FIELD(orbitSpeed);
    FIELD(occlusionMask);
    FIELD(crashFOV);
    FIELD(crashPitch);
    FIELD(cancelOnInput);
}

namespace {

const AtStart resetCrashCamera(StartMoment::ResetStatics, Torvex_CrashCamera::ResetStatics);

// So many degrees above the horizon, at a heading of the world.
Vector3 Towards(float azimuth, float elevation) { return Quaternion::Euler(-elevation, azimuth, 0) * Vector3::Forward(); }

Ref<AudioMixer> CarSoundMixer() {
    const Ref<Torvex_Settings>& settings = Torvex_Shared::TorvexSettings();
    return settings && settings->audioMixer ? settings->audioMixer->Mixer() : nullptr;
}

}  // namespace

// --- life ---

void Torvex_CrashCamera::OnEnable() {
    Torvex_Events::OnTorvexCollision += Bind<&Torvex_CrashCamera::OnCollision>(this);
    // Quitting during a shot must not leave time slowed down or the mixer's pitch changed.
    Loop::OnQuit += Bind<&Torvex_CrashCamera::ForceRestoreTimeImmediate>(this);
}

void Torvex_CrashCamera::OnDisable() {
    Torvex_Events::OnTorvexCollision -= Bind<&Torvex_CrashCamera::OnCollision>(this);
    Loop::OnQuit -= Bind<&Torvex_CrashCamera::ForceRestoreTimeImmediate>(this);
    EndSequenceImmediate();
}

void Torvex_CrashCamera::LateUpdate() {
    // Comes before the check for a running shot, because time is still easing back after the shot
    // has ended.
    slowMotion.Recover();
    OwnsTimeNow = slowMotion.OwnsTime();
    if (!inSequence) return;
    const std::string_view reason = ExitReason();
    if (reason.empty()) return UpdateShot();
    lastExitReason = reason;
    EndSequence();
}

// --- the beginning ---

void Torvex_CrashCamera::OnCollision(Car car, const Collision& collision) {
    if (autoTrigger && !collision.contacts.empty())
        EvaluateImpact(car, collision.impulse.Length(), collision.contacts[0].point, collision.contacts[0].normal);
}

bool Torvex_CrashCamera::EvaluateImpact(Car car, float impulse, Vector3 point, Vector3 normal) {
    // Only the car the player drives counts, and a running shot is not restarted by further blows.
    if (!car || car != TorvexSceneManager()->activePlayerVehicle || inSequence || Torvex_PhotoMode::IsActive) return false;
    if (!car->Rigid() || car->Rigid()->Mass() <= 0) return false;
    // An impulse of 15000 N·s on a car of 1500 kg changes its speed by 10 m/s. Kept even when no
    // shot follows.
    lastDeltaV = impulse / car->Rigid()->Mass();
    if (lastDeltaV < minimumDeltaV || Time::UnscaledNow() - lastTriggerUnscaled < retriggerCooldown) return false;
    if (!BeginSequence(car, point, normal)) return false;
    // Set only after a shot has begun, so an impact without a free spot does not use up the
    // cooldown.
    lastTriggerUnscaled = Time::UnscaledNow();
    return true;
}

bool Torvex_CrashCamera::BeginSequence(Car car, Vector3 point, Vector3 normal) {
    const Ref<Torvex_Camera> camera = TorvexSceneManager()->activePlayerCamera;
    if (inSequence || !car || !camera || !camera->useCrashCameraMode) return false;
    if (Torvex_PhotoMode::IsActive) return false;  // it would keep the standing time as the normal one
    // Has to be set before SelectShot, whose tests use it to tell the car from obstacles, and is
    // taken back if no spot is found.
    subject = car;
    // Kept in the car's own axes, so that the shot stays on the dent while the car slides and
    // rolls on.
    localAnchorPoint = car->transform->ToLocal(point);
    localAnchorNormal = car->transform->DirectionToLocal(normal);
    Vector3 position;
    if (!SelectShot(point, normal, position)) {
        subject = nullptr;
        return false;
    }
    const Vector3 away = position - point;
    shotStartDistance = away.Length();
    // The reverse of Towards, which UpdateShot uses to orbit from here. An offset of (0, 3, 4) is
    // 5 m away at azimuth 0 and an elevation of about 37 degrees.
    shotAzimuth = std::atan2(away.x, away.z) * kToDegrees;
    shotElevation = std::asin(Clamp(away.y / std::max(shotStartDistance, 0.001f), -1, 1)) * kToDegrees;
    sequenceStartUnscaled = Time::UnscaledNow();
    transform->SetPosition(position);
    transform->LookAt(point);

    // The mode is remembered for EndSequence to put back.
    previousCameraMode = std::exchange(camera->cameraMode, Torvex_Camera::CameraMode::CRASH);
    camera->ResetCamera();
    slowMotion.Begin(slowMotionScale);
    // What the player already holds down at the impact must not end the shot at once.
    heldAtStart = PressedInputs();
    ApplyAudioPitch();
    inSequence = IsActive = OwnsTimeNow = true;
    Torvex_Events::OnTorvexCrashCamStarted(car, point);
    return true;
}

// --- where to stand ---

bool Torvex_CrashCamera::SelectShot(Vector3 anchor, Vector3 normal, Vector3& position) const {
    // Tries a full ring of headings at the wanted distance, and at half of it only if not a single
    // spot was free.
    for (const float distance : {shotDistance, shotDistance / 2}) {
        std::optional<float> best;
        for (float azimuth = 0; azimuth < 360; azimuth += 30)
            for (const float elevation : CANDIDATE_ELEVATIONS) {
                const Vector3 candidate = anchor + Towards(azimuth, elevation) * distance;
                const std::optional<float> score = Score(candidate, anchor, normal);
                // An empty optional ranks below every score, so unusable spots are skipped, a
                // first usable one wins, and of equals the earlier stays.
                if (score <= best) continue;
                best = score;
                position = candidate;
            }
        if (best) return true;
    }
    return false;
}

// Best is the side to which the surface faces, with the car behind the impact.
std::optional<float> Torvex_CrashCamera::Score(Vector3 candidate, Vector3 anchor, Vector3 normal) const {
    bool throughCar = false;
    // An empty score rules the spot out: more than 0.5 m below the impact, without room, or with
    // the view blocked.
    if (candidate.y < anchor.y - 0.5f || !HasRoomAt(candidate) || IsSightlineBlocked(candidate, anchor, &throughCar)) return {};
    const Vector3 toAnchor = (anchor - candidate).Normalized();
    const Vector3 toCar = subject ? (subject->transform->Position() - candidate).Normalized() : Vector3();
    // Straight in front of the surface with the car right behind the impact scores 1 + 0.6 = 1.6.
    // Looking through the car costs a penalty but is still allowed.
    return Dot(normal.Normalized(), -toAnchor) + 0.6f * Dot(toAnchor, toCar) - (throughCar ? SELF_OCCLUSION_PENALTY : 0);
}

bool Torvex_CrashCamera::IsSightlineBlocked(Vector3 from, Vector3 to, bool* subjectCrossesLine) const {
    if (subjectCrossesLine) *subjectCrossesLine = false;
    constexpr float kSkin = 0.1f;  // m; a point of impact lies a little within what was hit
    const float distance = Distance(from, to) - kSkin;
    if (distance <= 0) return false;
    std::array<RayHit, 32> hits;
    const auto count = static_cast<size_t>(Physics::RaycastAll({from, (to - from).Normalized()}, hits, distance, occlusionMask));
    // A full buffer may have left hits out, so the line counts as blocked.
    if (count == hits.size()) return true;
    for (const RayHit& hit : std::span(hits).first(count)) {
        // The car itself does not block the line; that it was crossed is only reported, for Score
        // to weigh.
        if (!IsSubject(*hit.collider)) return true;
        if (subjectCrossesLine) *subjectCrossesLine = true;
    }
    return false;
}

// A sightline that begins inside a wall does not meet it.
bool Torvex_CrashCamera::HasRoomAt(Vector3 position) const {
    constexpr float kClearance = 0.2f;  // m
    std::array<Ref<Collider>, 8> found;
    Physics::OverlapSphere(position, kClearance, found, occlusionMask);
    // Unfilled places in the array are empty and pass.
    return std::ranges::all_of(found, [&](const Ref<Collider>& collider) { return !collider || IsSubject(*collider); });
}

bool Torvex_CrashCamera::IsSubject(const Collider& collider) const {
    return subject && collider.transform->IsChildOf(subject->transform);
}

// --- the shot ---

Vector3 Torvex_CrashCamera::AnchorPoint() const {
    // Without a car the anchor falls back to the camera's own position.
    return subject ? subject->transform->ToWorld(localAnchorPoint) : transform->Position();
}
Vector3 Torvex_CrashCamera::AnchorNormal() const {
    return subject ? subject->transform->DirectionToWorld(localAnchorNormal) : Vector3::Forward();
}
float Torvex_CrashCamera::Elapsed() const { return static_cast<float>(Time::UnscaledNow() - sequenceStartUnscaled); }

void Torvex_CrashCamera::UpdateShot() {
    const Vector3 anchor = AnchorPoint();
    shotAzimuth += orbitSpeed * Time::UnscaledDelta();
    const float left = 1 - Clamp01(Elapsed() / std::max(maximumDuration, 0.001f));
    // Draws in to three quarters of the distance, quickly at first and then slower: halfway
    // through, left is 0.5 and the factor 1 - 0.25 * 0.75 = 0.81.
    const float distance = shotStartDistance * Lerp(1, 0.75f, 1 - left * left);
    const Vector3 wanted = anchor + Towards(shotAzimuth, shotElevation) * distance;
    // A blocked spot leaves the camera where it is. The azimuth still runs on, so it can take up
    // the orbit again beyond the obstacle.
    if (HasRoomAt(wanted) && !IsSightlineBlocked(wanted, anchor)) transform->SetPosition(wanted);
    transform->LookAt(anchor);
}

std::bitset<4> Torvex_CrashCamera::PressedInputs() const {
    std::bitset<4> pressed;
    // Needs a subject: BeginSequence sets it before calling, and ExitReason tests it first.
    if (!subject->Inputs()) return pressed;
    const Torvex_Input& input = *subject->Inputs();
    const std::array values = {input.throttleInput, input.brakeInput, std::abs(input.steerInput), input.handbrakeInput};
    for (size_t i = 0; i < values.size(); ++i) pressed[i] = values[i] > INPUT_CANCEL_THRESHOLD;
    return pressed;
}

bool Torvex_CrashCamera::SeesFreshInput() {
    const std::bitset<4> pressed = PressedInputs();
    // A released input drops out of the held ones and does not come back. Throttle held since the
    // impact is thus ignored, but let go and pressed again it counts as fresh.
    heldAtStart &= pressed;
    return pressed != heldAtStart;
}

// An empty reason lets the shot go on. The test for a missing car must stay first, since the later
// ones use it.
std::string_view Torvex_CrashCamera::ExitReason() {
    if (!subject || Torvex_PhotoMode::IsActive) return "preempted";
    if (TorvexSceneManager()->activePlayerVehicle != subject) return "vehicle-changed";
    if (Elapsed() >= maximumDuration) return "duration";
    // Asked before cancelOnInput on purpose of order: the held inputs are brought up to date even
    // while cancelling is off.
    if (SeesFreshInput() && cancelOnInput) return "input";
    const Ref<Torvex_DeformationSolver>& solver = subject->DeformationSolver();
    // A wreck that has come to rest ends the shot early, though not before the minimum duration.
    if (Elapsed() >= minimumDuration && solver && solver->IslandsBuilt() && solver->IsFullySettled()) return "settled";
    return {};
}

// --- the end ---

void Torvex_CrashCamera::EndSequence() {
    if (!inSequence) return;
    // Asking for the scene manager's instance would make a new one in a scene that is ending.
    const Ref<Torvex_SceneManager> manager = Scenes::FindFirst<Torvex_SceneManager>();
    // Taken out by exchange, so the mode is put back only once, and only if a scene manager and
    // camera still exist.
    if (const auto mode = std::exchange(previousCameraMode, std::nullopt); mode && manager && manager->activePlayerCamera) {
        manager->activePlayerCamera->cameraMode = *mode;
        manager->activePlayerCamera->ResetCamera();
    }
    // Cleared before the event goes out, which therefore gets the car from this copy.
    const Ref<Torvex_CarController> former = std::exchange(subject, nullptr);
    slowMotion.End(recoverDuration);
    // Time may still be easing back over recoverDuration, so it can stay owned after the shot;
    // LateUpdate follows this up.
    OwnsTimeNow = slowMotion.OwnsTime();
    ClearAudioPitch();
    inSequence = IsActive = false;
    Torvex_Events::OnTorvexCrashCamEnded(former);
}

void Torvex_CrashCamera::EndSequenceImmediate() {
    // EndSequence starts the gradual recovery, which the next call then cuts short. The other way
    // round, time would be left easing back in a component that is being disabled.
    EndSequence();
    ForceRestoreTimeImmediate();
}

void Torvex_CrashCamera::ForceRestoreTimeImmediate() {
    slowMotion.EndAtOnce();
    OwnsTimeNow = false;
    ClearAudioPitch();
}

void Torvex_CrashCamera::ApplyAudioPitch() {
    if (Approximately(crashPitch, 1)) return;
    // Remembers whether the mixer took the value, so that ClearAudioPitch resets only what was set
    // here.
    if (const Ref<AudioMixer> mixer = CarSoundMixer()) audioApplied = mixer->SetFloat(MIXER_PITCH_PARAM, crashPitch);
}

void Torvex_CrashCamera::ClearAudioPitch() {
    // Makes repeated calls harmless, as when EndSequenceImmediate gets here twice.
    if (!std::exchange(audioApplied, false)) return;
    if (const Ref<AudioMixer> mixer = CarSoundMixer()) mixer->ClearFloat(MIXER_PITCH_PARAM);
}
