/*
 * Turns one asked card into a list of rows. Enabling shows the card itself, as car blocks for a
 * car or as a spawned reward card for anything else, then fetches its sources, filters and sorts
 * them, and instantiates a row for each from the template that suits its type. Disabling destroys
 * the rows, so the next opening starts with an empty list. The button at the end queues the pop-up
 * with a car's card as its data, which the enabling step reads back.
 */
#include "ui/framework/where_to_get/where_to_get_pop_up.h"

#include "app/boot/reference_manager_global.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/car_database.h"
#include "economy/offers/running_offer.h"
#include "economy/seasons/season_pass_data.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/framework/where_to_get/where_to_get_buttons.h"
#include "ui/garage_store/upgrade/car_info.h"
#include "ui/race/rewards/all_reward_cards_controller.h"

// TemplateFor falls back to the default template when another is empty, which is why that one
// alone among the templates is not marked as optional.
DESCRIBE(WhereToGetPopUp) {
    FIELD(whereToGetButtonTemplateDefault);
    FIELD(whereToGetButtonTemplateRaceSO).MayBeEmpty();
    FIELD(whereToGetButtonTemplateStoreItem).MayBeEmpty();
    FIELD(whereToGetButtonTemplateAllCarStore).MayBeEmpty();
    FIELD(whereToGetButtonTemplateSeasonPass).MayBeEmpty();
    FIELD(whereToGetButtonTemplateRunningOffer).MayBeEmpty();
    FIELD(whereToGetButtonTemplateRunningOfferSpecial).MayBeEmpty();
    FIELD(whereToGetButtonTemplateRunningOfferLivery).MayBeEmpty();
    FIELD(contentTransform);
    FIELD(rowColors);
    FIELD(headerText);
    FIELD(nowhereText).MayBeEmpty();
    FIELD(carInfoUI).MayBeEmpty();
    FIELD(carSpecStatsUI).MayBeEmpty();
    FIELD(allRewardCardsController);
}
DESCRIBE(CarWhereToGetButton) { FIELD(unlockConditionText).MayBeEmpty(); }

namespace {
// Serves both as the first sort key in Ordered and as the last, and so deciding, test in
// TemplateFor.
bool IsCarStore(const Ref<ICardResource>& source) {
    return static_cast<bool>(source.As<CardResourceManager::CarResourceStoreBlackMarket>());
}
}  // namespace

// The car blocks are among the elements of the pop-up, so they are switched on or off and given
// their car before the base call enables it.
void WhereToGetPopUp::OnEnableInit() {
    const Ref<CarCard> ofCar = Data()->card.As<CarCard>();
    for (const Ref<CarUI_ElementBase>& block : {carInfoUI, carSpecStatsUI}) {
        if (!block) continue;
        block->object->SetActive(static_cast<bool>(ofCar));
        if (ofCar) block->SetActiveCar(ofCar->CardObject(), false);
    }
    PopUpBase::OnEnableInit();
    // A car is shown by the blocks above, so the controller is filled and enabled by hand only for
    // other cards.
    if (!ofCar) {
        allRewardCardsController->SpawnCard(Data()->card);
        allRewardCardsController->OnEnableInit();
    }
    // With no translation, the header keeps the text it already has.
    if (std::string header = LocalizationHelper::GetTranslation("STORE/WHERE TO GET"); !header.empty())
        headerText->SetText(header);
    SpawnButtons();
    if (!nowhereText) return;
    // Must follow SpawnButtons, since it reads the finished list of rows.
    nowhereText->object->SetActive(whereToGetButtons.empty());
    nowhereText->SetTerm(ofCar && ofCar->CardObject()->IsUnlocked() ? "STORE/ALREADY_YOURS" : "STORE/NOWHERE");
}

void WhereToGetPopUp::OnDisableInit() {
    PopUpBase::OnDisableInit();
    // For a car the controller was not enabled by this pop-up, hence the check.
    if (allRewardCardsController->Enabled) allRewardCardsController->OnDisableInit();
    // The list is moved out first, so the member is already empty while the rows are being
    // destroyed.
    for (const auto& row : std::exchange(whereToGetButtons, {})) ElementBaseInstantiationHelper::DestroyElementBase(row, true);
}

void WhereToGetPopUp::UpdateInit(float deltaTime) {
    for (const auto& row : whereToGetButtons) row->UpdateInit(deltaTime);
}

// Takes the list by value, because it erases from it and sorts it in place.
List<CardResourceManager::Source> WhereToGetPopUp::Ordered(List<CardResourceManager::Source> sources) {
    std::erase_if(sources, [](const auto& source) { return !source.resource->IsAvailable(); });
    // Descending by tuple, where true ranks above false, so the car store leads whatever its
    // Order. Of two other sources with Order 3 and counts 10 and 50, the one with 50 comes first.
    // Full ties keep the order in which they came.
    std::ranges::stable_sort(sources, std::greater(), [](const CardResourceManager::Source& source) {
        return std::tuple(IsCarStore(source.resource), source.resource->Order(), source.count);
    });
    return sources;
}

void WhereToGetPopUp::SpawnButtons() {
    const Ref<Card> card = Data()->card;
    for (const auto& source : Ordered(ReferenceManager_Global::Instance()->cardResourceManager->GetCarCardResources(card))) {
        // The number of rows so far is the index: with three colours the fourth row has 3 % 3 = 0
        // and takes the first again. The check for an empty list also prevents a modulo by zero.
        const Color color = rowColors.empty() ? Color::White() : rowColors[whereToGetButtons.size() % rowColors.size()];
        // Captures the loop's variables by reference, so it must run within this iteration.
        const auto fill = [&](WhereToGetButtonBase& row) { row.Init(source.resource, card, popUpReference, color); };
        whereToGetButtons.push_back(ElementBaseInstantiationHelper::InstantiateElementBase(TemplateFor(source.resource), fill,
                                                                                           contentTransform.Get(), true));
    }
}

// The type tests below are independent, and a later match replaces an earlier one.
Ref<WhereToGetButtonBase> WhereToGetPopUp::TemplateFor(const Ref<ICardResource>& source) const {
    Ref<WhereToGetButtonBase> own;
    if (const Ref<RunningOfferBase> offer = source.As<RunningOfferBase>()) {
        const bool isCarForMoney = Data()->card.As<CarCard>() && offer->Price().As<LocalCurrencyBase>();
        // A livery is tested before a car for money. If the chosen template is empty, the plain
        // offer template steps in, so a livery offer never gets the special one.
        if (RunningOfferLiveryWhereToGetButton::LiveryOf(*offer)) own = whereToGetButtonTemplateRunningOfferLivery;
        else if (isCarForMoney) own = whereToGetButtonTemplateRunningOfferSpecial;
        if (!own) own = whereToGetButtonTemplateRunningOffer;
    }
    if (source.As<Race_SO_Base>()) own = whereToGetButtonTemplateRaceSO;
    if (source.As<StoreItem>()) own = whereToGetButtonTemplateStoreItem;
    if (source.As<SeasonPassData>()) own = whereToGetButtonTemplateSeasonPass;
    if (IsCarStore(source)) own = whereToGetButtonTemplateAllCarStore;
    return own ? own : whereToGetButtonTemplateDefault;
}

void WhereToGetPopUp::QueueFor(const Ref<CarDatabase_SO>& car) {
    if (car)
        Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::WhereToGetPopUp,
                                                    New<WhereToGetPopUpData>(New<CarCard>(car)));
}

// The car must not be empty when there is a condition label, as it is read at once. A car that is
// unlocked, or has no condition, gets an empty text, which also clears that of the car shown
// before.
void CarWhereToGetButton::SetCarDatabase(Ref<CarDatabase_SO> car) {
    carDatabaseSo = std::move(car);
    if (!unlockConditionText) return;
    const std::string& condition = carDatabaseSo->unlockConditionDescription;
    unlockConditionText->SetText(condition.empty() || carDatabaseSo->IsUnlocked() ? ""
                                                                                  : LocalizationHelper::GetTranslation(condition));
}

void CarWhereToGetButton::OnClick() {
    Button_Base::OnClick();
    // Before a car has been set this does nothing, since QueueFor ignores an empty one.
    WhereToGetPopUp::QueueFor(carDatabaseSo);
}
