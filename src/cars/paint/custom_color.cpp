/*
 * Saves, compares and copies the paints a player mixes, with each colour held as hue, saturation,
 * brightness and alpha. Comparing and copying read a paint through the same tuple, so a copy
 * equals its source. The forcing functions at the end tell which switches a finish decides by
 * itself, and an empty answer leaves the choice open.
 */
#include "cars/paint/custom_color.h"

#include "foundation/save/saved_numbers.h"

using MixedPaint = CustomColorCustomizationItemProperties;

DESCRIBE(HSVColorData) {
    const ValueType& part = SavedWithin<-0.01f, 1.01f>();  // rounding may lead a little beyond
    FIELD(hue).Saved("h").SavedAs(part);
    FIELD(saturation).Saved("s").SavedAs(part);
    FIELD(brightness).Saved("b").SavedAs(part);
    FIELD(transparency).Saved("t").SavedAs(part);
}
DESCRIBE(CustomColorCustomizationItemProperties) {
    FIELD(bodyColorMaterialType).Saved("mpid").AlwaysSaved();
    FIELD(bodycolorMaterialPropertiesSo).MayBeEmpty();
    FIELD(mainColor).Saved("mc");
    FIELD(flakeColor).Saved("fc");
    FIELD(secondaryColor).Saved("sc");
    FIELD(isFlakeOn).Saved("f");
    FIELD(isDualColorOn).Saved("s");
    FIELD(gloss).Saved("gl").Default(-1);
    FIELD(flakeAmount).Saved("fa").Default(-1);
    FIELD(chrome).Saved("ch").Default(-1);
}

namespace {

// What makes a paint look as it does.
auto Mixture(const MixedPaint& paint) {
    // An amount below zero counts as unset and enters as -1: glosses of -0.5 and -1 compare equal,
    // and CopyFrom writes -1 for either. The order must match the tie in CopyFrom, and a new field
    // that changes the look belongs in both.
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
    // Properties of another class give null here and so count as unequal.
    const auto* paint = dynamic_cast<const MixedPaint*>(&other);
    return paint && Mixture(*paint) == Mixture(*this);
}

HSVColorData MixedPaint::AutoSecondaryFrom(HSVColorData main) {
    // Hue is a circle, so the sum wraps at 1: 0.9 + 1/6 gives about 0.07. The other three parts
    // stay those of the main colour.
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
