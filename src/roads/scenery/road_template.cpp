#include "roads/scenery/road_template.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "engine/render/roof.h"
#include "models/template_parts.h"
#include "presentation/car_sound/contacts/road_barriers.h"
#include "race/core/additive_references.h"
#include "race/track/track_constants.h"
#include "roads/scenery/planter.h"
#include "roads/scenery/road_reflections.h"
#include "roads/scenery/road_shapes.h"
#include "roads/scenery/road_view.h"

namespace {

constexpr float kLongestPiece = 208;               // m of road in one mesh
constexpr const char* kTrifleTag = "HiddenInLow";  // of what the plainest qualities leave out

// What the meshes of one road are made from. It ends when the last of them is there.
struct Landscape {
    explicit Landscape(const Road& road) : land(road), planter(road, land) {}
    Land land;
    Planter planter;
};

class FacetMesh : public Mesh {
public:
    FacetMesh(const Bounds& atMost, std::function<void(Facets&)> shape) {
        MakeWhenNeeded(atMost, [this, shape = std::move(shape)] {
            Facets facets;
            shape(facets);
            facets.Fill(*this);
        });
    }
};

struct PropClass {
    Prominence seen;
    const char *holder, *material;
};
constexpr PropClass kPropClasses[] = {{Prominence::Trifle, "Trifles", "SceneryNear"},
                                      {Prominence::Small, "Small", "SceneryNear"},
                                      {Prominence::Large, "Large", "SceneryFar"},
                                      {Prominence::Landmark, "Landmarks", "Scenery"}};

class RoadAssembly {
public:
    explicit RoadAssembly(const Road& road)
        : road(road), landscape(std::make_shared<Landscape>(road)), root(BeginTemplate(road.name)) {}

    SceneObject& Assemble() {
        AddCopy(root, road.light).name = "Light";
        AddSolid("Surface", "Road", MakeRoadSurface(road), "AsphaltGround");
        TellRails(AddSolid("Barriers", "Barrier", MakeRoadBarriers(road), "BarrierSurface"));
        AddRoad();
        AddLand();
        AddProps();
        AddObjects();
        AddZones();
        AddRoadReflections(scenery, road);
        AddRoofs();
        for (const Ref<Transform>& part : root.GetAllInChildren<Transform>(true))
            if (part->object->tag == kTrifleTag) references->hideOnLowGOs.push_back(part->object);
        references->trackBaseSceneConstants = root.Add<TrackBaseSceneConstants>();
        references->trackBaseSceneConstants->enabledCarHeadlight = road.night;
        return root;
    }

private:
    SceneObject& AddSolid(std::string name, std::string_view layer, const Ref<CollisionMesh>& mesh, const std::string& material) {
        SceneObject& part = AddPart(root, std::move(name), layer);
        const Ref<MeshCollider> collider = part.Add<MeshCollider>();
        collider->SetMesh(mesh);
        collider->material = NamedAsset<PhysicsMaterial>(material);
        return part;
    }

    void TellRails(SceneObject& barriers) const {
        const Ref<RoadBarriers> told = barriers.Add<RoadBarriers>();
        told->halfWidth = road.HalfWidth();
        for (float distance = 0; distance < road.Course().Length(); distance += RoadCourse::kStep)
            if (road.StructureAt(distance).railed) told->railed.push_back(road.Course().At(distance).position);
    }

    // No piece reaches into two sections.
    void ForEachPiece(const std::function<void(float from, float to)>& use) const {
        const RoadCourse& course = road.Course();
        for (int section = 0; section < road.sections.Count(); ++section) {
            const float start = course.LegStart(section), units = (course.LegEnd(section) - start) / RoadCourse::kLegUnit;
            const float count = std::ceil(units * RoadCourse::kLegUnit / kLongestPiece);
            auto border = [&](float piece) { return start + std::round(units * piece / count) * RoadCourse::kLegUnit; };
            for (float piece = 0; piece < count; ++piece) use(border(piece), border(piece + 1));
        }
    }

    Ref<MeshRenderer> AddMesh(SceneObject& holder, const Ref<Material>& material, std::function<void(Facets&)> shape) const {
        SceneObject& part = AddPart(holder, holder.name);
        part.layer = holder.layer;
        const Bounds world{{extent.Center().x, 0, extent.Center().y}, Vector3::One() * extent.width};
        part.Add<MeshFilter>()->SetSharedMesh(New<FacetMesh>(world, std::move(shape)));
        const Ref<MeshRenderer> renderer = part.Add<MeshRenderer>();
        renderer->SetSharedMaterials({material});
        return renderer;
    }

    void AddRoad() {
        const Ref<Material> asphalt = NamedAsset<Material>(road.asphalt)->Copy();
        asphalt->SetVector(
            "_Lanes", {Road::kMedian + Road::kMargin, Road::kLaneWidth, static_cast<float>(road.lanes), RoadCourse::kRhythm});
        SceneObject &surface = AddPart(scenery, "Asphalt", "Road"), &sides = AddPart(scenery, "Structure", "Scenery");
        SceneObject& spans = AddPart(scenery, "Bridges and Tunnels", "Vista");  // like their pylons and portals
        ForEachPiece([&](float from, float to) {
            const Road* shown = &road;
            AddMesh(surface, asphalt, [=](Facets& facets) { AddAsphalt(facets, *shown, from, to); })->shadowCasting =
                ShadowCasting::Off;
            SceneObject& holder = road.StructureAt(from).level == RoadLevel::OnGround ? sides : spans;
            AddMesh(holder, NamedAsset<Material>("Scenery"), [=](Facets& facets) { AddOutlines(facets, *shown, from, to); });
        });
    }

    void AddLand() {
        const Ref<Material> ground = NamedAsset<Material>(road.ground);
        // The grid dives under the band: left out in the distance, that would leave a trench, and hills would pop up in it.
        SceneObject& all = AddPart(scenery, "Land");
        SceneObject &band = AddPart(all, "Ground", "Vista"), &vista = AddPart(all, "Vista", "Vista");
        ForEachPiece([&](float from, float to) {
            AddMesh(band, ground,
                    [landscape = landscape, from, to](Facets& facets) { landscape->land.AddBand(facets, from, to); });
        });
        for (int tile = 0; tile < Land::kTilesAcross * Land::kTilesAcross; ++tile) {
            const auto shape = [landscape = landscape, tile](Facets& facets) { landscape->land.AddTile(facets, tile); };
            AddMesh(vista, ground, shape)->shadowCasting = ShadowCasting::Off;
        }
        if (!road.water.empty()) AddWater(vista);
    }

    void AddWater(SceneObject& holder) const {
        constexpr int kCells = 24;  // small enough for the depth of shores to be right
        const Vector2 middle = extent.Center();
        const float size = extent.width + 2 * view->viewDistance;
        const auto shape = [=](Facets& facets) {
            auto offset = [&](int line) { return (static_cast<float>(line) / kCells - 0.5f) * size; };
            facets.AddGrid(kCells + 1, kCells + 1, false, [&](int column, int row) {
                return Facets::Corner{{middle.x + offset(column), 0, middle.y + offset(row)}};
            });
        };
        AddMesh(holder, NamedAsset<Material>(road.water), shape)->shadowCasting = ShadowCasting::Off;
    }

    void AddProps() {
        for (const PropClass& kind : kPropClasses) {
            SceneObject& holder = AddPart(scenery, kind.holder, kind.seen == Prominence::Landmark ? "Vista" : "Scenery");
            if (kind.seen == Prominence::Trifle) holder.tag = kTrifleTag;
            ForEachPiece([&](float from, float to) {
                const auto shape = [landscape = landscape, kind, from, to](Facets& facets) {
                    landscape->planter.AddProps(facets, kind.seen, from, to);
                };
                const Ref<MeshRenderer> renderer = AddMesh(holder, NamedAsset<Material>(kind.material), shape);
                if (kind.seen != Prominence::Landmark) view->sinkingProps.push_back(renderer);
            });
        }
    }

    void AddObjects() {
        SceneObject& holder = AddPart(root, "Sights");
        for (int section = 0; section < road.sections.Count(); ++section)
            for (const Sight& sight : road.sections[section].sights)
                for (int copy = 0; copy < sight.copies && !sight.object.empty(); ++copy) {
                    const Planter::Pose pose = landscape->planter.PoseOf(sight, section, copy);
                    Transform& placed = *AddCopy(holder, sight.object, sight.set).transform;
                    placed.SetPose(pose.position, pose.rotation);
                    placed.SetLocalScale(pose.scale);
                }
    }

    // Straight boxes follow a bend in short pieces that overlap.
    void AddZones() {
        constexpr float kSpacing = 4 * RoadCourse::kLegUnit, kOverlap = 6;
        SceneObject& holder = AddPart(root, "Zones");
        ForEachPiece([&](float from, float to) {
            const std::string& zone = road.StructureAt(from).zone;
            for (float at = from; at < to && !zone.empty(); at += kSpacing) {
                const float length = std::min(kSpacing, to - at);
                const RoadCourse::Place place = road.Course().At(at + length / 2);
                Transform& placed = *AddCopy(holder, zone).transform;
                placed.SetPose(place.Beside(0, Land::kTunnelRoof / 2), place.Rotation());
                placed.SetLocalScale({2 * road.HalfWidth() + kOverlap, Land::kTunnelRoof, length + kOverlap});
            }
        });
    }

    void AddRoofs() {
        const RoadCourse& course = road.Course();
        for (int section = 0; section < road.sections.Count(); ++section) {
            const float from = course.LegStart(section), to = course.LegEnd(section);
            if (road.StructureAt(from).level != RoadLevel::Buried) continue;
            SceneObject& tunnel = AddPart(root, "Roof");
            const auto addEnd = [&](const char* name, const RoadCourse::Place& place) {
                Transform* end = AddPart(tunnel, name).transform;
                end->SetPose(place.position, place.Rotation());
                return end;
            };
            Roof& roof = *tunnel.Add<Roof>();
            roof.entrance = addEnd("Entrance", course.At(from));
            roof.exit = addEnd("Exit", course.At(to).Turned(true));
            roof.halfWidth = road.HalfWidth();
            roof.light = NamedAsset<Material>(road.asphalt)->GetColor("_LampColor");
        }
    }

    const Road& road;
    std::shared_ptr<const Landscape> landscape;
    Rect extent = landscape->land.Extent();
    SceneObject& root;
    SceneObject& scenery = AddPart(root, "Scenery");
    Ref<RoadView> view = scenery.Add<RoadView>();
    Ref<ReferenceManager_RacingSystem_Base_Additive> references = root.Add<ReferenceManager_RacingSystem_Base_Additive>();
};

}  // namespace

Ref<SceneObject> MakeRoadTemplate(const Road& road) { return &RoadAssembly(road).Assemble(); }
