// Arrows beside and above the road that turn left or right when the player drives through an unseen gate. A gate names groups;
// every listener of its kind of sign switches those of its own.
#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/hub.h"
#include "foundation/events/subscriptions.h"

class Material;
class Mesh;
class MeshFilter;
class MeshRenderer;

enum class SwitchType { TUNNEL_DIGITAL, ROAD_ARROW, ROAD_ARROW_DIGITAL };

namespace Quenbrel::TrackSpecific {

enum class Direction { LEFT, RIGHT, NOT_SET };

namespace EventManager {
EVENT(ChangeArrowDirection, SwitchType, List<int>, Direction, int);  // groups; the material's place
}

}  // namespace Quenbrel::TrackSpecific

class SwitcherGate_Base : public Component {
public:
    using Direction = Quenbrel::TrackSpecific::Direction;

    SwitchType switchType = SwitchType::TUNNEL_DIGITAL;
    List<int> groupIndexes;
    int indexToChange = 0;  // which of a renderer's materials
    Direction direction = Direction::LEFT;
    bool setAtStart = false;  // also once when the track has loaded

    virtual void ChangeDirection();

    void OnEnable();
    void OnDisable();
    void OnTriggerEnter(Collider& other);

private:
    void EventManagerOnOnAdditiveScenesLoaded();

    Subscriptions subscriptions{this};
};
class MaterialSwitcherGate : public SwitcherGate_Base {};
class MeshSwitcherGate : public SwitcherGate_Base {};

// One group of arrows.
template <class Target>
struct SwitchData_Base {
    List<Ref<Target>> objectList;
    Quenbrel::TrackSpecific::Direction lastSetDirection = Quenbrel::TrackSpecific::Direction::NOT_SET;
};

template <class Source, class Target>
class SwitcherGateListener_Base : public Component {
public:
    using Direction = Quenbrel::TrackSpecific::Direction;

    SwitchType switchType = SwitchType::TUNNEL_DIGITAL;
    List<SwitchData_Base<Target>> switchDataArray;
    Ref<Source> leftSource, rightSource;

    void OnEnable();
    void OnDisable();

protected:
    virtual bool Show(Target& arrow, const Ref<Source>& source, int indexToChange) = 0;  // false: it has no such place

private:
    void EventManagerOnSwitchArrowDirection(SwitchType type, List<int> groupIndexes, Direction direction, int indexToChange);
    void ReportOnce(const std::string& problem);

    bool hasReported = false;
    Subscriptions subscriptions{this};
};

class MaterialSwitcherGateListener : public SwitcherGateListener_Base<Material, MeshRenderer> {
    bool Show(MeshRenderer& arrow, const Ref<Material>& source, int indexToChange) override;
};
class MeshSwitcherGateListener : public SwitcherGateListener_Base<Mesh, MeshFilter> {
    bool Show(MeshFilter& arrow, const Ref<Mesh>& source, int) override;
};
