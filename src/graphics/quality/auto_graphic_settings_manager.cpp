/*
 * Maps the graphics card's name and the memory to a tier from 0 to 4, and the tier and the
 * screen's rate to a frame rate. InitAwake starts this only while no choice is stored;
 * SetQualityBasedOnAPILevel then writes the results into the stored settings. The tier has to be
 * known first, because the frame rate is taken from that tier's preset.
 */
#include "graphics/quality/auto_graphic_settings_manager.h"

#include <regex>

#include "engine/platform/window.h"
#include "engine/services/device.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/quality/graphics_settings_resolver.h"

using FirstLaunch = AutoGraphicSettingsManager;

DESCRIBE(AutoGraphicSettingsManager) {}

namespace {

enum Tier { kVeryLow, kLow, kMedium, kHigh, kUltra };
constexpr int kUnknownSdkLevel = 28;

bool NamesAny(std::string_view name, std::initializer_list<std::string_view> parts) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return name.find(part) != name.npos; });
}

// Gives the pattern's first group as a number, so each pattern needs one. No match gives an empty
// result, which lets callers go on to the next family of cards.
std::optional<double> NumberIn(std::string_view name, const char* pattern) {
    std::match_results<std::string_view::const_iterator> match;
    if (!std::regex_search(name.begin(), name.end(), match, std::regex(pattern))) return std::nullopt;
    return std::strtod(match.str(1).c_str(), nullptr);
}

std::optional<double> AppleChip(std::string_view name) { return NumberIn(name, R"(^Apple A(\d+))"); }
bool IsSoftwareRenderer(std::string_view name) { return NamesAny(name, {"llvmpipe", "softpipe"}); }

// Memory of 0 or less counts as unknown and caps nothing. Up to 3072 MB the tier is at most low,
// up to 4096 MB at most medium: a high card with 4000 MB ends at medium. A lower tier is never
// raised.
int CappedByMemory(int tier, int memoryMB) {
    if (memoryMB <= 0 || memoryMB > 4096) return tier;
    return std::min<int>(tier, memoryMB <= 3072 ? kLow : kMedium);
}

}  // namespace

// Deleting the progress starts the count of sessions anew, but keeps the settings: they are not chosen a second time.
void FirstLaunch::InitAwake() {
    const auto& variables = GlobalVariablesHolder_SO::Instance();
    const bool chosen =
        variables->settingsVariablesHolder_SO->graphicsSettingsVersion >= GraphicsSettingsMigration::CurrentVersion;
    // Both conditions are needed: the stored version alone tells a fresh install from one whose
    // progress was deleted.
    if (variables->SessionCount == 0 && !chosen) SetQualityBasedOnAPILevel();
}

void FirstLaunch::SetQualityBasedOnAPILevel() {
    SettingsVariablesHolder_SO& settings = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
    const int tier = DeviceFirstLaunchTier();
    settings.qualitySettings = static_cast<QualitySettings>(tier);
    GraphicsSettingsMigration::SyncToLevel(settings, GraphicsTierMatrix_SO::Load(), tier);
    // Marks the settings as chosen, so that InitAwake leaves them alone even when the count of
    // sessions is 0 again.
    settings.graphicsSettingsVersion = GraphicsSettingsMigration::CurrentVersion;
    settings.targetFPS->Value = DeviceFirstLaunchFps(tier);
}

int FirstLaunch::DeviceFirstLaunchTier() {
    const std::string card = Device::Get().GraphicsCard();
    // Without a window no picture has to be ready in time.
    if (!Window::IsOpen() && (card.empty() || IsSoftwareRenderer(card))) return kHigh;
    // The shift turns bytes into megabytes: 8589934592 becomes 8192.
    return DesktopFirstLaunchTier(card, static_cast<int>(Device::Get().Memory().total >> 20));
}

int FirstLaunch::DeviceFirstLaunchFps(int tier) {
    const auto matrix = GraphicsTierMatrix_SO::Load();
    // Without a matrix there is no preset to ask, so a fixed rate stands in before the screen's
    // rate is considered.
    const int rowFps = matrix ? matrix->GetPreset(tier).effectiveDefaultTargetFps() : GraphicsTierMatrix_SO::FallbackTargetFps;
    return GraphicsTierMatrix_SO::FirstLaunchFps(rowFps, PanelMaxRefreshHz());
}

// The game never changes the screen's mode, so its present rate is the most that can be shown.
int FirstLaunch::PanelMaxRefreshHz() { return RoundToInt(Device::Get().ScreenRate()); }

// The debug switch wins on every device. Otherwise the model and the chip must both match, so an
// M1 in anything but an iPhone does not count.
bool FirstLaunch::SecondaryCameraGuardActive() {
    if (DebugForceSecondaryCameraGuard) return true;
    return Device::Get().Model().starts_with("iPhone") && IsApple7OrOlderGpu(Device::Get().GraphicsCard());
}

// Software renderers are sorted out first, whatever the memory. A name not listed here goes
// through the mobile rules with level 28, which keeps the rule for levels below 27 from applying;
// a wholly unknown card thus starts at medium, before the memory cap.
int FirstLaunch::DesktopFirstLaunchTier(std::string_view gpuName, int systemMemoryMB) {
    if (IsSoftwareRenderer(gpuName)) return kVeryLow;
    if (NamesAny(gpuName, {"GeForce", "RTX", "Radeon RX", "Radeon Pro", "Arc(tm) A", "Arc(tm) B"}))
        return CappedByMemory(kHigh, systemMemoryMB);
    return AndroidFirstLaunchTier(gpuName, kUnknownSdkLevel, systemMemoryMB);
}

int FirstLaunch::AndroidFirstLaunchTier(std::string_view gpuName, int sdkLevel, int systemMemoryMB) {
    return CappedByMemory(AndroidTierByGpu(gpuName, sdkLevel), systemMemoryMB);
}

int FirstLaunch::AndroidTierByGpu(std::string_view gpuName, int sdkLevel) {
    // Skips whatever stands between name and number: "Adreno (TM) 640" yields 640 and is high, 530
    // is low, 506 very low. No Adreno is medium.
    if (const auto adreno = NumberIn(gpuName, R"(Adreno[^0-9]*(\d{3}))"))
        return *adreno < 530 ? kVeryLow : *adreno < 640 ? kLow : kHigh;
    // By number alone: G57 is low, G76 medium, G710 high.
    if (const auto mali = NumberIn(gpuName, R"(Mali-G(\d+))")) return *mali < 68 ? kLow : *mali < 100 ? kMedium : kHigh;
    if (NamesAny(gpuName, {"Immortalis", "Xclipse"})) return kHigh;
    if (NamesAny(gpuName, {"Mali-T"})) return kVeryLow;
    // Reached only by names that none of the rules above knew. PowerVR is low at any level, the
    // rest only below 27.
    return NamesAny(gpuName, {"PowerVR"}) || sdkLevel < 27 ? kLow : kMedium;
}

int FirstLaunch::IosFirstLaunchTier(std::string_view gpuName) {
    if (IsApple7OrOlderGpu(gpuName)) return kLow;
    // A name without an A number counts as 0 and so gets high; A17 and above get ultra.
    return AppleChip(gpuName).value_or(0) >= 17 ? kUltra : kHigh;
}

// True for A14 and below and for names beginning with "Apple M1"; A15 is the first A chip to pass.
// Names that are not Apple's give false.
bool FirstLaunch::IsApple7OrOlderGpu(std::string_view gpuName) {
    const auto chip = AppleChip(gpuName);
    return gpuName.starts_with("Apple M1") || (chip && *chip < 15);
}
