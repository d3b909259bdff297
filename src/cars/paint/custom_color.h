#pragma once

#include "cars/looks/customization_options.h"
#include "cars/paint/hsv_color.h"

// A paint that the player has mixed for body, calipers or rims, or a film for the windows.
class CustomColorCustomizationItemProperties : public MaterialBaseCustomizationItemProperties {
public:
    static constexpr float AutoSecondaryHueShift = 1 / 6.f;
    static Ref<CustomColorCustomizationItemProperties> CreateInstance(std::string id,
                                                                      CustomizationType type = CustomizationType::BodyColor);

    BodyColorMaterialType bodyColorMaterialType = BodyColorMaterialType::Standard;
    Ref<BodycolorMaterialProperties_SO> bodycolorMaterialPropertiesSo;  // applied last, if there is one
    HSVColorData mainColor, flakeColor, secondaryColor;
    bool isFlakeOn = false, isDualColorOn = false;
    float gloss = -1, flakeAmount = -1, chrome = -1;  // 0 to 1; negative: as the finish has it

    static std::optional<float> Unset(float value) { return value < 0 ? std::nullopt : std::optional(value); }
    std::optional<float> GlossOverride() const { return Unset(gloss); }
    std::optional<float> FlakeAmountOverride() const { return Unset(flakeAmount); }
    std::optional<float> ChromeOverride() const { return Unset(chrome); }  // how much a film mirrors

    // Both leave out id, type and the finish asset.
    void CopyFrom(const CustomColorCustomizationItemProperties& other);
    bool Equals(const CustomizationItemProperties& other) const override;

    static HSVColorData AutoSecondaryFrom(HSVColorData main);
    // What a finish switches on or off, where it does not leave that to the player.
    static std::optional<bool> DualForcedBy(BodyColorMaterialType finish);
    static std::optional<bool> FlakeForcedBy(BodyColorMaterialType finish);

    Ref<SimpleMaterialProperties_SO> MaterialPropertiesSo() const override { return bodycolorMaterialPropertiesSo; }
};
