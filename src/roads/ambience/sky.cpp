/*
 * Places an object where a camera would see the sun, and turns the environment's sky. The object's
 * own rotation is the only record of the sun's direction; its position is worked out from that and
 * the camera, on enabling, in LateUpdate and again just before the camera renders.
 */
#include "roads/ambience/sky.h"

#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "engine/render/light.h"

DESCRIBE(SkarvoltSkyboxSunFlareAnchor) {
    FIELD(targetCamera).MayBeEmpty();
    FIELD(occlusionOffsetFraction);
    FIELD(occlusionAngle);
}

DESCRIBE(rotate_skybox) { FIELD(skySpeed); }

void SkarvoltSkyboxSunFlareAnchor::OnEnable() {
    subscriptions.Add(Camera::OnBeforeRender, Bind<&SkarvoltSkyboxSunFlareAnchor::OnBeforeRender>(this));
    Track();
}

void SkarvoltSkyboxSunFlareAnchor::OnDisable() { subscriptions.Clear(); }

void SkarvoltSkyboxSunFlareAnchor::OnBeforeRender(Camera& camera) {
    // The event may come for other cameras too, and following those would pull the flare away from
    // the chosen one.
    if (ResolveCamera() == &camera) Track(&camera);
}

Ref<Camera> SkarvoltSkyboxSunFlareAnchor::ResolveCamera() const {
    if (targetCamera) return targetCamera;
    if (Ref<Camera> main = Camera::Main()) return main;
    return Camera::All().empty() ? nullptr : Camera::All().front();
}

void SkarvoltSkyboxSunFlareAnchor::AimAt(Vector3 directionToSun) {
    // A vector of almost no length has no direction, so the old rotation stays.
    if (directionToSun.LengthSquared() >= 1e-6f) transform->SetRotation(Quaternion::LookRotation(-directionToSun.Normalized()));
}

void SkarvoltSkyboxSunFlareAnchor::Track(const Ref<Camera>& camera) {
    constexpr float kAttenuationDistanceFactor = 1000;  // so far off that the sun's flare never fades
    if (!camera) return;
    const Vector3 sun = camera->transform->Position() + SunDirection() * camera->far;
    // Moves of up to 1 cm are skipped.
    if ((sun - transform->Position()).LengthSquared() > 1e-4f) transform->SetPosition(sun);

    const Ref<LensFlare> flare = Get<LensFlare>();
    if (!flare) return;
    // At a far distance of 1000 m the defaults give an offset of 10 m and a radius of about 35 m.
    flare->occlusionOffset = camera->far * occlusionOffsetFraction;
    flare->occlusionRadius = camera->far * std::tan(occlusionAngle * kToRadians);
    flare->maxAttenuationDistance = std::max(flare->maxAttenuationDistance, camera->far * kAttenuationDistanceFactor);
    flare->maxAttenuationScale = std::max(flare->maxAttenuationScale, camera->far * kAttenuationDistanceFactor);
}

void rotate_skybox::Update() {
    static const PropertyId rotation("_Rotation");
    if (const Ref<Material>& sky = Environment::Current().sky)
        sky->SetFloat(rotation, static_cast<float>(Time::Now() * skySpeed));
}
