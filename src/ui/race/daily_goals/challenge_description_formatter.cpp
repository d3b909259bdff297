#include "ui/race/daily_goals/challenge_description_formatter.h"

#include "challenges/session/view_data.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/helpers/unit_helper.h"

namespace {

struct Wording {
    std::string_view kind;  // a type, a game mode, a stat or a condition
    const char* key;        // below CHALLENGES/
    const char* fallback;
};

constexpr Wording kTypesOfOne[] = {
    {"race.win", "WIN_1_RACE", "Win 1 race"},
    {"car.upgrade", "UPGRADE_1_TIME", "Upgrade any car once"},
    {"race.finish", "FINISH_1_RACE", "Finish 1 race"},
};
constexpr Wording kWinsOfAMode[] = {
    {"RiskScore", "WIN_RISK_RACE", "Win a risk race"},
    {"StandardStreetRace", "WIN_STREET_RACE", "Win a street race"},
};
constexpr Wording kTypes[] = {
    {"race.win", "WIN_X_RACES", "Win {0} races"},          {"car.upgrade", "UPGRADE_X_TIMES", "Upgrade any car {0} times"},
    {"race.finish", "FINISH_X_RACES", "Finish {0} races"}, {"race.win.streak", "WIN_X_RACE_IN_ROW", "Win {0} races in a row"},
    {"currency.earn", "EARN_X_CASH", "Earn {0} cash"},
};
constexpr Wording kStats[] = {
    {"nearMiss", "NEAR_MISS_X", "Get {0} near misses"},
    {"tradingPaint", "TRADING_PAINT_X", "Trade paint {0} times"},
    {"draftSeconds", "DRAFT_X_SECONDS", "Draft for {0} seconds"},
    {"comboMultiplier", "RISK_SCORE_COMBO_X", "Reach a x{0} combo in Risk Score"},
    {"topSpeedKmh", "TOP_SPEED_X", "Hit {0} {1} in a single race"},
};
constexpr Wording kConditions[] = {
    {"finishWithoutBust", "POLICE_CHASE_NO_BUST", "Finish a Police Chase without getting busted"},
    {"escapeEmergencyLanePolice", "EMERGENCY_LANE_ESCAPE", "Drive in the emergency lane, lose the cops and finish the race"},
    {"allSpeedTrapTargets", "SPEED_TRAP_ALL_TARGETS", "Beat the target speed at every Speed Trap gate"},
    {"deliverWithoutDamage", "FAST_BUCK_CARGO_NO_DAMAGE", "Deliver a Fast Buck cargo with zero damage"},
    {"winWithCalmPatient", "AMBULANCE_CALM_PATIENT", "Win an Ambulance race without the patient's heart rate going over {0} BPM"},
};

const Wording* FindWording(std::span<const Wording> table, std::string_view kind) {
    const auto found = std::ranges::find(table, kind, &Wording::kind);
    return found == table.end() ? nullptr : &*found;
}

bool IsOfStat(const ChallengeViewData& challenge) {
    return challenge.TypeId == "race.stat.best" || challenge.TypeId == "race.stat.total";
}

const Wording* WordingOf(const ChallengeViewData& challenge) {
    if (IsOfStat(challenge)) return FindWording(kStats, challenge.GetParameter("stat"));
    if (challenge.TypeId == "race.condition") return FindWording(kConditions, challenge.GetParameter("condition"));
    if (challenge.TypeId == "race.win" && challenge.TargetValue == 1)
        if (const Wording* ofMode = FindWording(kWinsOfAMode, challenge.GetParameter("gameMode"))) return ofMode;
    const Wording* ofOne = challenge.TargetValue == 1 ? FindWording(kTypesOfOne, challenge.TypeId) : nullptr;
    return ofOne ? ofOne : FindWording(kTypes, challenge.TypeId);
}

int InSpeedUnit(double kmh) { return UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(static_cast<float>(kmh)); }

std::string NumberOf(const ChallengeViewData& challenge) {
    if (challenge.TypeId == "race.condition") return challenge.GetParameter("maxPatientBpm");
    if (IsOfStat(challenge) && challenge.GetParameter("stat") == "topSpeedKmh")
        return std::to_string(InSpeedUnit(challenge.TargetValue));
    return StringHelper::Score(static_cast<int64_t>(challenge.TargetValue));
}

}  // namespace

std::string ChallengeDescriptionFormatter::GetDescription(const ChallengeViewData& challenge) {
    const Wording* wording = WordingOf(challenge);
    if (!wording) return challenge.DefinitionId;
    const std::string number = NumberOf(challenge), unit = UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings();
    const std::string text =
        LocalizationHelper::GetTranslation(std::string("CHALLENGES/") + wording->key, {{"Number", number}, {"Unit", unit}});
    return IsBlank(text) ? Format(wording->fallback, number, unit) : text;
}

bool ChallengeDescriptionFormatter::IsSpeedStat(const ChallengeViewData& challenge) {
    return challenge.TypeId == "race.stat.best" && challenge.GetParameter("stat") == "topSpeedKmh";
}

std::string ChallengeDescriptionFormatter::GetProgress(const ChallengeViewData& challenge) {
    if (IsSpeedStat(challenge)) return Format("{0}/{1}", InSpeedUnit(challenge.CurrentValue), InSpeedUnit(challenge.TargetValue));
    return Format("{0}/{1}", static_cast<int64_t>(challenge.CurrentValue), static_cast<int64_t>(challenge.TargetValue));
}
