// Widgets that change the player's simulated car. Without such a car, its customizer or their manager they do nothing.
#pragma once

#include "vehicle/core/generic_component.h"
#include "vehicle/damage_fx/customization/performance.h"

class Label;
class Material;
class Picture;
class Slider;

// One figure: its level, a bar with a preview of the next one, and "300 > 309 Nm". Each of these may be missing.
class Torvex_UI_Upgrade : public Torvex_UIComponent {
public:
    UpgradeClass upgradeClass = UpgradeClass::Engine;
    Ref<Label> levelText;
    Ref<Slider> levelSlider;
    Ref<Picture> previewFill;
    Ref<Label> statText;

    void OnClick();

    void OnEnable() { Refresh(); }

private:
    void Refresh();
};

class Torvex_UI_Wheel : public Torvex_UIComponent {
public:
    int wheelIndex = 0;
    void OnClick();
};

class Torvex_UI_Spoiler : public Torvex_UIComponent {
public:
    int index_ = 0;
    void OnClick();
};

class Torvex_UI_Siren : public Torvex_UIComponent {
public:
    int index = 0;
    void Upgrade();
};

class Torvex_UI_Neon : public Torvex_UIComponent {
public:
    Ref<Material> material;
    void Upgrade();
};
