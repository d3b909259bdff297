/*
 * Turns a car's collisions into single crash sounds. Init decides whether the component works at
 * all and builds the voices, and DelayInit looks up the scrape sound. From then on
 * OnCollisionEnterProxy filters each hit by owner, grades it by surface and speed and hands it to
 * Sound, which plays it or tells why not. The cooldown and the last clip are shared by all hits of
 * this car.
 */
#include "presentation/car_sound/contacts/car_impact_audio.h"

#include "engine/physics/collision.h"
#include "presentation/car_sound/contacts/car_scrape_audio.h"
#include "presentation/impacts/contact_ownership.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(CarImpactAudio) {
    FIELD(profile);
    FIELD(maxVolume);
    FIELD(pitchRandomness);
    FIELD(cooldown);
    FIELD(suppressLightWhileScraping);
    FIELD(voiceCount);
    FIELD(minDistance);
    FIELD(maxDistance);
    FIELD(debugLogs);
}

void CarImpactAudio::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    isActive = profile && profile->crashEnabled;
    if (!isActive) return SetEnabled(false);
    const auto proxy = controller->GetCarComponent<DravikProxyControllerBase>();
    isPlayer = proxy && proxy->isPlayer();
    sources = VoiceRing("Impact Voice ", voiceCount, SceneObject::Make("Impact Audio", controller->transform)->transform,
                        {.group = profile->mixerGroup, .minDistance = minDistance, .maxDistance = maxDistance});
}

void CarImpactAudio::DelayInit() {
    // This may stay empty; Sound then never holds back a light hit.
    if (isActive) scrapeAudio = carComponentController->GetCarComponent<CarScrapeAudio>();
}

bool CarImpactAudio::ShouldOwnContact(const SceneObject& other) const {
    return ImpactContactOwnership::ShouldOwn(isPlayer, carComponentController->object->Id(), other);
}

void CarImpactAudio::OnCollisionEnterProxy(const Collision& collision) {
    if (!isActive || collision.contacts.empty() || !ShouldOwnContact(*collision.object)) return;
    Hit hit = {.point = collision.contacts[0].point,
               .normalSpeed = std::abs(Dot(collision.contacts[0].normal, collision.relativeVelocity)),
               .surface = profile->GetSurface(collision.object->layer)};
    // For these two surfaces the tier stays empty and Sound is not called, so driving over the
    // road makes no bang.
    const bool counts = hit.surface != ImpactSurface::Road && hit.surface != ImpactSurface::None;
    if (counts) hit.tier = profile->TryGetTier(hit.normalSpeed);
    const std::string outcome = counts ? Sound(hit) : "ignored surface";
    if (!debugLogs) return;
    LogInfo(
        Format("[CarImpactAudio] {0} → {1} ({2}) ", carComponentController->object->name, collision.object->name, hit.surface) +
        Format("vn={0:F2} m/s ({1:F0} km/h) rel={2:F2} m/s → {3}{4}", hit.normalSpeed, hit.normalSpeed * 3.6f,
               collision.relativeVelocity.Length(), hit.tier ? Format("{0} ", *hit.tier) : "", outcome));
}

std::string CarImpactAudio::Sound(const Hit& hit) {
    if (!hit.tier) return "below light threshold";
    // Medium and heavy hits pass even during a scrape. Leaving here does not start the cooldown,
    // so a harder hit right after is still heard.
    if (hit.tier == ImpactTier::Light && suppressLightWhileScraping && scrapeAudio && scrapeAudio->IsScraping())
        return "suppressed (scraping)";
    if (Time::Now() < nextPlayTime) return "skipped (cooldown)";
    const Ref<AudioClip> clip = profile->PickCrashClip(hit.surface, *hit.tier, lastClip);
    if (!clip) return "skipped (no clip)";
    lastClip = clip;
    nextPlayTime = Time::Now() + cooldown;
    // With the default values a hit of 1.5 m/s plays at 0.38 * 0.35 = 0.133, and one of 20 m/s at
    // 0.38.
    const float volume = maxVolume * profile->GetCrashVolumeScale(hit.normalSpeed);
    sources.Play(clip, hit.point, volume, RandomPitch(pitchRandomness));
    return Format("PLAY vol={0:F2} clip={1}", volume, clip->name);
}
