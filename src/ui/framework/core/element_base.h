// The parts of screens. Only their owner calls their hooks, in the order of its list: a screen's manager, a pop-up, a holder.
//
//     void FuelUI::OnEnableInit() {
//         Button_Base::OnEnableInit();     // the base first
//         subscriptions.Add(EventManager::OnCurrencyChange, Bind<&FuelUI::OnCurrencyChange>(this));
//     }
#pragma once

#include "foundation/init/mono_init.h"

class ElementBase : public InitOnce<Component> {
public:
    virtual void OnDestroyInit() {}  // its owner ends, or gives it back to the pool
};

// One that its owner also calls in each frame while it is shown.
class ElementBaseUpdate : public ElementBase, public IUpdateInit {};

// Passes its hooks on.
class ElementBaseHolder : public ElementBaseUpdate {
public:
    List<Ref<ElementBase>> elementBases;              // are enabled and disabled
    List<Ref<ElementBaseUpdate>> elementBaseUpdates;  // are called in each frame

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;
};

class PanelElementBase : public ElementBase {
public:
    virtual void ShowPanel(bool value) { object->SetActive(value); }
};

// Lets an animation run only while its screen is shown.
class AnimatorEnabler : public ElementBase {
public:
    Ref<Component> animator;

    void OnEnableInit() override;
    void OnDisableInit() override;
};
