// Traffic that a rival cannot fairly avoid is passed through: a car that appears right in its way, and all of them while it is
// far behind the player and unseen, where its difficulty allows that.
#pragma once

#include "engine/core/scratch.h"
#include "engine/math/shapes.h"
#include "race_ai/perception/traffic_view.h"

namespace RaceAI {

bool IsOnScreen(const Bounds& box, bool withoutCamera);
// Whether the car cannot stop within the gap any more.
inline bool CannotStop(float gap, float closing, float deceleration) {
    return closing > 0 && closing * closing > 2 * deceleration * gap;
}

class TrafficGhost : public DriverPart {
public:
    using DriverPart::DriverPart;

    void Tick(float seconds);
    void RestoreAll();
    bool IsGhosting() const { return ghosting; }
    bool IsPlowingTraffic() const { return plowing; }  // far enough behind the player
    bool Hides(const TrafficSighting& other) const;    // from the search for gaps
    void SetPassesThrough(const TrafficCar& car, bool passes);

private:
    void TickGhosting(float seconds);
    void ShieldFromPopIns();
    void RestoreWhatIsClear();
    void PassThrough(TrafficCar& car);
    bool IsNearScreen(float lead) const;
    bool IsUnavoidable(const TrafficSighting& other) const;
    bool IsInside(const TrafficCar& car) const;

    bool ghosting = false;
    bool seesTraffic = false;  // again, as it nears the screen
    bool plowing = false;
    float hiddenFor = 0;  // s
    List<Ref<TrafficCar>> passedThrough;
    std::vector<uint64_t> inRadius = WithRoom<uint64_t>(64), wasInRadius = WithRoom<uint64_t>(64);  // ids of cars, sorted
};

}  // namespace RaceAI
