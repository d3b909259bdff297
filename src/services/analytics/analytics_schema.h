// The contract of all that the game reports: its events with their typed parameters, and the properties of the player.
// Whoever breaks it gets a std::invalid_argument.
#pragma once

#include "engine/standard.h"

enum class AnalyticsParamType { Text, Integer, Number };

struct AnalyticsParamDef {
    std::string_view Name;
    AnalyticsParamType Type = AnalyticsParamType::Text;
    std::string_view Description;
    std::string_view SheetColumn;  // of the balancing sheet; may be empty
};

struct AnalyticsEventDef {
    std::string_view Name, Description;
    std::vector<AnalyticsParamDef> Params;

    const AnalyticsParamDef& GetParam(std::string_view name) const;
};

struct AnalyticsUserPropertyDef {
    std::string_view Name, Description;
};

class AnalyticsSchema {
public:
    static constexpr int Version = 2;

    // Limits of the service that the schema is written for. Lengths count 16-bit units.
    static constexpr int MaxEventParams = 25, MaxNameLength = 40, MaxTextLength = 100;
    static constexpr int MaxUserProperties = 25, MaxUserPropertyNameLength = 24, MaxUserPropertyValueLength = 36;
    static constexpr int MaxUserIdLength = 256;
    static const std::vector<std::string_view> ReservedPrefixes, ReservedEventNames;

    static const AnalyticsEventDef RaceStart, RaceResult, RaceDetail, RaceDelivery, RaceSegments, RaceTech;
    static const AnalyticsEventDef EarnCurrency, SpendCurrency, InsufficientFunds, FuelEmpty, AdsFlow, Upgrade, CarUnlocked;
    static const AnalyticsEventDef Progress, StateSnapshot, SettingChanged, TutorialBegin, TutorialComplete;
    static const AnalyticsEventDef Consent, AppReady, RaceCard, Attribution;
    static const std::vector<const AnalyticsEventDef*> Events;

    static const std::vector<AnalyticsUserPropertyDef> UserProperties;
    static const AnalyticsUserPropertyDef& GetUserProperty(std::string_view name);

private:
    using View = std::string_view;
    static AnalyticsParamDef Text(View name, View what, View column = {}) {
        return {name, AnalyticsParamType::Text, what, column};
    }
    static AnalyticsParamDef Int(View name, View what, View column = {}) {
        return {name, AnalyticsParamType::Integer, what, column};
    }
    static AnalyticsParamDef Num(View name, View what, View column = {}) {
        return {name, AnalyticsParamType::Number, what, column};
    }
};
