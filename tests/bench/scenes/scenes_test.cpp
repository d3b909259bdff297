#include "bench/scenes/blob_shadow_ab_probe.h"
#include "bench/scenes/blob_shadow_stress_rig.h"
#include "bench/scenes/terrain_perf_probe.h"
#include "bench/scenes/track_flyover_probe.h"
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "support/engine_test.h"

namespace {

using BenchScenes = EngineTest;

TEST_F(BenchScenes, TheFlyoverFileReadsEachKindOfValueAndLeavesWhatIsWrong) {
    FlyoverSettings settings;
    const auto set = [&](const char* key, const char* value) { EXPECT_TRUE(settings.Override(key, value)) << key; };
    set("bins", "400");
    set("bins", "abc");
    set("speed", "1,5");
    set("pitchDown", "-2.5e0");
    set("oneStatePerLap", "TRUE");
    set("msaaStates", "1, x ,4");
    set("shadowDistances", "1.5,1e99,20");
    set("bloomStates", "off,,ship");
    set("cutoffMaterials", "Leaves,, Grass");
    set("categories", "Trees:TreeRoot|~Bush; ;Rocks:RockRoot");
    EXPECT_FALSE(settings.Override("Bins", "400"));
    EXPECT_EQ(settings.bins, 400);
    EXPECT_EQ(settings.speed, 40);
    EXPECT_EQ(settings.pitchDown, -2.5f);
    EXPECT_TRUE(settings.oneStatePerLap);
    EXPECT_THAT(settings.msaaStates, testing::ElementsAre(1, 4));
    EXPECT_THAT(settings.shadowDistanceStates, testing::ElementsAre(1.5f, 20));
    EXPECT_THAT(settings.bloomStates, testing::ElementsAre("off", "", "ship"));
    EXPECT_THAT(settings.cutoffMaterialNames, testing::ElementsAre("Leaves", "Grass"));
    EXPECT_THAT(settings.categorySpecs, testing::ElementsAre("Trees:TreeRoot|~Bush", "Rocks:RockRoot"));
    EXPECT_EQ(settings.Problem(), "");

    SceneObject::Make("A");
    LogCapture log;
    set("toggleRoots", "A,,B");
    EXPECT_EQ(settings.toggleTargets.Count(), 1);
    EXPECT_TRUE(log.Has("FLYOVER toggleRoots: 'B' NOT FOUND"));
    EXPECT_TRUE(log.Has("FLYOVER toggleRoots resolved 1 of 3"));
    for (const auto [key, value] : {std::pair("bins", "0"), {"speed", "0"}, {"categoryBaseLayer", "32"}}) {
        FlyoverSettings bad;
        if (!bad.Override(key, value)) bad.categoryBaseLayer = 32;
        EXPECT_NE(bad.Problem(), "") << key;
    }
}

TEST(FlyoverPath, GoesRoundAndJoinsPointsThatAreOne) {
    FlyoverPath path;
    EXPECT_FALSE(path.BuildPath({{0, 0, 0}, {0, 0, 0.05f}, {0, 0, 0.4f}}));
    ASSERT_TRUE(path.BuildPath({{0, 0, 0}, {0, 0, 0.05f}, {100, 0, 0}, {100, 0, 100}, {0, 0, 100}}));
    EXPECT_EQ(path.PointCount(), 4);
    EXPECT_EQ(path.Length(), 400);
    for (const auto& [metres, point] :
         {std::pair(0.f, Vector3{0, 0, 0}), {150, {100, 0, 50}}, {400, {0, 0, 0}}, {-10, {0, 0, 10}}})
        EXPECT_LT(Distance(path.PointAt(metres), point), 1e-3f) << metres;
}

TEST_F(BenchScenes, TheStatesOfAFlightAreThoseOfTheFirstListThatCounts) {
    const Ref<SceneObject> scenery = SceneObject::Make("Scenery");
    for (const char* name : {"Trees", "Rocks"}) SceneObject::Make(name, scenery->transform);
    const Ref<Camera> camera = SceneObject::Make("Eye")->Add<Camera>();
    struct {
        std::vector<std::pair<const char*, const char*>> settings;
        std::vector<std::string> labels;
    } const runs[] = {
        {{{"categories", "A:Trees;B:Rocks"}}, {"ALL", "no_A", "no_B"}},
        {{{"toggleRoots", "Trees,Rocks"}, {"anisoStates", "4"}}, {"a4", "Rocks", "OFF"}},
        {{{"upscalingStates", "1,3"}, {"msaaStates", "1,4,8"}}, {"upsLinear", "upsFSR"}},
        {{{"farClipStates", "300,600"}, {"lodBiasStates", "1,2,0.5"}}, {"far300b100", "far600b200", "scene"}},
        {{{"anisoModeStates", "0,1,2"}}, {"Off", "PerTex", "Force"}},
        {{{"anisoCapStates", "4,-1"}, {"anisoScopeStates", "1,0"}}, {"cap4in", "aShip"}},
        {{{"skyboxStates", "1,0"}}, {"scene", "nosky"}},
        {{{"fogModeStates", "ship,exp"}, {"bloomStates", ",off"}}, {"fog_ship", "bl_off_fog_exp"}},
        {{{"shadowDistances", "0,80"}}, {"shadowDist0", "shadowDist80"}},
        {{{"cutoffStates", "0.25"}, {"cutoffMaterials", "Leaves"}}, {"cut25"}},
        {{}, {"scene"}},
    };
    LogCapture log;  // there are no renderers, and it says so
    for (const auto& run : runs) {
        const KeptRendering kept;
        const uint32_t layers = camera->cullingMask;
        FlyoverSettings settings;
        settings.categoryParent = scenery->transform;
        for (const auto& [key, value] : run.settings) settings.Override(key, value);
        {
            FlyoverStates states(settings, camera);
            ASSERT_EQ(states.SetUpStates(), static_cast<int>(run.labels.size())) << run.labels[0];
            for (int i = 0; i < static_cast<int>(run.labels.size()); ++i) {
                EXPECT_EQ(states.StateLabel(i), run.labels[static_cast<size_t>(i)]);
                states.ApplyState(i);
            }
        }
        EXPECT_TRUE(scenery->GetAllInChildren<Transform>().Count() == 3 && camera->clear == ClearMode::Sky);
        camera->cullingMask = layers;
    }
    EXPECT_TRUE(log.Has("FLYOVER cutoff state=0 requested=0.25 readBack=-1.00 materials=0"));
}

TEST(FlyoverFigures, LeaveOutBrokenReadingsAndTellWhatBoundsThePicture) {
    FlyoverFigures figures(4, 2, 8);
    for (const double gpu : {2.0, 4.0, 250.0}) figures.Add(0, 0.3f, FrameCost{.frame = 900, .gpu = gpu, .main = 9}, 16);
    figures.Add(1, 2, std::nullopt, 10);
    EXPECT_EQ(figures.Rejected(), 1);
    LogCapture log;
    figures.Report(4000, [](int state) { return std::string(state == 0 ? "on" : "off"); });
    for (const char* line : {"FLYOVER TOTAL state=on frames=2 gpu=3.00ms cpu=16.00ms worstBin=1 worstGpu=3.00ms", "=> CPU-BOUND",
                             "spikesOver8.00ms=3 ofWhichOnAgcFrame=0 spikeRate=100.00% => spikes are NOT gc",
                             "FLYOVER TOTAL state=off frames=1 gpu=0.00ms cpu=10.00ms worstBin=-1 worstGpu=0.00ms",
                             "FLYOVER BIN 1 d=1000 on=3.00/2", "FLYOVER MBIN 3 d=3000 off=0.00/1"})
        EXPECT_TRUE(log.Has(line)) << line;
    Culture::SetDevice("tr-TR");
    figures.Report(4000, [](int) { return std::string("on"); });
    Culture::SetDevice("");
    EXPECT_TRUE(log.Has("gpu=3,00ms"));
}

TEST_F(BenchScenes, BlobsAreComparedFromTheSameSpotAndTheFileIsReadCarefully) {
    const Ref<SceneObject> object = SceneObject::Make("Probe", nullptr, false);
    const auto probe = object->Add<BlobShadowAbProbe>();
    const Ref<SceneObject> eye = SceneObject::Make("Eye");
    struct {
        Vector3 at;
        float yaw;
        const char* key;
    } const places[] = {
        {{-0.5f, 0, 0}, 0, "-1_0_2"}, {{120, 0, 99}, 90, "2_1_0"}, {{0, 0, -1}, 180, "0_-1_6"}, {{0, 0, 0}, -90, "0_0_4"}};
    for (const auto& [at, yaw, key] : places) {
        eye->transform->SetPose(at, Quaternion::Euler({0, yaw, 0}));
        EXPECT_EQ(probe->BinKey(*eye->transform), key);
    }
    EXPECT_TRUE(BlobShadowAbProbe::IsStressAsked("tag=a\n  Stress = 1 \n"));
    EXPECT_FALSE(BlobShadowAbProbe::IsStressAsked("stress=true"));
    EXPECT_TRUE(probe->ApplySetting("mode", "7") && probe->holdMode == BlobShadowMode::GroundFit);
    EXPECT_TRUE(probe->ApplySetting("mode", "-1") && probe->holdMode == BlobShadowMode::Off);
    for (const auto& [key, value] : {std::pair("binmetres", "0"), {"binmetres", "1,5"}, {"blockframes", "x"}})
        EXPECT_FALSE(probe->ApplySetting(key, value)) << key;
}

TEST_F(BenchScenes, BlobsTakeTurnsAndTheLastOneIsThePlayersAgain) {
    SceneObject::Make("Eye")->Add<Camera>();
    const Ref<SceneObject> object = SceneObject::Make("Probe", nullptr, false);
    const auto probe = object->Add<BlobShadowAbProbe>();
    probe->blockFrames = 1;  // taken as 2
    probe->minBinFrames = 1;
    object->SetActive(true);
    std::string modes;
    LogCapture log;
    for (int i = 0; i < 8; ++i) {
        RunFrames(1);
        modes += ToText(static_cast<int>(BlobShadowSettings::Mode));
    }
    EXPECT_EQ(modes, "00112200");
    DestroyNow(object);
    EXPECT_EQ(BlobShadowSettings::Mode, BlobShadowMode::GroundFit);
    EXPECT_TRUE(log.Has("mode=GroundFit frames=1"));
    EXPECT_TRUE(log.Has("DELTA gpu_legacy_off="));
}

TEST(BlobPixels, CountWhatChangedByMoreThanTheThreshold) {
    using Probe = BlobShadowDevicePixelProbe;
    Image before(9, 6), after(9, 6);
    const auto set = [&](int x, int y, int red, int green, int blue) {
        std::ranges::fill_n(before.At(x, y), 4, 100);
        const int changed[] = {100 + red, 100 + green, 100 + blue, 0};
        std::ranges::copy(changed, after.At(x, y));
    };
    set(0, 0, 4, 4, 4);
    set(2, 0, 4, 4, 5);
    set(6, 4, -20, 0, 0);
    set(5, 4, -90, 0, 0);  // not sampled
    const Probe::Difference found = Probe::Compare(Probe::Sample(before), Probe::Sample(after));
    EXPECT_EQ(Probe::Sample(after).pixels.size(), 12u);
    EXPECT_EQ((std::array{found.changed, found.darker, found.spanX, found.spanY}), (std::array{2, 1, 2, 2}));
}

TEST_F(BenchScenes, TheStressRigSweepsAllCellsAndGivesEverythingBack) {
    const int level = Quality::Level();
    const Ref<SceneObject> object = SceneObject::Make("Rig", nullptr, false);
    const auto rig = object->Add<BlobShadowStressRig>();
    EXPECT_LT(Distance(rig->PlaceOf(0), {-10.5f, 0.05f, 14}), 1e-3f);
    EXPECT_LT(Distance(rig->PlaceOf(255), {12, 0.05f, 200}), 1e-3f);
    rig->trafficPrefab = Assets::Load<SceneObject>("StressCar");
    rig->countLevels = {0, 3};
    rig->framesPerCell = 6, rig->warmupFrames = 2, rig->passes = 1, rig->probeSettleFrames = 1;
    LogCapture log;
    object->SetActive(true);
    RunFrames(80);
    EXPECT_TRUE(log.Has("BLOBPIX done"));
    EXPECT_TRUE(log.Has("BLOBSTRESS tag='stress' pass=0 cars=3 mode=gf_noinst blobs=3.0 samples=4"));
    EXPECT_TRUE(log.Has("BLOBSTRESS tag='stress' DONE passes=1"));
    DestroyNow(object);
    EXPECT_EQ(BlobShadowSettings::Mode, BlobShadowMode::GroundFit);
    EXPECT_EQ(Quality::Level(), level);
}

TEST_F(BenchScenes, TheTerrainProbeTakesItsConfigurationsInOrder) {
    const auto probe = SceneObject::Make("Probe", nullptr, false)->Add<TerrainPerfProbe>();
    std::string tags;
    for (const TerrainPerfProbe::Config& config : probe->BuildConfigs()) tags += Format("{0}{1} ", config.Tag, config.Fade);
    EXPECT_EQ(tags,
              "fade1 noshadow1 fade0.7 noshadow0.7 fade0.5 noshadow0.5 fade0.35 noshadow0.35 fade0.001 noshadow0.001 "
              "lod1 lod1 lod1 lod1 ");
    EXPECT_EQ(TerrainPerfProbe::Median({5, 1, 2, 4}), 3);
    EXPECT_EQ(TerrainPerfProbe::StandardDeviation({1, 3}), std::sqrt(2.f));
    EXPECT_EQ(TerrainPerfProbe::StandardDeviation({1}), 0);

    probe->fadeScales = {1}, probe->forceLods = {}, probe->shadowDistances = {};
    probe->warmupFrames = 1, probe->blockFrames = 3, probe->settleFrames = 1, probe->cycles = 4;
    probe->terrainRoot = SceneObject::Make("Ground");
    probe->object->SetActive(true);
    LogCapture log;
    std::string shown;
    for (int i = 0; i < 26; ++i) {
        RunFrames(1);
        if (i % 3 == 1) shown += probe->terrainRoot->IsActive() ? "+" : "-";
    }
    EXPECT_EQ(shown, "+--++--++");
    EXPECT_TRUE(log.Has("TPROBE RESULT sweep=fade vp=0 scale=1.000 forceLod=-1 tris=-1"));
    EXPECT_TRUE(log.Has("TPROBE ======== RUN COMPLETE ========"));
    const Ref<SceneObject> ground = probe->terrainRoot;
    DestroyNow(probe->object);
    EXPECT_TRUE(ground->IsActive());
}

}  // namespace
