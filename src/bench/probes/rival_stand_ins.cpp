#include "bench/probes/rival_stand_ins.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "cars/paint/car_paint_properties.h"
#include "engine/assets/content.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "foundation/graphics/graphics_log.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/reflection_profile.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"

namespace {

constexpr const char* kVehicleLayer = "Torvex_Vehicle";

void BeginRivals(const BenchConfig& config, GraphicsBenchAutoDrive*) {
    if (config.RivalCopies > 0) BenchLog("{0}", RivalStandIns::Spawn(config.RivalCopies));
}
void EndRivals(const std::string&) { RivalStandIns::Despawn(); }
const GameplayProbe rivalsOfDrive(GameplayProbe::Rivals, {.begin = BeginRivals, .end = EndRivals});

// A copy without wheels that turn, bodies or a driver: only what is seen of each level of detail.
class StandIn {
public:
    StandIn(const Transform& car, int number, uint32_t hiddenLayers) : car(car), hiddenLayers(hiddenLayers) {
        root = Part(Format("__bench rival stand-in {0}", number), car);
        root->transform->SetLocalPosition(RivalStandIns::Offsets[number - 1]);
    }

    void Add(const LodGroup& group) {
        const Ref<SceneObject> object = Part(group.object->name, *root->transform);
        Place(*object->transform, *group.transform, car);
        copies.clear();
        List<LodGroup::Level> levels;
        for (const LodGroup::Level& level : group.Levels()) {
            levels.push_back(level);
            levels.back().renderers.clear();
            for (const Ref<Renderer>& renderer : level.renderers)
                if (const Ref<Renderer> copy = CopyOf(renderer, *object->transform, *group.transform))
                    levels.back().renderers.push_back(copy);
        }
        const Ref<LodGroup> its = object->Add<LodGroup>();
        its->size = group.size;
        its->center = group.center;
        its->crossFade = group.crossFade;
        its->SetLevels(levels);
    }

    Ref<SceneObject> root;
    int renderers = 0, bodySlots = 0;
    int Materials() const { return static_cast<int>(materials.size()); }

private:
    static Ref<SceneObject> Part(const std::string& name, const Transform& parent) {
        const Ref<SceneObject> part = SceneObject::Make(name, const_cast<Transform*>(&parent));
        part->layer = std::max(LayerNamed(kVehicleLayer), 0);
        return part;
    }
    // Within its parent as the original is within another object.
    static void Place(Transform& copy, const Transform& original, const Transform& within) {
        const Vector3 scale = original.Scale(), outer = within.Scale();
        copy.SetLocalPosition(within.ToLocal(original.Position()));
        copy.SetLocalRotation(within.Rotation().Inverse() * original.Rotation());
        copy.SetLocalScale({scale.x / outer.x, scale.y / outer.y, scale.z / outer.z});
    }

    Ref<Renderer> CopyOf(const Ref<Renderer>& original, const Transform& group, const Transform& originalGroup) {
        if (!original) return {};
        if (const auto known = copies.find(original); known != copies.end()) return known->second;
        const Ref<MeshFilter> filter = original->Get<MeshFilter>();
        if (!original.As<MeshRenderer>() || !filter || !filter->SharedMesh()) return {};
        const Ref<SceneObject> object = Part(original->object->name, group);
        Place(*object->transform, *original->transform, originalGroup);
        object->Add<MeshFilter>()->SetSharedMesh(filter->SharedMesh());
        const Ref<MeshRenderer> copy = object->Add<MeshRenderer>();
        copy->SetSharedMaterials(MaterialsOf(*original));
        copy->SetOwnColor(original->OwnColor());
        copy->shadowCasting = original->shadowCasting;
        copy->receivesShadows = original->receivesShadows;
        copy->reflectionProbeUsage = original->reflectionProbeUsage;
        copy->renderingLayers = original->renderingLayers & ~hiddenLayers;
        ++renderers;
        return copies[original] = copy;
    }

    List<Ref<Material>> MaterialsOf(const Renderer& original) {
        List<Ref<Material>> its = original.SharedMaterials();
        for (Ref<Material>& material : its) {
            if (!material) continue;
            Ref<Material>& copy = materials[material];
            if (!copy) copy = material->Copy();
            material = copy;
            bodySlots += CarPaintProperties::IsBody(copy);
        }
        return its;
    }

    const Transform& car;
    const uint32_t hiddenLayers;
    std::map<Ref<Renderer>, Ref<Renderer>> copies;  // of one group
    std::map<Ref<Material>, Ref<Material>> materials;
};

}  // namespace

std::string RivalStandIns::Spawn(int count) {
    const Ref<Torvex_SceneManager> cars = Torvex_SceneManager::Instance();
    const Ref<Torvex_CarController> car = cars ? cars->activePlayerVehicle : nullptr;
    if (!car) return "RIVALS copies=0 reason=noPlayer";
    const Ref<CarRealtimeReflection>& reflection = CarRealtimeReflectionSettings::Active;
    const uint32_t mirrored = CarRealtimeReflection::RenderingLayerBit(
        reflection && reflection->profile ? reflection->profile->renderingLayerName : "PlayerCarReflection");

    const List<Ref<LodGroup>> groups = car->GetAllInChildren<LodGroup>(true);
    int renderers = 0, bodySlots = 0, materials = 0;
    count = std::min(count, MaxCopies);
    for (int number = 1; number <= count; ++number) {
        StandIn copy(*car->transform, number, mirrored);
        owned.push_back(copy.root);
        for (const Ref<LodGroup>& group : groups) copy.Add(*group);
        renderers += copy.renderers;
        bodySlots += copy.bodySlots;
        materials += copy.Materials();
    }
    return Format(
        "RIVALS copies={0} lodGroups={1} renderers={2} bodySlots={3} materials={4} player={5} reflBitCleared={6} layer={7} "
        "offsets=±3.6m,+7/+15m",
        count, groups.Count(), renderers, bodySlots, materials, AsOneWord(car->object->name), mirrored,
        LayerName(std::max(LayerNamed(kVehicleLayer), 0)));
}

void RivalStandIns::Despawn() {
    for (const Ref<SceneObject>& copy : std::exchange(owned, {}))
        if (copy) Destroy(copy);
}
