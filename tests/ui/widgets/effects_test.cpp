// Backgrounds and lenses.
#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/ui/interface.h"
#include "engine/ui/picture.h"
#include "engine/ui/sprite.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "ui/framework/effects/background_view_manager.h"
#include "ui/framework/effects/lens_animator.h"

namespace {

struct EffectsTest : InterfaceTest {};

TEST_F(EffectsTest, TheBackgroundIsBlurredOnceWhileScreensHandItOn) {
    EXPECT_THAT(BlurryBackgroundViewManager::BlurOffsets(2), testing::ElementsAre(1.5f, 1.5f));
    EXPECT_THAT(BlurryBackgroundViewManager::BlurOffsets(4), testing::ElementsAre(1.5f, 1.5f, 2.5f, 3.5f));

    SceneObject::Make("Camera")->Add<Camera>();
    const Ref<Picture> picture = Place<Picture>({0, 0, 1280, 720});
    picture->object->Add<View>();
    const auto background = picture->object->Add<BlurryBackgroundViewManager>();
    background->uiImage = picture;
    background->blurMaterial = Assets::Load<Material>("BackgroundBlurMaterial");
    background->OnEnableInit();
    background->BlurrViewEnabled(true);
    RunFrames(2);
    EXPECT_FALSE(picture->IsEnabled()) << "the scene is not ready";
    Quenbrel::Common::EventManager::SceneReadyToPlay();
    RunFrames(2);
    ASSERT_TRUE(picture->IsEnabled());

    const Ref<Sprite> taken = picture->GetSprite();
    background->BlurrViewEnabled(false);
    background->BlurrViewEnabled(true);
    RunFrames(2);
    EXPECT_EQ(picture->GetSprite(), taken);
    background->BlurrViewEnabled(false);
    RunFrames(2);
    EXPECT_FALSE(picture->IsEnabled());
    background->OnDisableInit();
}

TEST_F(EffectsTest, ALensTakesThePlaceOfItsSourceUntilItHasFaded) {
    const Ref<Picture> source = Place<Picture>({0, 0, 50, 50}), image = Place<Picture>({0, 0, 50, 50});
    source->SetSprite(Assets::Load<Sprite>("CardPackIcon"));
    image->SetMaterial(Assets::Load<Material>("LensSheenMaterial"));
    const Ref<LensAnimator> lens = image->object->Add<LensAnimator>();
    lens->source = source;
    Time::SetScale(0);
    lens->Show(Color::White());
    RunSeconds(0.5);
    EXPECT_EQ(image->GetMaterial()->GetFloat("_Strength"), 1);
    EXPECT_EQ(image->GetSprite(), source->GetSprite());
    EXPECT_FALSE(source->IsShown());
    lens->Hide();
    RunSeconds(0.2);
    EXPECT_TRUE(image->IsEnabled());
    RunSeconds(0.3);
    EXPECT_FALSE(image->IsEnabled());
    EXPECT_TRUE(source->IsShown());
    Time::SetScale(1);
}

}  // namespace
