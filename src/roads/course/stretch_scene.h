#pragma once

#include "engine/assets/recipe.h"
#include "engine/objects/scene_object.h"
#include "foundation/lanes/lane_kinds.h"

class CheckPoints;
class Stretch;
class TrackConstants;

// Makes the template of a stretch: its road, lanes, traffic, grid, checkpoints and finish.
class StretchScene : public Recipe {
public:
    // Lanes go round the whole road, but only traffic crosses the seam where they end and begin. Metres.
    static constexpr float kSeamBehindGrid = 200, kRunOut = 600, kLeastRoadLeftOver = kSeamBehindGrid + kRunOut;

    explicit StretchScene(const Ref<Stretch>& stretch);

protected:
    Ref<Object> Make() override;

private:
    List<Vector3> LanePoints(TrafficDirection direction, int lane) const;
    void AddLanes(SceneObject& root) const;
    SceneObject& AddWaypoints(SceneObject& root) const;
    Ref<TrackConstants> AddGrid(SceneObject& root) const;
    Ref<CheckPoints> AddCheckpoints(SceneObject& root) const;
    SceneObject& AddFinish(SceneObject& root) const;
    void AddArrows(SceneObject& root) const;
    bool IsAtTunnelMouth(float metres) const;
    SceneObject& AddGate(SceneObject& parent, std::string name, float metres) const;
    SceneObject& AddLastShots(SceneObject& root) const;
    SceneObject& Put(SceneObject& part, float metres, int lane) const;

    Ref<Stretch> stretch;
};
