/*
 * Keeps an index from what a card stands for to the places where the player can get it: store
 * items, running offers, races, the season pass and the store entry of each car with a price.
 * Enabling it subscribes to the events that bring or take away sources and then goes through what
 * exists already. Additions all pass through AddSource, which opens up the rewards of a source,
 * and the getters answer from the index without looking at the sources again.
 */
#include "economy/rewards/card_resource_manager.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "economy/offers/running_offer.h"
#include "economy/rewards/card_rewards.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_manager.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"

// The index itself is not described here; AddInitialCardResources fills it from the game's data.
DESCRIBE(CardResourceManager) {
    FIELD(allStoreItemsSo);
    FIELD(seasonPassManager);
}

std::string CardResourceManager::CarResourceStoreBlackMarket::GetResourceName() const {
    return LocalizationHelper::GetTranslation("STORE");
}

// Builds a new card at each call, so a caller may change what it gets without touching this
// source.
List<Ref<Reward_Base>> CardResourceManager::CarResourceStoreBlackMarket::GetRewards() const {
    auto card = New<CarCard>(carDatabase);
    card->SetValues(1, 100);
    return {New<CardReward>(card)};
}

// The entry stays in the index when the car's status changes, so whoever lists sources has to ask
// this each time.
bool CardResourceManager::CarResourceStoreBlackMarket::IsAvailable() const {
    return carDatabase->UnlockStatus() == CarUnlockStatus::Locked;
}

void CardResourceManager::OnEnableInit() {
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnNewOfferAdded, Bind<&CardResourceManager::AddSource>(this));
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnOfferRemoved, Bind<&CardResourceManager::RemoveSource>(this));
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnEventRegistered, Bind<&CardResourceManager::OnEventRegistered>(this));
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnEventFinished, Bind<&CardResourceManager::OnEventFinished>(this));
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnSeasonChanged, Bind<&CardResourceManager::OnSeasonChanged>(this));
    AddInitialCardResources();
}

void CardResourceManager::OnDisableInit() { subscriptions.Clear(); }

void CardResourceManager::AddInitialCardResources() {
    for (const auto& car : AllCarsDatabase_SO::Instance()->InGameItems())
        if (car->Price()) AddSource(New<CarResourceStoreBlackMarket>(car));
    for (const auto& item : allStoreItemsSo->list) AddSource(item);
    // Later offers arrive through OnNewOfferAdded; this takes in those that were running before.
    for (const auto& offer : StoreVariables_SO::Instance()->RunningOffers) AddSource(offer);
    for (const auto& series : AllRaceListHolders_SO::Instance()->GetAllCategories())
        for (const auto& race : series->raceSOList) AddSource(race);
    // There may be no current season, and then OnSeasonChanged brings the next one.
    if (const auto& season = seasonPassManager->currentSeasonPassData) AddSource(season);
}

void CardResourceManager::OnEventRegistered(Ref<RaceEvent> event) {
    for (const auto& series : event->GetCategories())
        for (const auto& race : series->raceSOList) AddSource(race);
}

// Goes through the same lists as OnEventRegistered, so an event should still hold the races it was
// registered with.
void CardResourceManager::OnEventFinished(Ref<RaceEvent> event) {
    for (const auto& series : event->GetCategories())
        for (const auto& race : series->raceSOList) RemoveSource(race);
}

// Either side may be null, when no season ran before or none follows. The old one goes first: if
// both were the same object, the other order would leave it unlisted.
void CardResourceManager::OnSeasonChanged(Ref<SeasonPassData> left, Ref<SeasonPassData> next) {
    if (left) RemoveSource(left);
    if (next) AddSource(next);
}

// One source may be entered under many subjects, one for each card that its rewards can give, be
// it certain or a matter of luck. Possible things that are not cards are passed over.
void CardResourceManager::AddSource(const Ref<ICardResource>& resource) {
    for (const auto& reward : resource->GetRewards())
        for (const auto& [possible, isCertain] : reward->GetPossibleCards())
            if (const auto card = possible.As<Card>()) AddCardResource(card, resource, isCertain);
}

void CardResourceManager::RemoveSource(const Ref<ICardResource>& resource) {
    // Searches every list, as nothing records which subjects a source was entered under. A subject
    // that loses its last source keeps an empty list, which reads the same as no entry.
    for (auto& [subject, sources] : _cardResourcesMap)
        std::erase_if(sources, [&](const Source& source) { return source.resource == resource; });
}

void CardResourceManager::AddCardResource(const Ref<Card>& card, const Ref<ICardResource>& resource, bool isGuaranteed) {
    AddCardResource(card->CardObjectRaw(), card->Count(), resource, isGuaranteed);
}

void CardResourceManager::AddCardResource(const Card::Subject& cardObjectRaw, int count, const Ref<ICardResource>& resource,
                                          bool isGuaranteed) {
    List<Source>& sources = _cardResourcesMap[cardObjectRaw];
    // A source is listed once for a subject and its first entry stays; counts are not added up. A
    // certain 5 cards are stored as 5, a mere chance of them as 0.
    if (std::ranges::find(sources, resource, &Source::resource) == sources.end())
        sources.push_back({resource, isGuaranteed ? count : 0});
}

List<CardResourceManager::Source> CardResourceManager::GetCarResources(const Ref<CarDatabase_SO>& car) const {
    if (!car) return {};
    // The index goes by object, so a car is first exchanged for the catalogue's own object with
    // that id. One that the catalogue does not have is looked up as it is.
    const auto listed = AllCarsDatabase_SO::Instance()->GetCarSOByID(car->id);
    return SourcesOf(Ref<Object>(listed ? listed : car));
}

List<CardResourceManager::Source> CardResourceManager::GetCarCardResources(const Ref<Card>& card) const {
    return SourcesOf(card->CardObjectRaw());
}

// Uses find, so asking never creates an entry, and hands out a copy that later additions and
// removals do not change.
List<CardResourceManager::Source> CardResourceManager::SourcesOf(const Card::Subject& subject) const {
    const auto found = _cardResourcesMap.find(subject);
    return found == _cardResourcesMap.end() ? List<Source>() : found->second;
}
