#pragma once

#include "foundation/holders/player_level.h"
#include "foundation/holders/remote_config.h"
#include "foundation/time/segment_join_info.h"
#include "foundation/types/app.h"
#include "foundation/types/races.h"

class ChallengeSaveData;
class GlobalConstantsHolder_SO;
class LocalCurrencyManager_SO;
class SettingsType_SO;
class SettingsVariablesHolder_SO;

// The state of the player and of the running game that everybody asks for.
class GlobalVariablesHolder_SO : public SaveableDatabaseRootOnly<SaveableDataAsset> {
public:
    static const Ref<GlobalVariablesHolder_SO>& Instance();

    // --- saved ---

    DateTime FirstLogin;  // when this progress began
    Ref<::SettingsVariablesHolder_SO> settingsVariablesHolder_SO;
    Ref<LocalCurrencyManager_SO> currencyManager;
    PlayerLevelData playerLevelData;
    std::string LastPlayedRaceCategoryID;
    int WinStreak = 0;
    Vector3 Last3DMapCameraPosition;
    bool Is2DUiIn3DMap = false;
    int PlayedRaceCount = 0;
    bool TutorialFirstRaceDone = false;
    int TotalStars = 0;
    Ref<::ChallengeSaveData> ChallengeSaveData;
    OrderedMap<GameMode, int> PlayedRaceCountByGameModes;
    OrderedMap<GameMode, float> PersonalSkills;
    ::ConsentState ConsentState = ::ConsentState::Unknown;
    ::ConsentEUState ConsentEUState = ::ConsentEUState::Unknown;
    bool IsWrittenOnConsentService = false;
    int SessionCount = 0;
    double AverageSessionTime = 0;
    int PreSaveVersion = 0, PostSaveVersion = 0;  // what the saved progress has been brought up to
    List<std::string> PlayedVersions;             // of the program, with this progress
    std::set<std::string> JoinedSocialPlatforms;
    OrderedMap<std::string, SegmentJoinInfo> ActiveSegments;
    OrderedMap<std::string, Json> SegmentVariables;
    bool IsIAPUser = false;
    Ref<BoolVariable> isUpgradeCooldownRemoveBought;
    bool IsRateUsShown = false;
    int RewardedCount = 0, GameOverSpinRewardedCount = 0;

    // --- of the running game ---

    // The active scene, and the next one
    std::string CurrentSceneName;
    SceneNames CurrentSceneBaseNameEnum = SceneNames::Main_Menu;
    bool IsRaceScene = false, IsMainMenuScene = false;
    std::string SecondSceneName;            // follows the first one of the program
    bool AnotherSceneWillBeLoaded = false;  // it is announced
    bool IsInterstitialNeedToShowOnLoading = false;

    bool InitCompleted = false;  // the game has started
    bool IsFirstSessionInThisVersion = false;
    bool IsConnectedToInternetOnAnyTime = false;  // since the program began
    int LoseStreak = 0;
    std::string ActiveTutorialGroup;
    bool IsMainTutorialGroupActive = false;

    // Advertisements and other services
    bool IsRewardedVideoReady = false;
    bool IsAttAllowed = false;  // the player may be followed for advertisements
    std::string GAID, FirebaseInstanceId;

    // What was bought; the store saves it.
    Ref<BoolVariable> isNoAdsBought, isVipUserActive, isVipUserBought, isPlateTextChangeBought, isUsernameChangeBought;
    Ref<BoolVariable> isExtraCashBonusBought, isCustomBodyColorBought, isUnlockAllDecalSlotsBought;

    Ref<RemoteConfigHolder_SO> remoteConfigHolderSo;

    // --- questions ---

    const Ref<GlobalConstantsHolder_SO>& GlobalConstants() const;
    bool IsCurrentScene(SceneNames scene) const;
    bool IsFirstScene() const { return IsCurrentScene(SceneNames::FirstScene); }
    const Ref<SettingsType_SO>& ActiveSettingsType() const;  // of the quality level

    bool IsVipActive() const { return isVipUserBought->Value || isVipUserActive->Value; }
    bool IsPlateTextChangeActive() const { return isPlateTextChangeBought->Value || IsVipActive(); }
    bool IsUsernameChangeActive() const { return isUsernameChangeBought->Value || IsVipActive(); }
    bool IsExtraCashBonusActive() const { return isExtraCashBonusBought->Value || IsVipActive(); }
    bool IsCustomBodyColorActive() const { return isCustomBodyColorBought->Value || IsVipActive(); }
    bool IsUnlockAllDecalSlotsActive() const { return isUnlockAllDecalSlotsBought->Value || IsVipActive(); }

    int GetGameModeRacePlayCount(GameMode mode) const;
    void IncreaseGameModeRacePlayCount(GameMode mode) { ++PlayedRaceCountByGameModes[mode]; }
    float GetGameModePersonalSkill(GameMode mode) const;
    void SetGameModePersonalSkill(GameMode mode, float skill) { PersonalSkills[mode] = skill; }

    // A value that can be changed from afar. Throws when there is none of that key and type.
    template <class T>
    const RemoteValue<T>& GetRemoteValue(const std::string& key) const {
        return remoteConfigHolderSo->GetValue<T>(key);
    }
    // The variable itself; empty when there is none.
    template <class Variable>
    Ref<Variable> GetRemoteVariable(const std::string& key) const {
        return remoteConfigHolderSo->TryGetByKey(key).template As<Variable>();
    }

    using SaveableDatabaseRootOnly::Load;
    void Load(const std::string& json) override;
    void SetToDefaultValues() override;
};
