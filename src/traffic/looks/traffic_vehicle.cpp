/*
 * Builds the template of one kind of traffic vehicle. Make starts from the common base and passes
 * it through three steps, which set its collider, mass and sensors, then its body meshes, lamps
 * and paints, and last its wheels. All three take their measures from the same shape, so that
 * hitbox, picture and wheels agree.
 */
#include "traffic/looks/traffic_vehicle.h"

#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "traffic/car/traffic_car.h"
#include "traffic/car/traffic_engine_sound_profile.h"
#include "traffic/looks/traffic_car_visual_grounder.h"
#include "traffic/looks/traffic_car_visuals.h"
#include "vehicle_bridge/extras/traffic_car_paint.h"

DESCRIBE(TrafficPaints) { FIELD(colors); }

DESCRIBE(TrafficVehicle) {
    FIELD(shape);
    FIELD(mass);
    FIELD(paints);
    FIELD(sound);
}

Ref<Object> TrafficVehicle::Make() {
    // Two stations are the least that enclose a body, and the first and last axle carry the wheels
    // that move; the steps below read both ends unchecked.
    if (shape.stations.Count() < 2 || shape.axles.Count() < 2 || !paints || paints->colors.empty())
        throw ContentError(name + ": a vehicle needs two stations, two axles and a paint");
    const Ref<SceneObject> root =
        MakeContent(Json::MakeObject({{"template", "TrafficCarBase"}, {"name", name}}), name).As<SceneObject>();
    FitPhysics(*root);
    FitBody(*root);
    FitWheels(*root);
    return root;
}

void TrafficVehicle::FitPhysics(SceneObject& root) const {
    const Bounds size = shape.Size();
    root.Get<BoxCollider>()->SetCenter(size.center);
    root.Get<BoxCollider>()->SetSize(size.Size());
    root.Get<RigidBody>()->SetMass(mass);
    root.Get<RigidBody>()->SetCenterOfMass({0, shape.wheelRadius * 1.5f, 0});  // low, so that wrecks slide and seldom tip over
    root.transform->Find("Sensor")->SetLocalPosition({0, 0.6f, size.High().z});
    root.transform->Find("Rear Trigger")->SetLocalPosition({0, 0, size.Low().z});

    // Others take its size from its wheels and these margins.
    const Ref<TrafficCar> car = root.Get<TrafficCar>();
    // The margins are what the wheels leave over. With a box 1.8 m wide and 4.2 m long, wheels 0.8
    // m off the middle and axles at 1.3 and -1.3, they are 0.2 and 1.6 m.
    car->vehicleWidthBodyMargin = size.Size().x - 2 * shape.WheelOffset();
    car->vehicleLengthOverhangMargin = size.Size().z - (shape.axles.front() - shape.axles.back());
    car->engineSoundProfile = sound;
}

void TrafficVehicle::FitBody(SceneObject& root) const {
    const Transform& body = *root.transform->Find("Visual/Body");
    body.Find("Near")->Get<MeshFilter>()->SetSharedMesh(shape.MakeBody(VehicleDetail::Near));
    body.Find("Far")->Get<MeshFilter>()->SetSharedMesh(shape.MakeBody(VehicleDetail::Far));
    body.Find("Tiny")->Get<MeshFilter>()->SetSharedMesh(shape.MakeBody(VehicleDetail::Tiny));

    const Bounds size = shape.Size();
    root.transform->Find("Visual/ShadowPlane")->SetLocalScale(size.Size().Flat() + Vector3::One());
    body.Find("Glows/Road Pool")->SetLocalPosition({0, 0, size.High().z});
    const Vector3 head{shape.width / 2 - 0.28f, shape.headLamps, size.High().z}, tail{head.x, shape.tailLamps, size.Low().z};
    const Vector3 toCorner{0.2f, 0.08f, 0};
    // Places are given for the right side and mirrored in x for the left. A width of 1.8 m puts
    // the head lamps at 0.62 and -0.62, the signals at 0.82 and -0.82.
    for (const auto& [lamps, at] :
         {std::pair{"Head", head}, {"Tail", tail}, {"Front Signal", head + toCorner}, {"Rear Signal", tail + toCorner}}) {
        body.Find(Format("Glows/{0} Right", lamps))->SetLocalPosition(at);
        body.Find(Format("Glows/{0} Left", lamps))->SetLocalPosition(at * Vector3{-1, 1, 1});
    }

    for (const Color color : paints->colors) {
        // A copy for each colour, as setting it on the shared material would recolour whatever
        // else uses that.
        const Ref<Material> paint = body.Find("Near")->Get<Renderer>()->SharedMaterial()->Copy();
        paint->SetColor("_BodyColor", color);
        root.Get<TrafficCarPaint>()->materialPool.push_back({paint});
    }
}

void TrafficVehicle::FitWheels(SceneObject& root) const {
    const Ref<Mesh> wheel = shape.MakeWheel();
    const float x = shape.WheelOffset(), y = shape.wheelRadius, front = shape.axles.front(), rear = shape.axles.back();
    const TrafficCarVisualGrounder& grounder = *root.Get<TrafficCarVisualGrounder>();
    // Each pair copies the corner, but its references still lead to the root's own objects, so the
    // changes reach them. Axles between the first and last get no moving wheels; the body mesh
    // holds those.
    for (const auto& [corner, hub] :
         {std::pair{grounder.frontLeft, Vector3{-x, y, front}}, std::pair{grounder.frontRight, Vector3{x, y, front}},
          std::pair{grounder.rearLeft, Vector3{-x, y, rear}}, std::pair{grounder.rearRight, Vector3{x, y, rear}}}) {
        corner.probe->SetLocalPosition(hub);
        corner.wheel->SetLocalPosition(hub);
        corner.wheel->GetInChildren<MeshFilter>(true)->SetSharedMesh(wheel);
        corner.contact->SetLocalPosition({0, -y, 0});
    }
    // The spin follows from this radius, so it must be that of the mesh.
    root.Get<TrafficCarVisuals>()->wheelRadius = y;
}
