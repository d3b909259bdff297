/*
 * Checks the warm-ups that prepare shaders and graphics states before a race, mostly through the
 * lines they log. One group replays recorded traces on a bare engine, and the other runs the whole
 * first-race warm-up in a loaded race. Whether a warm-up runs depends on statics, which stand for
 * the process, and on a stamp in the preferences, which outlasts it. The tests reset one and keep
 * the other to play a second launch. Each routine is run to its end and judged by its last line,
 * save one that is abandoned halfway.
 */
#include "engine/render/camera.h"
#include "engine/render/gl.h"
#include "engine/render/quality.h"
#include "engine/render/screen.h"
#include "engine/storage/preferences.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/resource_reference.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/scenes/load_policy.h"
#include "graphics/warmup/first_race_draw_warmup.h"
#include "graphics/warmup/pso_warmup.h"
#include "graphics/warmup/scene_upload.h"
#include "presentation/impacts/impact_fx_system.h"
#include "presentation/warmup/race_draw_warmup.h"
#include "support/race_test.h"

namespace {

using testing::Contains;
using testing::HasSubstr;

// After the two header lines each state gives shader, pass, keywords, vertex layout, attachments
// and sample count. A slash in the layout starts the next vertex stream, so Uv0 is in stream 0 and
// Position and Normal are in stream 1.
const std::string kTwoStates =
    "api OpenGL\nlevel Android - High\n"
    "Lit | Main | _EMISSION | Uv0:4 / Position:3 Normal:3 | Rgba16F Depth | 4\n"
    "Unlit | Main | | Position:3 Color:4b | Rgba8 | 1\n";

// Shared by the tests on a bare engine and those in a race, hence the template. It gathers the log
// lines of two warm-ups and undoes the static settings that the tests change, since those would
// otherwise reach the next test.
template <class Base>
class Warming : public Base {
protected:
    void SetUp() override {
        Base::SetUp();
        PsoWarmup::Sink = FirstRaceDrawWarmup::Sink = [this](const std::string& line) { lines.push_back(line); };
    }
    void TearDown() override {
        Screen::SetWatched(false);
        LoadPolicy::FirstRaceWarmPerProcess = false;
        LoadPolicy::FirstRaceDrawWarmup = true;
        PsoWarmup::ResetStatics();
        FirstRaceDrawWarmup::ResetStatics();
        RaceDrawWarmup::ResetStatics();
        Base::TearDown();
    }
    std::string LastLineOf(Routine routine) {
        // The empty line keeps back() valid when a routine logs nothing. Starting afresh also
        // means that later checks on lines see the latest run alone.
        lines = {""};
        for (const RunningRoutine running = StartRoutine(std::move(routine)); running;) Base::RunFrames();
        return lines.back();
    }
    std::vector<std::string> lines;
};

class StateWarmup : public Warming<EngineTest> {
protected:
    void SetUp() override {
        Warming::SetUp();
        // The set is a loaded asset that others may share, so its entries are kept here and put
        // back in TearDown.
        authored = set->entries;
        // A stamp left by an earlier run would make the first launch skip.
        Preferences::Delete("quenbrel.psoWarm.Android.3");
        Quality::SetLevel("Android - High");
    }
    void TearDown() override {
        set->entries = authored;
        Warming::TearDown();
    }
    // As in a new process.
    std::string Launch(
        const std::string& trace, const std::function<void(PsoWarmupSet_SO::Entry&)>& change = [](auto&) {}) {
        // The sink is carried across the reset so that the lines still arrive in this fixture.
        const GraphicsLogSink sink = PsoWarmup::Sink;
        PsoWarmup::ResetStatics();
        PsoWarmup::Sink = sink;
        set->entries = {{.platform = "android", .tier = 3, .trace = New<TextAsset>(), .slice = 1}};
        set->entries[0].trace->text = trace;
        set->OnLoaded();
        // The change comes last, after the statics are reset and the entry is loaded, so that an
        // override set in it survives until the run.
        change(set->entries[0]);
        return LastLineOf(PsoWarmup::Run(nullptr));
    }

    const Ref<PsoWarmupSet_SO> set = Assets::Load<PsoWarmupSet_SO>(PsoWarmupSet_SO::ResourcePath);
    List<PsoWarmupSet_SO::Entry> authored;
};

TEST_F(StateWarmup, RunsOnceForABuildAndATrace) {
    // This is the 64-bit FNV-1a hash of "a". The stamp is compared by this hash, so another
    // algorithm would make stored stamps worthless and warm up everyone again.
    EXPECT_EQ(PsoWarmupSet_SO::Hash("a"), "af63dc4c8601ec8c");
    EXPECT_THAT(Launch(kTwoStates), testing::AllOf(HasSubstr("WARMUP done=2/2"), HasSubstr("end=warm warmed=True var=2")));
    const int64_t programs = GraphicsMemory::programs;
    // The warm-up has already built this variant, so asking for it must leave the program count as
    // it was.
    Shader::Find("Lit")->Program(0, Shader::Find("Lit")->KeywordBit("_EMISSION"));
    EXPECT_EQ(GraphicsMemory::programs, programs);
    EXPECT_EQ(gl.GetError(), GLenum{GL_NO_ERROR});

    // The first skip comes from the statics, as nothing was reset. Launch then resets them and the
    // stored stamp takes over, until the mode, the entry or a changed trace overrules it. A single
    // added newline is enough to change the hash.
    EXPECT_EQ(LastLineOf(PsoWarmup::Run(nullptr)), "WARMUP skip reason=process entry=Android.3 mode=Asset");
    EXPECT_THAT(Launch(kTwoStates), HasSubstr("reason=stamp key=" + PsoWarmupSet_SO::Hash(kTwoStates).substr(0, 8) + " "));
    EXPECT_THAT(Launch(kTwoStates, [](auto&) { PsoWarmup::Override = PsoWarmup::Mode::Force; }), HasSubstr("end=warm"));
    EXPECT_THAT(Launch(kTwoStates, [](auto& entry) { entry.everyLaunch = true; }), HasSubstr("end=warm"));
    EXPECT_THAT(Launch(kTwoStates + "\n"), HasSubstr("end=warm"));
}

TEST_F(StateWarmup, WhatDoesNotComeAboutIsToldAndNotStamped) {
    std::string gone = "api OpenGL\n";
    // None of these nine shaders exists. With one state to a slice the run gives up after three
    // slices without progress, well before the ninth.
    for (int i = 0; i < 9; ++i) gone += Format("Gone{0} | Main | | Position:3 | Rgba8 | 1\n", i);
    EXPECT_THAT(Launch(gone), testing::AllOf(HasSubstr("end=stall warmed=False"), HasSubstr("slices=3 ")));
    EXPECT_THAT(Launch(kTwoStates, [](auto& entry) { entry.budgetSeconds = 0; }), HasSubstr("end=budget"));
    EXPECT_THAT(Launch(kTwoStates, [](auto& entry) { entry.enabled = false; }), HasSubstr("reason=disabled"));
    EXPECT_THAT(Launch(kTwoStates, [](auto& entry) { entry.tier = 1; }), HasSubstr("reason=noEntry"));
    EXPECT_THAT(Launch("api Other\n"), testing::AllOf(HasSubstr("reason=api"), HasSubstr("api=Other runtimeApi=OpenGL")));
    // In turn: no text, a state cut short, an unknown vertex attribute and a sample count that is
    // no number. All are refused on loading, before a slice is run.
    for (const char* damaged :
         {"", "api OpenGL\nLit", "api OpenGL\nLit | Main | | Place:3 | Rgba8 | 1", "api OpenGL\nLit | Main | | | Rgba8 | x"})
        EXPECT_THAT(Launch(damaged), HasSubstr("reason=load"));
    // None of the launches above may leave a stamp, or the next launch would skip work that was
    // never done.
    EXPECT_FALSE(Preferences::Has("quenbrel.psoWarm.Android.3") || PsoWarmup::Running());

    // States with just shader, pass and keywords are still accepted and told as legacy. Three of
    // them at two to a slice take two slices.
    EXPECT_THAT(Launch("api OpenGL\nLit | Main |\nLit | Shadow |\nUnlit | Main |\n", [](auto& entry) { entry.slice = 2; }),
                testing::AllOf(HasSubstr("warmed=True"), HasSubstr("slices=2 slice=2 legacy=True")));
}

TEST_F(StateWarmup, EachTierHasATraceThatCanBeDrawnToItsEnd) {
    StateRehearsal rehearsal;
    for (int tier = 0; tier < 5; ++tier) {
        const auto trace = GraphicsStateCollection::FromText(set->Find("Android", tier)->trace->text);
        ASSERT_TRUE(trace && trace->StateCount() > 20);
        for (const ShaderVariant& variant : trace->variants) {
            SCOPED_TRACE(variant.shaderName + " " + variant.passName);
            EXPECT_TRUE(variant.GetShader());
            for (const GraphicsState& state : variant.states)
                EXPECT_TRUE(rehearsal.MeshFor(state.vertex) && !state.attachments.empty());
        }
        // Writing a trace back must give the same text, since the stamp depends on the hash of
        // that text.
        EXPECT_EQ(trace->ToText(), set->Find("Android", tier)->trace->text);
    }
}

TEST_F(StateWarmup, TheReplayDrawsWhatTheFilterSelectsOneStateAFrame) {
    // SetUp connects the other two warm-ups, so this one borrows their sink.
    RaceDrawWarmup::Sink = PsoWarmup::Sink;
    const std::string trace =
        kTwoStates + "Lit | Main | _EMISSION | | Rgba8 | 1\nLit | Main | _NORMALMAP _ALPHATEST_ON | Position:3 | R8 | 1\n";
    EXPECT_EQ(LastLineOf(RaceDrawWarmup::Run(trace, "A", "k")), "DRAWWARM skip reason=off");
    RaceDrawWarmup::Override = RaceDrawWarmup::Mode::On;
    EXPECT_EQ(LastLineOf(RaceDrawWarmup::Run(std::nullopt, "A", "k")), "DRAWWARM skip reason=noTrace entry=A");
    EXPECT_THAT(LastLineOf(RaceDrawWarmup::Run(trace, "A", "k")), HasSubstr("drawn=0 selected=0"));

    // The replay takes a living material with the same keywords, though they are given here in
    // another order. Its name is logged with an underscore for the space.
    const Ref<Material> lamp = New<Material>("Lit");
    lamp->name = "A lamp";
    lamp->SetKeywords({"_ALPHATEST_ON", "_NORMALMAP"});
    // Bars separate alternatives, a plus joins parts that must all match, and a part may be a
    // piece of a name. The first alternative finds the _NORMALMAP state, the second both _EMISSION
    // states. One of those has no vertex layout to build a mesh from, so two are drawn and one is
    // skipped.
    RaceDrawWarmup::Filter = "Lit+_NORMAL|_EMISSION";
    const int frame = Time::Frame();
    EXPECT_THAT(LastLineOf(RaceDrawWarmup::Run(trace, "A", "k")), HasSubstr("drawn=2 selected=2 skipped=1"));
    // One frame goes to each drawn state and none to the skipped one.
    EXPECT_EQ(Time::Frame() - frame, 2);
    EXPECT_THAT(lines,
                Contains(HasSubstr("att=Rgba16F,Depth(d)/x4/sp0 va=Uv0:Float32x4@s0,Position:Float32x3@s1,Normal:Float32x3@s1")));
    EXPECT_THAT(lines, Contains(HasSubstr("skip reason=mesh shader=Lit kw=_EMISSION")));
    EXPECT_THAT(lines, Contains(HasSubstr("kw=_NORMALMAP,_ALPHATEST_ON mat=A_lamp")));
}

TEST_F(StateWarmup, AListCollectsEachVariantOnceForALayer) {
    // The description drops empty entries and unknown flags and puts the flags in a fixed order,
    // so lists that differ only in spelling read the same.
    EXPECT_THAT(RaceDrawWarmup::DescribeList("A+K1+K2@rx||A@|@s?"), testing::ElementsAre("A+K1+K2@xr", "A", "@s"));
    const Ref<Material> plain = New<Material>("Lit"), glowing = plain->Copy(), twin = plain->Copy();
    for (const Ref<Material>& material : {glowing, twin}) material->SetKeywords({"_TESTED"});
    EXPECT_TRUE(RaceDrawWarmup::ListSelects("Un|Li+_TESTED", glowing) && !RaceDrawWarmup::ListSelects("Un|Li+_TESTED", plain));
    for (const int layer : {17, 17, 19}) {
        const Ref<MeshRenderer> renderer = SceneObject::Make("Thing", nullptr, false)->Add<MeshRenderer>();
        renderer->object->layer = layer;
        renderer->shadowCasting = ShadowCasting::Off;
        renderer->SetSharedMaterials({plain, glowing, nullptr});
    }
    RaceDrawWarmup::Sink = PsoWarmup::Sink;
    RaceDrawWarmup::LiveList = "Lit+_TESTED@x|No such";
    RaceDrawWarmup::Collection found;
    // Two layers, each with shadows off and on, make four. The second renderer on layer 17, the
    // equal material twin and the empty slot add nothing.
    ASSERT_EQ(found.CollectList(), 4);
    EXPECT_TRUE(found.items[3].material == glowing && found.items[3].layer == 19 && found.items[3].shadows == ShadowCasting::On);
    EXPECT_EQ(found.items[3].source, "list:Lit:xf");
    EXPECT_THAT(lines, testing::ElementsAre("DRAWWARM live miss entry=No_such"));
}

class FirstRace : public Warming<RaceTest> {
protected:
    void SetUp() override {
        Warming::SetUp();
        // This selects level 0, which is why the entry and the preference key end in Android.0.
        CommonHub::SettingsChanged(0);
        RaceDrawWarmup::LiveBooth = false;
    }
    const std::string key = "quenbrel.drawWarm.Android.0";
};

TEST_F(FirstRace, AfterTheWarmUpsNeitherTheIntroNorSparksNeedAShaderOrAMesh) {
    Choose("ch1_career/3");
    Load({.screens = true});
    Screen::SetWatched(true);
    RaceDrawWarmup::LiveBooth = true;
    LastLineOf(PsoWarmup::Run(nullptr));
    std::vector<float> progress;
    EXPECT_THAT(LastLineOf(FirstRaceDrawWarmup::Run([&](float part) { progress.push_back(part); })),
                HasSubstr("DRAWWARM first done reason=stamp perProcess=0 entry=Android.0 stamped=True fail=-"));
    EXPECT_THAT(lines, Contains(testing::AllOf(HasSubstr("poses=5"), HasSubstr("cam=1 car=1 fx=6 fail=0"))));
    EXPECT_THAT(lines, Contains(HasSubstr("DRAWWARM live booth shotMs=")));
    // A loading bar is fed from these values, so they may not fall and must end at exactly 1.
    EXPECT_TRUE(std::ranges::is_sorted(progress) && progress.back() == 1);
    EXPECT_EQ(Preferences::GetText(key), BuildStamp() + "|8");
    EXPECT_FALSE(FirstRaceDrawWarmup::Due() || Scenes::FindObject("RaceDrawWarmup"));
    // The rest of the scene is uploaded before the count is taken, so that its programs are not
    // blamed on the intro.
    LastLineOf(UploadScene());
    Screen::SetWatched(false);

    const int64_t programs = GraphicsMemory::programs;
    RunIntro();
    for (int second = 0; second < 6; ++second) {
        RunSeconds(1);
        // Sparks are set off once a second and the screen is read after them, so that they are
        // really drawn while the program count is watched.
        ImpactFxSystem::Instance->WarmupEmit(Player()->Position() + Vector3::Up(), Player()->Right());
        RunFrames();
        Screen::Read();
    }
    EXPECT_EQ(GraphicsMemory::programs, programs);
}

TEST_F(FirstRace, IsDueAgainForACustomSelectionOrWhereEachProcessNeedsIt) {
    RaceDrawWarmup::LiveList.clear();
    LastLineOf(FirstRaceDrawWarmup::Run(nullptr));
    EXPECT_EQ(LastLineOf(FirstRaceDrawWarmup::Run(nullptr)), "DRAWWARM first skip reason=stamp perProcess=0 entry=Android.0");
    LoadPolicy::FirstRaceWarmPerProcess = true;
    EXPECT_THAT(LastLineOf(FirstRaceDrawWarmup::Run(nullptr)), HasSubstr("skip reason=process"));
    // This plays a new process: the stamp is still stored, but with the per-process policy it no
    // longer counts.
    FirstRaceDrawWarmup::ResetStatics();
    EXPECT_TRUE(FirstRaceDrawWarmup::Due());
    LoadPolicy::FirstRaceWarmPerProcess = false;

    GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->isGraphicsCustom = true;
    // A custom selection adds c and 19 single digits to the stamp. The stored one no longer
    // matches, so the warm-up is due again.
    EXPECT_THAT(FirstRaceDrawWarmup::Stamp(), testing::ContainsRegex("\\|8\\|c[0-9](,[0-9]){18}$"));
    EXPECT_TRUE(FirstRaceDrawWarmup::Due());
    LoadPolicy::FirstRaceDrawWarmup = false;
    EXPECT_FALSE(FirstRaceDrawWarmup::Due());
}

TEST_F(FirstRace, AbandonedInAPoseItPutsTheCameraBackAndStampsNothing) {
    Choose("ch1_career/1");
    Load({.traffic = false});
    const Ref<Camera> camera = Camera::Main();
    const Vector3 place = camera->transform->Position();
    // The warm-up moves the camera in the event before rendering, so the event is raised by hand.
    // The result is the distance from a point 1.6 m above the car.
    const auto offTheCarWhenDrawn = [&] {
        Camera::OnBeforeRender(*camera);
        return (camera->transform->Position() - Player()->Position() - Vector3::Up() * 1.6f).Length();
    };
    const auto hasSparks = [] { return ImpactFxSystem::Instance->WarmupState().find("=1") != std::string::npos; };
    {
        // Leaving the block destroys the routine in the middle of a pose, and its cleanup has to
        // happen then.
        SteppedRoutine warmup(FirstRaceDrawWarmup::Run(nullptr));
        while (!hasSparks()) ASSERT_TRUE(warmup.Step());
        EXPECT_NEAR(offTheCarWhenDrawn(), RaceDrawWarmup::PoseRadius, 0.01f);
    }
    // Raised for its effect alone: a handler left behind would move the camera away again.
    offTheCarWhenDrawn();
    EXPECT_LT(Distance(camera->transform->Position(), place), 0.01f);
    EXPECT_FALSE(hasSparks() || RaceDrawWarmup::Sink);
    EXPECT_TRUE(FirstRaceDrawWarmup::Due());
}

TEST_F(FirstRace, OneThatFailsOrTakesTooLongIsCleanedUpAndNotTriedAgain) {
    Choose("ch1_career/1");
    Load({.traffic = false});
    LoadPolicy::FirstRaceWarmPerProcess = true;
    const LogCapture log;
    // An exception from the progress callback must end in a logged failure, not escape the
    // routine, and the same process must not try again.
    EXPECT_THAT(LastLineOf(FirstRaceDrawWarmup::Run([](float) { throw std::range_error("no bar"); })), HasSubstr("range_error"));
    EXPECT_THAT(LastLineOf(FirstRaceDrawWarmup::Run(nullptr)), HasSubstr("skip reason=failed"));

    FirstRaceDrawWarmup::Force = true;
    Time::SetScale(0);
    // Steps of 8 s pass the 15 s limit on the second one, at 16 s. Game time stands still
    // meanwhile, so the limit has to run on another clock.
    Clocks::DriveByHand(8);
    EXPECT_THAT(LastLineOf(FirstRaceDrawWarmup::Run(nullptr)), HasSubstr("stamped=True fail=timeout"));
    Clocks::DriveByHand(1 / 60.0);
    EXPECT_TRUE(log.Has("stopped at the 15 s limit"));
    EXPECT_FALSE(Scenes::FindObject("RaceDrawWarmup") || RaceDrawWarmup::Sink);
    // The timeout is stored under both keys with the same stamp.
    EXPECT_EQ(Preferences::GetText(key + ".fail"), Preferences::GetText(key));
}

}  // namespace
