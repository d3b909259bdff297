// Preset colours, and how their surfaces shine.
#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/cars.h"

class Material;

class Color_SO : public DataAsset {
public:
    Color color;
};

class SimpleMaterialProperties_SO : public DataAsset {
public:
    int id = 0;
    ColorMaterialType colorMaterialType = ColorMaterialType::METALLIC;
    std::string infoText;  // key of what the player reads of it
    float metallic = 0, smoothness = 0;

    virtual void SetMaterialProperties(Material& material) const;
};

// Paint under a varnish.
class BodycolorMaterialProperties_SO : public SimpleMaterialProperties_SO {
public:
    float paintSmoothness = 0;
    bool useBaseSmoothness = false;  // in place of it
    bool overrideClearCoat = false;
    float clearCoatMask = 1, clearCoatSmoothness = 1;
    bool overrideFlop = false;
    float paintFlopGeometry = 0.5f;  // how much the shades go by a panel's slope, and not by where it is seen from

    void SetMaterialProperties(Material& material) const override;
};

struct ColorAndMaterial {
    Ref<Color_SO> colorSO;
    Ref<SimpleMaterialProperties_SO> materialProperties;
};

struct CustomBodycolorProperty {
    BodyColorMaterialType ColorMaterialType = BodyColorMaterialType::Standard;
    Ref<BodycolorMaterialProperties_SO> BodycolorMaterialProperties;
};

class CustomBodycolorPropertyHolder_SO : public DataAsset {
public:
    List<CustomBodycolorProperty> customBodycolorProperties;

    const Ref<BodycolorMaterialProperties_SO>& Get(BodyColorMaterialType type) const;  // throws when there is none
};
