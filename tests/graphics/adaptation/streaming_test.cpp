/*
 * Checks which mip levels of a texture stay in memory and how the budget for them is settled
 * during a race. The fixture builds a small scene and collects the lines that the budget reports
 * through its Sink. Tells waits for a line of a given kind and reason, so a test reads as a
 * sequence: hold during the intro, set once the race runs, settle again after changes, and off
 * with the next load.
 */
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "engine/render/texture_streaming.h"
#include "engine/ui/views/game_event.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/ui_names.h"
#include "graphics/adaptation/mip_streaming_budget.h"
#include "support/race_test.h"

namespace {

using Budget = MipStreamingBudget;

// A box with a picture on it, under a sky with clouds.
class Streaming : public RaceTest {
protected:
    void SetUp() override {
        RaceTest::SetUp();
        Clone(Assets::Load<SceneObject>("Night"));
        camera = Clone(Assets::Load<SceneObject>("Camera"), {0, 0, -2}, {})->Get<Camera>();
        camera->area = {0, 0, 0.1f, 0.1f};
        Clone(Assets::Load<SceneObject>("Box"))->Get<Renderer>()->OwnMaterial()->SetTexture("_BaseMap", gravel);
        Budget::Sink = [this](const std::string& line) { lines.push_back(line); };
    }
    void TearDown() override {
        Screen::SetWatched(false);
        TextureStreaming::SetActive(false);
        RaceTest::TearDown();
        // Sink points into this fixture, so it is cleared before the fixture goes, but after the
        // race's own teardown may have reported.
        Budget::Sink = nullptr;
        // Puts back the bias of -1, which the race test changes to 0.
        Budget::Configure(true, 1.3f, -1, "test");
    }
    bool Tells(std::string_view what, std::string_view reason, double within = 2) {
        const auto isIt = [&](const std::string& line) {
            // The blanks around the reason make it match whole: "race" doesn't accept
            // "race/noNeed".
            return line.starts_with(Format("MIPSTREAM {0} ", what)) && line.find(Format(" reason={0} ", reason)) != line.npos;
        };
        const bool told = RunUntil([&] { return std::ranges::any_of(lines, isIt); }, within);
        // Cleared even after a failure, so each call sees just the lines since the one before it,
        // and the calls must follow the order of events.
        lines.clear();
        return told;
    }

    const Ref<Texture> gravel = Assets::Load<Texture>("Gravel"), clouds = Assets::Load<Texture>("Clouds");
    Ref<Camera> camera;
    std::vector<std::string> lines;
};

TEST(StreamingBudget, IsTheNeedAndAMarginBetweenWhatIsDesiredAndAllThereIs) {
    // The margin is the larger of need times factor and desired plus 16: here 130 against 166.
    // With factor 2 it is 200 against 166. The total caps the third at 160, but in the last the
    // desired 150 wins over a total of 120.
    EXPECT_EQ(Budget::BudgetMB(100, 150, 400, 1.3f, 16), 166);
    EXPECT_EQ(Budget::BudgetMB(100, 150, 400, 2, 16), 200);
    EXPECT_EQ(Budget::BudgetMB(100, 150, 160, 1.3f, 16), 160);
    EXPECT_EQ(Budget::BudgetMB(100, 150, 120, 1.3f, 16), 150);
}

TEST_F(Streaming, OverTheBudgetAFarTextureShrinksUntilTheCameraComesNearOrItIsPinned) {
    Screen::SetWatched(true);
    TextureStreaming::SetActive(true);
    TextureStreaming::BudgetMB = 4096;
    camera->transform->SetPosition({0, 0, -20});
    RunFrames(3);
    const int64_t whole = gravel->Bytes();
    EXPECT_EQ(whole, 512 * 512 * 4 * 4 / 3);
    // The budget has room for everything, so the texture stays whole although the distant camera
    // needs far less.
    EXPECT_LT(TextureStreaming::Now().desired, TextureStreaming::Now().current - whole / 2);

    TextureStreaming::BudgetMB = 0;
    RunSeconds(0.6);
    // An unneeded level isn't dropped at once: it is still there after 0.6 seconds and gone by
    // 1.2.
    EXPECT_EQ(gravel->Bytes(), whole);
    RunSeconds(0.6);
    const int64_t far = gravel->Bytes();
    // Each level down leaves about a quarter, so under a hundredth means at least four levels:
    // three would leave 1/64.
    EXPECT_LT(far, whole / 100);
    camera->transform->SetPosition({0, 0, -2});
    RunFrames(3);
    EXPECT_GT(gravel->Bytes(), far * 16);
    gravel->requestedMip = 0;
    RunFrames(3);
    EXPECT_EQ(gravel->Bytes(), whole);
    // Takes the pin off, so the loaded texture isn't left pinned after the test.
    gravel->requestedMip.reset();
}

TEST_F(Streaming, ARaceSettlesAfterItsIntroAgainOnEachChangeAndEndsWithTheNextLoad) {
    Screen::SetWatched(true);
    Budget::BeginRace();
    EXPECT_TRUE(Tells("hold", "intro"));
    RaceHub::RaceStarted();
    EXPECT_TRUE(Tells("set", "race"));
    EXPECT_EQ(TextureStreaming::BudgetMB, Budget::TargetMB());
    EXPECT_TRUE(clouds->requestedMip == 0 && camera->Get<StreamingController>()->mipBias == -1);

    // The pin is removed from outside, and the budget must notice and restore it.
    clouds->requestedMip.reset();
    EXPECT_TRUE(Tells("repin", "lost1"));
    TextureStreaming::BudgetMB -= 1;
    EXPECT_TRUE(Tells("raise", "need"));
    TextureDetail::SetMipLimit(1);
    EXPECT_TRUE(Tells("set", "mipLimit"));
    Screen::SetSurface(160, 90);
    EXPECT_TRUE(Tells("set", "surface"));
    Budget::Configure(true, 1.3f, 0, "sharpness");
    EXPECT_TRUE(Tells("set", "sharpness"));
    // Tier 1 switches streaming off in the middle of the race, and tier 2 brings it back with a
    // new settling.
    CommonHub::SettingsChanged(1);
    EXPECT_TRUE(Tells("gate", "tier") && !TextureStreaming::IsActive());
    CommonHub::SettingsChanged(2);
    EXPECT_TRUE(Tells("set", "tier"));

    GameEvents::Send(GameEventNameStrings::StartLoadScene);
    EXPECT_TRUE(Tells("off", "load"));
    EXPECT_FALSE(TextureStreaming::IsActive() || Budget::InRace() || clouds->requestedMip);
}

TEST_F(Streaming, SettlesOnlyAfterEachRendererHasBeenAskedTwice) {
    const int usual = std::exchange(TextureStreaming::RenderersPerFrame, 2);
    for (int i = 0; i < 20; ++i) Clone(Assets::Load<SceneObject>("Box"), {0, 0, -50}, {});  // with no texture that streams
    Screen::SetWatched(true);
    Budget::BeginRace();
    RaceHub::RaceStarted();
    EXPECT_TRUE(RunUntil(Budget::Settling, 1));
    // Twenty boxes and the fixture's own make 21 renderers. Asking each twice, two a frame, takes
    // 21 frames, and the minimum of settling follows. Two frames short of that sum it must still
    // be settling.
    RunFrames(21 + Budget::MinSettleFrames - 2);
    EXPECT_TRUE(Budget::Settling());
    EXPECT_TRUE(Tells("set", "race"));
    TextureStreaming::RenderersPerFrame = usual;
}

TEST_F(Streaming, WithoutAStartOrAPictureItEndsAtItsCeiling) {
    Budget::BeginRace();
    // The start never comes, so the intro runs into its time limit, and without a watched screen
    // no need is measured.
    EXPECT_TRUE(Tells("set", "race/introTimeout/noNeed", 40));
    EXPECT_EQ(TextureStreaming::BudgetMB, 4096);
    RaceHub::RaceStarted();
    EXPECT_TRUE(Tells("set", "race/noNeed", 10));
}

}  // namespace
