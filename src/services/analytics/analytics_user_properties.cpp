// What the manager tells of the player and of his settings.
#include "engine/core/log.h"
#include "engine/storage/encoding.h"
#include "engine/text/translations.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/settings_variables_holder.h"
#include "services/analytics/analytics_fan_out.h"

namespace {

// Remote values that sort players into variants, with their short names.
constexpr std::pair<const char*, const char*> kAbTests[] = {{"ios_thermal_lock", "thermal"}};

const SettingsVariablesHolder_SO& PlayerSettings() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }

// Cuts the culture's name at its first hyphen: "pt-BR" gives "pt". Without a hyphen find returns
// npos, and substr then keeps the whole name.
std::string LanguageCode() {
    const std::string_view culture = Culture::Named(Translations::Language()).name;
    return std::string(culture.substr(0, culture.find('-')));
}

// The map sorts by key, so the order in which the holder lists its variables does not change the
// hash. Null entries are skipped, and of two equal keys the later value stays.
std::string HashOfValues(const RemoteConfigHolder_SO& holder) {
    std::map<std::string, std::string> byKey;
    for (const auto& variable : holder.RemoteConfigVariables())
        if (variable) byKey[variable->Key()] = variable->RuntimeValueJson();
    std::string all;
    for (const auto& [key, value] : byKey) all += key + "=" + value + ";";
    // Four bytes of the digest make eight hex digits, far below the 36 units that a property may
    // have; enough to tell sets of values apart, not to restore them.
    return ToHex(Sha1(all).substr(0, 4));
}

// A test whose variable is missing or has no value is left out. Switches are shortened to 1 and 0,
// so ios_thermal_lock at true gives "thermal:1"; other values go in as they are, and the joined
// text must still fit the limit in SetUserProperty.
std::string AbVariants(const RemoteConfigHolder_SO& holder) {
    List<std::string> variants;
    for (const auto& [key, name] : kAbTests) {
        const auto variable = holder.TryGetByKey(key);
        const std::string value = variable ? variable->RuntimeValueJson() : "";
        if (!value.empty()) variants.push_back(Format("{0}:{1}", name, value == "true" ? "1" : value == "false" ? "0" : value));
    }
    return Join(variants, ",");
}

}  // namespace

// Both checks come before the cache and the sinks are touched, so a call that throws leaves
// nothing half done.
void AnalyticsManager::SetUserProperty(Text name, Text value) {
    constexpr int kMost = AnalyticsSchema::MaxUserPropertyValueLength;
    AnalyticsSchema::GetUserProperty(name);
    // Counts UTF-16 units and not bytes: "ş" has two bytes in UTF-8 but counts as one. Exactly 36
    // is still accepted.
    if (const int length = Utf16Length(value); length > kMost)
        throw std::invalid_argument(
            Format("[Analytics] user property {0} {1} karakter (sınır {2}): {3}", name, length, kMost, value));
    // An unchanged value ends here, which lets the refresh methods below set everything again
    // without repeating it to the sinks. The first value of a property always passes, as there is
    // nothing to compare it with.
    if (auto known = userProperties.find(name); known != userProperties.end() && known->second == value) return;
    userProperties[name] = value;
    Tell(&AnalyticsController_Base::SetUserProperty, name, value);
    if (LogToConsole()) LogInfo("[Analytics] user " + name + "=" + value);
}

void AnalyticsManager::SetUserProperty(Text name, int value) { SetUserProperty(name, ToText(value)); }
void AnalyticsManager::SetLanguageUserProperty() { SetUserProperty("language", LanguageCode()); }

// Currencies other than these two have no entry in the schema, and their names would make
// SetUserProperty throw; the early return lets a caller pass any type.
void AnalyticsManager::SetCurrencyUserProperty(LocalCurrencyType type) {
    if (type != LocalCurrencyType::CASH && type != LocalCurrencyType::GOLD) return;
    SetUserProperty(CurrencyName(type), ToText(LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type), "0"));
}

void AnalyticsManager::RefreshSessionUserProperties(int sessionCount) {
    const auto& variables = *GlobalVariablesHolder_SO::Instance();
    SetUserProperty("session_no", sessionCount);
    SetUserProperty("total_races", variables.PlayedRaceCount);
    SetLanguageUserProperty();
    SetCurrencyUserProperty(LocalCurrencyType::CASH);
    SetCurrencyUserProperty(LocalCurrencyType::GOLD);
    RefreshSettingsUserProperties();
    RefreshRemoteConfigUserProperties();
    SetUserProperty("total_stars", variables.TotalStars);
}

// The order of the parts is their only label, so it must stay: custom graphics at 60 frames end in
// "|custom|60".
void AnalyticsManager::RefreshSettingsUserProperties() {
    const auto& settings = PlayerSettings();
    SetUserProperty("control", Format("{0}|{1}|{2}", settings.carControlSettings->controlSettingType, settings.SteeringWeight(),
                                      settings.isLaneAssistOn->Value ? 1 : 0));
    SetUserProperty("graphics", Format("{0}|{1}|{2}", settings.qualitySettings, settings.isGraphicsCustom ? "custom" : "preset",
                                       settings.targetFPS->Value));
}

void AnalyticsManager::RefreshRemoteConfigUserProperties() {
    const auto& holder = GlobalVariablesHolder_SO::Instance()->remoteConfigHolderSo;
    // Without a holder both properties keep what they had.
    if (!holder) return;
    SetUserProperty("rc_version", HashOfValues(*holder));
    SetUserProperty("ab", AbVariants(*holder));
}

// EndSettingsEdit compares two of these lists index by index, so the number and order of the
// entries must not depend on the settings. An entry added under a condition would shift the rest
// and report changes that never happened.
AnalyticsManager::Texts AnalyticsManager::SettingsSnapshot() const {
    const auto& settings = PlayerSettings();
    auto flag = [](bool on) { return on ? "1" : "0"; };
    // Two decimals at most, so a slider's tiny move is no change: 0.801 and 0.804 both give "0.8".
    auto volume = [](const Ref<FloatVariable>& variable) { return ToText(variable->Value, "0.##"); };
    return {{"language", LanguageCode()},
            {"quality", ToText(settings.qualitySettings)},
            {"graphics_custom", flag(settings.isGraphicsCustom)},
            {"target_fps", ToText(settings.targetFPS->Value)},
            {"resolution", ToText(settings.graphicsResolution->Value)},
            {"texture_quality", ToText(settings.graphicsTextureQuality->Value)},
            {"render_distance", ToText(settings.graphicsRenderDistance->Value)},
            {"shadows", ToText(settings.graphicsShadows->Value)},
            {"post_processing", ToText(settings.graphicsPostProcessing->Value)},
            {"motion_blur", flag(settings.graphicsMotionBlur->Value)},
            {"upscaler", flag(settings.graphicsUpscaler)},
            {"thermal_auto", flag(settings.graphicsThermalAuto)},
            {"brightness", ToText(settings.graphicsBrightness)},
            {"master_volume", volume(settings.masterVolume)},
            {"music_volume", volume(settings.musicVolume)},
            {"sfx_volume", volume(settings.sfxVolume)},
            {"car_sfx_volume", volume(settings.carSfxVolume)},
            {"vibration", flag(settings.isVibrationOn->Value)},
            {"kmh", flag(settings.isKMH->Value)},
            {"control", ToText(settings.carControlSettings->controlSettingType)},
            {"steering_weight", ToText(settings.SteeringWeight())},
            {"lane_assist", flag(settings.isLaneAssistOn->Value)},
            {"camera_mode", ToText(settings.preferredRaceCameraMode->Value)}};
}

// A second call before the end replaces the first snapshot, and changes made in between are then
// not reported.
void AnalyticsManager::BeginSettingsEdit() { settingsBefore = SettingsSnapshot(); }

void AnalyticsManager::EndSettingsEdit() {
    if (!settingsBefore) return;
    // The exchange empties settingsBefore before anything is logged, so another call without a new
    // begin returns at once. The old list is taken as a value because the optional that exchange
    // returns is gone after this statement.
    const Texts before = *std::exchange(settingsBefore, std::nullopt), now = SettingsSnapshot();
    for (size_t i = 0; i < now.size(); ++i) {
        if (now[i] == before[i]) continue;
        Log(AnalyticsEvent(AnalyticsSchema::SettingChanged)
                .Set("name", now[i].first)
                .Set("value", now[i].second)
                .Set("previous", before[i].second));
    }
    RefreshSettingsUserProperties();
    // RefreshSettingsUserProperties does not cover the language, so it needs its own call.
    SetLanguageUserProperty();
}

void AnalyticsManager::LogSession(int sessionCount) {
    if (sessionCount == 1) LogFirstOpen();
    // __func__ passes on the method's own name, "LogSession", so renaming the method changes what
    // is handed over.
    Pass(__func__, {sessionCount});
    RefreshSessionUserProperties(sessionCount);
}

// The argument goes to Pass alone; the property is read from the stored settings, so the caller
// must store the new quality first.
void AnalyticsManager::LogGraphics(QualitySettings quality) {
    Pass(__func__, {quality});
    RefreshSettingsUserProperties();
}

void AnalyticsManager::LogLanguage(Text language) {
    Pass(__func__, {language});
    SetLanguageUserProperty();
}
