/*
 * Drives one looping voice by how fast the car's body slides. Enter and stay contacts both go to
 * HandleContact, which records speed, surface and place; UpdateInit turns the record into a
 * smoothed volume and pitch, and starts or stops the loop. The smoothed volume also answers
 * IsScraping, by which the crash sound holds back light hits.
 */
#include "presentation/car_sound/contacts/car_scrape_audio.h"

#include "engine/audio/voices.h"
#include "engine/physics/collision.h"
#include "presentation/car_sound/contacts/road_barriers.h"
#include "presentation/impacts/contact_ownership.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(CarScrapeAudio) {
    FIELD(profile);
    FIELD(maxVolume);
    FIELD(minSlideSpeed);
    FIELD(fullVolumeSlideSpeed);
    FIELD(pitchRange);
    FIELD(attackTime);
    FIELD(releaseTime);
    FIELD(contactTimeout);
    FIELD(minDistance);
    FIELD(maxDistance);
}

namespace {

// A barrier may be concrete in places; there it counts as a wall and so takes the concrete loops.
// The collision must have at least one contact, which HandleContact checks first.
ImpactSurface WhatIsTouched(const Collision& collision, const CarImpactAudioProfile_SO& profile) {
    const ImpactSurface surface = profile.GetSurface(collision.object->layer);
    if (surface != ImpactSurface::Barrier) return surface;
    const Ref<RoadBarriers> barriers = collision.object->Get<RoadBarriers>();
    return barriers && barriers->IsConcreteAt(collision.contacts[0].point) ? ImpactSurface::Wall : surface;
}

}  // namespace

void CarScrapeAudio::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    isActive = profile && profile->scrapeEnabled && profile->HasAnyScrapeClip();
    if (!isActive) return SetEnabled(false);
    const auto proxy = controller->GetCarComponent<DravikProxyControllerBase>();
    isPlayer = proxy && proxy->isPlayer();
    source = MakeVoice(
        "Scrape Audio", controller->transform,
        {.group = profile->mixerGroup, .minDistance = minDistance, .maxDistance = maxDistance, .loop = true, .volume = 0});
}

void CarScrapeAudio::OnDisableInit() {
    currentVolume = 0;
    // Minus infinity makes the last contact older than any timeout, so an old scrape cannot sound
    // again after enabling.
    lastContactTime = -INFINITY;
    if (!source) return;
    source->Stop();
    source->volume = 0;
}

void CarScrapeAudio::HandleContact(const Collision& collision) {
    if (!isActive || collision.contacts.empty()) return;
    if (!isPlayer && collision.object->tag == ImpactContactOwnership::PlayerTag) return;  // his own car tells of that
    const ImpactSurface surface = WhatIsTouched(collision, *profile);
    // Road is let through here, unlike for crashes.
    if (surface == ImpactSurface::None) return;
    const ContactPoint& contact = collision.contacts[0];
    // Taking away the part along the normal leaves the slide: (3, 0, 4) with the normal (0, 0, 1)
    // becomes (3, 0, 0), which is 3 m/s.
    const float speed = (collision.relativeVelocity - contact.normal * Dot(contact.normal, collision.relativeVelocity)).Length();
    // Equal times mean the same step, in which a slower contact must not replace a faster one. A
    // later step replaces the record even if it is slower.
    if (Time::Now() == lastContactTime && speed < slideSpeed) return;
    lastContactTime = Time::Now();
    slideSpeed = speed;
    contactSurface = surface;
    source->transform->SetPosition(contact.point);
}

void CarScrapeAudio::UpdateInit(float deltaTime) {
    constexpr float kInaudible = 0.001f;
    if (deltaTime <= 0 || !isActive) return;
    const bool touches = Time::Now() - lastContactTime <= contactTimeout;
    // With the default speeds, 8 m/s gives (8 - 1) / (15 - 1) = 0.5, and so a target volume of
    // 0.4.
    const float strength = touches ? InverseLerp(minSlideSpeed, fullVolumeSlideSpeed, slideSpeed) : 0;
    const float target = strength * maxVolume;
    // The exponential makes the fade independent of the frame rate: about 63% of the gap is closed
    // after attackTime or releaseTime.
    currentVolume = Lerp(currentVolume, target, 1 - std::exp(-deltaTime / (currentVolume < target ? attackTime : releaseTime)));
    // The fade only approaches zero, so it is cut off here; otherwise the loop would run on
    // unheard.
    if (target <= 0 && currentVolume < kInaudible) {
        currentVolume = 0;
        return source->Stop();
    }
    // The clip is chosen only at a start, so a change of surface during a scrape keeps the running
    // loop.
    if (!source->IsPlaying()) {
        source->SetClip(profile->PickScrapeClip(contactSurface, source->Clip()));
        PlayFromAnywhere(*source);
    }
    source->volume = currentVolume;
    // While fading out, the last pitch is held instead of falling to the lowest.
    if (strength > 0) source->pitch = Lerp(pitchRange.x, pitchRange.y, strength);
}
