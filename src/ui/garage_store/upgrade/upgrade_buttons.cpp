#include "ui/garage_store/upgrade/upgrade_buttons.h"

#include "app/boot/reference_manager_global.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/performance_parts.h"
#include "cars/upgrades/performance_parts_manager.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/text/utf8.h"
#include "engine/tween/sequence.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/picture.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/sounds/audio_player_ui.h"
#include "foundation/time/unbiased_timer.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/framework/buttons/spend_currency_button.h"
#include "ui/framework/pop_ups/currency_not_available.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/framework/widgets/notification_ui.h"
#include "ui/framework/widgets/unbiased_timer_ui.h"
#include "ui/garage_store/upgrade/skip_cooldown.h"

DESCRIBE(UpgradeCarButton) {
    FIELD(buttonWithPrice);
    FIELD(unbiasedTimerProxyWithUpgradeVariable);
    FIELD(skipCooldownButton);
    FIELD(counterTimer);
}
DESCRIBE(UpgradeTypeButton) {
    FIELD(upgradeType);
    FIELD(button);
    FIELD(localizedName);
    FIELD(levelText);
    FIELD(levelTextParams).MayBeEmpty();
    FIELD(levelDots);
    FIELD(levelDotFilledSprite);
    FIELD(levelDotEmptySprite);
    FIELD(notificationIcon).MayBeEmpty();
    FIELD(notificationSprite).MayBeEmpty();
    FIELD(fullSprite).MayBeEmpty();
    FIELD(colorForUnfinishedStages);
    FIELD(colorForFinishedStages);
    FIELD(ppNotificationUI).MayBeEmpty();
    FIELD(availableArrow).MayBeEmpty();
    FIELD(nextLevelGlow).MayBeEmpty();
    FIELD(nextLevelGlowDuration);
    FIELD(availableArrowBobDistance);
    FIELD(selectedFrame).MayBeEmpty();
    FIELD(backgroundImage).MayBeEmpty();
    FIELD(iconImage).MayBeEmpty();
    FIELD(selectedBackgroundColor);
    FIELD(unselectedBackgroundColor);
    FIELD(selectedIconSprite).MayBeEmpty();
    FIELD(unselectedIconSprite).MayBeEmpty();
    FIELD(selectedTextColor);
    FIELD(unselectedTextColor);
    FIELD(selectedLevelTextColor);
    FIELD(unselectedLevelTextColor);
}

namespace CarHub = Quenbrel::CarSystem::EventManager;

namespace {

bool HasCashFor(const UpgradeVariable& line) {
    return LocalCurrencyManager_SO::Instance()->IsCurrencyEnoughToSpend(LocalCurrencyType::CASH, line.UpgradePrice);
}

void LogUpgradeClick(const std::string& name) {
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogButtonClick(AnalyticsScreenType::upgrade, name);
}

}  // namespace

void UpgradeCarButton::FirstInit() {
    CarUI_ElementBase::FirstInit();
    button = Get<Button>();
    button->OnClick += Bind<&UpgradeCarButton::OnClick>(this);
}

void UpgradeCarButton::OnEnableInit() {
    CarUI_ElementBase::OnEnableInit();
    RedrawOn(CarHub::OnCarUpgraded, CarHub::OnCarUpgradeTimerStarted, CarHub::OnCarStarEarned);
}

UpgradeVariable& UpgradeCarButton::Line() const {
    return *activeCar->carUpgradeVariablesHolder->GetUpgradeVariableByType(activeUpgradeType);
}

void UpgradeCarButton::SetActiveUpgradeType(CarUpgradeType type) {
    activeUpgradeType = type;
    SetActiveCarValues();
}

void UpgradeCarButton::SetActiveCarValues() {
    const UpgradeVariable& line = Line();
    const bool waits = UnbiasedTimerObjectNullCheckHelper::NotNullAndNotCompleted(line.UpgradeTimer);
    button->SetInteractable(!waits && line.GetCarUpgradeState() == CarUpgradeState::Available);
    buttonWithPrice->SetPriceText(CurrencyStringConverter::ToCurrencyWithIcon(line.UpgradePrice, LocalCurrencyType::CASH));
    counterTimer->transform->Parent()->object->SetActive(waits);
    skipCooldownButton->object->SetActive(waits);
    skipCooldownButton->SetTimer(waits ? line.UpgradeTimer : nullptr);
    object->SetActive(!waits);
    buttonWithPrice->object->SetActive(!waits);
    if (waits) unbiasedTimerProxyWithUpgradeVariable->SetUnbiasedTimerObject(line.UpgradeTimer);
}

void UpgradeCarButton::OnClick() {
    if (DoubleClick::IsSecondHalf()) return;
    LogUpgradeClick("upgrade");
    if (!HasCashFor(Line())) {
        const Ref<Currency> price = New<CashCurrency>(Line().UpgradePrice);
        CurrencyNotAvailablePopUpHelper::ShowCurrencyNotAvailablePopUp(price, "upgrade", EnumName(activeUpgradeType));
        AudioPlayerUI_SO::Instance()->PlayButtonClick02();
    } else if (Line().GetCarUpgradeState() == CarUpgradeState::Available) {
        Buy();
    }
}

void UpgradeCarButton::Buy() {
    const UpgradeVariable& line = Line();
    const CarUpgradeVariablesHolder& upgrades = *activeCar->carUpgradeVariablesHolder;
    const int levelBefore = ToInt(line.StageLevel());
    const double pointsBefore = upgrades.GetVehiclePoint(), cost = line.UpgradePrice;
    CarHub::UpgradeCar(activeCar, activeUpgradeType);
    AudioPlayerUI_SO::Instance()->PlayUpgradeBuy();

    const auto analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    const bool waits = UnbiasedTimerObjectNullCheckHelper::NotNullAndNotCompleted(line.UpgradeTimer);
    const int level = ToInt(line.StageLevel()), seconds = waits ? ToInt(std::ceil(line.UpgradeTimer->RemainingTimeFloat())) : 0;
    analytics->LogUpgradePurchase(activeCar->id, EnumName(activeUpgradeType), levelBefore, waits ? levelBefore + 1 : level,
                                  pointsBefore, waits ? NAN : upgrades.GetVehiclePoint(), cost, LocalCurrencyType::CASH, seconds);
    analytics->LogUpgradePart(activeUpgradeType, activeCar->id, level);
}

// --- a line's button ---

void UpgradeTypeButton::FirstInit() {
    CarUI_ElementBase::FirstInit();
    if (ppNotificationUI) ppNotificationUI->Init(upgradeType);
    if (availableArrow) availableArrowStartPosition = availableArrow->AnchoredPosition();
}

void UpgradeTypeButton::OnEnableInit() {
    CarUI_ElementBase::OnEnableInit();
    if (ppNotificationUI) ppNotificationUI->OnEnableInit();
    button->OnClick += Bind<&UpgradeTypeButton::OnClick>(this);
    RedrawOn(CarHub::OnCarUpgraded, CarHub::OnCarUpgradeTimerStarted, CarHub::OnCarStarEarned, CarHub::OnPerformancePartInstalled,
             CarHub::OnPerformancePartRemoved);
    const auto balanceChanged = [this](LocalCurrencyType type, double) {
        if (type == LocalCurrencyType::CASH && activeCar) SetActiveCarValues();
    };
    subscriptions.Add(Quenbrel::Common::EventManager::OnCurrencyChange, {this, balanceChanged});
}

void UpgradeTypeButton::OnDisableInit() {
    CarUI_ElementBase::OnDisableInit();
    if (ppNotificationUI) ppNotificationUI->OnDisableInit();
    button->OnClick -= Bind<&UpgradeTypeButton::OnClick>(this);
    SetNextLevelGlow(-1);
}

void UpgradeTypeButton::OnClick() { LogUpgradeClick(ToLower(EnumName(upgradeType))); }

std::optional<CarUpgradeType> UpgradeTypeButton::CheapestAffordableLine(const CarDatabase_SO& car) {
    std::optional<CarUpgradeType> cheapest;
    double lowest = INFINITY;
    for (CarUpgradeType type : kCarUpgradeTypes) {
        const UpgradeVariable& line = *car.carUpgradeVariablesHolder->GetUpgradeVariableByType(type);
        if (line.GetCarUpgradeState() != CarUpgradeState::Available || line.UpgradePrice >= lowest || !HasCashFor(line)) continue;
        cheapest = type;
        lowest = line.UpgradePrice;
    }
    return cheapest;
}

void UpgradeTypeButton::SetActiveCarValues() {
    const UpgradeVariable& line = *activeCar->carUpgradeVariablesHolder->GetUpgradeVariableByType(upgradeType);
    const int filled = ToInt(line.StarUpIncludedLevel());
    const CarUpgradeState state = line.GetCarUpgradeState();
    const bool maxed = state == CarUpgradeState::MaxOut;
    levelText->object->SetActive(!maxed);
    if (levelTextParams) levelTextParams->SetValue("X", std::to_string(filled));
    for (int i = 0; i < levelDots.Count(); ++i) levelDots[i]->SetSprite(i < filled ? levelDotFilledSprite : levelDotEmptySprite);
    SetNextLevelGlow(state == CarUpgradeState::Available ? filled : -1);
    if (availableArrow) availableArrow->object->SetActive(CheapestAffordableLine(*activeCar) == upgradeType);
    if (ppNotificationUI) ShowPartBadge();
    if (!notificationIcon) return;
    notificationIcon->SetSprite(maxed ? fullSprite : notificationSprite);
    notificationIcon->SetColor(maxed ? colorForFinishedStages : colorForUnfinishedStages);
}

void UpgradeTypeButton::ShowPartBadge() {
    const UpgradeVariable& line = *activeCar->carUpgradeVariablesHolder->GetUpgradeVariableByType(upgradeType);
    const auto spare =
        ReferenceManager_Global::Instance()->performancePartsManager->GetAvailablePerformanceParts(*activeCar, upgradeType);
    if (line.performancePartsHolder->GetEmptySlotCount() > 0 && !spare.empty()) ppNotificationUI->ShowNotification();
    else ppNotificationUI->HideNotification();
}

void UpgradeTypeButton::SetNextLevelGlow(int dot) {
    if (!nextLevelGlow) return;
    if (nextLevelGlowTween) nextLevelGlowTween->Kill();
    if (availableArrow) availableArrow->SetAnchoredPosition(availableArrowStartPosition);
    const bool glows = dot >= 0 && dot < levelDots.Count();
    nextLevelGlow->object->SetActive(glows);
    if (!glows) return;

    nextLevelGlow->transform->SetParent(levelDots[dot]->transform, false);
    nextLevelGlow->Place().SetAnchoredPosition({});
    nextLevelGlow->SetAlpha(0);
    const float half = nextLevelGlowDuration / 2, top = availableArrowStartPosition.y + availableArrowBobDistance;
    nextLevelGlowTween = NewSequence();
    nextLevelGlowTween->Append(TweenFade(nextLevelGlow, 1, half)->SetEase(Ease::InOutSine));
    if (availableArrow) nextLevelGlowTween->Join(TweenAnchoredY(availableArrow, top, half)->SetEase(Ease::InOutSine));
    nextLevelGlowTween->SetLoops(Tween::kEndless, Tween::Loop::Yoyo)->BindTo(this);
}

void UpgradeTypeButton::SetColors(bool selected) {
    if (selectedFrame) return selectedFrame->SetActive(selected);
    backgroundImage->SetColor(selected ? selectedBackgroundColor : unselectedBackgroundColor);
    iconImage->SetSprite(selected ? selectedIconSprite : unselectedIconSprite);
    localizedName->SetColor(selected ? selectedTextColor : unselectedTextColor);
    levelText->SetColor(selected ? selectedLevelTextColor : unselectedLevelTextColor);
}
