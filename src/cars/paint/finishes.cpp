#include "cars/paint/finishes.h"

#include "cars/paint/car_paint_presets.h"
#include "cars/paint/car_paint_properties.h"

DESCRIBE(Color_SO) { Field("color", &Color_SO::color); }
DESCRIBE(SimpleMaterialProperties_SO) {
    Field("id", &SimpleMaterialProperties_SO::id);
    Field("colorMaterialType", &SimpleMaterialProperties_SO::colorMaterialType);
    Field("infoText", &SimpleMaterialProperties_SO::infoText);
    Field("metallic", &SimpleMaterialProperties_SO::metallic);
    Field("smoothness", &SimpleMaterialProperties_SO::smoothness);
}
DESCRIBE(BodycolorMaterialProperties_SO) {
    using Finish = BodycolorMaterialProperties_SO;
    Field("paintSmoothness", &Finish::paintSmoothness);
    Field("useBaseSmoothness", &Finish::useBaseSmoothness);
    Field("overrideClearCoat", &Finish::overrideClearCoat);
    Field("clearCoatMask", &Finish::clearCoatMask);
    Field("clearCoatSmoothness", &Finish::clearCoatSmoothness);
    Field("overrideFlop", &Finish::overrideFlop);
    Field("paintFlopGeometry", &Finish::paintFlopGeometry);
}
DESCRIBE(ColorAndMaterial) {
    Field("colorSO", &ColorAndMaterial::colorSO);
    Field("materialProperties", &ColorAndMaterial::materialProperties).MayBeEmpty();
}
DESCRIBE(CustomBodycolorProperty) {
    Field("ColorMaterialType", &CustomBodycolorProperty::ColorMaterialType);
    Field("BodycolorMaterialProperties", &CustomBodycolorProperty::BodycolorMaterialProperties);
}
DESCRIBE(CustomBodycolorPropertyHolder_SO) {
    Field("customBodycolorProperties", &CustomBodycolorPropertyHolder_SO::customBodycolorProperties);
}

void SimpleMaterialProperties_SO::SetMaterialProperties(Material& material) const {
    CarPaintPresets::Set(material, CarPaintProperties::Metallic, metallic);
    CarPaintPresets::Set(material, CarPaintProperties::Smoothness, smoothness);
}

void BodycolorMaterialProperties_SO::SetMaterialProperties(Material& material) const {
    SimpleMaterialProperties_SO::SetMaterialProperties(material);
    if (!useBaseSmoothness) CarPaintPresets::Set(material, CarPaintProperties::Smoothness, paintSmoothness);
    if (overrideClearCoat) {
        CarPaintPresets::Set(material, CarPaintProperties::ClearCoatMask, clearCoatMask);
        CarPaintPresets::Set(material, CarPaintProperties::ClearCoatSmoothness, clearCoatSmoothness);
    }
    if (overrideFlop) CarPaintPresets::Set(material, CarPaintProperties::PaintFlopGeometry, paintFlopGeometry);
}

const Ref<BodycolorMaterialProperties_SO>& CustomBodycolorPropertyHolder_SO::Get(BodyColorMaterialType type) const {
    for (const CustomBodycolorProperty& property : customBodycolorProperties)
        if (property.ColorMaterialType == type) return property.BodycolorMaterialProperties;
    throw std::out_of_range("there is no finish " + EnumName(type));
}
