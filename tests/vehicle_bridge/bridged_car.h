// One of the game's cars on flat asphalt without end, with the bridge's parts and no race around it.
#pragma once

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/spawning/car_database_holder.h"
#include "engine/input/device.h"
#include "engine/physics/physics.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/engine_test.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/runtime_settings.h"
#include "vehicle_bridge/assists/dynamic_steering.h"
#include "vehicle_bridge/assists/start_speed_sync.h"
#include "vehicle_bridge/parts/layer_and_tag.h"
#include "vehicle_bridge/parts/lod_controller.h"
#include "vehicle_bridge/physics/physics_game_hook.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/player_proxy.h"

// The order is Build, then AddPart for what a test needs, then Wake; Drive does all three and
// brings the car up to speed. The references below are empty until Build has run, and a second
// Build points them at the new car without destroying the old one.
class BridgedCarTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // This holder is shared by all tests in the process, so TearDown has to set it back.
        GlobalVariablesHolder_SO::Instance()->IsRaceScene = true;
        SceneObject::Make("Ground")->Add<GroundCollider>()->material = Assets::Load<PhysicsMaterial>("AsphaltGround");
    }
    void TearDown() override {
        // Lets go of each control that a test moved, since the devices outlive the test. The
        // exchange empties the set while the loop walks its old content. The frame after it lets
        // the release be read while the car still exists.
        for (const std::string& control : std::exchange(moved, {})) InputDevices::Move(control, 0.f);
        RunFrames(1);
        EngineTest::TearDown();
        GlobalVariablesHolder_SO::Instance()->IsRaceScene = false;
        Torvex_RuntimeSettings::Clear();
    }

    // Still inactive, so that a test can add parts. Those of its template that need a race are gone.
    template <class Proxy = PlayerDravikProxyController>
    Ref<Proxy> Build(const std::string& name = "Tessen", Vector3 position = {}) {
        definition = Assets::Load<CarDatabase_SO>(name);
        object = CloneInactive(Assets::Load<SceneObject>(name + "Car"));
        object->transform->SetPosition(position);
        object->Get<CarDatabaseHolder>()->CarDatabaseSO = definition;
        // It has to be gone at once, before the search below goes through the parts.
        DestroyNow(object->Get<CarCustomizationManager>());
        // With true the search also finds inactive parts, and on this clone they all are.
        for (const Ref<ICarComponent>& part : object->GetAllInChildren<ICarComponent>(true)) {
            if (part.As<CarDatabaseHolder>() || part.As<CarLayerAndTagController>() || part.As<LODController>())
                object->Get<CarComponentController>()->RegisterComponent(part);
            else DestroyNow(part.As<Object>());
        }
        car = object->Get<Torvex_CarController>();
        body = object->Get<RigidBody>();
        const Ref<Proxy> made = AddPart<Proxy>();
        proxy = made;
        // The proxy and the test share one new holder, so a test reads the values that the proxy
        // works with, and nothing is left over from another car.
        proxy->activeCarDravikVariablesHolderSo = variables = New<ActiveCarDravikVariablesHolder_SO>();
        return made;
    }
    template <class Part>
    Ref<Part> AddPart() {
        const Ref<Part> part = object->Add<Part>();
        object->Get<CarComponentController>()->RegisterComponent(part);
        return part;
    }
    void Wake() {
        // The physics are set up for a player or an AI car while the object is still inactive, so
        // the proxy must have been added by then.
        CarPhysicsGameHook::ApplyBeforeActivation(object, definition,
                                                  proxy->isPlayer() ? CarPlayerType::PLAYER : CarPlayerType::AI);
        object->SetActive(true);
        // Time for the car to settle on its wheels before anything is measured.
        RunSeconds(0.5);
    }

    // The player's car as a race has it, straight ahead at that speed with the throttle held.
    void Drive(const std::string& name, float kmh, Vector3 position = {}) {
        Build(name, position);
        AddPart<Torvex_DynamicAxleSteerAngle>();
        Wake();
        Move("<Keyboard>/w", 1);
        // From km/h to m/s: 250 becomes 69.4.
        body->SetVelocity({0, 0, kmh / 3.6f});
        // The body alone has been given its speed. Without this the wheels would stand still and
        // the gear would be too low, and both would brake the car.
        Torvex_StartSpeedSync::MatchWheelsAndGear(car, kmh);
        RunSeconds(0.5);
    }
    // Each control moved this way is remembered for TearDown. One moved through InputDevices
    // directly would stay pressed in the next test.
    void Move(const std::string& control, float to) {
        InputDevices::Move(control, to);
        moved.insert(control);
    }
    // Afterwards the control goes to 0, not back to where it was before.
    void Hold(const std::string& control, double seconds, float to = 1) {
        Move(control, to);
        RunSeconds(seconds);
        Move(control, 0);
    }

    Vector3 Position() const { return object->transform->Position(); }
    // Brought into the range around zero: 350 degrees reads as -10, so a turn to the left is
    // negative.
    float Heading() const { return DeltaAngle(0, object->transform->Rotation().EulerAngles().y); }  // degrees to the right
    // The angle between where the car goes and where it points. It says little near standstill,
    // where the velocity has no steady direction.
    float SlipAngle() const { return Angle(body->Velocity().Flat(), object->transform->Forward().Flat()); }

    Ref<CarDatabase_SO> definition;
    Ref<SceneObject> object;
    Ref<Torvex_CarController> car;
    Ref<RigidBody> body;
    Ref<DravikProxyControllerBase> proxy;
    Ref<ActiveCarDravikVariablesHolder_SO> variables;

private:
    std::set<std::string> moved;
};
