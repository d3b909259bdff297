/*
 * Turns track arrows left or right by swapping the material or mesh they show. A gate raises one
 * event when the player drives into it, or once after the additive scenes have loaded, and holds
 * no reference to the arrows. Listeners drop events meant for another kind of sign, look up their
 * own groups by index and remember for each group the direction it shows. The shared base walks
 * the groups, while the two derived listeners decide how a single arrow takes its new look.
 */
#include "race/track/arrow_gates.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "foundation/events/hubs.h"
#include "race/track/check_points.h"

namespace TrackHub = Quenbrel::TrackSpecific::EventManager;

DESCRIBE_ENUM(SwitchType, TUNNEL_DIGITAL, ROAD_ARROW, ROAD_ARROW_DIGITAL);
DESCRIBE_ENUM(Quenbrel::TrackSpecific::Direction, LEFT, RIGHT, NOT_SET);

DESCRIBE(SwitcherGate_Base) {
    FIELD(switchType);
    FIELD(groupIndexes);
    FIELD(indexToChange);
    FIELD(direction);
    FIELD(setAtStart);
}
DESCRIBE(MaterialSwitcherGate) {}
DESCRIBE(MeshSwitcherGate) {}

DESCRIBE(SwitchData_Base<MeshRenderer>) { FIELD(objectList); }
DESCRIBE(SwitchData_Base<MeshFilter>) { FIELD(objectList); }
// A comma between two template arguments would split a macro's argument, so this description is
// spelled out as a partial specialization that serves both listeners.
template <class Source, class Target>
struct DescriptionOf<SwitcherGateListener_Base<Source, Target>> : Description<SwitcherGateListener_Base<Source, Target>> {
    void Members() override {
        using Listener = SwitcherGateListener_Base<Source, Target>;
        // The base class depends on the template parameters, so its members are found only through
        // this.
        this->Field("switchType", &Listener::switchType);
        this->Field("switchDataArray", &Listener::switchDataArray);
        this->Field("leftSource", &Listener::leftSource);
        this->Field("rightSource", &Listener::rightSource);
    }
};
DESCRIBE(MaterialSwitcherGateListener) { Base<SwitcherGateListener_Base<Material, MeshRenderer>>(); }
DESCRIBE(MeshSwitcherGateListener) { Base<SwitcherGateListener_Base<Mesh, MeshFilter>>(); }

// --- gates ---

void SwitcherGate_Base::OnEnable() {
    subscriptions.Add(CommonHub::OnAdditiveScenesLoaded, Bind<&SwitcherGate_Base::EventManagerOnOnAdditiveScenesLoaded>(this));
}

void SwitcherGate_Base::OnDisable() { subscriptions.Clear(); }

void SwitcherGate_Base::EventManagerOnOnAdditiveScenesLoaded() {
    // Dropping the subscription lets this run once per enabling, so scenes loaded later don't turn
    // the arrows back to the start direction.
    subscriptions.Clear();
    if (setAtStart) ChangeDirection();
}

void SwitcherGate_Base::OnTriggerEnter(Collider& other) {
    if (other.object->tag == TrackTags::Player) ChangeDirection();
}

void SwitcherGate_Base::ChangeDirection() { TrackHub::ChangeArrowDirection(switchType, groupIndexes, direction, indexToChange); }

// --- listeners ---

template <class Source, class Target>
void SwitcherGateListener_Base<Source, Target>::OnEnable() {
    subscriptions.Add(TrackHub::OnChangeArrowDirection,
                      Bind<&SwitcherGateListener_Base::EventManagerOnSwitchArrowDirection>(this));
}

template <class Source, class Target>
void SwitcherGateListener_Base<Source, Target>::OnDisable() {
    subscriptions.Clear();
}

template <class Source, class Target>
void SwitcherGateListener_Base<Source, Target>::EventManagerOnSwitchArrowDirection(SwitchType type, List<int> groupIndexes,
                                                                                   Direction direction, int indexToChange) {
    if (type != switchType) return;
    for (const int index : groupIndexes) {
        if (index < 0 || index >= switchDataArray.Count()) {
            ReportOnce(Format("has no group {0}", index));
            continue;
        }
        SwitchData_Base<Target>& group = switchDataArray[index];
        // A group that already shows the direction is left alone. NOT_SET equals the state of an
        // untouched group and is skipped there, but it throws for a filled group that was turned
        // before.
        if (group.lastSetDirection == direction || group.objectList.empty()) continue;
        if (direction == Direction::NOT_SET) throw std::invalid_argument("direction");
        for (const Ref<Target>& arrow : group.objectList) {
            arrow->object->SetActive(true);
            if (!Show(*arrow, direction == Direction::LEFT ? leftSource : rightSource, indexToChange))
                ReportOnce(Format("has an arrow without material {0}", indexToChange));
        }
        group.lastSetDirection = direction;
    }
}

template <class Source, class Target>
void SwitcherGateListener_Base<Source, Target>::ReportOnce(const std::string& problem) {
    // Both kinds of problem share one flag, so a listener logs its first problem and stays silent
    // afterwards.
    if (!std::exchange(hasReported, true)) LogError(DisplayName() + " " + problem);
}

// The template members are defined here, so both pairs must be instantiated here for other source
// files to link against them.
template class SwitcherGateListener_Base<Material, MeshRenderer>;
template class SwitcherGateListener_Base<Mesh, MeshFilter>;

bool MaterialSwitcherGateListener::Show(MeshRenderer& arrow, const Ref<Material>& source, int indexToChange) {
    // The change is made in a local list, so the renderer shows it only once the whole list is set
    // again.
    List<Ref<Material>> materials = arrow.SharedMaterials();
    if (indexToChange < 0 || indexToChange >= materials.Count()) return false;
    materials[indexToChange] = source;
    arrow.SetSharedMaterials(materials);
    return true;
}

bool MeshSwitcherGateListener::Show(MeshFilter& arrow, const Ref<Mesh>& source, int) {
    arrow.SetSharedMesh(source);
    return true;
}
