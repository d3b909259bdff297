// Single values of the picture, as a run turns them and turns them back.
#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/model_quality_cap.h"
#include "bench/knobs/thermal_auto_bench.h"
#include "cars/paint/car_paint_presets.h"
#include "cars/paint/car_paint_properties.h"
#include "engine/camera/virtual_camera.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "graphics/adaptation/device_thermal.h"
#include "graphics/adaptation/thermal_auto_scaler.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "roads/scenery/road_view.h"
#include "support/engine_test.h"

namespace {

using testing::HasSubstr;

class Knobs : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        camera = SceneObject::Make("Camera")->Add<Camera>();
        camera->far = 800;
        virtualCamera = SceneObject::Make("Chase")->Add<VirtualCamera>();
        SceneObject::Make("Sun")->Add<Light>();
        SceneObject::Make("Sky")->Add<Environment>()->fogDensity = 0.001f;
        Quality::Fog().density = 0;
        before = LowKnobs::Snapshot::Capture();
    }
    void TearDown() override {
        before.Restore();
        EngineTest::TearDown();
        GraphicsSettingsState::ResetStatics();
    }
    static Ref<Renderer> Box(const std::string& name, Transform* parent = nullptr) {
        const Ref<SceneObject> object = SceneObject::Make(name, parent);
        object->Add<MeshFilter>()->SetSharedMesh(Assets::Load<Mesh>("BoxMesh"));
        return object->Add<MeshRenderer>();
    }

    Ref<Camera> camera;
    Ref<VirtualCamera> virtualCamera;
    LowKnobs::Snapshot before;
    LogCapture log;
};

TEST_F(Knobs, TurnWhatTheyNameAndTellIt) {
    const std::string asItWas = LowKnobs::Readback();
    const std::pair<const char*, std::vector<const char*>> cases[] = {
        {"far400", {" far=400 ", " fogD=0.00200 ", " fogFar=0.527 "}},
        {"far0+near0.5", {" far=800 near=0.50 "}},
        {"shCasc0+shDist40+shRes512+shSoft0", {" shRes=512 shDist=40 shCasc=1 ", " sun=Hard "}},
        {"shCasc7+rs0.8+msaa2+up3", {" shCasc=4 ", " rs=0.80 msaa=2 up=FSR "}},
        {"smaa3", {" aa=FXAA/"}},
        {"smaa1", {" aa=SMAA/Medium "}},
        {"refl9+tsr12+skin2+lst5", {" reflLvl=5/1 ", " tsr=7 ", " skin=2 ", " lst=2 "}},
        {"mdtHz30+mdtHz0.5+fps45", {" maxDt=0.0333 ", " fps=45 "}},
        {"msf15+msf0+msb2+ifx0", {" msf=0/1.50 msb=-2.0 ", " ifx=0"}},
        {"mip2+mip1+modelQ0", {"mip=1 ", " modelQ:cap=0"}},
    };
    for (const auto& [spec, told] : cases) {
        const LowKnobs::Snapshot snapshot = LowKnobs::Snapshot::Capture();
        const std::string text = LowKnobs::Apply(spec);
        for (const char* part : told) EXPECT_THAT(text, HasSubstr(part)) << spec;
        snapshot.Restore();
        EXPECT_EQ(LowKnobs::Readback(), asItWas) << spec;
    }
    LowKnobs::Apply("modelQ2");
    before.Restore();
    EXPECT_EQ(ModelQualityCap::Cap, 0);
    EXPECT_EQ(LowKnobs::Apply("far400+odd1"), asItWas);
    EXPECT_EQ(LowKnobs::Apply("base"), asItWas);
}

TEST_F(Knobs, DistantSceneryGoesAndTheFogComesNearer) {
    ResolvedGraphicsSettings settings{
        .detailDistance = 600, .vistaEnabled = true, .vistaFarClip = 8000, .vistaFogDensity = 0.0004f};
    GraphicsSettingsState::Publish(settings);
    const std::string asItWas = LowKnobs::Readback();
    EXPECT_THAT(LowKnobs::Apply("vista0"), HasSubstr(" far=600 near=0.20 fogD=0.00341 "));
    before.Restore();
    EXPECT_EQ(LowKnobs::Readback(), asItWas);
    LowKnobs::Apply("vista0");
    EXPECT_EQ(virtualCamera->lens.far, 600);
    EXPECT_THAT(LowKnobs::Apply("vista1+vfar3000"), HasSubstr(" far=3000 near=0.20 fogD=0.00040 "));
    EXPECT_THAT(LowKnobs::Apply("fogd25"), HasSubstr(" fogD=0.00250 "));
}

TEST_F(Knobs, ARoadDoesNotShowMoreThanTheyAllow) {
    SceneObject::Make("Scenery")->Add<RoadView>();
    LowKnobs::Apply("far400");
    Camera::OnBeforeRender(*camera);
    EXPECT_EQ(camera->far, 400);
}

TEST_F(Knobs, RoadWorkSignsAreALoad) {
    const Ref<Renderer> frame = Box("ElectronicArrowSign (2)"), face = Box("Face", frame->transform);
    const Ref<Renderer> grouped = Box("Face", Box("ElectronicArrowSign")->transform);
    grouped->object->Add<LodGroup>();
    EXPECT_EQ(LowKnobs::SandbagMode, -1);
    LowKnobs::Apply("sbag0");
    EXPECT_TRUE(face->forcedOff && grouped->forcedOff && !frame->forcedOff);
    LowKnobs::SetSandbags(2, true);
    EXPECT_FALSE(face->forcedOff);
    EXPECT_EQ(LowKnobs::SandbagArmText(), "sbag=2 sbagGroups=1 sbagVisible=0 sbagTris=0");
    LowKnobs::SampleSandbags();
    EXPECT_THAT(LowKnobs::SandbagLine(), testing::MatchesRegex("SANDBAG mode=2 renderers=2 groups=1 .* age=0 blk=s2:1/0.0/0"));
    EXPECT_THAT(LowKnobs::SandbagLine(), testing::EndsWith("age=0"));
    LowKnobs::SetSandbags(1, true);
    EXPECT_FALSE(frame->Get<LodGroup>()->IsEnabled());
    LowKnobs::ReleaseSandbags();
    RunFrames(1);
    EXPECT_FALSE(frame->Get<LodGroup>());
}

TEST_F(Knobs, ModelsShowACoarserLevelButNeverNone) {
    const auto group = [](std::vector<bool> hasRenderer) {
        const Ref<LodGroup> made = SceneObject::Make("Model")->Add<LodGroup>();
        List<LodGroup::Level> levels;
        for (const bool has : hasRenderer) levels.push_back({0.5f / float(levels.size() + 1), {has ? Box("Part") : nullptr}});
        made->SetLevels(levels);
        return made;
    };
    const auto heights = [](const Ref<LodGroup>& of) {
        std::vector<float> all;
        for (const LodGroup::Level& level : of->Levels()) all.push_back(level.height);
        return all;
    };
    const Ref<LodGroup> half = group({true, true, false, false}), full = group({true, true, true}), single = group({true});
    EXPECT_EQ(ModelQualityCap::Apply(2), "cap=2 touched=2 unchanged=1");
    EXPECT_THAT(heights(half), testing::ElementsAre(1, 0.25f, 0.5f / 3, 0.125f));
    EXPECT_THAT(heights(full), testing::ElementsAre(1, 0.9999f, 0.5f / 3));
    EXPECT_EQ(ModelQualityCap::Apply(1, [&](const LodGroup& of) { return &of == full.Get(); }), "cap=1 touched=1 unchanged=2");
    EXPECT_THAT(heights(full), testing::ElementsAre(0.5f, 0.25f, 0.5f / 3));
    ModelQualityCap::Restore();
    EXPECT_EQ(heights(half)[0], 0.5f);
}

TEST_F(Knobs, CarsWearOtherPaintAndGetTheirOwnBack) {
    const Ref<Material> own = New<Material>(CarPaintProperties::ShaderName);
    own->name = "M_Test Car_Bodycolor";
    const Ref<Renderer> body = Box("Body");
    body->SetSharedMaterials({own});

    EXPECT_EQ(CarPaintKnob::Apply("old"), "PROOF carPaint=old mats=0 shader=missing");
    EXPECT_THAT(LowKnobs::Apply("carPaint=complexlit+mip1"), HasSubstr(" carPaint=complexlit "));
    EXPECT_TRUE(log.Has("DEVEDU PROOF carPaint=complexlit mats=1 slots=1 renderers=1 shader=Lit dump="));
    EXPECT_NE(body->SharedMaterial(), own);
    EXPECT_THAT(CarPaintKnob::Apply("new+features"), testing::EndsWith(" foreign=0 tokens=colorShift.flakeProc.dual.candy"));
    const Ref<Material> features = body->SharedMaterial();

    const auto glitter = [] { return ShaderGlobals::Values().Find(CarPaintProperties::CarPaintSpecAA)->number.x; };
    CarPaintPresets::SetSpecAA({0.1f, 0, 0, 0});
    CarPaintKnob::Apply("new:specaa");
    EXPECT_EQ(glitter(), 0.5f);
    CarPaintKnob::Apply("new+features");
    EXPECT_EQ(glitter(), 0.1f);
    EXPECT_EQ(body->SharedMaterial(), features);

    before.Restore();
    EXPECT_EQ(body->SharedMaterial(), own);
    EXPECT_TRUE(log.Has("DEVEDU PROOF carPaint=base mats=1 "));
    CarPaintKnob::ReleaseAll();
}

TEST_F(Knobs, HeatComesAsItIsWritten) {
    const auto usual = DeviceThermal::BatteryC;
    ThermalAutoBench::Install({.ThermAuto = "auto", .FakeTherm = "2@0.5,3@1.5", .ThermBat = "30,31,32.5", .ThermBudgetFps = 50});
    EXPECT_TRUE(log.Has("DEVEDU THERMAUTO install thermAuto=auto fake=2@0.5,3@1.5 bat=30,31,32.5 budgetFps=50 "));
    std::string levels;
    for (int second = 0; second < 4; ++second) {
        levels += ToText(ThermalAutoScaler::SignalOverride()) + " ";
        RunSeconds(1);
    }
    EXPECT_EQ(levels, "-1 2 3 3 ");
    EXPECT_THAT(ThermalAutoBench::StatusLine(), testing::StartsWith("THERMAUTO status t=4 "));
    ThermalAutoBench::Uninstall();
    EXPECT_FALSE(ThermalAutoScaler::SignalOverride || ThermalAutoScaler::ModeOverride || ThermalAutoScaler::Log);
    EXPECT_EQ(DeviceThermal::BatteryC, usual);
}

}  // namespace
