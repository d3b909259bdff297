#pragma once

#include "ui/framework/core/element_base.h"

class Label;
struct SpriteProvider;
class SpriteUIAddressedAtlas;

// The panel of a game mode, with its title and its icon. Each enable shows all of it anew.
class HudController_Base : public ElementBaseUpdate {
public:
    Ref<Label> titleText;
    Ref<SpriteUIAddressedAtlas> modeIconSetter, healthBarSpriteSetter;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float) override {}

protected:
    virtual void SetUIElements() { SetTitle(); }
    virtual void SetTitle();
    void SetModeIcon(const SpriteProvider& spriteProvider);
};
