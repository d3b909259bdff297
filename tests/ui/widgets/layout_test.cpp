#include "engine/services/device_file.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/interface.h"
#include "engine/ui/mesh.h"
#include "ui/framework/effects/screen_edge_fade_graphic.h"
#include "ui/framework/layout/safe_area.h"
#include "ui/framework/layout/span_grid_layout_group.h"
#include "ui/framework/layout/top_most.h"

namespace {

TEST_F(InterfaceTest, AGridPacksCellsThatSpanSeveral) {
    using enum SpanGridLayoutGroup::PackMode;
    const struct {
        SpanGridLayoutGroup::PackMode mode;
        List<GridCell> spans, places;
    } cases[] = {
        {FirstFit, {{2, 1}, {2, 1}, {1, 1}}, {{0, 0}, {0, 1}, {2, 0}}},
        {Ordered, {{2, 1}, {2, 1}, {1, 1}}, {{0, 0}, {0, 1}, {2, 1}}},
        {FirstFit, {{1, 2}, {2, 1}, {1, 1}}, {{0, 0}, {1, 0}, {1, 1}}},
        {FirstFit, {{0, -1}, {9, 1}, {1, 1}}, {{0, 0}, {0, 1}, {1, 0}}},  // too small, and too wide
    };
    for (const auto& [mode, spans, places] : cases) {
        const auto grid = Place<SpanGridLayoutGroup>({0, 0, 300, 300});
        grid->constraint = GridLayoutGroup::Constraint::FixedColumnCount;
        grid->constraintCount = 3;
        grid->cellSize = {50, 20};
        grid->spacing = {10, 10};
        grid->SetPacking(mode);
        Ref<LayoutSpan> second;
        for (const GridCell& span : spans) {
            const auto child = Place<LayoutSpan>({}, &grid->Place());
            child->SetSpan(span.column, span.row);
            if (&span == &spans[1]) second = child;
        }
        Layout::RebuildNow(grid->Place());
        EXPECT_EQ(grid->CellPositions(), places);
        EXPECT_EQ(second->Place().GetRect().width, spans[1].column == 2 ? 110 : 170);
    }
}

TEST_F(InterfaceTest, ASafeAreaFollowsTheNotchAndLetsAStripRunBeneathIt) {
    const auto area = Place<SafeArea>({});
    area->hugInsetEdges = true;
    const auto strip = Place<NonDrawing>({}, &area->Place());
    strip->Place().SetAt(RectAt::Fill);
    strip->Place().SetInsets({});
    strip->object->Add<SafeAreaScrollBleed>();
    for (const auto [notch, inset] : {std::pair(40, 24), {10, 0}, {0, 0}}) {
        DeviceFile::Use(Json::Parse(R"({ "device": { "safeInsets": [)" + std::to_string(notch) + ", 0, 0, 0] } }"));
        RunSeconds(SafeAreaWatcher::CheckInterval + 0.05);
        EXPECT_NEAR(area->GetHorizontalInsets().left, inset, 0.01) << notch;
        EXPECT_NEAR(area->Place().Size().x, 1280 - inset, 0.01);
        EXPECT_NEAR(strip->Place().Size().x, 1280, 0.01);
    }
    DeviceFile::Use({});
}

TEST_F(InterfaceTest, TheGlowAtTheEdgesLeavesTheMiddleClear) {
    const auto glow = Place<ScreenEdgeFadeGraphic>({0, 0, 800, 400});
    glow->SetColors({0, 0, 1, 1}, {1, 0, 0, 1}, 1);
    UiMesh mesh;
    glow->BuildMesh(mesh);
    ASSERT_FALSE(mesh.vertices.empty());
    const Vector2 middle = glow->Place().GetRect().Center();
    for (const auto& vertex : mesh.vertices)
        EXPECT_GE(Distance({vertex.position.x, vertex.position.y}, middle), 200 - 0.15f * 400 - 0.01f);

    glow->bandRatio = 0;
    UiMesh none;
    glow->BuildMesh(none);
    EXPECT_TRUE(none.vertices.empty());
}

TEST_F(InterfaceTest, WhatIsLiftedToTheTopKeepsItsPlaceFadesWithItsScreenAndComesBack) {
    const auto top = Place<SetTopMostListener>({0, 0, 1280, 720});
    top->parentViewManager = top->transform;
    top->OnEnableInit();
    const auto screen = Place<Canvas>({0, 0, 1280, 720});
    screen->SetEnabled(false);
    screen->object->SetActive(false);
    const auto lifter = Place<SetTopMostWhenCanvasEnabled>({300, 200, 40, 40}, &*screen->Get<RectTransform>());
    lifter->parentCanvas = screen;
    lifter->parentCanvasGroup = screen->object->Add<CanvasGroup>();
    const Ref<Transform> child = lifter->child = RectTransform::Make("Badge", lifter->transform);
    screen->object->SetActive(true);
    child->SetLocalPosition({});
    const Vector3 place = child->Position();

    for (int round = 0; round < 2; ++round) {
        screen->SetEnabled(true);
        EXPECT_EQ(child->Parent(), top->transform);
        EXPECT_LT(Distance(child->Position(), place), 0.01f);
        lifter->parentCanvasGroup->SetAlpha(0.25f);
        EXPECT_EQ(child->Get<CanvasGroup>()->Alpha(), 0.25f);
        screen->SetEnabled(false);
        EXPECT_EQ(child->Parent(), lifter->transform);
        EXPECT_LT(Distance(child->Position(), place), 0.01f);
        EXPECT_FALSE(child->Get<CanvasGroup>());
    }
    top->OnDisableInit();
}

}  // namespace
