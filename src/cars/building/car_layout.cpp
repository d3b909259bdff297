/*
 * Works out the named places, sizes and turns that fill a car's blueprint, from its recipe and its
 * body mesh. One object derives the main measures as it is constructed, then runs a row of steps
 * that add their results to one shared set of values, which is returned as Json. Fittings and
 * lamps are set on the skin by asking the mesh for its surface, so the body has to be shaped from
 * the same styling and loaded beforehand. Most pairs are worked out for the right half and
 * mirrored to the left.
 */
#include "cars/building/car_layout.h"

#include "cars/building/car_recipe.h"
#include "cars/performance/car_gearing.h"
#include "cars/performance/performance_profile.h"
#include "models/car_wheel_mesh.h"
#include "models/driving_position.h"

namespace {

constexpr float kSuspensionAtRest = 0.08f;  // m that a wheel hangs below its collider

Json Listed(Vector3 v) { return Json::Array{v.x, v.y, v.z}; }
Json ListedPose(const Pose& pose) {
    return Json::MakeObject({{"position", Listed(pose.position)}, {"rotation", Listed(pose.rotation.EulerAngles())}});
}
// A side of -1 mirrors to the left, 1 keeps the right, and 0 moves the point onto the car's middle
// plane, as the spoiler needs.
Vector3 OnSide(float side, Vector3 right) { return {right.x * side, right.y, right.z}; }
// The corners are sorted for each axis first, so they may come in any order. That matters where
// derived depths can cross, as for the panel between dash and windscreen.
Json BoxBetween(Vector3 a, Vector3 b) {
    const Bounds box = Bounds::Between(Min(a, b), Max(a, b));
    return Json::MakeObject({{"at", Listed(box.center)}, {"size", Listed(box.Size())}});
}

// An upright plane along the car that is seen only from the car's middle: it does not show through a dent.
Json InwardSheet(Vector3 low, Vector3 high) {
    // Turned by 90 degrees about z, the plane's x runs upright, so the height comes first in the
    // size. The sign of low.x picks the turn, which makes the two sides face each other.
    const Vector3 size{high.y - low.y, 1, high.z - low.z}, turn{0, 0, Sign(low.x) * 90};
    return Json::MakeObject({{"at", Listed((low + high) / 2)}, {"size", Listed(size)}, {"turn", Listed(turn)}});
}

class CarLayout {
public:
    CarLayout(const CarRecipe& car, const CarBodyMesh& body) : car(car), body(body) {}

    // No step reads what another has set; they share just the measures fixed at construction, so
    // their order is free.
    Json All() {
        Set("car", car.name);
        Set("paint", "#" + car.paint.ToHex());
        Set("accent", "#" + car.accent.ToHex());
        Hull();
        Wheels();
        Fittings();
        Lamps();
        Cabin();
        Furniture();
        Cameras();
        return values;
    }

private:
    void Set(std::string_view name, Json value) { values.Set(name, std::move(value)); }
    void Set(std::string_view name, Vector3 value) { values.Set(name, Listed(value)); }
    // The point is given as the view shows it: x and y from front or back, x and z from the top.
    Vector3 SkinAt(CarSide from, Vector2 seen) const { return body.SurfaceAt(from, {seen})[0]; }
    void SetBox(const std::string& name, Vector3 low, Vector3 high) {
        Set(name + "Center", (low + high) / 2);
        Set(name + "Size", high - low);
    }

    void Hull() {
        const float belt = style.BeltAt(0), roofWide = style.cabinWidths.y;
        SetBox("whole", {-wide, 0, tail}, {wide, roof, nose});
        SetBox("mainBody", {-wide, 0.25f, tail}, {wide, belt, nose});
        SetBox("topBody", {-roofWide, belt, style.roof[style.roof.size() - 2].x - 0.2f},
               {roofWide, roof, style.roof[1].x + 0.2f});
        Set("length", nose - tail);
        Set("shadowAt", Vector3{0, 0.025f, (nose + tail) / 2});
        // The division makes the middle 10 a scale of 1. A car 1.8 m wide and 4.5 m long gives
        // 0.25, 1 and 0.52.
        Set("shadowScale", Vector3{wide * 2 + 0.7f, 10, nose - tail + 0.7f} / 10);
    }

    void Wheels() {
        Json all;
        for (const bool isFront : {true, false}) {
            const float radius = WheelRadiusOf(isFront ? car.profile->frontTyre : car.profile->rearTyre);
            // The hub is as high as the radius, so the tyre touches the ground at y = 0, and its
            // outer face ends 12 mm inside the arch. With a reach of 0.915 and a tyre of 0.225 the
            // hub lies at x = 0.7905.
            const Vector3 right{body.archReach - car.tyreWidth / 2 - 0.012f, radius, isFront ? body.frontAxle : body.rearAxle};
            Json ofAxle;
            for (const float side : {-1.f, 1.f}) {
                const Vector3 hub = OnSide(side, right);
                const float scale = radius / kModelWheelRadius;
                ofAxle.Add(Json::MakeObject({{"wheel", std::string(isFront ? "F" : "R") + (side < 0 ? "L" : "R")},
                                             {"side", side},
                                             {"radius", radius},
                                             {"hub", Listed(hub)},
                                             {"mount", Listed(hub + Vector3{0, kSuspensionAtRest, 0})},
                                             {"contact", Listed(hub.Flat())},
                                             {"outwards", Listed({0, side < 0 ? 180.f : 0, 0})},
                                             {"wheelScale", Listed({car.tyreWidth / kModelWheelWidth, scale, scale})},
                                             {"caliper", Listed({side * 0.035f, 0.03f, isFront ? -0.15f : 0.15f})}}));
                // The wheel just added also goes into the common list, which thus runs FL, FR, RL,
                // RR.
                all.Add(ofAxle.Items().back());
            }
            Set(isFront ? "frontWheels" : "rearWheels", ofAxle);
        }
        Set("wheels", all);
        Set("tyreWidth", car.tyreWidth);
    }

    // Upright, and clear of the skin at its upper and its lower edge.
    Vector3 PlateAt(CarSide from, float height) const {
        // The outermost of the two depths wins: with edges at z = 2.10 and 2.14 a front plate
        // stands at 2.14, so that a leaning skin does not cut through it.
        const List<Vector3> edges = body.SurfaceAt(from, {{0, height - 0.05f}, {0, height + 0.05f}});
        return {0, height, from == CarSide::Front ? std::max(edges[0].z, edges[1].z) : std::min(edges[0].z, edges[1].z)};
    }

    void Fittings() {
        constexpr float kSpoilerHalfWidth = 0.8f, kSpoilerFoot = 0.45f;  // of the models
        Set("frontPlate", PlateAt(CarSide::Front, car.frontPlate));
        Set("rearPlate", PlateAt(CarSide::Back, car.rearPlate));

        // On the roof means that the skin is within 0.2 m of the roof's height and that the roof
        // rises more than 0.3 m above the belt there. The second test keeps a high tail under a
        // low roof from counting as roof.
        const bool isOnRoof = SkinAt(CarSide::Top, {0, car.spoiler}).y > roof - 0.2f && roof - style.BeltAt(car.spoiler) > 0.3f;
        const float across = (isOnRoof ? style.cabinWidths.y : style.widths[4] - 0.02f) / kSpoilerHalfWidth;
        // The height is taken where a foot stands, not at the middle, where a curved skin may be
        // higher. At a roof half width of 0.6, across is 0.75 and the foot is at x = 0.3375; the
        // place is then moved to the middle.
        Set("spoiler", OnSide(0, SkinAt(CarSide::Top, {kSpoilerFoot * across, car.spoiler})));
        Set("spoilerScale", Vector3{across, isOnRoof ? 0.55f : 1, 1});

        // A tip at x = 0 yields one pipe, any further out a left and a right one, numbered as they
        // are added. Tips at x = 0.5 and 0 give pipes 1 and 2 for the pair and 3 in the middle.
        // Each sits 5 cm behind the skin.
        Json pipes = Json::Array();
        for (Vector3 tip : body.SurfaceAt(CarSide::Back, car.exhausts))
            for (const float side : {-1.f, 1.f})
                if (side > 0 || tip.x > 0)
                    pipes.Add(Json::MakeObject({{"pipe", std::to_string(pipes.Items().size() + 1)},
                                                {"at", Listed(OnSide(side, tip) - Vector3{0, 0, 0.05f})}}));
        Set("pipes", pipes);

        // A list of none or one, so that a car without a light bar needs no case of its own in the
        // blueprint.
        Json lightBars = Json::Array();
        if (car.lightBar) lightBars.Add(Json::MakeObject({{"at", Listed(SkinAt(CarSide::Top, {0, *car.lightBar}))}}));
        Set("lightBars", lightBars);
    }

    void SetLamps(const char* name, const CarPatch& lamp, CarSide usually) {
        const Vector2 middle = lamp.Middle();
        const bool isAcross = lamp.Corners()[0].x == 0;  // a band shines most near its ends
        // A band from x = 0 to 0.7 has its middle at 0.35, and its light goes to 0.56, still
        // inside the band. Other lamps shine from their middle.
        const Vector3 right = SkinAt(lamp.from.value_or(usually), {isAcross ? middle.x * 1.6f : middle.x, middle.y});
        const auto of = [&](const char* hand, float side) {
            return Json::MakeObject({{"hand", hand}, {"at", Listed(OnSide(side, right))}});
        };
        Set(name, Json::Array{of("Left", -1), of("Right", 1)});
    }

    void Lamps() {
        // Just the first lamp of each list gets a light, so neither list may be empty.
        SetLamps("headLamps", style.headLamps[0], CarSide::Front);
        SetLamps("tailLamps", style.tailLamps[0], CarSide::Back);
        SetLamps("frontSignals", style.FrontSignal(), CarSide::Front);
        SetLamps("rearSignals", style.RearSignal(), CarSide::Back);
        CarPatch reverse = style.RearSignal();
        // The box moves 0.14 m inwards, about the signal's full width, so the reverse lamp lies
        // beside it. This works because a signal is a plain box and has no outline.
        reverse.box = reverse.box - Vector4{0.14f, 0, 0.14f, 0};
        SetLamps("reverseLamps", reverse, CarSide::Back);
        Set("lights", car.lights);
        Set("noseOnGround", Vector3{0, 0, nose});

        // The planes that lay the lamps' mask over all tail lamps of a side.
        List<Vector2> corners;
        for (const CarPatch& lamp : style.tailLamps) std::ranges::copy(lamp.Corners(), std::back_inserter(corners));
        const auto [inner, outer] = std::ranges::minmax(corners, {}, &Vector2::x);
        const auto [low, high] = std::ranges::minmax(corners, {}, &Vector2::y);
        // Each plane maps a coordinate to 0 at the lower bound and 1 at the upper. For lamps from
        // x = 0.3 to 0.8 the factor is 2 and the offset -0.6. The lamps need some width and
        // height, or this divides by zero.
        Set("tailMaskU", Json::Array{1 / (outer.x - inner.x), 0, 0, -inner.x / (outer.x - inner.x)});
        Set("tailMaskV", Json::Array{0, 1 / (high.y - low.y), 0, -low.y / (high.y - low.y)});
    }

    void Cabin() {
        const Vector3 outer = body.mirror - Vector3{0, 0, 0.066f};
        Set("seat", seat);
        Set("eye", seat + DrivingPosition::kEye);
        Set("steeringWheel", seat + DrivingPosition::SteeringWheel().position);
        Set("steeringWheelTurn", DrivingPosition::SteeringWheel().rotation.EulerAngles());
        // Unlike eye and steering wheel, the grips and the wrist are passed on without the seat's
        // place added.
        Set("leftGrip", ListedPose(DrivingPosition::RightGrip().Mirrored()));
        Set("rightGrip", ListedPose(DrivingPosition::RightGrip()));
        Set("wristOnLever", ListedPose(DrivingPosition::WristOnLever()));
        Set("innerMirror", innerMirror);
        Set("leftMirror", OnSide(-1, outer));
        Set("rightMirror", outer);
    }

    // Plain boxes that hide road and wheels from whoever sits inside, and two seats.
    void Furniture() {
        const float half = style.cabinWidths.x - 0.03f, floor = style.floor + 0.08f;
        const float dash = seat.z + 0.68f, back = seat.z - 0.5f, screen = style.roof[0].x;
        // The footwell ends 3 cm behind the front arch at the latest, or its boxes would reach
        // into the wheel's space. An axle at 1.3 with an arch of 0.355 limits it to z = 0.915.
        const float belt = style.BeltAt(dash) - 0.05f, footwell = std::min(dash + 0.3f, body.frontAxle - body.archRadius - 0.03f);
        // The shelf is flat, so it takes the lower belt of its two ends, less 9 cm, to stay below
        // the body's line at both. Its rear end keeps 0.25 m from the tail.
        const float shelfEnd = std::max(style.roof.back().x, tail + 0.25f),
                    shelf = std::min(style.BeltAt(back), style.BeltAt(shelfEnd)) - 0.09f;
        Json panels =
            Json::Array{BoxBetween({-half, floor - 0.03f, back}, {half, floor, footwell}),
                        BoxBetween({-half, floor, footwell - 0.02f}, {half, belt - 0.1f, footwell}),
                        BoxBetween({-half, floor, back}, {half, shelf, back + 0.02f}),
                        BoxBetween({-half * style.taper, shelf - 0.02f, shelfEnd}, {half * style.taper, shelf, back}),
                        BoxBetween({-half, belt - 0.2f, dash + 0.1f}, {half, style.BeltAt(screen) - 0.08f, screen - 0.1f}),
                        BoxBetween({-0.11f, floor, back}, {0.11f, seat.y + 0.12f, footwell})};
        // It stands up to 0.6 m ahead of the windscreen's foot, but on a short nose no closer than
        // 0.4 m to its tip.
        const float bulkhead = std::min(screen + 0.6f, nose - 0.4f), bonnet = style.BeltAt(bulkhead) - 0.065f;
        panels.Add(BoxBetween({-half * 0.78f, bonnet - 0.25f, bulkhead - 0.02f}, {half * 0.78f, bonnet, bulkhead}));
        panels.Add(BoxBetween(innerMirror + Vector3{-0.086f, -0.027f, 0}, innerMirror + Vector3{0.086f, 0.027f, 0.015f}));
        Json cushions =
            Json::Array{BoxBetween({-half, belt - 0.24f, dash - 0.04f}, {half, belt + 0.03f, dash + 0.3f}),
                        BoxBetween({seat.x - 0.17f, belt - 0.1f, dash - 0.07f}, {seat.x + 0.17f, belt + 0.07f, dash + 0.15f})};
        Json doors = Json::Array{};
        for (const float side : {-1.f, 1.f}) {
            // The seat's own x is negative, so here a side of 1 is the driver's seat on the left
            // and -1 the one on the right. The door sheet uses the side directly. Both seats and
            // both doors come out either way.
            const Vector3 hips = OnSide(side, seat);
            doors.Add(InwardSheet({side * (half - 0.02f), floor, back}, {side * (half - 0.02f), belt + 0.01f, footwell}));
            cushions.Add(BoxBetween(hips + Vector3{-0.24f, -0.06f, -0.34f}, hips + Vector3{0.24f, 0.56f, -0.18f}));
            cushions.Add(BoxBetween(hips + Vector3{-0.12f, 0.56f, -0.33f}, hips + Vector3{0.12f, 0.77f, -0.22f}));
            panels.Add(BoxBetween(Vector3{hips.x - 0.24f, floor, hips.z - 0.2f}, hips + Vector3{0.24f, -0.02f, 0.32f}));
        }
        Set("panels", panels);
        Set("doors", doors);
        Set("cushions", cushions);
    }

    void Cameras() {
        const float hinge = style.roof[0].x;
        Set("bonnetView", Vector3{0, style.BeltAt(hinge) + 0.3f, hinge + 0.05f});
        // Far enough for a lens of 20 degrees to see all of the car.
        const Vector3 middle{0, roof * 0.4f, (nose + tail) / 2 + 0.25f}, way = Vector3{0.68f, 0.14f, 0.72f}.Normalized();
        for (const float side : {-1.f, 1.f}) {
            const std::string name = side < 0 ? "cardCameraLeft" : "cardCameraRight";
            // The distance grows with length and height: 4.5 m long and 1.3 m high puts the camera
            // 8.66 m from the middle. The turn looks back along the same way.
            Set(name, middle + OnSide(side, way) * (nose - tail + roof * 3.2f));
            Set(name + "Turn", Quaternion::LookRotation(-OnSide(side, way)).EulerAngles());
        }
    }

    const CarRecipe& car;
    const CarBodyMesh& body;
    const CarStyling& style = car.styling;
    // Members are initialised in the order they are declared, and the seat needs the roof and the
    // inner mirror the seat, so this order has to stay.
    const float nose = style.Nose(), tail = style.Tail(), wide = style.HalfWidth(), roof = style.RoofHeight();
    // The lower of two heights: 0.95 m below the roof, or 0.42 m below the belt at the
    // windscreen's top. A roof of 1.3 and a belt of 0.9 give 0.35.
    const Vector3 seat{-0.42f * style.cabinWidths.x, std::min(roof - 0.95f, style.BeltAt(style.roof[1].x) - 0.42f),
                       style.roof[1].x - 0.42f};
    const Vector3 innerMirror{seat.x + 0.21f, style.roof[1].y - 0.07f, style.roof[1].x + 0.01f};
    Json values;
};

}  // namespace

Json LayOutCar(const CarRecipe& car, const CarBodyMesh& body) { return CarLayout(car, body).All(); }

// The fallback is the wheel model's own radius, which leaves its height unscaled. Arches are sized
// through this function too, so both change together.
float WheelRadiusOf(const std::string& tyre) { return CarTyreSize::TryGetRadiusMeters(tyre).value_or(kModelWheelRadius); }
