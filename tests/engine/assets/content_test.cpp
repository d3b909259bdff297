/*
 * Exercises the reading of content: templates, data assets and scenes, some loaded by name and
 * some from text written on the spot. A few small components and a data asset are described to the
 * reader first, so that their members can be set by name. The tests then look at the objects that
 * result, at the exact error texts, or at the order of events while one scene takes over from
 * another. Listeners are added to events that outlive a test, so each test takes its own off
 * again.
 */
#include "engine/assets/content.h"

#include <fstream>

#include "engine/app/program.h"
#include "engine/assets/asset.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

// Awake is counted to show that a placed part wakes once. The setter only checks its number; its
// exception must come back as a content error with line and member.
struct Wheel : Component {
    float radius = 1;
    Ref<SceneObject> tyre;
    int woken = 0;
    void Awake() { ++woken; }
    int Spokes() const { return 3; }
    void SetSpokes(int count) {
        if (count < 3) throw std::invalid_argument("too few spokes");
    }
};
DESCRIBE(Wheel) {
    Field("radius", &Wheel::radius);
    Field("tyre", &Wheel::tyre);
    Property("spokes", &Wheel::Spokes, &Wheel::SetSpokes);
}
struct Cart : Component {
    List<Ref<Wheel>> wheels;
    Ref<Wheel> spare;
    Ref<DataAsset> table;
};
DESCRIBE(Cart) {
    Field("wheels", &Cart::wheels);
    Field("spare", &Cart::spare);
    Field("table", &Cart::table).MayBeEmpty();
}
// Lets templates point at one another in a ring.
struct Link : Component {
    Ref<SceneObject> next;
};
DESCRIBE(Link) { Field("next", &Link::next); }
struct TestTable : DataAsset {
    int rows = 0;
    Ref<TestTable> other;
};
DESCRIBE(TestTable) {
    Field("rows", &TestTable::rows);
    Field("other", &TestTable::other);
}

class ContentTest : public EngineTest {
protected:
    std::string Write(const std::string& text) {
        std::string path = Program::DataFolder() + "/content.json";
        // The temporary stream closes at the end of this statement, so the text is in the file
        // before anyone reads it. Each call overwrites the last text.
        std::ofstream(path) << text;
        return path;
    }
    std::string ErrorOf(const std::string& text) {
        std::string path = Write(text);
        try {
            LoadContentFile(path);
        } catch (const ContentError& error) {
            // The message begins with the path, which is cut off so that the expected texts start
            // at the line number.
            return std::string(error.what()).substr(path.size());
        }
        return "no error";
    }
};

TEST_F(ContentTest, TemplatesPlaceTemplatesAndChangeThem) {
    Ref<SceneObject> cart = Clone(Assets::Load<SceneObject>("TestCart"));
    Ref<Cart> body = cart->Get<Cart>();
    ASSERT_EQ(body->wheels.Count(), 2);
    EXPECT_FLOAT_EQ(body->wheels[0]->radius, 0.5f);
    EXPECT_FLOAT_EQ(body->wheels[1]->radius, 0.25f);
    EXPECT_EQ(body->wheels[1]->tyre->name, "Tyre");
    // The reference has to lead into this copy of the cart, not back to the template it was made
    // from.
    EXPECT_TRUE(body->wheels[1]->tyre->transform->IsChildOf(cart->transform));
    EXPECT_EQ(body->spare->object->name, "Spare");
    EXPECT_EQ(body->spare->woken, 1);
    EXPECT_EQ(body->table.As<TestTable>()->other->rows, 4);
    // Two tables that refer to each other end up as the same two objects, not as an endless chain
    // of copies.
    EXPECT_EQ(body->table.As<TestTable>()->other->other, body->table);
    EXPECT_EQ(cart->layer, LayerNamed("Road"));
    EXPECT_TRUE(Clone(Assets::Load<SceneObject>("TestLoadedCart"))->transform->Find("Axle/Right/Load"));
}

TEST_F(ContentTest, TemplatesMayReferToEachOtherButNotContainThemselves) {
    Ref<SceneObject> ring = Assets::Load<SceneObject>("TestRing");
    Ref<Link> link = ring->Get<Link>();
    // Two steps along the ring lead back to its start.
    EXPECT_EQ(link->next->Get<Link>()->next, ring);
    try {
        Assets::Load<SceneObject>("TestContainsItself");
        ADD_FAILURE();
    } catch (const ContentError& error) {
        EXPECT_THAT(error.what(), testing::EndsWith("the template contains itself"));
    }
}

TEST_F(ContentTest, ErrorsNameLineAndMember) {
    EXPECT_EQ(ErrorOf("{\n \"kind\": \"TestTable\",\n \"rows\": \"x\" }"), ":3: \"rows\": a whole number was expected, not a text");
    EXPECT_EQ(ErrorOf("{ \"kind\": \"TestTable\",\n \"rowz\": 1 }"), ":2: \"rowz\": TestTable has no such member");
    EXPECT_EQ(ErrorOf("{ \"kind\": \"Nothing\" }"), ":1: there is no class \"Nothing\"");
    EXPECT_EQ(ErrorOf("{ \"components\": [\n{ \"kind\": \"Cart\", \"spare\": \"#x\" }] }"),
              ":2: \"spare\": nothing in this file has the id \"x\"");
    EXPECT_EQ(ErrorOf("{ \"components\": [\n{ \"kind\": \"Wheel\", \"spokes\": 2 }] }"), ":2: \"spokes\": too few spokes");
    EXPECT_EQ(ErrorOf("{ \"children\": [\n{ \"within\": \"Nowhere\" }] }"), ":2: \"Nowhere\": there is no such object to be within");
    EXPECT_EQ(ErrorOf("{ \"components\": [], \"colour\": 1 }"), ":1: \"colour\": an object has no such member");
    // For something left out, the message names the component and its object, and the line is the
    // component's.
    EXPECT_EQ(ErrorOf("{ \"name\": \"Buy\", \"components\": [\n{ \"kind\": \"Button\" }] }"), ":2: Button of Buy needs a \"rect\"");
}

TEST_F(ContentTest, ALoadByAddressCallsBackLaterOrNever) {
    int called = 0;
    Ref<AssetLoad> good = Assets::LoadByAddress("TestCart"), bad = Assets::LoadByAddress("Nowhere"), released = Assets::LoadByAddress("TestCart");
    // Listening after the call is early enough, as loading reports only in a later frame.
    for (auto& load : {good, bad, released}) load->OnSucceeded += [&](AssetLoad&) { ++called; };
    released->Release();
    EXPECT_EQ(good->GetStatus(), AssetLoad::Status::Loading);
    LogCapture log;
    RunFrames(2);
    // Only the good load counts: the bad one failed, and the released one stays silent though its
    // address exists.
    EXPECT_EQ(called, 1);
    EXPECT_TRUE(good->Result<SceneObject>());
    EXPECT_EQ(bad->GetStatus(), AssetLoad::Status::Failed);
}

TEST_F(ContentTest, AHeldSceneStopsAtNineTenths) {
    Ref<SceneLoad> load = Scenes::Load("TestYard");
    // Five frames are plenty to load, but without leave to activate, the old scene stays and
    // progress waits at 0.9.
    load->allowActivation = false;
    RunFrames(5);
    EXPECT_FLOAT_EQ(load->progress, 0.9f);
    EXPECT_TRUE(scene->IsLoaded());
    bool oldWasOver = false;
    // Noted during the event itself: by the time listeners hear of the new scene, the old one must
    // already be unloaded.
    auto watch = [&](const Ref<Scene>& old, const Ref<Scene>&) { oldWasOver = !old->IsLoaded(); };
    Handler<const Ref<Scene>&, const Ref<Scene>&> handler(watch);
    Scenes::OnActiveChanged += handler;
    load->allowActivation = true;
    RunFrames(1);
    // The handler refers to local variables, so it must go before they do.
    Scenes::OnActiveChanged -= handler;
    EXPECT_TRUE(load->IsDone());
    EXPECT_TRUE(oldWasOver);
    EXPECT_FALSE(scene->IsLoaded());
    EXPECT_TRUE(Scenes::FindObject("Cart"));
}

TEST_F(ContentTest, AFailingListenerLeavesNoSceneHalfBegun) {
    LogCapture log;
    // The exception must end up in the log and stop neither the load nor the making of the scene's
    // objects.
    Handler<const Ref<Scene>&, const Ref<Scene>&> fails([](const Ref<Scene>&, const Ref<Scene>&) { throw std::runtime_error("oh"); });
    Scenes::OnActiveChanged += fails;
    Ref<SceneLoad> load = Scenes::Load("TestYard");
    RunFrames(3);
    Scenes::OnActiveChanged -= fails;
    EXPECT_TRUE(load->IsDone());
    EXPECT_TRUE(Scenes::FindObject("Cart"));
    EXPECT_TRUE(log.Has("oh"));
}

TEST_F(ContentTest, WhatIsMadeBetweenTwoScenesBelongsToTheNext) {
    Ref<SceneObject> made;
    // Runs when the old scene is gone and the next not yet active, so the object has to be given
    // to the next one.
    Handler<const Ref<Scene>&> make([&](const Ref<Scene>&) { made = SceneObject::Make("Between"); });
    Scenes::OnUnloaded += make;
    Ref<Scene> next = Scenes::LoadNow("TestYard");
    Scenes::OnUnloaded -= make;
    EXPECT_EQ(made->GetScene(), next.Get());
    Scenes::Unload(next);
    // The object went with its scene, and the reference to it now reads as empty.
    EXPECT_FALSE(made);
}

TEST_F(ContentTest, ScenesLeaveNothingBehind) {
    size_t afterTwo = 0;
    for (int i = 0; i < 20; ++i) {
        Scenes::LoadNow("TestYard");
        RunFrames(2);
        Scenes::Unload("TestYard");
        RunFrames(1);
        // Counting starts after the second round, so what the first rounds leave in memory for
        // good is allowed. The eighteen rounds that follow may not add a single object.
        if (i == 1) afterTwo = Lifetimes::Alive();
    }
    EXPECT_EQ(Lifetimes::Alive(), afterTwo);
}

}  // namespace
