/*
 * Describes the fields of the authored offer types under their names and holds the few methods
 * that work something out from them. The texts go through the localization helper, the end time is
 * fixed or counted from now, and the rewards of a stepped offer are gathered into one list.
 * Triggers and saved runs refer to an offer by name, which Find turns back into the object.
 */
#include "economy/offers/offer.h"

#include "economy/offers/offer_triggers.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/reward.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/time/online_time.h"

DESCRIBE(OfferContent) {
    FIELD(rewards);
    FIELD(price);
}
DESCRIBE(MultiOfferContent) {
    FIELD(overrideStepOfferUI);
    FIELD(stepOfferUI);
}
DESCRIBE(OfferVisualContent) {
    FIELD(title);
    FIELD(titleXParam);
    FIELD(info);
    FIELD(popupPrefabReference);
    FIELD(storePrefabReference);
    FIELD(sliderPagePrefab);
    FIELD(sprites);
    FIELD(storeBackground);
}
DESCRIBE(OfferPopupShowSettings) {
    FIELD(showAsPopup);
    FIELD(maximumShowCount);
    FIELD(maximumShowCountEachSession);
    FIELD(minSecondsBetweenShows);
}
DESCRIBE(OfferDurationSettings) {
    FIELD(useDuration);
    FIELD(durationInSeconds);
    FIELD(endTime);
}
DESCRIBE(OfferBase) {
    FIELD(name);
    FIELD(showIfNoBuyLimit);
    FIELD(buyLimit);
    FIELD(buyLimitSingleRun);
    FIELD(offerPopupShowSettings);
    FIELD(storeCategory);
    FIELD(importance);
    FIELD(offerDurationSettings);
    FIELD(offerVisualContent);
}
DESCRIBE(SingleContentOffer) { FIELD(offerCont); }
DESCRIBE(MultiContentOffer) { FIELD(offerContents); }
DESCRIBE(OfferSettings_SO) {
    FIELD(offerList);
    FIELD(OfferTriggers);
}

// The title's translation is given titleXParam as the value of X; the info text takes no
// parameter.
std::string OfferVisualContent::Title() const { return LocalizationHelper::GetTranslation(title, {{"X", titleXParam}}); }
std::string OfferVisualContent::Info() const { return LocalizationHelper::GetTranslation(info); }

DateTime OfferDurationSettings::EndTime() const {
    // With a duration each call gives a later answer, so a run has to ask once and keep the
    // result: 3600 asked at 12:00 means 13:00. A fixed end may already lie in the past, which
    // OfferRunner checks before it starts a run.
    return useDuration ? OnlineTime::Instance().Now().AddSeconds(durationInSeconds) : endTime;
}

std::string OfferDurationSettings::ToText() const {
    const std::string detail = useDuration ? Format("Seconds: {0}", durationInSeconds) : Format("EndTime: {0}", endTime);
    return Format("Duration: {0}|{1}", useDuration, detail);
}

List<Ref<Reward_Base>> MultiContentOffer::Rewards() const {
    List<Ref<Reward_Base>> all;
    // Steps keep their order and equal rewards are not merged.
    for (const MultiOfferContent& step : offerContents) all.insert(all.end(), step.rewards.begin(), step.rewards.end());
    return all;
}

Ref<OfferBase> OfferSettings_SO::Find(std::string_view offerName) const {
    // The first match wins, so a second offer of the same name is not reached. Entries are
    // dereferenced unchecked, so the list must hold no empty ones.
    for (const auto& offer : offerList)
        if (offer->name == offerName) return offer;
    return {};
}
