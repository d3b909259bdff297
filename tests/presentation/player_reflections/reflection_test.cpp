/*
 * Checks what the player's car reflects: a cube of its surroundings, drawn a few faces at a time,
 * and cockpit mirrors with a camera of their own. Level, overrides, view and memory together
 * decide whether the cube exists and how large it is. Smooth materials are exchanged for
 * reflecting twins and put back after, which has to work alongside the ghost effect, as that
 * exchanges materials too. Many of the settings are static, so a value left behind reaches later
 * tests.
 */
#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/cube_texture.h"
#include "engine/render/renderer.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "presentation/player_reflections/reflection_profile.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "race/track/car_collision_checker.h"
#include "support/race_test.h"

using Settings = CarRealtimeReflectionSettings;

TEST(ReflectionFaces, ComeInTheirOrder) {
    const auto order = CarRealtimeReflection::BuildFaceOrder;
    EXPECT_EQ(order(false, false, 1 << 5), (std::vector{4, 0, 1, 2, 3}));
    // With the first argument set, face 4 comes before each of the others, and where the second is
    // set, face 3 is left out. In the last case all six faces are marked to be skipped, so the
    // marks are ignored.
    EXPECT_EQ(order(true, true, 0), (std::vector{4, 2, 4, 0, 4, 1}));
    EXPECT_EQ(order(false, true, 63), (std::vector{4, 0, 5, 1, 2})) << "not all can be skipped";
}

class ReflectionProfileTest : public EngineTest {
protected:
    static Ref<Material> Smooth(const char* name, float smoothness) {
        const Ref<Material> material = New<Material>("Lit");
        material->name = name;
        material->SetFloat("_Smoothness", smoothness);
        return material;
    }
    static const CarRealtimeReflectionProfile_SO& Profile() {
        return *Assets::Load<CarRealtimeReflectionProfile_SO>("CarReflectionProfile");
    }
};

TEST_F(ReflectionProfileTest, LevelsSayWhatIsSeenAndHowOften) {
    EXPECT_EQ(Profile().RefreshHz(Profile().GetLevel(0), 60), 2);
    EXPECT_EQ(Profile().RefreshHz(Profile().GetLevel(9), 60), 12);
    const auto sees = [&](const char* layer, int level, int traffic) {
        return Profile().GetCullingMask(~0u, level, traffic, -1) >> LayerNamed(layer) & 1;
    };
    // The third argument can overrule the level: 1 shows traffic at level 2, which hides it by
    // itself, and 0 hides it at level 3. With -1 the level has its say.
    EXPECT_FALSE(sees("Traffic", 2, -1));
    EXPECT_TRUE(sees("Traffic", 2, 1));
    EXPECT_FALSE(sees("Traffic", 3, 0));
    EXPECT_FALSE(sees("Torvex_Vehicle", 5, -1));
    EXPECT_TRUE(sees("Default", 1, -1));

    Settings::SetTierOverrides(0, 0, 96, 0);
    EXPECT_EQ(Settings::WithOverrides(Profile().GetLevel(5)).resolution, 96);
    Settings::DebugResolution = 80;
    // The debug size wins over the tier's 96. Zero in either means no override, which is how both
    // are reset.
    EXPECT_EQ(Settings::WithOverrides(Profile().GetLevel(5)).resolution, 80);
    Settings::DebugResolution = 0;
    Settings::SetTierOverrides(0, 0, 0, 0);
}

TEST_F(ReflectionProfileTest, OnlySmoothPlainMaterialsGetTwinsAndPaintOnATwinIsKept) {
    // One of these four gets a twin: 0.85 is just smooth enough and 0.84 is not, the third is
    // ruled out by the mirror in its name, whatever its capitals, and the fourth by its emission.
    const List<Ref<Material>> plain{Smooth("Glass", 0.85f), Smooth("Dull Glass", 0.84f), Smooth("MIRROR Glass", 1),
                                    Smooth("Lamp", 1)};
    plain[3]->SetKeyword("_EMISSION", true);
    const Ref<Renderer> renderer = SceneObject::Make("Car")->Add<MeshRenderer>();
    renderer->SetSharedMaterials(plain);
    MaterialTwins twins;
    for (const bool toTwin : {true, true, false}) twins.Swap({renderer}, Profile(), toTwin);
    EXPECT_EQ(twins.Count(), 1);
    EXPECT_EQ(renderer->SharedMaterials(), plain);

    twins.Swap({renderer}, Profile(), true);
    EXPECT_EQ(renderer->SharedMaterial()->name, "Glass (RT Reflection)");
    // The change is made while the twin is on. Going back has to carry it over to a plain
    // material, or paint applied in the meantime would be lost.
    renderer->OwnMaterial()->SetFloat("_Metallic", 0.5f);
    twins.Swap({renderer}, Profile(), false);
    EXPECT_EQ(renderer->SharedMaterial()->name, "Glass");
    EXPECT_EQ(renderer->SharedMaterial()->ShaderName(), "Lit");
    EXPECT_EQ(renderer->SharedMaterial()->GetFloat("_Metallic"), 0.5f);
}

class ReflectionInRaceTest : public RaceTest {
protected:
    static void Look(RaceCameraMode mode) { Player()->GetInChildren<RaceCameraDirector>(true)->SetMode(mode, true); }
    static Renderer& Part(const char* path) { return *Player()->Find(path)->Get<Renderer>(); }
    static void Draw(int pictures) {
        const auto target = New<RenderTarget>(32, 18);
        while (pictures-- > 0) Camera::Main()->Render(*target);
    }
};

TEST_F(ReflectionInRaceTest, TheCubeFollowsLevelViewAndMemory) {
    Start("SpeedTrap", {.traffic = false});
    Settings::SetTierOverrides(0, 0, 0, 0);
    Settings::Set(3);
    const Ref<CarRealtimeReflection> reflection = Settings::Active;
    ASSERT_TRUE(reflection);
    EXPECT_EQ(Part("Exhaust LOD0").SharedMaterial()->name, "M_Chrome (RT Reflection)");
    const int before = reflection->FacesRendered;
    Draw(6);
    // Six pictures give two faces, so on average a face is drawn with one picture in three.
    EXPECT_EQ(reflection->FacesRendered - before, 2);

    Look(RaceCameraMode::Bonnet);
    EXPECT_EQ(reflection->Cube()->Width(), 192);
    Look(RaceCameraMode::Cockpit);
    EXPECT_FALSE(Settings::Active);
    EXPECT_EQ(Part("Exhaust LOD0").renderingLayers, 1u);
    EXPECT_EQ(Part("Exhaust LOD0").SharedMaterial()->name, "M_Chrome");

    Look(RaceCameraMode::ChaseFar);
    EXPECT_EQ(reflection->Cube()->Width(), 96);
    Settings::LowMemoryOff = true;
    EXPECT_FALSE(reflection->Cube());
    Settings::LowMemoryOff = false;
}

TEST_F(ReflectionInRaceTest, TheMirrorsShowTheRoadOnlyInTheCockpit) {
    Start("SpeedTrap", {.traffic = false});
    CockpitMirrorSettings::Set(true, 2);
    EXPECT_FALSE(CockpitMirrorSettings::ActiveCamera);
    Look(RaceCameraMode::Cockpit);
    RunSeconds(1);
    Draw(1);
    const Ref<Camera> camera = CockpitMirrorSettings::ActiveCamera;
    ASSERT_TRUE(camera);
    EXPECT_EQ(Part("Mirrors").SharedMaterial()->name, "CockpitMirror (Runtime)");
    EXPECT_LT(Dot(camera->transform->Forward(), Player()->Forward()), -0.99f);
    EXPECT_NEAR(camera->near, 2.2f, 0.8f) << "just behind the tail";
    Image behind = camera->target->Read();
    // The picture is 528 by 176, twice the size seen at half scale below. Column 264 is its
    // middle, and rows 2 and 173 lie near its two edges, one on the road and the other in the sky.
    EXPECT_GT(std::abs(behind.At(264, 2)[2] - behind.At(264, 173)[2]), 30) << "road and sky";

    CockpitMirrorSettings::DebugResolutionScale = 0.5f;
    EXPECT_EQ(camera->TargetSize(), (Vector2{264, 88}));
    CockpitMirrorSettings::DebugResolutionScale = 0;
    Look(RaceCameraMode::ChaseFar);
    EXPECT_EQ(Part("Mirrors").SharedMaterial()->name, "M_Mirror");

    CarMaterialChanger& ghost = Player()->Get<CarWithCarCollisionChecker>()->carMaterialChanger;
    // The car is a ghost when the mirrors come on, and the reset then puts its initial materials
    // back. By the next picture the mirror material has to be in place again.
    ghost.MakeTheCarGhost();
    Look(RaceCameraMode::Cockpit);
    ghost.ResetCarToInitialMaterials();
    Draw(1);
    EXPECT_EQ(Part("Mirrors").SharedMaterial()->name, "CockpitMirror (Runtime)") << "also for who got in while he was a ghost";

    const Renderer& rim = *Player()->FindDeep("Steering Wheel")->FindDeep("Wheel LOD0")->Get<Renderer>();
    // In the cockpit the wheel stays solid when the car turns into a ghost; the last check, made
    // from outside, shows it changing with the car.
    ghost.MakeTheCarGhost();
    EXPECT_NE(rim.SharedMaterial(), ghost.carGhostMaterial) << "in solid hands";
    Draw(1);
    EXPECT_EQ(Part("Mirrors").SharedMaterial()->name, "CockpitMirror (Runtime)") << "he looks back before he joins the traffic";
    ghost.ResetCarToInitialMaterials();
    Look(RaceCameraMode::ChaseFar);
    EXPECT_EQ(Part("Mirrors").SharedMaterial()->name, "M_Mirror");
    ghost.MakeTheCarGhost();
    EXPECT_EQ(rim.SharedMaterial(), ghost.carGhostMaterial);
}
