/*
 * Adds optional parts to a race card, driven by the card itself: it passes them the series and
 * index through Init, then enables and disables them along with itself. The button turns a click
 * into the new active race and raises an event, on which the strip of cards moves its frame. The
 * boss and star parts decide in Init what is visible, from the race and the kind of series. The
 * last part just passes enabling and disabling on to its setter.
 */
#include "ui/race/menu/cards/race_card_extensions.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/chapter.h"
#include "career/catalogue/race.h"
#include "engine/ui/button.h"
#include "engine/ui/picture.h"
#include "foundation/sounds/audio_player_ui.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/displays/ui_constants.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/menu/chapters/bosses.h"

DESCRIBE(RaceCardButton) { FIELD(button).MayBeEmpty(); }
DESCRIBE(BossRaceCardExtension) {
    FIELD(bossInfoFullUI);
    FIELD(bossInfoRootGo).MayBeEmpty();
    FIELD(sceneObjectsToDisableIfBossInfoActive);
}
DESCRIBE(MasteryStarsRaceCardExtension) {
    FIELD(starSlots);
    FIELD(starsParent).MayBeEmpty();
    FIELD(masteryCompleteGo).MayBeEmpty();
}
DESCRIBE(SpriteUIAddressedAtlasAddressedSetterRaceCardExtension) { FIELD(spriteUIAddressedAtlasAddressedSetter); }

namespace {
// Gives null for a missing series or an index outside it, such as 5 in a series of 5 races, so
// callers have to test the result.
Ref<Race_SO_Base> RaceAt(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    return series && index >= 0 && index < series->RaceCount() ? series->raceSOList[index] : nullptr;
}
}  // namespace

void RaceCardButton::Init(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    raceCategoryListHolder = series;
    indexOfThisCard = index;
}

void RaceCardButton::OnEnableInit() {
    RaceCardExtension::OnEnableInit();
    // An unset button is looked up on the same object once and then kept.
    if (!button) button = Get<Button>();
    // Whether the race can be selected is asked on each enabling, so progress made since the last
    // showing counts.
    button->SetInteractable(raceCategoryListHolder && raceCategoryListHolder->IsRaceSelectable(indexOfThisCard));
    // OnDisableInit removes this handler again; otherwise a reused card would gather handlers and
    // one click would run several times.
    button->OnClick += Bind<&RaceCardButton::OnClick>(this);
}

void RaceCardButton::OnDisableInit() {
    RaceCardExtension::OnDisableInit();
    if (button) button->OnClick -= Bind<&RaceCardButton::OnClick>(this);
}

void RaceCardButton::OnClick() {
    const auto analytics = AnalyticsManager::Instance();
    AudioPlayerUI_SO::Instance()->PlayButtonClick02();
    // Sound and logging come before the test for the current race, so a click on the race already
    // selected still gives both.
    if (analytics) analytics->LogButtonClick(object->name);

    RaceCategoryListHolder_SO& series = *raceCategoryListHolder;
    const Ref<Race_SO_Base> race = series.raceSOList[indexOfThisCard];
    ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    if (active.raceSO == race) return;
    if (!series.isProgressable) series.activeRaceIndex = indexOfThisCard;  // the next visit opens on it
    // The selection has to change before the event is raised, because the strip reads the active
    // race while handling it.
    active.SelectSinglePlayerRace(race);
    Quenbrel::UI::EventManager::RaceCardAsButtonClicked(raceCategoryListHolder);
    if (analytics && series.raceCategory == RaceCategory::FastBuck)
        analytics->LogButtonClick(AnalyticsScreenType::race,
                                  race->RaceType() == RaceType::DRAG ? " fastbuck_drag" : " fastbuck_street");
}

void BossRaceCardExtension::Init(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    const auto story = series.As<ChapterBossRaceCategoryListHolder_SO>();
    const auto race = RaceAt(series, index).As<Race_SO_Career>();
    // All three are needed: the panel's Init uses the story, the race and its driver without
    // testing them.
    bossInfoActive = story && race && race->bossDriverSo;
    (bossInfoRootGo ? *bossInfoRootGo : *bossInfoFullUI->object).SetActive(bossInfoActive);
    // These are set in both cases, so a reused card gets them back when its next race has no boss.
    for (const auto& other : sceneObjectsToDisableIfBossInfoActive) other->SetActive(!bossInfoActive);
    if (bossInfoActive) bossInfoFullUI->Init(story, race);
}

void BossRaceCardExtension::OnEnableInit() {
    RaceCardExtension::OnEnableInit();
    if (bossInfoActive) bossInfoFullUI->OnEnableInit();
}

void BossRaceCardExtension::OnDisableInit() {
    RaceCardExtension::OnDisableInit();
    // The flag is cleared as it is read, so the panel is disabled once at most for each Init, and
    // enabling it again takes a new Init.
    if (std::exchange(bossInfoActive, false)) bossInfoFullUI->OnDisableInit();
}

void MasteryStarsRaceCardExtension::Init(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    const ObjectiveVisualConstants& look = UIConstants_SO::Instance()->objectiveVisuals;
    const RaceStarMode mode = series ? series->starMode : RaceStarMode::None;
    const Ref<Race_SO_Base> race = RaceAt(series, index);
    const int count = MaxStarCount(mode);
    int earned = 0;
    // Every slot is visited, including those past the count, so that none stays visible from an
    // earlier race. With 5 slots, a count of 3 and stars 0 and 1 held, slots 0 to 2 show, two of
    // them lit, and earned is 2.
    for (int i = 0; i < starSlots.Count(); ++i) {
        const bool lit = i < count && race && race->HasStar(i);
        earned += lit;
        starSlots[i]->object->SetActive(i < count);
        starSlots[i]->SetSprite(lit ? look.starActive : look.starPassive);
        starSlots[i]->SetColor(lit ? look.starActiveColor : look.starPassiveColor);
    }
    if (starsParent) starsParent->SetActive(count > 0);
    // Stars are counted through the slots, so there must be at least count of them for the race to
    // appear as mastered.
    if (masteryCompleteGo) masteryCompleteGo->SetActive(mode == RaceStarMode::Mastery && earned >= count);
}

void SpriteUIAddressedAtlasAddressedSetterRaceCardExtension::OnEnableInit() {
    RaceCardExtension::OnEnableInit();
    spriteUIAddressedAtlasAddressedSetter->OnEnableInit();
}

void SpriteUIAddressedAtlasAddressedSetterRaceCardExtension::OnDisableInit() {
    RaceCardExtension::OnDisableInit();
    spriteUIAddressedAtlasAddressedSetter->OnDisableInit();
}
