/*
 * Turns a car's live damage into one JSON record and back. Saving copies the component's lists
 * through DamageData::Initialize and writes them as text under KeyOf(saveName). Loading parses
 * that text and compares it with the car's meshes and wheels; a record that passes goes to Apply,
 * the one step of a load that changes the car. Entries are matched to meshes, lamps, parts and
 * wheels by index alone, so these lists must keep their order between saving and loading.
 */
#include "vehicle/damage_fx/damage/damage_data.h"

#include "engine/render/mesh_filter.h"
#include "engine/storage/preferences.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/damage_fx/deformation/solver.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_Damage::OriginalMeshVerts) { FIELD(meshVerts); }
DESCRIBE(Torvex_Damage::OriginalWheelPos) {
    FIELD(wheelPosition);
    FIELD(wheelRotation);
}
DESCRIBE(Torvex_Damage::PartState) {
    FIELD(strength);
    FIELD(broken);
}
DESCRIBE(Torvex_Damage::DamageData) {
    FIELD(originalMeshData);
    FIELD(damagedMeshData);
    FIELD(originalWheelData);
    FIELD(damagedWheelData);
    FIELD(lightData);
    FIELD(dataVersion);
    FIELD(zoneHealth);
    FIELD(partData);
    FIELD(wheelDeflated);
}

namespace {

using DamageData = Torvex_Damage::DamageData;

bool HasDamageComponent(Torvex_CarController& car) {
    if (!car.Damage()) LogError("Damage component couldn't found on the vehicle named: " + car.object->name + "!");
    return static_cast<bool>(car.Damage());
}

// Malformed text becomes an empty result here, so that LoadDamageRaw can log it and return with
// the car untouched.
std::optional<DamageData> ParseDamage(const std::string& text) {
    try {
        DamageData data;
        RecordFromJson(data, text);
        return data;
    } catch (const JsonError&) {
        return {};
    }
}

bool FitsRig(const DamageData& data, Torvex_CarController& car) {
    const List<Ref<MeshFilter>>& filters = car.Damage()->meshFilters;
    if (data.originalMeshData.size() != filters.size() || data.damagedMeshData.size() != filters.size()) return false;
    for (size_t i = 0; i < filters.size(); ++i) {
        // A filter that is gone or has no mesh counts as -1, which no saved list can match, so one
        // such filter refuses the whole load.
        const int vertices = filters[i] && filters[i]->SharedMesh() ? filters[i]->SharedMesh()->VertexCount() : -1;
        if (data.damagedMeshData[i].meshVerts.Count() != vertices || data.originalMeshData[i].meshVerts.Count() != vertices)
            return false;
    }
    const size_t wheels = car.AllWheelColliders().size();
    return data.originalWheelData.size() == wheels && data.damagedWheelData.size() == wheels;
}

// Lists of different lengths are no fault: what both have is restored.
template <class Piece, class Saved, class Restore>
void RestoreEach(const List<Ref<Piece>>& pieces, const List<Saved>& saved, Restore restore) {
    // A missing piece is skipped but keeps its index, so those after it still get their own entry.
    // With 3 pieces and 2 saved entries the third stays as it is.
    for (size_t i = 0; i < std::min(pieces.size(), saved.size()); ++i)
        if (pieces[i]) restore(*pieces[i], saved[i]);
}

void RestoreCondition(const DamageData& data, Torvex_CarController& car) {
    Torvex_Damage& damage = *car.Damage();
    // The zones are restored all together or not at all: a shorter list leaves the present health
    // alone. A saved 130 comes back as 100.
    if (data.zoneHealth.size() >= damage.zoneHealth.size())
        for (size_t zone = 0; zone < damage.zoneHealth.size(); ++zone)
            damage.zoneHealth[zone] = Clamp(data.zoneHealth[zone], 0, Torvex_Damage::kFullHealth);
    RestoreEach(damage.parts, data.partData, [](Torvex_DetachablePart& part, Torvex_Damage::PartState saved) {
        part.RestoreState(saved.strength, saved.broken);
    });
    RestoreEach(car.AllWheelColliders(), data.wheelDeflated,
                [](Torvex_WheelCollider& wheel, bool isFlat) { isFlat ? wheel.Deflate() : wheel.Inflate(); });
}

}  // namespace

// The assignment fills the first four lists and resets the rest to their defaults, so a second
// call does not append to old entries.
void DamageData::Initialize(Torvex_Damage& damage) {
    *this = {damage.originalMeshData, damage.damagedMeshData, damage.originalWheelData, damage.damagedWheelData};
    // A missing lamp is saved as unbroken, to keep the later ones at their index. Parts and wheels
    // do the same below.
    for (const Ref<Torvex_Light>& light : damage.lights) lightData.push_back(light && light->broken);
    // Anything above 0 makes Apply restore the zones, parts and tyres too.
    dataVersion = 1;
    zoneHealth.assign(damage.zoneHealth.begin(), damage.zoneHealth.end());
    for (const Ref<Torvex_DetachablePart>& part : damage.parts)
        partData.push_back(part ? PartState{part->strength, part->Broken()} : PartState{});
    if (damage.CarController())
        for (const Ref<Torvex_WheelCollider>& wheel : damage.CarController()->AllWheelColliders())
            wheelDeflated.push_back(wheel && wheel->deflated);
}

void Torvex_DamageData::SaveDamageRaw(Torvex_CarController& car, const std::string& saveName) {
    if (!HasDamageComponent(car)) return;
    // A record with empty vertex lists would be refused by FitsRig on a car that has mesh filters,
    // so the lists are asked for before they are copied.
    if (car.Damage()->originalMeshData.empty()) car.Damage()->CheckMeshData();
    DamageData data;
    data.Initialize(*car.Damage());
    Preferences::SetText(KeyOf(saveName), RecordToJson(data));
    if (car.TorvexSettings()->verboseLog) LogInfo("Damage Saved For " + car.Damage()->transform->Root()->object->name);
}

void Torvex_DamageData::LoadDamageRaw(Torvex_CarController& car, const std::string& saveName) {
    if (!HasDamageComponent(car)) return;
    const std::string key = KeyOf(saveName), name = car.object->name;
    if (!Preferences::Has(key)) return LogWarning("No saved damage data found for key '" + key + "'.");
    std::optional<DamageData> data = ParseDamage(Preferences::GetText(key));
    if (!data) return LogError("Damage data couldn't found on the vehicle named: " + name + "!");
    // This must stay ahead of Apply, which replaces the lists without comparing their lengths.
    if (!FitsRig(*data, car))
        return LogWarning("Saved damage data doesn't match the current rig of vehicle '" + name +
                          "' (mesh/wheel layout changed since save). Skipping load; vehicle left intact.");
    Apply(std::move(*data), car);
    if (car.TorvexSettings()->verboseLog) LogInfo("Damage data loaded on vehicle named: " + name);
}

void Torvex_DamageData::Apply(DamageData data, Torvex_CarController& car) {
    Torvex_Damage& damage = *car.Damage();
    const Ref<Torvex_DeformationSolver> solver = car.DeformationSolver();
    // Asked before anything is restored: the rebinding at the end is for a solver that had its
    // islands when the load began.
    const bool hasIslands = solver && solver->IsActiveAndEnabled() && solver->IslandsBuilt();
    // It has to come before the saved lists are moved in, since originalMeshData is then no longer
    // empty and this test would not call it.
    if (damage.originalMeshData.empty()) damage.CheckMeshData();  // for the normals
    damage.AbandonPendingRepair();
    RestoreEach(damage.lights, data.lightData, [](Torvex_Light& light, bool broken) { light.broken = broken; });
    // Before the vertices: when a part breaks off, the solver writes the shape that it has over them.
    if (data.dataVersion > 0) RestoreCondition(data, car);

    damage.originalMeshData = std::move(data.originalMeshData);
    damage.damagedMeshData = std::move(data.damagedMeshData);
    damage.originalWheelData = std::move(data.originalWheelData);
    damage.damagedWheelData = std::move(data.damagedWheelData);
    ++damage.meshDataRevision;
    damage.MarkDamaged();
    // A repair request can still stand from when the car was whole, and would undo the loaded
    // damage. The other two flags describe a dent that waits to be shown, and are set before
    // CheckDamage runs.
    damage.repairNow = damage.deformed = false;
    damage.deformingNow = true;
    damage.CheckDamage();
    // Last, because the solver is to take up the lists and flags set above.
    if (hasIslands) solver->RebindToLoadedState();
}

// Before Initialize, or without a car, saving and loading do nothing and log nothing.
void Torvex_Damage::Save() {
    if (IsReady()) Torvex_DamageData::SaveDamageRaw(*CarController(), saveName);
}

void Torvex_Damage::Load() {
    if (IsReady()) Torvex_DamageData::LoadDamageRaw(*CarController(), saveName);
}

// Needs neither a car nor initialization, and leaves the damage that the car has now.
void Torvex_Damage::Delete() { Preferences::Delete(Torvex_DamageData::KeyOf(saveName)); }
