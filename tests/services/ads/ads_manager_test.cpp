#include "services/ads/ads_manager.h"

#include "economy/store/store_variables.h"
#include "engine/audio/audio_listener.h"
#include "engine/services/ad_mediation.h"
#include "engine/services/device_file.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/ads/ad_events.h"
#include "support/menu_test.h"

using namespace Quenbrel;
using testing::ElementsAre;

namespace {

class AdsTest : public MenuTest {
protected:
    void SetUp() override {
        AdMediation::Use(nullptr);
        MenuTest::SetUp();
        listening.Add(StoreSystem::EventManager::OnRewardedLoadFailed, [this](std::string why) { failures.push_back(why); });
    }
    void TearDown() override {
        MenuTest::TearDown();
        DeviceFile::Use({});
    }
    static void Facts(const char* text) { DeviceFile::Use(Json::Parse(text)); }
    // As a button with a video for its price does it.
    void AskForVideo(std::function<void()> then = [] {}) {
        StoreSystem::EventManager::TryShowRewardedVideo({AnalyticItem{.ItemId = "fuel"}}, [this, then] {
            ++paid;
            scaleWhenPaid = Time::Scale();
            then();
        });
    }
    static bool Interstitial() {
        RunSeconds(1);
        const bool shown = StoreSystem::EventManager::ShowInterstitial();
        RunSeconds(2);
        return shown;
    }

    int paid = 0;
    float scaleWhenPaid = -1;
    std::vector<std::string> failures;
    const Ref<GlobalVariablesHolder_SO>& Globals() { return GlobalVariablesHolder_SO::Instance(); }
};

TEST_F(AdsTest, AWatchedVideoPaysOnceWhileTheGameIsStillFrozen) {
    Facts(R"({ "rewardedAds": { "seconds": 3, "watched": "ask" } })");
    AskForVideo();
    RunSeconds(2);
    EXPECT_TRUE(Eyes::SeesAnyOf("StandInAdvert"));
    EXPECT_TRUE(AudioListener::IsPaused());
    EXPECT_EQ(paid, 0);
    RunSeconds(8);
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(scaleWhenPaid, 0);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(AudioListener::IsPaused());
    EXPECT_FALSE(Common::EventManager::HasCurrentPopUp());
    EXPECT_TRUE(Globals()->IsRewardedVideoReady) << "the next one is fetched";
}

TEST_F(AdsTest, AVideoThatIsClosedEarlyPaysNothingAndTheGameGoesOn) {
    Facts(R"({ "rewardedAds": { "seconds": 5, "watched": "ask" } })");
    AskForVideo();
    RunSeconds(1);
    Click("Advert/Close");
    RunSeconds(6);
    EXPECT_EQ(paid, 0);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(Common::EventManager::HasCurrentPopUp());
}

TEST_F(AdsTest, ARewardThatAsksForAnotherVideoGetsThatOneToo) {
    Facts(R"({ "rewardedAds": { "seconds": 1 } })");
    AskForVideo([this] { AskForVideo(); });
    RunSeconds(8);
    EXPECT_EQ(paid, 2);
}

TEST_F(AdsTest, LoadingIsTriedTwiceForEachScene) {
    Facts(R"({ "rewardedAds": { "showFails": "no player", "calls": { "Load": { "fails": "nothing to show" } } } })");
    AskForVideo();
    RunSeconds(2);
    EXPECT_THAT(failures, ElementsAre("showfail_DisplayFailed", "loadfail_NoFill", "loadfail_NoFill", "request_limit"));
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(Globals()->IsRewardedVideoReady);

    failures.clear();
    Common::EventManager::SceneReadyToPlay();
    RunSeconds(2);
    EXPECT_THAT(failures, ElementsAre("loadfail_NoFill", "loadfail_NoFill", "request_limit"));
    EXPECT_EQ(paid, 0);
}

TEST_F(AdsTest, InterstitialsWaitForRacesAndKeepTheirDistance) {
    Facts(R"({ "interstitialAds": { "seconds": 1 }, "rewardedAds": { "seconds": 1 } })");
    EXPECT_FALSE(AdsManager::IsNetworkInterstitialReady());
    Globals()->PlayedRaceCount = 1;
    Common::EventManager::SceneReadyToPlay();
    Globals()->PlayedRaceCount = 3;
    EXPECT_FALSE(Interstitial());
    EXPECT_TRUE(AdsManager::IsNetworkInterstitialReady());

    Globals()->PlayedRaceCount = 4;
    EXPECT_TRUE(Interstitial());
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(Interstitial()) << "so soon after the last";

    RunSeconds(90);
    Globals()->ActiveTutorialGroup = "Welcome";
    EXPECT_FALSE(StoreSystem::EventManager::ShowInterstitial());
    Globals()->ActiveTutorialGroup.clear();
    StoreVariables_SO::Instance()->isNoAdsBought->Value = true;
    EXPECT_FALSE(Interstitial());
    AskForVideo();
    RunSeconds(3);
    EXPECT_EQ(paid, 1) << "videos are there all the same";
    StoreVariables_SO::Instance()->isNoAdsBought->Value = false;
    EXPECT_FALSE(Interstitial()) << "so soon after a video";
}

}  // namespace
