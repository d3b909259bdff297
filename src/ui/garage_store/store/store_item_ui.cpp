#include "ui/garage_store/store/store_item_ui.h"

#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "economy/rewards/one_time_rewards.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_item.h"
#include "economy/store/store_variables.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/store_events.h"
#include "foundation/helpers/first_of_kind.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/garage_store/store/store_buy_buttons.h"
#include "ui/race/rewards/reward_base_ui.h"

DESCRIBE(StoreItemExtendedUI) {}
DESCRIBE(StoreItemUI) {
    FIELD(extraElementBases);
    FIELD(extendedUIs);
    FIELD(storeItemBuyButton);
    FIELD(storeItemMultipleBuyButton).MayBeEmpty();
    FIELD(uiUpdateElements);
}
DESCRIBE(MiscStoreItemUI) { FIELD(image).MayBeEmpty(); }
DESCRIBE(LocalCurrencyStoreItemUI) {
    FIELD(useCurrencyIcon);
    FIELD(amountText);
    FIELD(bodyImages);
    FIELD(bodyColors);
}
DESCRIBE(BadgeStoreItemUI) { FIELD(label); }
DESCRIBE(HeaderTextStoreItemUI) { FIELD(headerText); }
DESCRIBE(InfoTextStoreItemUI) { FIELD(infoText); }
DESCRIBE(DisableInteractableIfOneTimeItemBoughtBeforeExtendedUI) {
    FIELD(_button);
    FIELD(buyGO);
}

void StoreItemUI::Init(const Ref<IStoreItem>& item, int index) {
    storeItem = item;
    if (extendedUIs.empty()) extendedUIs = GetAllInChildren<StoreItemExtendedUI>(true);
    storeItemBuyButton->Init(item, index);
    if (storeItemMultipleBuyButton) storeItemMultipleBuyButton->Init(item, index);
    for (const auto& extension : extendedUIs) extension->Init(item, *this);
}

List<Ref<ElementBase>> StoreItemUI::Parts() const {
    List<Ref<ElementBase>> parts{storeItemBuyButton};
    if (storeItemMultipleBuyButton) parts.push_back(storeItemMultipleBuyButton);
    parts.insert(parts.end(), extendedUIs.begin(), extendedUIs.end());
    parts.insert(parts.end(), extraElementBases.begin(), extraElementBases.end());
    return parts;
}

void StoreItemUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const auto& part : Parts()) part->OnEnableInit();
}

void StoreItemUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const auto& part : Parts()) part->OnDisableInit();
}

void StoreItemUI::OnDestroyInit() {
    ElementBase::OnDestroyInit();
    for (const auto& extension : extendedUIs) extension->OnDestroyInit();
}

void StoreItemUI::UpdateInit(float deltaTime) {
    for (const auto& element : uiUpdateElements) element->UpdateInit(deltaTime);
}

void MiscStoreItemUI::OnEnableInit() {
    StoreItemUI::OnEnableInit();
    if (image && storeItem->RewardDisplay().IsAvailable()) RewardDisplaySetHelper::Set(*image, storeItem->RewardDisplay());
}

void MiscStoreItemUI::OnDisableInit() {
    StoreItemUI::OnDisableInit();
    if (image) image->ReleaseAddressed();
}

void LocalCurrencyStoreItemUI::FirstInit() {
    MiscStoreItemUI::FirstInit();
    localCurrencyCard = FirstOfKind<CardReward>(storeItem->Rewards())->card.As<LocalCurrencyCard>();
    const LocalCurrencyType type = localCurrencyCard->localCurrencyType;
    const double amount = localCurrencyCard->CardObject();
    amountText->SetText(useCurrencyIcon ? CurrencyStringConverter::ToCurrencyWithIcon(amount, type)
                                        : CurrencyStringConverter::ToCurrency(std::trunc(amount)));
    if (!bodyColors.Contains(type)) return;
    for (const Ref<Graphic>& body : bodyImages) body->SetColor(bodyColors.At(type).WithAlpha(body->GetColor().a));
}

void LocalCurrencyStoreItemUI::OnEnableInit() {
    MiscStoreItemUI::OnEnableInit();
    if (image && !storeItem->RewardDisplay().IsAvailable()) image->Init(localCurrencyCard->IconAtlasedSprite());
}

// --- extensions ---

void BadgeStoreItemUI::Init(const Ref<IStoreItem>& item, StoreItemUI&) {
    const StoreItemBadge badge = item->Badge();
    object->SetActive(badge == StoreItemBadge::MostPopular || badge == StoreItemBadge::BestValue);
    label->SetTerm(badge == StoreItemBadge::MostPopular ? MostPopularTerm : BestValueTerm);
}

void HeaderTextStoreItemUI::OnEnableInit() {
    StoreItemExtendedUI::OnEnableInit();
    headerText->SetText(shown->Header());
}
void InfoTextStoreItemUI::OnEnableInit() {
    StoreItemExtendedUI::OnEnableInit();
    infoText->SetText(shown->Info());
}

void DisableInteractableIfOneTimeItemBoughtBeforeExtendedUI::OnEnableInit() {
    StoreItemExtendedUI::OnEnableInit();
    const auto update = [this](const auto&...) { UpdateInteractable(); };
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnStoreItemBought, {Ref<Object>(this), update});
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnSeasonChanged, {Ref<Object>(this), update});
    UpdateInteractable();
}

void DisableInteractableIfOneTimeItemBoughtBeforeExtendedUI::OnDisableInit() {
    StoreItemExtendedUI::OnDisableInit();
    subscriptions.Clear();
}

bool DisableInteractableIfOneTimeItemBoughtBeforeExtendedUI::HasBought() const {
    return !StoreItemBuyButton::CanBeBought(*_storeItem);
}

// A pass can be out of reach without being owned: when no season runs, and the one with levels for who has the plain one.
// Its price stays, greyed out.
void DisableInteractableIfOneTimeItemBoughtBeforeExtendedUI::UpdateInteractable() {
    using enum SeasonPassPremiumState;
    const SeasonPassPremiumState owned = StoreVariables_SO::Instance()->SeasonPassLevelData->premiumState;
    const auto isMissing = [&](const Ref<Reward_Base>& reward) {
        const auto pass = reward.As<SeasonPassPremiumReward>();
        return pass && owned < (pass->isPlus ? ElitePlusPass : ElitePass);
    };
    const bool canBuy = !HasBought(), isOwned = !canBuy && std::ranges::none_of(_storeItem->Rewards(), isMissing);
    _button->SetInteractable(canBuy);
    object->SetActive(isOwned);
    buyGO->SetActive(!isOwned);
}
