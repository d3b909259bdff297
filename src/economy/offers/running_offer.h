// One run of an offer: what the store lists and the player buys.
#pragma once

#include "economy/offers/offer.h"
#include "economy/store/store_item.h"

class MultiContentRunningOffer;
class UnbiasedTimerObject;

enum class OfferType { SingleContent, MultiContent };

// What is counted of an offer from one run to the next.
class OfferSaveVariables : public Object {
public:
    int BuyCountTotal = 0, BuyCountCurrentRun = 0;
    int StoreShowCount = 0;
    Json CurrentRunVariables = Json::Object(), AllTimeVariables = Json::Object();

    void OnNewRun();
};

struct RunningOfferPopupShowData {
    DateTime LastShow;
    int TotalShowCount = 0;
    int CurrentSessionShowCounter = 0;  // not saved
};

class RunningOfferBase : public Object, public IStoreItem {
public:
    static Ref<RunningOfferBase> Create(const Ref<OfferBase>& offer, DateTime endTime);  // of the offer's kind
    static List<Ref<RunningOfferBase>> GetOrdered(List<Ref<RunningOfferBase>> offers);   // the most urgent first

    std::string OfferName;
    Ref<UnbiasedTimerObject> EndTime;
    RunningOfferPopupShowData PopupShowData;
    Ref<OfferBase> Offer;     // not saved: see Link
    bool IsDisabled = false;  // the store shows it as sold out

    virtual ::OfferType OfferType() const = 0;
    virtual bool Link(const Ref<OfferBase>& offer);  // to its definition; false when that is none of its kind
    Ref<::OfferSaveVariables> OfferSaveVariables() const;

    int BuyLeft() const;  // none of an offer of cars that the player owns by now
    bool IsOfferShowable() const;
    bool IsPopupShowable() const;
    int Score() const;  // by which it is ordered
    // They count, report and save.
    void OnPopupShow(const std::string& place);
    void OnStoreShow(const std::string& place);

    std::string Name() const override { return OfferName; }
    std::string Header() const override { return Offer->offerVisualContent.Title(); }
    std::string Info() const override { return Offer->offerVisualContent.Info(); }
    Ref<Currency> Price() const override { return Offer->Price(); }
    List<Ref<Reward_Base>> Rewards() const override { return Offer->Rewards(); }
    Ref<SceneObject> StorePrefab() const override { return Offer->offerVisualContent.StorePrefab(); }
    int Order() const override { return 100; }
    bool IsAvailable() const override { return IsOfferShowable(); }
    Ref<Currency> ResourcePrice() const override { return Price(); }

protected:
    void OnBuyInternal(const std::string& place) override;
    AnalyticItemSourceCategory SourceCategory() const override { return AnalyticItemSourceCategory::offer; }
};

class SingleContentRunningOffer : public RunningOfferBase {
public:
    ::OfferType OfferType() const override { return ::OfferType::SingleContent; }
};

class RunningOfferStepOffer : public Object, public IStoreItem {
public:
    int Step = 0;
    Ref<MultiContentRunningOffer> Parent;

    int CurrentStep() const;
    int StepCount() const;
    bool IsActiveStep() const { return Step == CurrentStep(); }
    bool IsCompleted() const { return Step < CurrentStep(); }
    bool IsLastStep() const { return Step + 1 >= StepCount(); }
    Ref<MultiContentOffer> Offer() const;
    const MultiOfferContent& Content() const { return Offer()->offerContents[Step]; }
    const List<std::string>& Sprites() const { return Offer()->offerVisualContent.sprites; }

    std::string Name() const override { return Offer()->name; }
    std::string Header() const override { return Offer()->offerVisualContent.Title(); }
    std::string Info() const override { return Offer()->offerVisualContent.Info(); }
    Ref<Currency> Price() const override { return Content().price; }
    List<Ref<Reward_Base>> Rewards() const override { return Content().rewards; }
    Ref<SceneObject> StorePrefab() const override { return Offer()->offerVisualContent.StorePrefab(); }
    bool IsAvailableToBuy() const override { return IsActiveStep(); }

protected:
    void OnBuyInternal(const std::string& place) override;
};

// Its steps are bought, and give the rewards. The last one counts as a purchase of the whole, which then begins again.
class MultiContentRunningOffer : public RunningOfferBase {
public:
    List<Ref<RunningOfferStepOffer>> RunningOfferStepOffers;
    int CurrentStep = 0;
    Event<> OnChildStepOfferBuyEvent;

    void OnBuyChildStepOffer() { OnChildStepOfferBuyEvent(); }
    ::OfferType OfferType() const override { return ::OfferType::MultiContent; }
    bool Link(const Ref<OfferBase>& offer) override;
    bool GiveRewardsOnBuy() const override { return false; }
};
