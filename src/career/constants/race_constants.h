#pragma once

#include "career/constants/difficulty_scale.h"
#include "career/constants/race_details.h"
#include "career/constants/race_rules.h"
#include "career/opponents/police_common_settings.h"
#include "career/opponents/police_difficulty.h"
#include "career/opponents/rival_common_settings.h"
#include "career/opponents/rival_difficulty.h"
#include "foundation/holders/remote_config.h"

class AudioClip;
class AudioMixerGroup;
class DynamicDifficulty;
class RaceCategory_SO_Base;
class Race_SO_Base;
class SocialRewardSettings_SO;
class TrafficSettings_SO;

// The tuning of all races.
class RaceConstants_SO : public DataAsset {
public:
    using GameModeDifficultyData = ::GameModeDifficultyData;
    static const Ref<RaceConstants_SO>& Instance();  // that of the car system's constants

    // Other drivers
    bool applyPoliceDifficultyOnRuntime = false;
    PoliceDifficultyTable policeDifficulty;
    PoliceCommonSettings policeCommon;
    bool applyRivalDifficultyOnRuntime = false;
    RivalDifficultyTable rivalDifficulty;
    RivalCommonSettings rivalCommon;
    Ref<TrafficSettings_SO> traffic;

    // Rules
    CrashSettings crash;
    List<EmergencyLanePoliceModeToggle> emergencyLanePoliceModes;
    EmergencyLanePoliceSettings emergencyLanePolice;
    InRaceBonusSettings inRaceBonus;
    OrderedMap<RaceType, List<InGameBonusType>> availableBonusTypeDict;
    List<RaceContinueModeSettings> raceContinueModes;
    RaceContinueSettings raceContinue;
    SpeedTrapSettings speedTrap;
    DriftSettings DriftSetting;
    Curve airTimeDifficultyDifferenceMeterMultiplierCurve, airTimeTopSpeedCurve;
    Ref<SocialRewardSettings_SO> socialReward;
    Ref<Race_SO_Base> tutorialFirstRace;  // a new player's first; may be empty

    // The turn signals' relay
    Ref<AudioClip> signalOnClip, signalOffClip;
    float signalVolume = 1;
    Ref<AudioMixerGroup> signalMixerGroup;

    // For the menus
    OrderedMap<RaceCategory, CategoryDetail> categoryDetailDict;
    OrderedMap<GameMode, GameModeDetail> gameModeDetailDict;
    OrderedMap<DeliverySubType, DeliveryIdentityDetail> deliveryIdentityDict;
    OrderedMap<RaceType, RaceTypeDetails> raceTypeDetailsDict;
    OrderedMap<CarClass, WeeklyCategoryDetail> weeklyCategoryDetails;
    OrderedMap<CarClass, SpriteProvider> skillEventDetails;
    SpriteProvider categoryIconProvider;
    List<std::string> nightMapBackgroundSprites;
    std::string defaultCoskuSpriteByAddress;

    // Difficulty
    OrderedMap<RaceCategory, Ref<DynamicDifficulty>> categoryDifficultyTypes;  // of series outside the chapters
    Ref<GameModeDifficultyData> GameModeDifficultiesData;  // the start of the game replaces it by what came from afar
    // How a rival's handling and acceleration follow his lead in vehicle points.
    float upgradeDifferenceMultiplier = 0, upgradeDifferenceMaximum = 0, upgradeDifferenceMinimumUpgradeValue = 0;
    float maxVPDifferenceForMaxMultiplier = 0, maxMultiplierForMaxVPDifference = 0;

    float GetDifficulty04(GameMode gameMode, CarClass carClass, const DifficultyEnumWithStrengthDifference& difficulty) const;
    float GetDifficultyValue(GameMode gameMode, CarClass carClass, Difficulty difficulty) const;  // where that label ends
    float GetDiffOffsetFrom04(float value, GameMode gameMode, CarClass carClass) const;
    Ref<DynamicDifficulty> GetCategoryDifficulty(const Ref<RaceCategory_SO_Base>& category) const;  // may be the model's
    Ref<DynamicDifficulty> GetAuthoredCategoryDifficulty(const Ref<RaceCategory_SO_Base>& category) const;

    bool IsEmergencyLanePoliceEnabled(GameMode gameMode) const;
    bool AnyEmergencyLanePoliceMode() const;
    Ref<RaceContinueOffer> GetRaceContinueOffer(GameMode gameMode, RaceContinueReason reason) const;  // empty when it is off
    bool IsTutorialFirstRace(const Ref<Race_SO_Base>& race) const { return tutorialFirstRace && tutorialFirstRace == race; }
    const List<InGameBonusType>& GetAvailableBonusTypes(RaceType raceType) const { return availableBonusTypeDict.At(raceType); }
    float GetDriftScoreClassTargetMultiplier(CarClass carClass) const;

    // Each makes its list one entry for every game mode, in their order.
    void SyncEmergencyLanePoliceModes();
    void SyncRaceContinueModes();

    void OnLoaded() override;  // a mode that has only its name and one icon shows them everywhere
};

class RemoteConfig_GameModeDifficultyData_SO : public RemoteConfig_Class_SO<GameModeDifficultyData> {
public:
    Ref<GameModeDifficultyData> SoundValue() const;  // the authored tables when those from afar have a fault
};
