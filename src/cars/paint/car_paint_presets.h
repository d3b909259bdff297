#pragma once

#include "engine/render/material.h"
#include "foundation/types/cars.h"

// The finishes of car paint, and how they are written into a material. What its shader lacks is left out.
class CarPaintPresets {
public:
    struct Preset {
        std::string_view Name;
        float Metallic = 0, Smoothness = 0;
        float CoatMask = 0, CoatSmoothness = 1;
        float FlopPower = 1, FlopGeometry = 0.5f, HueShift = 0;
        bool DualColor = false, Flake = false;
        float FlakeIntensity = 0.35f, FlakeSize = 8, FlakeDensity = 0.5f, FlakeSpread = 0.35f;
        bool CoatTintFromBase = false;     // candy: a coloured varnish over a pale base
        float BaseLift = 0, EdgeLift = 0;  // how pale
    };
    static const Preset Solid, Metallic, Matte, MatteMetallic, Satin, Pearl, ColorShift, Iridescent, Candy, Chrome;
    static const std::array<const Preset*, 10> All;
    static constexpr float FlakeAmountDefault = 0.5f;
    static constexpr float DualFlopGap = 0.9f, DualFlopGeometry = 0, DualFlopPower = 2;   // how two colours meet
    static constexpr float ShiftFlopEnd = 0.3f, ShiftFlopGap = 0.5f, ShiftFlopPower = 3;  // how one turns into the other
    static constexpr float ShiftMidOppositeStart = 0.38f;  // turns between two hues, from which on they count as opposite

    static const Preset& ForMaterialType(BodyColorMaterialType type);
    static const Preset* Find(std::string_view name);  // whatever its case and blanks
    static float GlossOf(const Preset& preset) { return preset.CoatMask <= 0 ? 0 : preset.CoatMask >= 1 ? 1 : 0.5f; }

    static void Set(Material& material, PropertyId id, float value);
    static void Set(Material& material, PropertyId id, Color value);
    static void Apply(const Preset& preset, Material& material);
    static void ApplyGloss(Material& material, float gloss);  // 0: no varnish, 0.5: satin, 1: a mirror
    static void ApplyFlakeAmount(Material& material, const Preset& preset, float amount);
    static void ApplyDualRamp(Material& material);
    static void ApplyShiftRamp(Material& material, Color facing, Color edge);
    static bool HasCandyCoat(const Material& material);
    static void CandyCoat(Material& material, const Preset& preset);
    static void ClearCandyCoat(Material& material);
    static void LiftColor(Material& material, PropertyId id, float share);  // towards white; the negative share undoes it

    static Color Complementary(Color color);
    static Color ShiftMid(Color a, Color b);  // round the wheel of hues, unless they are dull or opposite

    // Presets and single features by name, for the benchmark.
    static constexpr std::string_view PresetToken = "preset-";
    static constexpr std::array<std::string_view, 4> Recommended{"colorShift", "flakeProc", "dual", "candy"};
    [[clang::no_destroy]] static inline std::function<Ref<Texture>(std::string_view)> TextureProvider;  // of tiles
    static std::string Token(const Preset& preset);
    static bool IsKnownToken(std::string_view token);
    static bool IsGlobal(std::string_view token) { return token == "specaa"; }
    static void ApplyToken(std::string_view token, Material& material);
    static void FlakeArm(Material& material);
    static void TileArm(Material& material, std::string_view texture, Vector4 tilingAndOffset, float metallic, float smoothness,
                        float coat);

    // For all cars at once.
    static constexpr Vector4 SpecAA{0.5f, 0.2f, 0, 0}, Highlight{0.3f, 0.6f, 0, 0};
    static constexpr float RaceCoatF0Extra = 0.08f;
    static void SetSpecAA(Vector4 value);
    static void SetHighlight(Vector4 value);
    static void ApplyHighlight() { SetHighlight(Highlight); }
    static void ApplyCoatF0Extra(bool raceScene);  // varnish reflects more in races
    static float DebugCoatF0Extra() { return debugCoatF0Extra; }
    static void SetDebugCoatF0Extra(float extra);  // in place of what the kind of scene gives; negative: no longer
    static void ResetCoatF0Extra();

private:
    static inline float debugCoatF0Extra = -1;
    static inline bool coatRaceScene = false;
};
