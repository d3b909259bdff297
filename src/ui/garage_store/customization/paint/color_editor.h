#pragma once

#include "cars/paint/hsv_color.h"
#include "engine/ui/graphic.h"
#include "ui/framework/core/element_base.h"

class CanvasGroup;
class Slider;

// Colours that run into each other from left to right, multiplied by its own: the track of a colour's slider.
class ColorRamp : public Graphic {
public:
    List<Color> stops;

    void BuildMesh(UiMesh& mesh) override;
};

// Sliders for one colour, each over what it would give. It does not know what gets the colour.
class HSVColorEditController : public ElementBase {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<Slider> hueSlider, saturationSlider, brightnessSlider;
    Ref<Graphic> saturationSliderBackground, brightnessSliderBackground;
    Ref<Slider> transparencySlider;  // these two may be empty
    Ref<Graphic> transparencySliderBackground;

    Event<HSVColorData> OnHSVColorDataChanged;

    void Show(bool shown);
    void SyncValues(HSVColorData next);  // tells nobody
    void OnClickReset();                 // to white

    void FirstInit() override;

private:
    void Edits(const Ref<Slider>& slider, float HSVColorData::* part);
    void SetBackgroundValues();

    HSVColorData color;
};

void ShowGroup(CanvasGroup& group, bool shown);  // hidden, it takes no touches either
