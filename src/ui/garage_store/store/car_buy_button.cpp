#include "ui/garage_store/store/car_buy_button.h"

#include "cars/catalogue/all_cars_database.h"
#include "foundation/currency/currency.h"
#include "foundation/events/car_system.h"
#include "foundation/sounds/audio_player_ui.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(CarBuyButton) {}

namespace {

std::string CurrencyTextOf(const Ref<Currency>& price) {
    if (const auto local = price.As<LocalCurrencyBase>()) return AnalyticsManager::CurrencyName(local->LocalCurrencyType());
    return price ? EnumName(price->CurrencyCategory()) : "";
}

}  // namespace

void CarBuyButton::SetCarDatabase(Ref<CarDatabase_SO> sold) {
    car = std::move(sold);
    const auto price = [this] { return car && car->Price() ? List<Ref<Currency>>{car->Price()} : List<Ref<Currency>>(); };
    Init([this] { OnBuyCar(); }, price,
         {AnalyticItem{AnalyticItemType::car_buy, car ? car->id : ""},
          AnalyticItemSource(AnalyticItemSourceCategory::car_store, "buy")});
    if (Enabled) OnEnableInit();
}

void CarBuyButton::OnClick() {
    if (!car || car->IsUnlocked()) return;
    SpendCurrencyButtonWithCallBack::OnClick();
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogCarBlueprintClickOrBuy(car->id, false);
}

void CarBuyButton::OnBuyCar() {
    car->UnlockDirect();
    Quenbrel::CarSystem::EventManager::UnlockCar(car);
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
    AudioPlayerUI_SO::Instance()->PlayCoskuEkran();
    if (const auto analytics = AnalyticsManager::Instance()) {
        analytics->LogCarBlueprintClickOrBuy(car->id, true);
        analytics->LogCarUnlocked(car->id, EnumName(car->CarClass()), "purchase", car->Price() ? car->Price()->Price() : NAN,
                                  CurrencyTextOf(car->Price()));
    }
    if (onCarBuyCallback) onCarBuyCallback();
}
