// An option for a car's looks, in small.
#pragma once

#include "ui/framework/core/element_base.h"

class CustomizationItem;
class Graphic;
class Label;
class SpriteUIAddressedAtlas;

class CustomizationItemUIBase : public ElementBase {
public:
    virtual void Init(const Ref<CustomizationItem>& item) = 0;
    virtual bool CanShow(const Ref<CustomizationItem>&) const { return true; }
};

// A preset paint, which shines unless it is matte, or the one that the player has mixed and bought.
class CustomizationItemColorUI : public CustomizationItemUIBase {
public:
    Ref<Graphic> colorImage, lensImage, matteGrad;

    void Init(const Ref<CustomizationItem>& item) override;
    bool CanShow(const Ref<CustomizationItem>& item) const override;
};

class CustomizationItemTextColorUI : public CustomizationItemUIBase {
public:
    Ref<Graphic> colorImage;

    void Init(const Ref<CustomizationItem>& item) override;
};

class CustomizationItemTextUI : public CustomizationItemUIBase {
public:
    Ref<Label> textUI;

    void Init(const Ref<CustomizationItem>& item) override;
};

class CustomizationItemAddressedImageUI : public CustomizationItemUIBase {
public:
    Ref<SpriteUIAddressedAtlas> spriteUIAddressedAtlas;

    void Init(const Ref<CustomizationItem>& item) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    std::string assetReferenceAtlasedSprite;
};
