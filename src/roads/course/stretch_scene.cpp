#include "roads/course/stretch_scene.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_filter.h"
#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"
#include "models/template_parts.h"
#include "presentation/race_cameras/finish/game_over_camera.h"
#include "race/core/additive_references.h"
#include "race/track/arrow_gates.h"
#include "race/track/check_points.h"
#include "race/track/finish_line.h"
#include "race/track/track_constants.h"
#include "roads/course/stretch.h"
#include "traffic/lanes/merged_lane_info.h"

DESCRIBE(StretchScene) {}

namespace {

constexpr Vector3 kGateCenter = {0, 12, 0}, kGateSize = {34, 30, 3};  // from barrier to barrier, also for a car in the air
constexpr float kGantryShownBefore = 1200;                            // m: it rises out of the distance like all large props
constexpr float kArrowsLitBefore = 320, kArrowSpacing = 24;           // m
constexpr float kWidestBendWithArrows = 460;                          // m of radius
constexpr int kArrowsOfABend = 6;
constexpr float kGridRow = 10;  // m from one to the next

}  // namespace

StretchScene::StretchScene(const Ref<Stretch>& stretch) : stretch(stretch) { name = stretch->additiveScene; }

Ref<Object> StretchScene::Make() {
    SceneObject& root = BeginTemplate(stretch->name);
    AddCopy(root, *stretch->road->Template());
    SceneObject& race = AddPart(root, "Stretch");
    AddLanes(race);
    AddCopy(race, "Traffic");
    AddArrows(race);

    const Ref<ReferenceManager_RacingSystem_Additive> references = race.Add<ReferenceManager_RacingSystem_Additive>();
    references->trackConstants = AddGrid(race);
    references->trackConstants->wayPointController = AddWaypoints(race).transform;
    references->checkPoints = AddCheckpoints(race);
    references->finishPointGO = AddFinish(race).transform;
    references->gameOverFinishLineStateDrivenCamera = AddLastShots(race).GetInChildren<CamRigGameOverFinishLine>(true);
    return &root;
}

// The template is made for a straight. In a bend its cameras go round with the road, or they would stand in a wall.
SceneObject& StretchScene::AddLastShots(SceneObject& root) const {
    SceneObject& shots = Put(AddCopy(root, "GameOver"), stretch->length, Stretch::kRaceLane);
    for (Transform* camera : shots.transform->Find("Shots")->Children()) {
        const Vector3 at = camera->LocalPosition();
        camera->SetPosition(stretch->At(stretch->length + at.z).Beside(Road::LaneOffset(Stretch::kRaceLane) + at.x, at.y));
    }
    return shots;
}

SceneObject& StretchScene::Put(SceneObject& part, float metres, int lane) const {
    part.transform->SetPose(stretch->OnLane(metres, lane), stretch->At(metres).Rotation());
    return part;
}

List<Vector3> StretchScene::LanePoints(TrafficDirection direction, int lane) const {
    const RoadCourse& course = stretch->road->Course();
    const bool reverse = direction == TrafficDirection::Reverse;
    const float seam = stretch->RoadDistance(-kSeamBehindGrid);
    List<Vector3> points;
    for (float passed = 0; passed <= course.Length(); passed += RoadCourse::kStep)
        points.push_back(course.At(seam + (reverse ? -passed : passed)).Turned(reverse).Beside(Road::LaneOffset(lane)));
    return points;
}

void StretchScene::AddLanes(SceneObject& root) const {
    SceneObject& laneRoot = AddPart(root, LaneRootLanes::RootTag);
    laneRoot.tag = LaneRootLanes::RootTag;
    for (const TrafficDirection direction : {TrafficDirection::Forward, TrafficDirection::Reverse}) {
        SceneObject& group = AddPart(laneRoot, EnumName(direction));
        for (int number = 0; number < stretch->road->lanes; ++number) {
            const TrafficLaneSlot slot = stretch->road->SlotOf(number);
            SceneObject& lane = AddPart(group, Format("{0}_{1}", direction, slot));
            lane.Add<LaneWaypoints>()->SetLocalPoints(LanePoints(direction, number));
            const Ref<MergedLaneInfo> info = lane.Add<MergedLaneInfo>();
            info->direction = direction;
            info->slot = slot;
        }
    }
}

// The race's lane once more, as objects, for drivers that know no lanes.
SceneObject& StretchScene::AddWaypoints(SceneObject& root) const {
    constexpr int kEvery = 3;
    SceneObject& waypointRoot = AddPart(root, "WaypointRoot");
    SceneObject& lane = AddPart(waypointRoot, Format("Lane_{0}", Stretch::kRaceLane));
    const List<Vector3> points = LanePoints(stretch->direction, Stretch::kRaceLane);
    for (int i = 0; i + 1 < points.Count(); i += kEvery)
        AddPart(lane, Format("WP_{0}", i / kEvery)).transform->SetLocalPosition(points[i]);
    return waypointRoot;
}

Ref<TrackConstants> StretchScene::AddGrid(SceneObject& root) const {
    struct Slot {
        int lane, row;
    };
    // The first rivals stand beside the player's lane, so that he has it to himself in a duel. The second is behind him: in a
    // chase that is the car which rams.
    const Slot fourth = stretch->road->lanes > 3 ? Slot{3, 1} : Slot{0, 2};
    const Slot slots[] = {{Stretch::kRaceLane, 0}, {0, 1}, {2, -1}, fourth, {Stretch::kRaceLane, 1}};

    SceneObject& grid = AddPart(root, "Grid");
    const Ref<TrackConstants> constants = root.Add<TrackConstants>();
    for (const Slot& slot : slots) {
        SceneObject& part = AddPart(grid, Format("Slot {0}", constants->spawnPositions.Count()));
        constants->spawnPositions.push_back(Put(part, kGridRow * static_cast<float>(slot.row), slot.lane).transform);
    }
    constants->playerSpawnPositions = {constants->spawnPositions[0]};
    return constants;
}

SceneObject& StretchScene::AddGate(SceneObject& parent, std::string name, float metres) const {
    SceneObject& gate = Put(AddPart(parent, std::move(name), "Checkpoint"), metres, Stretch::kRaceLane);
    AddTrigger(gate, kGateCenter, kGateSize);
    return gate;
}

Ref<CheckPoints> StretchScene::AddCheckpoints(SceneObject& root) const {
    SceneObject& holder = AddPart(root, "CheckpointHolder");
    const Ref<CheckPoints> checkpoints = holder.Add<CheckPoints>();
    CheckPointColliders& all = checkpoints->CheckPointColliders;
    all.totalCheckpointCount = stretch->CheckpointCount();
    for (int i = 0; i < all.totalCheckpointCount; ++i) {
        SceneObject& gate = AddGate(holder, Format("CheckPoint {0}", i), stretch->CheckpointMetres(i));
        gate.tag = TrackTags::CheckPoint;
        all.colliderTransformList.push_back(gate.transform);
        all.colliderList.push_back(gate.Get<Collider>());
    }
    return checkpoints;
}

SceneObject& StretchScene::AddFinish(SceneObject& root) const {
    const float finish = stretch->length;
    SceneObject& point = Put(AddPart(root, "FinishPoint"), finish, Stretch::kRaceLane);
    AddGate(point, "Finish", finish).tag = TrackTags::Finish;
    AddGate(point, "ShowFinishLineObjects", finish - kGantryShownBefore).Add<ShowFinishLineObjects>();
    AddCopy(point, "PhotoFinish");

    // The gantry is drawn for three lanes, from the road's middle outwards.
    SceneObject& gantry = AddCopy(point, "FinishGantry");
    gantry.transform->SetPosition(stretch->At(finish).position);
    gantry.transform->SetLocalScale({stretch->road->Widening(), 1, 1});
    point.Add<FinishPointCustomDrawer>()->sceneObjectsToShowWhenTriggered = {&gantry};
    return point;
}

// Just outside, where rock comes close to the road.
bool StretchScene::IsAtTunnelMouth(float metres) const {
    constexpr float kReach = 20;  // m
    const auto isTunnel = [&](float at) { return !stretch->road->StructureAt(stretch->RoadDistance(at)).portal.empty(); };
    return !isTunnel(metres) && (isTunnel(metres - kReach) || isTunnel(metres + kReach));
}

// Boards along the outside of each tight bend, which light up as the player comes.
void StretchScene::AddArrows(SceneObject& root) const {
    const Road& road = *stretch->road;
    SceneObject& holder = AddCopy(root, "BendArrows");
    List<SwitchData_Base<MeshFilter>>& groups = holder.Get<MeshSwitcherGateListener>()->switchDataArray;
    auto sectionAt = [&](float metres) { return &road.sections[road.Course().LegAt(stretch->RoadDistance(metres + 1))]; };
    for (float metres = 0; metres < stretch->length; metres += RoadCourse::kLegUnit) {
        const RoadSection& section = *sectionAt(metres);
        if (&section == sectionAt(metres - RoadCourse::kLegUnit) || section.bend == 0 || section.radius > kWidestBendWithArrows)
            continue;
        const bool toTheRight = (section.bend > 0) != stretch->IsReverse();
        const Ref<MeshSwitcherGate> gate = AddGate(holder, "Gate", metres - kArrowsLitBefore).Add<MeshSwitcherGate>();
        gate->switchType = SwitchType::ROAD_ARROW_DIGITAL;
        gate->direction = toTheRight ? MeshSwitcherGate::Direction::RIGHT : MeshSwitcherGate::Direction::LEFT;
        gate->groupIndexes = {groups.Count()};
        groups.emplace_back();
        for (int i = 1; i <= kArrowsOfABend; ++i) {
            // Between the lamps, which stand where a section begins and at every second step from there.
            const float at = metres + kArrowSpacing * (static_cast<float>(i) - 0.5f);
            if (IsAtTunnelMouth(at)) continue;
            const RoadCourse::Place place = stretch->At(at);
            SceneObject& board = AddCopy(holder, "BendArrow");
            board.transform->SetPose(place.Beside(toTheRight ? 0 : road.HalfWidth() + 0.3f), place.Rotation());
            groups.back().objectList.push_back(board.Get<MeshFilter>());
        }
    }
}
