#pragma once

#include "race/core/race_continue.h"
#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/race/pause/continue_glow.h"

class Button;
class CanvasGroup;
class DeliveryHudTheme_SO;
class Label;
class LocalizedText;
class RectTransform;
class ResumeCountdownUI;
class ScreenEdgeFadeGraphic;
class SpendRewardedButton;
class SpriteUIAddressedAtlas;
class Tween;

// Offers to go on with a race that is about to be lost, for a video. Where that is not allowed, it only tells why the race ends,
// and closes by itself. However it goes, it leaves its request answered.
class RaceContinuePopUp : public PopUpOf<RaceContinueRequest>, public IUpdateInit {
public:
    Ref<ScreenEdgeFadeGraphic> edgeFade;
    Ref<SceneObject> dimmer, contentRoot;
    Ref<SpriteUIAddressedAtlas> icon;
    Ref<DeliveryHudTheme_SO> deliveryHudTheme;
    Ref<LocalizedText> titleLocalize;
    Ref<SpendRewardedButton> continueButton;
    Ref<Button> giveUpButton;
    Ref<CanvasGroup> giveUpGroup;
    Ref<SceneObject> bonusRoot, bonusTimeIcon, bustBarRoot;
    Ref<Label> bonusText;
    Ref<RectTransform> bustFill, bustRemoved;  // what stays of the meter, and what a continue takes away
    float bustRemoveDuration = 0.4f;           // s
    Ref<ResumeCountdownUI> countdown;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    std::string AnalyticName() const;
    void LogAdsFlow(const std::string& state, const std::string& reason = {}) const;
    void Apply();
    void ShowOffer(bool show);
    void SetIcon();
    std::string BonusText() const;
    void SetBustBar(float capture, float ratio);
    void ShowGiveUp();
    bool IsOpen() const;  // the player has not answered yet
    void OnRewardGranted();
    void OnGiveUp();
    void StartCountdown();
    void OnCountdownFinished();

    Ref<RaceContinueRequest> request;
    ContinueGlow glow;
    float elapsed = 0;  // s
    bool isGranted = false, isCountingDown = false;
    Ref<Tween> bustTween;
};
