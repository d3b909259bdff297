#include "engine/time/clock.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/events/in_game.h"
#include "foundation/events/managers.h"
#include "foundation/events/race_flow.h"
#include "support/engine_test.h"

class IDravikProxy : public Object {};
struct CrashInfo {
    float DeltaVKmh = 0;
};
class RaceContinueRequest : public Object {};

namespace {

using testing::ElementsAre;

template <class T>
std::vector<T> All(const PriorityQueue<T>& queue) {
    return queue.GetAllValues();
}

TEST(PriorityQueues, GiveTheLowestNumberAndTheNewestFirst) {
    PriorityQueue<char> queue;
    EXPECT_TRUE(queue.IsEmpty());
    EXPECT_FALSE(queue.TryRemove('x'));
    EXPECT_THROW(queue.Dequeue(), std::logic_error);
    EXPECT_THROW(queue.Peek(), std::logic_error);
    EXPECT_THROW(queue.Remove('x'), std::logic_error);

    queue.Enqueue('x', 3), queue.Enqueue('y', 3), queue.Enqueue('z', -1);
    EXPECT_THAT(All(queue), ElementsAre('z', 'y', 'x'));
    ASSERT_EQ(queue.GetTopValues().size(), 2u);
    EXPECT_EQ(queue.GetTopValues()[1].value, 'y');
    EXPECT_EQ(queue.Peek().Priority, -1);
    EXPECT_EQ(queue.Dequeue(), 'z');
    EXPECT_EQ(queue.Dequeue(), 'y');

    queue.Enqueue('x', 2);
    EXPECT_TRUE(queue.Remove('x'));
    EXPECT_EQ(queue.Peek().Priority, 3);
    EXPECT_FALSE(queue.Remove('y'));
    EXPECT_TRUE(queue.Remove('x'));
    EXPECT_TRUE(queue.IsEmpty());
}

struct Guest : Object {
    std::string* calls = nullptr;
    char name = '?';
    void Come() { *calls += name; }
    void LeaveWithAll() {
        *calls += name;
        for (const Handler<>& other : Quenbrel::Common::EventManager::OnSceneReadyToPlay.GetValues())
            Quenbrel::Common::EventManager::OnSceneReadyToPlay.Remove(other);
    }
};

TEST_F(EngineTest, AReadySceneRunsAndCallsByPriority) {
    using namespace Quenbrel::Common;
    Time::SetScale(0);
    EventManager::SceneReadyToPlay();
    EXPECT_EQ(Time::Scale(), 1);

    std::string calls;
    std::vector<Ref<Guest>> guests;
    for (char name : {'A', 'B', 'C', 'D'}) {
        guests.push_back(New<Guest>());
        guests.back()->calls = &calls, guests.back()->name = name;
    }
    EventManager::OnSceneReadyToPlay.Register(Bind<&Guest::Come>(guests[0]), 0);
    EventManager::OnSceneReadyToPlay.Register(Bind<&Guest::Come>(guests[1]), 0);
    EventManager::OnSceneReadyToPlay.Register(Bind<&Guest::LeaveWithAll>(guests[2]), -100000);
    EventManager::OnSceneReadyToPlay.Register(Bind<&Guest::Come>(guests[3]), 1000);
    std::vector<std::string> timed;
    EventManager::ReadyListenerSink += [&](const std::string& label, float) { timed.push_back(label); };
    EventManager::SceneReadyToPlay();
    EventManager::ReadyListenerSink.Clear();
    EXPECT_EQ(calls, "CBAD");
    EXPECT_EQ(std::ranges::count_if(timed, [](const std::string& label) { return label.find("Guest") != label.npos; }), 4);
    EventManager::SceneReadyToPlay();
    EXPECT_EQ(calls, "CBAD");
}

TEST(CarEvents, ReachTheListenersOfAllCarsFirst) {
    using namespace Quenbrel::CarSystem;
    std::string calls;
    EventManager::OnAICarSpawned += [&](Ref<IDravikProxy>) { calls += "ai "; };
    EventManager::OnLatePoliceCarSpawned += [&](Ref<IDravikProxy>) { calls += "police "; };
    EventManager::OnProxyCarSpawned += [&](Ref<IDravikProxy>) {
        calls += "any ";
        EventManager::OnAICarSpawned += [&](Ref<IDravikProxy>) { calls += "late "; };  // still hears of this one
    };
    EventManager::AICarSpawned(New<IDravikProxy>());
    EventManager::LatePoliceCarSpawned(New<IDravikProxy>());
    EXPECT_EQ(calls, "any ai late police ");
    EventManager::OnProxyCarSpawned.Clear(), EventManager::OnAICarSpawned.Clear(), EventManager::OnLatePoliceCarSpawned.Clear();
}

TEST(InGameEvents, GiveEachListenerTheCrashAsItWas) {
    using namespace Quenbrel::InGameSystem;
    EventManager::OnPlayerCrash += [](CrashInfo crash) { crash.DeltaVKmh = 0; };
    float heard = 0;
    EventManager::OnPlayerCrash += [&](const CrashInfo& crash) { heard = crash.DeltaVKmh; };
    EventManager::PlayerCrash({30});
    EXPECT_EQ(heard, 30);
    EventManager::OnPlayerCrash.Clear();

    EXPECT_FALSE(EventManager::HasRaceContinueListener());
    EventManager::OnRaceContinueOffered += [](Ref<RaceContinueRequest>) {};
    EXPECT_TRUE(EventManager::HasRaceContinueListener());
    EventManager::OnRaceContinueOffered.Clear();
}

TEST(RaceFlowEvents, TellEachTimeWhetherTheCinematicCanBeSkipped) {
    using namespace Quenbrel::InGameSystem::Events;
    EXPECT_TRUE(EventManager::IsCinematicSkippable);
    int told = 0;
    EventManager::OnCinematicSkippableChanged += [&](bool skippable) { told += skippable; };
    EventManager::SetCinematicSkippable(true);
    EventManager::IsCinematicSkippable = false;
    EXPECT_EQ(told, 1);
    EventManager::SetCinematicSkippable(true);
    EventManager::OnCinematicSkippableChanged.Clear();
    EXPECT_EQ(EventManager::ChangeDravikCameraMode("Cockpit"), "");
}

TEST(CommonEvents, AnswerNothingWhereNobodyKnows) {
    using namespace Quenbrel::Common;
    EXPECT_FALSE(EventManager::HasCurrentPopUp());
    EXPECT_FALSE(EventManager::TriggerManualTutorial("PerfPartStageInfo", {{"stage", 2}}));
    EXPECT_EQ(EventManager::GetManualTutorialData<int>("PerfPartStageInfo", "stage"), 0);
    EventManager::OnGetManualTutorialData +=
        [](const std::string&, const std::string& key) { return key == "stage" ? Json(2) : Json(); };
    EXPECT_EQ(EventManager::GetManualTutorialData<int>("PerfPartStageInfo", "stage"), 2);
    EXPECT_EQ(EventManager::GetManualTutorialData<std::string>("PerfPartStageInfo", "type"), "");
    EventManager::OnGetManualTutorialData.Clear();
}

std::atomic<int> allocations = 0;

TEST(CommonEvents, AllocateNothing) {
    Ref<Guest> guests[10];
    std::string calls;
    calls.reserve(100);
    for (Ref<Guest>& guest : guests) {
        guest = New<Guest>();
        guest->calls = &calls;
        Quenbrel::Common::EventManager::OnLanguageChanged += Bind<&Guest::Come>(guest);
    }
    int before = allocations;
    Quenbrel::Common::EventManager::LanguageChanged();
    EXPECT_EQ(allocations, before);
    EXPECT_EQ(calls, "??????????");
    Quenbrel::Common::EventManager::OnLanguageChanged.Clear();
}

// A listener that never leaves does no harm when the program ends.
TEST(CommonEvents, KeepListenersToTheEnd) {
    static Ref<Guest> guest = New<Guest>();
    Quenbrel::Common::EventManager::OnSaveLoaded += Bind<&Guest::Come>(guest);
    Quenbrel::Common::EventManager::OnSceneReadyToPlay.Register(Bind<&Guest::Come>(guest), 0);
}

}  // namespace

void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept { return std::malloc(size); }  // the sanitizer's own is no match
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
