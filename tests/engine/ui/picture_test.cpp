#include "engine/render/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/mask.h"
#include "engine/ui/overlay.h"
#include "engine/ui/picture.h"
#include "interface.h"

namespace {

// What the player sees, read back from the picture.
class PictureTest : public InterfaceTest {
protected:
    static Color At(int x, int y) {
        const Image image = Screen::Read();
        return image.ColorAt(x, y);
    }
    Ref<Picture> Box(Rect rect, Color color, RectTransform* parent = nullptr) {
        Ref<Picture> picture = Place<Picture>(rect, parent);
        picture->SetColor(color);
        return picture;
    }
    const Color red{1, 0, 0, 1}, blue{0, 0, 1, 1};
};

TEST_F(PictureTest, LaterOnesLieAboveAndMasksCut) {
    Ref<Picture> below = Box({0, 0, 200, 200}, red);
    Ref<Picture> above = Box({100, 100, 200, 200}, blue);
    RunFrames();
    EXPECT_EQ(At(50, 50), red);
    EXPECT_EQ(At(150, 150), blue);

    below->object->Add<Mask>();
    above->transform->SetParent(below->transform);
    RunFrames();
    EXPECT_EQ(At(150, 150), blue);
    EXPECT_NE(At(250, 250), blue);

    above->SetDrawing(Picture::Drawing::Filled);
    above->SetFillAmount(0.1f);
    RunFrames();
    EXPECT_EQ(At(110, 150), blue);
    EXPECT_EQ(At(150, 150), red);
}

TEST_F(PictureTest, FollowsItsPivotAndItsParent) {
    Ref<Picture> box = Box({100, 100, 100, 100}, red);
    RunFrames();
    EXPECT_EQ(At(150, 150), red);
    box->Place().SetPivot({1, 0});
    RunFrames();
    EXPECT_NE(At(150, 150), red);
    EXPECT_EQ(At(50, 150), red);

    Ref<Picture> parent = Box({300, 300, 400, 400}, blue);
    box->transform->SetParent(parent->transform);  // where it was
    RunFrames();
    EXPECT_EQ(At(50, 150), red);
    parent->Place().SetAnchoredPosition({400, 300});
    RunFrames();
    EXPECT_EQ(At(150, 150), red);
    box->transform->SetParent(root.Get(), false);  // as far from its new parent as it was from the old one
    RunFrames();
    EXPECT_NE(At(150, 150), red);
}

TEST_F(PictureTest, GroupsFadeWhatIsInThem) {
    Box({0, 0, 200, 200}, red);
    Ref<RectTransform> layer = RectTransform::Make("Layer", root.Get());
    layer->SetAt(RectAt::Fill);
    Ref<CanvasGroup> group = layer->object->Add<CanvasGroup>();
    Box({0, 0, 200, 200}, blue, layer.Get());
    group->SetAlpha(0.5f);
    RunFrames();
    EXPECT_NEAR(At(50, 50).r, 0.5f, 0.01f);
    group->SetAlpha(0);
    RunFrames();
    EXPECT_EQ(At(50, 50), red);
}

TEST_F(PictureTest, TheOverlayLiesOverAllForOneFrame) {
    Box({0, 0, 200, 200}, red);
    RunFrames();
    Overlay::Fill({0, 0, 100, 100}, blue);
    Overlay::Write({0, 0, 100, 100}, "12");
    EXPECT_EQ(At(90, 5), blue);
    RunFrames();
    EXPECT_EQ(At(90, 5), red);
}

}  // namespace
