// Trying looks on, paying for them, and what is left of them afterwards.
#include "app/save/save_manager.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "cars/paint/car_decal_manager.h"
#include "cars/paint/custom_color.h"
#include "cars/paint/decals.h"
#include "economy/spending/prices.h"
#include "engine/app/loop.h"
#include "engine/input/device.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/texture.h"
#include "engine/scripted_player/eyes.h"
#include "engine/scripted_player/hands.h"
#include "engine/services/photo_gallery.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/slider.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "engine/ui/world_text.h"
#include "foundation/graphics/blob_shadow_settings.h"
#include "foundation/save/variables.h"
#include "presentation/car_references.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/snapshots/photo_booth.h"
#include "support/menu_test.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/garage_store/customization/car_customization_panel.h"
#include "ui/garage_store/customization/cart.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/customization/paint/custom_paint_sub_view.h"
#include "ui/garage_store/customization/plate/keyboard.h"
#include "ui/garage_store/decals/decal_cart_state.h"
#include "ui/garage_store/decals/decal_edit_buttons.h"
#include "ui/garage_store/decals/decal_handles.h"
#include "ui/garage_store/decals/decal_list.h"
#include "ui/garage_store/decals/decal_slots.h"
#include "ui/garage_store/photo/photo_mode.h"
#include "ui/garage_store/store/price_ui.h"
#include "vehicle_bridge/extras/car_light_states.h"

namespace {

using enum CustomizationType;

struct CustomizationTest : MenuTest {
    void SetUp() override {
        MenuTest::SetUp();
        SetBalance(LocalCurrencyType::CASH, 10000);
        Click("Main Menu/Customize");
    }
    void TearDown() override {
        for (const CustomizationType type : {Rim, Spoiler})
            for (const auto& item : Group(type).itemList) item->priceOverride = nullptr;
        MenuTest::TearDown();
    }

    static CustomizationCartManager& Cart() { return *Scenes::FindFirst<CustomizationCartManager>(); }
    static CustomizationGroup& Group(CustomizationType type) { return *EditedCar::Data()->customizationGroupDict.At(type); }
    static std::string Worn(CustomizationType type) { return EditedCar::ManagerOf(type)->LastAppliedItem->ID(); }
    static double Cash() { return Balance(LocalCurrencyType::CASH); }
    static void Slide(const char* slider, float to) { Eyes::Controls(slider)[0].As<Slider>()->Set(to); }
    static Ref<CustomColorCustomizationItemProperties> Mixed(CustomizationType type) {
        return EditedCar::ManagerOf(type)->LastAppliedItem->PropertiesAs<CustomColorCustomizationItemProperties>();
    }

    static void Try(const std::string& page, const char* option) {
        Click("Customization/" + page);
        Click(option);
        Back();
    }
    static void Buy() {
        Click("Customization/Cart");
        Click("Customization/Buy");
    }
    static void Reload() {
        RunFrames(2);
        EditedCar::Data()->SetToDefaultValues();
        SaveManager::Instance()->LoadAll();
    }
};

TEST_F(CustomizationTest, TheCartHoldsTheLastLockedOptionOfEachType) {
    Try("Rim", "steel");
    Try("Rim", "mesh");
    Try("Spoiler", "lip");
    EXPECT_EQ(Cart().cartItemList.Count(), 2);
    EXPECT_EQ(Cart().totalCashAmount, 2250);
    Try("Spoiler", "none");
    EXPECT_EQ(Cart().totalCashAmount, 2000);
    Cart().ClearCart();
    EXPECT_TRUE(Cart().IsCartEmpty());
    EXPECT_EQ(Worn(Rim), Group(Rim).DefaultItemId());
}

TEST_F(CustomizationTest, ThePageThatOpensIsNotHiddenByTheCartsList) {
    Try("Rim", "mesh");
    Click("Customization/Cart");
    EXPECT_TRUE(Cart().Get<Canvas>()->IsEnabled());
    Click("Customization/BodyColor");
    EXPECT_FALSE(Cart().Get<Canvas>()->IsEnabled());
    Click("Customization/Cart");
    Back();
    EXPECT_FALSE(Cart().Get<Canvas>()->IsEnabled());
    EXPECT_FALSE(Cart().IsCartEmpty());
}

TEST_F(CustomizationTest, WhatIsBoughtIsPaidOnceAndStored) {
    Try("Rim", "mesh");
    Try("Caliper", "volt");
    Buy();
    EXPECT_EQ(Cash(), 7900);
    EXPECT_TRUE(Cart().IsCartEmpty());
    Reload();
    EXPECT_EQ(Group(Rim).SavedItemId(), "mesh");
    EXPECT_EQ(Group(Caliper).SavedCustomizationItem()->lockStatus, LockStatus::Unlocked);
    EXPECT_EQ(Group(Caliper).SavedItemId(), "volt");
}

TEST_F(CustomizationTest, TheSecondHalfOfADoubleClickDoesNotBuyTheCart) {
    Try("Rim", "mesh");
    DoubleClick::NoteFirstHalf();
    Cart().PurchaseCartItems();
    EXPECT_EQ(Cash(), 10000);
    RunSeconds(DoubleClick::kSeconds + 0.05);
    Cart().PurchaseCartItems();
    EXPECT_EQ(Cash(), 8000);
}

TEST_F(CustomizationTest, EachCurrencyOfACartIsChargedThoughOnlyCashAndGoldAreShown) {
    Group(Rim).GetCustomizationItemById("mesh")->priceOverride = New<GoldCurrency>(30);
    Group(Spoiler).GetCustomizationItemById("lip")->priceOverride = New<FollowerCurrency>(5);
    SetBalance(LocalCurrencyType::GOLD, 31);
    SetBalance(LocalCurrencyType::FOLLOWER, 7);
    Try("Rim", "mesh");
    Try("Spoiler", "lip");
    EXPECT_EQ(std::pair(Cart().totalCashAmount, Cart().totalGoldAmount), std::pair(0., 30.));
    EXPECT_FALSE(Cart().cartButtonCashPriceUI->IsObjectActive());
    Buy();
    EXPECT_EQ(Balance(LocalCurrencyType::GOLD), 1);
    EXPECT_EQ(Balance(LocalCurrencyType::FOLLOWER), 2);
}

TEST_F(CustomizationTest, ALookOfAnEventIsOnlyTriedOnUntilTheEventIsUnlocked) {
    const auto price = New<RaceEventCurrency>();
    price->isRaceEventUnlockedVariable = New<BoolVariable>();
    Group(Rim).GetCustomizationItemById("mesh")->priceOverride = price;
    Try("Rim", "mesh");
    EXPECT_TRUE(Cart().IsCartEmpty());
    EXPECT_NE(Group(Rim).SavedItemId(), "mesh");
    Try("Rim", "steel");
    price->isRaceEventUnlockedVariable->Value = true;
    Try("Rim", "mesh");
    Reload();
    EXPECT_EQ(Group(Rim).SavedItemId(), "mesh");
    EXPECT_EQ(Group(Rim).SavedCustomizationItem()->lockStatus, LockStatus::Unlocked);
}

TEST_F(CustomizationTest, TheRearWheelsSpinAndSmokeOnlyOnTheSmokesPage) {
    const auto parts = EditedCar::Place()->Get<CarReferenceHolderOnCarPrefab>();
    const Transform& wheel = *parts->RearWheelPivots[0]->Child(0);
    const Ref<ParticleSystem> smoke = parts->WheelSmokeTireParticlesInGarageForSmokeColor[0];
    const auto degreesInAFrame = [&] {
        const Quaternion before = wheel.LocalRotation();
        RunFrames(1);
        return Angle(before, wheel.LocalRotation());
    };
    Click("Customization/SmokeColor");
    EXPECT_NEAR(degreesInAFrame(), 20, 0.1f);
    EXPECT_TRUE(smoke->IsObjectActive());
    Back();
    EXPECT_NEAR(degreesInAFrame(), 0, 0.1f);
    EXPECT_FALSE(smoke->IsObjectActive());
}

TEST_F(CustomizationTest, AnotherClickOnThePlatesOpenTabBringsItsCloseUpBack) {
    Click("Customization/Plate");
    RunSeconds(1.5);
    const Vector3 closeUp = Camera::Main()->transform->Position();
    Hands::Move("<Mouse>/position", {700, 300, 0});
    Hands::Move("<Mouse>/leftButton", {1, 0, 0});
    for (float x = 700; x < 1000; x += 10) {
        Hands::Move("<Mouse>/position", {x, 300, 0});
        RunFrames(1);
    }
    Hands::Move("<Mouse>/leftButton", {});
    RunSeconds(1.5);
    EXPECT_GT(Distance(Camera::Main()->transform->Position(), closeUp), 1);
    StartRoutine(Hands::ClickAt(Focus::MiddleOf(Eyes::Controls("Tabs/Design")[0]->Place())));
    RunSeconds(1.5);
    EXPECT_LT(Distance(Camera::Main()->transform->Position(), closeUp), 0.1f);
}

TEST_F(CustomizationTest, TooLittleCashBuysNothing) {
    SetBalance(LocalCurrencyType::CASH, 1999);
    Try("Rim", "mesh");
    Buy();
    EXPECT_TRUE(Eyes::SeesPopUp("LocalCurrencyNotAvailablePopUp"));
    EXPECT_EQ(Cash(), 1999);
    EXPECT_EQ(Cart().cartItemList.Count(), 1);
    EXPECT_NE(Group(Rim).SavedItemId(), "mesh");
}

TEST_F(CustomizationTest, LeavingWithAFullCartAsksAndTakesItOffTheCar) {
    Try("Rim", "mesh");
    Back();
    Click("No");
    EXPECT_EQ(Node(), "Customize");
    EXPECT_EQ(Worn(Rim), "mesh");
    Back();
    Click("Yes");
    EXPECT_EQ(Node(), "Start");
    EXPECT_EQ(Worn(Rim), Group(Rim).DefaultItemId());
    EXPECT_EQ(Cash(), 10000);
}

TEST_F(CustomizationTest, TheFactoryLookAndOtherLooksExcludeEachOther) {
    Try("Rim", "mesh");
    Buy();
    const auto factory = New<CamberCustomizationItemProperties>();
    factory->id = "factory";
    factory->thumbnailImage = "LiveryPicture";
    factory->isOnlyOriginalCustomization = true;
    Group(Camber).AddUnlocked(factory);
    Try("Camber", "factory");
    EXPECT_EQ(Worn(Rim), Group(Rim).DefaultItemId());
    Try("Rim", "mesh");
    EXPECT_EQ(Worn(Camber), "straight");
}

TEST_F(CustomizationTest, EachMixtureIsPaidForAndReplacesTheLastOne) {
    const int presets = Group(BodyColor).itemList.Count();
    Try("BodyColor", "sky");  // from now on that page hears of purchases too
    Click("Customization/Custom Paint");
    for (const float hue : {0.25f, 0.75f}) {
        Slide("HueSlider", hue);
        Buy();
    }
    EXPECT_EQ(Cash(), 9000);
    Reload();
    EXPECT_EQ(Group(BodyColor).itemList.Count(), presets + 1);
    EXPECT_EQ(Group(BodyColor).SavedCustomizationItem()->PropertiesAs<CustomColorCustomizationItemProperties>()->mainColor.hue,
              0.75f);
}

TEST_F(CustomizationTest, WhoTriesAPresetCanGoBackToTheMixtureThatHeHasPaidFor) {
    Click("Customization/Custom Paint");
    Slide("HueSlider", 0.25f);
    Buy();
    Back();
    Click("Customization/Window");
    Slide("ChromeSlider", 0.5f);
    Buy();
    const double left = Cash();
    Click("stock");
    Click("CUSTOM");
    EXPECT_EQ(Worn(Window), "CUSTOM");
    Back();
    Click("Customization/BodyColor");
    Click(Group(BodyColor).DefaultItemId());
    Click("CUSTOM");
    EXPECT_TRUE(Cart().IsCartEmpty());
    EXPECT_EQ(Cash(), left);
    Reload();
    EXPECT_EQ(Group(BodyColor).SavedItemId(), "CUSTOM");
}

TEST_F(CustomizationTest, AFinishOverrulesThePlayersSwitchesOnlyWhileItIsChosen) {
    Click("Customization/Custom Paint");
    Slide("HueSlider", 0.9f);
    Click("FlakeColorIsOnToggle");
    EXPECT_EQ(Mixed(BodyColor)->flakeColor.brightness, 1) << "black flakes would be paid for and not seen";
    Click("Finishes/Chrome");
    EXPECT_FALSE(Mixed(BodyColor)->isFlakeOn);
    Click("Finishes/ColorShift");
    EXPECT_TRUE(Mixed(BodyColor)->isFlakeOn && Mixed(BodyColor)->isDualColorOn);
    EXPECT_NEAR(Mixed(BodyColor)->secondaryColor.hue, 0.0667, 0.001);
    Click("Finishes/Standard");
    EXPECT_FALSE(Mixed(BodyColor)->isDualColorOn);
}

TEST_F(CustomizationTest, AFilmThatIsSlidBackLeavesTheCart) {
    Click("Customization/Window");
    Slide("ChromeSlider", 0.5f);
    EXPECT_EQ(Worn(Window), "CUSTOM");
    EXPECT_FALSE(Cart().IsCartEmpty());
    Slide("ChromeSlider", 0);
    EXPECT_EQ(Worn(Window), "stock");
    EXPECT_TRUE(Cart().IsCartEmpty());
}

TEST_F(CustomizationTest, APlateTakesEightCapitalsAndHasOneOwnText) {
    const auto write = [](const std::string& typed, const char* end) {
        Click("Customization/Edit");
        Scenes::FindFirst<TouchScreenKeyboard>()->Type(typed);
        RunFrames(2);
        Click(end);
        return Group(LicensePlateText).SavedCustomizationItem()->PropertiesAs<ChangeTextCustomizationItemProperties>()->plateText;
    };
    Click("Customization/Plate");
    Click("Customization/LicensePlateText");
    const std::string stock =
        Group(LicensePlateText).DefaultCustomizationItem()->PropertiesAs<ChangeTextCustomizationItemProperties>()->plateText;
    EXPECT_EQ(write("", "DoneButton"), stock);
    EXPECT_EQ(write("a猫b1", "DoneButton"), "AB1");
    EXPECT_EQ(write("", "DoneButton"), "AB1");
    EXPECT_EQ(write("other", "Cancel"), "AB1");
    EXPECT_EQ(write("123456789", "DoneButton"), "12345678");
    EXPECT_EQ(Group(LicensePlateText).itemList.Count(), 6);
    EXPECT_TRUE(Eyes::SeesView("Shared/Top Menu"));
}

TEST_F(CustomizationTest, WhoWritesAPlateDoesNotWorkTheLamps) {
    const auto signalAfterH = [] {
        for (const bool pressed : {true, false}) InputDevices::Move("<Keyboard>/h", pressed), RunFrames(2);
        return EditedCar::Place()->GetInChildren<CarLightController>()->Signal();
    };
    Click("Customization/Plate");
    Click("Customization/LicensePlateText");
    Click("Customization/Edit");
    EXPECT_EQ(signalAfterH(), TurnSignal::Off);
    Click("Cancel");
    EXPECT_EQ(signalAfterH(), TurnSignal::Hazard);
}

TEST_F(CustomizationTest, APlateShowsWhatLooksLikeATagLetterByLetter) {
    Click("Customization/Plate");
    Click("Customization/LicensePlateText");
    Click("Customization/Edit");
    Scenes::FindFirst<TouchScreenKeyboard>()->Type("<size=9>");
    RunFrames(2);
    const auto texts = EditedCar::Place()->GetAllInChildren<WorldText>();
    const auto plate = std::ranges::find(texts, "<SIZE=9>", [](const auto& text) { return text->Text(); });
    ASSERT_NE(plate, texts.end());
    EXPECT_GT((*plate)->LocalBounds().Size().x, 0.25f);
}

// --- decals ---

struct LiveryTest : CustomizationTest {
    void SetUp() override {
        CustomizationTest::SetUp();
        Click("Customization/Decal");
        Settle();
    }

    static void Add(const char* decal) {
        Click("Decal/Add");
        Click(decal);
        Click("Decal/Done");
    }
    static const List<Ref<DecalData>>& Shown() { return EditedLivery::Painter()->SlotData()->decalList; }
    static DecalListManager& Layers() { return *Scenes::FindFirst<DecalListManager>(); }
};

TEST_F(LiveryTest, ADecalIsPaidOnceHoweverOftenItIsPlaced) {
    for (int i = 0; i < 3; ++i) Add("stripes");
    EXPECT_TRUE(Eyes::SeesText("3/100"));
    EXPECT_TRUE(EditedLivery::Saved()->decalList.empty());
    Buy();
    EXPECT_EQ(Cash(), 9800);
    Add("checkers");  // after the purchase, in the same edit
    Reload();
    EXPECT_EQ(EditedCar::Data()->unlockedDecals, List<std::string>{"stripes"});
    EXPECT_EQ(EditedLivery::Saved()->decalList.Count(), 3);
}

TEST_F(LiveryTest, ADecalThatTheGameNoLongerHasDropsOutAndThePlayerIsToldOnce) {
    Add("stripes");
    Add("checkers");
    Buy();
    Back();
    RunFrames(2);
    AllCarsDatabase_SO& cars = *AllCarsDatabase_SO::Instance();
    cars.SaveInstant(Replace(cars.SaveDataString(), R"("s":"checkers")", R"("s":"retired")"));
    Reload();
    EditedCar::Save();  // as in a session in which he does not look at it
    Reload();
    for (const bool isTold : {true, false}) {
        Click("Customization/Decal");
        Settle();
        ASSERT_EQ(Eyes::SeesText("no longer in the game"), isTold) << Eyes::Describe();
        if (isTold) Back();
        ASSERT_EQ(Shown().Count(), 1);
        EXPECT_EQ(Shown()[0]->DecalId(), "stripes");
        Back();
        Reload();
    }
}

TEST_F(LiveryTest, AnUnpaidLiveryWaitsInTheCartAndGoesWithItsRow) {
    Add("stripes");
    Back();
    Settle();
    EXPECT_EQ(Node(), "Customize");
    EXPECT_EQ(Shown().Count(), 1);
    Cart().ClearCart();
    EXPECT_TRUE(Shown().empty());
    EXPECT_FALSE(DecalCartState::HasPending());
}

TEST_F(LiveryTest, OwnedDecalsAreSavedOnLeaving) {
    EditedCar::Data()->unlockedDecals.push_back("stripes");
    Add("stripes");
    Add("checkers");
    Click("Delete");
    EXPECT_TRUE(Cart().IsCartEmpty());
    Back();
    ASSERT_EQ(EditedLivery::Saved()->decalList.Count(), 1);
    EXPECT_EQ(EditedLivery::Saved()->decalList[0]->DecalId(), "stripes");
}

TEST_F(LiveryTest, TheClickedLayerIsEditedAndDraggingReordersThem) {
    for (const char* decal : {"stripes", "checkers", "slashes"}) Add(decal);
    const Transform& rows = *Layers().cartItemParentTransform;
    const Ref<DecalListItem> lowest = rows.Child(2)->Get<DecalListItem>();
    lowest->button->Click();
    Settle();
    EXPECT_EQ(Layers().SelectedDecal()->DecalId(), "stripes");
    PointerEvent drag{.position = {0, rows.Child(0)->Position().y}};
    lowest->Get<DecalListItemDragDropController>()->OnDrag(drag);
    EXPECT_EQ(Shown()[0]->DecalId() + " " + Shown()[2]->DecalId(), "checkers stripes");
}

TEST_F(LiveryTest, HandlesKeepADecalNearTheBodyAndWithinItsSizes) {
    Click("Decal/Add");
    Click("stripes");
    DecalCameraData& projector = Layers().SelectedDecal()->decalCameraData;
    Scenes::FindFirst<DecalTransformScaleXButton>()->ApplyTransform(projector, {-5000, 0});
    Scenes::FindFirst<DecalTransformScaleXYButton>()->ApplyTransform(projector, {5000, 0});
    Scenes::FindFirst<DecalMoveButton>()->ApplyTransform(projector, {0, 5000});
    EXPECT_EQ(projector.Scale.x, 0.025f);
    EXPECT_EQ(projector.fov, 150);
    EXPECT_LT(projector.PivotPoint().y, 2.2f);
    EXPECT_GT(projector.PivotPoint().y, 1.2f);
    const Vector3 other = DecalEditButtonsController::Mirrored(*Layers().SelectedDecal())->decalCameraData.PivotPoint();
    EXPECT_LT(Distance(other, projector.PivotPoint() * Vector3{-1, 1, 1}), 0.01f);
}

TEST_F(LiveryTest, FromAboveTheWholeCarLiesBetweenTheControls) {
    for (int i = 0; i < 2; ++i) Click("Next view");
    RunSeconds(1);
    const Camera& camera = *Camera::Main();
    const Transform& car = *EditedCar::Place();
    const Vector3 size = car.Get<CarReferenceHolderOnCarPrefab>()->checkPointTriggerCollider->Get<BoxCollider>()->Size();
    for (const float end : {-0.5f, 0.5f}) {
        const float height = camera.ToScreen(car.ToWorld({0, size.y / 2, end * size.z})).y / camera.TargetSize().y;
        EXPECT_NEAR(height, 0.5f + end * 0.72f, 0.05f);
    }
}

TEST_F(LiveryTest, AReplacedDecalKeepsItsPlaceAndChangesThePrice) {
    Click("Decal/Add");
    Click("stripes");
    const Vector3 place = Shown()[0]->decalCameraData.PivotPoint();
    Click("Decal/Replace");
    Click("checkers");
    ASSERT_EQ(Shown().Count(), 1);
    EXPECT_EQ(Shown()[0]->DecalId(), "checkers");
    EXPECT_LT(Distance(Shown()[0]->decalCameraData.PivotPoint(), place), 0.001f);
    EXPECT_EQ(Cart().totalCashAmount, 300);
}

TEST_F(LiveryTest, DeletingItsRowInTheEditorBringsBackTheSavedLivery) {
    Add("stripes");
    Buy();
    Click("Decal/Add");
    Click("checkers");
    Cart().ClearCart();
    Settle();
    ASSERT_EQ(Shown().Count(), 1);
    EXPECT_EQ(Shown()[0]->DecalId(), "stripes");
    EXPECT_TRUE(Eyes::SeesView("Decal/Add")) << "the decal that was being placed is gone";
}

TEST_F(LiveryTest, ADecalWithoutAPriceTellsWhereItIsWonAndCostsNothingInAStoredLivery) {
    const auto& patterns = All_Decals_SO::Instance()->decalTypeDict[DecalType::Pattern];
    const Ref<Decal_SO> prize = *std::ranges::find_if(patterns, [](const auto& decal) { return !decal->price; });
    Click("Decal/Add");
    Click(prize->id);
    EXPECT_TRUE(Eyes::SeesPopUp("WhereToGetPopUp"));
    EXPECT_TRUE(Shown().empty());
    Back();
    Click("stripes");
    Scenes::FindFirst<ManageDecalSubViewManager>()->AddDecal(New<DecalData>(prize, Vector3(), Quaternion()));
    EXPECT_EQ(Cart().totalCashAmount, 200);
}

TEST_F(LiveryTest, TheWayToAPrizeAsksAboutTheCartAndLeadsBackToTheFirstPage) {
    const auto goForThePrize = [](const char* source) {
        for (const char* control : {"Numbers", "ninety_nine", source}) Click(control);
    };
    Add("stripes");
    Click("Decal/Add");
    goForThePrize("Style pack");
    Click("No");
    EXPECT_EQ(Node(), "Decal Picker");
    EXPECT_TRUE(DecalCartState::IsEditorOpen);
    EXPECT_EQ(Cart().totalCashAmount, 200);

    Click("ninety_nine");
    Click("Style pack");
    Click("Yes");
    EXPECT_EQ(Node(), "Pack Store");
    RunSeconds(2);  // the car leaves its pad
    Back();
    EXPECT_EQ(Node(), "Customize");
    EXPECT_TRUE(Cart().IsCartEmpty() && Shown().empty());
    EXPECT_EQ(Cash(), 10000);

    EditedCar::Data()->unlockedDecals.push_back("stripes");
    Click("Customization/Decal");
    Settle();
    Add("stripes");
    Click("Decal/Add");
    goForThePrize("Grand pack");
    EXPECT_EQ(Node(), "Pack Store");
    EXPECT_EQ(EditedLivery::Saved()->decalList.Count(), 1) << "what he owns is saved on the way";
}

TEST_F(LiveryTest, AHundredDecalsAreAllThatALiveryTakes) {
    Click("Decal/Add");
    Click("stripes");
    for (int copy = 0; copy < 105; ++copy) Scenes::FindFirst<DecalEditButtonsController>()->OnDuplicateButtonClick();
    Click("Decal/Done");
    EXPECT_TRUE(Eyes::SeesText("100/100"));
    const Ref<Button> add = Scenes::FindFirst<ManageAddDecalSubViewManager>()->addButton;
    EXPECT_FALSE(add->IsInteractable());
    Click("Delete");
    EXPECT_TRUE(add->IsInteractable());
}

TEST_F(LiveryTest, TheFixedViewsGoRoundAndEachShowsTheWholeCar) {
    const Transform& car = *EditedCar::Place();
    const Camera& camera = *Camera::Main();
    for (const Vector3 looks : {Vector3{-1, 0, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}}) {
        Click("Next view");
        EXPECT_GT(Dot(camera.transform->Forward(), car.Rotation() * looks), 0.99f);
        for (const float end : {-1.8f, 1.8f}) {
            const float height = camera.ToScreen(car.ToWorld({0, 0.5f, end})).y / camera.TargetSize().y;
            EXPECT_TRUE(height > 0 && height < 1) << height;
        }
    }
}

TEST_F(LiveryTest, ALockedFixedLiveryIsOnlyLookedAt) {
    const auto works = DecalSlotCustomizationItemProperties::CreateInstance("works");
    works->isStatic = works->isReadOnly = true;
    works->carThumbnailImage = "LiveryPicture";
    Group(Decal).itemList.push_back(New<CustomizationItem>(works));
    const std::string own = Group(Decal).SavedItemId();
    Click("Decal/Liveries");
    Scenes::FindFirst<DecalSlotUIManager>()->liveryContainer->Child(1)->Get<DecalSlotUI>()->toggle->SetOn(true);
    EXPECT_EQ(Worn(Decal), "works");
    EXPECT_EQ(Group(Decal).SavedItemId(), own);
    EXPECT_TRUE(Eyes::Controls("Decal/Edit").empty());
    Back();
    EXPECT_EQ(Worn(Decal), own);
    Group(Decal).itemList.pop_back();
}

TEST_F(LiveryTest, APlaceForALiveryIsPaidOnceAndOnlyByHimWhoHasTheGold) {
    Click("Decal/Liveries");
    const Transform& places = *Scenes::FindFirst<DecalSlotUIManager>()->slotsContainer;
    const auto unlock = [&](int place) { return places.Child(place)->Get<DecalSlotUI>()->OnUnlockSlotButtonClicked(); };
    SetBalance(LocalCurrencyType::GOLD, 79);
    EXPECT_FALSE(unlock(1));
    Settle();
    EXPECT_TRUE(Eyes::SeesPopUp("LocalCurrencyNotAvailablePopUp"));
    SetBalance(LocalCurrencyType::GOLD, 240);
    EXPECT_TRUE(unlock(1));
    EXPECT_FALSE(unlock(2)) << "a double click";
    Settle();
    EXPECT_FALSE(unlock(1)) << "it is his already";
    EXPECT_EQ(Balance(LocalCurrencyType::GOLD), 160);
}

TEST_F(LiveryTest, ALookAtTheEditorKeepsTheStockLivery) {
    ASSERT_EQ(Group(Decal).SavedItemId(), "1");
    Back();
    Settle();
    EXPECT_EQ(Group(Decal).SavedItemId(), "1");
    EXPECT_EQ(Worn(Decal), "1");
    Click("Customization/Decal");
    Settle();
    EditedCar::Data()->unlockedDecals.push_back("stripes");
    Add("stripes");
    Back();
    EXPECT_NE(Group(Decal).SavedItemId(), "1");
    EXPECT_EQ(EditedLivery::Saved()->decalList.Count(), 1);
}

TEST_F(LiveryTest, AnUnpaidLiveryOutlivesALookAtAnotherAndGoesOnlyWhenThePlayerAgrees) {
    const auto works = DecalSlotCustomizationItemProperties::CreateInstance("works");
    works->isStatic = works->isReadOnly = true;
    works->carThumbnailImage = "LiveryPicture";
    Group(Decal).itemList.push_back(New<CustomizationItem>(works));
    const auto choose = [](int fixed) {
        Scenes::FindFirst<DecalSlotUIManager>()->liveryContainer->Child(fixed)->Get<DecalSlotUI>()->toggle->SetOn(true);
        Settle();
    };
    Add("stripes");
    Click("Decal/Liveries");
    choose(1);
    EXPECT_EQ(Worn(Decal), "works");
    EXPECT_FALSE(Cart().IsCartEmpty());
    Back();
    ASSERT_EQ(Shown().Count(), 1);

    Click("Customization/Decal");
    Settle();
    Click("Decal/Liveries");
    for (const char* answer : {"No", "Yes"}) {
        EXPECT_TRUE(DecalCartState::HasPending());
        choose(0);
        Click(answer);
        Settle();
    }
    EXPECT_FALSE(DecalCartState::HasPending());
    EXPECT_EQ(Worn(Decal), "1");
    Group(Decal).itemList.pop_back();
}

TEST_F(LiveryTest, AnotherLiveryCostsGoldAndDropsTheUnpaidOne) {
    SetBalance(LocalCurrencyType::GOLD, 100);
    Add("stripes");
    Click("Decal/Liveries");
    Click("SelectButton");
    Click("Yes");
    Click("Yes");  // the unpaid one may go
    EXPECT_EQ(Balance(LocalCurrencyType::GOLD), 20);
    EXPECT_EQ(Group(Decal).SavedItemId(), "3");
    EXPECT_TRUE(Cart().IsCartEmpty());
    EXPECT_TRUE(Shown().empty());
}

// --- pictures ---

TEST_F(CustomizationTest, LeavingTakesACardOfTheCarAndPutsItBack) {
    Try("BodyColor", "red");
    Buy();
    const Vector3 before = EditedCar::Place()->Position();
    Back();
    const std::optional<Image> card = Image::Load(EditedCar::Data()->GetImageSavePath());
    ASSERT_TRUE(card);
    EXPECT_EQ(std::pair(card->width, card->height), std::pair(360, 204));
    EXPECT_EQ(card->ColorAt(20, 190).a, 0);
    const Color door = card->ColorAt(250, 100);
    EXPECT_TRUE(door.a == 1 && door.r > 2 * door.b);
    EXPECT_EQ(EditedCar::Place()->Position(), before);
    EXPECT_FALSE(Scenes::FindFirst<PhotoBooth>());
    EXPECT_EQ(BlobShadowSettings::Mode, BlobShadowMode::GroundFit);
}

TEST_F(CustomizationTest, TheNextMenuTakesTheCardThatAnEndOfTheGameHasPrevented) {
    Try("BodyColor", "red");
    Buy();
    RunFrames(2);
    Files::Delete(EditedCar::Data()->GetImageSavePath());
    EditedCar::Data()->SetToDefaultValues();
    AllCarsDatabase_SO::Instance()->Load();
    Scenes::LoadNow("MainMenu");
    CommonHub::SceneReadyToPlay();
    Settle();
    const std::optional<Image> card = Image::Load(EditedCar::Data()->GetImageSavePath());
    ASSERT_TRUE(card);
    const Color door = card->ColorAt(250, 100);
    EXPECT_TRUE(door.a == 1 && door.r > 2 * door.b);
}

TEST_F(CustomizationTest, TheWarmUpTellsHowItWentAndLeavesNoBooth) {
    std::string told;
    const auto tell = [&](const std::string& line) { told = line; };
    StartRoutine(PhotoBoothWarmup::Run(nullptr, tell, {}), &Cart());
    EXPECT_EQ(told, "DRAWWARM live booth skip=noCar");
    StartRoutine(PhotoBoothWarmup::Run(EditedCar::Place(), tell, [] { ADD_FAILURE(); }), &Cart());
    RunFrames(10);
    EXPECT_TRUE(told.starts_with("DRAWWARM live booth shotMs="));
    EXPECT_FALSE(Scenes::FindFirst<PhotoBooth>());
}

TEST_F(MenuTest, PhotosDoNotReplaceEachOtherAndARefusalIsTold) {
    struct Refusing : PhotoGallery {
        Task<GalleryPermission> RequestPermission() override { co_return GalleryPermission::Denied; }
        std::string Save(const std::string&, const std::string&, std::string_view) override { throw std::logic_error("saved"); }
    };
    const std::string album = Files::PersistentFolder() + "/Photos/Skarvolt/";
    Files::Delete(album);
    Click("Main Menu/Photo");
    PhotoGallery::Use(std::make_shared<Refusing>());
    Click("Photo/Take");
    EXPECT_TRUE(Eyes::SeesText("could not be saved"));
    PhotoGallery::Use(nullptr);
    for (const char* file : {"Skarvolt_ScrSht.png", "Skarvolt_ScrSht 2.png"}) {
        Back();
        Click("Photo/Take");
        EXPECT_EQ(Image::LoadSize(album + file).value().width, 1920);
    }
}

TEST_F(MenuTest, APhotoThatCannotBeWrittenIsToldAndStillShown) {
    const std::string photos = Files::PersistentFolder() + "/Photos";
    Files::Delete(photos);
    Files::Write(photos, "a file, where the folder should be");
    Click("Main Menu/Photo");
    const LogCapture log;
    Click("Photo/Take");
    EXPECT_TRUE(log.Has("The photo was not written"));
    EXPECT_TRUE(Eyes::SeesText("could not be saved"));
    EXPECT_FALSE(Eyes::SeesText("Saved to your photos"));
    EXPECT_TRUE(Scenes::FindFirst<CaptureScreenShot>()->resultImage->IsEnabled());
    Files::Delete(photos);
}

TEST_F(MenuTest, APhotoThatIsTakenWhileTheWindowIsMinimisedComesWhenItIsBack) {
    Click("Main Menu/Photo");
    Loop::OnPause(true);
    Click("Photo/Take");
    EXPECT_FALSE(Scenes::FindFirst<CaptureScreenShot>()->resultImage->IsEnabled());
    Loop::OnPause(false);
    Settle();
    EXPECT_TRUE(Scenes::FindFirst<CaptureScreenShot>()->resultImage->IsEnabled());
}

TEST(WaterMark, IsBlendedByItsAlphaAndCutAtTheEdge) {
    Image picture(3, 1), logo(3, 2);
    logo.SetColor(1, 0, Color::White());
    logo.SetColor(2, 0, Color::White());
    CaptureScreenShot::AddWaterMark(picture, logo, 1, 0);
    EXPECT_EQ(picture.ColorAt(1, 0).r, 0);
    EXPECT_EQ(picture.ColorAt(2, 0).r, 1);
}

TEST_F(EngineTest, TheTabbedPanelGoesBackToItsBarAndThenOut) {
    const auto panel = RectTransform::Make("Panel", nullptr)->object->Add<CarCustomizationPanel>();
    panel->tabBarTr = RectTransform::Make("Bar", panel->transform);
    panel->heightPanel = RectTransform::Make("Height", panel->transform, false)->object;
    panel->heightValueText = panel->heightPanel->Add<Label>();
    int left = 0;
    panel->OnBackClicked += [&] { ++left; };
    panel->SwitchTab(CarCustomizationPanel::Tab::Height);
    EXPECT_TRUE(panel->heightPanel->IsActive() && !panel->tabBarTr->object->IsActive());
    panel->OnHeightChanged(2);
    EXPECT_EQ(panel->heightValueText->Text(), "+0.20 m");
    panel->BackButtonAction();
    EXPECT_TRUE(left == 0 && panel->tabBarTr->object->IsActive());
    panel->BackButtonAction();
    EXPECT_EQ(left, 1);
}

}  // namespace
