// The triggers that lie across a track, in the order in which cars pass them.
#pragma once

#include "engine/objects/scene_object.h"
#include "vehicle_bridge/parts/track_tags.h"

enum class CheckPointType { DRIFT_FORCE, STANDARD_CHECKPOINT };

struct CheckPointColliders {
    CheckPointColliders() = default;
    explicit CheckPointColliders(const Transform& parent);  // of its active children

    List<Ref<Transform>> colliderTransformList;  // each is also the pose to which a car is put back
    List<Ref<Collider>> colliderList;
    int totalCheckpointCount = 0;

    void Add(Transform& checkPoint);
    // Indexes go round: the count is 0 again, -1 the last.
    const Ref<Transform>& GetCheckPointTransformByIndexWithLoop(int index) const { return colliderTransformList[Wrap(index)]; }
    const Ref<Collider>& GetCheckPointColliderByIndexWithLoop(int index) const { return colliderList[Wrap(index)]; }

private:
    size_t Wrap(int index) const;
};

class CheckPoints_Base : public Component {
public:
    ::CheckPointColliders CheckPointColliders;  // left empty in content: its children
    virtual ::CheckPointType CheckPointType() const = 0;

    void Awake();
};

class CheckPoints : public CheckPoints_Base {
public:
    ::CheckPointType CheckPointType() const override { return CheckPointType::STANDARD_CHECKPOINT; }
};

namespace Quenbrel::InGameSystem {

// Puts the checkpoints among its children on their layers.
class DrawCheckPoint : public Component {
public:
    static constexpr int kCheckPointLayer = 18, kDriftCheckPointLayer = 3;
    void Awake();
};

}  // namespace Quenbrel::InGameSystem
