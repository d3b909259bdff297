/*
 * Checks a timer that runs to an end date, its saved form, and the controller that tells an owner
 * when it has finished. Time passes by setting the date, so nothing waits. In the controller's
 * test the timer is finished by hand, and the owner's answer decides whether it runs anew or
 * counts as seen.
 */
#include "foundation/time/unbiased_timer.h"

#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "support/engine_test.h"

namespace {

using Timer = UnbiasedTimerObject;
using Helper = UnbiasedTimerObjectNullCheckHelper;
const DateTime kNow(2025, 1, 1, 12, 0, 0);

struct TimerTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        // With no difference, online time is the date set here.
        OnlineTime::Instance().difference = TimeSpan();
        Clocks::SetDate(kNow.Ticks());
    }
};

TEST_F(TimerTest, RunsOutAtItsEnd) {
    // A timer without an end, or with its end at this very moment, has already run out.
    EXPECT_TRUE(Timer::CreateTimerObject("a")->IsTimerZero());
    EXPECT_TRUE(Timer::CreateTimerObject("a", kNow)->IsTimerZero());
    Ref<Timer> timer = Timer::CreateTimerObject("a", 600.f);
    EXPECT_EQ(timer->RemainingTimeFloat(), 600);
    EXPECT_TRUE(Helper::NotNullAndNotCompleted(timer));
    EXPECT_TRUE(Helper::NullOrCompleted(nullptr));
    // They are equal although their ends differ.
    EXPECT_TRUE(*timer == *Timer::CreateTimerObject("a"));

    // The end itself counts as the first interval, and each full 600 seconds after it as one more:
    // 1900 seconds are 1300 past the end, which makes 1 + 2 = 3.
    const std::pair<int, int> passed[] = {{599, 0}, {600, 1}, {1199, 1}, {1200, 2}, {1900, 3}};
    for (auto [seconds, intervals] : passed) {
        Clocks::SetDate((kNow + TimeSpan(0, 0, seconds)).Ticks());
        EXPECT_EQ(Helper::HowManyIntervalPassed(timer, 600), intervals) << seconds;
    }
}

TEST_F(TimerTest, IsSavedWithItsEnd) {
    Ref<Timer> timer = Timer::CreateTimerObject("FUELTIMER", kNow), read = New<Timer>();
    timer->SetStatus(UnbiasedTimerStatus::IN_PROG);
    timer->IsTimerOnList = true;
    const std::string text = ToJson(*timer, Dialect::Save);
    // IsTimerOnList is left out, so a timer that is read must be put on the list again.
    EXPECT_EQ(text, R"({"st":1,"id":"FUELTIMER","edt":"2025-01-01T12:00:00.0000000"})");
    FromJson(*read, Json::Parse(text), Dialect::Save);
    EXPECT_EQ(read->id, "FUELTIMER");
    EXPECT_EQ(read->Status(), UnbiasedTimerStatus::IN_PROG);
    EXPECT_EQ(read->EndDateTime(), kNow);
    EXPECT_FALSE(read->IsTimerOnList);

    bool told = false;
    read->OnUserHasSeen += [&] { told = true; };
    FromJson(*read, Json::Parse(R"({"st":3})"), Dialect::Save);
    EXPECT_EQ(read->Status(), UnbiasedTimerStatus::USER_HAS_SEEN);
    EXPECT_FALSE(told) << "a save that is read is no news";
}

// An owner whose timer starts anew a number of times.
struct Owner : Component {
    Ref<UnbiasedTimerController> controller;
    int calls = 0, renewals = 1;
    void Awake() { controller = New<UnbiasedTimerController>(Bind<&Owner::OnFinished>(this)); }
    // False keeps the timer going, true lets it become seen. With renewals at 1, the first call
    // resets the timer and the second lets it end.
    bool OnFinished(Ref<Timer>) {
        ++calls;
        if (renewals-- <= 0) return true;
        controller->ResetTimer(600);
        return false;
    }
};

TEST_F(TimerTest, IsWatchedWhileTheControllerIsEnabled) {
    using namespace Quenbrel::Common;
    int listed = 0, seen = 0;
    // Stands in for the list. Marking the timer is what keeps the second SetTimer from announcing
    // it again.
    Handler<Ref<Timer>, bool> registry([&](const Ref<Timer>& timer, bool) { ++listed, timer->IsTimerOnList = true; });
    EventManager::OnAddUnbiasedTimedObjectToList += registry;
    Ref<Owner> owner = SceneObject::Make("Owner")->Add<Owner>();
    Ref<Timer> timer = Timer::CreateTimerObject("a");
    timer->OnUserHasSeen += [&] { ++seen; };

    owner->controller->SetTimer(nullptr, false);
    EXPECT_FALSE(owner->controller->HasTimer());
    owner->controller->SetTimer(timer, false);
    owner->controller->SetTimer(timer, false);
    EXPECT_EQ(listed, 1);
    // The controller isn't enabled yet, so the owner hears nothing until OnEnableInit catches up
    // on the missed end.
    timer->InvokeOnTimerFinished();
    EXPECT_EQ(owner->calls, 0);

    owner->controller->OnEnableInit();  // it ran out before
    EXPECT_EQ(owner->calls, 1);
    EXPECT_EQ(timer->Status(), UnbiasedTimerStatus::IN_PROG);
    EXPECT_EQ(timer->RemainingTimeFloat(), 600);
    timer->InvokeOnTimerFinished();
    EXPECT_EQ(owner->calls, 2);
    EXPECT_EQ(timer->Status(), UnbiasedTimerStatus::USER_HAS_SEEN);
    owner->controller->ReleaseTimer();
    EXPECT_EQ(seen, 2);
    // After the release the timer no longer reaches the owner, so calls stays at 2.
    timer->InvokeOnTimerFinished();
    EXPECT_EQ(owner->calls, 2);
    // The handler refers to locals of this test and must be gone before they are.
    EventManager::OnAddUnbiasedTimedObjectToList -= registry;
}

}  // namespace
