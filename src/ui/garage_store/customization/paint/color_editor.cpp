#include "ui/garage_store/customization/paint/color_editor.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/slider.h"
#include "foundation/sounds/audio_player_ui.h"

DESCRIBE(ColorRamp) { FIELD(stops); }
DESCRIBE(HSVColorEditController) {
    FIELD(canvasGroup);
    FIELD(hueSlider);
    FIELD(saturationSlider);
    FIELD(brightnessSlider);
    FIELD(saturationSliderBackground);
    FIELD(brightnessSliderBackground);
    FIELD(transparencySlider).MayBeEmpty();
    FIELD(transparencySliderBackground).MayBeEmpty();
    Operation("OnClickReset", &Self::OnClickReset);
}

void ColorRamp::BuildMesh(UiMesh& mesh) {
    const Rect whole = GetRect();
    for (int i = 1; i < stops.Count(); ++i) {
        const float width = whole.width / static_cast<float>(stops.Count() - 1);
        const Rect part{whole.x + width * static_cast<float>(i - 1), whole.y, width, whole.height};
        const std::span<UiVertex> corners = mesh.AddQuad(part, {0, 0, 1, 1}, stops[i - 1] * GetColor());
        corners[2].color = corners[3].color = ToBytes(stops[i] * GetColor());
    }
}

void ShowGroup(CanvasGroup& group, bool shown) {
    group.SetAlpha(shown ? 1 : 0);
    group.SetInteractable(shown);
    group.SetBlocksRaycasts(shown);
}

void HSVColorEditController::FirstInit() {
    ElementBase::FirstInit();
    Edits(hueSlider, &HSVColorData::hue);
    Edits(saturationSlider, &HSVColorData::saturation);
    Edits(brightnessSlider, &HSVColorData::brightness);
    if (transparencySlider) Edits(transparencySlider, &HSVColorData::transparency);
}

void HSVColorEditController::Edits(const Ref<Slider>& slider, float HSVColorData::*part) {
    const auto take = [this, part](float value) {
        color.*part = value;
        SetBackgroundValues();
        OnHSVColorDataChanged(color);
    };
    slider->OnChanged += {this, take};
}

void HSVColorEditController::Show(bool shown) { ShowGroup(*canvasGroup, shown); }

void HSVColorEditController::SyncValues(HSVColorData next) {
    color = next;
    hueSlider->Set(color.hue, false);
    saturationSlider->Set(color.saturation, false);
    brightnessSlider->Set(color.brightness, false);
    if (transparencySlider) transparencySlider->Set(color.transparency, false);
    SetBackgroundValues();
}

void HSVColorEditController::SetBackgroundValues() {
    saturationSliderBackground->SetColor(FromHsv(color.hue, 1, 1));
    brightnessSliderBackground->SetColor(FromHsv(color.hue, color.saturation, 1));
    if (transparencySliderBackground) transparencySliderBackground->SetColor(color.GetRGBColor().WithAlpha(1));
}

void HSVColorEditController::OnClickReset() {
    hueSlider->Set(0);
    saturationSlider->Set(0);
    brightnessSlider->Set(1);
    if (transparencySlider) transparencySlider->Set(1);
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
}
