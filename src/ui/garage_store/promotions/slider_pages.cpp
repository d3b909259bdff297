#include "ui/garage_store/promotions/slider_pages.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "economy/cards/card.h"
#include "economy/offers/running_offer.h"
#include "economy/rewards/card_rewards.h"
#include "economy/store/stock.h"
#include "economy/store/store_variables.h"
#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/framework/widgets/page_scroller.h"
#include "ui/framework/widgets/page_slider.h"
#include "ui/garage_store/store/offer_ui.h"
#include "ui/garage_store/store/store_buy_buttons.h"
#include "ui/garage_store/upgrade/car_info.h"

DESCRIBE(SliderItemDataBase) { FIELD(bottomHeader); }
DESCRIBE(SliderItemBasic) {
    FIELD(Data);
    FIELD(storeCategory);
}
DESCRIBE(SliderPageBase) { FIELD(uiElements); }
DESCRIBE(SliderPageBasic) { FIELD(text); }
DESCRIBE(SliderPagePackStore) { FIELD(freePack); }
DESCRIBE(SliderPageOfferBase) {
    FIELD(offerContentUI).MayBeEmpty();
    FIELD(offerImage).MayBeEmpty();
}
DESCRIBE(SliderPageShowOnlyOnce) {}
DESCRIBE(SliderPageCarBundle) {
    FIELD(carInfoUI);
    FIELD(priceText);
    FIELD(counterTimeTextSetter);
}
DESCRIBE(PageSliderManager) {
    FIELD(_slider);
    FIELD(_pagePrefab);
    FIELD(_items);
    FIELD(bottomHeaderText).MayBeEmpty();
}
DESCRIBE(SliderDot) {
    FIELD(_colorDefault);
    FIELD(_colorSelected);
}

void SliderPageBase::SetSliderInfo(const SliderItemDataBase& item, const Ref<Label>& header) {
    bottomHeaderText = header;
    bottomHeader = item.bottomHeader;
    Fill(item);
}

void SliderPageBase::SetSliderWhenActive(bool active) {
    if (active && bottomHeaderText) bottomHeaderText->SetText(LocalizationHelper::GetTranslation(bottomHeader));
}

void SliderPageBase::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const auto& element : uiElements) element->OnEnableInit();
}

void SliderPageBase::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const auto& element : uiElements) element->OnDisableInit();
}

void SliderPageBase::UpdateInit(float deltaTime) {
    for (const auto& element : uiElements)
        if (const auto ticking = element.As<IUpdateInit>()) ticking->UpdateInit(deltaTime);
}

void SliderPageBasic::Fill(const SliderItemDataBase& item) {
    const auto& basic = dynamic_cast<const SliderItemBasic&>(item);
    ownKey = basic.Data;
    storeCategory = basic.storeCategory;
}

bool SliderPageBasic::HasSomethingToSell() const {
    return std::ranges::any_of(StoreVariables_SO::Instance()->storeCategories.At(storeCategory),
                               [](const auto& each) { return StoreItemBuyButton::CanBeBought(*each); });
}

void SliderPageBasic::OnEnableInit() {
    SliderPageBase::OnEnableInit();
    if (const std::string key = Key(); !key.empty()) text->SetText(LocalizationHelper::GetTranslation(key));
}

std::string SliderPagePackStore::Key() const {
    const bool isThere = StoreVariables_SO::Instance()->ItemNamed(freePack)->StockSO()->HasStock();
    return isThere ? "GET_FREE_REWARDS" : SliderPageBasic::Key();
}

void SliderPageOfferBase::Fill(const SliderItemDataBase& item) {
    offer = dynamic_cast<const SliderItemOffer&>(item).Data;
    const List<std::string>& pictures = offer->Offer->offerVisualContent.sprites;
    if (offerImage && !pictures.empty()) offerImage->Init(pictures[0]);
    if (offerContentUI) offerContentUI->Init(offer);
}

bool SliderPageOfferBase::HasSomethingToSell() const {
    return StoreVariables_SO::Instance()->RunningOffers.Contains(offer) && offer->IsOfferShowable();
}

void SliderPageOfferBase::SetSliderWhenActive(bool active) {
    if (active && bottomHeaderText) bottomHeaderText->SetText(offer->Header());
}

void SliderPageCarBundle::Fill(const SliderItemDataBase& item) {
    SliderPageOfferBase::Fill(item);
    Ref<CarDatabase_SO> rarest;
    for (const Ref<Reward_Base>& reward : offer->Rewards()) {
        const Ref<CardReward> ofCard = reward.As<CardReward>();
        const Ref<CarCard> card = ofCard ? ofCard->card.As<CarCard>() : nullptr;
        if (card && (!rarest || card->CardObject()->carModelSO->rarity > rarest->carModelSO->rarity)) rarest = card->CardObject();
    }
    if (!rarest) return;
    priceText->SetText(offer->Price()->PriceWithCurrencyCode());
    carInfoUI->SetActiveCar(rarest, true);
    counterTimeTextSetter->Init(offer->EndTime);
}

bool SliderPageCarBundle::HasSomethingToSell() const { return carInfoUI->activeCar && SliderPageOfferBase::HasSomethingToSell(); }

// --- the slider ---

void PageSliderManager::FirstInit() {
    ElementBase::FirstInit();
    for (int i = 0; i < _items.Count(); ++i) AddPage(_pagePrefab[i], *_items[i]);
    AddOfferPages();
}

void PageSliderManager::AddOfferPages() {
    List<Ref<SliderPageBase>> used;
    for (const Ref<RunningOfferBase>& offer : RunningOfferBase::GetOrdered(StoreVariables_SO::Instance()->RunningOffers)) {
        const Ref<SceneObject> page = offer->Offer->offerVisualContent.SliderPagePrefab();
        if (!page || !offer->IsOfferShowable() || !offer->Price()->IsCurrencyAvailable()) continue;
        const Ref<SliderPageBase> original = page->Get<SliderPageBase>();
        if (original->ShowOnlyOnce() && used.Contains(original)) continue;
        used.push_back(original);
        AddPage(original, *New<SliderItemOffer>(offer));
    }
}

void PageSliderManager::AddPage(const Ref<SliderPageBase>& original, const SliderItemDataBase& item) {
    const Ref<SliderPageBase> page = Clone(original, transform);
    page->SetSliderInfo(item, bottomHeaderText);
    page->object->GetOrAdd<PageView>()->OnActiveStateChanged += Bind<&SliderPageBase::SetSliderWhenActive>(page.Get());
    instances.push_back(page);
}

void PageSliderManager::ChooseShown() {
    for (const auto& page : instances) page->transform->SetParent(transform, false);  // the slider's places for them go
    _slider->Clear();
    _slider->_scroller->Clear();
    shown.clear();
    for (const auto& page : instances) {
        page->object->SetActive(page->HasSomethingToSell());
        if (!page->object->IsActiveSelf()) continue;
        shown.push_back(page);
        _slider->AddPage(page->Get<RectTransform>());
    }
}

void PageSliderManager::OnEnableInit() {
    ElementBase::OnEnableInit();
    ChooseShown();
    _slider->OnEnableInit();
    for (const auto& page : shown) page->OnEnableInit();
}

void PageSliderManager::OnDisableInit() {
    ElementBase::OnDisableInit();
    _slider->OnDisableInit();
    for (const auto& page : shown) page->OnDisableInit();
}

void PageSliderManager::OnDestroyInit() {
    ElementBase::OnDestroyInit();
    for (const auto& page : std::exchange(instances, {})) ElementBaseInstantiationHelper::DestroyElementBase(page, true);
}

void PageSliderManager::UpdateInit(float deltaTime) {
    _slider->_scroller->UpdateInit(deltaTime);
    for (const auto& page : shown) page->UpdateInit(deltaTime);
}

void SliderDot::Awake() {
    PageDot& dot = *Get<PageDot>();
    dot.OnActiveStateChanged += Bind<&SliderDot::Paint>(this);
    Paint(dot.IsActive);
}

void SliderDot::Paint(bool active) { Get<Graphic>()->SetColor(active ? _colorSelected : _colorDefault); }
