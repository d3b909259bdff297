// The show scene, worked by all devices: everything of the engine that a player sees and touches, together.
#include "engine/camera/orbit_camera.h"
#include "engine/input/device.h"
#include "engine/objects/life.h"
#include "engine/particles/particle_system.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "engine/ui/slider.h"
#include "engine/ui/views/pop_up.h"
#include "support/engine_test.h"

namespace {

class ShowTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Scenes::LoadNow("Show");
        for (const Ref<SceneObject>& object : AllObjects()) objects.emplace(object->name, object);
        RunSeconds(0.5);
    }
    void TearDown() override {
        if (Ref<InputDevice> pad = InputDevices::Current("Gamepad")) InputDevices::Remove(pad);
        EngineTest::TearDown();
    }

    static List<Ref<SceneObject>> AllObjects() {
        List<Ref<SceneObject>> all;
        for (const Ref<Transform>& transform : Scenes::FindAll<Transform>(true)) all.push_back(transform->object);
        return all;
    }
    const Ref<SceneObject>& Named(const std::string& name) const { return objects.at(name); }
    Vector2 PlaceOf(const std::string& name) const {
        auto& place = static_cast<RectTransform&>(*Named(name)->transform);
        const Vector2 middle = place.GetRect().Center();
        const Vector3 at = place.ToWorld({middle.x, middle.y, 0});
        return {at.x, at.y};
    }

    static void Press(const std::string& control) {
        for (float value : {1.f, 0.f}) {
            InputDevices::Move(control, value);
            RunFrames(2);
        }
    }
    static void Point(Vector2 at) {
        InputDevices::Move("<Mouse>/position", at);
        RunFrames(2);
    }
    void Click(const std::string& name) const {
        Point(PlaceOf(name));
        Press("<Mouse>/leftButton");
    }

    std::map<std::string, Ref<SceneObject>> objects;
};

TEST_F(ShowTest, WorksByMouse) {
    const Ref<PopUp> popUp = Named("Pop-up")->Get<PopUp>();
    Click("Red");
    Click("Sparks switch");
    EXPECT_TRUE(Named("Red car")->IsActive());
    EXPECT_FALSE(Named("Blue car")->IsActive());
    EXPECT_TRUE(Named("Sparks")->IsActive());
    RunSeconds(0.5);
    EXPECT_GT(Named("Sparks")->Get<ParticleSystem>()->Particles().size(), 10u);

    auto camera = Scenes::FindFirst<OrbitCamera>();
    auto slider = Named("Distance")->Get<Slider>();
    Point(PlaceOf("Handle"));
    InputDevices::Move("<Mouse>/leftButton", 1);
    RunFrames(2);
    Point(PlaceOf("Handle") + Vector2{60, 0});
    InputDevices::Move("<Mouse>/leftButton", 0);
    RunFrames(2);
    EXPECT_GT(slider->Value(), 8);
    EXPECT_EQ(camera->distance, slider->Value());

    Point(PlaceOf("Tracks"));
    InputDevices::Move("<Mouse>/scroll", Vector2{0, -3});
    RunSeconds(1);
    EXPECT_GT(Named("Tracks")->Get<ScrollView>()->content->AnchoredPosition().y, 50);
    EXPECT_EQ(camera->distance, slider->Value()) << "the wheel over a list does not move the camera";

    Click("Race");
    RunSeconds(0.3);
    EXPECT_TRUE(popUp->IsShown());
    Click("White");
    EXPECT_TRUE(Named("Red car")->IsActive()) << "a pop-up covers what lies below";
    Click("Later");
    EXPECT_FALSE(popUp->IsShown());
}

TEST_F(ShowTest, WorksByKeysAndByPad) {
    const Ref<PopUp> popUp = Named("Pop-up")->Get<PopUp>();
    const struct {
        std::string up, down, right, submit;
    } devices[] = {{"<Keyboard>/upArrow", "<Keyboard>/downArrow", "<Keyboard>/rightArrow", "<Keyboard>/enter"},
                   {"<Gamepad>/dpad/up", "<Gamepad>/dpad/down", "<Gamepad>/leftStick/right", "<Gamepad>/buttonSouth"}};
    for (const auto& device : devices) {
        SCOPED_TRACE(device.submit);
        Focus::Set(nullptr);
        std::vector<std::string> way;
        while (way.size() < 8 && (way.empty() || way.back() != "News")) {
            Press(device.up);
            ASSERT_TRUE(Focus::Current());
            way.push_back(Focus::Current()->object->name);
            if (way.back() != "Distance") continue;
            const float before = Named("Distance")->Get<Slider>()->Value();
            Press(device.right);
            EXPECT_GT(Named("Distance")->Get<Slider>()->Value(), before);
        }
        EXPECT_THAT(way, testing::ElementsAre("Race", "Sparks switch", "Burnout", "Distance", "Red", "News"));
        for (size_t i = 1; i < way.size(); ++i) Press(device.down);
        EXPECT_EQ(Focus::Current()->object->name, "Race");
        Press(device.submit);
        EXPECT_TRUE(popUp->IsShown());
        Press(device.right);
        ASSERT_TRUE(Focus::Current());
        EXPECT_TRUE(Focus::Current()->transform->IsChildOf(popUp->transform)) << Focus::Current()->object->name;
        Press(device.submit);
        EXPECT_FALSE(popUp->IsShown());
        RunSeconds(0.3);
    }
}

TEST_F(ShowTest, ShowsItAll) {
    RunSeconds(1);
    RunFrames();
    const Image picture = Screen::Read();
    const auto at = [&](Vector2 place) { return picture.ColorAt(static_cast<int>(place.x), static_cast<int>(place.y)); };
    const Color button = at(PlaceOf("Race") + Vector2{-100, 0}), sky = at({640, 690}), grass = at({20, 20});
    EXPECT_TRUE(button.g > 0.6f && button.r > 0.5f && button.b < 0.3f) << "the button is yellow-green";
    EXPECT_TRUE(sky.b > sky.r && sky.b > 0.4f) << "the sky is blue";
    EXPECT_TRUE(grass.g > grass.b * 1.3f) << "the grass is green";
    int blue = 0;  // the car
    for (int x = 400; x < 880; x += 4)
        for (int y = 240; y < 440; y += 4)
            if (Color color = at({static_cast<float>(x), static_cast<float>(y)}); color.b > 0.35f && color.r < color.b * 0.4f)
                ++blue;
    EXPECT_GT(blue, 200);
}

}  // namespace
