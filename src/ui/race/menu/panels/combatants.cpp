#include "ui/race/menu/panels/combatants.h"

#include "account/skarvolt_account.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/chapter.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/progression/opponent_matchmaker.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/sprite.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"
#include "race/objectives/race_resolvers.h"
#include "ui/account/user_profile_avatar_ui.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(SpeechBubbleUI) { FIELD(messageText); }
DESCRIBE(RaceCombatantInfoUI) {
    FIELD(carInfo);
    FIELD(avatarUI).MayBeEmpty();
    FIELD(driverNameText).MayBeEmpty();
    FIELD(backgroundImage).MayBeEmpty();
    FIELD(checkImageGo).MayBeEmpty();
    FIELD(teamLeaderGo).MayBeEmpty();
    FIELD(eliminatedGo).MayBeEmpty();
    FIELD(speechBubble).MayBeEmpty();
}
DESCRIBE(BeforeRaceCombatantsUI) {
    FIELD(playerSide);
    FIELD(opponentSide);
    FIELD(vsGo).MayBeEmpty();
    FIELD(playerWinEffectGo).MayBeEmpty();
    FIELD(tutorialFirstRacePlayerAvatar).MayBeEmpty();
}

void SpeechBubbleUI::Show(const std::string& message) {
    object->SetActive(!message.empty());
    messageText->SetText(message);
}

// --- one side ---

void RaceCombatantInfoUI::InitAsPlayer(const Ref<CarDatabase_SO>& car, const Ref<Sprite>& avatarOverride) {
    if (avatarUI) avatarUI->InitAsLocalPlayer(avatarOverride);
    hasAvatar = false;
    const std::string name = Quenbrel::Backend::SkarvoltAccount::DisplayName();
    Fill(name.empty() ? LocalizationHelper::GetTranslation("BEFORE_RACE/YOU") : RichText::Literally(name), car, {}, false);
}

void RaceCombatantInfoUI::Init(const Ref<Driver_SO>& driver, const Ref<CarDatabase_SO>& car, Color bossColor, bool isLeader) {
    hasAvatar = avatarUI && driver && driver->userProfileAvatar && driver->userProfileAvatarFrame;
    if (hasAvatar) avatarUI->Init(driver->userProfileAvatar, driver->userProfileAvatarFrame);
    const bool isBoss = driver.As<Boss_Driver_SO>() && driver->IdentityFromAvatar();  // the police are one only for their paint
    Fill(driver ? driver->DriverName() : "", car, isBoss ? std::optional(bossColor) : std::nullopt, isBoss && isLeader);
}

void RaceCombatantInfoUI::Fill(std::string driverName, const Ref<CarDatabase_SO>& car, std::optional<Color> bossColor,
                               bool isLeader) {
    SetDriverName(std::move(driverName));
    SetBossVisuals(bossColor, isLeader);
    SetEliminated(false);
    SetSpeech("");
    carInfo.Init(car);
}

void RaceCombatantInfoUI::SetDriverName(std::string name) {
    if (driverNameText) driverNameText->SetText(std::move(name));
}

void RaceCombatantInfoUI::SetBossVisuals(std::optional<Color> bossColor, bool isLeader) {
    if (checkImageGo) checkImageGo->SetActive(bossColor.has_value());
    if (teamLeaderGo) teamLeaderGo->SetActive(isLeader);
    if (!backgroundImage) return;
    if (!authoredBgColor) authoredBgColor = backgroundImage->GetColor();
    backgroundImage->SetColor(bossColor.value_or(*authoredBgColor));
}

void RaceCombatantInfoUI::SetEliminated(bool eliminated) {
    if (eliminatedGo) eliminatedGo->SetActive(eliminated);
}

void RaceCombatantInfoUI::SetSpeech(const std::string& message) {
    if (speechBubble) speechBubble->Show(hasAvatar ? message : "");
}

void RaceCombatantInfoUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (avatarUI) avatarUI->OnEnableInit();
}

void RaceCombatantInfoUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    if (avatarUI) avatarUI->OnDisableInit();
    carInfo.OnDisableInitInternal();
}

// --- both ---

void BeforeRaceCombatantsUI::Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) {
    RaceCategoryUIComponent::Init(std::move(series), std::move(shown));
    showSpawnedOpponent = false;
    Refresh();
}

void BeforeRaceCombatantsUI::InitWithRace(const Ref<Race_SO_Base>& played) {
    RaceCategoryUIComponent::Init(played->raceCategoryListHolder, played);
    showSpawnedOpponent = true;
    Refresh();
}

void BeforeRaceCombatantsUI::Refresh() {
    SetPlayerSide();
    SetOpponentSide();
    SetPlayerWinEffect(false);
}

void BeforeRaceCombatantsUI::SetPlayerSide() {
    PlayerCar = RaceSelection::CarFor(race);
    const bool isFirstRace = RaceConstants_SO::Instance()->IsTutorialFirstRace(race);
    playerSide->InitAsPlayer(PlayerCar, isFirstRace ? tutorialFirstRacePlayerAvatar : nullptr);
}

void BeforeRaceCombatantsUI::SetOpponentSide() {
    const RaceOpponentResolver::Opponent rival = RaceOpponentResolver::TryResolve(race);
    const bool shown = rival && rival.driver;
    OpponentCar = shown ? ResolveRacingCar(rival.index, rival.car) : nullptr;
    opponentBoss = shown ? rival.driver.As<Boss_Driver_SO>() : nullptr;
    if (vsGo) vsGo->SetActive(shown);
    opponentSide->object->SetActive(shown);
    if (!shown) return;

    const auto ofChapter = race->raceCategoryListHolder.As<ChapterRaceCategoryListHolder_SO>();
    const Ref<ChapterHolder_SO> chapter = ofChapter ? ofChapter->chapterHolderSo : nullptr;
    opponentSide->Init(rival.driver, OpponentCar, chapter ? chapter->chapterUIDetailData.bossAvatarBgColor : Color::Clear(),
                       chapter && chapter->IsTeamLeaderRace(race));
    if (opponentBoss && !showSpawnedOpponent) opponentSide->SetSpeech(opponentBoss->FindMeMessage());
}

Ref<CarDatabase_SO> BeforeRaceCombatantsUI::ResolveRacingCar(int opponentIndex, const Ref<CarDatabase_SO>& authored) const {
    if (opponentIndex < 0) return authored;
    if (showSpawnedOpponent) {
        const List<Ref<AICarHolder>>& raced = ActiveRaceVariablesHolder_SO::Instance()->OpponentCars;
        return opponentIndex < raced.Count() ? raced[opponentIndex]->carDatabase : authored;
    }
    if (!PlayerCar || !OpponentMatchmaker::AppliesTo(race)) return authored;
    const List<OpponentSlotPlan> plans = OpponentMatchmaker::PlanRace(PlayerCar, race);
    if (opponentIndex >= plans.Count() || !plans[opponentIndex].Car) return authored;
    const auto rival = plans[opponentIndex].Car->Clone(true);  // the car itself may be one of the player's own
    for (const auto& [type, line] : rival->carUpgradeVariablesHolder->upgradeVariables) line->level = plans[opponentIndex].Level;
    return rival;
}

void BeforeRaceCombatantsUI::OnEnableInit() {
    RaceCategoryUIComponent::OnEnableInit();
    playerSide->OnEnableInit();
    opponentSide->OnEnableInit();
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnActiveCarChangedForRace,
                      Bind<&BeforeRaceCombatantsUI::OnActiveCarChangedForRace>(this));
}

void BeforeRaceCombatantsUI::OnDisableInit() {
    RaceCategoryUIComponent::OnDisableInit();
    subscriptions.Clear();
    playerSide->OnDisableInit();
    opponentSide->OnDisableInit();
}

// The rival is matched to the player's car. On the results the race is over: a new choice is for the next one.
void BeforeRaceCombatantsUI::OnActiveCarChangedForRace(Ref<CarDatabase_SO>) {
    if (!showSpawnedOpponent && RaceSelection::CarFor(race) != PlayerCar) Refresh();
}

bool BeforeRaceCombatantsUI::HasDefeatedOpponent() const {
    const Ref<RaceCategoryListHolder_SO> series = race ? race->raceCategoryListHolder : nullptr;
    return series && series->isProgressable && race->raceIndex < series->GetProgressCursorIndex();
}

void BeforeRaceCombatantsUI::SetPlayerWinEffect(bool won) {
    if (playerWinEffectGo) playerWinEffectGo->SetActive(won);
}

void BeforeRaceCombatantsUI::SetEliminated(bool player, bool opponent) {
    playerSide->SetEliminated(player);
    opponentSide->SetEliminated(opponent);
}

void BeforeRaceCombatantsUI::SetOpponentResultSpeech(bool playerWon) {
    if (opponentBoss) opponentSide->SetSpeech(playerWon ? opponentBoss->RaceLoseMessage() : opponentBoss->RaceWinMessage());
}

void BeforeRaceCombatantsUI::SetOpponentCarImageOverride(const Ref<Sprite>& sprite) {
    if (sprite && opponentSide->object->IsActiveSelf()) opponentSide->SetCarImageOverride(sprite);
}
