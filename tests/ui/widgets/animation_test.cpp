#include "engine/assets/asset.h"
#include "engine/render/material.h"
#include "engine/tween/sequence.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/interface.h"
#include "engine/ui/label.h"
#include "ui/framework/animation/generic_animations.h"
#include "ui/framework/animation/multi_tween_animation_controller.h"
#include "ui/framework/effects/attention_fx.h"
#include "ui/framework/effects/attention_fx_profile.h"
#include "ui/framework/widgets/notification_ui.h"
#include "ui/framework/widgets/text_number_animator.h"

namespace {

class ScreenAnimationTest : public InterfaceTest {
protected:
    // From 100 units below its place, in a second.
    Ref<AGenericMoveAnimation> Rising() {
        const auto move = Place<AGenericMoveAnimation>({0, 200, 10, 10});
        move->direction = {0, -1};
        move->fromOffset = 100;
        move->speed = 1;
        move->ease = Ease::Linear;
        return move;
    }
    static float HeightOf(const Ref<Component>& part) { return part->Get<RectTransform>()->AnchoredPosition().y; }
};

TEST_F(ScreenAnimationTest, APartComesToItsPlaceAndGoesTheSameWay) {
    const auto move = Rising();
    move->ComeInAnimation();
    RunSeconds(0.5);
    EXPECT_NEAR(HeightOf(move), 150, 4);
    RunSeconds(0.6);
    EXPECT_EQ(HeightOf(move), 200);
    move->GoAnimation();
    RunSeconds(1.1);
    EXPECT_EQ(HeightOf(move), 100);
}

TEST_F(ScreenAnimationTest, ATimelineWaitsWhereItIsToldAndLeavesOutWhatIsOff) {
    const auto first = Rising(), off = Rising(), last = Rising();
    off->SetEnabled(false);
    const auto timeline = Place<MultiTweenAnimationController>({});
    timeline->AddInfo({.TweenAnimationBase = first, .PauseAfterComeIn = true});
    timeline->AddInfo({off, AnimationIncludeType::Append});
    timeline->AddInfo({last, AnimationIncludeType::Append});
    timeline->ComeInAnimation();
    RunSeconds(3);
    EXPECT_EQ(HeightOf(first), 200);
    EXPECT_EQ(HeightOf(off), 200);
    EXPECT_NEAR(HeightOf(last), 100, 2);
    first->UnPauseParentSequence();
    RunSeconds(1.1);
    EXPECT_EQ(HeightOf(last), 200);
}

TEST_F(ScreenAnimationTest, ANumberCountsToEachNewValue) {
    const auto label = Place<Label>({0, 0, 100, 20});
    const auto number = label->object->Add<TextNumberAnimator>();
    number->Play(1000, "$");
    EXPECT_EQ(label->Text(), "$1,000");
    number->Play(1500);
    RunSeconds(0.2);
    EXPECT_THAT(label->Text(), testing::MatchesRegex("1,[1-4].."));
    number->Play(2000);
    RunSeconds(1);
    EXPECT_EQ(label->Text(), "$2,000");
    EXPECT_EQ(label->transform->LocalScale(), Vector3::One());
}

TEST_F(ScreenAnimationTest, AHiddenBadgeIsLeftAsItWasFound) {
    const auto notice = Place<NotificationUI>({});
    const Ref<SceneObject> badge = Place<CanvasGroup>({30, 40, 10, 10})->object;
    notice->HideNotification(badge);
    EXPECT_TRUE(badge->IsActive()) << "it has never pulsed";
    notice->PlayTween(badge);
    notice->PlayTween(badge);
    RunSeconds(0.2);
    EXPECT_NE(badge->transform->LocalScale(), Vector3::One());
    notice->HideNotification(badge);
    RunSeconds(0.2);
    EXPECT_FALSE(badge->IsActive());
    EXPECT_EQ(badge->transform->LocalScale(), Vector3::One());
}

TEST_F(ScreenAnimationTest, OnlyAControlThatCanBeSeenAndUsedCallsForAttention) {
    const auto group = Place<CanvasGroup>({0, 0, 400, 400});
    const auto button = Place<Button>({0, 0, 120, 40}, &group->Place());
    button->object->SetActive(false);
    const auto fx = button->object->Add<UIAttentionFx>();
    fx->profile = Assets::Load<UIAttentionFxProfile_SO>("ClaimAttention");
    fx->sheenMaterial = Assets::Load<Material>("AttentionSheenMaterial");
    button->object->SetActive(true);
    const auto calls = [&] {
        for (int i = 0; i < 6 * 60 && (RunFrames(), !fx->IsPlaying());) ++i;
        return fx->IsPlaying();
    };
    group->SetAlpha(0.85f);
    EXPECT_FALSE(calls());
    group->SetAlpha(0.9f);
    button->SetInteractable(false);
    EXPECT_FALSE(calls());
    button->SetInteractable(true);
    EXPECT_TRUE(calls());
    RunSeconds(0.6);
    button->object->SetActive(false);
    EXPECT_EQ(button->transform->LocalScale(), Vector3::One());
}

}  // namespace
