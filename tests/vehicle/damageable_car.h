// A floating car with panels to dent, and collisions that the test makes up.
#pragma once

#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/damage_fx/deformation/budget.h"
#include "vehicle/damage_fx/deformation/solver.h"
#include "vehicle/floating_car.h"

// A square sheet of that side in the x-y plane, which looks along z. Its middle vertex lies at the origin.
inline Ref<Mesh> Sheet(int cells = 8, float side = 2) {
    // Vertices run row by row: with 8 cells there are 9 to a row, 0.25 m apart. A vertex lies
    // exactly in the middle only if the number of cells is even.
    const auto row = static_cast<uint32_t>(cells + 1);
    std::vector<Vector3> positions;
    std::vector<uint32_t> corners;
    for (uint32_t at = 0; at < row * row; ++at) {
        const uint32_t x = at % row, y = at / row;
        positions.push_back(Vector3{static_cast<float>(x), static_cast<float>(y), 0} * (side / cells) -
                            Vector3{side, side, 0} / 2);
        // The last column and the last row begin no cell. Each other vertex adds two triangles
        // that wind the same way.
        if (x + 1 < row && y + 1 < row) corners.insert(corners.end(), {at, at + 1, at + row, at + 1, at + row + 1, at + row});
    }
    const Ref<Mesh> mesh = New<Mesh>();
    mesh->SetPositions(std::move(positions));
    mesh->SetPart(0, std::move(corners));
    mesh->MakeNormals();
    return mesh;
}

// Writes down what happens to cars.
struct DamageWitness : Component {
    using Car = Torvex_Events::Car;
    // In the order of the events, for all cars and not just the one under test.
    std::vector<std::string> heard;

    // Listening begins here, so the witness has to exist before the car can tell anything.
    void OnEnable() {
        Torvex_Events::OnTorvexDamaged += Bind<&DamageWitness::Damaged>(this);
        Torvex_Events::OnTorvexRepaired += Bind<&DamageWitness::Repaired>(this);
        Torvex_Events::OnTorvexCaughtFire += Bind<&DamageWitness::CaughtFire>(this);
        Torvex_Events::OnTorvexZoneDamaged += Bind<&DamageWitness::ZoneDamaged>(this);
        Torvex_Events::OnTorvexPartDetached += Bind<&DamageWitness::PartDetached>(this);
        Torvex_Events::OnTorvexWheelDetached += Bind<&DamageWitness::WheelDetached>(this);
    }
    void Damaged(Car) { heard.push_back("damaged"); }
    void Repaired(Car) { heard.push_back("repaired"); }
    void CaughtFire(Car) { heard.push_back("fire"); }
    // Health comes as a fraction, so 98.5 points are written as 0.985.
    void ZoneDamaged(Car, int zone, float health) { heard.push_back(Format("zone {0} at {1:0.###}", zone, health)); }
    void PartDetached(Car, const Ref<Torvex_DetachablePart>& part) { heard.push_back("lost " + part->object->name); }
    void WheelDetached(Car, const Ref<Torvex_WheelCollider>& wheel) { heard.push_back("lost " + wheel->object->name); }
};

// SetUp leaves the car asleep, so that a test can add panels, lamps and parts and change options
// first; it then calls Wake itself. After that, Hit makes a collision, RunFrames shows its dents
// and Heard tells what was announced.
class DamageableCarTest : public FloatingCarTest {
protected:
    static constexpr Vector3 kNose{0, 0, 2};
    // Row 4, column 4 of the 9 by 9 vertices: 4 * 9 + 4. It holds for a Sheet with its default
    // cells, not for other meshes.
    static constexpr size_t kMiddle = 40;  // the vertex of a sheet
    static constexpr float kUnit = 7500;   // N·s

    void SetUp() override {
        FloatingCarTest::SetUp();
        // The budget's static state would otherwise carry over from the test before.
        Torvex_DeformationBudget::ResetStatics();
        settings->verboseLog = false;
        witness = SceneObject::Make("Witness")->Add<DamageWitness>();
        obstacle = SceneObject::Make("Obstacle");
        car = Make();
        damage = Part<Torvex_Damage>(*car->object);
        nose = AddPanel(*car->transform, kNose);
    }

    // The position is relative to the parent. The default sheet is made anew at each call, so no
    // two panels share a mesh unless a test passes one.
    static Ref<MeshFilter> AddPanel(Transform& parent, Vector3 position, const Ref<Mesh>& mesh = Sheet()) {
        const Ref<SceneObject> panel = SceneObject::Make("Panel", &parent);
        panel->transform->SetLocalPosition(position);
        panel->Add<MeshFilter>()->SetSharedMesh(mesh);
        panel->Add<MeshRenderer>();
        return panel->Get<MeshFilter>();
    }
    // With a panel and a small collider. Loose, it turns around its x axis.
    Ref<Torvex_DetachablePart> AddPart(Vector3 position) {
        const Ref<Torvex_DetachablePart> part = SceneObject::Make("Hood", car->transform)->Add<Torvex_DetachablePart>();
        part->transform->SetLocalPosition(position);
        // Its faces lie 0.1 m from the part's origin, which matters wherever the distance to the
        // collider is measured.
        AddPanel(*part->transform, {})->object->Add<BoxCollider>()->SetSize(Vector3::One() * 0.2f);
        // Provides the joint that the next lines set up; a part that is merely added has none.
        part->Reset();
        Torvex_Joint::LockPart(*part->Joint());
        // This describes the loose part. After waking, the joint is locked here too until a
        // collision loosens it.
        part->Joint()->angularXMotion = JointMotion::Free;
        return part;
    }
    Ref<Torvex_Light> AddLamp(Vector3 position) {
        const Ref<Torvex_Light> lamp = SceneObject::Make("Lamp", car->Lights()->transform)->Add<Torvex_Light>();
        lamp->transform->SetLocalPosition(position);
        return lamp;
    }
    void Wake() {
        car->object->SetActive(true);
        // The frame lets the components finish starting before the first hit.
        RunFrames();
    }

    // A normalised impulse at a point of the car.
    void Hit(float impulse, Vector3 point = kNose, Vector3 normal = {0, 0, -1}) { Hit(*car, impulse, point, normal); }
    void Hit(Torvex_CarController& target, float impulse, Vector3 point = kNose, Vector3 normal = {0, 0, -1}) {
        const ContactPoint contact{target.transform->ToWorld(point), normal};
        // The impulse points along the normal: a hit of 2 is 15000 N·s. The contact is a local
        // variable, so it must not be used after this call. Only the point is turned into world
        // space, so the normal is the car's own direction just as long as the car isn't rotated.
        target.OnCollisionEnter({.object = obstacle.Get(), .impulse = normal * (impulse * kUnit), .contacts = {&contact, 1}});
    }
    void Repair() {
        // The request is a flag that the component looks at in its next frame, hence the frame
        // that follows.
        damage->repairNow = true;
        RunFrames();
    }

    static const std::vector<Vector3>& Shown(const Ref<MeshFilter>& panel) { return panel->SharedMesh()->Positions(); }
    // In the panel's own space. Positive means pushed back from the nose towards the car's middle.
    static float Depth(const Ref<MeshFilter>& panel) { return -Shown(panel)[kMiddle].z; }
    // Empties the list, so that a call returns what has happened since the one before. Tests also
    // call it just to forget earlier events.
    std::vector<std::string> Heard() { return std::exchange(witness->heard, {}); }
    const Ref<Torvex_WheelCollider>& Wheel(int index) { return car->AllWheelColliders()[index]; }

    Ref<Torvex_Damage> damage;
    Ref<MeshFilter> nose;
    Ref<SceneObject> obstacle;
    Ref<DamageWitness> witness;
};
