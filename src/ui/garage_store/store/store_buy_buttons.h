// The buttons that buy from the store. What is sold out, or owned already, is not charged for.
#pragma once

#include "ui/framework/buttons/spend_currency_button.h"

class IStoreItem;
class LocalCurrencyCard;
class LocalizedText;
class Reward_Base;

class StoreItemBuyButton : public SpendCurrencyButton {
public:
    std::string placeName = "unknown";  // for the analytics

    static Ref<LocalCurrencyCard> CurrencyCardOf(const Ref<Reward_Base>& reward);  // empty for any other reward
    static bool CanBeBought(const IStoreItem& item, int count = 1);  // but for its price
    virtual void Init(const Ref<IStoreItem>& item, int index);       // of its card, from 1
    void UpdatePlaceName(std::string place) { placeName = std::move(place); }
    void OnClick() override;
    void OnSpendSuccess() override;
    List<Ref<Currency>> GetCurrencies() override;
    AnalyticItemRecord GetSourceName() override;

protected:
    virtual int Count() const { return 1; }
    virtual std::string EventId() const;

    Ref<IStoreItem> storeItem;

private:
    void WarnOfSpilledFuel();
    void BuyAfterYes(const std::string& header, const std::string& question);
};

// Several at a lower price. It hides for an item that has no such price.
class StoreItemMultipleBuyButton : public StoreItemBuyButton {
public:
    Ref<LocalizedText> countTextLocPar;  // has the place X

    void Init(const Ref<IStoreItem>& item, int index) override;
    List<Ref<Currency>> GetCurrencies() override;
    AnalyticItemRecord GetSourceName() override;

protected:
    int Count() const override;
    std::string EventId() const override;
};
