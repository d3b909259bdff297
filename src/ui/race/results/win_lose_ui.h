#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class BeforeRaceCombatantsUI;
class BeforeRaceObjectivesUI;
class Button;
class Graphic;
class Label;
class LocalizedText;
class RaceSelectionBottomPanelUI;
class Race_SO_Base;
class RewardedGameOverController;
class Sprite;
class SpriteUIAddressedAtlas;
class TextNumberAnimator;

// The panel of the results: won or lost, against whom, which objectives, how much cash, and what can be done next.
class WinLoseUI_Base : public ElementBaseUpdate {
public:
    struct WinLoseVisuals {
        std::string titleTerm;
        Color titleColor, accentColor;
        Ref<Sprite> titleBgSprite;
        List<Ref<SceneObject>> stateOnlyObjects;
    };
    WinLoseVisuals winVisuals, loseVisuals;
    Ref<LocalizedText> titleLocalize;
    List<Ref<Label>> titleTexts;
    Ref<Graphic> titleBgImage;
    List<Ref<Graphic>> accentImages;
    Ref<SpriteUIAddressedAtlas> backgroundImageSpriteUIAddressedAtlas, citySpriteUIAddressedAtlas;

    Ref<BeforeRaceObjectivesUI> mainObjectivesUI, masteryObjectivesUI;
    Ref<BeforeRaceCombatantsUI> combatantsUI;
    Ref<RaceSelectionBottomPanelUI> bottomPanelUI;
    Ref<TextNumberAnimator> rewardText;
    Ref<LocalizedText> finishTimeText;  // its X are the seconds of a race that is won
    Ref<Button> allRewardsDetailButton;
    Ref<RewardedGameOverController> rewardedGameOverControllerSpin, rewardedGameOverController;
    Ref<SceneObject> restartButtonGO, masteryRestartButtonGO;  // after a loss; after a win that has left stars

    void Init(bool success);  // before it is enabled
    bool IsBackgroundShown() const;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void SelectRewardedController();
    bool IsSpinDue() const;  // counts the race
    void ApplyVisuals();
    void DealWithObjectives();
    void ShowFinishTime();
    void SetRewards();
    void SetRightBottomButtons();
    void OnGameOverSnapshotsTaken();

    Ref<Race_SO_Base> raceSO;
    bool isWin = false;
    Ref<RewardedGameOverController> activeRewardedGameOverController;
    List<Ref<ElementBaseUpdate>> enabledParts;
    Subscriptions subscriptions{this};
};
