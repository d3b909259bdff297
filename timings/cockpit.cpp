#include "cars/catalogue/driver_characters.h"
#include "engine/animation/humanoid_rig.h"
#include "engine/app/loop.h"
#include "engine/objects/scene.h"
#include "engine/render/mesh.h"
#include "engine/time/clock.h"
#include "measure.h"
#include "models/driving_position.h"
#include "presentation/driver/rig/player_driver_ik.h"

namespace {

// What the first look from a car's seat has to make. Most of it comes from the user's cache the next time.
MEASURE("cockpit-first-look") {
    Assets::Load<SceneObject>("HauldenCar");
    return {ProcessorMsOf([] {
                for (const char* mesh : {"HauldenCar Roof Lining", "HauldenCar Cabin"}) Assets::Load<Mesh>(mesh)->VertexCount();
            }),
            "ms"};
}

// A frame with nothing but a driver who steers from lock to lock, and the same while his rig rests, as it does from afar.
MEASURE("driver-arms") {
    const Ref<Scene> scene = Scenes::Create("Driver");
    Scenes::SetActive(scene);
    Transform* wheel = Clone(Assets::Load<SceneObject>("Steering Wheel"))->transform;
    wheel->SetPose(DrivingPosition::SteeringWheel().position, DrivingPosition::SteeringWheel().rotation);
    const std::string address = Assets::Load<DriverCharacter_SO>("Driver Volt")->playerPrefabRef;
    PlayerDriverIK& driver = *Clone(Assets::Load<SceneObject>(address))->Get<PlayerDriverIK>();
    driver.Bind(wheel, DrivingPosition::RightGrip().Mirrored(), DrivingPosition::RightGrip());
    const auto frame = [&] {
        driver.AngleOverride = 270 * std::sin(static_cast<float>(Time::Now()));
        Loop::RunFrame();
    };
    const double solved = SecondsOf(frame);
    driver.Get<HumanoidRig>()->SetEnabled(false);
    const double resting = SecondsOf(frame);
    Scenes::Unload(scene);
    return {solved * 1e6, Format("µs, and {0:F1} at rest", resting * 1e6)};
}

}  // namespace
