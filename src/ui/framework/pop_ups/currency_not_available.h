// What the player sees when he cannot pay.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/economy.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class BetterLocalCurrencyStoreItemLister;
class Currency;
class FuelUI;
class IStoreItem;
class Label;
class UnbiasedTimerNewUI;

// Reports what he lacks, and queues the pop-up that offers it. `place` is for the analytics: "upgrade", "decal".
class CurrencyNotAvailablePopUpHelper {
public:
    static void ShowCurrencyNotAvailablePopUp(const List<Ref<Currency>>& price, const std::string& place = {},
                                              const std::string& itemId = {});
    static void ShowCurrencyNotAvailablePopUp(const Ref<Currency>& price, const std::string& place = {},
                                              const std::string& itemId = {});
    static void LogNotAvailable(const Ref<Currency>& price, const std::string& place, const std::string& itemId);
};

class LocalCurrencyNotAvailablePopupData : public Object {
public:
    LocalCurrencyNotAvailablePopupData(LocalCurrencyType type, double price) : localCurrencyType(type), price(price) {}

    LocalCurrencyType localCurrencyType;
    double price;  // that could not be paid; 0: the player has only asked
};

// Offers packs that would cover what he lacks, and closes when he has bought one.
class LocalCurrencyNotAvailablePopup : public PopUpOf<LocalCurrencyNotAvailablePopupData> {
public:
    static constexpr int kMostOffers = 3;

    Ref<BetterLocalCurrencyStoreItemLister> betterLocalCurrencyStoreItemLister;
    Ref<Label> headerText;
    Ref<Label> missingText;  // how much it is; may be empty
    Ref<SceneObject> noPackText;  // stands in the place of the packs when none is large enough; may be empty

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;

private:
    double Missing() const;
    void EventManagerOnStoreItemBought(Ref<IStoreItem> item);

    Subscriptions subscriptions{this};
};

// The same for fuel, with the tank and the time until the next unit.
class FuelCurrencyNotAvailablePopup : public LocalCurrencyNotAvailablePopup, public IUpdateInit {
public:
    Ref<UnbiasedTimerNewUI> unbiasedTimerUI;
    Ref<FuelUI> fuelText;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void ShowTank();
    void OnCurrencyChange(LocalCurrencyType, double) { ShowTank(); }
    Subscriptions subscriptions{this};
};

class CurrencyNotAvailablePopupData : public Object {
public:
    List<Ref<Currency>> currencies;
};

// A line for each part of a price.
class CurrencyNotAvailablePopup : public PopUpOf<CurrencyNotAvailablePopupData> {
public:
    Ref<Label> infoText;

    static std::string LineFor(const Currency& price);
    void FirstInit() override;
};
