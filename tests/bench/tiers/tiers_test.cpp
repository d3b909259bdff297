// What a run sets, and what the player finds afterwards.
#include "bench/camera_motion_blur_bench.h"
#include "bench/tiers/settings_snapshot.h"
#include "engine/storage/preferences.h"
#include "foundation/events/common.h"
#include "foundation/events/subscriptions.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "support/engine_test.h"

namespace {

using Bench = CameraMotionBlurBench;
namespace CommonHub = Quenbrel::Common::EventManager;

constexpr const char* kPlayers =
    "HIGH/custom:False/res3/tex3/dist3/sh3/pp3/fps60/refl:True2/mb:True1/post:True/aa:True/bloom:True1/flare:False1/mirror:True2/"
    "cam1";

class BenchTiers : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        SettingsVariablesHolder_SO& settings = Settings();
        settings.qualitySettings = QualitySettings::HIGH;
        settings.isGraphicsCustom = false;
        for (const auto& step : {settings.graphicsResolution, settings.graphicsTextureQuality, settings.graphicsRenderDistance,
                                 settings.graphicsShadows, settings.graphicsPostProcessing})
            step->Value = 3;
        settings.targetFPS->Value = 60;
        settings.graphicsRealtimeReflections->Value = settings.graphicsMotionBlur->Value = true;
        settings.graphicsReflectionQuality->Value = 2;
        settings.graphicsMotionBlurQuality->Value = 1;
        settings.graphicsPostMaster = settings.graphicsAntiAliasing = settings.graphicsBloom = settings.graphicsRearMirror = true;
        settings.graphicsBloomQuality = settings.graphicsLensFlareQuality = settings.preferredRaceCameraMode->Value = 1;
        settings.graphicsLensFlare = false;
        settings.graphicsMirrorQuality = 2;
        settings.graphicsShadowsOn = true;
        subscriptions.Add(CommonHub::OnSettingsChanged, [this](int tier) { announced += "tier" + ToText(tier) + " "; });
        subscriptions.Add(CommonHub::OnGraphicsSettingChanged, [this] { announced += "details "; });
        subscriptions.Add(CommonHub::OnTargetFPSChanged, [this](int fps) { announced += "fps" + ToText(fps); });
    }
    void TearDown() override {
        subscriptions.Clear();
        PlayersSettings::GiveBack();
        RunFrames(5);
        EngineTest::TearDown();
    }
    static SettingsVariablesHolder_SO& Settings() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }
    static std::string Now() { return BenchSettingsSnapshot::Capture().ToText(); }

    Subscriptions subscriptions{nullptr};
    std::string announced;
    LogCapture log;
};

TEST_F(BenchTiers, SetWhatTheyName) {
    EXPECT_EQ(Now(), kPlayers);
    Bench::ApplyTier("Odd");
    Bench::ApplyTierLikeSettingsScreen("low");
    Bench::ApplyCameraMode("cockpit");
    EXPECT_EQ(Now(), kPlayers);
    EXPECT_FALSE(PlayersSettings::AreKept());

    Bench::ApplyTier("VeryLow", true);
    EXPECT_TRUE(log.Has("DEVEDU TIERFPS tier=VeryLow fps=30 rule=bench0 panelHz="));
    EXPECT_THAT(Now(), testing::StartsWith("VERY_LOW/custom:False/res0/tex0/dist0/sh0/pp0/fps30/refl:True2/mb:True1/"));
    EXPECT_EQ(announced, "tier0 details fps30");

    announced.clear();
    Bench::ApplyTierLikeSettingsScreen("Ultra");
    EXPECT_THAT(Now(), testing::StartsWith("ULTRA/custom:False/res4/tex4/dist4/sh4/pp4/fps30/refl:True4/mb:True4/"));
    EXPECT_EQ(announced, "tier4 details ");

    announced.clear();
    EXPECT_EQ(Bench::ApplyCustom("post+bloom+res0+tex4+sh0+mirror"), 1);
    EXPECT_THAT(Now(), testing::HasSubstr("/custom:True/res0/tex4/dist1/sh0/pp1/fps60/refl:False"));
    EXPECT_THAT(Now(), testing::HasSubstr("/post:True/aa:False/bloom:True"));
    EXPECT_EQ(announced, "tier1 details fps60");

    Bench::ApplyCameraMode("Cockpit");
    EXPECT_THAT(Now(), testing::EndsWith("/cam4"));
}

TEST_F(BenchTiers, ThePlayersSettingsComeBack) {
    Bench::ApplyTierLikeSettingsScreen("VeryLow");
    EXPECT_FALSE(Settings().graphicsShadowsOn);
    const std::string left = Preferences::GetText("bench.playersSettings");
    Bench::ApplyCustom("low");
    PlayersSettings::GiveBack();
    EXPECT_EQ(Now(), kPlayers);
    EXPECT_TRUE(Settings().graphicsShadowsOn);
    EXPECT_FALSE(Preferences::Has("bench.playersSettings"));

    SCOPED_TRACE("after a run that was killed");
    Settings().isGraphicsCustom = true;
    Settings().graphicsShadowsOn = false;
    Preferences::SetText("bench.playersSettings", left);
    CommonHub::SaveLoaded();
    EXPECT_EQ(Now(), kPlayers);
    EXPECT_TRUE(Settings().graphicsShadowsOn);
    EXPECT_FALSE(Preferences::Has("bench.playersSettings"));
}

}  // namespace
