/*
 * Keeps the capture clock of a chase: it fills while a police car is close to the player and
 * drains otherwise, and a full clock is a bust. RegisterPolice adds cars and settles the
 * difficulty on which the perimeter and the durations depend, so it has to come before Tick. After
 * a bust Tick leaves the clock alone until ReduceCapture reopens it.
 */
#include "race/police/police_chase_session.h"

#include "career/constants/race_constants.h"
#include "career/opponents/police_behavior_profile.h"
#include "career/opponents/police_difficulty.h"
#include "foundation/events/hubs.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/siren/car_siren_ground_light.h"
#include "race_ai/core/police_chase_agent.h"

void PoliceChaseSession::ResolveDifficulty() {
    // The difficulty is read once, at the first need; later changes of its source have no effect
    // on this session.
    if (std::exchange(isDifficultyResolved, true)) return;
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    perimeterDistance = constants.policeCommon.perimeterDistance;
    showPerimeterIndicator = constants.policeCommon.showPerimeterIndicator;
    bustedDuration = constants.policeCommon.bustedDuration;

    // Without the override a raw value is held to 0 to 4, so 6 counts as 4.
    difficulty04 = useTestOverride ? constants.policeDifficulty.Resolve04(rawDifficulty04()) : Clamp(rawDifficulty04(), 0, 4);
    const PoliceDifficultyRow row = constants.policeDifficulty.Evaluate(difficulty04);
    bustedDurationMultiplier = row.bustedDuration;
    bustedDrainMultiplier = row.bustedDrain;
}

float PoliceChaseSession::CaptureNormalized() const {
    // The clock can run slightly past the full duration, hence the clamp; a duration of 0 gives 0
    // instead of a division by zero.
    return ScaledBustedDuration() > 0 ? Clamp01(captureTime / ScaledBustedDuration()) : 0;
}

float PoliceChaseSession::PerimeterDistance() {
    ResolveDifficulty();
    return perimeterDistance;
}

bool PoliceChaseSession::ShowPerimeterIndicator() {
    ResolveDifficulty();
    return showPerimeterIndicator;
}

Ref<PoliceBehaviorProfileSO> PoliceChaseSession::GetScaledProfile(const Ref<PoliceBehaviorProfileSO>& authored) {
    // Comes before the test for a missing profile, since RegisterPolice reads the perimeter next,
    // with or without one.
    ResolveDifficulty();
    if (!authored) return {};
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    // Cars with the same authored profile share one scaled copy, made at the first request.
    Ref<PoliceBehaviorProfileSO>& scaled = scaledProfiles[authored];
    if (!scaled) scaled = authored->CreateScaled(constants.policeDifficulty, constants.policeCommon, difficulty04);
    return scaled;
}

void PoliceChaseSession::RegisterPolice(const Ref<IPoliceChaseAgent>& agent, const Ref<Transform>& car,
                                        const Ref<PoliceBehaviorProfileSO>& authored) {
    const Ref<PoliceBehaviorProfileSO> profile = GetScaledProfile(authored);
    if (profile) agent->SetPoliceBehaviorProfile(profile);
    police.push_back({agent, car, profile ? profile->Common().raceStartGraceDuration : 0});
    if (const auto lights = car->GetInChildren<CarLightController>(true))
        lights->SetCaptureZone(perimeterDistance, showPerimeterIndicator);
    agent->EnterPoliceChaseMode();
}

PoliceChaseSession::Step PoliceChaseSession::Tick(float deltaTime, Vector3 playerPosition) {
    for (Police& one : police) one.elapsed += deltaTime;
    if (isBusted) return {};
    CarSirenGroundLight::SetPlayerPosition(playerPosition);

    // One car within reach is enough, and several do not fill the clock faster. A car still in its
    // grace does not count.
    const bool breached = std::ranges::any_of(police, [&](const Police& one) {
        return one.car && one.elapsed >= one.graceDuration && Distance(one.car->Position(), playerPosition) <= perimeterDistance;
    });
    // With the clock at 3, a drain of 0.5 and a step of 0.02 s, a breach gives 3.02 and its
    // absence 2.99.
    captureTime = breached ? captureTime + deltaTime : std::max(0.f, captureTime - bustedDrainMultiplier * deltaTime);
    isBusted = ScaledBustedDuration() > 0 && captureTime >= ScaledBustedDuration();
    if (isBusted) InGameHub::PlayerCaptureCompleted();
    return {breached, isBusted};
}

void PoliceChaseSession::ReduceCapture(float ratio) {
    isBusted = false;
    // The ratio is of the full duration, not of what has been filled: with 10 s in all and a ratio
    // of 0.4, a clock at 10 drops to 6.
    captureTime = std::max(0.f, captureTime - Clamp01(ratio) * ScaledBustedDuration());
}

int PoliceChaseSession::RespawnAllBehindPlayer(float distance) {
    int placed = 0;
    for (int i = 0; i < police.Count(); ++i) {
        if (!police[i].agent) continue;
        // A negative lead means behind the player, so 15 and -15 both become -15. A car without
        // room stays where it is and still takes part.
        if (police[i].agent->TrySpawnNearPlayer(-std::abs(distance))) ++placed;
        else
            LogWarning(
                Format("[Police] Devam sonrası polis {0} oyuncunun {1:0} m arkasına konamadı, yerinde kaldı.", i, distance));
    }
    return placed;
}

void PoliceChaseSession::BeginGrace(float seconds) {
    seconds = std::max(seconds, 0.f);
    for (Police& one : police) {
        // Grace is measured on the car's own clock: at 20 s elapsed, 5 s more last until 25. A
        // longer grace that is already running is not cut short.
        one.graceDuration = std::max(one.graceDuration, one.elapsed + seconds);
        if (one.agent) one.agent->BeginPoliceGrace(seconds);
    }
}

void PoliceChaseSession::Dispose() {
    CarSirenGroundLight::ClearPlayerPosition();
    scaledProfiles.clear();
    police.clear();
}
