/*
 * Hooks into car spawning to give a car its physics before it is activated. A role, found from the
 * player type and the kind of race, picks the config switch that must be on and whether upgrades
 * count. The car's profile, the settings and the upgrade levels are then resolved into a spec,
 * which goes to the applier. Player cars also get steering weight and contact anti-roll.
 */
#include "vehicle_bridge/physics/physics_game_hook.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/performance/physics_resolver.h"
#include "cars/performance/physics_settings.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "vehicle/core/car_controller.h"
#include "vehicle_bridge/assists/dynamic_steering.h"
#include "vehicle_bridge/assists/steering_weight.h"
#include "vehicle_bridge/physics/behavior_baseline.h"
#include "vehicle_bridge/physics/physics_applier.h"
#include "vehicle_bridge/physics/physics_runtime_config.h"
#include "vehicle_bridge/proxy/ai_proxy.h"

DESCRIBE(CarPhysicsRuntimeConfig_SO) {
    FIELD(enabledForPlayer);
    FIELD(enabledForRival);
    FIELD(enabledForPolice);
    FIELD(applyBaselineToRival);
    FIELD(settings);
    FIELD(behaviorBaseline);
}

namespace {

const AtStart registerPhysicsHook(StartMoment::ResetStatics, &CarPhysicsGameHook::Register);

struct PhysicsRole {
    // A pointer to one of the config's switches, so the role can be chosen before the config is
    // loaded.
    bool CarPhysicsRuntimeConfig_SO::*enabled;
    bool stock;  // its upgrades do not count
};

std::optional<PhysicsRole> RoleOf(const SceneObject& car, CarPlayerType playerType) {
    using Config = CarPhysicsRuntimeConfig_SO;
    if (playerType == CarPlayerType::PLAYER) return PhysicsRole{&Config::enabledForPlayer, false};
    if (playerType != CarPlayerType::AI) return std::nullopt;
    // Asked before the race checks, so such a car counts as police even in a rival race.
    if (CarPhysicsGameHook::IsLatePolice(car)) return PhysicsRole{&Config::enabledForPolice, true};
    // The race queries may be unset, which counts as no.
    const bool rivalRace = CarPhysicsGameHook::IsRivalRace && CarPhysicsGameHook::IsRivalRace();
    const bool policeRace = CarPhysicsGameHook::IsPoliceRace && CarPhysicsGameHook::IsPoliceRace();
    if (!rivalRace && !policeRace) return std::nullopt;
    // If both races hold, the rival switch decides, yet the car still runs without upgrades
    // because policeRace makes it stock.
    return PhysicsRole{rivalRace ? &Config::enabledForRival : &Config::enabledForPolice, policeRace};
}

void ApplyToPlayer(SceneObject& car, const CarPhysicsSpec& spec, const Ref<CarBehaviorBaseline_SO>& baseline) {
    CarPhysicsApplier::ApplyBeforeActivation(car, spec, baseline);
    for (const auto& steering : car.GetAllInChildren<Torvex_DynamicAxleSteerAngle>(true)) steering->contactAntiRollEnabled = true;
    SteeringWeightTuning::ConfigureBeforeActivation(car, *spec.Steering, baseline);
}

}  // namespace

void CarPhysicsGameHook::Register() { CarPhysicsHook::BeforeActivation = &ApplyBeforeActivation; }

bool CarPhysicsGameHook::IsLatePolice(const SceneObject& car) {
    const Ref<CarComponentController> parts = car.Get<CarComponentController>();
    // A car without the component controller, or without the proxy, is simply not late police.
    const Ref<AIDravikProxyController> proxy = parts ? parts->GetCarComponent<AIDravikProxyController>() : nullptr;
    return proxy && proxy->IsLatePolice;
}

void CarPhysicsGameHook::ApplyBeforeActivation(const Ref<SceneObject>& car, const Ref<CarDatabase_SO>& database,
                                               CarPlayerType playerType) {
    // Stands before the early return, so it holds for every car that is not the player's, even one
    // that gets no physics here.
    if (playerType != CarPlayerType::PLAYER) car->Get<Torvex_CarController>()->neverAutoRegister = true;
    const std::optional<PhysicsRole> role = RoleOf(*car, playerType);
    const Ref<CarPhysicsRuntimeConfig_SO> config = CarPhysicsRuntimeConfig_SO::Load();
    // Without a role, a config or the role's switch, the car keeps its prefab physics, and nothing
    // is logged.
    if (!role || !config || !((*config).*role->enabled)) return;

    const auto& profile = database->carModelSO->performanceProfile;
    if (!profile)
        return LogError("[CarPhysicsGameHook] " + database->CarName() +
                        " modelinin performans profili yok; araç prefab fiziğiyle başlıyor.");
    const CarUpgradeLevels levels =
        role->stock ? CarUpgradeLevels::Stock() : CarUpgradeLevels::From(database->carUpgradeVariablesHolder);
    const CarPhysicsSpec spec = CarPhysicsResolver::Resolve(profile, CarPhysicsMode::Current, config->settings, levels);
    // The player's car is always handed the baseline. Other cars, police included, get it only if
    // applyBaselineToRival is on.
    if (playerType == CarPlayerType::PLAYER) ApplyToPlayer(*car, spec, config->behaviorBaseline);
    else CarPhysicsApplier::ApplyBeforeActivation(*car, spec, config->applyBaselineToRival ? config->behaviorBaseline : nullptr);
}
