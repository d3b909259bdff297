#include "presentation/impacts/tyre_effects_quality.h"

#include "career/active_race/active_race_variables_holder.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/color_managers.h"
#include "engine/particles/particle_system.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_type.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/effects/particles.h"
#include "vehicle/effects/skidmarks.h"
#include "vehicle/effects/wheel_slip_particles.h"
#include "vehicle_bridge/proxy/player_proxy.h"

DESCRIBE(TyreEffectsQuality) {}

void TyreEffectsQuality::Update() {
    const Ref<Torvex_Particles>& particles = carComponentController->Get<Torvex_CarController>()->Particles();
    if (!particles) return;
    const Applied wanted{GlobalVariablesHolder_SO::Instance()->ActiveSettingsType().Get(),
                         ActiveRaceVariablesHolder_SO::Instance()->isRaceStarted->Value, particles->wheelParticles.size()};
    if (wanted.level && std::exchange(applied, wanted) != wanted) Apply(*wanted.level, wanted.isRacing);
}

void TyreEffectsQuality::Apply(const SettingsType_SO& level, bool isRacing) {
    constexpr int kAsphalt = 0;  // there rubber smokes; other grounds give dust
    using Rate = float SettingsType_SO::*;
    constexpr Rate kRates[2][2] = {
        {&SettingsType_SO::preRaceEmissionRateOverTimeForAI, &SettingsType_SO::raceEmissionRateOverTimeForAI},
        {&SettingsType_SO::preRaceEmissionRateOverTimeForPlayer, &SettingsType_SO::raceEmissionRateOverTimeForPlayer}};
    constexpr Rate kRatesOverDistance[2][2] = {
        {&SettingsType_SO::preRaceEmissionRateOverTimeDistanceForAI, &SettingsType_SO::raceEmissionRateOverTimeDistanceForAI},
        {&SettingsType_SO::preRaceEmissionRateOverTimeDistanceForPlayer,
         &SettingsType_SO::raceEmissionRateOverTimeDistanceForPlayer}};
    const bool isPlayer{carComponentController->GetCarComponent<PlayerDravikProxyController>()};
    const Ref<CarCustomizationManager> looks = carComponentController->Get<CarCustomizationManager>();
    const auto garageSmoke = looks ? looks->smokeColor.As<SetColorToParticleCustomizationApplyManager>() : nullptr;

    for (const Torvex_Particles::WheelParticles& wheel : carComponentController->Get<Torvex_CarController>()->Particles()->wheelParticles)
        for (int ground = 0; ground < wheel.allWheelParticles.Count(); ++ground) {
            const Ref<Torvex_WheelSlipParticles>& slip = wheel.allWheelParticles[ground];
            ParticleSystem* particles = slip ? slip->WheelParticles() : nullptr;
            if (!particles) continue;
            if (ground != kAsphalt) {
                particles->rateMultiplier = static_cast<float>(level.groundMaxParticleCountPercentage) / 100;
                continue;
            }
            slip->maxEmissionRate = level.*kRates[isPlayer][isRacing];
            slip->minEmissionRate = slip->maxEmissionRate / 10;
            particles->rateOverDistance = level.*kRatesOverDistance[isPlayer][isRacing];
            particles->maxParticles = isRacing ? level.smokeRaceMaxParticles : level.smokePreRaceMaxParticles;
            slip->maxContactEmissionRate = static_cast<float>(level.smokeEmissionRate);
            slip->minContactEmissionRate = slip->maxContactEmissionRate * 0.4f;
            if (garageSmoke && !garageSmoke->particleSystems.empty())
                slip->SetSmokeColor(garageSmoke->particleSystems[0]->startColor.At(0).WithAlpha(slip->SmokeColor().a));
        }
    if (isPlayer) Torvex_SkidmarksManager::Instance()->SetEnabled(level.skidmarksOn);
}
