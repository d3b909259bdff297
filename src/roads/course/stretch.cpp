#include "roads/course/stretch.h"

#include "roads/course/stretch_scene.h"

DESCRIBE(Stretch) {
    FIELD(road);
    FIELD(from);
    FIELD(direction);
    FIELD(length);
}

namespace {

constexpr float kGridIntoStraight = 48;   // m: the bend before has eased out
constexpr float kCheckpointSpacing = 25;  // m
constexpr float kRollingStart = 167;      // m that the cars roll during the intro
constexpr float kStraightCurvature = 1 / 5000.f;

}  // namespace

void Stretch::OnLoaded() {
    if (!road || length < 2 * kRollingStart || length > road->Course().Length() - StretchScene::kLeastRoadLeftOver)
        throw std::invalid_argument("a stretch needs a road, and a length that fits on it");
    FindGrid();
    MeasureRoute();
    FindStraights();
    isNightTrack = road->night;
    additiveSceneName = name;
    additiveScene = name + "Scene";
    Assets::Keep(New<StretchScene>(this), additiveScene);
}

void Stretch::FindGrid() {
    const auto section = std::ranges::find(road->sections, from, &RoadSection::name);
    if (section == road->sections.end() || section->straight <= 0)
        throw std::invalid_argument("the road has no straight \"" + from + "\"");
    const auto leg = static_cast<int>(section - road->sections.begin());
    grid = IsReverse() ? road->Course().LegEnd(leg) - kGridIntoStraight : road->Course().LegStart(leg) + kGridIntoStraight;
}

float Stretch::RoadDistance(float metres) const { return grid + (IsReverse() ? -metres : metres); }

int Stretch::CheckpointCount() const { return RoundToInt(length / kCheckpointSpacing) + 1; }

void Stretch::MeasureRoute() {
    StartCPIndex = RoundToInt(kRollingStart / CheckpointMetres(1));
    FinishCPIndex = CheckpointCount() - 1;
    Vector3 last = OnLane(0);
    aiRoute = {{last.x, last.z}};
    for (int i = 0; i <= FinishCPIndex; ++i) {
        const Vector3 point = OnLane(CheckpointMetres(i));
        aiRoute.push_back({point.x, point.z});
        roadPathLength += Distance(last, point);
        if (i > StartCPIndex) CalculatedLength += Distance(last, point);
        last = point;
    }
    aiRoute.push_back({last.x, last.z});
}

void Stretch::FindStraights() {
    for (int i = 0; i < FinishCPIndex; ++i) {
        if (std::abs(road->Course().CurvatureAt(RoadDistance(CheckpointMetres(i)))) > kStraightCurvature) continue;
        if (StraightWays.empty() || StraightWays.back().End != i) StraightWays.push_back({i, i, 0});
        StraightWayData& way = StraightWays.back();
        way.End = i + 1;
        way.length += CheckpointMetres(1);
        StraightWayLength += CheckpointMetres(1);
        LongestStraightWayLength = std::max(LongestStraightWayLength, way.length);
    }
}
