/*
 * Plays loads by hand, as a Begin followed by stage marks, and checks the lines that the recorder
 * logs about them. Timeline and recorder keep their state in statics, so the fixture resets the
 * one before each test and the other after it. Further tests read the policy that each arm's text
 * leads to, and feed a ControlWindow with times and frame lengths as plain arguments, which needs
 * no engine.
 */
#include "bench/camera_motion_blur_bench.h"
#include "bench/loading/graphics_bench_load_time.h"
#include "bench/loading/load_policy_arms.h"
#include "foundation/events/hubs.h"
#include "support/engine_test.h"

namespace {

using Stage = LoadTimeline::Stage;

class LoadTime : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        LoadTimeline::ResetStatics();
    }
    void TearDown() override {
        // The object found is used without a check, so a test of this fixture has to call Install
        // before it ends.
        DestroyNow(Scenes::FindFirst<GraphicsBenchLoadTime>()->object);
        GraphicsBenchLoadTime::Configure({});
        EngineTest::TearDown();
    }
    static void Install(const BenchConfig& config = {}) {
        GraphicsBenchLoadTime::Configure(config);
        GraphicsBenchLoadTime::Install();
    }
    static void Mark(std::initializer_list<Stage> stages) {
        for (const Stage stage : stages) LoadTimeline::Mark(stage);
    }
    static void GoTo(const std::string& scene, std::initializer_list<Stage> stages = {Stage::Ready, Stage::ReadyCallbacks}) {
        LoadTimeline::Begin(scene);
        Mark(stages);
    }
    // The first line that begins so, without the time at its end.
    std::string Line(const std::string& begin) const {
        // The 7 is the length of "DEVEDU ", cut off the front. The time is sought from the back,
        // so an earlier " t=" would stay in. Where no message fits, the text "no LOADTIME" or the
        // like makes a failed expectation say what was looked for.
        for (const std::string& message : log.messages)
            if (message.starts_with("DEVEDU " + begin)) return message.substr(7, message.rfind(" t=") - 7);
        return "no " + begin;
    }
    LogCapture log;
};

TEST_F(LoadTime, TheFirstLoadBeginsWithTheProgramAndEndsWithTheMenu) {
    Mark({Stage::Splash});
    RunFrames(6);
    Install();
    GoTo("FirstScene");  // on the way
    // Being ready in FirstScene does not end the boot load; the kind stays empty until MainMenu is
    // ready.
    EXPECT_EQ(GraphicsBenchLoadTime::LastKind, "");
    GoTo("MainMenu", {Stage::Shown, Stage::Garage, Stage::Ready, Stage::ConsentHeld, Stage::ReadyCallbacks});
    EXPECT_EQ(GraphicsBenchLoadTime::LastKind, "boot");
    EXPECT_TRUE(GraphicsBenchLoadTime::GarageAfterLast);

    const std::string line = Line("LOADTIME");
    EXPECT_THAT(line, testing::StartsWith("LOADTIME cycle=1 kind=boot from=- to=MainMenu cold=0 end=ready totalMs="));
    // Both scenes fall into the one boot cycle, so its begin, ready and readyCb were each marked
    // twice.
    EXPECT_THAT(line, testing::HasSubstr(" n=11 missing=firstLoaded,singletons,prefabs,init,firstActive,unloaded,unloadUnused,"
                                         "loadStart,sceneLoaded,activated,closeStart,closeUnused,preReady "
                                         "dup=beginx2,readyx2,readyCbx2 wallMs="));
    EXPECT_THAT(line, testing::EndsWith(",begin:0,shown:0,garage:0,ready:0,consentHeld:0,readyCb:0"));
}

TEST_F(LoadTime, ALoadThatNeverEndsIsSuperseded) {
    Install({.LoadArms = {"close", "tpa+upl16"}});
    GoTo("MainMenu");
    log.Clear();
    // Marked only as Shown, this second load stays open until the next Begin closes it as
    // superseded.
    GoTo("MainMenu", {Stage::Shown});
    // While cycle 2 is still open the next arm is already the second one, and cycle 3 then runs
    // under it.
    EXPECT_EQ(GraphicsBenchLoadTime::NextArm(), "tpa+upl16");
    GoTo("Racing", {Stage::Shown});
    EXPECT_THAT(Line("LOADTIME"),
                testing::StartsWith("LOADTIME cycle=2 kind=menu from=MainMenu to=MainMenu cold=0 end=superseded"));
    EXPECT_THAT(Line("LOADPOLICY at=cycle3"), testing::HasSubstr("spec=tpa+upl16 "));

    // Both listeners count in n and in the sum, 12 + 0.5 = 12.5, but only the slow one is listed
    // by name.
    CommonHub::ReadyListenerSink("Slow", 12);
    CommonHub::ReadyListenerSink("Quick", 0.5f);
    log.Clear();
    Mark({Stage::Ready, Stage::ReadyCallbacks});
    EXPECT_THAT(Line("LOADTIME"), testing::StartsWith("LOADTIME cycle=3 kind=race from=MainMenu to=Racing cold=0 end=ready"));
    EXPECT_EQ(Line("READYCB"), "READYCB cycle=3 arm=tpa+upl16 n=2 totalMs=12.5 Slow:12.0");
    EXPECT_FALSE(GraphicsBenchLoadTime::ControlWindowDone);

    // Marks that come after the end are logged as late, up to a limit: nine of them give eight
    // lines.
    for (int i = 0; i < 9; ++i) Mark({Stage::Warmup});
    const auto isLate = [](const std::string& line) { return line.starts_with("DEVEDU LOADTIME late cycle=3"); };
    EXPECT_EQ(std::ranges::count_if(log.messages, isLate), 8);

    RaceHub::RaceStarted();
    // The window covers ten seconds of control, so eleven are enough to close it and have its line
    // written. No intro was reported, which shows as introMs=-1.
    RunSeconds(11);
    EXPECT_TRUE(GraphicsBenchLoadTime::ControlWindowDone);
    EXPECT_THAT(Line("TRACKSTATE"), testing::StartsWith("TRACKSTATE cycle=3 arm=tpa+upl16 at=ready roots=0 "));
    EXPECT_THAT(Line("LOADCTRL"), testing::StartsWith("LOADCTRL cycle=3 arm=tpa+upl16 introMs=-1 controlMs=0 "));
}

TEST(LoadPolicyArms, BeginWithWhatTheGameHas) {
    const std::string usual = "close=True addr=True bootfps=60 upl=8 buf=32 skipu=True spawn=Sliced/50 pool=2/2.0 fade=250";
    // Parts apply from left to right, so a later one can undo an earlier one: pf80 and then
    // fade300 gives fade=300, while fade300 and then pf80 gives fade=0. An arm that starts with
    // ps7a0 has the usual settings switched off, whereas base and the empty arm keep them. 12.5
    // per second is shown rounded, as 13.
    for (const auto& [arm, line] : std::initializer_list<std::pair<std::string, std::string>>{
             {"ps7a0+addr", "spec=ps7a0+addr close=False addr=True bootfps=0 upl=0 buf=0 skipu=False spawn=Sliced/50"},
             {"tpa", "spawn=Async/50 "},
             {"tps12.5+poolms2.5+pool4", "spawn=Sliced/13 pool=4/2.5 "},
             {"pf80+fade300", "fade=300 gc=False rcskip=True tjoin=True rtp=True mskip=False dw=True"},
             {"fade300+pf80+rtp0", "fade=0 gc=False rcskip=True tjoin=True rtp=False mskip=False dw=True"},
             {"gc+dwforce+dwproc1+elpwarm0+pf10",
              "gc=True rcskip=False tjoin=False rtp=True mskip=True dw=True dwForce=True "
              "dwProc=True elpWarm=False levelUpl=8/32"},
             {"base+pre", "at=x spec=base+pre " + usual + " gc=False"},
             {"", "spec=- " + usual},
         }) {
        // A new capture for each arm, so that a line of the arm before cannot satisfy this one.
        const LogCapture log;
        ApplyLoadPolicy(arm, "x");
        EXPECT_TRUE(log.Has(line)) << arm << ": " << log.messages[0];
    }
}

TEST(ControlWindow, TakesTheIntroApartFromTheFirstSecondsOfControl) {
    ControlWindow window;
    window.OnIntro(99);  // before the loading screen has gone
    window.Open(100);
    window.Frame(100.03, 30);
    window.Frame(100.15, 120);
    window.OnControl(100.2);
    // A frame's start is its end less its length: 100.25 - 0.1 = 100.15 lies before control at
    // 100.2, so this frame belongs to the intro. The next one starts at 100.29 and belongs to the
    // window.
    window.Frame(100.25, 100);  // control came in its midst
    window.Frame(100.35, 60);
    // Ends 9.9 s after control and is still counted, as the longest. The frame at 110.3 lies past
    // the limit of 110.2; it closes the window and its 200 ms appear nowhere.
    window.Frame(110.1, 110);
    EXPECT_TRUE(window.IsOpen());
    window.Frame(110.3, 200);
    EXPECT_FALSE(window.IsOpen());
    // The intro came one second before Open, hence the negative introMs.
    EXPECT_EQ(window.FrameText(),
              "introMs=-1000 controlMs=200 introFrames=3 introN50=2 introMaxMs=120 win=10 winFrames=2 n50=2 n100=1 maxMs=110 "
              "maxAtS=9.90");
    // Each entry is start:length, with the start in milliseconds since Open: 100.15 - 0.12 =
    // 100.03 gives 30. The na fields wait for a match.
    EXPECT_EQ(window.HitchText(), "introFrames50=[30:120/na/na/na,150:100/na/na/na]");

    window.ForgetRace();
    window.Open(200);
    // Without control the window waits a minute: 60 s after Open it is still there, after 61 s it
    // has closed.
    window.Frame(260, 16);
    EXPECT_TRUE(window.IsOpen());
    window.Frame(261, 16);
    EXPECT_FALSE(window.IsOpen()) << "the race never began";
}

TEST(ControlWindow, FindsWhatALongFrameWentOn) {
    ControlWindow::IntroHitch hitch{.AtMs = 40, .Dt = 120};
    hitch.Match({.frame = 95, .main = 95});
    EXPECT_EQ(hitch.ToText(), "40:120/na/na/na") << "too different";
    hitch.Match({.frame = 100, .main = 90, .presentWait = 10, .gpu = 7});
    // The nearest length wins. 118 is only 2 off the hitch's 120, so its figures stand, with main
    // as 60 - 20 = 40.0 once the wait is taken off. Nothing of the 100 ms frame remains, not even
    // its gpu time, and the 110 ms frame, 10 off, comes too late to change anything.
    hitch.Match({.frame = 118, .main = 60, .presentWait = 20, .render = 3});
    hitch.Match({.frame = 110, .main = 1});
    EXPECT_EQ(hitch.ToText(), "40:120/40.0/na/3.0");
}

}  // namespace
