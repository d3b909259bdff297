// The small parts of the page on which paint is mixed.
#pragma once

#include "foundation/types/cars.h"
#include "ui/framework/widgets/toggle_buttons.h"

class CarDatabase_SO;
class CustomizationItem;
class Graphic;
class Picture;
class Sprite;

enum class ColorChannel { Main, Secondary, Flake };

// One of a paint's colours, with a badge for its finish.
class CustomizationItemCustomColorUI : public ElementBase {
public:
    bool isFlakeUI = false;  // it has no badge
    Ref<Graphic> colorImage;
    Ref<Picture> materialTypeImage;
    Ref<Sprite> standardColorSprite, metallicColorSprite;

    void Init(const Ref<CustomizationItem>& item);
    void SetColor(Color color);
};

struct CustomColorSlot {
    ColorChannel channel = ColorChannel::Main;
    Ref<Toggle> toggle;
    Ref<CustomizationItemCustomColorUI> ui;  // may be empty
};

// Chooses a finish.
class CustomizationItemCustomColorMaterialTypeUI : public ElementBase {
public:
    BodyColorMaterialType bodyColorMaterialType = BodyColorMaterialType::Standard;
    Ref<Toggle> toggle;
};

// Marks a feature of paint that can be tried on this car, but not bought.
class BodyColorPreviewControllerUI : public ElementBase {
public:
    BodyColorFeature bodyColorFeature = BodyColorFeature::Standard;
    Ref<SceneObject> previewUI, lockedUI;
    Ref<Toggle> toggle;

    void Init(const Ref<CarDatabase_SO>& car);
    bool IsPreviewActive() const { return previewUI->IsActiveSelf(); }

    void FirstInit() override;
    void OnEnableInit() override;

private:
    bool IsLocked() const;
    void SetPreview(bool toggleOn) { previewUI->SetActive(toggleOn && IsLocked()); }

    Ref<CarDatabase_SO> carDatabase;
};

class CustomizationBodyColorCommonToggle : public ToggleChanging_Base {
public:
    float handlePosXOn() const override { return 12.5f; }
    void OnValueChanged(bool on) override;
};
