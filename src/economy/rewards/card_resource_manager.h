#pragma once

#include "economy/cards/card.h"
#include "foundation/currency/card_resource.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class AllStoreItems_SO;
class RaceEvent;
class RunningOfferBase;
class SeasonPassData;
class SeasonPassManager;

// Knows where each card can be got: in the store, in offers, in races, in the season.
class CardResourceManager : public SubManager {
public:
    // The store's own sale of a car.
    class CarResourceStoreBlackMarket : public Object, public ICardResource {
    public:
        explicit CarResourceStoreBlackMarket(Ref<CarDatabase_SO> car) : carDatabase(std::move(car)) {}

        Ref<CarDatabase_SO> carDatabase;

        std::string GetResourceName() const override;
        List<Ref<Reward_Base>> GetRewards() const override;
        bool IsAvailable() const override;
    };
    struct Source {
        Ref<ICardResource> resource;
        int count = 0;  // that it gives for certain
    };

    Ref<AllStoreItems_SO> allStoreItemsSo;
    Ref<SeasonPassManager> seasonPassManager;

    // In the order in which they became known.
    List<Source> GetCarResources(const Ref<CarDatabase_SO>& car) const;
    List<Source> GetCarCardResources(const Ref<Card>& card) const;

    // Of two entries of one source for a thing, the first stays.
    void AddCardResource(const Ref<Card>& card, const Ref<ICardResource>& resource, bool isGuaranteed);
    void AddCardResource(const Card::Subject& cardObjectRaw, int count, const Ref<ICardResource>& resource, bool isGuaranteed);

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void AddInitialCardResources();
    void AddSource(const Ref<ICardResource>& resource);
    void RemoveSource(const Ref<ICardResource>& resource);
    void OnEventRegistered(Ref<RaceEvent> event);
    void OnEventFinished(Ref<RaceEvent> event);
    void OnSeasonChanged(Ref<SeasonPassData> left, Ref<SeasonPassData> next);
    List<Source> SourcesOf(const Card::Subject& subject) const;

    std::map<Card::Subject, List<Source>> _cardResourcesMap;
    Subscriptions subscriptions{this};
};
