// What shows the player's things.
#include "cars/catalogue/all_cars_database.h"
#include "engine/assets/content.h"
#include "engine/camera/virtual_camera.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/time/clock.h"
#include "engine/ui/picture.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/reward.h"
#include "support/menu_test.h"
#include "ui/framework/displays/car_render_texture_renderer.h"
#include "ui/framework/pop_ups/currency_not_available.h"

namespace {

struct DisplaysTest : MenuTest {};

TEST_F(DisplaysTest, TheGaugeOffersFuelUntilThatIsUnlimited) {
    SetBalance(LocalCurrencyType::FUEL, 0);
    Click("Fuel");
    EXPECT_TRUE(Eyes::SeesPopUp("FuelCurrencyNotAvailable"));
    Back();
    Reward_Base::FromWords("UnlimitedFuelReward")->GiveReward({});
    EXPECT_THROW(Click("Fuel"), std::runtime_error);
}

TEST_F(DisplaysTest, EachPartOfAPriceTellsWhatItLacks) {
    SetBalance(LocalCurrencyType::GOLD, 30);
    EXPECT_THAT(CurrencyNotAvailablePopup::LineFor(*New<GoldCurrency>(30)), testing::EndsWith(" - OK"));
    EXPECT_THAT(CurrencyNotAvailablePopup::LineFor(*New<GoldCurrency>(80)), testing::EndsWith(" - You need 50 GOLD"));
}

TEST_F(DisplaysTest, ALivePictureOfACarIsTakenAtItsOwnRateAlsoInAPause) {
    const Ref<CarDatabase_SO> car = AllCarsDatabase_SO::Instance()->GetCarSOByID("zibi");
    const Ref<SceneObject> stage = SceneObject::Make("Stage");
    const auto live = stage->Add<CarRenderTextureRenderer>();
    live->width = live->height = 16;
    live->targetFrameRate = 10;
    live->carSpawnTransform = stage->transform;
    live->_camera = SceneObject::Make("Lens")->Add<Camera>();
    live->_camera->cullingMask = LayerMask({"SnapshotLayer"});
    live->virtualCamera = SceneObject::Make("Aim")->Add<VirtualCamera>();
    live->Init(car, RectTransform::Make("Picture", nullptr)->object->Add<Picture>());
    live->OnEnableInit();
    ASSERT_TRUE(RunUntil([&] { return static_cast<bool>(live->virtualCamera->lookAt); }));
    EXPECT_EQ(stage->transform->GetAllInChildren<MeshRenderer>()[0]->object->layer, LayerNamed("SnapshotLayer"));

    int pictures = 0;
    listening.Add(Camera::OnAfterRender, [&](Camera& camera) { pictures += live->_camera == &camera; });
    Time::SetScale(0);
    for (const double end = Time::UnscaledNow() + 0.5; Time::UnscaledNow() < end; RunFrames()) live->UpdateInit(0);
    Time::SetScale(1);
    EXPECT_NEAR(pictures, 5, 1);

    live->OnDisableInit();
    RunFrames(2);
    EXPECT_TRUE(stage->transform->GetAllInChildren<MeshRenderer>().empty());
}

}  // namespace
