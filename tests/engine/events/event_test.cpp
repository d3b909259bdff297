#include "engine/events/stored_event.h"
#include "support/engine_test.h"

namespace {

struct Listener : Object {
    int calls = 0;
    std::string word;
    Event<int>* event = nullptr;
    void Hear(int by) { calls += by; }
    void HearOnce(int) {
        ++calls;
        *event -= Bind<&Listener::HearOnce>(this);
    }
    void Plain() { ++calls; }
    void Say(const std::string& text) { word = text; }
    int Doubled(int number) { return ++calls, 2 * number; }
};
DESCRIBE(Listener) {
    Operation("Hear", &Listener::Hear);
    Operation("Plain", &Listener::Plain);
}

TEST(Events, AreEqualByObjectAndOperation) {
    Event<int> event;
    Ref<Listener> a = New<Listener>();
    event += Bind<&Listener::Hear>(a);
    event += Bind<&Listener::Hear>(a);
    event -= Bind<&Listener::Hear>(a);
    event(1);
    EXPECT_EQ(a->calls, 1);
}

TEST(Events, FitOperationsThatTakeTheirArgumentsOtherwise) {
    Event<std::string> event;
    Ref<Listener> a = New<Listener>();
    event += Bind<&Listener::Say>(a);
    event("hello");
    event -= Bind<&Listener::Say>(a);
    event("good-bye");
    EXPECT_EQ(a->word, "hello");
}

TEST(Queries, AreAnsweredByTheLastWhoJoined) {
    Query<int, int> query;
    EXPECT_EQ(query(5), 0);
    Ref<Listener> before = New<Listener>(), now = New<Listener>();
    query += [](int number) { return -number; };
    query += Bind<&Listener::Doubled>(before);
    EXPECT_EQ(query(5), 10);
    query += Bind<&Listener::Doubled>(now);
    query -= Bind<&Listener::Doubled>(before);  // a scene may end after the next one has begun
    EXPECT_EQ(query(6), 12);
    EXPECT_EQ(now->calls, 1);
    query -= Bind<&Listener::Doubled>(now);
    EXPECT_EQ(query(6), -6);
}

struct Ear : Component {
    void Hear(int) { ADD_FAILURE() << "an ended component was called"; }
};

TEST_F(EngineTest, ListenersDropOutWithTheirObject) {
    Event<int> event;
    Ref<Ear> ear = SceneObject::Make("Ear")->Add<Ear>();
    event += Bind<&Ear::Hear>(ear);
    event += Handler<int>(ear, [ear = ear.Get()](int by) { ear->Hear(by); });
    DestroyNow(ear->object);
    event(1);
    EXPECT_TRUE(event.Listeners().empty());
}

struct Bell : Object {
    Event<> OnRing;
};

TEST_F(EngineTest, AnEventMayEndWithinItsOwnCall) {
    Ref<Bell> bell = New<Bell>();
    Ref<Component> over = SceneObject::Make("Over")->Add<Ear>();
    int heard = 0;
    bell->OnRing += Handler<>(over, [] {});
    bell->OnRing += [&] { bell = nullptr; };
    bell->OnRing += [&] { ++heard; };
    DestroyNow(over->object);
    bell->OnRing();
    EXPECT_EQ(heard, 1);
}

TEST(Events, CallTheListAsItWas) {
    Event<int> event;
    Ref<Listener> a = New<Listener>(), b = New<Listener>();
    a->event = b->event = &event;
    event += Bind<&Listener::HearOnce>(a);
    event += Bind<&Listener::HearOnce>(b);
    event += [](int) { throw std::runtime_error("ends the call"); };
    EXPECT_THROW(event(1), std::runtime_error);
    EXPECT_THROW(event(1), std::runtime_error);
    EXPECT_EQ(a->calls + b->calls, 2);
}

TEST(Events, StoredListenersAreData) {
    StoredEvent<int> event;
    Ref<Listener> a = New<Listener>();
    event.stored = {{a, "Hear", {}}, {a, "Plain", {}}, {a, "Hear", 40}};
    event(3);
    EXPECT_EQ(a->calls, 44);
    event.stored = {{a, "Nothing", {}}};
    EXPECT_THROW(event(1), std::logic_error);
}

}  // namespace
