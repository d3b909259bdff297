// The visible wheel, its skid sound, flat tyres, and wheels that are torn off.
#include "engine/assets/content.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_filter.h"
#include "engine/time/clock.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/ground_materials.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/wheel_collider.h"

namespace {

constexpr float kRpmToDegrees = 6;     // per second
constexpr float kLeastVolume = 0.02f;  // less is silence
constexpr float kStopVolume = 0.05f;   // a fading sound stops here
constexpr int kSkidPriority = 160;
constexpr float kBurstKick = 25;  // m/s², at most

void FadeOut(AudioSource& source, float share) {
    source.volume = Lerp(source.volume, 0, share);
    source.pitch = Lerp(source.pitch, 1, share);
    if (source.volume < kLeastVolume) source.volume = 0;
}

// A tyre cries before it leaves marks; and at high speed a small slip already drags it over much road.
float SkidStrength(float slip, float slipOfMarks, float speed) {
    constexpr float kCriesFrom = 0.35f;  // of that slip
    constexpr float kLoudestSlide = 2;   // m/s
    return Clamp01(std::max(slip - slipOfMarks, (slip - kCriesFrom * slipOfMarks) * speed / kLoudestSlide));
}

// Tyres are as loud in all views: beside them, on the bonnet or in the cockpit, they would drown the engine.
float ShareForTheEar(const AudioSource& source) {
    constexpr float kOutside = 6;  // m, where the cameras behind the car are
    const AudioListener* ear = AudioListener::Active();
    const float distance = ear ? Distance(ear->transform->Position(), source.transform->Position()) : kOutside;
    return Clamp(distance, source.minDistance, kOutside) / kOutside;
}

}  // namespace

// --- the visible wheel ---

void Torvex_WheelCollider::PrepareModel() {
    if (!wheelModel || std::exchange(modelPrepared, true)) return;
    spinSide = IsRightWheel() ? 1 : -1;
    if (spinModel) return;
    // It turns around its middle, wherever its own origin is.
    const Ref<SceneObject> pivot = SceneObject::Make("Pivot_" + wheelModel->object->name, wheelModel->Parent());
    pivot->transform->SetPose(Torvex_GetBounds::GetBoundsCenter(*wheelModel), transform->Rotation());
    wheelModel->SetParent(pivot->transform);
    wheelModel = pivot->transform;
}

void Torvex_WheelCollider::Align() {
    if (!wheelModel || !WheelCollider()) return;
    wheelModel->object->SetActive(IsAttached());
    if (!IsAttached()) return;
    const ::WheelCollider& wheel = *WheelCollider();
    Vector3 position;
    Quaternion rotation;
    wheel.GetWorldPose(position, rotation);

    if (spinModel) {
        const float tilt = camber * spinSide;
        if (tilt != cachedTiltZ) {
            cachedTiltZ = tilt;
            cachedTilt = Quaternion::AngleAxis(tilt, Vector3::Forward());
        }
        const Quaternion steering = Quaternion::AngleAxis(wheel.steerAngle, Vector3::Up());
        if (!CarController()->Rigid()->IsKinematic()) wheelModel->SetPosition(position);  // a frozen car has no springs
        wheelModel->SetLocalRotation(steering * cachedTilt);
        spinModel->SetLocalRotation(steering.Inverse() * transform->Rotation().Inverse() * rotation);
        return;
    }

    wheelRotation = std::fmod(wheelRotation + WheelRPM() * kRpmToDegrees * Time::Delta(), 360.f);
    const float side = IsRightWheel() ? 1 : -1;
    const Vector3 forward = transform->Forward(), right = transform->Right();
    float tilt = camber * side;
    if (deflated && deflationWobble > 0) tilt += deflationT * deflationWobble * std::sin(wheelRotation * kToRadians);
    const Quaternion turn = transform->Rotation() * Quaternion::Euler(wheelRotation, wheel.steerAngle, 0);
    wheelModel->SetPose(position - right * (offset * side),
                        Quaternion::AngleAxis(caster * side, right) * Quaternion::AngleAxis(tilt, forward) * turn);
}

void Torvex_WheelCollider::AlignWheel() {
    if (!IsAttached() || !wheelModel) return;
    ::WheelCollider& wheel = *WheelCollider();
    const Vector3 place =
        Torvex_GetBounds::GetBoundsCenter(*wheelModel) + transform->Up() * (Clamp(wheel.suspensionDistance, 0.001f, 1) / 2);
    if ((place - transform->Position()).LengthSquared() >= 1e-6f) transform->SetPosition(place);
    const float scale = std::abs(transform->Scale().x);
    if (!(scale > 0)) return;
    const float radius = Torvex_GetBounds::MaxBoundsExtent(*wheelModel) / scale;
    if (std::abs(radius - wheel.radius) >= 0.0005f) wheel.radius = radius;
}

// --- sound ---

Routine Torvex_WheelCollider::CreateAudio() {
    co_await Seconds(0.02f);
    if (skidAudioSource || !CarController()) co_return;
    const Ref<Torvex_Audio>& audio = CarController()->Audio();
    const int priority = audio ? audio->EffectivePriority(kSkidPriority) : kSkidPriority;
    skidAudioSource = Torvex_AudioSource::NewAudioSource(audio ? *audio->object : *object,
                                                         {.audioMixer = audio ? audio->audioMixer : nullptr,
                                                          .audioName = "Skid Sound AudioSource",
                                                          .minDistance = 3,
                                                          .maxDistance = 50,
                                                          .loop = true,
                                                          .priority = priority});
    skidAudioSource->transform->SetPosition(transform->Position());
}

void Torvex_WheelCollider::Silence() {
    if (!skidAudioSource) return;
    skidAudioSource->volume = 0;
    skidAudioSource->pitch = 1;
}

void Torvex_WheelCollider::SkidSound(Torvex_CarController& car) {
    const GroundMaterialFrictions* ground = Ground();
    if (!ground) return;
    bumpForce = wheelHit.force - oldForce;
    oldForce = wheelHit.force;
    if (!skidAudioSource) return;

    AudioSource& source = *skidAudioSource;
    const float speed = car.Rigid() ? car.Rigid()->Velocity().Length() : 0;
    const float share = Clamp01(10 * Time::Delta()), strength = SkidStrength(TotalSlip(), ground->slip, speed);
    if (strength <= 0) {
        if (source.volume == 0 && !source.IsPlaying()) return;
        FadeOut(source, share);
        if (source.volume <= kStopVolume && source.IsPlaying()) source.Stop();
        return;
    }
    skidClip = ground->groundSound;
    skidVolume = ground->volume;
    if (source.Clip() != skidClip) source.SetClip(skidClip);
    if (!source.IsPlaying() && source.IsActiveAndEnabled()) source.Play();
    if (speed <= 0.1f) return FadeOut(source, share);
    const float target = skidVolume * strength * ShareForTheEar(source);
    source.volume = Lerp(source.volume, target, share);
    source.pitch = Lerp(source.pitch, 0.7f + 0.3f * strength, share);
    if (target == 0 && source.volume < kLeastVolume) source.volume = 0;
}

// --- flat tyres ---

void Torvex_WheelCollider::BeginDeflation() {
    deflated = true;
    if (defRadius == -1) defRadius = WheelCollider()->radius;
}
void Torvex_WheelCollider::TellDeflated() {
    if (!CarController()) return;
    CarController()->OnWheelDeflated();
    if (CarController()->Damage()) CarController()->Damage()->MarkDamaged();
}

void Torvex_WheelCollider::Deflate() {
    if (!IsAttached() || deflated) return;
    BeginDeflation();
    deflationT = 1;
    WheelCollider()->radius = defRadius * deflatedRadiusMultiplier;
    if (CarController() && CarController()->Rigid())
        CarController()->Rigid()->AddForceAtPosition(transform->Right() * (Random::Range(-1.f, 1.f) * kBurstKick),
                                                     transform->Position(), ForceMode::Acceleration);
    TellDeflated();
}

void Torvex_WheelCollider::Deflate(float duration) {
    if (duration <= 0) return Deflate();
    if (IsAttached() && !deflated) StartRoutine(DeflateSlowly(duration));
}

Routine Torvex_WheelCollider::DeflateSlowly(float duration) {
    BeginDeflation();
    deflationT = 0;
    const float from = defRadius, to = defRadius * deflatedRadiusMultiplier;
    TellDeflated();
    for (float passed = 0; passed < duration && deflated && IsAttached(); passed += Time::Delta()) {
        deflationT = Clamp01(passed / duration);
        WheelCollider()->radius = Lerp(from, to, deflationT);
        co_await NextFrame();
    }
    if (!deflated || !IsAttached()) co_return;
    deflationT = 1;
    WheelCollider()->radius = to;
}

void Torvex_WheelCollider::Inflate() {
    if (!IsAttached() || !deflated) return;
    deflated = false;
    deflationT = 0;
    if (defRadius != -1) WheelCollider()->radius = defRadius;
    if (CarController()) CarController()->OnWheelInflated();
}

// --- torn off and put back ---

void Torvex_WheelCollider::DetachWheel() {
    if (!IsAttached() || !wheelModel || !wheelModel->object->IsActive()) return;
    const Ref<SceneObject> loose = CloneInactive(wheelModel->object);
    loose->transform->SetPose(wheelModel->Position(), wheelModel->Rotation());
    loose->transform->SetLocalScale(wheelModel->Scale());
    loose->SetActive(true);
    const Ref<SceneObject> solid = SceneObject::Make("MeshCollider", loose->transform);
    solid->transform->SetPosition(Torvex_GetBounds::GetBoundsCenter(*loose->transform));
    if (const Ref<MeshFilter> biggest = Torvex_GetBounds::GetBiggestMesh(*loose->transform); biggest && biggest->SharedMesh()) {
        const Ref<CollisionMesh> mesh = New<CollisionMesh>();
        for (const Vector3 point : biggest->SharedMesh()->Positions())
            mesh->vertices.push_back(solid->transform->ToLocal(biggest->transform->ToWorld(point)));
        const Ref<MeshCollider> collider = solid->Add<MeshCollider>();
        collider->SetConvex(true);
        collider->SetMesh(mesh);
    }
    if (const Ref<Torvex_Settings>& settings = Torvex_Settings::Instance())
        solid->layer = LayerNamed(settings->TorvexDetachablePartLayer);
    loose->Add<RigidBody>();
    WheelCollider()->SetEnabled(false);
}

void Torvex_WheelCollider::OnRepair() {
    if (!WheelCollider() || IsAttached()) return;
    WheelCollider()->SetEnabled(true);
    if (CarController()) CarController()->ReapplyWheelSubsteps();
    if (wheelModel) wheelModel->object->SetActive(true);
    Inflate();
}
