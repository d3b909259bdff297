/*
 * Turns a mixed paint into shader values for bodies and wheels, and into film colours for windows.
 * A wheel material first gets the paint shader in place of its arch shader, then goes through the
 * same painting steps as a body, with a few values of its own. Where the paint shader can't be had
 * or the material has some other shader, only base colour, metallic and smoothness are set. Window
 * films go both ways: from a paint to a film, and from a stock glass colour to a paint.
 */
#include "cars/paint/custom_paint.h"

#include "cars/paint/car_paint_presets.h"
#include "cars/paint/car_paint_properties.h"
#include "cars/paint/custom_color.h"

using Presets = CarPaintPresets;
using Paint = CarPaintProperties;
using MixedPaint = CustomColorCustomizationItemProperties;

namespace {

// The paint shader has switches where the arch shader has keywords.
constexpr std::pair<const char*, const char*> kSwitchOfKeyword[] = {
    {"_UseNormalMap", "_NORMALMAP"}, {"_OutboardExplicit", "_OUTBOARD_EXPLICIT"}, {"_ReceiveShadowsOff", "_RECEIVE_SHADOWS_OFF"}};

}  // namespace

Color CustomPaint::ScaleColorValue(Color color, float factor) {
    // Going through HSV darkens a colour while its hue, saturation and alpha stay.
    HSVColorData hsv = HSVColorData::Of(color);
    hsv.brightness *= factor;
    return hsv.GetRGBColor();
}

// The order matters. Colours and the preset come first, then the wheel's flop gap and the player's
// own gloss and flake amount, so that the later value stands wherever two steps write the same
// property.
void CustomPaint::Apply(Material& material, const MixedPaint& paint, PropertyId baseColor, bool isWheel) {
    const Color main = paint.mainColor.GetRGBColor(), secondary = paint.secondaryColor.GetRGBColor();
    const Presets::Preset& preset = Presets::ForMaterialType(paint.bodyColorMaterialType);
    Presets::Set(material, baseColor, main);
    Presets::Set(material, Paint::PaintMidColor, ScaleColorValue(main, kMidShade));
    Presets::Set(material, Paint::PaintEdgeColor, paint.isDualColorOn ? secondary : ScaleColorValue(main, kEdgeShade));
    Presets::Apply(preset, material);
    if (isWheel) Presets::Set(material, Paint::PaintFlopGap, 0.5f);
    if (const auto gloss = paint.GlossOverride()) Presets::ApplyGloss(material, *gloss);
    if (const auto amount = paint.FlakeAmountOverride()) Presets::ApplyFlakeAmount(material, preset, *amount);

    Presets::Set(material, Paint::DualColorOn, paint.isDualColorOn);
    // A finish with a dual colour of its own gets a ramp built from both colours; other finishes
    // get the plain dual ramp. With the switch off, the preset's ramp stays.
    if (paint.isDualColorOn && preset.DualColor) Presets::ApplyShiftRamp(material, main, secondary);
    else if (paint.isDualColorOn) Presets::ApplyDualRamp(material);
    Presets::Set(material, Paint::FlakeColor, paint.flakeColor.GetRGBColor());
    Presets::Set(material, Paint::FlakeOn, paint.isFlakeOn);
    // Comes last, so that no earlier step can bring back a share of shading by slope on a wheel.
    if (isWheel) Presets::Set(material, Paint::PaintFlopGeometry, 0);
}

Ref<Material> WheelPaintFinish::LoadTemplate() { return Assets::Load<Material>(PaintTemplateResource); }

Ref<Shader> WheelPaintFinish::PaintShader() {
    const Ref<Material> model = LoadTemplate();
    // Without the template material the shader is looked up by name, and the result may still be
    // null, which Apply checks.
    return model ? model->GetShader() : Shader::Find(PaintShaderName);
}

void WheelPaintFinish::Apply(Material& material, const MixedPaint& paint, PropertyId baseColor) {
    const Ref<Shader> paintShader = PaintShader();
    if (paintShader && material.ShaderName() == ArchShaderName) {
        // The keywords are read while the material still has its arch shader, and each is kept as
        // a number, 1 for on and 0 for off.
        for (const auto& [property, keyword] : kSwitchOfKeyword) material.SetFloat(property, material.IsKeywordOn(keyword));
        material.SetShader(paintShader);
    }
    // Also true for a wheel painted earlier: it skips the swap above and is just painted again.
    if (paintShader && material.GetShader() == paintShader) {
        material.SetColor(Paint::CoatTint, Color::White());
        CustomPaint::Apply(material, paint, baseColor, true);
    } else {
        Presets::Set(material, baseColor, paint.mainColor.GetRGBColor());
        ApplyMetallicSmoothness(material, paint.bodyColorMaterialType);
    }
}

void WheelPaintFinish::Restore(Material& material) {
    // Only the shader goes back; the paint values stay in the material. One that does not have the
    // paint shader is left alone.
    if (material.ShaderName() == PaintShaderName) material.SetShader(Shader::Find(ArchShaderName));
}

void WheelPaintFinish::ApplyMetallicSmoothness(Material& material, BodyColorMaterialType finish) {
    const bool isMetallic = finish == BodyColorMaterialType::Metallic, isMatte = finish == BodyColorMaterialType::Matte;
    Presets::Set(material, Paint::Metallic, isMetallic ? 0.9f : 0);
    // Finishes other than Metallic and Matte, Candy for instance, share the middle smoothness of
    // 0.65.
    Presets::Set(material, Paint::Smoothness, isMetallic ? 0.85f : isMatte ? 0.2f : 0.65f);
}

WindowTintFilm::Film WindowTintFilm::Evaluate(const MixedPaint& paint) {
    const auto [hue, saturation, brightness, density] = paint.mainColor;
    // Brightness takes no part: the film's value is saturation * 0.45, so a colourless film is
    // black and a fully saturated one reaches 0.45. Density 0.4 gives alpha 0.2 + 0.4 * 0.75 =
    // 0.5. An unset chrome means no reflection.
    return {FromHsv(hue, saturation, saturation * ColouredFilmValue).WithAlpha(Lerp(TintAlphaRange.x, TintAlphaRange.y, density)),
            FromHsv(hue, saturation * ChromeColourKeep, ChromeValue), Clamp01(paint.ChromeOverride().value_or(0))};
}

void WindowTintFilm::SetFromStockColor(MixedPaint& paint, Color stock) {
    paint.mainColor = HSVColorData::Of(stock);
    paint.mainColor.brightness = 1;
    // The inverse of the step in Evaluate: stock alpha 0.5 becomes density (0.5 - 0.2) / 0.75 =
    // 0.4, which Evaluate turns back into 0.5.
    paint.mainColor.transparency = InverseLerp(TintAlphaRange.x, TintAlphaRange.y, stock.a);
    paint.chrome = -1;
}
