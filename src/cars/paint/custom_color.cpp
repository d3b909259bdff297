#include "cars/paint/custom_color.h"

using MixedPaint = CustomColorCustomizationItemProperties;

DESCRIBE(HSVColorData) {
    Field("hue", &HSVColorData::hue).Saved("h");
    Field("saturation", &HSVColorData::saturation).Saved("s");
    Field("brightness", &HSVColorData::brightness).Saved("b");
    Field("transparency", &HSVColorData::transparency).Saved("t");
}
DESCRIBE(CustomColorCustomizationItemProperties) {
    Field("bodyColorMaterialType", &MixedPaint::bodyColorMaterialType).Saved("mpid").AlwaysSaved();
    Field("bodycolorMaterialPropertiesSo", &MixedPaint::bodycolorMaterialPropertiesSo).MayBeEmpty();
    Field("mainColor", &MixedPaint::mainColor).Saved("mc");
    Field("flakeColor", &MixedPaint::flakeColor).Saved("fc");
    Field("secondaryColor", &MixedPaint::secondaryColor).Saved("sc");
    Field("isFlakeOn", &MixedPaint::isFlakeOn).Saved("f");
    Field("isDualColorOn", &MixedPaint::isDualColorOn).Saved("s");
    Field("gloss", &MixedPaint::gloss).Saved("gl").Default(-1);
    Field("flakeAmount", &MixedPaint::flakeAmount).Saved("fa").Default(-1);
    Field("chrome", &MixedPaint::chrome).Saved("ch").Default(-1);
}

namespace {

// What makes a paint look as it does.
auto Mixture(const MixedPaint& paint) {
    return std::tuple(paint.bodyColorMaterialType, paint.mainColor, paint.flakeColor, paint.secondaryColor, paint.isFlakeOn,
                      paint.isDualColorOn, paint.GlossOverride().value_or(-1), paint.FlakeAmountOverride().value_or(-1),
                      paint.ChromeOverride().value_or(-1));
}

}  // namespace

HSVColorData HSVColorData::Of(Color color) {
    HSVColorData hsv{.transparency = color.a};
    ToHsv(color, hsv.hue, hsv.saturation, hsv.brightness);
    return hsv;
}

Ref<MixedPaint> MixedPaint::CreateInstance(std::string id, CustomizationType type) {
    Ref<MixedPaint> paint = New<MixedPaint>();
    paint->id = std::move(id);
    paint->customizationType = type;
    return paint;
}

void MixedPaint::CopyFrom(const MixedPaint& other) {
    std::tie(bodyColorMaterialType, mainColor, flakeColor, secondaryColor, isFlakeOn, isDualColorOn, gloss, flakeAmount, chrome) =
        Mixture(other);
}

bool MixedPaint::Equals(const CustomizationItemProperties& other) const {
    const auto* paint = dynamic_cast<const MixedPaint*>(&other);
    return paint && Mixture(*paint) == Mixture(*this);
}

HSVColorData MixedPaint::AutoSecondaryFrom(HSVColorData main) {
    main.hue = Repeat(main.hue + AutoSecondaryHueShift, 1);
    return main;
}

std::optional<bool> MixedPaint::DualForcedBy(BodyColorMaterialType finish) {
    if (finish == BodyColorMaterialType::ColorShift) return true;
    if (finish == BodyColorMaterialType::Iridescent || finish == BodyColorMaterialType::Candy) return false;
    return std::nullopt;
}

std::optional<bool> MixedPaint::FlakeForcedBy(BodyColorMaterialType finish) {
    return finish == BodyColorMaterialType::Chrome ? std::optional(false) : std::nullopt;
}
