// What simulated cars cost, against the physics library's own ray-cast cars.
#include <btBulletDynamicsCommon.h>

#include "engine/app/loop.h"
#include "engine/assets/asset.h"
#include "engine/objects/scene.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "measure.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/inputs.h"

namespace {

constexpr double kSecond = 1;  // of simulated time, for each call that is measured

// A grid with eight cars to a row, 400 apart both ways. The division car / 8 is of integers and
// gives the row: car 9 stands at x 400, z 400.
Vector3 PlaceOf(int car) { return {static_cast<float>(car % 8) * 400, 0.05f, static_cast<float>(car / 8) * 400}; }

// Cars that drive in circles, each on its own ground.
class OurCars {
public:
    explicit OurCars(int count) {
        // Each frame then lasts one physics step, which is what Drive counts on when it adds up
        // the time.
        Clocks::DriveByHand(Time::PhysicsDelta());
        Scenes::SetActive(Scenes::Create("Cars"));
        SceneObject::Make("Ground")->Add<GroundCollider>()->material = Assets::Load<PhysicsMaterial>("AsphaltGround");
        for (int i = 0; i < count; ++i) {
            // Cloned inactive, so that the car is already at its place when it becomes active.
            Ref<SceneObject> car = CloneInactive(Assets::Load<SceneObject>("TrackCoupe"));
            car->transform->SetPosition(PlaceOf(i));
            car->SetActive(true);
            inputs.push_back(car->Get<Torvex_CarController>()->Inputs());
        }
        // Ten simulated seconds pass first, so that the drop onto the ground and the start from
        // rest are not measured.
        for (int i = 0; i < 10; ++i) Drive();
    }
    ~OurCars() {
        Scenes::EndAll();
        Loop::RunFrame();
    }
    void Drive() {
        // One shared set of inputs serves all the cars, and is handed over once for each simulated
        // second, not in each frame.
        for (const Ref<Torvex_Input>& input : inputs) input->OverrideInputs(driver);
        for (double passed = 0; passed < kSecond; passed += Time::PhysicsDelta()) Loop::RunFrame();
    }

private:
    List<Ref<Torvex_Input>> inputs;
    Ref<Torvex_Inputs> driver = New<Torvex_Inputs>(0.5f, 0, 0.4f, 0, 0, 0, Vector2());
};

// The same with the library's cars, in a world of its own kind.
class LibraryCars {
public:
    // Builds the same number of cars at the same places. They share one hull shape, while each has
    // its own body, ray caster and vehicle.
    explicit LibraryCars(int count) : dispatcher(&configuration), world(&dispatcher, &broadphase, &solver, &configuration) {
        world.setGravity({0, -9.81f, 0});
        ground.setCollisionShape(&plane);
        world.addCollisionObject(&ground);
        // The box sits 0.4 above the body's origin, which is its centre of mass, so the cars are
        // less apt to tip over.
        hull.addChildShape(btTransform(btQuaternion::getIdentity(), {0, 0.4f, 0}), &box);
        btVector3 inertia;
        hull.calculateLocalInertia(1500, inertia);
        for (int i = 0; i < count; ++i) {
            auto& body = bodies.emplace_back(std::make_unique<btRigidBody>(1500, nullptr, &hull, inertia));
            const Vector3 place = PlaceOf(i);
            body->setWorldTransform(btTransform(btQuaternion::getIdentity(), {place.x, 0.6f, place.z}));
            // A body that fell asleep would be skipped by the solver and make the library look
            // cheaper than it is.
            body->setActivationState(DISABLE_DEACTIVATION);
            world.addRigidBody(body.get());
            casters.push_back(std::make_unique<btDefaultVehicleRaycaster>(&world));
            auto& car = cars.emplace_back(std::make_unique<btRaycastVehicle>(tuning, body.get(), casters.back().get()));
            // The axes by index: x is right, y is up, z is forward.
            car->setCoordinateSystem(0, 1, 2);
            // Wheels 0 and 1 are the front pair, 2 and 3 the rear; odd ones have positive x. Wheel
            // 3 is at x 0.75, z -1.275. Drive relies on this order when it steers 0 and 1 and
            // powers 2 and 3.
            for (int wheel = 0; wheel < 4; ++wheel)
                car->addWheel({wheel % 2 ? 0.75f : -0.75f, 0.1f, wheel < 2 ? 1.275f : -1.275f}, {0, -1, 0}, {-1, 0, 0}, 0.3f,
                              0.33f, tuning, wheel < 2);
            world.addVehicle(car.get());
        }
        for (int i = 0; i < 10; ++i) Drive();
    }
    // The world holds plain pointers and is destroyed after the vectors, which are declared below
    // it. So everything is taken out before its owner frees it.
    ~LibraryCars() {
        for (auto& car : cars) world.removeVehicle(car.get());
        for (auto& body : bodies) world.removeRigidBody(body.get());
        world.removeCollisionObject(&ground);
    }
    void Drive() {
        for (double passed = 0; passed < kSecond; passed += Time::PhysicsDelta()) {
            for (auto& car : cars) {
                for (int wheel : {2, 3}) car->applyEngineForce(1500, wheel);
                for (int wheel : {0, 1}) car->setSteeringValue(0.05f, wheel);
            }
            // With 0 substeps the library takes exactly one step of the given length, instead of
            // splitting the time into its own fixed steps.
            world.stepSimulation(Time::PhysicsDelta(), 0);
        }
    }

private:
    // Members are built in the order in which they stand here, so the four parts that the world's
    // constructor is given must stay above it.
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher;
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world;
    btStaticPlaneShape plane{{0, 1, 0}, 0};
    btCollisionObject ground;
    btBoxShape box{{0.9f, 0.45f, 2.2f}};
    btCompoundShape hull;
    btRaycastVehicle::btVehicleTuning tuning;
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    std::vector<std::unique_ptr<btDefaultVehicleRaycaster>> casters;
    std::vector<std::unique_ptr<btRaycastVehicle>> cars;
};

MEASURE("cars-8") {
    double ours, theirs;
    {
        // The block ends our cars before the library's are built, so that the two are never
        // simulated together.
        OurCars cars(8);
        ours = SecondsOf([&] { cars.Drive(); });
    }
    {
        LibraryCars cars(8);
        theirs = SecondsOf([&] { cars.Drive(); });
    }
    // Above 1 when ours cost more: 6 ms against 3 ms gives 2.
    return {ours * 1000, "ms for a second of driving", ours / theirs, "the library's own cars"};
}

MEASURE("cars-40") {
    OurCars cars(40);
    // A simulated second that takes 0.02 s to compute gives 50.
    return {kSecond / SecondsOf([&] { cars.Drive(); }), "times real time"};
}

}  // namespace
