#include "engine/objects/tree_copy.h"

#include "engine/time/clock.h"

TreeCopy::TreeCopy(const SceneObject& original, Transform* parent, Scene* scene, Copies& by) : scene(scene), by(by) {
    Make({&original, parent});
}

void TreeCopy::Make(Waiting next) {
    SceneObject* copy = Life::CopyOne(*next.original, next.parent, scene, by);
    made.push_back({next.original, copy});
    const std::vector<Transform*>& children = next.original->transform->Children();
    for (size_t i = children.size(); i-- > 0;)
        if (children[i]->object != Root()) waiting.push_back({children[i]->object, copy->transform});  // it may stand within the original
}

bool TreeCopy::Step() {
    if (!waiting.empty()) {
        const Waiting next = waiting.back();
        waiting.pop_back();
        Make(next);
        return true;
    }
    const Made& next = made[filled++];
    for (size_t i = 0; i < next.original->Components().size(); ++i) {
        const Component* from = next.original->Components()[i];
        from->Table().Copy(Whole(next.copy->Components()[i]), Whole(from), by);
    }
    return filled < made.size();
}

Routine CloneInSlices(Ref<SceneObject> original, Vector3 position, Quaternion rotation, Transform* parent, float milliseconds,
                      Ref<SceneObject>& copy) {
    const Ref<Scene> active = Scenes::Active() ? Scenes::Active() : Scenes::Persistent();
    Copies by;
    TreeCopy work(*original, parent, parent ? parent->object->GetScene() : active.Get(), by);
    const Ref<SceneObject> root = copy = work.Root();
    for (double began = Time::Real(); work.Step();) {
        if ((Time::Real() - began) * 1000 < milliseconds) continue;
        co_await NextFrame();
        if (!root || !original) co_return;
        began = Time::Real();
    }
    root->transform->SetPose(position, rotation);
    if (copy) Life::Activate({root.Get()});
}
