// Offers as they are authored: rewards for a price, for a limited time. The player sees one while it runs (running_offer.h).
#pragma once

#include "economy/store/store_category.h"
#include "engine/text/date_time.h"
#include "foundation/helpers/resource_reference.h"

class Currency;
class OfferTriggerBase;
class Reward_Base;

struct OfferContent {
    List<Ref<Reward_Base>> rewards;
    Ref<Currency> price;
};
struct MultiOfferContent : OfferContent {
    bool overrideStepOfferUI = false;
    SceneObjectResourceReference stepOfferUI;  // this step's own card
};

struct OfferVisualContent {
    std::string title, titleXParam, info;  // the key of a text, its X, and another key
    SceneObjectResourceReference popupPrefabReference, storePrefabReference, sliderPagePrefab;
    List<std::string> sprites;  // addresses
    std::string storeBackground;

    std::string Title() const;
    std::string Info() const;
    Ref<SceneObject> StorePrefab() const { return storePrefabReference.GetObject(); }
    Ref<SceneObject> SliderPagePrefab() const { return sliderPagePrefab.GetObject(); }
};

struct OfferPopupShowSettings {
    bool showAsPopup = false;
    int maximumShowCount = 0;
    int maximumShowCountEachSession = 0;
    float minSecondsBetweenShows = 0;
};

struct OfferDurationSettings {
    bool useDuration = false;
    float durationInSeconds = 0;
    DateTime endTime;  // without a duration

    DateTime EndTime() const;  // of a run that begins now
    std::string ToText() const;
};

class OfferBase : public Object {
public:
    std::string name;               // by which triggers and saves know it
    bool showIfNoBuyLimit = false;  // it is still shown when it is sold out
    int buyLimit = 0;               // over all runs
    int buyLimitSingleRun = 0;
    OfferPopupShowSettings offerPopupShowSettings;
    StoreCategory storeCategory = StoreCategory::DEALS;
    int importance = 0;  // the highest comes first
    OfferDurationSettings offerDurationSettings;
    OfferVisualContent offerVisualContent;

    virtual Ref<Currency> Price() const = 0;
    virtual List<Ref<Reward_Base>> Rewards() const = 0;
};

class SingleContentOffer : public OfferBase {
public:
    OfferContent offerCont;

    Ref<Currency> Price() const override { return offerCont.price; }
    List<Ref<Reward_Base>> Rewards() const override { return offerCont.rewards; }
};

// Bought step by step.
class MultiContentOffer : public OfferBase {
public:
    List<MultiOfferContent> offerContents;

    Ref<Currency> Price() const override { return offerContents[0].price; }
    List<Ref<Reward_Base>> Rewards() const override;  // of all steps
};

class OfferSettings_SO : public DataAsset {
public:
    List<Ref<OfferBase>> offerList;
    List<Ref<OfferTriggerBase>> OfferTriggers;

    Ref<OfferBase> Find(std::string_view offerName) const;  // empty when there is none
};
