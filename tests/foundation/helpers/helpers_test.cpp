#define ENABLE_QDEBUG
#include "engine/services/device.h"
#include "engine/services/device_file.h"
#include "engine/tween/shorthands.h"
#include "foundation/helpers/collection_helpers.h"
#include "foundation/helpers/device_helpers.h"
#include "foundation/helpers/difficulty_table.h"
#include "foundation/helpers/math_helper.h"
#include "foundation/helpers/q_debug.h"
#include "foundation/helpers/scene_helpers.h"
#include "foundation/helpers/tween_helper.h"
#include "foundation/helpers/ui_names.h"
#include "support/engine_test.h"

namespace {

TEST(Helpers, Calculate) {
    EXPECT_EQ(MathHelper::Remap(15, 0, 10, 100, 200), 250);
    EXPECT_EQ(MathHelper::RemapWithLerp(0, 10, 100, 200, 15), 200);
    EXPECT_EQ(MathHelper::RemapWithLerp(3, 3, 100, 200, 15), 100);
    EXPECT_EQ(MathHelper::LinearToDecibel(0), -144);
    EXPECT_FLOAT_EQ(MathHelper::DecibelToLinear(MathHelper::LinearToDecibel(0.3f)), 0.3f);
    const std::pair<int, int> rounded[] = {{149, 100}, {150, 100}, {151, 200}, {-150, -100}, {-160, -100}, {INT_MAX, 2147483600}};
    for (auto [value, expected] : rounded) EXPECT_EQ(MathHelper::GetIntRoundedTo100(value), expected);
    EXPECT_EQ(MathHelper::GetIntRoundedToX(7, 0), 0);
}

TEST(Helpers, LookAtLists) {
    EXPECT_EQ(ListExtensions::Median(List<int>{4, 1, 3, 2}), 3);
    EXPECT_EQ(ListExtensions::Mod(List<int>{3, 1, 1, 3}), 3);
    EXPECT_THROW(ListExtensions::Median(List<int>()), std::out_of_range);
    EXPECT_THROW(ListExtensions::Mod(List<int>()), std::out_of_range);
    List<int> list{1, 2};
    ListHelper::DoForAll(list, [&](int item) { list.push_back(item * 10); });
    EXPECT_EQ(list, (List<int>{1, 2, 10, 20}));
    EXPECT_EQ(ArrayHelper::ResizeArray(List<int>{1, 2}, 3), (List<int>{1, 2, 0}));
}

TEST(Helpers, CompareVersions) {
    const std::tuple<const char*, const char*, int> cases[] = {
        {"1.10", "1.9", 1}, {"1.2", "1.2.0", 0}, {"2b", "2", 0}, {"1", "1.0.1", -1}, {"99999999999", "0", 0}};
    for (const auto& [a, b, expected] : cases) EXPECT_EQ(AppVersionHelper::CompareOrvanVersions(a, b), expected) << a << " " << b;
    DeviceFile::Use(Json::Parse(R"({"device": {"version": "1.4.2", "id": "abc"}})"));
    EXPECT_EQ(AppVersionHelper::CompareOrvanVersion("1.5"), 1);
    UniqueIdHelper::Init();
    EXPECT_EQ(UniqueIdHelper::UniqueIdBasedOnDevice, 193409669);
    DeviceFile::Use({});
}

struct Speeds : DifficultyTableBase<float> {
    float GetRow(int index) const override { return static_cast<float>(index * index) * 10; }
    float Lerp(const float& a, const float& b, float t) const override { return ::Lerp(a, b, t); }
};
TEST(Helpers, BlendDifficulties) {
    Speeds speeds;
    const std::pair<float, float> cases[] = {{0, 0}, {0.5f, 0}, {2, 25}, {3.5f, 90}, {4, 90}};
    for (auto [difficulty, speed] : cases) EXPECT_EQ(speeds.Evaluate(difficulty), speed);
    EXPECT_EQ(speeds.OverrideValue04(), 1.5f);
    speeds.overridePick = 4;
    EXPECT_EQ(speeds.OverrideValue04(), 3.5f);
}

TEST_F(EngineTest, CamerasSeeLayers) {
    Ref<Camera> camera = SceneObject::Make("Camera")->Add<Camera>();
    LayerHelper::LayerCullingHideAllExcept(*camera, 5);
    LayerHelper::LayerCullingShow(*camera, 31);
    EXPECT_EQ(camera->cullingMask, 0x80000020u);
    EXPECT_TRUE(LayerHelper::LayerCullingIncludes(*camera, 31));
    EXPECT_TRUE(LayerHelper::LayerCullingIncludes(*camera, "no such layer"));
    LayerHelper::LayerCullingToggle(*camera, 5, true);
    LayerHelper::LayerCullingToggle(*camera, 31);
    EXPECT_EQ(camera->cullingMask, 0x20u);
    LayerHelper::LayerCullingShowAllExcept(*camera, 0);
    EXPECT_EQ(camera->cullingMask, 0xfffffffeu);
}

TEST_F(EngineTest, EditorOnlyIsWhatStandsBelowSuchAnObject) {
    Ref<SceneObject> notes = SceneObject::Make("Notes"), note = SceneObject::Make("Note", notes->transform);
    EXPECT_FALSE(EditorOnlyHelper::IsEditorOnly(*note));
    notes->tag = "EditorOnly";
    EXPECT_TRUE(EditorOnlyHelper::IsEditorOnly(*note));
}

TEST_F(EngineTest, TweensKnowTheirRoot) {
    Transform* transform = SceneObject::Make("Moved")->transform;
    Ref<Sequence> all = New<Sequence>(), part = New<Sequence>();
    Ref<Tween> tween = TweenScale(transform, 1, 0.5f);
    EXPECT_EQ(TweenHelper::GetTweenSequencedPosition(&*tween), 0);
    part->AppendInterval(1), part->Append(tween);
    all->AppendInterval(2), all->Append(part);
    EXPECT_EQ(TweenHelper::GetRootTween(&*tween), &*all);
    EXPECT_EQ(TweenHelper::GetTweenSequencedPosition(&*tween), 3);
}

TEST(DeveloperLog, WritesWhatIsForced) {
    LogCapture log;
    QDEBUG(Log("Gap", 7, false));
    QDEBUG(Log("Gap", 7, true));
    QDEBUG(Log(0.5f, true));
    QDEBUG(LogWarning("Late", true));
    QDEBUG(LogError("Lost", "", true));
    QDEBUG(LogColored("Go", DebugColor::green, true));
    EXPECT_THAT(log.messages, testing::ElementsAre("QDebug Log: Gap: 7", "QDebug Log: 0.5", "QDebug Log: Late",
                                                   "QDebug Error: Lost: ", "<color=green>QDebug Log: Go</color>"));
}

}  // namespace
