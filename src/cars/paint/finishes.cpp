/*
 * Describes the preset colours and finishes and writes a finish into a material. A body finish
 * first writes the simple values, then replaces or adds those of its varnish, each behind its own
 * flag. The holder finds the finish asset for a type.
 */
#include "cars/paint/finishes.h"

#include "cars/paint/car_paint_presets.h"
#include "cars/paint/car_paint_properties.h"

DESCRIBE(Color_SO) { FIELD(color); }
DESCRIBE(SimpleMaterialProperties_SO) {
    FIELD(id);
    FIELD(colorMaterialType);
    FIELD(infoText);
    FIELD(metallic);
    FIELD(smoothness);
}
DESCRIBE(BodycolorMaterialProperties_SO) {
    FIELD(paintSmoothness);
    FIELD(useBaseSmoothness);
    FIELD(overrideClearCoat);
    FIELD(clearCoatMask);
    FIELD(clearCoatSmoothness);
    FIELD(overrideFlop);
    FIELD(paintFlopGeometry);
}
DESCRIBE(ColorAndMaterial) {
    FIELD(colorSO);
    FIELD(materialProperties).MayBeEmpty();
}
DESCRIBE(CustomBodycolorProperty) {
    FIELD(ColorMaterialType);
    FIELD(BodycolorMaterialProperties);
}
DESCRIBE(CustomBodycolorPropertyHolder_SO) { FIELD(customBodycolorProperties); }

void SimpleMaterialProperties_SO::SetMaterialProperties(Material& material) const {
    CarPaintPresets::Set(material, CarPaintProperties::Metallic, metallic);
    CarPaintPresets::Set(material, CarPaintProperties::Smoothness, smoothness);
}

void BodycolorMaterialProperties_SO::SetMaterialProperties(Material& material) const {
    SimpleMaterialProperties_SO::SetMaterialProperties(material);
    // Runs after the base class has written its smoothness, so the paint's own value replaces it:
    // with smoothness 0.4 and paintSmoothness 0.9 the material ends at 0.9, or at 0.4 if
    // useBaseSmoothness is set.
    if (!useBaseSmoothness) CarPaintPresets::Set(material, CarPaintProperties::Smoothness, paintSmoothness);
    // With the flag off, the material keeps the clear coat it already has, and likewise the flop
    // below.
    if (overrideClearCoat) {
        CarPaintPresets::Set(material, CarPaintProperties::ClearCoatMask, clearCoatMask);
        CarPaintPresets::Set(material, CarPaintProperties::ClearCoatSmoothness, clearCoatSmoothness);
    }
    if (overrideFlop) CarPaintPresets::Set(material, CarPaintProperties::PaintFlopGeometry, paintFlopGeometry);
}

// The first entry of a type counts. The answer refers into the list, so it must not be held across
// a change of the list.
const Ref<BodycolorMaterialProperties_SO>& CustomBodycolorPropertyHolder_SO::Get(BodyColorMaterialType type) const {
    for (const CustomBodycolorProperty& property : customBodycolorProperties)
        if (property.ColorMaterialType == type) return property.BodycolorMaterialProperties;
    throw std::out_of_range("there is no finish " + EnumName(type));
}
