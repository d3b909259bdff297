/*
 * Declares a short-lived builder: it is constructed for one index of a series plan, and Make, its
 * only public step, combines the private parts into the race.
 */
#pragma once

#include "career/catalogue/race.h"
#include "career/plan/career_plan.h"

class TimeTrialObjective;

// Makes one race of the career from its kind and its place.
class RaceMaker {
public:
    RaceMaker(const CareerPlan& career, const SeriesPlan& plan, Ref<ChapterRaceCategoryListHolder_SO> series, int index);
    Ref<Race_SO_Base> Make() const;

private:
    bool IsStory() const { return !series->IsOptional(); }
    // The opening race of the career, which has a fixed rival and a fixed car.
    bool IsVeryFirst() const { return IsStory() && chapterIndex == 0 && index == 0; }
    float Progress() const;
    float ExpectedPoints() const;

    Ref<Race_SO_Base> NewRace() const;
    Ref<Track_SO> Track() const;
    TrafficDensity Traffic() const;
    GameModeHolder Rules() const;
    Ref<TimeTrialObjective> InTime() const;
    Ref<ObjectiveBase> TimeLimit() const;
    Ref<ObjectiveBase> TrapTarget() const;
    Ref<ObjectiveBase> Delivery(DeliverySubType subType, const Ref<CarDatabase_SO>& car = {}) const;
    List<Ref<AICarHolder>> Rivals(GameMode mode) const;
    Ref<CarDatabase_SO> StoryRivalCar() const;
    Ref<Driver_SO> FirstRival() const;
    Ref<Boss_Driver_SO> Boss() const;
    RequirementAndLogicalOperator Requirements() const;
    List<Ref<PotentialReward>> Rewards() const;

    // Both plans are held by reference and must outlive the maker.
    const CareerPlan& career;
    const SeriesPlan& plan;
    Ref<ChapterRaceCategoryListHolder_SO> series;
    int index;
    RaceKind kind;
    // Must stay above chapter and referenceCar, since fields are initialised in the order of their
    // declaration.
    int chapterIndex;
    const ChapterPlan& chapter;
    Ref<CarDatabase_SO> referenceCar;
};
