// What the player sees when he cannot pay.
#pragma once

#include "foundation/types/economy.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class Currency;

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
