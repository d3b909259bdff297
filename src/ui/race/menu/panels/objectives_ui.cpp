/*
 * Binds a race's objectives, star state and prizes to a row of bars. Init passes the series and
 * race to the base class, then lets source choose the filler: the main one puts all objectives
 * into the first bar, the mastery one gives each tier a bar of its own. Both build their context
 * through ContextFor and return a count, by which Init shows or hides the surrounding contents.
 */
#include "ui/race/menu/panels/objectives_ui.h"

#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "foundation/currency/currency.h"

DESCRIBE_ENUM(BeforeRaceObjectivesUI::ObjectiveSource, MainObjectives, MasteryTiers);
DESCRIBE(BeforeRaceObjectiveLineUI) {}
DESCRIBE(BeforeRaceObjectivesUI) {
    FIELD(source);
    FIELD(bars);
    FIELD(objectiveContentsToHide);
}

void BeforeRaceObjectivesUI::Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) {
    RaceCategoryUIComponent::Init(std::move(series), std::move(shown));
    const int count = source == ObjectiveSource::MasteryTiers ? FillMasteryBars() : FillMainBar();
    for (const auto& content : objectiveContentsToHide) content->SetActive(count > 0);
}

bool BeforeRaceObjectivesUI::WasEarnedBefore(int starIndex) const {
    if (!race) return false;
    // An override of 0 is a real mask with no stars in it; only a negative one falls back to the
    // race's own record.
    return EarnedStarsMaskOverride >= 0 ? EarnedStarsMaskOverride & MasteryStars::StarBit(starIndex) : race->HasStar(starIndex);
}

ObjectiveBarContext BeforeRaceObjectivesUI::ContextFor(int starIndex) const {
    return {.Race = race,
            .HasStars = raceCategoryListHolderSo && raceCategoryListHolderSo->starMode != RaceStarMode::None,
            .IsAlreadyEarned = WasEarnedBefore(starIndex),
            .ShowResultIcons = ShowResultIcons,
            .IsFinalResult = ShowResultIcons};
}

int BeforeRaceObjectivesUI::FillMainBar() {
    // Without bars the count is 0, so Init hides the contents even if the race has objectives.
    if (bars.empty()) return 0;
    const List<Ref<ObjectiveBase>> objectives = race ? race->Objectives() : List<Ref<ObjectiveBase>>();
    ObjectiveBarContext context = ContextFor(0);
    if (const auto& series = raceCategoryListHolderSo; series && race) {
        // Drops the fraction before formatting: 1250.7 becomes 1250.
        const float cash = std::trunc(series->GetCashRewardValue(race->raceIndex, series->carClass, true));
        context.reward0 = CurrencyStringConverter::ToCurrencyWithIcon(cash, LocalCurrencyType::CASH);
        if (const int subscribers = race->SubscriberReward(); subscribers > 0)
            context.reward1 = CurrencyStringConverter::ToCurrencyWithIcon(subscribers, LocalCurrencyType::SUBSCRIBER);
    }
    // The other bars are bound as well, to an empty list, so that they do not keep an earlier
    // race's objectives.
    for (int i = 0; i < bars.Count(); ++i) bars[i]->Bind(i == 0 ? objectives : List<Ref<ObjectiveBase>>(), context);
    return objectives.Count();
}

int BeforeRaceObjectivesUI::FillMasteryBars() {
    const bool hasTiers = race && raceCategoryListHolderSo && raceCategoryListHolderSo->starMode == RaceStarMode::Mastery;
    const int count = hasTiers ? race->masteryTiers.Count() : 0;
    for (int tier = 0; tier < bars.Count(); ++tier) {
        ObjectiveBarContext context = ContextFor(tier + 1);  // star 0 is the win
        List<Ref<ObjectiveBase>> objectives;
        // With 3 bars and 2 tiers, bars 0 and 1 take stars 1 and 2, and bar 2 is bound to an empty
        // list. Tiers beyond the last bar are not shown but still count in the result.
        if (tier < count) {
            const MasteryTier& own = race->masteryTiers[tier];
            // A tier whose objective is not valid still gets its reward text.
            if (own.IsValid()) objectives.push_back(own.objective);
            context.reward0 = CurrencyStringConverter::ToCurrencyWithIcon(race->GetMasteryRewardAmount(tier), own.rewardCurrency);
        }
        bars[tier]->Bind(objectives, std::move(context));
    }
    return count;
}
