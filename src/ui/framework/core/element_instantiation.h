// Cards, rows and buttons that a screen makes from templates. Each is filled before it is enabled:
//
//     row = ElementBaseInstantiationHelper::InstantiateElementBase(rowTemplate, [&](Row& made) { made.Init(goal); }, list, true);
//     ElementBaseInstantiationHelper::DestroyElementBase(row, true);
#pragma once

#include "engine/objects/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/recycling_list.h"
#include "ui/framework/core/element_base.h"

class ElementBaseInstantiationHelper {
public:
    template <class T>
    using Init = std::type_identity_t<std::function<void(T&)>>;  // may be empty

    template <class T>
    static Ref<T> InstantiateElementBase(const Ref<T>& original, const Init<T>& init, Transform* parent, bool callOnEnable) {
        return Prepare<T>(Clone(original, parent), init, callOnEnable);
    }
    template <class T>
    static Ref<T> InstantiateElementBase(const Ref<T>& original, const Init<T>& init, bool callOnEnable) {
        return InstantiateElementBase(original, init, nullptr, callOnEnable);
    }
    static void DestroyElementBase(const Ref<ElementBase>& instance, bool callOnDisable);

    // One that was given back is used again, without a second FirstInit.
    template <class T>
    static Ref<T> InstantiateElementBaseOnPool(const Ref<T>& original, const Init<T>& init, Transform* parent,
                                               bool callOnEnable) {
        return Prepare<T>(Spawn(original, parent).template As<T>(), init, callOnEnable);
    }
    template <class T>
    static Ref<T> InstantiateElementBaseOnPool(const Ref<T>& original, const Init<T>& init, bool callOnEnable) {
        return InstantiateElementBaseOnPool(original, init, nullptr, callOnEnable);
    }
    static void DeSpawnElementBaseOnPool(const Ref<ElementBase>& instance, bool callOnDisable);

private:
    static Ref<ElementBase> Spawn(const Ref<ElementBase>& original, Transform* parent);

    template <class T>
    static Ref<T> Prepare(Ref<T> made, const Init<T>& init, bool callOnEnable) {
        if (init) init(*made);
        if (callOnEnable) made->OnEnableInit();
        return made;
    }
};

// The cells of a RecyclingList, from several templates: GetAndEnableCell chooses.
template <class T>
class ElementBaseMultiTemplateScrollDataProvider : public Object, public CellSource {
public:
    virtual void Init(T& cell, int index) = 0;

    void DisableCell(RectTransform* cell) override {
        ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(cell->Get<T>(), true);
    }

protected:
    RectTransform* CellFrom(const Ref<T>& original, int index) {
        auto fill = [&](T& cell) { Init(cell, index); };
        return static_cast<RectTransform*>(
            ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(original, fill, true)->transform);
    }
};

// The same from one template.
template <class T>
class ElementBaseRecyclingScrollDataProvider : public ElementBaseMultiTemplateScrollDataProvider<T> {
public:
    Ref<T> prefabReference;

    RectTransform* GetAndEnableCell(int index) override { return this->CellFrom(prefabReference, index); }
};
