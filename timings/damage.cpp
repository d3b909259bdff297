// What dents cost.
#include "vehicle/damage_fx/damage/damage.h"

#include "engine/app/loop.h"
#include "measure.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/deformation/budget.h"

namespace {

// Times one frame by itself. SecondsOf would average over many calls, and here the frames after a
// hit differ from one another.
double MillisecondsOfFrame() {
    const auto began = std::chrono::steady_clock::now();
    Loop::RunFrame();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count();
}

// Eight soft cars are hit every second, so that all of them want to be solved all the time. Each frame is one physics step.
MEASURE("soft-bodies") {
    Clocks::DriveByHand(Time::PhysicsDelta());
    Scenes::SetActive(Scenes::Create("Pile-up"));
    Torvex_Shared::TorvexSettings()->verboseLog = false;
    SceneObject::Make("Ground")->Add<GroundCollider>();
    List<Ref<Torvex_CarController>> cars;
    for (int i = 0; i < 8; ++i) {
        const Ref<SceneObject> car = CloneInactive(Assets::Load<SceneObject>("CrashCoupe"));
        car->transform->SetPosition({static_cast<float>(i) * 10, 0.05f, 0});
        car->SetActive(true);
        cars.push_back(car->Get<Torvex_CarController>());
    }
    // A second of simulated time for the cars to come to rest on the ground before the first hit.
    for (int step = 0; step < 50; ++step) Loop::RunFrame();

    std::vector<double> steps;
    for (int second = 0; second < 10; ++second) {
        for (const Ref<Torvex_CarController>& car : cars) {
            // The hits change sides each second: x is -0.8 in second 0 and 0.8 in second 1, with
            // the direction pointing inwards and back. The place is turned from the car's space
            // into the world's, the direction is not.
            const float side = second % 2 ? 1 : -1;
            car->Damage()->contactPoint = {car->transform->ToWorld({0.8f * side, 0.6f, 2}), {-side, 0, -1}};
            car->Damage()->DamageMesh(3);
        }
        for (int step = 0; step < 50; ++step) steps.push_back(MillisecondsOfFrame());
    }
    std::ranges::sort(steps);
    // Ten seconds of 50 steps give 500 times, of which this is number 250 counted from 0. A few
    // slow frames hardly move it.
    const double median = steps[steps.size() / 2];
    Scenes::EndAll();
    Loop::RunFrame();
    // A ratio of 1.5 means that the median step takes half as much again as the budget.
    return {median, "ms a physics step", median / Torvex_DeformationBudget::EffectiveBudgetMs(), "its budget"};
}

}  // namespace
