/*
 * Serves the shared settings of races and settles which of several sources applies. Difficulties
 * come from the tables by game mode if there are any, otherwise from plain labels; the graph of a
 * category comes from the progression model, the category itself or the common dictionary. Loading
 * fills gaps in the texts and icons of modes. The two Sync methods bring the lists by game mode to
 * one entry for each mode, while the lookups also cope with a mode that is missing.
 */
#include "career/constants/race_constants.h"

#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/traffic_settings.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/progression_model.h"
#include "career/progression/social_rewards.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"

DESCRIBE(RaceConstants_SO) {
    FIELD(applyPoliceDifficultyOnRuntime);
    FIELD(policeDifficulty);
    FIELD(policeCommon);
    FIELD(applyRivalDifficultyOnRuntime);
    FIELD(rivalDifficulty);
    FIELD(rivalCommon);
    FIELD(traffic).MayBeEmpty();
    FIELD(crash);
    FIELD(emergencyLanePoliceModes);
    FIELD(emergencyLanePolice);
    FIELD(inRaceBonus);
    FIELD(availableBonusTypeDict);
    FIELD(raceContinueModes);
    FIELD(raceContinue);
    FIELD(speedTrap);
    FIELD(DriftSetting);
    FIELD(airTimeDifficultyDifferenceMeterMultiplierCurve);
    FIELD(airTimeTopSpeedCurve);
    FIELD(socialReward).MayBeEmpty();
    FIELD(tutorialFirstRace).MayBeEmpty();
    FIELD(signalOnClip).MayBeEmpty();
    FIELD(signalOffClip).MayBeEmpty();
    FIELD(signalVolume);
    FIELD(signalMixerGroup).MayBeEmpty();
    FIELD(categoryDetailDict);
    FIELD(gameModeDetailDict);
    FIELD(deliveryIdentityDict);
    FIELD(raceTypeDetailsDict);
    FIELD(weeklyCategoryDetails);
    FIELD(skillEventDetails);
    FIELD(categoryIconProvider);
    FIELD(nightMapBackgroundSprites);
    FIELD(defaultCoskuSpriteByAddress);
    FIELD(categoryDifficultyTypes);
    // GetDifficulty04 manages without this one. GetDifficultyValue and GetDiffOffsetFrom04 read
    // through it unchecked, so they may be called only when it is set.
    FIELD(GameModeDifficultiesData).MayBeEmpty();
    FIELD(upgradeDifferenceMultiplier);
    FIELD(upgradeDifferenceMaximum);
    FIELD(upgradeDifferenceMinimumUpgradeValue);
    FIELD(maxVPDifferenceForMaxMultiplier);
    FIELD(maxMultiplierForMaxVPDifference);
}
DESCRIBE(RemoteConfig_GameModeDifficultyData_SO) { Base<RemoteConfig_Class_SO<GameModeDifficultyData>>(); }

namespace {

// Of two entries for a mode the later one stays.
template <class Entry>
void OneForEachMode(List<Entry>& entries) {
    OrderedMap<GameMode, Entry> byMode;
    // Every mode gets a default entry first, so that modes the list lacks are there in the end;
    // the entries of the list then replace the defaults.
    for (GameMode gameMode : EnumValues<GameMode>()) byMode[gameMode].gameMode = gameMode;
    for (const Entry& entry : entries) byMode[entry.gameMode] = entry;
    entries.clear();
    for (const auto& [gameMode, entry] : byMode) entries.push_back(entry);
}

// Fills only what is empty, so a header or icon set by hand is kept. An icon that falls back on
// iconProvider stays empty if that is empty too.
void FillInIdentity(RaceModeIdentity& identity) {
    if (identity.inGameCustomHeaderKey.empty()) identity.inGameCustomHeaderKey = identity.nameKey;
    for (SpriteProvider* icon : {&identity.iconBigProvider, &identity.iconRaceCardProvider, &identity.inGameHealthBarIcon})
        if (icon->IsEmpty()) *icon = identity.iconProvider;
}

}  // namespace

void RaceConstants_SO::OnLoaded() {
    for (auto& [mode, detail] : gameModeDetailDict) FillInIdentity(detail);
    for (auto& [subType, detail] : deliveryIdentityDict) FillInIdentity(detail);
}

const Ref<RaceConstants_SO>& RaceConstants_SO::Instance() { return CarSystemConstantsHolder_SO::Instance()->raceConstants; }

Ref<GameModeDifficultyData> RemoteConfig_GameModeDifficultyData_SO::SoundValue() const {
    // The remote value is taken or refused as a whole: one bad line in one mode sends all modes
    // back to defaultValue, which isn't checked here.
    const std::string fault = runtimeValue->FindFault();
    if (fault.empty()) return runtimeValue;
    LogWarning(Format("The remote value \"{0}\" is not used: {1}.", key, fault));
    return defaultValue;
}

float RaceConstants_SO::GetDifficulty04(GameMode gameMode, CarClass carClass,
                                        const DifficultyEnumWithStrengthDifference& difficulty) const {
    if (GameModeDifficultiesData && GameModeDifficultiesData->GameModeDifficulties.Contains(gameMode))
        return GameModeDifficultiesData->GetValue04FromOffset(difficulty.StrengthDifference, gameMode, carClass);
    // Without a table the label alone decides, and the middle of its band is returned: label 0
    // gives 0.5 and label 3 gives 3.5. StrengthDifference is then ignored.
    return Clamp(static_cast<float>(difficulty.Difficulty), 0, 3) + 0.5f;
}

float RaceConstants_SO::GetDifficultyValue(GameMode gameMode, CarClass carClass, Difficulty difficulty) const {
    // Returns the mark at which the label's band ends, so label 1 gives marks[2]. Anything above
    // HARD is treated as HARD, which keeps the index below the last mark.
    const auto label = static_cast<size_t>(std::clamp(difficulty, Difficulty::EASY, Difficulty::HARD));
    return GameModeDifficultiesData->GameModeDifficulties.At(gameMode).Marks(carClass)[label + 1];
}

float RaceConstants_SO::GetDiffOffsetFrom04(float value, GameMode gameMode, CarClass carClass) const {
    return GameModeDifficultiesData->GetDiffOffsetFrom04(value, gameMode, carClass);
}

Ref<DynamicDifficulty> RaceConstants_SO::GetCategoryDifficulty(const Ref<RaceCategory_SO_Base>& category) const {
    const auto& model = ProgressionModel_SO::Instance();
    // The model takes precedence over everything set on the category, including
    // OverrideDifficultyGraph, which is looked at only in the authored case.
    return model->UsesModel(category, ProgressionValue::Difficulty) ? model->Difficulty()
                                                                    : GetAuthoredCategoryDifficulty(category);
}

Ref<DynamicDifficulty> RaceConstants_SO::GetAuthoredCategoryDifficulty(const Ref<RaceCategory_SO_Base>& category) const {
    // The category's own graph wins if it overrides or doesn't read from these constants. In the
    // remaining case categoryDifficultyTypes needs an entry for its raceCategory.
    if (category->OverrideDifficultyGraph || !category->ReadDifficultyFromRaceConstants()) return category->difficultyGraph;
    return categoryDifficultyTypes.At(category->raceCategory);
}

bool RaceConstants_SO::IsEmergencyLanePoliceEnabled(GameMode gameMode) const {
    const auto toggle = std::ranges::find(emergencyLanePoliceModes, gameMode, &EmergencyLanePoliceModeToggle::gameMode);
    // A mode without an entry counts as off. Escape modes are off even when their toggle is set,
    // so the result doesn't depend on SyncEmergencyLanePoliceModes having run.
    return toggle != emergencyLanePoliceModes.end() && toggle->policeChaseInEmergencyLane && !toggle->IsEscape();
}

bool RaceConstants_SO::AnyEmergencyLanePoliceMode() const {
    return std::ranges::any_of(emergencyLanePoliceModes,
                               [](const auto& toggle) { return toggle.policeChaseInEmergencyLane && !toggle.IsEscape(); });
}

Ref<RaceContinueOffer> RaceConstants_SO::GetRaceContinueOffer(GameMode gameMode, RaceContinueReason reason) const {
    const auto mode = std::ranges::find(raceContinueModes, gameMode, &RaceContinueModeSettings::gameMode);
    // An empty result means no offer, be it that the mode has no entry, the offer is not set or it
    // is disabled. Callers must check for it.
    if (mode == raceContinueModes.end()) return {};
    const auto& offer = mode->Get(reason);
    if (!offer || !offer->enabled) return {};
    // Written into the stored offer, which is also what the caller receives. Changes made to it
    // there would change these settings for later calls.
    offer->Reason = reason;
    return offer;
}

float RaceConstants_SO::GetDriftScoreClassTargetMultiplier(CarClass carClass) const {
    // The class's number is the index, so the multipliers must stand in the order of CarClass with
    // one for each class.
    return DriftSetting.DriftScoreClassTargetMultipliers[static_cast<size_t>(carClass)];
}

void RaceConstants_SO::SyncEmergencyLanePoliceModes() {
    OneForEachMode(emergencyLanePoliceModes);
    // Switches the toggle off for escape modes and leaves the others as they were.
    for (auto& toggle : emergencyLanePoliceModes) toggle.policeChaseInEmergencyLane &= !toggle.IsEscape();
}

void RaceConstants_SO::SyncRaceContinueModes() {
    OneForEachMode(raceContinueModes);
    for (auto& mode : raceContinueModes) {
        // Goes through pointers to the three members so that a new offer lands in the entry
        // itself. Offers that exist keep their settings.
        for (auto* offer : {&mode.timeUp, &mode.busted, &mode.conditionFailed})
            if (!*offer) *offer = New<RaceContinueOffer>();
        // Has to follow the loop above, since Get may reach an offer that was null until then and
        // its result is used without a check.
        for (RaceContinueReason reason : EnumValues<RaceContinueReason>()) mode.Get(reason)->Reason = reason;
    }
}
