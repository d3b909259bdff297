#include "foundation/holders/global_variables_holder.h"

#include "engine/services/device.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/time/online_time.h"

DESCRIBE(GlobalVariablesHolder_SO) {
    Base<SaveableDatabaseRootOnly<SaveableDataAsset>>();
    Field("FirstLogin", &GlobalVariablesHolder_SO::FirstLogin).Saved("fl");
    Field("currencyManager", &GlobalVariablesHolder_SO::currencyManager).Saved("cm");
    Field("LastPlayedRaceCategoryID", &GlobalVariablesHolder_SO::LastPlayedRaceCategoryID).Saved("lp");
    Field("WinStreak", &GlobalVariablesHolder_SO::WinStreak).Saved("ws");
    Field("Last3DMapCameraPosition", &GlobalVariablesHolder_SO::Last3DMapCameraPosition).Saved("lcamp");
    Field("Is2DUiIn3DMap", &GlobalVariablesHolder_SO::Is2DUiIn3DMap).Saved("itdm");
    Field("PlayedRaceCount", &GlobalVariablesHolder_SO::PlayedRaceCount).Saved("prc");
    Field("TutorialFirstRaceDone", &GlobalVariablesHolder_SO::TutorialFirstRaceDone).Saved("flr");
    Field("TotalStars", &GlobalVariablesHolder_SO::TotalStars).Saved("tst");
    Field("ChallengeSaveData", &GlobalVariablesHolder_SO::ChallengeSaveData).Saved("ch");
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
    Field("JoinedSocialPlatforms", &GlobalVariablesHolder_SO::JoinedSocialPlatforms).Saved("sp").ReplaceOnRead();
    Field("ActiveSegments", &GlobalVariablesHolder_SO::ActiveSegments).Saved("as").ReplaceOnRead();
    Field("SegmentVariables", &GlobalVariablesHolder_SO::SegmentVariables).Saved("sv").ReplaceOnRead();
    Field("IsIAPUser", &GlobalVariablesHolder_SO::IsIAPUser).Saved("iiapu");
    Field("isUpgradeCooldownRemoveBought", &GlobalVariablesHolder_SO::isUpgradeCooldownRemoveBought).Saved("uc");
    Field("IsRateUsShown", &GlobalVariablesHolder_SO::IsRateUsShown).Saved("irus");
    Field("RewardedCount", &GlobalVariablesHolder_SO::RewardedCount).Saved("rc");
    Field("GameOverSpinRewardedCount", &GlobalVariablesHolder_SO::GameOverSpinRewardedCount).Saved("gorc");
}

const Ref<GlobalVariablesHolder_SO>& GlobalVariablesHolder_SO::Instance() {
    return OnlyAsset<GlobalVariablesHolder_SO>("GlobalVariablesHolder_SO");
}

void GlobalVariablesHolder_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    FirstLogin = OnlineTime::Instance().Now();
    currencyManager->SetToDefaultValues();
    LastPlayedRaceCategoryID.clear();
    WinStreak = PlayedRaceCount = TotalStars = 0;
    Last3DMapCameraPosition = {};
    Is2DUiIn3DMap = TutorialFirstRaceDone = false;
    ChallengeSaveData.reset();
    PlayedRaceCountByGameModes.Clear();
    PersonalSkills.Clear();
    ConsentState = ::ConsentState::Unknown;
    ConsentEUState = ::ConsentEUState::Unknown;
    IsWrittenOnConsentService = false;
    SessionCount = 0;
    AverageSessionTime = 0;
    PreSaveVersion = PostSaveVersion = 0;
    PlayedVersions = {Device::Get().ApplicationVersion()};
    JoinedSocialPlatforms.clear();
    ActiveSegments.Clear();
    SegmentVariables.Clear();
    isUpgradeCooldownRemoveBought->Value = false;
    IsRateUsShown = false;
    RewardedCount = GameOverSpinRewardedCount = 0;
}
