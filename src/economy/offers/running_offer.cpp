/*
 * Makes runs of offers, ties each to its definition, and works out how often it may still be shown
 * or bought and where it stands among the others. Create picks the kind that fits the definition
 * and ends with Link; a run read from a save has no Offer until Link is called, so Link must come
 * before limits, prices or scores. Counts that outlive a run are kept under the offer's name in
 * the store variables, popup counts in the run itself. Stepped offers are bought through their
 * steps, which move the parent on and at the last one buy the whole.
 */
#include "economy/offers/running_offer.h"

#include "cars/catalogue/car_database.h"
#include "economy/rewards/card_rewards.h"
#include "economy/store/store_variables.h"
#include "foundation/time/unbiased_timer.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE_ENUM(OfferType, SingleContent, MultiContent);
// The short names are the keys in the save: after changing one, what was stored under the old key
// is no longer found.
DESCRIBE(OfferSaveVariables) {
    FIELD(BuyCountTotal).Saved("bc");
    FIELD(BuyCountCurrentRun).Saved("bcs");
    FIELD(StoreShowCount).Saved("shc");
    FIELD(CurrentRunVariables).Saved("crv");
    FIELD(AllTimeVariables).Saved("atv");
}
DESCRIBE(RunningOfferPopupShowData) {
    FIELD(LastShow).Saved("ls");
    FIELD(TotalShowCount).Saved("sc");
}
DESCRIBE(RunningOfferBase) {
    // Written in every case, since reading needs it to choose the class to build.
    Property("OfferType", &Self::OfferType).Saved("l").AlwaysSaved();
    FIELD(OfferName).Saved("on");
    FIELD(EndTime).Saved("et");
    FIELD(PopupShowData).Saved("psd");
    FIELD(Offer);
}
DESCRIBE(SingleContentRunningOffer) {}
DESCRIBE(RunningOfferStepOffer) {
    Contract();
    FIELD(Step);
    FIELD(Parent);
}
DESCRIBE(MultiContentRunningOffer) {
    FIELD(RunningOfferStepOffers).Saved("roso").ReplaceOnRead();
    // The player's progress rests on this index, because Link builds the step objects anew.
    FIELD(CurrentStep).Saved("in");
}
// The numbers have to match the values of OfferType: 0 is SingleContent, 1 is MultiContent.
[[maybe_unused]] static const Kinds& runningOfferKinds =
    Kinds::Of<RunningOfferBase>().By({"l"}).Add<SingleContentRunningOffer>({0}).Add<MultiContentRunningOffer>({1});

namespace {

// The player may get a car elsewhere while its offer runs, and a second one gives him nothing.
bool IsNothingButOwnedCars(const List<Ref<Reward_Base>>& rewards) {
    // all_of holds for an empty list, so without the first test an offer with no rewards would
    // count as owned.
    return !rewards.empty() && std::ranges::all_of(rewards, [](const Ref<Reward_Base>& reward) {
        const auto single = reward.As<CardReward>();
        const auto car = single ? single->card.As<CarCard>() : nullptr;
        return car && car->cardObject->IsUnlocked();
    });
}

void ReportShown(const RunningOfferBase& offer, const std::string& place) {
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogOfferShow(offer.OfferName, place);
}

// The name is passed apart from the offer because a step reports its own, while the show counts
// come from the whole run.
void ReportBought(const RunningOfferBase& offer, const std::string& name, const std::string& place) {
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    if (auto analytics = AnalyticsManager::Instance())
        analytics->LogOfferPurchased(name, place, offer.PopupShowData.TotalShowCount, offer.OfferSaveVariables()->StoreShowCount);
}

}  // namespace

// Clears only what belongs to one run; the totals, the store shows and AllTimeVariables go on.
void OfferSaveVariables::OnNewRun() {
    BuyCountCurrentRun = 0;
    CurrentRunVariables = Json::Object();
}

Ref<RunningOfferBase> RunningOfferBase::Create(const Ref<OfferBase>& offer, DateTime endTime) {
    Ref<RunningOfferBase> run = New<SingleContentRunningOffer>();
    if (offer.As<MultiContentOffer>()) run = New<MultiContentRunningOffer>();
    run->OfferName = offer->name;
    run->EndTime = UnbiasedTimerObject::CreateTimerObject("OET_" + offer->name, endTime);
    run->Link(offer);
    return run;
}

// Offer is set before the kinds are compared, so after false it still points to the definition
// that did not fit.
bool RunningOfferBase::Link(const Ref<OfferBase>& offer) {
    Offer = offer;
    const bool hasSteps = static_cast<bool>(offer.As<MultiContentOffer>());
    return offer && hasSteps == (OfferType() == ::OfferType::MultiContent);
}

Ref<OfferSaveVariables> RunningOfferBase::OfferSaveVariables() const {
    return StoreVariables_SO::Instance()->OfferSaveVariables.At(OfferName);
}

int RunningOfferBase::BuyLeft() const {
    if (IsNothingButOwnedCars(Rewards())) return 0;
    const auto counts = OfferSaveVariables();
    // The tighter limit decides: with 5 in total and 3 bought, but 1 a run and none bought in this
    // one, min(2, 1) leaves 1.
    return std::min(Offer->buyLimit - counts->BuyCountTotal, Offer->buyLimitSingleRun - counts->BuyCountCurrentRun);
}

bool RunningOfferBase::IsOfferShowable() const { return Offer->showIfNoBuyLimit || BuyLeft() > 0; }

bool RunningOfferBase::IsPopupShowable() const {
    const OfferPopupShowSettings& rules = Offer->offerPopupShowSettings;
    const double sinceLast = (OnlineTime::Instance().Now() - PopupShowData.LastShow).TotalSeconds();
    return rules.showAsPopup && IsOfferShowable() && PopupShowData.CurrentSessionShowCounter < rules.maximumShowCountEachSession &&
           PopupShowData.TotalShowCount < rules.maximumShowCount && sinceLast >= rules.minSecondsBetweenShows &&
           Price()->IsCurrencyAvailable();
}

void RunningOfferBase::OnPopupShow(const std::string& place) {
    PopupShowData.LastShow = OnlineTime::Instance().Now();
    ++PopupShowData.TotalShowCount;
    ++PopupShowData.CurrentSessionShowCounter;
    ReportShown(*this, place);
}

void RunningOfferBase::OnStoreShow(const std::string& place) {
    ++OfferSaveVariables()->StoreShowCount;
    ReportShown(*this, place);
}

// The counts go up before OnBuyEvent, so that its listeners find BuyLeft already lowered.
void RunningOfferBase::OnBuyInternal(const std::string& place) {
    ++OfferSaveVariables()->BuyCountTotal;
    ++OfferSaveVariables()->BuyCountCurrentRun;
    ReportBought(*this, OfferName, place);
    OnBuyEvent();
}

int RunningOfferBase::Score() const {
    const double hoursLeft = EndTime->RemainingTimeSpan().TotalHours();
    // The time bonuses add up: with 5 hours left all three apply, 17500 together. If it was also
    // never shown as a popup, that makes 100000 + 17500 + 1000 + importance.
    const std::pair<bool, int> parts[]{{PopupShowData.TotalShowCount == 0, 100000},
                                       {hoursLeft < 6, 10000},
                                       {hoursLeft < 12, 5000},
                                       {hoursLeft < 24, 2500},
                                       {PopupShowData.CurrentSessionShowCounter == 0, 1000},
                                       {hoursLeft > 7 * 24, -1000}};
    int score = Offer->importance;
    for (const auto& [applies, points] : parts) score += applies ? points : 0;
    return score;
}

List<Ref<RunningOfferBase>> RunningOfferBase::GetOrdered(List<Ref<RunningOfferBase>> offers) {
    std::map<Ref<RunningOfferBase>, int> scores;  // taken once: they go by the clock
    for (const auto& offer : offers) scores[offer] = offer->Score();
    // The sort keeps the order of equals, so after this reversal offers with the same score come
    // out with the later one of the input first.
    std::ranges::reverse(offers);
    std::ranges::stable_sort(offers, std::greater(), [&](const auto& offer) { return scores[offer]; });
    return offers;
}

// --- step by step ---

bool MultiContentRunningOffer::Link(const Ref<OfferBase>& offer) {
    // A definition of the wrong kind stops here and leaves the steps as they were.
    if (!RunningOfferBase::Link(offer)) return false;
    RunningOfferStepOffers.clear();
    for (int i = 0; i < offer.As<MultiContentOffer>()->offerContents.Count(); ++i) {
        const auto& step = RunningOfferStepOffers.emplace_back(New<RunningOfferStepOffer>());
        step->Step = i;
        step->Parent = this;
    }
    // The definition may have fewer steps than when the index was saved: an index of 4 with 3
    // steps starts over at 0.
    if (CurrentStep < 0 || CurrentStep >= RunningOfferStepOffers.Count()) CurrentStep = 0;
    return true;
}

int RunningOfferStepOffer::CurrentStep() const { return Parent->CurrentStep; }
int RunningOfferStepOffer::StepCount() const { return Parent->RunningOfferStepOffers.Count(); }
Ref<MultiContentOffer> RunningOfferStepOffer::Offer() const { return Parent->Offer.As<MultiContentOffer>(); }

// With three steps, CurrentStep goes 0, 1, 2 and back to 0, and only the third purchase reaches
// Parent->OnBuy. The report has to precede the move, as its name is built from the index, such as
// "name_0".
void RunningOfferStepOffer::OnBuyInternal(const std::string& place) {
    OnBuyEvent();
    ReportBought(*Parent, Format("{0}_{1}", Parent->OfferName, Parent->CurrentStep), place);
    Parent->CurrentStep = IsLastStep() ? 0 : Parent->CurrentStep + 1;
    if (IsLastStep()) Parent->OnBuy(place);
    // Comes last, so that listeners see the step that is now active.
    Parent->OnBuyChildStepOffer();
}
