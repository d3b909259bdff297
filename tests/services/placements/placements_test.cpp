#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/services/in_game_ads.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/placements/anzu_clickable.h"
#include "services/placements/anzu_placements_controller.h"
#include "services/placements/anzu_third_party_manager.h"
#include "support/race_test.h"

namespace {

struct CountingAds : InGameAds {
    void Initialise(const Settings&) override { running = true; }
    void Uninitialise() override { running = false; }
    void Offer(Ref<AdSurface>) override {}
    void Interact(const AdSurface&, int) override { ++opened; }

    bool running = false;
    int opened = 0;
};

class PlacementsTest : public RaceTest {
protected:
    void SetUp() override {
        InGameAds::Use(service);
        RaceTest::SetUp();
        AnzuThirdPartyManager::Instance()->UnInitialize();
    }
    void TearDown() override {
        RaceTest::TearDown();
        InGameAds::Use(nullptr);
    }
    static void Begin(const char* remoteFlag) {
        // The flag has to be set before the event, which starts the placements. Null leaves the
        // remote values as they are.
        if (remoteFlag)
            GlobalVariablesHolder_SO::Instance()->GetRemoteVariable<RemoteConfig_SO<bool>>(remoteFlag)->runtimeValue = true;
        Quenbrel::Common::EventManager::FirstConsentState(true, true, "");
    }
    static Ref<AnzuPlacementsController> Board() {
        return Clone(Assets::Load<SceneObject>("AdvertFuel"), {0, -7, 20}, {})->GetInChildren<AnzuPlacementsController>();
    }
    static void HoldMiddle(double seconds) {
        InputDevices::Move("<Mouse>/position", Vector2{Window::Width() / 2.f, Window::Height() / 2.f});
        RunFrames(2);
        InputDevices::Move("<Mouse>/leftButton", 1.f);
        RunSeconds(seconds);
        InputDevices::Move("<Mouse>/leftButton", 0.f);
        RunFrames(2);
    }

    std::shared_ptr<CountingAds> service = std::make_shared<CountingAds>();
};

TEST_F(PlacementsTest, ABoardShowsItsOwnPictureUntilAnAdvertPlays) {
    Begin(nullptr);
    const auto board = Board();
    // A second board of the same channel, which must not lead to a second copy under the holder.
    Board();
    EXPECT_TRUE(board->anzuRenderer->forcedOff);
    board->anzuAd->OnPlaybackStarted();
    EXPECT_FALSE(board->anzuRenderer->forcedOff);
    EXPECT_FALSE(board->fallbackRenderer->IsEnabled());

    const Transform& holder = *AnzuThirdPartyManager::Instance()->AnzuInstanceHolder->transform;
    ASSERT_EQ(holder.ChildCount(), 1) << "one copy for the channel";
    EXPECT_EQ(holder.Child(0)->ChildCount(), 0);
    EXPECT_FALSE(holder.Child(0)->Get<AnzuPlacementsController>());

    EXPECT_TRUE(service->running);
    // Buying the removal of adverts stops the running service at once.
    Quenbrel::StoreSystem::EventManager::NoAdsBought(true);
    EXPECT_FALSE(service->running);
}

TEST_F(PlacementsTest, ItCanBeSwitchedOffFromAfar) {
    Begin("anzuForceClose");
    EXPECT_FALSE(service->running);
    EXPECT_FALSE(SceneObject::Make("Lamp")->Add<AnzuObjectToggleOnInit>()->IsObjectActive());
}

TEST_F(PlacementsTest, HoldingAnAdvertForASecondOpensIt) {
    Begin("anzuClickableAds");
    SceneObject::Make("Camera")->Add<Camera>();
    const auto board = Board();
    const Ref<Material> overlay = board->clickable->targetRenderer->SharedMaterial();
    HoldMiddle(1.2);
    // A full hold opens nothing while the advert is not clickable.
    EXPECT_EQ(service->opened, 0) << "it leads nowhere yet";

    board->anzuAd->isClickable = true;
    HoldMiddle(0.4);
    // The fill follows the share of a second that was held. Two frames after the release it is
    // still near 0.3, so it sinks gradually, and half a second later it is empty without anything
    // having opened.
    EXPECT_NEAR(overlay->GetFloat("_FillAmount"), 0.3, 0.1);
    RunSeconds(0.5);
    EXPECT_EQ(overlay->GetFloat("_FillAmount"), 0);
    EXPECT_EQ(service->opened, 0);

    HoldMiddle(1.2);
    EXPECT_EQ(service->opened, 1);
}

}  // namespace
