#include "ui/garage_store/store/offer_ui.h"

#include "economy/offers/running_offer.h"
#include "economy/store/store_variables.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/store_events.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/unbiased_timer.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/garage_store/store/store_buy_buttons.h"
#include "ui/race/rewards/all_reward_cards_controller.h"

DESCRIBE(OfferExtendedUI) {}
DESCRIBE(OfferMiddleContentController) {
    FIELD(extendedUIs);
    FIELD(extraElementBases);
}
DESCRIBE(ShowOfferPopUp) { FIELD(button); }
DESCRIBE(OfferContentUI) {
    FIELD(titleText).MayBeEmpty();
    FIELD(counterTimeTextSetter);
    FIELD(purchaseLimitText).MayBeEmpty();
    FIELD(extendedUIs);
}
DESCRIBE(RewardCardsStoreItemUI) {
    FIELD(allRewardCardsController);
    FIELD(singleCardScale);
}
DESCRIBE(OfferStepUI) {
    FIELD(stepText);
    FIELD(doneMark);
    FIELD(lockedMark);
}
DESCRIBE(OfferStoreItemUI) {
    FIELD(offerContentUI);
    FIELD(outOfStockGO);
    FIELD(endedMark);
    FIELD(singleContent);
    FIELD(stepParent);
    FIELD(stepTemplate);
}
DESCRIBE(OfferPopUpBase) { FIELD(offerStoreItemUI); }
DESCRIBE(OfferAnnouncer) {}

void OfferMiddleContentController::Init(const Ref<RunningOfferBase>& offer) {
    for (const auto& extension : extendedUIs) extension->Init(offer);
}

void OfferMiddleContentController::OnEnableInit() {
    OfferExtendedUI::OnEnableInit();
    for (const auto& extension : extendedUIs) extension->OnEnableInit();
    for (const auto& element : extraElementBases) element->OnEnableInit();
}

void OfferMiddleContentController::OnDisableInit() {
    OfferExtendedUI::OnDisableInit();
    for (const auto& extension : extendedUIs) extension->OnDisableInit();
    for (const auto& element : extraElementBases) element->OnDisableInit();
}

// One that nobody has asked for waits for the home screen.
void ShowOfferPopUp::Queue(const Ref<RunningOfferBase>& offer, const std::string& place, bool automatic) {
    const auto window = New<ResourcePopupInstantiateReference>(offer->Offer->offerVisualContent.popupPrefabReference);
    PopUpConditions conditions{.automatic = automatic, .rootOnly = automatic, .onlyOnce = automatic};
    if (automatic) conditions.scenes = List<SceneNames>{SceneNames::Main_Menu};
    Quenbrel::UI::EventManager::AddPopUpToQueueV2(offer->OfferName, window, New<OfferPopUpData>(offer, place), conditions);
}

void ShowOfferPopUp::FirstInit() {
    OfferExtendedUI::FirstInit();
    button->OnClick += Bind<&ShowOfferPopUp::OnClickButton>(this);
}

void ShowOfferPopUp::OnClickButton() {
    Queue(runningOffer, "manual_button_" + GlobalVariablesHolder_SO::Instance()->CurrentSceneName, false);
}

// --- what a card shows ---

void OfferContentUI::Init(const Ref<RunningOfferBase>& offer) {
    runningOffer = offer;
    if (titleText) titleText->SetText(offer->Header());
    counterTimeTextSetter->Init(offer->EndTime);
    for (const auto& extension : extendedUIs) extension->Init(offer);
}

void OfferContentUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (titleText) titleText->SetText(runningOffer->Header());  // the language may be another one
    counterTimeTextSetter->OnEnableInit();
    SetCounterAndLimit();
    runningOffer->OnBuyEvent += Bind<&OfferContentUI::SetCounterAndLimit>(this);
    for (const auto& extension : extendedUIs) extension->OnEnableInit();
}

void OfferContentUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    counterTimeTextSetter->OnDisableInit();
    runningOffer->OnBuyEvent -= Bind<&OfferContentUI::SetCounterAndLimit>(this);
    for (const auto& extension : extendedUIs) extension->OnDisableInit();
}

void OfferContentUI::UpdateInit(float deltaTime) { counterTimeTextSetter->UpdateInit(deltaTime); }

void OfferContentUI::SetCounterAndLimit() {
    const bool endsSoon = runningOffer->EndTime->RemainingTimeSpan() < TimeSpan::FromDays(365);
    counterTimeTextSetter->transform->Parent()->object->SetActive(runningOffer->IsOfferShowable() && endsSoon);
    if (purchaseLimitText) purchaseLimitText->SetValue("X", std::to_string(runningOffer->BuyLeft()));
}

void RewardCardsStoreItemUI::OnEnableInit() {
    StoreItemExtendedUI::OnEnableInit();
    if (!object->IsActiveSelf()) return;
    allRewardCardsController->OnEnableInit();
    allRewardCardsController->Init(storeItem->Rewards(), storeItem->Rewards().Count() == 1 ? singleCardScale : 1);
}

void RewardCardsStoreItemUI::OnDisableInit() {
    StoreItemExtendedUI::OnDisableInit();
    allRewardCardsController->OnDisableInit();
}

void OfferStepUI::ShowState() {
    const RunningOfferStepOffer& step = *storeItem.As<RunningOfferStepOffer>();
    const bool isDone = step.IsCompleted() || step.Parent->BuyLeft() < 1, isDue = StoreItemBuyButton::CanBeBought(step);
    stepText->SetValue("X", std::to_string(step.Step + 1));
    doneMark->SetActive(isDone);
    lockedMark->SetActive(!isDone && !isDue);
    storeItemBuyButton->object->SetActive(!isDone);
    storeItemBuyButton->SetInteractable(isDue);
}

// --- the card ---

void OfferStoreItemUI::FirstInit() {
    StoreItemUI::FirstInit();
    runningOffer = storeItem.As<RunningOfferBase>();
    offerContentUI->Init(runningOffer);
    const Ref<MultiContentRunningOffer> ladder = runningOffer.As<MultiContentRunningOffer>();
    if (!ladder) return;
    singleContent->SetActive(false);
    for (const Ref<RunningOfferStepOffer>& step : ladder->RunningOfferStepOffers) {
        const MultiOfferContent& content = step->Content();
        const Ref<OfferStepUI> card =
            content.overrideStepOfferUI ? content.stepOfferUI.GetObject()->Get<OfferStepUI>() : stepTemplate;
        steps.push_back(Clone(card, stepParent.Get()));
        steps.back()->Init(step, steps.Count());
        steps.back()->storeItemBuyButton->UpdatePlaceName(storeItemBuyButton->placeName);
        extraElementBases.push_back(steps.back());
    }
}

void OfferStoreItemUI::OnEnableInit() {
    StoreItemUI::OnEnableInit();
    SetOutOfStock();
    subscriptions.Add(runningOffer->OnBuyEvent, Bind<&OfferStoreItemUI::SetOutOfStock>(this));
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnOfferRemoved, [this](auto&&) { SetOutOfStock(); });
    if (const auto ladder = runningOffer.As<MultiContentRunningOffer>())
        subscriptions.Add(ladder->OnChildStepOfferBuyEvent, Bind<&OfferStoreItemUI::SetOutOfStock>(this));
}

void OfferStoreItemUI::OnDisableInit() {
    StoreItemUI::OnDisableInit();
    subscriptions.Clear();
}

void OfferStoreItemUI::SetOutOfStock() {
    const bool isOut = runningOffer->BuyLeft() < 1 || runningOffer->IsDisabled;
    const bool hasEnded = !isOut && runningOffer->EndTime->IsTimerZero();
    outOfStockGO->SetActive(isOut && steps.empty());
    endedMark->SetActive(hasEnded);
    storeItemBuyButton->object->SetActive(!isOut && !hasEnded && steps.empty());
    for (const Ref<OfferStepUI>& step : steps) step->ShowState();
    Focus::Renew();
}

// --- the window ---

void OfferPopUpBase::FirstInit() {
    PopUpBase::FirstInit();
    const Ref<RunningOfferBase>& offer = Data()->RunningOffer;
    const std::string place = "popup_" + Data()->PopupOpenPlace;
    offer->OnBuyEvent += Bind<&OfferPopUpBase::HideWithEvent>(this);
    offerStoreItemUI->storeItemBuyButton->UpdatePlaceName(place);
    offerStoreItemUI->Init(offer, 0);
    offer->OnPopupShow(place);
}

void OfferPopUpBase::OnEnableInit() {
    PopUpBase::OnEnableInit();
    offerStoreItemUI->OnEnableInit();
}

void OfferPopUpBase::OnDisableInit() {
    PopUpBase::OnDisableInit();
    offerStoreItemUI->OnDisableInit();
}

void OfferPopUpBase::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    offerStoreItemUI->OnDestroyInit();
    Data()->RunningOffer->OnBuyEvent -= Bind<&OfferPopUpBase::HideWithEvent>(this);
}

void OfferAnnouncer::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const Ref<RunningOfferBase>& offer : RunningOfferBase::GetOrdered(StoreVariables_SO::Instance()->RunningOffers))
        if (offer->IsPopupShowable()) return ShowOfferPopUp::Queue(offer, "main_menu", true);
}
