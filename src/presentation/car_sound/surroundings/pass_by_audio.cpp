/*
 * Scans a box ahead of the player's car for traffic, estimates when each vehicle will be
 * alongside, and schedules a clip so that its peak falls on that moment. Physics steps drive the
 * scans, which keep a short list of tracks; a track holds the number of the voice that plays for
 * it, or a negative mark for waiting or over. Frame updates move the voices along with their
 * vehicles and carry out fades. Lost tracks, cancelled passes and collisions all fade through
 * FadeVoice.
 */
#include "presentation/car_sound/surroundings/pass_by_audio.h"

#include "engine/audio/audio_output.h"
#include "engine/audio/voices.h"
#include "engine/math/random.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"

DESCRIBE(PassByAudio::PassByClip) {
    FIELD(clip).MayBeEmpty();
    FIELD(peakTime);
}

DESCRIBE(PassByAudio) {
    FIELD(passByClips);
    FIELD(mixerGroup).MayBeEmpty();
    FIELD(trafficLayer);
    FIELD(minPlayerSpeedKmh);
    FIELD(maxPlayerSpeedKmh);
    FIELD(lookAheadDistance);
    FIELD(scanHalfWidth);
    FIELD(scanInterval);
    FIELD(trafficHalfWidth);
    FIELD(minSideDistance);
    FIELD(maxSideDistance);
    FIELD(cancelSideHysteresis);
    FIELD(minClosingSpeed);
    FIELD(maxVolume);
    FIELD(farVolumeMultiplier);
    FIELD(minSpeedVolumeMultiplier);
    FIELD(pitchRandomness);
    FIELD(fadeOnCollisionLayers);
    FIELD(collisionFadeTime);
    FIELD(cancelFadeTime);
    FIELD(voiceCount);
    FIELD(spatialBlend);
    FIELD(minDistance);
    FIELD(maxDistance);
}

void PassByAudio::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    std::erase_if(passByClips, [](const PassByClip& entry) { return !entry.clip; });
    if (passByClips.empty()) return SetEnabled(false);
    // PickClip searches this order, and Judge takes the last entry as the longest lead time.
    std::ranges::stable_sort(passByClips, {}, &PassByClip::peakTime);
    carRigidbody = controller->Get<RigidBody>();
    tracks.reserve(MaxTracks);
    const VoiceSettings settings = {
        .group = mixerGroup, .minDistance = minDistance, .maxDistance = maxDistance, .spatialBlend = spatialBlend};
    for (int i = 0; i < voiceCount; ++i)
        voices.push_back({.Source = MakeVoice(Format("PassBy Audio {0}", i), controller->transform, settings)});
}

void PassByAudio::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    tracks.clear();
    // Stopped outright, because a fade moves on only in Update.
    for (Voice& voice : voices) voice.Stop();
}

float PassByAudio::PlayerKmh() const { return carRigidbody->Velocity().Length() * 3.6f; }

// --- watching ---

void PassByAudio::FixedUpdate() {
    // Without voices no scan may run, as GetFreeVoiceIndex needs at least one to choose from.
    if (voices.empty() || Time::Now() < nextScanTime) return;
    nextScanTime = Time::Now() + scanInterval;
    Scan();
}

void PassByAudio::Scan() {
    for (Track& track : tracks) track.Seen = false;
    // Below this speed nothing is looked for, so every track stays unseen and is dropped below.
    if (PlayerKmh() >= minPlayerSpeedKmh) {
        const Transform& car = *carRigidbody->transform;
        // Half sizes: with the defaults the box is 7 m wide, 3 m high and reaches from the car's
        // origin to 30 m ahead.
        const Vector3 half = {scanHalfWidth, 1.5f, lookAheadDistance / 2};
        std::array<Ref<Collider>, OverlapBufferSize> found;
        const int count = Physics::OverlapBox(car.ToWorld({0, 1, half.z}), half, car.Rotation(), found, trafficLayer);
        // A vehicle may be hit through several colliders. Its body's transform stands for them
        // all, so they share one track.
        for (const Ref<Collider>& hit : std::span(found).first(static_cast<size_t>(count)))
            UpdateTrack(hit->AttachedBody() ? hit->AttachedBody()->transform : hit->transform, Time::Now());
    }
    DropUnseenTracks(Time::Now());
}

void PassByAudio::UpdateTrack(const Ref<Transform>& vehicle, double now) {
    const Vector3 place = carRigidbody->transform->ToLocal(vehicle->Position());
    const auto known = std::ranges::find(tracks, vehicle, &Track::Vehicle);
    if (known == tracks.end()) {
        // One sighting gives no speed, so judging waits for the next scan. When the list is full
        // the vehicle is passed over, and may get a place in a later scan.
        if (tracks.size() < MaxTracks) tracks.push_back({.Vehicle = vehicle, .LastZ = place.z, .LastTime = now});
        return;
    }
    Track& track = *known;
    // Lets only the first collider of a vehicle count in a scan, and keeps the time difference
    // below from being zero.
    if (std::exchange(track.Seen, true) || now <= track.LastTime) return;
    const float closing = (track.LastZ - place.z) / static_cast<float>(now - track.LastTime);
    // Each new speed is averaged with the last estimate to calm jitter: 28 followed by 32 m/s
    // gives 30.
    track.Closing = (closing + track.Closing.value_or(closing)) / 2;
    track.LastZ = place.z;
    track.LastTime = now;
    // The flank rather than the middle of the other car: 2 m to the side leaves 1.05 m.
    Judge(track, std::abs(place.x) - trafficHalfWidth);
}

void PassByAudio::Judge(Track& track, float side) {
    const float closing = *track.Closing;
    if (track.Voice == kWaiting) {
        if (closing < minClosingSpeed || side < minSideDistance || side > maxSideDistance) return;
        const float timeToAlongside = track.LastZ / closing;
        // The extra scan interval means that a clip is scheduled a little early rather than
        // noticed too late. At 30 m/s and a longest peak of 0.55 s, a car 18 m ahead is due in 0.6
        // s, within 0.616 s, and starts now.
        if (timeToAlongside <= passByClips.back().peakTime + scanInterval)
            track.Voice = PlayPassBy(track.Vehicle, side, timeToAlongside);
    } else if (track.LastZ > 0 && (side > maxSideDistance + cancelSideHysteresis || closing < minClosingSpeed / 2)) {
        // Cancelling needs a wider gap or half the closing speed, so that a car at the limit does
        // not flicker. Marked as over, the track starts no second clip; if it was over already,
        // FadeVoice ignores the negative number.
        FadeVoice(std::exchange(track.Voice, kOver), cancelFadeTime);
    }
}

// One that has been passed sounds to its end; one that is gone while it should still be ahead does not.
void PassByAudio::DropUnseenTracks(double now) {
    // Reckons where the vehicle should be by now. Last seen at 10 m and closing at 30 m/s, it
    // should be near 8 m after 0.066 s, so it vanished and its sound fades; from 2 m it would be
    // about level, so the sound plays on.
    for (const Track& track : tracks)
        if (!track.Seen && track.LastZ - track.Closing.value_or(0) * (now - track.LastTime) > 1)
            FadeVoice(track.Voice, cancelFadeTime);
    std::erase_if(tracks, [](const Track& track) { return !track.Seen; });
}

// --- sounding ---

// The clips are sorted, so those that can still reach their peak in time come first.
const PassByAudio::PassByClip& PassByAudio::PickClip(float timeToAlongside) const {
    // With peaks at 0.3, 0.5 and 0.9 s and 0.6 s to go, the first two are in the draw. If none is
    // in time, all are, and PlayPassBy skips into the clip.
    const auto inTime = std::ranges::upper_bound(passByClips, timeToAlongside, {}, &PassByClip::peakTime) - passByClips.begin();
    return passByClips[Random::Range(0, inTime > 0 ? static_cast<int>(inTime) : passByClips.Count())];
}

int PassByAudio::PlayPassBy(const Ref<Transform>& vehicle, float side, float timeToAlongside) {
    const PassByClip& pass = PickClip(timeToAlongside);
    const int index = GetFreeVoiceIndex();
    Voice& voice = voices[index];
    AudioSource& source = *voice.Source;
    voice.Stop();
    voice.Follow = vehicle;
    source.SetClip(pass.clip);
    source.pitch = RandomPitch(pitchRandomness);
    // Halfway in both ranges, at 1.35 m and 155 km/h, the factors are 0.75 and 0.7, which makes
    // 0.8 into 0.42.
    source.volume = maxVolume * Remap(side, minSideDistance, maxSideDistance, 1, farVolumeMultiplier) *
                    Remap(PlayerKmh(), minPlayerSpeedKmh, maxPlayerSpeedKmh, minSpeedVolumeMultiplier, 1);
    source.transform->SetPosition(vehicle->Position());

    // A higher pitch brings the peak sooner, so the pitch must be drawn before this.
    const double delay = timeToAlongside - pass.peakTime / source.pitch;
    if (delay < 0) {
        // Too late for the whole clip: with the peak at 0.5 s, a pitch of 1 and 0.3 s to go, 0.2 s
        // are skipped. At least a tenth of the clip is left to play.
        const double missed = std::min(-delay * source.pitch, 0.9 * pass.clip->Seconds());
        source.SetTimeSamples(ToInt64(missed * pass.clip->Frequency()));
    }
    voice.StartDsp = AudioOutput::Now() + std::max(delay, 0.0);
    source.PlayAt(voice.StartDsp);
    return index;
}

int PassByAudio::GetFreeVoiceIndex() {
    auto chosen = std::ranges::find_if(voices, [](const Voice& voice) { return !voice.Source->IsPlaying(); });
    // With all voices busy, the one with the earliest start gives way.
    if (chosen == voices.end()) chosen = std::ranges::min_element(voices, {}, &Voice::StartDsp);
    const auto index = static_cast<int>(chosen - voices.begin());
    // The former owner lets go of the number, or its later cancelling would fade the new vehicle's
    // sound.
    for (Track& track : tracks)
        if (track.Voice == index) track.Voice = kOver;
    return index;
}

void PassByAudio::Voice::Stop() {
    if (Source) Source->Stop();
    *this = {.Source = Source};
}

void PassByAudio::FadeVoice(int index, float duration) {
    if (index < 0) return;
    Voice& voice = voices[index];
    // Not begun yet on the audio clock, so there is nothing to fade.
    if (voice.StartDsp > AudioOutput::Now()) return voice.Stop();
    // Only a shorter fade replaces a running one, and it starts from the current volume. A
    // collision thus hastens a cancelled pass, while repeated calls do not restart the same fade.
    if (voice.Source->IsPlaying() && (!voice.Fading || voice.Fading->Duration > duration))
        voice.Fading = {voice.Source->volume, Time::Now(), duration};
}

void PassByAudio::Update() {
    for (Voice& voice : voices) {
        if (!voice.Source->IsPlaying()) continue;
        if (voice.Follow && voice.Follow->object->IsActive()) voice.Source->transform->SetPosition(voice.Follow->Position());
        if (!voice.Fading) continue;
        const auto elapsed = static_cast<float>(Time::Now() - voice.Fading->StartTime);
        // Tested before dividing, so a duration of 0 stops the voice at once.
        if (elapsed >= voice.Fading->Duration) voice.Stop();
        else voice.Source->volume = Lerp(voice.Fading->StartVolume, 0, elapsed / voice.Fading->Duration);
    }
}

void PassByAudio::OnCollisionEnterProxy(const Collision& collision) {
    if (!fadeOnCollisionLayers.Contains(collision.object->layer)) return;
    for (int i = 0; i < voices.Count(); ++i) FadeVoice(i, collisionFadeTime);
    // These passes are not played again; vehicles still waiting may yet get their sound.
    for (Track& track : tracks)
        if (track.Voice >= 0) track.Voice = kOver;
}
