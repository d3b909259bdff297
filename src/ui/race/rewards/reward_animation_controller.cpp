/*
 * Plays the opening of the rewards' pop-up: a pulsing pack that waits for a click, its burst, and
 * then the cards one after another. Init hides the cards and binds the click; OnPackClick starts
 * OpenPack, which in turn starts RevealCards. Both routines run on the pop-up, whose cards must
 * exist and be laid out before Init. The first click opens the pack and later ones set
 * isSkipClicked, which AnimDuration reads to shorten the steps. The tweens and waits use real
 * time, so a stopped game clock does not hold them up.
 */
#include "ui/race/rewards/reward_animation_controller.h"

#include "engine/tween/ease.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui_tweens.h"
#include "engine/ui/views/pop_up.h"
#include "ui/framework/animation/tween_animation_base.h"
#include "ui/race/rewards/reward_base_ui.h"
#include "ui/race/rewards/show_pack_rewards_popup.h"

DESCRIBE(RewardAnimationController) {
    FIELD(scrollRect);
    FIELD(packClickButton);
    FIELD(rewardsText);
    FIELD(rewardedAnimation).MayBeEmpty();
    FIELD(pack);
    FIELD(packHolder);
    FIELD(packBeforeClickAnims);
    FIELD(packAfterClickAnims);
    FIELD(backAnim);
}

void RewardAnimationController::Init(const Ref<ShowPackRewardsPopup>& popUp, bool showPack, const RewardPopupSettings& settings) {
    showPackRewardsPopup = popUp;
    rewardsText->SetText(settings.CustomHeader);
    // The reveal moves the content itself, so the player's scrolling stays off until RevealCards
    // has finished.
    scrollRect->SetEnabled(false);
    // With the anchors in the middle, the content's X counts from the centre of the view, which
    // RevealCards relies on to centre a card.
    scrollRect->content->SetAnchors({0.5f, 0}, {0.5f, 1});
    popUp->RebuildRewardsLayout();
    HideAll();
    if (rewardedAnimation) rewardedAnimation->FirstFrame();

    backAnim->SetAsFirstSibling();
    skipPackAnim = !showPack;
    isPackClosed = true;
    isSkipClicked = false;
    ShowPack(showPack);
    packClickButton->object->SetActive(true);
    packClickButton->OnClick += Bind<&RewardAnimationController::OnClick>(this);
    // Without a pack there is no click to wait for: the cards start at once, and the first click
    // already hurries them. The sound and the pulse below are left out.
    if (!showPack) return OnPackClick();
    electricPackSound = AudioPlayerUI_SO::Instance()->PlayElectricPack();
    // The pulse has no end of its own; OnPackClick or OnDisableInit has to kill it.
    lastTween = TweenScale(pack->transform, 0.49f, 1)->SetEase(Ease::InOutSine);
    lastTween->SetLoops(Tween::kEndless, Tween::Loop::Yoyo)->SetUnscaled();
}

void RewardAnimationController::OnDisableInit() {
    ElementClassBase::OnDisableInit();
    packClickButton->OnClick -= Bind<&RewardAnimationController::OnClick>(this);
    electricPackSound.Stop();
    if (lastTween) lastTween->Kill();
}

void RewardAnimationController::OnClick() {
    if (isPackClosed) OnPackClick();
    else isSkipClicked = true;
}

void RewardAnimationController::ShowPack(bool show) {
    packHolder->SetActive(show);
    backAnim->object->SetActive(show);
}

void RewardAnimationController::OnPackClick() {
    isPackClosed = false;
    for (const Ref<SceneObject>& part : packBeforeClickAnims) part->SetActive(false);
    for (const Ref<SceneObject>& part : packAfterClickAnims) part->SetActive(true);
    // The pulse must stop first, or it would go on scaling the pack against the shrinking in
    // OpenPack.
    if (lastTween) lastTween->Kill();
    showPackRewardsPopup->StartRoutine(OpenPack());
}

Routine RewardAnimationController::OpenPack() {
    if (!skipPackAnim) {
        constexpr float kBurstSeconds = 1.25f;
        electricPackSound.Stop();
        AudioPlayerUI_SO::Instance()->PlayPackOpen();
        TweenScale(pack->transform, 0.4f, kBurstSeconds)->SetEase(Ease::InBack)->SetUnscaled();
        // Backward, so that it grows.
        lastTween = TweenShakePosition(pack->transform, 5, kBurstSeconds, {.vibrato = 25})->SetUnscaled()->SetReusable();
        // At its start a tween has nothing to play backward, so it first jumps to its end at 1.25
        // s.
        lastTween->JumpTo(kBurstSeconds);
        lastTween->PlayBackward();
        co_await RealSeconds(kBurstSeconds);
        pack->SetActive(false);
    }
    rewardsText->object->SetActive(true);
    // This is started and not awaited, so the cards come in while the pack holder and its
    // background stay for another 3.75 s. At full speed a card takes 0.25 + 0.5 = 0.75 s, so that
    // is the time of five cards.
    showPackRewardsPopup->StartRoutine(RevealCards());
    showPackRewardsPopup->uIPopup->hideOnBackButton = true;
    co_await RealSeconds(3.75);
    ShowPack(false);
}

void RewardAnimationController::HideAll() {
    for (const Ref<RewardBaseUI>& card : showPackRewardsPopup->RewardBaseUis()) {
        // The cards are made transparent and stay active, so RevealCards can still read their
        // places. ShowCard relies on the group added here.
        const Ref<CanvasGroup> group = card->object->GetOrAdd<CanvasGroup>();
        group->SetAlpha(0);
        group->SetBlocksRaycasts(false);
    }
    rewardsText->object->SetActive(false);
}

Routine RewardAnimationController::RevealCards() {
    const List<Ref<RewardBaseUI>> cards = showPackRewardsPopup->RewardBaseUis();
    for (int i = cards.Count() - 1; i >= 0; --i) {
        // Read anew for each card, so a click takes effect from the next card on: 0.05 + 0.1 =
        // 0.15 s instead of 0.75 s.
        const float seconds = AnimDuration();
        // Moving the content by the card's negative X centres the card: one at 300 needs the
        // content at -300.
        lastTween = TweenAnchoredX(scrollRect->content, -cards[i]->transform->LocalPosition().x, seconds)->SetUnscaled();
        co_await RealSeconds(seconds);
        // Hurried cards would pile up their sounds, so only indices divisible by 5 are heard: of
        // 12 cards those at 10, 5 and 0.
        if (!isSkipClicked || i % 5 == 0) AudioPlayerUI_SO::Instance()->PlayRewardCard(i + 1);
        ShowCard(*cards[i], seconds);
        co_await RealSeconds(2 * seconds);
    }
    // The button lies over the whole screen and would otherwise keep taking the clicks meant for
    // the cards and the scrolling.
    packClickButton->object->SetActive(false);
    showPackRewardsPopup->RebuildRewardsLayout();
    scrollRect->SetEnabled(true);
    if (rewardedAnimation) rewardedAnimation->ComeInAnimation();
    Focus::Renew();
}

void RewardAnimationController::ShowCard(const RewardBaseUI& card, float seconds) {
    const Ref<CanvasGroup> group = card.Get<CanvasGroup>();
    group->SetBlocksRaycasts(true);
    card.transform->SetLocalRotation({});
    // The fade lasts as long as the wait after ShowCard in RevealCards, while the bounce from 0.6
    // to full size is over in half of it.
    TweenFade(group, 1, 2 * seconds)->SetEase(Ease::InSine)->SetUnscaled();
    lastTween = TweenScale(card.transform, 1, seconds)->From(Vector3::One() * 0.6f)->SetEase(Ease::OutBounce)->SetUnscaled();
}
