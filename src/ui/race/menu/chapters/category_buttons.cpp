#include "ui/race/menu/chapters/category_buttons.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/constants/race_constants.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"
#include "race/objectives/race_resolvers.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"
#include "ui/race/menu/panels/bottom_panel.h"
#include "ui/race/menu/panels/event_pieces.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(ChapterCategoryButton) {
    FIELD(raceCategory);
    FIELD(categoryNameText);
    FIELD(categoryDescText).MayBeEmpty();
    FIELD(raceCategoryProgressUI).MayBeEmpty();
    FIELD(eventCountdownTimer).MayBeEmpty();
    FIELD(completedOverlay).MayBeEmpty();
    FIELD(shownUntilCompleted).MayBeEmpty();
    FIELD(lockedOverlay).MayBeEmpty();
}
DESCRIBE(ChapterBossCategoryButton) {
    FIELD(bossesPreviewSpriteUIAddressedAtlas).MayBeEmpty();
    FIELD(bossCrown).MayBeEmpty();
    FIELD(activeChapterParams).MayBeEmpty();
    FIELD(activeChapterText).MayBeEmpty();
    FIELD(chapterInfoText).MayBeEmpty();
}
DESCRIBE(ChapterOptionalCategoryButton) {
    FIELD(categoryIconSpriteUIAddressedAtlas);
    FIELD(categoryStarsText).MayBeEmpty();
    FIELD(gameModeIcons);
}
DESCRIBE(ChapterFreeRideCategoryButton) {}

namespace {
CategoryDetail DetailOf(RaceCategory category) {
    const CategoryDetail* detail = RaceConstants_SO::Instance()->categoryDetailDict.Find(category);
    return detail ? *detail : CategoryDetail();
}
}  // namespace

void ChapterCategoryButton::OnEnableInit() {
    namespace Cars = Quenbrel::CarSystem::EventManager;
    categoryNameText->SetText(LocalizationHelper::GetTranslation(DetailOf(raceCategory).categoryNameKey));
    if (categoryDescText) categoryDescText->SetText(LocalizationHelper::GetTranslation(DetailOf(raceCategory).categoryInfoKey));
    Button_Base::OnEnableInit();
    RaceSelection::Chapter().Register(Bind<&ChapterCategoryButton::SetBasedOnActiveChapter>(this), true);
    for (auto* event : {&Cars::OnEventRegistered, &Cars::OnEventStarted, &Cars::OnEventFinished})
        subscriptions.Add(*event, Bind<&ChapterCategoryButton::OnEventLifecycleChanged>(this));
}

void ChapterCategoryButton::OnDisableInit() {
    Button_Base::OnDisableInit();
    if (ReferenceManager_MainMenu::Instance())
        RaceSelection::Chapter().Unregister(Bind<&ChapterCategoryButton::SetBasedOnActiveChapter>(this));
    subscriptions.Clear();
    if (eventCountdownTimer) eventCountdownTimer->OnDisableInit();
}

void ChapterCategoryButton::Update() {
    if (Enabled && cachedRaceEvent && eventCountdownTimer && eventCountdownTimer->IsObjectActive())
        eventCountdownTimer->UpdateInit(Time::Delta());
}

void ChapterCategoryButton::SetBasedOnActiveChapter(Ref<ChapterHolder_SO> chapter) {
    if (!chapter) return;
    cachedChapterHolderSo = chapter;
    cachedRaceEvent = FindRaceEvent(chapter->chapterIndex);
    cachedCategory = cachedRaceEvent ? cachedRaceEvent->GetActiveCategory() : nullptr;
    if (!cachedRaceEvent)
        for (const auto& series : chapter->GetAllRaceCategoryListHolders())
            if (!cachedCategory && series->raceCategory == raceCategory) cachedCategory = series;
    OnCachedCategoryChanged();
}

Ref<RaceEvent> ChapterCategoryButton::FindRaceEvent(int chapterIndex) const {
    for (const Ref<RaceEvent>& event : AllRaceListHolders_SO::Instance()->EventRaceCategoryLists)
        if (event->ChapterIndex == chapterIndex && RaceEvent::GetCategoryFromEventType(event->RaceEventType) == raceCategory)
            return event;
    return {};
}

void ChapterCategoryButton::OnEventLifecycleChanged(Ref<RaceEvent> event) {
    if (event && RaceEvent::GetCategoryFromEventType(event->RaceEventType) == raceCategory)
        SetBasedOnActiveChapter(cachedChapterHolderSo);
}

bool ChapterCategoryButton::CanOpenCategory() const {
    if (!cachedCategory || cachedCategory->IsCategoryFinished()) return false;
    return !cachedRaceEvent || (cachedRaceEvent->IsStarted() && !cachedRaceEvent->IsTimeFinished());
}

void ChapterCategoryButton::OnCachedCategoryChanged() {
    const bool finished = cachedCategory && cachedCategory->IsCategoryFinished();
    SetInteractable(CanOpenCategory());
    if (completedOverlay) completedOverlay->SetActive(finished);
    if (shownUntilCompleted) shownUntilCompleted->SetActive(!finished);
    if (lockedOverlay) lockedOverlay->SetActive(!finished && !CanOpenCategory());
    if (categoryDescText) categoryDescText->SetShown(CanOpenCategory());  // an overlay has its place
    ShowEventCountdown(eventCountdownTimer, finished ? nullptr : cachedRaceEvent);
    if (!raceCategoryProgressUI) return;
    const bool isUnderWay = cachedCategory && !finished && cachedCategory->isProgressable;
    raceCategoryProgressUI->object->SetActive(isUnderWay);
    if (isUnderWay) raceCategoryProgressUI->Init(*cachedCategory);
}

void ChapterCategoryButton::OnClick() {
    if (!CanOpenCategory()) return;
    Button_Base::OnClick();
    RaceSelection::Select(cachedCategory);
}

// --- the story ---

void ChapterBossCategoryButton::OnCachedCategoryChanged() {
    ChapterCategoryButton::OnCachedCategoryChanged();
    const ChapterUIDetailData& detail = cachedChapterHolderSo->chapterUIDetailData;
    if (bossesPreviewSpriteUIAddressedAtlas) bossesPreviewSpriteUIAddressedAtlas->Init(detail.bossesPreviewSprite);
    if (bossCrown) {
        bossCrown->SetAnchors(detail.bossCrownPosition, detail.bossCrownPosition);
        bossCrown->SetAnchoredPosition({});
    }
    if (activeChapterParams) activeChapterParams->SetValue("X", std::to_string(detail.number));
    if (activeChapterText) activeChapterText->SetText(detail.LocalizedName());
    if (chapterInfoText) chapterInfoText->SetText(LocalizationHelper::GetTranslation(detail.infoLocalizeKey));
}

void ChapterBossCategoryButton::OnDisableInit() {
    ChapterCategoryButton::OnDisableInit();
    if (bossesPreviewSpriteUIAddressedAtlas) bossesPreviewSpriteUIAddressedAtlas->ReleaseAddressed();
}

// --- beside it ---

void ChapterOptionalCategoryButton::OnEnableInit() {
    categoryIconSpriteUIAddressedAtlas->Init(DetailOf(raceCategory).categoryIconProvider);
    ChapterCategoryButton::OnEnableInit();
}

void ChapterOptionalCategoryButton::OnDisableInit() {
    ChapterCategoryButton::OnDisableInit();
    categoryIconSpriteUIAddressedAtlas->ReleaseAddressed();
    for (const auto& icon : gameModeIcons) icon->ReleaseAddressed();
}

void ChapterOptionalCategoryButton::OnCachedCategoryChanged() {
    ChapterCategoryButton::OnCachedCategoryChanged();
    SetStarsText();
    SetGameModeIcons();
}

void ChapterOptionalCategoryButton::SetStarsText() {
    if (!categoryStarsText) return;
    categoryStarsText->SetText(std::to_string(cachedCategory ? cachedCategory->EarnedStarCount() : 0));
    categoryStarsText->object->SetActive(cachedCategory && cachedCategory->starMode != RaceStarMode::None);
}

void ChapterOptionalCategoryButton::SetGameModeIcons() {
    List<const RaceModeIdentity*> modes;
    if (cachedCategory)
        for (const Ref<Race_SO_Base>& race : cachedCategory->raceSOList)
            if (const RaceModeIdentity* mode = RaceModeIdentityResolver::Resolve(race); mode && !modes.Contains(mode))
                modes.push_back(mode);
    for (int i = 0; i < gameModeIcons.Count(); ++i) {
        gameModeIcons[i]->object->SetActive(i < modes.Count());
        if (i < modes.Count()) gameModeIcons[i]->Init(modes[i]->iconProvider);
        else gameModeIcons[i]->ReleaseAddressed();
    }
}

void ChapterFreeRideCategoryButton::OnClick() {
    ChapterCategoryButton::OnClick();
    ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    if (cachedCategory) active.SelectSinglePlayerRace(active.ResolveSelectedRace(cachedCategory));
}
