/*
 * Shows a race's car requirements, marked as met or not, while the player's car is kept out by
 * them. UnmetRequirementsUI hands the race over when it is enabled, then shows or hides the panel
 * for the current car and again on each car change. RequirementUI fills its rows whenever it is
 * shown, so their marks follow the car.
 */
#include "ui/race/menu/panels/requirement_ui.h"

#include "career/catalogue/race.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/events/car_system.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(RequirementDetailUI) {
    FIELD(text);
    FIELD(checkImage);
    FIELD(checkedSprite);
    FIELD(notCheckedSprite);
    FIELD(bgImage);
    FIELD(litBlackColor);
    FIELD(litYellowColor);
    FIELD(dimYellowColor);
}
DESCRIBE(RequirementUI) {
    FIELD(requirementDetailUis);
    FIELD(orText);
}
DESCRIBE(UnmetRequirementsUI) { FIELD(requirementUI); }

void RequirementDetailUI::Init(const Ref<Requirement_Base>& requirement) {
    ShowPanel(static_cast<bool>(requirement));
    if (!requirement) return;
    // Any state other than CurrentCarMeets is drawn as not met.
    const bool met = requirement->IsRequirementMet() == RequirementMetState::CurrentCarMeets;
    text->SetText(requirement->LocalizedUITextForRequirement());
    // The alpha is forced to 1, so the text is opaque whatever alpha the colour was given.
    text->SetColor(met ? Color::White() : litBlackColor.WithAlpha(1));
    checkImage->SetSprite(met ? notCheckedSprite : checkedSprite);
    checkImage->SetColor(Color::White());
    bgImage->SetColor(met ? litYellowColor : dimYellowColor);
}

void RequirementUI::ShowPanel(bool shown) {
    PanelElementBase::ShowPanel(shown);
    if (!shown || !race) return;
    const List<Ref<Requirement_Base>>& all = race->requirements.requirementList;
    // Rows beyond the list get no requirement and hide themselves; with 3 rows and 1 requirement,
    // rows 1 and 2 vanish. Requirements beyond the last row are not shown.
    for (int i = 0; i < requirementDetailUis.Count(); ++i) requirementDetailUis[i]->Init(i < all.Count() ? all[i] : nullptr);
    orText->SetActive(race->requirements.orOperator);
}

void UnmetRequirementsUI::OnEnableInit() {
    RaceCategoryUIComponent::OnEnableInit();
    // Must come before Show, since the panel fills its rows from the race stored here.
    requirementUI->Init(race);
    Show(RaceSelection::CarFor(race));
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnActiveCarChangedForRace, Bind<&UnmetRequirementsUI::Show>(this));
}

void UnmetRequirementsUI::OnDisableInit() {
    RaceCategoryUIComponent::OnDisableInit();
    subscriptions.Clear();
}

void UnmetRequirementsUI::Show(Ref<CarDatabase_SO> car) { requirementUI->ShowPanel(race && !RaceSelection::Allows(race, car)); }
