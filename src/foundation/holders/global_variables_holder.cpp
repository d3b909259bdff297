#include "foundation/holders/global_variables_holder.h"

#include "challenges/session/save_data.h"
#include "engine/services/device.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/time/online_time.h"

DESCRIBE(GlobalVariablesHolder_SO) {
    Base<SaveableDatabaseRootOnly<SaveableDataAsset>>();
    Field("remoteConfigHolderSo", &GlobalVariablesHolder_SO::remoteConfigHolderSo);
    Field("settingsVariablesHolder_SO", &GlobalVariablesHolder_SO::settingsVariablesHolder_SO).Saved("sts");
    Field("FirstLogin", &GlobalVariablesHolder_SO::FirstLogin).Saved("fl");
    Field("currencyManager", &GlobalVariablesHolder_SO::currencyManager).Saved("cm");
    Field("playerLevelData", &GlobalVariablesHolder_SO::playerLevelData).Saved("pld");
    Field("LastPlayedRaceCategoryID", &GlobalVariablesHolder_SO::LastPlayedRaceCategoryID).Saved("lp");
    Field("WinStreak", &GlobalVariablesHolder_SO::WinStreak).Saved("ws");
    Field("Last3DMapCameraPosition", &GlobalVariablesHolder_SO::Last3DMapCameraPosition).Saved("lcamp");
    Field("Is2DUiIn3DMap", &GlobalVariablesHolder_SO::Is2DUiIn3DMap).Saved("itdm");
    Field("PlayedRaceCount", &GlobalVariablesHolder_SO::PlayedRaceCount).Saved("prc");
    Field("TutorialFirstRaceDone", &GlobalVariablesHolder_SO::TutorialFirstRaceDone).Saved("flr");
    Field("TotalStars", &GlobalVariablesHolder_SO::TotalStars).Saved("tst");
    Field("ChallengeSaveData", &GlobalVariablesHolder_SO::ChallengeSaveData).Saved("ch").MayBeEmpty();
    Field("PlayedRaceCountByGameModes", &GlobalVariablesHolder_SO::PlayedRaceCountByGameModes).Saved("prcgm");
    Field("PersonalSkills", &GlobalVariablesHolder_SO::PersonalSkills).Saved("ps");
    Field("ConsentState", &GlobalVariablesHolder_SO::ConsentState).Saved("cs");
    Field("ConsentEUState", &GlobalVariablesHolder_SO::ConsentEUState).Saved("ceus");
    Field("IsWrittenOnConsentService", &GlobalVariablesHolder_SO::IsWrittenOnConsentService).Saved("iwoi");
    Field("SessionCount", &GlobalVariablesHolder_SO::SessionCount).Saved("ss");
    Field("AverageSessionTime", &GlobalVariablesHolder_SO::AverageSessionTime).Saved("ast");
    Field("PreSaveVersion", &GlobalVariablesHolder_SO::PreSaveVersion).Saved("vs");
    Field("PostSaveVersion", &GlobalVariablesHolder_SO::PostSaveVersion).Saved("pvs");
    Field("PlayedVersions", &GlobalVariablesHolder_SO::PlayedVersions).Saved("pv").ReplaceOnRead();
    Property(
        "JoinedSocialPlatforms",
        [](const Self& self) { return std::vector(self.JoinedSocialPlatforms.begin(), self.JoinedSocialPlatforms.end()); },
        [](Self& self, const std::vector<std::string>& names) { self.JoinedSocialPlatforms = {names.begin(), names.end()}; })
        .Saved("sp")
        .ReplaceOnRead();
    Field("ActiveSegments", &GlobalVariablesHolder_SO::ActiveSegments).Saved("as").ReplaceOnRead();
    Field("SegmentVariables", &GlobalVariablesHolder_SO::SegmentVariables).Saved("sv").ReplaceOnRead();
    Field("IsIAPUser", &GlobalVariablesHolder_SO::IsIAPUser).Saved("iiapu");
    Field("isUpgradeCooldownRemoveBought", &GlobalVariablesHolder_SO::isUpgradeCooldownRemoveBought).Saved("uc");
    Field("IsRateUsShown", &GlobalVariablesHolder_SO::IsRateUsShown).Saved("irus");
    Field("RewardedCount", &GlobalVariablesHolder_SO::RewardedCount).Saved("rc");
    Field("GameOverSpinRewardedCount", &GlobalVariablesHolder_SO::GameOverSpinRewardedCount).Saved("gorc");
    Field("isNoAdsBought", &GlobalVariablesHolder_SO::isNoAdsBought);
    Field("isVipUserActive", &GlobalVariablesHolder_SO::isVipUserActive);
    Field("isVipUserBought", &GlobalVariablesHolder_SO::isVipUserBought);
    Field("isPlateTextChangeBought", &GlobalVariablesHolder_SO::isPlateTextChangeBought);
    Field("isUsernameChangeBought", &GlobalVariablesHolder_SO::isUsernameChangeBought);
    Field("isExtraCashBonusBought", &GlobalVariablesHolder_SO::isExtraCashBonusBought);
    Field("isCustomBodyColorBought", &GlobalVariablesHolder_SO::isCustomBodyColorBought);
    Field("isUnlockAllDecalSlotsBought", &GlobalVariablesHolder_SO::isUnlockAllDecalSlotsBought);
}

const Ref<GlobalVariablesHolder_SO>& GlobalVariablesHolder_SO::Instance() {
    return OnlyAsset<GlobalVariablesHolder_SO>("GlobalVariablesHolder_SO");
}

const Ref<GlobalConstantsHolder_SO>& GlobalVariablesHolder_SO::GlobalConstants() const {
    return GlobalConstantsHolder_SO::Instance();
}
bool GlobalVariablesHolder_SO::IsCurrentScene(SceneNames scene) const {
    return GlobalConstants()->sceneNames.At(scene).SceneName == CurrentSceneName;
}
const Ref<SettingsType_SO>& GlobalVariablesHolder_SO::ActiveSettingsType() const {
    return settingsVariablesHolder_SO->qualitySettingsSODict.At(settingsVariablesHolder_SO->qualitySettings);
}

int GlobalVariablesHolder_SO::GetGameModeRacePlayCount(GameMode mode) const {
    const int* count = PlayedRaceCountByGameModes.Find(mode);
    return count ? *count : 0;
}
float GlobalVariablesHolder_SO::GetGameModePersonalSkill(GameMode mode) const {
    const float* skill = PersonalSkills.Find(mode);
    return skill ? *skill : 0;
}

void GlobalVariablesHolder_SO::Load(const std::string& json) {
    if (setToDefaultOnLoad) {
        SetToDefaultValues();
        if (!json.empty()) settingsVariablesHolder_SO->SetToWhatSavesLeaveOut();
    }
    LoadJsonData(json);
}

void GlobalVariablesHolder_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    AnotherSceneWillBeLoaded = false;
    PlayedVersions = {Device::Get().ApplicationVersion()};
    IsFirstSessionInThisVersion = false;
    ActiveSegments.Clear();
    SegmentVariables.Clear();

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
    PlayedRaceCount = TotalStars = WinStreak = LoseStreak = 0;

    ChallengeSaveData = ::ChallengeSaveData::Empty();
    SessionCount = PreSaveVersion = PostSaveVersion = 0;
    FirstLogin = OnlineTime::Instance().Now();
    AverageSessionTime = 0;
    RewardedCount = GameOverSpinRewardedCount = 0;
    isUpgradeCooldownRemoveBought->Value = false;
    IsRateUsShown = false;
    JoinedSocialPlatforms.clear();
    PlayedRaceCountByGameModes.Clear();
    PersonalSkills.Clear();
    IsInterstitialNeedToShowOnLoading = false;
}
