/*
 * Describes what of the shared state is saved and under which key, and brings it to its defaults
 * or to a saved progress. Load resets first and reads afterwards, so what is read wins over the
 * defaults. The reset also reaches the level, the currencies and the settings, which are objects
 * of their own. The small lookups answer from the same state and change nothing.
 */
#include "foundation/holders/global_variables_holder.h"

#include "challenges/session/save_data.h"
#include "engine/services/device.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/time/online_time.h"

DESCRIBE(GlobalVariablesHolder_SO) {
    Base<SaveableDatabaseRootOnly<SaveableDataAsset>>();
    FIELD(remoteConfigHolderSo);
    FIELD(settingsVariablesHolder_SO).Saved("sts");
    FIELD(FirstLogin).Saved("fl");
    FIELD(currencyManager).Saved("cm");
    FIELD(playerLevelData).Saved("pld");
    FIELD(LastPlayedRaceCategoryID).Saved("lp");
    FIELD(WinStreak).Saved("ws");
    FIELD(Last3DMapCameraPosition).Saved("lcamp");
    FIELD(Is2DUiIn3DMap).Saved("itdm");
    FIELD(PlayedRaceCount).Saved("prc");
    FIELD(TutorialFirstRaceDone).Saved("flr");
    FIELD(TotalStars).Saved("tst");
    FIELD(ChallengeSaveData).Saved("ch").MayBeEmpty();
    FIELD(PlayedRaceCountByGameModes).Saved("prcgm");
    FIELD(PersonalSkills).Saved("ps");
    FIELD(ConsentState).Saved("cs");
    FIELD(ConsentEUState).Saved("ceus");
    FIELD(IsWrittenOnConsentService).Saved("iwoi");
    FIELD(SessionCount).Saved("ss");
    FIELD(AverageSessionTime).Saved("ast");
    FIELD(PreSaveVersion).Saved("vs");
    FIELD(PostSaveVersion).Saved("pvs");
    FIELD(PlayedVersions).Saved("pv").ReplaceOnRead();
    // The set passes through a vector on its way to and from the save. It is written in sorted
    // order; when read, the order does not matter and duplicates fall together.
    Property(
        "JoinedSocialPlatforms",
        [](const Self& self) { return std::vector(self.JoinedSocialPlatforms.begin(), self.JoinedSocialPlatforms.end()); },
        [](Self& self, const std::vector<std::string>& names) { self.JoinedSocialPlatforms = {names.begin(), names.end()}; })
        .Saved("sp")
        .ReplaceOnRead();
    FIELD(ActiveSegments).Saved("as").ReplaceOnRead();
    FIELD(SegmentVariables).Saved("sv").ReplaceOnRead();
    FIELD(IsIAPUser).Saved("iiapu");
    FIELD(isUpgradeCooldownRemoveBought).Saved("uc");
    FIELD(IsRateUsShown).Saved("irus");
    FIELD(RewardedCount).Saved("rc");
    FIELD(GameOverSpinRewardedCount).Saved("gorc");
    // From here on the fields have no key for this save, and the reset below names none of them,
    // unlike isUpgradeCooldownRemoveBought.
    FIELD(isNoAdsBought);
    FIELD(isVipUserActive);
    FIELD(isVipUserBought);
    FIELD(isPlateTextChangeBought);
    FIELD(isUsernameChangeBought);
    FIELD(isExtraCashBonusBought);
    FIELD(isCustomBodyColorBought);
    FIELD(isUnlockAllDecalSlotsBought);
}

const Ref<GlobalVariablesHolder_SO>& GlobalVariablesHolder_SO::Instance() {
    return OnlyAsset<GlobalVariablesHolder_SO>("GlobalVariablesHolder_SO");
}

const Ref<GlobalConstantsHolder_SO>& GlobalVariablesHolder_SO::GlobalConstants() const {
    return GlobalConstantsHolder_SO::Instance();
}
bool GlobalVariablesHolder_SO::IsCurrentScene(SceneNames scene) const {
    // Relies on CurrentSceneName being kept up to date by whoever changes scenes.
    return GlobalConstants()->sceneNames.At(scene).SceneName == CurrentSceneName;
}
const Ref<SettingsType_SO>& GlobalVariablesHolder_SO::ActiveSettingsType() const {
    // The quality level and the table it picks from both lie in the settings, so a changed level
    // shows at the next call.
    return settingsVariablesHolder_SO->qualitySettingsSODict.At(settingsVariablesHolder_SO->qualitySettings);
}

int GlobalVariablesHolder_SO::GetGameModeRacePlayCount(GameMode mode) const {
    // A mode that has not been raced has no entry and counts as 0; asking does not add one.
    const int* count = PlayedRaceCountByGameModes.Find(mode);
    return count ? *count : 0;
}
float GlobalVariablesHolder_SO::GetGameModePersonalSkill(GameMode mode) const {
    const float* skill = PersonalSkills.Find(mode);
    return skill ? *skill : 0;
}

void GlobalVariablesHolder_SO::Load(const std::string& json) {
    // Without this reset, fields that the text lacks would keep the values of the progress loaded
    // before.
    if (setToDefaultOnLoad) {
        SetToDefaultValues();
        // Applies just to an existing save, not to a new progress. It has to stand between the
        // defaults, which would overwrite it, and the reading, whose values must win.
        if (!json.empty()) settingsVariablesHolder_SO->SetToWhatSavesLeaveOut();
    }
    LoadJsonData(json);
}

void GlobalVariablesHolder_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    AnotherSceneWillBeLoaded = false;
    // A new progress starts with the running version as the one already played.
    PlayedVersions = {Device::Get().ApplicationVersion()};
    IsFirstSessionInThisVersion = false;
    ActiveSegments.Clear();
    SegmentVariables.Clear();

    // Puts the experience required at 1 for now; PlayerLevelManager::InitAwake works out the real
    // amount from the level.
    playerLevelData.SetToDefaultValues();
    currencyManager->SetToDefaultValues();
    settingsVariablesHolder_SO->SetToDefaultValues();

    Is2DUiIn3DMap = false;
    ConsentState = ::ConsentState::Unknown;
    ConsentEUState = ::ConsentEUState::Unknown;
    Last3DMapCameraPosition = {};
    IsWrittenOnConsentService = false;
    ActiveTutorialGroup.clear();
    LastPlayedRaceCategoryID.clear();
    InitCompleted = TutorialFirstRaceDone = false;
    // LoseStreak has no key in the save, so it starts from 0 here and is not read back.
    PlayedRaceCount = TotalStars = WinStreak = LoseStreak = 0;

    ChallengeSaveData = ::ChallengeSaveData::Empty();
    SessionCount = PreSaveVersion = PostSaveVersion = 0;
    // Holds for a new progress; a date found in the save replaces it when Load reads on.
    FirstLogin = OnlineTime::Instance().Now();
    AverageSessionTime = 0;
    RewardedCount = GameOverSpinRewardedCount = 0;
    // Changes the value inside the shared variable, not the reference, so others that hold the
    // variable see the reset.
    isUpgradeCooldownRemoveBought->Value = false;
    IsRateUsShown = false;
    JoinedSocialPlatforms.clear();
    PlayedRaceCountByGameModes.Clear();
    PersonalSkills.Clear();
    IsInterstitialNeedToShowOnLoading = false;
}
