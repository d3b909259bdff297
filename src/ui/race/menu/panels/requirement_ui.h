// What a race demands of the player's car, and whether the active one has it.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/race/menu/race_category_ui_component.h"

class CarDatabase_SO;
class Graphic;
class Label;
class Picture;
class Requirement_Base;
class Sprite;

class RequirementDetailUI : public Component {
public:
    Ref<Label> text;
    Ref<Picture> checkImage;
    Ref<Sprite> checkedSprite;     // of one that is not met
    Ref<Sprite> notCheckedSprite;  // of one that is
    Ref<Graphic> bgImage;
    Color litBlackColor;                   // the text of one that is not met
    Color litYellowColor, dimYellowColor;  // the ground: met, not met

    void Init(const Ref<Requirement_Base>& requirement);  // none hides it
    void ShowPanel(bool shown) { object->SetActive(shown); }
};

class RequirementUI : public PanelElementBase {
public:
    List<Ref<RequirementDetailUI>> requirementDetailUis;
    Ref<SceneObject> orText;  // is seen when one of them is enough

    void Init(Ref<Race_SO_Base> shown) { race = std::move(shown); }
    void ShowPanel(bool shown) override;

private:
    Ref<Race_SO_Base> race;
};

// Shows the requirements for as long as they keep the player out of the race.
class UnmetRequirementsUI : public RaceCategoryUIComponent {
public:
    Ref<RequirementUI> requirementUI;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Show(Ref<CarDatabase_SO> car);

    Subscriptions subscriptions{this};
};
