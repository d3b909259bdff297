#include "engine/services/service.h"

#include <fstream>

#include "engine/app/program.h"
#include "engine/services/ad_mediation.h"
#include "engine/services/device.h"
#include "engine/services/device_file.h"
#include "engine/services/notifications.h"
#include "engine/services/platform_player.h"
#include "engine/services/remote_configuration.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

struct ServicesTest : EngineTest {
    void Given(std::string_view file) {
        DeviceFile::Use(Json::Parse(file));
        StartAnew();
    }
    void StartAnew() {
        RemoteConfiguration::Use(nullptr);
        AdMediation::Use(nullptr);
        Notifications::Use(nullptr);
        Device::Use(nullptr);
        PlatformPlayer::Use(nullptr);
    }
    void TearDown() override {
        EngineTest::TearDown();
        DeviceFile::Use({});
        StartAnew();
    }
    // The calls that are in the log, each with what it came with.
    static std::vector<std::string> Calls() {
        std::vector<std::string> calls;
        std::ifstream file(Program::DataFolder() + "/services.log");
        for (std::string line; std::getline(file, line);) {
            Json call = Json::Parse(line);
            calls.push_back(call["service"].AsText() + "." + call["call"].AsText() +
                            (call.Has("with") ? call["with"].Text() : ""));
        }
        return calls;
    }
};

TEST_F(ServicesTest, AnswerAtOnceLateNeverOrWithAFailure) {
    struct Case {
        const char* file;
        double done;  // after so many seconds; 0 for never
        bool fails;
    };
    for (const Case& each :
         {Case{"{}", 0.05, false}, Case{R"({"remoteConfiguration":{"after":0.5}})", 0.55, false},
          Case{R"({"remoteConfiguration":{"after":5,"calls":{"Activate":{"after":0,"fails":"broken"}}}})", 0.05, true},
          Case{R"({"remoteConfiguration":{"silent":true}})", 0, false}, Case{R"({"network":false})", 0, false}}) {
        SCOPED_TRACE(each.file);
        Given(each.file);
        Task<> task = RemoteConfiguration::Get().Activate();
        EXPECT_FALSE(task.IsDone()) << "never inside the call";
        if (each.done > 0.1) {
            RunSeconds(each.done - 0.1);
            EXPECT_FALSE(task.IsDone());
            RunSeconds(0.1);
        } else {
            RunSeconds(each.done == 0 ? 30 : each.done);
        }
        EXPECT_EQ(task.IsDone(), each.done > 0);
        EXPECT_EQ(task.HasFailed(), each.fails);
        if (each.fails) EXPECT_THROW(task.Result(), ServiceError);
    }
}

TEST_F(ServicesTest, WhatWasFetchedIsThereAtTheNextStart) {
    Given(R"({"remoteConfiguration":{"values":{"races":3,"name":"a","table":{"x":[1,2]}}}})");
    EXPECT_TRUE(RemoteConfiguration::Get().Values().Empty());
    RemoteConfiguration::Get().FetchAndActivate();
    RunFrames(3);
    StartAnew();
    RemoteConfiguration::Get().Activate();
    RunFrames(3);
    auto values = RemoteConfiguration::Get().Values();
    EXPECT_EQ(values.At("races").text, "3");
    EXPECT_EQ(values.At("name").text, "a");
    EXPECT_EQ(values.At("table").text, R"({"x":[1,2]})");
    EXPECT_THAT(Calls(), testing::IsSupersetOf({"remoteConfiguration.FetchAndActivate", "remoteConfiguration.Activate"}));
}

TEST_F(ServicesTest, ConsentIsAskedForWhereTheLawWantsIt) {
    Given(R"({"adMediation":{"geography":"Gdpr","formStatus":"Required","consents":true,"consentText":"CP"}})");
    AdMediation& ads = AdMediation::Get();
    std::optional<AdMediation::Geography> geography;
    ads.OnInitialised += [&](AdMediation::Geography where) { geography = where; };
    EXPECT_EQ(ads.ConsentText(), std::nullopt);
    ads.Initialise({"unit"});
    RunFrames(3);
    EXPECT_EQ(geography, AdMediation::Geography::Gdpr);
    EXPECT_TRUE(ads.HasUserConsent());
    EXPECT_EQ(ads.ConsentText(), "CP");
    EXPECT_THAT(Calls(), testing::Contains(R"(adMediation.Initialise["unit"])"));
}

TEST_F(ServicesTest, EachAdvertThatIsShownIsHiddenAgain) {
    struct Case {
        const char* file;
        bool loads;
        std::vector<std::string> heard;
    };
    for (const Case& each : {Case{"{}", true, {"loaded", "displayed", "rewarded", "hidden"}},
                             Case{R"({"rewardedAds":{"watched":false}})", true, {"loaded", "displayed", "hidden"}},
                             Case{R"({"rewardedAds":{"fails":"none left"}})", true, {"none left", "it was not loaded"}},
                             Case{"{}", false, {"it was not loaded"}}}) {
        SCOPED_TRACE(each.file);
        Given(each.file);
        FullScreenAds& ads = AdMediation::Get().Rewarded();
        std::vector<std::string> heard;
        auto hears = [&](const char* what) { return [&heard, what](AdInfo) { heard.push_back(what); }; };
        ads.OnLoaded += hears("loaded");
        ads.OnDisplayed += hears("displayed");
        ads.OnRewarded += hears("rewarded");
        ads.OnHidden += hears("hidden");
        ads.OnLoadFailed += [&](AdInfo, AdError error) { heard.push_back(error.message); };
        ads.OnDisplayFailed += [&](AdInfo, AdError error) { heard.push_back(error.message); };
        if (each.loads) ads.Load("unit");
        RunFrames(3);
        ads.Show("unit");
        EXPECT_EQ(heard.size(), each.loads) << "never inside the call";
        RunSeconds(1.5);
        EXPECT_EQ(heard, each.heard);
        EXPECT_FALSE(ads.IsReady("unit"));
    }
}

TEST_F(ServicesTest, TheDeviceRemembersItsPlayer) {
    Given(R"({"notifications":{"answer":"Denied"},"device":{"model":"Phone","memory":{"total":100,"available":1}}})");
    EXPECT_EQ(Notifications::Get().Permission(), NotificationPermission::NotRequested);
    Notifications::Get().RequestPermission();
    EXPECT_EQ(Notifications::Get().Permission(), NotificationPermission::Pending);
    RunFrames(3);
    StartAnew();
    EXPECT_EQ(Notifications::Get().Permission(), NotificationPermission::Denied);

    Device& device = Device::Get();
    EXPECT_EQ(device.Model(), "Phone");
    EXPECT_TRUE(device.Memory().low);
    device.SetClipboard("id");
    EXPECT_EQ(device.Clipboard(), "id");
    EXPECT_EQ(device.UniqueId().size(), 32u);
    EXPECT_EQ(device.BuildId().size(), 40u);
    EXPECT_TRUE(device.OpenAddress("https://example.com"));
    EXPECT_FALSE(device.OpenAddress("file:///etc/passwd"));
    PlatformPlayer::Get().SignInAnonymously();
    RunFrames(3);
    EXPECT_TRUE(PlatformPlayer::Get().IsSignedIn());
}

TEST_F(ServicesTest, AWrongFactIsNamedWithItsLine) {
    Given("{\"device\":{\n\"power\":\"Steam\"}}");
    try {
        Device::Get().Power();
        ADD_FAILURE();
    } catch (const ContentError& error) {
        EXPECT_THAT(error.what(), testing::EndsWith(":2: \"device.power\": \"Steam\" is no PowerState"));
    }
}

TEST_F(ServicesTest, InputsComeInTheirTime) {
    // The clocks alone: in whole frames the engine's input takes them.
    auto wait = [] {
        for (int i = 0; i < 36; ++i) Clocks::BeginFrame();
    };
    double now = Time::UnscaledNow();
    DeviceFile::Use(Json::MakeObject(
        {{"inputs",
          Json::Array{
              Json::MakeObject({{"at", now + 1}, {"control", "<Keyboard>/w"}, {"value", 0}}),
              Json::MakeObject({{"at", now + 0.5}, {"control", "<Keyboard>/w"}, {"value", 1}}),
              Json::MakeObject({{"at", now + 0.5}, {"control", "<Gamepad>/leftStick"}, {"value", Json::Array{0.5, -1}}})}}}));
    EXPECT_TRUE(DeviceInputs::Take().empty());
    wait();
    auto inputs = DeviceInputs::Take();
    ASSERT_EQ(inputs.size(), 2u);
    EXPECT_EQ(inputs[0].control, "<Keyboard>/w");
    EXPECT_EQ(inputs[1].value, Vector3(0.5f, -1, 0));
    EXPECT_TRUE(DeviceInputs::Take().empty());
    wait();
    EXPECT_EQ(DeviceInputs::Take().size(), 1u);
    EXPECT_THROW(DeviceFile::Use(Json::Parse(R"({"inputs":[{"control":"x"}]})")), JsonError);
}

}  // namespace
