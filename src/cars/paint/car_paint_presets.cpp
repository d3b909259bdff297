/*
 * Holds the numbers of each paint finish and writes them into materials, property by property,
 * skipping whatever the material's shader does not have. A finish can be applied whole, or a
 * single feature of it can be laid over what the material already shows; text tokens lead to
 * either. The candy finish also changes the paint colours themselves, so it reads the base colour
 * that is there and has to be undone before another finish takes over. A few values are shader
 * globals instead and act on all cars, with a debug override remembered between calls.
 */
#include "cars/paint/car_paint_presets.h"

#include "cars/paint/car_paint_properties.h"
#include "cars/paint/hsv_color.h"
#include "engine/text/words.h"

using Presets = CarPaintPresets;
using Paint = CarPaintProperties;

// clang-format off
//                                                  metal smooth coat        flop     hue    dual   flakes
const Presets::Preset Presets::Solid{"Solid",       0,    0.5f,  1,    1},
    Presets::Metallic{"Metallic",                   0.6f, 0.7f,  1,    1,    1, 0.5f,  0,     false, true},
    Presets::Matte{"Matte",                         0,    0.3f,  0,    1},
    Presets::MatteMetallic{"Matte Metallic",        0.6f, 0.45f, 0,    1,    1, 0.5f,  0,     false, true},
    Presets::Satin{"Satin",                         0.2f, 0.55f, 0.4f, 0.6f},
    Presets::Pearl{"Pearl",                         0.35f, 0.75f, 1,   1,    1, 0.25f, 0.08f, false, true, 0.2f, 8, 0.4f, 0.25f},
    Presets::ColorShift{"Color Shift",              0.5f, 0.8f,  1,    1,    3, 0,     0,     true},
    Presets::Iridescent{"Iridescent",               0.5f, 0.8f,  1,    1,    2, 0,     1,     false, true, 0.2f, 8, 0.4f, 0.25f},
    Presets::Candy{"Candy",                         0.6f, 0.8f,  1,    1,    1, 0.5f,  0,     false, true, 0.5f, 8, 0.5f, 0.3f,
                   true, 0.85f, 0.5f},
    Presets::Chrome{"Chrome",                       1,    0.97f, 0,    1,    1, 0};
// clang-format on
const std::array<const Presets::Preset*, 10> Presets::All{&Solid, &Metallic,   &Matte,      &MatteMetallic, &Satin,
                                                          &Pearl, &ColorShift, &Iridescent, &Candy,         &Chrome};

namespace {

// The numbers are written even when the preset has flakes off; the switch alone, 1 or 0 from the
// bool, then keeps them from showing.
void SetFlakes(Material& material, const Presets::Preset& preset) {
    Presets::Set(material, Paint::FlakeOn, preset.Flake);
    Presets::Set(material, Paint::FlakeIntensity, preset.FlakeIntensity);
    Presets::Set(material, Paint::FlakeSize, preset.FlakeSize);
    Presets::Set(material, Paint::FlakeDensity, preset.FlakeDensity);
    Presets::Set(material, Paint::FlakeSpread, preset.FlakeSpread);
}

void SetFlop(Material& material, float power, float geometry, float hueShift) {
    Presets::Set(material, Paint::PaintFlopPower, power);
    Presets::Set(material, Paint::PaintFlopGeometry, geometry);
    Presets::Set(material, Paint::PaintFlopHueShift, hueShift);
}

// Base and middle colour share one amount, the edge has its own. Undoing needs the same two
// amounts with their signs turned.
void LiftPaint(Material& material, float base, float edge) {
    Presets::LiftColor(material, Paint::BaseColor, base);
    Presets::LiftColor(material, Paint::PaintMidColor, base);
    Presets::LiftColor(material, Paint::PaintEdgeColor, edge);
}

// Takes only the hue shift 0.08 and the geometry 0.25 from the pearl finish; power, flakes and
// varnish stay as they are.
void PearlArm(Material& material) {
    Presets::Set(material, Paint::PaintFlopHueShift, Presets::Pearl.HueShift);
    Presets::Set(material, Paint::PaintFlopGeometry, Presets::Pearl.FlopGeometry);
}

void DualArm(Material& material) {
    Presets::Set(material, Paint::DualColorOn, 1);
    Presets::Set(material, Paint::PaintEdgeColor, Presets::Complementary(material.GetColor(Paint::BaseColor)));
}

using PaintFeature = void (*)(Material&);
// Each entry changes one feature and leaves the rest of the material alone. "specaa" does nothing
// to a material, but it must be listed, because IsKnownToken accepts a feature only if a function
// is found for it.
constexpr std::pair<std::string_view, PaintFeature> kFeatures[] = {
    {"flakeProc", Presets::FlakeArm},
    {"pearl", PearlArm},
    {"colorShift", [](Material& material) { SetFlop(material, 0.8f, 0.1f, 0.5f); }},
    {"dual", DualArm},
    {"candy", [](Material& material) { Presets::CandyCoat(material, Presets::Candy); }},
    {"tile",
     [](Material& material) {
         Presets::TileArm(material, "carbon", {8, 8, 0, 0}, 0.2f, 0.75f, 1);
     }},
    {"tileGrid",
     [](Material& material) {
         Presets::TileArm(material, "grid", {1, 1, 0, 0}, 0, 0.5f, 1);
     }},
    {"specaa", [](Material&) {}}};

PaintFeature FeatureOf(std::string_view token) {
    for (const auto& [name, feature] : kFeatures)
        if (name == token) return feature;
    return nullptr;
}

const Presets::Preset* PresetOf(std::string_view token) {
    // The rest of the token goes through Find, so "preset-mattemetallic" leads to "Matte
    // Metallic".
    return token.starts_with(Presets::PresetToken) ? Presets::Find(token.substr(Presets::PresetToken.size())) : nullptr;
}

}  // namespace

const Presets::Preset& Presets::ForMaterialType(BodyColorMaterialType type) {
    // Indexed by the value of the enum, so the order must follow it. It differs from All: here
    // Satin is 3 and MatteMetallic 4, there it is the other way round.
    constexpr const Preset* kByType[] = {&Solid, &Metallic,   &Matte,      &Satin, &MatteMetallic,
                                         &Pearl, &ColorShift, &Iridescent, &Candy, &Chrome};
    const auto index = static_cast<size_t>(type);
    // A value beyond the table gives Solid. A negative one becomes a huge index through the cast
    // and ends there as well.
    return index < std::size(kByType) ? *kByType[index] : Solid;
}

const Presets::Preset* Presets::Find(std::string_view name) {
    for (const Preset* preset : All)
        if (EqualIgnoringCase(Replace(preset->Name, " ", ""), Replace(name, " ", ""))) return preset;
    return nullptr;
}

void Presets::Set(Material& material, PropertyId id, float value) {
    if (material.Has(id)) material.SetFloat(id, value);
}

void Presets::Set(Material& material, PropertyId id, Color value) {
    if (material.Has(id)) material.SetColor(id, value);
}

// The base colour must be set before this is called, since a candy preset takes its varnish tint
// from it.
void Presets::Apply(const Preset& preset, Material& material) {
    Set(material, Paint::Metallic, preset.Metallic);
    Set(material, Paint::Smoothness, preset.Smoothness);
    Set(material, Paint::ClearCoatMask, preset.CoatMask);
    Set(material, Paint::ClearCoatSmoothness, preset.CoatSmoothness);
    SetFlop(material, preset.FlopPower, preset.FlopGeometry, preset.HueShift);
    // Puts back the full range after ApplyShiftRamp, which leaves 0.3 here.
    Set(material, Paint::PaintFlopEnd, 1);
    Set(material, Paint::DualColorOn, preset.DualColor);
    SetFlakes(material, preset);
    if (preset.CoatTintFromBase) CandyCoat(material, preset);
    else ClearCandyCoat(material);
}

void Presets::ApplyGloss(Material& material, float gloss) {
    // Two ramps that meet at satin. Gloss 0.25 gives toSatin 0.5 and a mask of 0.2; gloss 0.75
    // gives toMirror 0.5, a mask of 0.7 and a smoothness of 0.8.
    const float toSatin = gloss * 2, toMirror = toSatin - 1;
    Set(material, Paint::ClearCoatMask, gloss <= 0.5f ? Lerp(0, Satin.CoatMask, toSatin) : Lerp(Satin.CoatMask, 1, toMirror));
    Set(material, Paint::ClearCoatSmoothness, Lerp(Satin.CoatSmoothness, 1, toMirror));
}

void Presets::ApplyFlakeAmount(Material& material, const Preset& preset, float amount) {
    // An amount of 0.5 gives the preset's own numbers, and 1 doubles them: Pearl's intensity goes
    // from 0.2 to 0.4, its density from 0.4 to 0.8. Only the density is held to 1 afterwards.
    // FlakeOn is not touched, so flakes that are off stay off.
    const float factor = Clamp01(amount) / FlakeAmountDefault;
    Set(material, Paint::FlakeIntensity, factor * preset.FlakeIntensity);
    Set(material, Paint::FlakeDensity, Clamp01(factor * preset.FlakeDensity));
}

void Presets::ApplyDualRamp(Material& material) {
    Set(material, Paint::PaintFlopGap, DualFlopGap);
    SetFlop(material, DualFlopPower, DualFlopGeometry, 0);
}

// The facing colour only serves to find the middle one; BaseColor is not written here. The
// two-colour switch is turned off, as the edge is now reached through the middle colour.
void Presets::ApplyShiftRamp(Material& material, Color facing, Color edge) {
    Set(material, Paint::PaintMidColor, ShiftMid(facing, edge));
    Set(material, Paint::PaintEdgeColor, edge);
    Set(material, Paint::DualColorOn, 0);
    Set(material, Paint::PaintFlopEnd, ShiftFlopEnd);
    Set(material, Paint::PaintFlopGap, ShiftFlopGap);
    SetFlop(material, ShiftFlopPower, 0, 0);
}

bool Presets::HasCandyCoat(const Material& material) {
    if (!material.Has(Paint::CoatTint)) return false;
    const Vector4 off = material.GetVector(Paint::CoatTint) - Vector4{1, 1, 1, 1};
    // White means no candy. The squared distance allows for rounding, so a tint within 0.00001 of
    // white still counts as white.
    return off.x * off.x + off.y * off.y + off.z * off.z + off.w * off.w >= 1e-10f;
}

void Presets::CandyCoat(Material& material, const Preset& preset) {
    // A coat that is already there ends the call; otherwise the pale base would become the tint
    // and the colours would be lifted a second time.
    if (!material.Has(Paint::CoatTint) || HasCandyCoat(material)) return;
    // Has to come before LiftPaint, which makes the base colour pale: the tint needs the full
    // colour.
    material.SetColor(Paint::CoatTint, material.GetColor(Paint::BaseColor).WithAlpha(1));
    LiftPaint(material, preset.BaseLift, preset.EdgeLift);
}

void Presets::ClearCandyCoat(Material& material) {
    // Must run while the tint is still there, as the tint is the only sign that the colours were
    // lifted. Candy's own amounts are used to undo it, so any preset with a tinted coat needs the
    // same lifts.
    if (HasCandyCoat(material)) LiftPaint(material, -Candy.BaseLift, -Candy.EdgeLift);
    Set(material, Paint::CoatTint, Color::White());
}

void Presets::LiftColor(Material& material, PropertyId id, float share) {
    // Zero is left out because it would change nothing. The alpha is kept in either direction.
    if (share == 0 || !material.Has(id)) return;
    Color color = material.GetColor(id);
    // Lifting 0.2 by 0.85 gives 0.2 + 0.8 * 0.85 = 0.88, and the share -0.85 leads back: (0.88 -
    // 0.85) / 0.15 = 0.2. A share of -1 would divide by zero.
    for (float* channel : {&color.r, &color.g, &color.b})
        *channel = Clamp01(share > 0 ? Lerp(*channel, 1, share) : (*channel + share) / (1 + share));
    material.SetColor(id, color);
}

Color Presets::Complementary(Color color) {
    const HSVColorData hsv = HSVColorData::Of(color);
    // The lower limits give greys and black a visible partner too: black comes out with saturation
    // 0.6 and brightness 0.5.
    return FromHsv(Repeat(hsv.hue + 0.5f, 1), std::max(hsv.saturation, 0.6f), std::max(hsv.brightness, 0.5f));
}

Color Presets::ShiftMid(Color a, Color b) {
    const HSVColorData from = HSVColorData::Of(a), to = HSVColorData::Of(b);
    // The shorter way round the wheel, from -0.5 up to 0.5. From hue 0.9 to 0.1 it is 0.2, not
    // -0.8, and the middle lies at hue 0.
    const float turn = Repeat(to.hue - from.hue + 0.5f, 1) - 0.5f;
    const Color byHue =
        FromHsv(Repeat(from.hue + turn / 2, 1), (from.saturation + to.saturation) / 2, (from.brightness + to.brightness) / 2);
    const Color byLight = ToGamma((ToLinear(a) + ToLinear(b)) * 0.5f);
    // Hue says little in dull or dark colours. The weaker of the two decides, and from a product
    // of 0.25 upwards the hue counts in full.
    const float vivid = Clamp01(std::min(from.saturation * from.brightness, to.saturation * to.brightness) * 4);
    // Between opposite hues neither way round is shorter, so the mix goes over to the average in
    // linear light: half way at a turn of 0.44, wholly at 0.5.
    const float opposite = SmoothStep(0, 1, InverseLerp(ShiftMidOppositeStart, 0.5f, std::abs(turn)));
    return Lerp(byLight, byHue, vivid * (1 - opposite)).WithAlpha(1);
}

std::string Presets::Token(const Preset& preset) { return std::string(PresetToken) + Replace(preset.Name, " ", ""); }
bool Presets::IsKnownToken(std::string_view token) { return FeatureOf(token) || PresetOf(token); }

void Presets::ApplyToken(std::string_view token, Material& material) {
    if (const PaintFeature feature = FeatureOf(token)) feature(material);
    else if (const Preset* preset = PresetOf(token)) Apply(*preset, material);
}

void Presets::FlakeArm(Material& material) { SetFlakes(material, Metallic); }

void Presets::TileArm(Material& material, std::string_view texture, Vector4 tilingAndOffset, float metallic, float smoothness,
                      float coat) {
    Set(material, Paint::TileOn, 1);
    // Without a provider the map is set to null, as calling an empty function would throw.
    if (material.Has(Paint::TileMap)) material.SetTexture(Paint::TileMap, TextureProvider ? TextureProvider(texture) : nullptr);
    if (material.Has(Paint::TileST)) material.SetVector(Paint::TileST, tilingAndOffset);
    Set(material, Paint::TileMetallic, metallic);
    Set(material, Paint::TileSmoothness, smoothness);
    Set(material, Paint::TileCoatMask, coat);
}

void Presets::SetSpecAA(Vector4 value) { ShaderGlobals::Values().SetVector(Paint::CarPaintSpecAA, value); }
void Presets::SetHighlight(Vector4 value) { ShaderGlobals::Values().SetVector(Paint::CarPaintHighlight, value); }

void Presets::ApplyCoatF0Extra(bool raceScene) {
    // Remembered so that a later change of the debug value can be worked out for the same kind of
    // scene.
    coatRaceScene = raceScene;
    // A debug value from 0 upwards wins over the scene, and 0 itself counts as one; only a
    // negative value lets the scene decide.
    const float extra = debugCoatF0Extra >= 0 ? debugCoatF0Extra : raceScene ? RaceCoatF0Extra : 0;
    ShaderGlobals::Values().SetFloat(Paint::CarPaintCoatF0Extra, extra);
}

void Presets::SetDebugCoatF0Extra(float extra) {
    debugCoatF0Extra = extra < 0 ? -1 : extra;
    ApplyCoatF0Extra(coatRaceScene);
}

void Presets::ResetCoatF0Extra() {
    // Cleared first, since ApplyCoatF0Extra would otherwise still prefer the debug value.
    debugCoatF0Extra = -1;
    ApplyCoatF0Extra(false);
}
