/*
 * Measures what cars can do by driving them in the running physics: sprint times, top speed,
 * cornering and braking distance. Measure fills a table entry by calling RunSprint, RunCircle and
 * RunStop for each upgrade level. Each run builds its own TestCar, lets it settle, works its
 * pedals and reads its speed after every physics step, and the car is destroyed when the run ends.
 * The cars need ground under them, which LayAsphalt provides.
 */
#include "car_tools/proving_ground.h"

#include "cars/catalogue/car_model.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/performance/physics_resolver.h"
#include "cars/performance/physics_settings.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_material.h"
#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/inputs.h"
#include "vehicle_bridge/physics/behavior_baseline.h"
#include "vehicle_bridge/physics/physics_applier.h"
#include "vehicle_bridge/physics/physics_runtime_config.h"

namespace {

constexpr float kKmhPerMps = 3.6f;
// Bounds the loops that wait for a speed, so a car that never gets there cannot hold up the
// measuring.
constexpr float kLongestRun = 150;  // s

// A car with nothing of the game in it, for as long as a run lasts.
class TestCar {
public:
    TestCar(const CarModel_SO& model, CarUpgradeLevels levels)
        : object(CloneInactive(Assets::Load<SceneObject>(model.assetReference))) {
        const Ref<CarPhysicsRuntimeConfig_SO> config = CarPhysicsRuntimeConfig_SO::Load();
        const CarPhysicsSpec spec =
            CarPhysicsResolver::Resolve(model.performanceProfile, CarPhysicsMode::Current, config->settings, levels);
        // The object is still inactive here, so its components first wake with the resolved
        // physics. Activating it has to stay the last step.
        CarPhysicsApplier::ApplyBeforeActivation(*object, spec, config->behaviorBaseline);
        DestroyNow(object->Get<CarCustomizationManager>());
        object->SetActive(true);
    }
    TestCar(const TestCar&) = delete;
    ~TestCar() { DestroyNow(object); }

    // Without the vertical part, so bouncing on the springs does not count as speed.
    Vector3 Velocity() const { return body->Velocity().Flat(); }
    float Kmh() const { return Velocity().Length() * kKmhPerMps; }

    // On its springs; from then on the pedals count.
    Task<> Settle() {
        co_await Seconds(1);
        // The car is handed this very object, so later changes to the fields of pedals steer it.
        object->Get<Torvex_CarController>()->Inputs()->OverrideInputs(pedals);
    }

    // Seconds that it takes, told finer than a step; 0 when it gets no faster before.
    Task<float> Reach(float kmh) {
        constexpr float kPatience = 3, kLeastGain = 0.15f;  // s, km/h
        pedals->throttleInput = 1;
        float best = Kmh(), bestAt = 0;
        // Gives up after 3 s without a real gain, or after the longest run. The throttle stays
        // fully open when the function returns.
        for (float time = 0; time - bestAt < kPatience && time < kLongestRun; time += Time::PhysicsDelta()) {
            const float before = Kmh();
            co_await PhysicsStep();
            // time is still the start of the step here. From 99 to 101 km/h in a step of 0.02 s,
            // 100 lies halfway, so 0.01 s is added.
            if (Kmh() >= kmh) co_return time + InverseLerp(before, Kmh(), kmh) * Time::PhysicsDelta();
            // best moves only once the gain exceeds kLeastGain, so slow creeping adds up until it
            // counts, while small ups and downs do not prolong the wait.
            if (Kmh() > best + kLeastGain) best = Kmh(), bestAt = time;
        }
        co_return 0;
    }

    // Must be declared before body, whose initialiser uses it.
    const Ref<SceneObject> object;
    const Ref<RigidBody> body = object->Get<RigidBody>();
    const Ref<Torvex_Inputs> pedals = New<Torvex_Inputs>();
};

// Raises one upgrade line and leaves the others at their defaults, so that a measurement shows the
// effect of that line alone.
CarUpgradeLevels Only(CarUpgradeType line, size_t level) {
    CarUpgradeLevels levels;
    levels[line] = static_cast<float>(level);
    return levels;
}

}  // namespace

void ProvingGround::LayAsphalt() {
    SceneObject::Make("Asphalt")->Add<GroundCollider>()->material = Assets::Load<PhysicsMaterial>("AsphaltGround");
}

Task<ProvingGround::Sprint> ProvingGround::RunSprint(Ref<CarModel_SO> model, CarUpgradeLevels levels, float untilKmh) {
    constexpr int kSteadySteps = 50;  // over which the limiter's ups and downs even out
    TestCar car(*model, levels);
    co_await car.Settle();
    Sprint sprint;
    sprint.zeroTo100 = co_await car.Reach(100);
    // The clock starts anew with the car already rolling from the first sprint, so this is the
    // time from 100 to 200 alone.
    if (untilKmh > 100) sprint.hundredTo200 = co_await car.Reach(200);
    if (untilKmh <= 200) co_return sprint;
    // The time is of no interest; this only brings the car to untilKmh or to the point where it
    // stops gaining. The throttle stays open for the average that follows.
    co_await car.Reach(untilKmh);
    for (int step = 0; step < kSteadySteps; ++step) {
        co_await PhysicsStep();
        sprint.topSpeedKmh += car.Kmh() / kSteadySteps;
    }
    co_return sprint;
}

Task<float> ProvingGround::RunCircle(Ref<CarModel_SO> model, CarUpgradeLevels levels) {
    constexpr float kKmh = 90, kToFullLock = 16;  // s
    TestCar car(*model, levels);
    co_await car.Settle();
    co_await car.Reach(kKmh);
    const auto stepsOfASecond = static_cast<size_t>(RoundToInt(1 / Time::PhysicsDelta()));
    std::vector<float> gained{0};  // sideways m/s, summed up to each step
    float most = 0;
    for (float time = 0; time < kToFullLock; time += Time::PhysicsDelta()) {
        car.pedals->steerInput = time / kToFullLock;
        // Holds the speed near 90 km/h with at most half throttle: 0.5 at 80 or below, 0.25 at 85,
        // and 0 from 90 on.
        car.pedals->throttleInput = Clamp01((kKmh - car.Kmh()) / 10) * 0.5f;
        const Vector3 before = car.Velocity();
        co_await PhysicsStep();
        // The upward part of the cross product is the change of velocity at right angles to the
        // direction of travel; speeding up or slowing down adds nothing.
        gained.push_back(gained.back() + Cross(before.Normalized(), car.Velocity() - before).y);
        // The difference of two sums one second apart is the sideways speed gained in that second,
        // which equals the mean acceleration in m/s². With steps of 0.02 s it spans 50 steps,
        // which smooths out single jolts.
        if (gained.size() > stepsOfASecond) most = std::max(most, gained.back() - gained[gained.size() - 1 - stepsOfASecond]);
    }
    co_return most / CarPhysicsResolver::Gravity;
}

Task<float> ProvingGround::RunStop(Ref<CarModel_SO> model, CarUpgradeLevels levels) {
    constexpr float kFromKmh = 100, kAtRestKmh = 3;
    TestCar car(*model, levels);
    co_await car.Settle();
    co_await car.Reach(kFromKmh + 15);  // the brakes are fully on before the measuring begins
    car.pedals->throttleInput = 0;
    car.pedals->brakeInput = 1;
    float metres = 0;
    for (float time = 0; car.Kmh() > kAtRestKmh && time < kLongestRun; time += Time::PhysicsDelta()) {
        const float before = car.Kmh();
        co_await PhysicsStep();
        // The share of the step that lies below 100 km/h. From 102 to 98 it is 0.5; a step that
        // ends at 100 or above counts 0, and one that begins at or below 100 counts whole.
        const float counted = before <= kFromKmh ? 1 : InverseLerp(car.Kmh(), before, kFromKmh) * (car.Kmh() < kFromKmh);
        // Uses the speed after the step: 90 km/h is 25 m/s, so a whole step of 0.02 s adds 0.5 m.
        metres += counted * car.Kmh() / kKmhPerMps * Time::PhysicsDelta();
    }
    co_return metres;
}

Task<CarStatTable_SO::Entry> ProvingGround::Measure(Ref<CarModel_SO> model) {
    constexpr size_t kLevels = CarStatTable_SO::LevelCount;
    CarStatTable_SO::Entry entry{model->performanceProfile};
    for (size_t level = 0; level < kLevels; ++level) {
        const Sprint far = co_await RunSprint(model, Only(CarUpgradeType::TopSpeed, level));
        entry.topSpeedKmh[level] = far.topSpeedKmh;
        entry.zeroTo100ByTopSpeed[level] = far.zeroTo100;
        entry.hundredTo200ByTopSpeed[level] = far.hundredTo200;
        // At level 0 neither line is raised, so the long run serves for both and a second sprint
        // is saved.
        Sprint quick = far;
        // Ending at 200 skips the search for the top speed, which is taken from the other line.
        if (level > 0) quick = co_await RunSprint(model, Only(CarUpgradeType::Acceleration, level), 200);
        entry.zeroTo100ByAcceleration[level] = quick.zeroTo100;
        entry.hundredTo200ByAcceleration[level] = quick.hundredTo200;
        entry.handlingG[level] = co_await RunCircle(model, Only(CarUpgradeType::Handling, level));
        entry.brakeMeters[level] = co_await RunStop(model, Only(CarUpgradeType::Brakes, level));
    }
    // Stops at 100, since only the first sprint time is wanted from the highest handling level.
    entry.zeroTo100AtMaxHandling = (co_await RunSprint(model, Only(CarUpgradeType::Handling, kLevels - 1), 100)).zeroTo100;
    co_return entry;
}
