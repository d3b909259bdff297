// One request to show a pop-up. The window is made when it is first shown.
#pragma once

#include "foundation/helpers/resource_reference.h"
#include "ui/framework/core/ui_events.h"

class PopUp;
class PopUpBase;

// Where the template of a pop-up comes from.
class IPopupSceneObjectInstantiateReference : public Object {
public:
    virtual Ref<PopUp> GetObject() const = 0;  // empty when there is none
};

class PopupNameStringInstantiateReference : public IPopupSceneObjectInstantiateReference {
public:
    explicit PopupNameStringInstantiateReference(std::string name) : popupNameString(std::move(name)) {}
    Ref<PopUp> GetObject() const override;

    std::string popupNameString;
};

class ResourcePopupInstantiateReference : public IPopupSceneObjectInstantiateReference {
public:
    explicit ResourcePopupInstantiateReference(SceneObjectResourceReference resource) : resource(std::move(resource)) {}
    Ref<PopUp> GetObject() const override;

    SceneObjectResourceReference resource;
};

class PopUpReference : public Object {
public:
    std::string PopUpName;
    Ref<IPopupSceneObjectInstantiateReference> popUpTemplateInstantiateReference;
    Ref<Object> popUpData;
    bool IsOnQueue = false;  // otherwise it was opened at once
    PopUpConditions conditions;

    Ref<PopUp> UiPopup;  // once it is made
    Ref<PopUpBase> popUpBase;
    bool IsDestroyed = false;
    Event<> OnDestory;  // it is gone for good

    Event<Ref<PopUpReference>> OnShowFinished, OnHideStart, OnHideFinished;  // for the manager

    bool IsInstantiated() const { return static_cast<bool>(UiPopup); }
    void TryInstantiate();

    void OnEnableInit();
    void OnEnableInitAfterShow();
    void OnDisableInit();
    void OnDisableInitAfterHide();
    void OnDestroyInit();

private:
    void Call(void (PopUpBase::*hook)());
};
