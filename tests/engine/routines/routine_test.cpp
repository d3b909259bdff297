#include "engine/routines/jobs.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

struct Host : Component {
    std::vector<std::string> said;
    int cleanups = 0;
    struct Cleanup {
        int& count;
        ~Cleanup() { ++count; }
    };
    Routine Inner() {
        said.push_back("inner");
        co_await NextFrame();
        said.push_back("inner ends");
    }
    Routine Outer() {
        said.push_back("begin");
        co_await Inner();
        said.push_back("end");
    }
    Routine Forever() {
        Cleanup cleanup{cleanups};
        while (true) co_await NextFrame();
    }
    Routine Waits() {
        co_await Seconds(0.5);
        said.push_back("scaled");
        co_await RealSeconds(0.5);
        said.push_back("real");
    }
    Routine Fails() {
        co_await NextFrame();
        throw std::runtime_error("no");
    }
    Routine FindsBrokenContent() {
        co_await NextFrame();
        throw ContentError("broken");
    }
    Task<int> Answer() {
        co_await NextFrame();
        co_return 42;
    }
    Routine AsksTask() {
        int answer = co_await Answer();
        said.push_back(std::to_string(answer));
    }
};

struct Clerk : Component {
    std::vector<std::string> said;
    void Update() { said.push_back("Update"); }
    void LateUpdate() { said.push_back("LateUpdate"); }
    Routine Follow() {
        co_await NextFrame();
        said.push_back("updated");
        co_await LateUpdates();
        said.push_back("late");
        co_await EndOfFrame();
        said.push_back("end");
    }
};

class RoutineTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        host = SceneObject::Make("Host")->Add<Host>();
    }
    Ref<Host> host;
};

TEST_F(RoutineTest, NestedRoutinesShareTheFrameInWhichTheyEnd) {
    host->StartRoutine(host->Outer());
    EXPECT_THAT(host->said, testing::ElementsAre("begin", "inner"));
    RunFrames(1);
    EXPECT_THAT(host->said, testing::ElementsAre("begin", "inner", "inner ends", "end"));
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, DeactivationEndsItAndRunsItsCleanUps) {
    host->StartRoutine(host->Forever());
    host->SetEnabled(false);
    RunFrames(1);
    EXPECT_EQ(host->cleanups, 0);
    host->object->SetActive(false);
    EXPECT_EQ(host->cleanups, 1);
}

TEST_F(RoutineTest, MemoryStaysWhileItRuns) {
    RunningRoutine running = host->StartRoutine(host->Forever());
    DestroyNow(host->object);
    RunFrames(1);
    EXPECT_FALSE(running.IsRunning());
}

TEST_F(RoutineTest, WaitsEndInTheirPlaceOfTheFrame) {
    Ref<Clerk> clerk = SceneObject::Make("Clerk")->Add<Clerk>();
    clerk->StartRoutine(clerk->Follow());
    RunFrames(1);
    EXPECT_THAT(clerk->said, testing::ElementsAre("Update", "updated", "LateUpdate", "late", "end"));
}

TEST_F(RoutineTest, EachWaitKeepsItsClock) {
    host->StartRoutine(host->Waits());
    Time::SetScale(0);
    RunSeconds(1);
    EXPECT_TRUE(host->said.empty());
    Time::SetScale(1);
    RunSeconds(0.6);
    EXPECT_EQ(host->said.size(), 1u);
    Time::SetScale(0);
    RunSeconds(0.6);
    EXPECT_EQ(host->said.size(), 2u);
}

TEST_F(RoutineTest, FailuresAreLogged) {
    LogCapture log;
    host->StartRoutine(host->Fails());
    RunFrames(1);
    EXPECT_TRUE(log.Has("failed: no"));
}

TEST_F(RoutineTest, BrokenContentEndsTheProgramFromAnywhere) {
    host->StartRoutine(host->FindsBrokenContent());
    EXPECT_THROW(RunFrames(1), ContentError);
    Completion<> unheard;
    unheard.Fail(std::make_exception_ptr(ContentError("broken")));
    unheard = {};
    EXPECT_THROW(RunFrames(1), ContentError);
}

TEST_F(RoutineTest, ATaskGoesOnAfterTheCallThatFinishesIt) {
    host->StartRoutine(host->AsksTask());
    RunFrames(3);
    EXPECT_THAT(host->said, testing::ElementsAre("42"));

    Completion<int> completion;
    int heard = 0;
    completion.GetTask().Then([&](const Task<int>& task) { heard = task.Result(); });
    EXPECT_TRUE(completion.Complete(5));
    EXPECT_FALSE(completion.Complete(6));
    EXPECT_EQ(heard, 0);
    RunFrames(1);
    EXPECT_EQ(heard, 5);
}

TEST_F(RoutineTest, BackgroundResultsComeInTheOrderOfTheirStart) {
    std::vector<int> order;
    for (int i = 0; i < 20; ++i)
        InBackground([i] {
            std::this_thread::sleep_for(std::chrono::microseconds((20 - i) * 50));
            return i;
        }).Then([&](const Task<int>& task) { order.push_back(task.Result()); });
    RunFrames(2);
    ASSERT_EQ(order.size(), 20u);
    EXPECT_TRUE(std::is_sorted(order.begin(), order.end()));
}

TEST_F(RoutineTest, RangesCoverEverythingOnce) {
    std::vector<int> touched(10'000);
    ForRanges(touched.size(), 16, [&](size_t begin, size_t end) {
        for (size_t i = begin; i < end; ++i) ++touched[i];
    });
    EXPECT_EQ(std::count(touched.begin(), touched.end(), 1), 10'000);
    EXPECT_THROW(ForRanges(100, 1, [](size_t, size_t) { throw std::runtime_error("x"); }), std::runtime_error);
}

TEST_F(RoutineTest, AJobBeginsWhenTheOneBeforeItHasEnded) {
    for (int round = 0; round < 200; ++round) {
        int factor = 0;
        std::vector<int> products(3000);
        const JobHandle first = JobHandle::Schedule([&] { factor = round + 1; });
        const auto multiply = [&](size_t begin, size_t end) {
            for (size_t i = begin; i < end; ++i) products[i] += factor;
        };
        const JobHandle second = JobHandle::ScheduleRanges(products.size(), 256, multiply, first);
        ASSERT_EQ(factor, 0) << "nothing has been flushed";
        if (round % 2) JobHandle::Flush(), std::this_thread::yield();
        second.Complete();
        ASSERT_EQ(std::ranges::count(products, round + 1), 3000);
    }
    const JobHandle failing = JobHandle::Schedule([] { throw std::runtime_error("x"); });
    EXPECT_THROW(JobHandle::Schedule([] {}, failing).Complete(), std::runtime_error);
}

TEST_F(RoutineTest, AGateLetsOnlySoMuchWorkRunAtOnce) {
    WorkerGate gate(2);
    std::atomic<int> running = 0;
    const auto work = [&] {
        const int atOnce = ++running;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        --running;
        return atOnce;
    };
    std::vector<Task<int>> tasks;
    for (int i = 0; i < 12; ++i) tasks.push_back(InBackground(work, &gate));
    RunFrames();
    for (const Task<int>& task : tasks) EXPECT_LE(task.Result(), 2);
}

TEST_F(RoutineTest, ItCanBeAdvancedByHand) {
    SteppedRoutine stepped(host->Outer());
    EXPECT_TRUE(stepped.Step());
    EXPECT_FALSE(stepped.Step());
    EXPECT_EQ(host->said.back(), "end");
}

}  // namespace
