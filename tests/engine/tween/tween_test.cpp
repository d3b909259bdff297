/*
 * Exercises eases, single tweens and sequences by running frames and looking at the values they
 * write. A tween reads its start through a getter or from its target, then writes through a setter
 * until its time is over, and a sequence drives its parts along its own time line. The tests cover
 * direction, loops, delays, the scale of time, and the ways to end: completing, killing, losing
 * the target or owner, or failing. Most expected values come from linear eases, so they can be
 * worked out from the time that has passed.
 */
#include "engine/objects/scene_object.h"
#include "engine/tween/running.h"
#include "engine/tween/shorthands.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;

TEST(Eases, BeginAtZeroAndEndAtOne) {
    // Goes through the whole enum, so a newly added ease is tested without a change here.
    for (Ease ease : EnumValues<Ease>()) {
        EXPECT_NEAR(Evaluate(ease, 0), 0, 1e-5) << EnumName(ease);
        EXPECT_NEAR(Evaluate(ease, 1), 1, 1e-5) << EnumName(ease);
        float before = Evaluate(ease, 0);
        for (int i = 1; i <= 1000; ++i) {  // no jumps
            float now = Evaluate(ease, static_cast<float>(i) / 1000);
            // One step is a thousandth of the way, so even the steep eases stay under 0.05; a
            // wrong joint between two pieces of a curve would show as a jump.
            EXPECT_NEAR(now, before, 0.05) << EnumName(ease) << " at " << i;
            before = now;
        }
    }
    // The quadratic gives 0.5 * 0.5 = 0.25 and its mirror 1 - 0.25. The first half of the cubic is
    // 4 * 0.25 * 0.25 * 0.25 = 0.0625.
    EXPECT_FLOAT_EQ(Evaluate(Ease::InQuad, 0.5f), 0.25f);
    EXPECT_FLOAT_EQ(Evaluate(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(Evaluate(Ease::InOutCubic, 0.25f), 0.0625f);
    // Back and elastic eases leave the range from 0 to 1 on purpose, so callers must not rely on
    // it.
    EXPECT_LT(Evaluate(Ease::InBack, 0.3f), 0);
    EXPECT_GT(Evaluate(Ease::OutElastic, 0.2f), 1);
    // 1 / 2.75 is where the bounce first touches its end.
    EXPECT_NEAR(Evaluate(Ease::OutBounce, 1 / 2.75f), 1, 1e-5);
}

// Gives the tests a scene object to move, a plain number to change and a list of words that
// callbacks write in order.
class TweenTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        thing = SceneObject::Make("Thing")->transform;
    }
    // The setter writes to the fixture's value, so two such tweens running at once would overwrite
    // each other. The linear ease makes the value follow the time in proportion.
    Ref<ValueTween<float>> Numbers(float to, float seconds) {
        auto tween = TweenTo<float>([this] { return value; }, [this](float v) { value = v; }, to, seconds);
        tween->SetEase(Ease::Linear);
        return tween;
    }
    // The word is captured by copy, since the callback runs long after this call has returned.
    std::function<void()> Say(std::string word) {
        return [this, word] { said.push_back(word); };
    }
    Transform* thing = nullptr;
    float value = 0;
    std::vector<std::string> said;
};

TEST_F(TweenTest, RunsAndEnds) {
    Ref<Tween> tween = Numbers(10, 1)->Then(Say("done"));
    RunSeconds(0.5);
    EXPECT_NEAR(value, 5, 1e-4);
    // 1.1 s in total runs past the end, and the value must still land on exactly 10.
    RunSeconds(0.6);
    EXPECT_EQ(value, 10);
    EXPECT_THAT(said, ElementsAre("done"));
    EXPECT_TRUE(tween->HasEnded());
    // An ended tween that isn't reusable can't be brought back: the value stays and none is left
    // running.
    tween->Restart();  // harmless
    RunFrames(2);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, ReusableOnesPlayBothWays) {
    // The offset counts from the end value, so it runs from 0 + 30 down to 0.
    Ref<Tween> tween = Numbers(0, 0.5f)->FromOffset(30)->SetReusable();
    EXPECT_EQ(value, 30) << "the start is applied at once";
    tween->Pause();
    tween->OnRewind += Say("rewound");
    tween->OnComplete += Say("complete");
    tween->PlayBackward();  // there is no way back yet
    EXPECT_FALSE(tween->IsPlaying());
    tween->PlayForward();
    RunSeconds(0.6);
    EXPECT_EQ(value, 0);
    tween->PlayBackward();
    // Half of the 0.5 s back leads to the middle, 15.
    RunSeconds(0.25);
    EXPECT_NEAR(value, 15, 1e-3);
    // The existing direction decides: completing on the way back ends at 30 and calls OnRewind
    // instead of OnComplete.
    tween->Complete();  // the way on which it is leads to the start
    EXPECT_EQ(value, 30);
    EXPECT_THAT(said, ElementsAre("complete", "rewound"));
    tween->PlayForward();
    tween->Complete();
    EXPECT_EQ(value, 0);
}

TEST_F(TweenTest, CanBeRelativeDelayedRepeatedAndUnscaled) {
    value = 1;
    // A relative end is added to the start, which is read after the delay: 5 + 2 = 7, not 1 + 2.
    Numbers(2, 1)->Relative()->SetDelay(0.5f);
    RunSeconds(0.4);
    value = 5;  // the start is taken when it begins
    RunSeconds(1.2);
    EXPECT_EQ(value, 7);

    value = 0;
    Time::SetScale(0);
    // One way takes 0.5 s, so 0.75 s is halfway back. Ten more seconds are 20 ways, or ten full
    // rounds, and end at the same 0.5. The other tween follows the stopped game time and never
    // moves.
    Ref<Tween> yoyo = Numbers(1, 0.5f)->SetLoops(Tween::kEndless, Tween::Loop::Yoyo)->SetUnscaled();
    Ref<Tween> stands = TweenLocalX(thing, 5, 0.5f);
    RunSeconds(0.75);
    EXPECT_NEAR(value, 0.5, 1e-3);
    RunSeconds(10);
    EXPECT_NEAR(value, 0.5, 1e-3);
    EXPECT_EQ(thing->LocalPosition().x, 0);
    yoyo->Complete();
    EXPECT_FALSE(yoyo->HasEnded()) << "an endless one has no end to go to";
    // Killing works where completing doesn't, as it needs no end to go to.
    yoyo->Kill(true);
    EXPECT_TRUE(yoyo->HasEnded());
    Time::SetScale(1);
}

TEST_F(TweenTest, EndsWithItsTargetOrOwner) {
    Ref<SceneObject> owner = SceneObject::Make("Owner");
    // One tween ends with the object it moves; the other writes to a plain number and needs an
    // owner to tell it when to stop.
    Ref<Tween> ofTarget = TweenLocalX(thing, 5, 1), bound = Numbers(1, 1)->BindTo(owner);
    RunFrames(1);
    DestroyNow(thing->object);
    DestroyNow(owner);
    // Taken after both are destroyed, so that a single further write would be noticed.
    float before = value;
    RunFrames(2);
    EXPECT_TRUE(ofTarget->HasEnded());
    EXPECT_TRUE(bound->HasEnded());
    EXPECT_EQ(value, before);
}

TEST_F(TweenTest, AreFoundByTargetAndName) {
    TweenLocalX(thing, 5, 1);
    TweenScale(thing, 2, 1);
    // The tweens were made on the transform but are found through its object; true sends them to
    // their ends first.
    KillTweens(thing->object, true);
    EXPECT_EQ(thing->LocalPosition().x, 5);
    EXPECT_EQ(thing->LocalScale().y, 2);
    TweenLocalX(thing, 0, 1)->SetId("slide");
    // Without true the tween stops where it is, so x stays 5 and doesn't become 0.
    KillTweens("slide");
    RunFrames(2);
    EXPECT_EQ(thing->LocalPosition().x, 5);
}

TEST_F(TweenTest, AFailingOneEndsAlone) {
    LogCapture log;
    // The setter throws on its first call. A single message shows that the tween was dropped then,
    // and the other one still reaches its end.
    TweenValue(0, 1, 1, [](int) { throw std::runtime_error("no label"); });
    Numbers(1, 0.1f);
    RunSeconds(0.2);
    EXPECT_TRUE(log.Has("no label"));
    EXPECT_EQ(log.messages.size(), 1u);
    EXPECT_EQ(value, 1);
}

// The parameters are copied into the routine, so the Ref holds the tween while it waits. The list
// is a bare pointer and must outlive the routine.
Routine WaitFor(Ref<Tween> tween, std::vector<std::string>* said) {
    co_await *tween;
    said->push_back("waited");
}

TEST_F(TweenTest, CanBeWaitedFor) {
    StartRoutine(WaitFor(Numbers(1, 0.5f), &said));
    RunSeconds(0.4);
    EXPECT_TRUE(said.empty());
    RunSeconds(0.2);
    EXPECT_THAT(said, ElementsAre("waited"));
    Ref<Tween> killed = Numbers(1, 5);
    StartRoutine(WaitFor(killed, &said));
    // A kill must wake the waiting routine too, or it would hang for good.
    killed->Kill();
    RunFrames(2);
    EXPECT_EQ(said.size(), 2u);
}

TEST_F(TweenTest, PunchesAndShakesComeToRest) {
    // Begins above any scale the punch should reach, so the first frame replaces it.
    float furthest = 0, back = 2;
    Ref<Tween> punch = TweenPunchScale(thing, Vector3::One() * 0.5f, 0.5f, {.vibrato = 6});
    // Looks at one frame after another, since the peaks lie between start and end.
    for (int i = 0; i < 20; ++i) {
        RunFrames();
        furthest = std::max(furthest, thing->LocalScale().x), back = std::min(back, thing->LocalScale().x);
    }
    EXPECT_NEAR(furthest, 1.5, 0.05);
    EXPECT_LT(back, 0.9);
    // Ending early must leave exactly the old scale, with no remnant of the swing.
    punch->Kill(true);
    EXPECT_EQ(thing->LocalScale(), Vector3::One());

    // Played from its end backward, the shake has 0.75 s left after the first half second and
    // rests again after the next second.
    Ref<Tween> shake = TweenShakePosition(thing, 5, 1.25f, {.vibrato = 25});
    shake->JumpTo(shake->Duration());
    shake->PlayBackward();
    RunSeconds(0.5);
    EXPECT_NE(thing->LocalPosition(), Vector3());
    RunSeconds(1);
    EXPECT_EQ(thing->LocalPosition(), Vector3());
}

// --- sequences ---

TEST_F(TweenTest, SequencesPlaceTheirPartsOneAfterTheOther) {
    Ref<Sequence> sequence = NewSequence();
    // Join starts with the part before it, at 0. The interval then runs from 1 to 1.5 s, and the
    // call stands at 1.5 s.
    sequence->Append(TweenLocalX(thing, 1, 1))->Join(TweenLocalY(thing, 1, 0.5f))->AppendInterval(0.5f)->AppendCall(Say("call"));
    sequence->Append(TweenLocalX(thing, 3, 1)->SetEase(Ease::Linear));  // starts where the first one ends
    // Insert takes a fixed time, and the delay adds to it: 0.25 + 0.25 = 0.5 s, so the scale runs
    // from 0.5 to 1 s and leaves the duration at 2.5 s.
    sequence->Insert(0.25f, TweenScale(thing, 2, 0.5f)->SetDelay(0.25f));
    EXPECT_DOUBLE_EQ(sequence->Duration(), 2.5);
    RunSeconds(0.5);
    EXPECT_EQ(thing->LocalPosition().y, 1);
    EXPECT_NEAR(thing->LocalScale().x, 1, 1e-3);
    RunSeconds(0.9);
    EXPECT_EQ(thing->LocalScale().x, 2);
    EXPECT_TRUE(said.empty());
    // Now at 2 s: the last part has run half of its way from 1 to 3.
    RunSeconds(0.6);
    EXPECT_THAT(said, ElementsAre("call"));
    EXPECT_NEAR(thing->LocalPosition().x, 2, 1e-3);
    RunSeconds(0.6);
    EXPECT_EQ(thing->LocalPosition().x, 3);
    EXPECT_TRUE(sequence->HasEnded());
}

// A part of a screen that comes in, goes out by the same way, and stands at its start before it is first shown.
TEST_F(TweenTest, ScreenPartsComeAndGo) {
    // Inner is placed from 0.2 to 0.5 s of outer, between the two calls. It is moved by its parent
    // although it was paused itself.
    Ref<Sequence> outer = NewSequence(), inner = NewSequence();
    outer->SetReusable()->Pause();
    inner->SetReusable()->Pause();
    // With false the offset isn't applied at once, so the part stays at 0 until the sequence has
    // gone over it.
    inner->Append(TweenLocalX(thing, 0, 0.3f)->FromOffset(20, false))->SetEase(Ease::OutBounce);
    outer->AppendInterval(0.2f)->AppendCall(Say("in"))->Append(inner)->AppendCall(Say("end"));
    EXPECT_EQ(inner->Parent(), outer.Get());
    EXPECT_NEAR(inner->StartInParent(), 0.2, 1e-6);
    EXPECT_EQ(thing->LocalPosition().x, 0);
    // Going to the end and back puts the part at its start, 20, before it is shown. Such jumps are
    // silent unless the second argument is true.
    outer->JumpTo(outer->Duration());
    outer->JumpTo(0);
    EXPECT_EQ(thing->LocalPosition().x, 20);
    EXPECT_TRUE(said.empty());
    outer->PlayForward();
    RunSeconds(0.6);
    EXPECT_EQ(thing->LocalPosition().x, 0);
    outer->PlayBackward();
    RunSeconds(0.6);
    EXPECT_EQ(thing->LocalPosition().x, 20);
    // On the way back the calls fire again, in reverse order.
    EXPECT_THAT(said, ElementsAre("in", "end", "end", "in"));
    outer->JumpTo(outer->Duration(), true);
    EXPECT_THAT(said, ElementsAre("in", "end", "end", "in", "in", "end"));
    outer->Kill();
}

TEST_F(TweenTest, TheLastWordOfAFrameTellsWhereASequenceGoes) {
    Ref<Sequence> sequence = NewSequence();
    sequence->SetReusable()->Pause();
    sequence->Append(Numbers(1, 0.2f)->From(0))->AppendInterval(0.1f);
    // Both orders come within one frame; the later one counts, and the earlier must leave no
    // trace.
    sequence->PlayForward();
    sequence->PlayBackward();
    RunSeconds(0.5);
    EXPECT_EQ(value, 0);
    sequence->PlayForward();
    RunSeconds(0.5);
    sequence->PlayBackward();
    sequence->PlayForward();
    RunSeconds(0.5);
    EXPECT_EQ(value, 1);
    sequence->Kill();
}

TEST_F(TweenTest, ACallCanStopItsSequenceFurtherOn) {
    Ref<Sequence> sequence = NewSequence();
    sequence->SetReusable();
    // The call at 0.5 s jumps to 0.51 s, which is 0.01 / 0.5 = 2 % of the way from 1 to 2. The
    // jump also stops the sequence in the middle of its own step. The callback takes the Ref by
    // reference, so the sequence doesn't hold itself.
    sequence->Append(Numbers(1, 0.5f))->AppendCall([&] { sequence->JumpTo(0.51); })->Append(Numbers(2, 0.5f))->AppendCall(Say("end"));
    RunSeconds(2);
    EXPECT_NEAR(value, 1.02, 1e-3);
    EXPECT_FALSE(sequence->IsPlaying());
    // Goes on from 0.51 s, behind the call, so it isn't stopped again.
    sequence->Play();
    RunSeconds(1);
    EXPECT_EQ(value, 2);
    EXPECT_THAT(said, ElementsAre("end"));
    sequence->Kill();
}

TEST_F(TweenTest, SequencesRepeatAndTurnRound) {
    Ref<Sequence> restarting = NewSequence();
    // A round takes 0.5 + 0.25 = 0.75 s. At 0.74 s the value still rests at 1; at 1.04 s the
    // second round is 0.29 s old, near 0.58.
    restarting->AppendCall(Say("start"))->Append(Numbers(1, 0.5f)->From(0))->AppendInterval(0.25f)->SetLoops(2);
    RunSeconds(0.74);
    EXPECT_EQ(value, 1);
    RunSeconds(0.3);
    EXPECT_NEAR(value, 0.55, 0.05);
    RunSeconds(1);
    EXPECT_EQ(value, 1);
    EXPECT_THAT(said, ElementsAre("start", "start"));

    Ref<Sequence> pulse = NewSequence();
    // The two ways up and down count as one part of 0.6 s, and the number starts after them.
    pulse->Append(TweenScale(thing, 1.8f, 0.3f)->SetLoops(2, Tween::Loop::Yoyo))->Append(Numbers(3, 1));
    RunSeconds(0.3);
    EXPECT_NEAR(thing->LocalScale().x, 1.8, 1e-3);
    RunSeconds(0.4);
    EXPECT_EQ(thing->LocalScale().x, 1);
    pulse->Kill(true);
    EXPECT_EQ(value, 3);

    Ref<Sequence> inverted = NewSequence();
    // Inverted, it starts at the end value 5 and finishes at 4.
    inverted->Append(Numbers(5, 0.5f)->From(4))->SetInverted();
    RunFrames(1);
    EXPECT_NEAR(value, 5, 0.05);
    RunSeconds(0.6);
    EXPECT_EQ(value, 4);
}

TEST_F(TweenTest, DelayedCallsFireWhileTheGameStands) {
    Time::SetScale(0);
    // A delay of zero still waits for the next frame and doesn't fire inside this call. True as
    // the last argument makes a call ignore the scale of time.
    DelayedCall(0, Say("next step"), true);
    DelayedCall(0.5f, Say("later"), true);
    DelayedCall(0.1f, Say("game time"));
    EXPECT_TRUE(said.empty());
    RunFrames(1);
    EXPECT_THAT(said, ElementsAre("next step"));
    RunSeconds(1);
    EXPECT_THAT(said, ElementsAre("next step", "later"));
    Time::SetScale(1);
    RunSeconds(0.2);
    EXPECT_EQ(said.size(), 3u);
}

}  // namespace
