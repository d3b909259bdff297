// How what the player has mixed gets onto bodies, wheels and windows.
#pragma once

#include "engine/render/material.h"
#include "foundation/types/cars.h"

class CustomColorCustomizationItemProperties;

class CustomPaint {
public:
    static constexpr float kMidShade = 0.75f, kEdgeShade = 0.5f;  // of the brightness, as a panel turns away

    static void Apply(Material& material, const CustomColorCustomizationItemProperties& paint, PropertyId baseColor,
                      bool isWheel);
    static Color ScaleColorValue(Color color, float factor);
};

// Rims and calipers have a cheap shader; a mixed paint swaps it for one that can show car paint.
class WheelPaintFinish {
public:
    static constexpr std::string_view ArchShaderName = "Quenbrel/Car/Wheel Arch Lit";
    static constexpr std::string_view PaintShaderName = "Quenbrel/Car/Wheel Paint";
    static constexpr std::string_view PaintTemplateResource = "M_WheelPaint";

    static void Apply(Material& material, const CustomColorCustomizationItemProperties& paint, PropertyId baseColor);
    static void Restore(Material& material);                                                // its own shader
    static void ApplyMetallicSmoothness(Material& material, BodyColorMaterialType finish);  // all that other shaders get
    static Ref<Material> LoadTemplate();
    static Ref<Shader> PaintShader();
};

class WindowTintFilm {
public:
    static constexpr Vector2 TintAlphaRange{0.2f, 0.95f};  // from the lightest film to the darkest
    static constexpr float ColouredFilmValue = 0.45f, ChromeValue = 0.6f, ChromeColourKeep = 0.35f, Smoothness = 1;

    struct Film {
        Color color, reflection;
        float reflectionShare = 0;
    };
    static Film Evaluate(const CustomColorCustomizationItemProperties& paint);
    static void SetFromStockColor(CustomColorCustomizationItemProperties& paint, Color stock);  // a film that looks like it
};
