// The light bar of an emergency car, and its light on the road.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "engine/math/random.h"
#include "engine/render/material.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/lights/car_light_profile.h"
#include "presentation/lights/light_effects.h"
#include "presentation/lights/siren/car_siren_ground_light.h"
#include "presentation/lights/siren/siren_patterns.h"

bool CarLightController::HasSiren() const {
    return profile && profile->emergencyLights.enabled && !sirenSlots.empty() && !sirenZones.empty();
}

// Answers for the game's code what the lamps show, from the same row, phase and clock.
bool CarLightController::IsSirenLit(SirenGroup group) const {
    if (!sirenOn) return false;
    const CarLightPatternLibrary_SO& patterns = *profile->emergencyLights.patternLibrary;
    // Counted in cycles: 12.5 cycles on the clock and a phase of 0.25 make 12.75. The floor of 0.1
    // s is the one BuildTexture puts into the cycles.
    return patterns.IsLit(sirenRow, group, BlinkClock() / std::max(patterns.CycleSeconds(sirenRow), 0.1f) + sirenPhase);
}

bool CarLightController::IsSirenWantedInRace() const {
    const Ref<Race_SO_Base>& race = ActiveRaceVariablesHolder_SO::Instance()->PlayedRace;
    return HasSiren() && race && profile->emergencyLights.activeInModes.Contains(race->GameMode());
}

// A random phase keeps cars that start together from flashing in step.
void CarLightController::SetSiren(bool on) { SetSiren(on, on ? Random::Value() : 0); }
void CarLightController::SetSiren(bool on, float phase) { on ? StartSiren(phase) : StopSiren(); }

void CarLightController::StartSiren(float phase) {
    if (!initialized || !HasSiren()) return;
    const EmergencyLightsSettings& settings = profile->emergencyLights;
    // All is checked before anything changes, so a refused start leaves the lamps as they were.
    // IsSirenLit relies on this when it uses the library unasked.
    if (!settings.sirenShader || !settings.patternLibrary || settings.patternLibrary->IndexOf(settings.pattern) < 0)
        return LogWarning(
            Format("[CarLightController] {0}: profile '{1}' needs the Siren Lamp shader, a pattern library and a "
                   "pattern named '{2}' in it; the siren stays off.",
                   object->name, profile->name, settings.pattern));
    sirenPhase = SteppedPhase(phase, CarLightPatternLibrary_SO::Steps);
    captureDirty = true;
    // A second start while the siren runs only takes the new phase; the lamps already hold their
    // copies.
    if (!std::exchange(sirenOn, true))
        for (const LampMaterialSlot& slot : sirenSlots) {
            if (!slot.Held()) continue;
            // Slots that hold the same material share one copy, so ApplySiren writes to each copy
            // once.
            Ref<Material>& copy = sirenCopies[slot.Held()];
            if (!copy) copy = ReplacedSlots::RuntimeCopy(*slot.Held(), "siren");
            copy->SetShader(settings.sirenShader);
            sirenOriginals.Put(slot, copy);
        }
    ApplySiren();
}

// The originals go back into the slots before the copies are let go. The road light goes too, and
// stays away because RefreshRoadLight does nothing without sirenOn.
void CarLightController::StopSiren() {
    DestroyRoadLight();
    sirenOn = false;
    sirenOriginals.Restore();
    sirenCopies.clear();
}

void CarLightController::ApplySiren() {
    const EmergencyLightsSettings& settings = profile->emergencyLights;
    if (!sirenOn || !settings.patternLibrary) return;
    settings.patternLibrary->PushGlobals();
    // A pattern that is no longer in the library falls back to row 0.
    sirenRow = std::max(settings.patternLibrary->IndexOf(settings.pattern), 0);

    // The arrays have a fixed length; zones beyond it are left out, and _SirenParams.x tells how
    // many entries count.
    const int zones = std::min(sirenZones.Count(), MaxSirenZones);
    std::array<Vector4, MaxSirenZones> lows{}, highs{};
    for (int i = 0; i < zones; ++i) {
        const SirenZone& zone = sirenZones[i];
        // Two opposite corners of the box, with the group in the w of the lower one. A centre of
        // 0.5 and a size of 0.4 give 0.3 and 0.7.
        lows[i] = WithW(zone.center - zone.size / 2, static_cast<float>(zone.group));
        highs[i] = WithW(zone.center + zone.size / 2, 0);
    }
    for (const auto& [source, copy] : sirenCopies) {
        copy->SetArray("_SirenZoneMin", lows);
        copy->SetArray("_SirenZoneMax", highs);
        copy->SetVector("_SirenParams", {static_cast<float>(zones), static_cast<float>(sirenRow), sirenPhase, 0});
        copy->SetVector("_SirenLevels", bloomTier ? Vector4{settings.litLevelBloom, settings.darkLevelBloom, 0, 0}
                                                  : Vector4{settings.litLevel, settings.darkLevel, 0, 0});
    }
    // Comes last, since Build needs the row found above.
    RefreshRoadLight();
}

// May be called while the siren is off: the values are kept, and the ring appears when the siren
// starts. A radius of 0 or less means no ring.
void CarLightController::SetCaptureZone(float radius, bool visible) {
    captureZoneRadius = std::max(radius, 0.f);
    captureZoneVisible = visible;
    captureDirty = true;
    RefreshRoadLight();
}

void CarLightController::RefreshRoadLight() {
    if (!sirenOn || !IsObjectActive()) return DestroyRoadLight();
    const EmergencyLightsSettings& settings = profile->emergencyLights;
    const bool withRing = captureZoneVisible && captureZoneRadius > 0;
    // Without a ring the wedges are shown only if the profile wants a reflection on the road.
    if (!settings.groundMaterial || (!withRing && !settings.roadReflection)) return DestroyRoadLight();
    // Asked after the checks above, so that the flag is used up only when a build follows. Without
    // a change the patch stays as it is.
    if (!std::exchange(captureDirty, false)) return;
    if (!captureZone) {
        const auto glows = GetInChildren<CarLightGlowRenderer>(true);
        // Takes the layer of the car's glows, or of this object if it has none.
        captureZone =
            std::make_shared<CarSirenGroundLight>(carComponentController->transform, (glows ? glows->object : object)->layer);
    }
    captureZone->Build(settings, withRing ? captureZoneRadius : settings.roadReflectionReach, sirenRow, sirenPhase, withRing);
}

void CarLightController::DestroyRoadLight() {
    if (captureZone) std::exchange(captureZone, {})->Destroy();
    // With the patch gone, the next refresh must build it anew even if no setting has changed.
    captureDirty = true;
}
