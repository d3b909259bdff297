// What a spawned car wears, and how its parts are woken.
#include "cars/catalogue/car_database.h"
#include "cars/lighting/custom_spotlight.h"
#include "cars/lighting/lens_flare_intensity_setter.h"
#include "cars/lighting/prefab_lightmap_data.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/color_managers.h"
#include "cars/paint/car_decal_manager.h"
#include "cars/paint/car_material_name.h"
#include "cars/paint/car_paint_presets.h"
#include "cars/paint/car_paint_properties.h"
#include "cars/paint/custom_color.h"
#include "cars/paint/decals.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/lens_flare.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/texture.h"
#include "engine/time/clock.h"
#include "engine/ui/world_text.h"
#include "foundation/helpers/settings.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using Type = CustomizationType;
using Paint = CarPaintProperties;

// Saved ids and other changes to the definition belong before Spawn, which builds the car from it.
// Wear, MaterialOf and MeshOf need the spawned car and come after.
struct LooksTest : EngineTest {
    // The car arrives through the callback within the eight frames. The helper is kept in a
    // member, so it lives on after this method returns.
    void Spawn() {
        spawner =
            New<CarInstantiateHelper>(definition, CarPlayerType::PLAYER, nullptr, [this](Ref<SceneObject> made) { car = made; });
        RunFrames(8);
    }
    CarCustomizationManager& Looks() const { return *car->Get<CarCustomizationManager>(); }
    CustomizationGroup& Group(Type type) const { return *definition->customizationGroupDict.At(type); }
    // The item's own type picks the manager that applies it, so the caller need not name the type
    // and cannot mismatch the two.
    void Wear(const Ref<CustomizationItem>& item) const {
        Looks()
            .GetCustomizationApplyManager(item->customizationItemProperties->customizationType)
            ->ApplySelectedCustomization(item);
    }
    // Looks the id up in the car's own group, which suits catalogue items. What Mixed makes is in
    // no group and has to go through the overload above.
    void Wear(Type type, const char* id) const { Wear(Group(type).GetCustomizationItemById(id)); }
    // Makes a paint of free colour and finish that is not in the catalogue. The colour is hue,
    // saturation, value and alpha, each from 0 to 1.
    static Ref<CustomizationItem> Mixed(Type type, BodyColorMaterialType finish, HSVColorData color) {
        const auto paint = CustomColorCustomizationItemProperties::CreateInstance("mixed", type);
        paint->bodyColorMaterialType = finish;
        paint->mainColor = color;
        return New<CustomizationItem>(paint);
    }
    Material& MaterialOf(const char* part) const { return *car->transform->FindDeep(part)->Get<Renderer>()->SharedMaterial(); }
    std::string MeshOf(const char* part) const { return car->transform->FindDeep(part)->Get<MeshFilter>()->SharedMesh()->name; }

    // Each test gets its own fixture and with it its own clone, so saved ids and flags set by one
    // test do not reach the next through the loaded asset.
    const Ref<CarDatabase_SO> definition = Assets::Load<CarDatabase_SO>("Wick")->Clone(true);
    Ref<CarInstantiateHelper> spawner;
    Ref<SceneObject> car;
};

TEST_F(LooksTest, ACarComesInItsSavedLooks) {
    Group(Type::BodyColor).savedItemId = "red";
    Group(Type::Spoiler).savedItemId = "wing";
    // No rim has this id. The car must fall back to the rim "five", as checked below, and still
    // take the saved rim colour.
    Group(Type::Rim).savedItemId = "of an earlier version";
    Group(Type::RimColor).savedItemId = "gold";
    Group(Type::LicensePlateText).savedItemId = "2";
    Spawn();
    ASSERT_TRUE(Looks().IsCustomizationApplied());
    EXPECT_TRUE(car->Get<RigidBody>()->IsKinematic());
    // The spoiler has no colour of its own saved here, so it must follow the body, as must the
    // lower level of detail.
    for (const char* part : {"Body LOD0", "Body LOD1", "Spoiler"})
        EXPECT_EQ(MaterialOf(part).GetColor(Paint::BaseColor).ToHex(), "C4161CFF");
    EXPECT_EQ(MeshOf("Spoiler"), "Spoiler wing Mesh");
    EXPECT_EQ(MeshOf("Rim LOD1"), "Rim five Mesh");
    EXPECT_EQ(MaterialOf("Rim LOD1").GetColor(Paint::BaseColor).ToHex(), "E0B040FF");
    // The gold may only reach this car's material. Had it been written into the loaded asset, this
    // would read the same gold.
    EXPECT_NE(Assets::Load<Material>("M_Car_Rim")->GetColor(Paint::BaseColor).ToHex(), "E0B040FF") << "other cars keep theirs";
    EXPECT_EQ(car->GetInChildren<WorldText>()->Text(), "CATCH ME");
}

TEST_F(LooksTest, ACarThatOffersNoSpoilersWearsItsOwn) {
    definition->noSpoilerCatalogue = true;
    definition->stockOptions[Type::Spoiler] = "wing";
    // Called by hand because the two fields were changed after the asset had been loaded. It comes
    // before Spawn, so that the car is built from the updated definition.
    definition->OnLoaded();
    Spawn();
    EXPECT_FALSE(definition->HasSpoilerCatalogue());
    EXPECT_EQ(MeshOf("Spoiler"), "Spoiler wing Mesh");
}

TEST_F(LooksTest, NewRimsAndPlatesKeepColourAndText) {
    Spawn();
    Wear(Type::RimColor, "red");
    Wear(Type::LicensePlateText, "3");
    // Two rims follow each other without a frame between them, so the second is asked for while
    // the first may still be on its way. The last one must win and wear the red chosen before
    // either.
    Wear(Type::Rim, "six");
    Wear(Type::Rim, "mesh");
    Wear(Type::LicensePlateBackground, "yellow");
    RunFrames(4);
    EXPECT_EQ(MeshOf("Rim LOD0"), "Rim mesh Mesh");
    EXPECT_EQ(MaterialOf("Rim LOD0").GetColor(Paint::BaseColor).ToHex(), "C41418FF");
    // Two texts are expected after the plates were exchanged. A text left over from an old plate
    // would raise the count, and a lost one would lower it.
    ASSERT_EQ(car->GetAllInChildren<WorldText>().Count(), 2);
    EXPECT_EQ(car->GetInChildren<WorldText>()->Text(), "2 FAST");
}

TEST_F(LooksTest, APlatesTextHasTheBoughtColourUnlessItWouldVanishOnItsSheet) {
    Spawn();
    const struct {
        const char *sheet, *letters;
        bool canBeRead;
    } cases[] = {{"black", "black", false}, {"white", "white", false}, {"black", "red", true}, {"yellow", "gold", true}};
    // The bought colour must show exactly when `canBeRead` is true. Black on black has to come out
    // in some other colour, while red on black and gold on yellow differ enough to stay as bought.
    for (const auto& [sheet, letters, canBeRead] : cases) {
        Wear(Type::LicensePlateBackground, sheet);
        Wear(Type::LicensePlateTextColor, letters);
        RunFrames(4);
        const auto bought = Group(Type::LicensePlateTextColor).GetCustomizationItemById(letters);
        const Color wanted = bought->PropertiesAs<ColorCustomizationItemProperties>()->GetColor();
        // Comparing the equality with the flag tests both directions at once: a readable colour
        // that was replaced fails just like an unreadable one that was kept.
        EXPECT_EQ(car->GetInChildren<WorldText>()->GetColor() == wanted, canBeRead) << letters << " on " << sheet;
    }
}

TEST_F(LooksTest, NothingOfAFinishStaysForTheNext) {
    Spawn();
    const float flakes = MaterialOf("Body LOD0").GetFloat(Paint::FlakeSize);
    // Taken before any paint is put on, as the measure for the state after candy has been worn and
    // replaced.
    const std::string stock = Paint::Dump(MaterialOf("Body LOD0"), false);
    Wear(Mixed(Type::BodyColor, BodyColorMaterialType::Candy, {0, 1, 1, 1}));
    EXPECT_TRUE(CarPaintPresets::HasCandyCoat(MaterialOf("Body LOD0"))) << Paint::FeatureDump(MaterialOf("Body LOD0"));
    Wear(Type::BodyColor, "sky");
    // A leftover of the candy coat would show up as a difference here. The flake size is compared
    // by itself as well.
    EXPECT_EQ(Paint::Dump(MaterialOf("Body LOD0"), false), stock);
    EXPECT_EQ(MaterialOf("Body LOD0").GetFloat(Paint::FlakeSize), flakes);
    EXPECT_FALSE(CarPaintPresets::HasCandyCoat(MaterialOf("Body LOD0")));

    // On rims the finish also decides the shader: pearl needs the paint shader, and a plain colour
    // must bring the arch shader back.
    Wear(Mixed(Type::RimColor, BodyColorMaterialType::Pearl, {0.5f, 1, 1, 1}));
    EXPECT_EQ(MaterialOf("Rim LOD0").ShaderName(), WheelPaintFinish::PaintShaderName);
    Wear(Type::RimColor, "black");
    EXPECT_EQ(MaterialOf("Rim LOD0").ShaderName(), WheelPaintFinish::ArchShaderName);
}

TEST_F(LooksTest, CamberLeansTheWheelsInwards) {
    Spawn();
    Wear(Type::Camber, "stance");
    RunFrames(5);
    // A wheel that leans inwards tips its top towards the middle of the car, so x is positive on
    // the left and negative on the right. For a purely sideways lean, 0.1 means about 5.7 degrees.
    // One left and one right wheel are enough to notice a wrong sign.
    EXPECT_GT(car->transform->FindDeep("Pivot Wheel FL")->Up().x, 0.1f);
    EXPECT_LT(car->transform->FindDeep("Pivot Wheel RR")->Up().x, -0.1f);
}

TEST_F(LooksTest, AFilmDarkensAndMirrors) {
    Spawn();
    const auto film = Mixed(Type::Window, BodyColorMaterialType::Standard, {0, 0, 1, 0.5f});
    // Set before the film is worn, since Wear applies the properties as they are at that moment.
    film->PropertiesAs<CustomColorCustomizationItemProperties>()->chrome = 0.5f;
    Wear(film);
    const Color glass = MaterialOf("Windows LOD1").GetColor(Paint::BaseColor);
    // The film's values are blended, not copied: a white film of alpha 0.5 gives glass of alpha
    // 0.575 and a brightness of 0.3. Only the chrome arrives unchanged, as the metallic value.
    EXPECT_FLOAT_EQ(glass.a, 0.575f);
    EXPECT_FLOAT_EQ(glass.r, 0.3f);
    EXPECT_FLOAT_EQ(MaterialOf("Windows LOD1").GetFloat(Paint::Metallic), 0.5f);
}

TEST_F(LooksTest, AModelThatNeverComesHoldsNobodyLongerThanFifteenSeconds) {
    const auto lost = New<ChangeModelCustomizationItemProperties>();
    lost->id = "lost";
    lost->modelSO = New<CustomizationModel_SO>();
    // A reference to something that does not exist makes the load fail. The option itself is real
    // and unlocked in the group, so the saved id is found and the car does try to fetch the model.
    lost->modelSO->modelReferenceList = {"No such spoiler"};
    Group(Type::Spoiler).savedItemId = Group(Type::Spoiler).AddUnlocked(lost)->ID();
    LogCapture log;
    Spawn();
    RunSeconds(10);
    // Disabling and enabling must restart the wait. At the next check more than 24 seconds have
    // passed since the spawn but only 14 since the restart, so a car that is ready there has
    // counted from the spawn. Another 1.5 seconds make 15.5, which is past the limit.
    Looks().SetEnabled(false);
    Looks().SetEnabled(true);
    RunSeconds(14);
    EXPECT_FALSE(Looks().IsCustomizationApplied()) << "the wait began anew";
    RunSeconds(1.5);
    EXPECT_TRUE(Looks().IsCustomizationApplied());
}

struct LiveryTest : LooksTest {
    // On the right door.
    Ref<DecalData> Add(float hue) {
        // Each decal is put in the same place, so two of them overlap and the one added later is
        // expected on top.
        const auto decal =
            New<DecalData>(All_Decals_SO::Instance()->FindItemById("band"), Vector3{3.9f, 0.6f, 0}, Quaternion::Euler(0, -90, 0));
        // At full saturation and value, a hue of 0 is pure red and one of 1/3 pure green, which
        // makes the colours read back from the door easy to tell apart.
        decal->hsvColorData = {hue, 1, 1, 1};
        livery->decalList.push_back(decal);
        return decal;
    }
    CarDecalManager& Decals() const { return *car->Get<CarDecalManager>(); }
    // Reads one pixel of the painted livery, halfway up; 1 is the right door and -1 the left. On
    // an image 1024 wide, side 1 gives 0.805 of the width, which is column 824, and side -1 gives
    // 0.195, which is column 200. A result of 00000000 means nothing was painted there.
    std::string Door(float side) const {
        const Image image = Decals().Livery()->Read();
        return image.ColorAt(RoundToInt(static_cast<float>(image.width) * (0.5f + side * 0.305f)), image.height / 2).ToHex();
    }
    // The base class is built first, so `definition` is ready here. `livery` is taken from `slot`
    // and must stay declared after it.
    const Ref<CustomizationItem> slot = DecalSlotCustomizationItemProperties::CreateEmptySlotOnCar(*definition);
    const Ref<DecalSlotCustomizationItemProperties> livery = slot->PropertiesAs<DecalSlotCustomizationItemProperties>();
};

TEST_F(LiveryTest, ItIsPaintedAnewWhenTheCarIsShownAgain) {
    const Ref<DecalData> red = Add(0);
    // The slot is saved as the chosen decal before the spawn, so the car already arrives with its
    // livery painted.
    Group(Type::Decal).savedItemId = slot->ID();
    Spawn();
    EXPECT_EQ(MaterialOf("Body LOD1").GetFloat(Paint::LiveryOn), 1);
    EXPECT_EQ(Door(1), "FF0000FF");
    EXPECT_EQ(Door(-1), "00000000");

    // Only the data changes here, and the decal manager is not told. Hiding and showing the car
    // must be enough for the mirrored decal to appear on the left door, which was empty until now.
    red->isXSyncActive = true;
    car->SetActive(false);
    car->SetActive(true);
    RunFrames(4);
    EXPECT_TRUE(Looks().IsCustomizationApplied());
    EXPECT_EQ(Door(-1), "FF0000FF");
    Wear(Type::Decal, "1");
    RunFrames(2);
    EXPECT_EQ(MaterialOf("Body LOD1").GetFloat(Paint::LiveryOn), 0);
}

TEST_F(LiveryTest, TheSelectedDecalStaysInItsLayer) {
    // Both lie on the same spot, with the green one over the red one.
    const Ref<DecalData> below = Add(0), above = Add(1 / 3.f);
    Spawn();
    Decals().EnableEditMode();
    // The lower decal is the selected one, which is the hard case: redrawing it must not lift it
    // above the other.
    Decals().SelectedDecalData = below;
    Decals().SetSlot(livery);
    RunFrames(4);
    below->isXSyncActive = true;
    Decals().SetRenderState(CarDecalManager::DecalRenderState::SelectedDirty);
    RunFrames(1);
    // Only the red decal is mirrored. The right door therefore still shows green on top, while the
    // left door has nothing but the red one.
    EXPECT_EQ(Door(1), "00FF00FF");
    EXPECT_EQ(Door(-1), "FF0000FF");
}

// Notes down which of its callbacks are run, in order. `told` must be set before the first of them
// and the list must outlive the part, since each callback writes through the pointer.
struct Witness : Component, ICarComponent {
    bool raceOnly = false, wants = true;
    List<std::string>* told = nullptr;
    bool IsRaceSceneOnly() const override { return raceOnly; }
    bool ShouldWork() const override { return wants; }
    void Init(const Ref<CarComponentController>&, bool) override { told->push_back("init"); }
    void OnEnableInit() override { told->push_back("on"); }
    void OnDisableInit() override { told->push_back("off"); }
};

TEST_F(EngineTest, PartsThatDoNotWorkHereEndBeforeAnyIsSetUp) {
    List<std::string> told;
    // Made inactive, so that the parts can be added and given their values before any of them
    // wakes.
    const Ref<SceneObject> car = SceneObject::Make("Car", nullptr, false);
    const auto registry = car->Add<CarComponentController>();
    // Three parts: one for races only, one that does not want to work, and one that fits. Outside
    // a race only the third may remain.
    for (const auto& [raceOnly, wants] : {std::pair{true, true}, {false, false}, {false, true}}) {
        const Ref<Witness> part = car->Add<Witness>();
        std::tie(part->raceOnly, part->wants, part->told) = std::tuple(raceOnly, wants, &told);
    }
    car->Add<AdditiveCarComponents>()->Init(*registry);
    car->SetActive(true);
    // The parts left on the object and those the registry hands out must be the same, so an ended
    // part may not linger in either.
    EXPECT_EQ(car->GetAll<Witness>(), registry->GetCarComponents<Witness>());
    DestroyNow(car);
    // Exactly one part was set up, switched on and switched off, the last by the destruction
    // above. The other two ended without a single callback.
    EXPECT_THAT(told, ElementsAre("init", "on", "off"));
}

TEST(CarPaint, MaterialsAreKnownByName) {
    // Repeated "(Instance)" endings are ignored, but the "M_" at the front is required. Matches
    // ignores that ending on both sides and lets the wanted name be short, yet an ending of
    // another kind makes it a different material.
    EXPECT_TRUE(CarMaterialName::IsPart("M_Car_Bodycolor (Instance) (Instance)", "Bodycolor"));
    EXPECT_FALSE(CarMaterialName::IsPart("Car_Bodycolor", "Bodycolor"));
    EXPECT_FALSE(CarMaterialName::Matches("M_Car_Bodycolor (RT Reflection)", "M_Car_Bodycolor"));
    EXPECT_TRUE(CarMaterialName::Matches("M_Car_Bodycolor (Instance)", "Bodycolor (Instance)"));
}

TEST(CarPaint, GlossCandyAndShift) {
    const Ref<Material> body = New<Material>(Paint::ShaderName);
    // Each row holds a gloss, then the coat mask and smoothness expected from it. Gloss outside 0
    // to 1 still ends in usable values: -1 gives a mask of 0 and 2 gives 1. The mask grows between
    // the two middle rows, and the smoothness is 0.6 in the lower two.
    for (const auto& [gloss, mask, smoothness] :
         {std::array{-1.f, 0.f, 0.6f}, {0.25f, 0.2f, 0.6f}, {0.75f, 0.7f, 0.8f}, {2.f, 1.f, 1.f}}) {
        CarPaintPresets::ApplyGloss(*body, gloss);
        EXPECT_FLOAT_EQ(body->GetFloat(Paint::ClearCoatMask), mask);
        EXPECT_FLOAT_EQ(body->GetFloat(Paint::ClearCoatSmoothness), smoothness);
    }
    // The colour is set once and three finishes are applied over it. A token may change the finish
    // but must leave the base colour alone.
    body->SetColor(Paint::BaseColor, *Color::FromHex("#336699"));
    CarPaintPresets::ApplyToken("candy", *body);
    CarPaintPresets::ApplyToken("preset-Candy", *body);
    CarPaintPresets::ApplyToken(CarPaintPresets::Token(*CarPaintPresets::Find("colorshift")), *body);
    EXPECT_EQ(body->GetColor(Paint::BaseColor).ToHex(), "336699FF");
    // Red and yellow meet at the hue between them, orange, with green at half (80). Red and cyan
    // are opposites with no single hue in between, so they give a grey: half of full light, which
    // is BC when written in sRGB.
    EXPECT_EQ(CarPaintPresets::ShiftMid({1, 0, 0}, {1, 1, 0}).ToHex(), "FF8000FF");
    EXPECT_EQ(CarPaintPresets::ShiftMid({1, 0, 0}, {0, 1, 1}).ToHex(), "BCBCBCFF");
    EXPECT_EQ(Paint::Hash(""), "14650fb0739d0383");
}

TEST(CarPaint, MaterialsOfTheOldShaderAreTranslated) {
    // Names the old shader and its livery keyword for the translation, so it has to come before
    // Translate.
    UseSettings(Json::Parse(R"({"oldCarPaintShader": {"name": "TestOldPaint", "liveryKeyword": "_DECALS"}})"));
    const Ref<Material> old = New<Material>("TestOldPaint"), now = New<Material>(Paint::ShaderName),
                        back = New<Material>("TestOldPaint");
    // Only the first component matters: 0.3 turns up as the new paint's flop gap, and the other
    // three are dropped.
    old->SetVector("_FresnelGapPercentage", {0.3f, 1, 2, 3});
    old->SetFloat("_Brightness", 1.5f);
    old->SetKeyword("_DECALS", true);
    std::string report;
    EXPECT_EQ(Paint::Translate(*old, *now, &report), 3);
    // The report names the coat keyword and the brightness with their old values. The gap and the
    // livery keyword are not in it; they show in the dump of the new material instead.
    EXPECT_EQ(report, "_CLEARCOAT=off _Brightness=1.5");
    EXPECT_THAT(Paint::Dump(*now, false),
                testing::AllOf(testing::HasSubstr(";_PaintFlopGap=0.3;"), testing::EndsWith(";_LiveryOn=1")));
    Paint::Translate(*now, *back);
    // The way back is not an exact mirror: the coat keyword was off on the old material and is on
    // after the round trip.
    EXPECT_TRUE(back->IsKeywordOn("_DECALS") && back->IsKeywordOn("_CLEARCOAT"));
    EXPECT_EQ(back->GetFloat("_FresnelGapPercentage"), 0.3f);
    // Puts empty settings back, so that the old shader's entry does not stay for later tests.
    UseSettings({});
}

TEST_F(EngineTest, TheLastSetThatWasShownDecidesTheFog) {
    SceneObject::Make("Sky")->Add<Environment>()->fogDensity = 1;
    SceneObject::Make("Sets")->Add<PrefabLightmapDataManager>();
    List<Ref<SceneObject>> sets;
    for (float density : {2.f, 3.f, 4.f}) {
        // Each set is made hidden and given its density first, so the value is in place when it is
        // shown. The order of showing is 2, 3, 4.
        sets.push_back(SceneObject::Make("Set", nullptr, false));
        sets.back()->Add<PrefabLightmapData>()->mapRenderSettings.fogDensity = density;
        sets.back()->SetActive(true);
    }
    // Hiding the middle set changes nothing, as 4 was shown last. Hiding that one leaves only the
    // first, so 2 applies. With no set left, the sky's own density of 1 returns.
    for (const auto& [hidden, density] : {std::pair<size_t, float>{1, 4}, {2, 2}, {0, 1}}) {
        sets[hidden]->SetActive(false);
        EXPECT_EQ(Environment::Current().fogDensity, density);
    }
}

TEST_F(EngineTest, AFlareFadesWithItsLamp) {
    const Ref<SceneObject> lamp = SceneObject::Make("Lamp");
    const auto fader = lamp->Add<LensFlareIntensitySetter>();
    fader->renderer = lamp->Add<MeshRenderer>();
    fader->lensFlareComponent = SceneObject::Make("Flare")->Add<LensFlare>();
    fader->baseIntensity = 3;
    fader->lerpSpeed = 2;
    // Five seconds at speed 2 are ten time constants, enough for the flare to come within 0.01 of
    // its base intensity.
    RunSeconds(5);
    EXPECT_NEAR(fader->lensFlareComponent->intensity, 3, 0.01f);
    fader->renderer->forcedOff = true;
    RunSeconds(0.5);
    // The fade is exponential: 0.5 seconds times speed 2 is one time constant, which leaves 3 / e,
    // about 1.10.
    EXPECT_NEAR(fader->lensFlareComponent->intensity, 3 / std::numbers::e, 0.1f);
}

TEST_F(EngineTest, ShadersHearOfTenSpots) {
    const Ref<SceneObject> lamps = SceneObject::Make("Lamps");
    SceneObject::Make("Manager")->Add<CustomSpotlightManager>();
    // Two more lamps than the shaders are told about, so the count has to stop at 10.
    for (int i = 0; i < 12; ++i) lamps->Add<CustomSpotlight>();
    RunFrames(1);
    EXPECT_EQ(ShaderGlobals::Values().Find("_CustomSpotlight_Count")->number.x, 10);
    EXPECT_TRUE(ShaderGlobals::IsKeywordOn("_CUSTOM_ADDITIONAL_LIGHTS"));
    // All the lamps sit on this one object, so hiding it leaves no spotlight, and the keyword must
    // go off a frame later.
    lamps->SetActive(false);
    RunFrames(1);
    EXPECT_FALSE(ShaderGlobals::IsKeywordOn("_CUSTOM_ADDITIONAL_LIGHTS"));
}

}  // namespace
