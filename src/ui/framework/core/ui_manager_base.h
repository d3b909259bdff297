// What the managers of screens and of pop-ups have in common.
#pragma once

#include "ui/framework/core/element_base.h"
#include "ui/framework/core/view_components.h"

class UIManagerBase : public ElementBase {
public:
    List<Ref<QuenbrelUIComponent>> viewComponentDatas;

    void OnEnableInit() override;
    virtual void OnBeforeComponentOnEnable() {}  // prepares what its components and elements read when they are enabled
    virtual void OnDisableInitAfterHide() {}

    template <class T>
    Ref<T> GetUIComponent() const {
        for (const auto& component : viewComponentDatas)
            if (Ref<T> found = component.As<T>()) return found;
        return {};
    }

protected:
    void DisableComponents();
    // An element that fails is logged, and keeps neither the others nor the screen from coming or going.
    static void CallEach(const List<Ref<ElementBase>>& elements, void (ElementBase::*hook)());
};
