#pragma once

#include "foundation/init/mono_init.h"
#include "foundation/sounds/audio_player_ui.h"

class Button;
class Label;
class RewardBaseUI;
struct RewardPopupSettings;
class ScrollView;
class ShowPackRewardsPopup;
class Tween;
class TweenAnimationBase;

// Reveals the cards of the rewards' pop-up from the last to the first, after their pack has burst if there is one. It runs
// while the game stands still.
class RewardAnimationController : public ElementClassBase {
public:
    Ref<ScrollView> scrollRect;
    Ref<Button> packClickButton;  // over the whole screen: it opens the pack, and then hurries the cards
    Ref<Label> rewardsText;
    Ref<TweenAnimationBase> rewardedAnimation;  // comes in after the last card

    Ref<SceneObject> pack, packHolder;
    List<Ref<SceneObject>> packBeforeClickAnims, packAfterClickAnims;
    Ref<Transform> backAnim;

    void Init(const Ref<ShowPackRewardsPopup>& popUp, bool showPack, const RewardPopupSettings& settings);
    void OnDisableInit() override;

private:
    float AnimDuration() const { return isSkipClicked ? 0.05f : 0.25f; }  // s
    void OnClick();
    void OnPackClick();
    void ShowPack(bool show);
    Routine OpenPack();
    void HideAll();
    Routine RevealCards();
    void ShowCard(const RewardBaseUI& card, float seconds);

    Ref<ShowPackRewardsPopup> showPackRewardsPopup;
    Ref<Tween> lastTween;
    UiSfxHandle electricPackSound;
    bool skipPackAnim = false, isPackClosed = false, isSkipClicked = false;
};
