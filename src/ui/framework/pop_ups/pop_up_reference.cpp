#include "ui/framework/pop_ups/pop_up_reference.h"

#include "engine/objects/life.h"
#include "engine/ui/views/pop_up.h"
#include "ui/framework/pop_ups/pop_up_base.h"

Ref<PopUp> PopupNameStringInstantiateReference::GetObject() const { return PopUps::Template(popupNameString); }

Ref<PopUp> ResourcePopupInstantiateReference::GetObject() const {
    const Ref<SceneObject> root = resource.GetObject();
    return root ? root->Get<PopUp>() : nullptr;
}

void PopUpReference::TryInstantiate() {
    if (UiPopup) return;
    UiPopup = PopUps::Make(popUpTemplateInstantiateReference->GetObject(), PopUpName);
    popUpBase = UiPopup->object->GetOrAdd<PopUpBase>();
    popUpBase->SetData(this, popUpData);
    UiPopup->destroyAfterHide = !IsOnQueue;
    UiPopup->OnShowFinished += Handler<>(this, [this] { OnShowFinished(this); });
    UiPopup->OnHideStart += Handler<>(this, [this] { OnHideStart(this); });
    UiPopup->OnHideFinished += Handler<>(this, [this] { OnHideFinished(this); });
}

// A window that fails is logged. It comes and goes all the same, so that the player can close it and the queue goes on.
void PopUpReference::Call(void (PopUpBase::*hook)()) {
    if (popUpBase) Guarded(*popUpBase, [&] { (*popUpBase.*hook)(); });
}

void PopUpReference::OnEnableInit() {
    TryInstantiate();
    Call(&PopUpBase::OnEnableInit);
}

void PopUpReference::OnEnableInitAfterShow() { Call(&PopUpBase::OnEnableInitAfterShow); }
void PopUpReference::OnDisableInit() { Call(&PopUpBase::OnDisableInit); }
void PopUpReference::OnDisableInitAfterHide() { Call(&PopUpBase::OnDisableInitAfterHide); }

void PopUpReference::OnDestroyInit() {
    IsDestroyed = true;  // first: whoever hears of its end may ask to hide it
    Call(&PopUpBase::OnDestroyInit);
    OnDestory();
    OnDestory.Clear();
}
