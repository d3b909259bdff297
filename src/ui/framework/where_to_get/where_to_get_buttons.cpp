#include "ui/framework/where_to_get/where_to_get_buttons.h"

#include "app/boot/reference_manager_global.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/car_database.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "economy/cards/card.h"
#include "economy/offers/running_offer.h"
#include "economy/rewards/actual_price_calculator.h"
#include "economy/rewards/card_rewards.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_manager.h"
#include "economy/store/store_variables.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/currency.h"
#include "foundation/time/unbiased_timer.h"
#include "ui/framework/navigation/scene_state.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"
#include "ui/garage_store/store/car_buy_button.h"
#include "ui/garage_store/store/offer_pop_up_data.h"
#include "ui/race/menu/cards/race_cards_controller.h"
#include "ui/race/menu/race_selection.h"

using namespace Quenbrel;

DESCRIBE(WhereToGetButtonBase) {}
DESCRIBE(WhereToGetButton) {
    FIELD(text);
    FIELD(button);
    FIELD(rowImage);
}
DESCRIBE(DefaultWhereToGetButton) {}
DESCRIBE(AllCarStoreWhereToGetButton) {
    FIELD(carImage);
    FIELD(buyButton);
}
DESCRIBE(RaceSOWhereToGetButton) {}
DESCRIBE(StoreItemWhereToGetButton) {}
DESCRIBE(SeasonPassWhereToGetButton) {}
DESCRIBE(RunningOfferWhereToGetButton) { FIELD(counterTimeTextSetter); }
DESCRIBE(RunningOfferSpecialWhereToGetButton) {
    FIELD(priceText);
    FIELD(moreValueLocalize);
}
DESCRIBE(RunningOfferLiveryWhereToGetButton) { FIELD(liveryImage); }

namespace {
Ref<ChapterHolder_SO> ChapterOf(const Race_SO_Base& race) {
    return AllRaceListHolders_SO::Instance()->allChaptersHolder->GetChapterHolderByCategory(race.raceCategoryListHolder);
}
}  // namespace

const char* StoreNavigationHelper::GetStoreFlowNodeName(StoreCategory category) {
    switch (category) {
        case StoreCategory::MISC: return "Misc";
        case StoreCategory::FOR_YOU: return "Offers";
        case StoreCategory::FREE_REWARDS: return "Free Rewards";
        case StoreCategory::DEALS: return "Featured";
        case StoreCategory::SEASON_BUNDLE: return "Season Packs";
        case StoreCategory::BLUEPRINT_STORE: return "Blueprint Store";
        default: return "Pack Store";
    }
}

void WhereToGetButton::Init(Ref<ICardResource> source, Ref<Card> asked, Ref<PopUpReference> popUp, Color rowColor) {
    _cardResource = std::move(source);
    card = std::move(asked);
    popUpReference = std::move(popUp);
    button->SetInteractable(IsInteractable());
    button->OnClick += Bind<&WhereToGetButton::OnPressed>(this);
    SetValues();
    SetRowColor(rowColor);
}

void WhereToGetButton::OnPressed() {
    OnClick();
    if (ClosePopUpOnClick()) ClosePopUp();
}

void WhereToGetButton::SetValues() { text->SetText(_cardResource->GetResourceName()); }
void WhereToGetButton::SetRowColor(Color color) { rowImage->SetColor(color); }
void WhereToGetButton::ClosePopUp() { UI::EventManager::HideOrRemoveFromQueue(popUpReference); }

// --- the store and the season ---

void AllCarStoreWhereToGetButton::SetValues() {
    WhereToGetButton::SetValues();
    const Ref<CarDatabase_SO> car = card.As<CarCard>()->CardObject();
    carImage->Init(car->CarLargeImage());
    buyButton->RegisterOnCarBuyCallback([this] { ClosePopUp(); });
    buyButton->SetCarDatabase(car);
    buyButton->OnEnableInit();
}

void AllCarStoreWhereToGetButton::OnClick() { buyButton->TrySpend(); }

void AllCarStoreWhereToGetButton::OnDisableInit() {
    WhereToGetButton::OnDisableInit();
    carImage->ReleaseAddressed();
    buyButton->OnDisableInit();
}

void StoreItemWhereToGetButton::OnClick() {
    for (const auto& [category, items] : StoreVariables_SO::Instance()->storeCategories)
        if (items.Contains(_cardResource.As<StoreItem>()))
            return GoToMenuNode(StoreNavigationHelper::GetStoreFlowNodeName(category));
    GoToMenuNode(StoreNavigationHelper::GetStoreFlowNodeName({}));
}

void SeasonPassWhereToGetButton::OnClick() {
    const Ref<SeasonPassData>& season = ReferenceManager_Global::Instance()->seasonPassManager->currentSeasonPassData;
    if (!season || !season->IsStarted()) return void(UI::EventManager::AddPopUpToQueue(PopUpNameStrings::SeasonPassIntroPopUp));
    const SceneState pass{NameOfScene(SceneNames::Main_Menu), New<FlowResolveNodeByInputButton>("Main Menu", "Season Pass")};
    UI::EventManager::GoToSceneState(pass, false, false, false, false);
}

// --- races ---

bool RaceSOWhereToGetButton::IsInteractable() const {
    const Ref<ChapterHolder_SO> chapter = ChapterOf(*_cardResource.As<Race_SO_Base>());
    return !chapter || chapter->chapterRaceCategoryList->IsUnlocked;
}

std::string_view RaceSOWhereToGetButton::GetNodeName(const Ref<RaceCategoryListHolder_SO>& series) {
    if (AllRaceListHolders_SO::Instance()->GetEvent(series)) return EventsNode;
    switch (series->raceCategory) {
        case RaceCategory::FastBuck: return FastBuckRacesNode;
        case RaceCategory::Career: return CareerRacesNode;
        case RaceCategory::ClickBait:
        case RaceCategory::SkillMoves: return SideProjectsRacesNode;
        default: return ChapterNode;
    }
}

void RaceSOWhereToGetButton::OnClick() {
    const Ref<Race_SO_Base> race = _cardResource.As<Race_SO_Base>();
    const Ref<RaceCategoryListHolder_SO> series = race->raceCategoryListHolder;
    if (!series) return;
    RaceSelection::Select(series);
    if (series->IsRaceSelectable(race->raceIndex)) ActiveRaceVariablesHolder_SO::Instance()->SelectSinglePlayerRace(race);
    if (ChapterOf(*race) && ReferenceManager_MainMenu::Instance()) RaceSelection::Chapter().SetValue(ChapterOf(*race));
    const std::string_view node = GetNodeName(series);
    if (node != EventsNode && node != ChapterNode) CategoryRaceCardsController::RequestFocus(race);
    GoToMenuNode(std::string(node));
}

// --- offers ---

RunningOfferBase& RunningOfferWhereToGetButton::Offer() const { return *_cardResource.As<RunningOfferBase>(); }

void RunningOfferWhereToGetButton::OnEnableInit() {
    constexpr double kEndless = 365 * 86400;  // s
    WhereToGetButton::OnEnableInit();
    counterTimeTextSetter->Init(Offer().EndTime);
    counterTimeTextSetter->OnEnableInit();
    counterTimeTextSetter->object->SetActive(counterTimeTextSetter->RemainingTime().TotalSeconds() < kEndless);
}

void RunningOfferWhereToGetButton::OnDisableInit() {
    WhereToGetButton::OnDisableInit();
    counterTimeTextSetter->OnDisableInit();
}

void RunningOfferWhereToGetButton::UpdateInit(float deltaTime) { counterTimeTextSetter->UpdateInit(deltaTime); }

void RunningOfferWhereToGetButton::OnClick() {
    RunningOfferBase& offer = Offer();
    const auto window = New<ResourcePopupInstantiateReference>(offer.Offer->offerVisualContent.popupPrefabReference);
    if (window->GetObject())
        return void(
            UI::EventManager::AddPopUpToQueueV2(offer.OfferName, window, New<OfferPopUpData>(&offer, "where_to_get"), {}));
    GoToMenuNode(StoreNavigationHelper::GetStoreFlowNodeName(offer.Offer->storeCategory));
    ClosePopUp();  // it would lie over the page
}

void RunningOfferSpecialWhereToGetButton::FirstInit() {
    RunningOfferWhereToGetButton::FirstInit();
    priceText->SetText(Offer().Price()->PriceWithCurrencyCode());
    const double costs = ActualPriceCalculator::CalculateCurrencyPrice(Offer().Price());
    const double gives = ActualPriceCalculator::CalculateRewardsActualPrice(Offer().Rewards());
    const bool isMore = costs > 0 && gives > costs;
    moreValueLocalize->object->SetActive(isMore);
    if (isMore) moreValueLocalize->SetSuffix(Format("{0}% ", static_cast<int64_t>((gives - costs) / costs * 100)));
}

Ref<DecalSlotCustomizationItemProperties> RunningOfferLiveryWhereToGetButton::LiveryOf(const RunningOfferBase& offer) {
    for (const Ref<Reward_Base>& reward : offer.Rewards()) {
        const Ref<CardReward> ofCard = reward.As<CardReward>();
        const Ref<CustomizationItemCard> card = ofCard ? ofCard->card.As<CustomizationItemCard>() : nullptr;
        if (const Ref<CustomizationItem> item = card ? card->CardObject() : nullptr)
            if (const auto livery = item->PropertiesAs<DecalSlotCustomizationItemProperties>()) return livery;
    }
    return {};
}

void RunningOfferLiveryWhereToGetButton::OnEnableInit() {
    RunningOfferSpecialWhereToGetButton::OnEnableInit();
    if (const auto livery = LiveryOf(Offer())) liveryImage->Init(livery->carThumbnailImage);
}

void RunningOfferLiveryWhereToGetButton::OnDisableInit() {
    RunningOfferSpecialWhereToGetButton::OnDisableInit();
    liveryImage->ReleaseAddressed();
}
