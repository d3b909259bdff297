// What a race asks for, with the stars that are earned and the prizes at stake.
#pragma once

#include "ui/framework/displays/objective_bar_ui.h"
#include "ui/race/menu/race_category_ui_component.h"

class BeforeRaceObjectiveLineUI : public ObjectiveLineUI_Base {};

class BeforeRaceObjectivesUI : public RaceCategoryUIComponent {
public:
    enum class ObjectiveSource { MainObjectives, MasteryTiers };

    ObjectiveSource source = ObjectiveSource::MainObjectives;
    List<Ref<ObjectiveBarUI>> bars;                  // the first has the main objectives; or one for each tier
    List<Ref<SceneObject>> objectiveContentsToHide;  // while there is nothing to show

    // For the results; set before Init.
    bool ShowResultIcons = false;
    int EarnedStarsMaskOverride = -1;  // in place of the stars that the race has; -1: none

    void Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) override;

private:
    int FillMainBar();
    int FillMasteryBars();
    ObjectiveBarContext ContextFor(int starIndex) const;
    bool WasEarnedBefore(int starIndex) const;
};
