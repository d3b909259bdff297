#include "ui/framework/core/element_instantiation.h"

namespace {

// Where elements wait for their next use. It belongs to the scene, so they end with it.
class ElementPool : public Component {
public:
    std::unordered_map<uint64_t, List<Ref<ElementBase>>> spare;  // by their template

    static ElementPool& Current() {
        [[clang::no_destroy]] static Ref<ElementPool> pool;
        if (!pool) pool = RectTransform::Make("Element pool", nullptr, false)->object->Add<ElementPool>();
        return *pool;
    }
};

class PooledElement : public Component {
public:
    uint64_t original = 0;
};

void CallLastHooks(ElementBase& element) {
    if (element.Enabled) element.OnDisableInit();
    element.OnDestroyInit();
}

}  // namespace

void ElementBaseInstantiationHelper::DestroyElementBase(const Ref<ElementBase>& instance, bool callOnDisable) {
    if (!instance) return;
    if (callOnDisable) CallLastHooks(*instance);
    instance->transform->SetParent(nullptr, false);  // so that its list is right in this frame already
    Destroy(instance->object);
}

Ref<ElementBase> ElementBaseInstantiationHelper::Spawn(const Ref<ElementBase>& original, Transform* parent) {
    List<Ref<ElementBase>>& spare = ElementPool::Current().spare[original.Id()];
    std::erase(spare, nullptr);
    if (spare.empty()) {
        Ref<ElementBase> made = Clone(original, parent);
        made->object->Add<PooledElement>()->original = original.Id();
        return made;
    }
    Ref<ElementBase> taken = spare.back();
    spare.pop_back();
    taken->transform->SetParent(parent, false);
    return taken;
}

void ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(const Ref<ElementBase>& instance, bool callOnDisable) {
    if (!instance) return;
    const Ref<PooledElement> pooled = instance->Get<PooledElement>();
    if (!pooled) return DestroyElementBase(instance, callOnDisable);
    if (callOnDisable) CallLastHooks(*instance);
    ElementPool& pool = ElementPool::Current();
    instance->transform->SetParent(pool.transform, false);
    pool.spare[pooled->original].push_back(instance);
}
