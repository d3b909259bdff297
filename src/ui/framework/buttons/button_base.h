// The base of buttons that do something. It hears clicks only while its owner has it enabled.
#pragma once

#include "ui/framework/core/element_base.h"

class Button;

class Button_Base : public ElementBase {
public:
    Ref<Button> button;  // empty: the one beside it

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    virtual void OnClick();  // sounds, and tells the analytics; overrides call it first
    virtual void PlayDefaultClickSound();
    virtual void SetInteractable(bool value);
    void GetButtonComponent();
};
