// Prices: an amount together with the way in which it is paid.
//
//     Ref<Currency> price = New<CashCurrency>(1500);
//     label->SetText(price->PriceWithCurrencyCode());     // the icon of cash and "1,500"
#pragma once

#include "engine/events/event.h"
#include "foundation/helpers/reference_or_words.h"
#include "foundation/types/economy.h"

class Currency : public Object {
public:
    // As content names one in short: "1500 cash", "30 gold", "free", "video". Throws std::invalid_argument for what names none.
    static Ref<Currency> FromWords(std::string_view words);

    virtual ::CurrencyCategory CurrencyCategory() const = 0;
    virtual double Price() const = 0;
    virtual std::string CurrencyCode() const = 0;  // its icon or name
    virtual std::string PriceWithCurrencyCode() const;
    virtual bool IsCurrencyAvailable() const = 0;  // the player can pay it now
    virtual bool CanProcessInstant() const = 0;    // paying is done at once; otherwise others see to it
    virtual bool IsCurrencyValid() const { return true; }
    std::string ToText() const;  // for logs
};
template <>
struct ValueTypeOf<Ref<Currency>> { using Type = ReferenceOrWords<Currency>; };

// --- What the player holds ---

class LocalCurrencyBase : public Currency {
public:
    explicit LocalCurrencyBase(double price) : price(price) {}
    double price;

    Ref<LocalCurrencyBase> Clone() const;
    void AddPrice(double amount) { price += amount; }
    virtual ::LocalCurrencyType LocalCurrencyType() const = 0;
    virtual bool IsUnlimited() const { return false; }  // the player has any amount of it: it costs nothing

    ::CurrencyCategory CurrencyCategory() const override { return ::CurrencyCategory::LocalCurrency; }
    double Price() const override { return IsUnlimited() ? 0 : price; }
    std::string CurrencyCode() const override;
    bool IsCurrencyAvailable() const override;
    bool CanProcessInstant() const override { return true; }
};

template <LocalCurrencyType type, class Base = LocalCurrencyBase>
class LocalCurrencyOf : public Base {
public:
    explicit LocalCurrencyOf(double price = 0) : Base(price) {}
    ::LocalCurrencyType LocalCurrencyType() const override { return type; }
};

// Small whole numbers, shown as "x5" and the icon.
class CountedCurrency : public LocalCurrencyBase {
public:
    using LocalCurrencyBase::LocalCurrencyBase;
    std::string PriceWithCurrencyCode() const override;
};

class CashCurrency : public LocalCurrencyOf<LocalCurrencyType::CASH> {
    using LocalCurrencyOf::LocalCurrencyOf;
};
class GoldCurrency : public LocalCurrencyOf<LocalCurrencyType::GOLD> {
    using LocalCurrencyOf::LocalCurrencyOf;
};
class FollowerCurrency : public LocalCurrencyOf<LocalCurrencyType::FOLLOWER> {
    using LocalCurrencyOf::LocalCurrencyOf;
};
class SubscriberCurrency : public LocalCurrencyOf<LocalCurrencyType::SUBSCRIBER> {
    using LocalCurrencyOf::LocalCurrencyOf;
};

class TicketCurrency : public LocalCurrencyOf<LocalCurrencyType::TICKET, CountedCurrency> {
public:
    using LocalCurrencyOf::LocalCurrencyOf;
    static bool isUnlimitedTicketBought();
    bool IsUnlimited() const override { return isUnlimitedTicketBought(); }
};

class FuelCurrency : public LocalCurrencyOf<LocalCurrencyType::FUEL, CountedCurrency> {
public:
    using LocalCurrencyOf::LocalCurrencyOf;
    static bool isUnlimitedFuelBought();
    static bool isAnyTypeUnlimitedFuelActive();  // for good or for a time
    bool IsUnlimited() const override { return isAnyTypeUnlimitedFuelActive(); }
};

// --- What others see to ---

class EventBasedCurrency : public Currency {
public:
    // Hears when it may have become available, or no longer is.
    virtual void RegisterCallback(Handler<> callback) = 0;
    virtual void UnRegisterCallback(const Handler<>& callback) = 0;
};

class AdsManagerControlledCurrency : public EventBasedCurrency {
public:
    ::CurrencyCategory CurrencyCategory() const override { return ::CurrencyCategory::AdCurrency; }
};

class RewardedVideoCurrency : public AdsManagerControlledCurrency {  // paid by watching a video
public:
    double Price() const override { return 1; }
    std::string CurrencyCode() const override;
    std::string PriceWithCurrencyCode() const override { return CurrencyCode(); }
    bool IsCurrencyAvailable() const override { return true; }
    bool CanProcessInstant() const override { return false; }
    void RegisterCallback(Handler<> callback) override;
    void UnRegisterCallback(const Handler<>& callback) override;
};

class SelfControlledCurrency : public Currency {
public:
    ::CurrencyCategory CurrencyCategory() const override { return ::CurrencyCategory::SelfControlled; }
    virtual void OnBuyAction() = 0;  // pays it
};

class FreeCurrency : public SelfControlledCurrency {
public:
    double Price() const override { return 0; }
    std::string CurrencyCode() const override;
    std::string PriceWithCurrencyCode() const override { return CurrencyCode(); }
    bool IsCurrencyAvailable() const override { return true; }
    bool CanProcessInstant() const override { return true; }
    void OnBuyAction() override {}
};

// --- Amounts as texts. The icons stand in the interface's sheet of text pictures. ---

class CurrencyStringConverter {
public:
    static constexpr std::array<const char*, 6> CurrencyIcons{"<sprite=0>",        "<sprite=4>", "<sprite=8 tint=1>",
                                                              "<sprite=8 tint=1>", "<sprite=2>", "<sprite=3>"};
    static constexpr const char *CashCurrency = CurrencyIcons[0], *GoldCurrency = CurrencyIcons[1];
    static constexpr const char *TicketCurrency = CurrencyIcons[2], *FuelCurrency = CurrencyIcons[3];
    static constexpr const char *FollowerCurrency = CurrencyIcons[4], *SubscriberCurrency = CurrencyIcons[5];
    static std::string ToCurrency(double value);
    static std::string ToCurrencyWithIcon(double value, int currency);
    static std::string ToCurrencyWithIcon(double value, LocalCurrencyType currency) {
        return ToCurrencyWithIcon(value, static_cast<int>(currency));
    }
};
