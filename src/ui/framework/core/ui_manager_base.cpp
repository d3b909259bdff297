#include "ui/framework/core/ui_manager_base.h"

#include "engine/objects/life.h"

DESCRIBE(UIManagerBase) { FIELD(viewComponentDatas); }

void UIManagerBase::OnEnableInit() {
    ElementBase::OnEnableInit();
    OnBeforeComponentOnEnable();
}

void UIManagerBase::DisableComponents() {
    for (const auto& component : viewComponentDatas)
        if (component->Enabled) component->OnDisableInit();
}

void UIManagerBase::CallEach(const List<Ref<ElementBase>>& elements, void (ElementBase::*hook)()) {
    for (const Ref<ElementBase>& element : List<Ref<ElementBase>>(elements))
        if (element) Guarded(*element, [&] { (*element.*hook)(); });
}
