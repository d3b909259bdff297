/*
 * Leads one continue request from the offer to its answer. FirstInit takes the request, each
 * enabling lays the offer out afresh, and UpdateInit drives the glow, the late give-up button and
 * the automatic end. A granted reward is applied at once, but the race resumes only after the bust
 * bar has shrunk, if there is one, and the countdown has run. Giving up declines the request and
 * hides the pop-up. Disabling stops whatever still runs and closes the request.
 */
#include "ui/race/pause/race_continue_pop_up.h"

#include "career/constants/race_rules.h"
#include "engine/tween/tween.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/rect_transform.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/sounds/audio_player_ui.h"
#include "foundation/types/economy.h"
#include "race/objectives/delivery_objective.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/buttons/spend_currency_button.h"
#include "ui/framework/effects/screen_edge_fade_graphic.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/texts/percent_text.h"
#include "ui/race/hud/modes/delivery_hud.h"
#include "ui/race/hud/played_race.h"
#include "ui/race/pause/resume_countdown_ui.h"

DESCRIBE(RaceContinuePopUp) {
    FIELD(edgeFade);
    FIELD(dimmer);
    FIELD(contentRoot);
    FIELD(icon);
    FIELD(deliveryHudTheme).MayBeEmpty();
    FIELD(titleLocalize);
    FIELD(continueButton);
    FIELD(giveUpButton);
    FIELD(giveUpGroup);
    FIELD(bonusRoot);
    FIELD(bonusTimeIcon);
    FIELD(bustBarRoot);
    FIELD(bonusText);
    FIELD(bustFill);
    FIELD(bustRemoved);
    FIELD(bustRemoveDuration);
    FIELD(countdown);
}

void RaceContinuePopUp::FirstInit() {
    // Must be set before the button is: AnalyticName reads the reason from it, and would report a
    // time-up without it.
    request = Data();
    continueButton->Init([self = Ref<RaceContinuePopUp>(this)] {
        // The pop-up may be gone by the time the reward arrives, so the handler tests its
        // reference first.
        if (self) self->OnRewardGranted();
    }, {.AnalyticItem = AnalyticItem{AnalyticItemType::race_end, AnalyticName()}});
    PopUpBase::FirstInit();
}

void RaceContinuePopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    giveUpButton->OnClick += Bind<&RaceContinuePopUp::OnGiveUp>(this);
    Apply();
}

void RaceContinuePopUp::OnDisableInit() {
    PopUpBase::OnDisableInit();
    giveUpButton->OnClick -= Bind<&RaceContinuePopUp::OnGiveUp>(this);
    // Stops the shrinking bar and the countdown, whose ends would otherwise start the countdown or
    // resume the race from a pop-up that is closed.
    if (bustTween) bustTween->Kill();
    countdown->Kill();
    icon->ReleaseAddressed();
    // Reached on each disabling, also after Decline, Resume or an earlier Close, so that a pop-up
    // hidden from outside does not leave the race waiting.
    if (request) request->Close();
}

std::string RaceContinuePopUp::AnalyticName() const {
    // Without a request, the name is that of a time-up.
    switch (request ? request->Reason : RaceContinueReason::TimeUp) {
        case RaceContinueReason::Busted: return "race_continue_busted";
        case RaceContinueReason::ConditionFailed: return "race_continue_condition";
        default: return "race_continue_time_up";
    }
}

void RaceContinuePopUp::LogAdsFlow(const std::string& state, const std::string& reason) const {
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogAdsFlow(AnalyticName(), "rewarded", state, reason);
}

void RaceContinuePopUp::Apply() {
    elapsed = 0;
    isCountingDown = false;
    // Switching the object off also kills a countdown that still runs in it, through its
    // OnDisable.
    countdown->object->SetActive(false);
    ShowOffer(true);
    // Without a request the pop-up keeps its default look, and UpdateInit does nothing either.
    if (!request) return;

    const RaceContinueOffer& offer = *request->Offer;
    const bool busted = request->Reason == RaceContinueReason::Busted;
    // The reason tells apart an offer that has a video but may not be used now, "limit", from one
    // that has none, "disabled".
    if (!request->CanContinue) LogAdsFlow("offer_blocked", offer.showRewarded ? "limit" : "disabled");
    SetIcon();
    titleLocalize->SetTerm(offer.titleTerm);
    continueButton->object->SetActive(request->CanContinue);
    continueButton->SetInteractable(true);
    // With elapsed at 0 this hides the button, unless the delay is 0; UpdateInit brings it in
    // later.
    ShowGiveUp();
    bonusRoot->SetActive(request->CanContinue && offer.showBonusText);
    // OnRewardGranted looks at whether this bar is active to decide if it must shrink before the
    // countdown.
    bustBarRoot->SetActive(busted);
    bonusTimeIcon->SetActive(!busted);
    bonusText->SetText(BonusText());
    if (busted) SetBustBar(request->BustCaptureNormalized, offer.bustReduceRatio);
    glow.Begin(*edgeFade, offer);
}

void RaceContinuePopUp::ShowOffer(bool show) {
    for (SceneObject* part : {contentRoot.Get(), dimmer.Get(), edgeFade->object}) part->SetActive(show);
}

void RaceContinuePopUp::SetIcon() {
    const bool isAboutCargo = request->Reason == RaceContinueReason::ConditionFailed && deliveryHudTheme;
    const Ref<DeliveryObjective> delivery = isAboutCargo ? PlayedObjective<DeliveryObjective>() : nullptr;
    const DeliveryHudTheme_SO::Entry* states = delivery ? deliveryHudTheme->Get(delivery->subType) : nullptr;
    // A failed delivery shows the last of the sprites for the cargo's condition. Without a theme,
    // a delivery or sprites it falls back to the offer's icon, and if that is empty too, the icon
    // stays as it is.
    if (states && !states->conditionStateSprites.empty()) icon->Init(states->conditionStateSprites.back());
    else if (!request->Offer->icon.empty()) icon->Init(request->Offer->icon);
}

std::string RaceContinuePopUp::BonusText() const {
    const RaceContinueOffer& offer = *request->Offer;
    // 14.6 bonus seconds read "+15s"; a bust ratio of 0.3 is shown as 30 percent with a minus.
    if (request->Reason == RaceContinueReason::TimeUp) return Format("+{0}s", RoundToInt(offer.bonusSeconds));
    if (request->Reason == RaceContinueReason::Busted) return "-" + PercentText(RoundToInt(offer.bustReduceRatio * 100));
    const Ref<DeliveryObjective> delivery = PlayedObjective<DeliveryObjective>();
    // Shows what is gained, not what is reached: from 0.2 to 0.6 is 40 percent. Without a delivery
    // it is 0.
    const float restored = delivery ? delivery->RestoredCondition(offer.restoreCrashes) - delivery->currentCondition : 0;
    return "+" + PercentText(RoundToInt(restored * 100));
}

void RaceContinuePopUp::SetBustBar(float capture, float ratio) {
    // A capture of 0.9 and a ratio of 0.5 leave 0 to 0.4 filled and mark 0.4 to 0.9 as removed. A
    // capture of 0 or less, or above 1, counts as a full bar, and the rest never falls below 0.
    const float full = capture > 0 && capture <= 1 ? capture : 1, rest = std::max(0.f, full - ratio);
    bustFill->SetAnchors({0, 0}, {rest, 1});
    bustRemoved->SetAnchors({rest, 0}, {full, 1});
}

// It comes late, so that nobody gives up with a key that he was still pressing to drive.
void RaceContinuePopUp::ShowGiveUp() {
    const RaceContinueSettings& settings = *request->Settings;
    const float shownFor = elapsed - settings.cancelShowDelay;
    giveUpButton->object->SetActive(request->CanContinue && request->Offer->showCancel && shownFor >= 0);
    // With a delay of 2 s and a fade of 0.5 s, the alpha is 0.5 at 2.25 s. Without a delay or a
    // fade it is 1 from the start, which also avoids dividing by 0.
    giveUpGroup->SetAlpha(settings.cancelShowDelay > 0 && settings.cancelFadeDuration > 0 ? shownFor / settings.cancelFadeDuration
                                                                                          : 1);
}

void RaceContinuePopUp::UpdateInit(float deltaTime) {
    if (!request || isCountingDown) return;
    elapsed += deltaTime;
    glow.Animate(*edgeFade, *request->Offer, *request->Settings, elapsed);
    ShowGiveUp();
    // Only an offer that cannot be accepted ends by itself; one that can waits for the player.
    if (request->CanContinue || !Enabled || elapsed < request->Settings->autoGameOverDelay) return;
    request->Close();
    HideWithEvent();
}

// isGranted closes the offer as soon as the reward comes, so a second reward, or giving up during
// the bar's animation, has no effect.
bool RaceContinuePopUp::IsOpen() const { return request && !request->IsResolved && !isGranted; }

void RaceContinuePopUp::OnGiveUp() {
    if (!IsOpen()) return;
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
    LogAdsFlow("decline");
    // The answer comes before the hiding, as OnDisableInit closes the request.
    request->Decline();
    HideWithEvent();
}

void RaceContinuePopUp::OnRewardGranted() {
    if (!IsOpen()) return;
    isGranted = true;
    request->ApplyReward();
    giveUpButton->SetInteractable(false);
    if (!bustBarRoot->IsActive()) return StartCountdown();
    // Draws the removed part's right edge to its left one, from 0.9 to 0.4 in the example of
    // SetBustBar, until nothing of it is left.
    bustTween = TweenValue(bustRemoved->AnchorMax().x, bustRemoved->AnchorMin().x, bustRemoveDuration,
                           [this](float right) { bustRemoved->SetAnchorMax({right, 1}); });
    bustTween->SetUnscaled()->BindTo(this)->Then(Bind<&RaceContinuePopUp::StartCountdown>(this));
}

void RaceContinuePopUp::StartCountdown() {
    // Stops UpdateInit, and with it the glow, the give-up button and the automatic end.
    isCountingDown = true;
    ShowOffer(false);
    // The player must see where his car is.
    const Ref<QuenbrelUIComponent> covers[] = {GetUIComponent<BlurryBackgroundView>(), GetUIComponent<DisableViewCanveses>()};
    for (const Ref<QuenbrelUIComponent>& cover : covers)
        if (cover && cover->Enabled) cover->OnDisableInit();
    countdown->Play(request->Settings->countdownStepSeconds, Bind<&RaceContinuePopUp::OnCountdownFinished>(this));
}

void RaceContinuePopUp::OnCountdownFinished() {
    // Resumes before hiding, so that the request has its answer when OnDisableInit closes it.
    request->Resume();
    HideWithEvent();
}
