#pragma once

#include "engine/text/date_time.h"
#include "foundation/save/saveable.h"
#include "foundation/save/variables.h"
#include "foundation/time/segment_join_info.h"
#include "foundation/types/app.h"
#include "foundation/types/races.h"

class LocalCurrencyManager_SO;

// The state of the player and of the running game that everybody asks for.
class GlobalVariablesHolder_SO : public SaveableDatabaseRootOnly<SaveableDataAsset> {
public:
    static const Ref<GlobalVariablesHolder_SO>& Instance();

    // Saved
    DateTime FirstLogin;  // when this progress began
    Ref<LocalCurrencyManager_SO> currencyManager;
    std::string LastPlayedRaceCategoryID;
    int WinStreak = 0;
    Vector3 Last3DMapCameraPosition;
    bool Is2DUiIn3DMap = false;
    int PlayedRaceCount = 0;
    bool TutorialFirstRaceDone = false;
    int TotalStars = 0;
    std::optional<Json> ChallengeSaveData;  // as it was saved
    OrderedMap<GameMode, int> PlayedRaceCountByGameModes;
    OrderedMap<GameMode, float> PersonalSkills;
    ::ConsentState ConsentState = ::ConsentState::Unknown;
    ::ConsentEUState ConsentEUState = ::ConsentEUState::Unknown;
    bool IsWrittenOnConsentService = false;
    int SessionCount = 0;
    double AverageSessionTime = 0;
    int PreSaveVersion = 0, PostSaveVersion = 0;  // what the saved progress has been brought up to
    List<std::string> PlayedVersions;             // of the program, with this progress
    List<std::string> JoinedSocialPlatforms;
    OrderedMap<std::string, SegmentJoinInfo> ActiveSegments;
    OrderedMap<std::string, Json> SegmentVariables;
    bool IsIAPUser = false;
    Ref<BoolVariable> isUpgradeCooldownRemoveBought;
    bool IsRateUsShown = false;
    int RewardedCount = 0, GameOverSpinRewardedCount = 0;

    // Of the running game
    bool IsRaceScene = false;  // that is active

    void SetToDefaultValues() override;
};
