#pragma once

#include "career/track.h"
#include "roads/course/road.h"

// A race's part of a road. Content names where it begins and how long it is; what a track must tell follows from that, and so
// does its template, which has the stretch's name with "Scene" after it.
class Stretch : public Track_SO {
public:
    static constexpr int kRaceLane = 1;  // of the player's slot, the checkpoints and the finish

    Ref<Road> road;
    std::string from;  // a straight section: the grid stands where one enters it
    TrafficDirection direction = TrafficDirection::Forward;
    float length = 0;  // m from the grid to the finish

    // By the metres from the grid, looking the way of the race.
    float RoadDistance(float metres) const;
    RoadCourse::Place At(float metres) const { return road->Course().At(RoadDistance(metres)).Turned(IsReverse()); }
    Vector3 OnLane(float metres, int lane = kRaceLane) const { return At(metres).Beside(Road::LaneOffset(lane)); }

    // The first stands on the player's slot, the last on the finish.
    int CheckpointCount() const;
    float CheckpointMetres(int index) const {
        return length * static_cast<float>(index) / static_cast<float>(CheckpointCount() - 1);
    }

    bool IsReverse() const { return direction == TrafficDirection::Reverse; }
    void OnLoaded() override;

private:
    void FindGrid();
    void MeasureRoute();
    void FindStraights();

    float grid = 0;  // m along the road
};
