#include "engine/render/mesh_filter.h"
#include "engine/text/words.h"
#include "roads/course/road.h"
#include "roads/road_assets.h"
#include "roads/signs/electronic_arrow_sign.h"
#include "roads/signs/electronic_road_sign.h"
#include "support/engine_test.h"

namespace {

class Signs : public EngineTest {
protected:
    template <class Sign>
    static Sign& Place(const char* name) {
        Sign& sign = *Clone(Assets::Load<SceneObject>(name))->GetInChildren<Sign>();
        sign.pauseWhenOffscreen = false;
        return sign;
    }
    static Ref<Mesh> MeshOf(const Component& sign) { return sign.Get<MeshFilter>()->SharedMesh(); }
    // The place in the picture of what a cell shows, by its top left corner.
    static int Glyph(const Component& sign, int cell) {
        const Vector4 corner = MeshOf(sign)->Uvs()[cell * 4];
        return RoundToInt(corner.x * 16) + 16 * RoundToInt((1 - corner.y) * 512 / 45);
    }
    static int Frame(const Component& sign) {
        const std::vector<Vector4>& corners = MeshOf(sign)->Uvs();
        return RoundToInt(std::min(corners[0].x, corners[1].x) * 4) + (corners[0].y < 1 ? 4 : 0);
    }
};

TEST_F(Signs, AMessageIsBrokenIntoCentredLines) {
    const std::pair<const char*, const char*> cases[] = {
        {"Hello world", " HELLO  / WORLD  "},       {"SLOW DOWN NOW", "  SLOW  /DOWN NOW"},
        {"a\nb|c d", "   A    /   B    /  C D   "}, {"a|abcdefghijklmnopqrs", "   A    /ABCDEFGH/IJKLMNOP/  QRS   "},
        {"a||b", "   A    /        /   B    "},     {"", "        "}};
    for (const auto& [text, lines] : cases) EXPECT_EQ(Join(ElectronicRoadSignScript::ParseText(text), "/"), lines);
}

TEST_F(Signs, WhatABoardByTheRoadSaysFitsOnOneScreen) {
    for (const std::string& name : RoadAssets("Road"))
        for (const RoadSection& section : Assets::Load<Road>(name)->sections)
            for (const Sight& sight : section.sights) {
                if (sight.object != "MessageBoard") continue;
                const std::string text = sight.set.Get("Face.messageText", "");
                EXPECT_LE(ElectronicRoadSignScript::ParseText(text).size(), 3u) << text;
            }
}

TEST_F(Signs, StillSignsShareAMeshAndALongMessageGoesFromScreenToScreen) {
    ElectronicRoadSignScript &one = Place<ElectronicRoadSignScript>("MessageBoard"),
                             &other = Place<ElectronicRoadSignScript>("MessageBoard");
    one.SetMessageText("bé&9xxxx");
    other.SetMessageText("Bé&9XXXX");
    EXPECT_EQ(MeshOf(one), MeshOf(other));
    EXPECT_FALSE(one.IsEnabled());
    EXPECT_EQ((List<int>{Glyph(one, 0), Glyph(one, 1), Glyph(one, 2), Glyph(one, 3)}), (List<int>{2, 0, 63, 36}));

    other.screenDisplayTime = 1;
    other.delayBetweenScreens = 0.5f;
    other.SetMessageText("a|b|c|d|e|f|g");
    List<int> shown;
    for (int i = 0; i < 7; ++i) {
        shown.push_back(Glyph(other, 3));
        RunSeconds(i % 2 ? 0.53 : 1.03);
    }
    EXPECT_EQ(shown, (List<int>{1, 0, 4, 0, 7, 0, 1}));
    EXPECT_EQ(Glyph(one, 0), 2);

    other.pauseWhenOffscreen = true;
    other.SetMessageText("x|b|c|d");
    RunSeconds(1.2);
    EXPECT_EQ(Glyph(other, 3), 24) << "nobody looks";
}

TEST_F(Signs, AnArrowFlashesAndSkipsADarknessWithoutTime) {
    ElectronicArrowSignScript& sign = Place<ElectronicArrowSignScript>("ArrowTrailer");
    sign.onTime = 2;
    sign.offTime = 1;
    sign.SetSignMode(ElectronicArrowSignModes::FlashingArrowRight);
    EXPECT_GT(MeshOf(sign)->Uvs()[0].x, MeshOf(sign)->Uvs()[1].x) << "mirrored";
    for (const auto [seconds, frame] : {std::pair{0.9, 0}, {0.2, 5}, {1.8, 5}, {0.2, 0}, {1.0, 5}}) {
        RunSeconds(seconds);
        EXPECT_EQ(Frame(sign), frame);
    }
    sign.offTime = 0;
    for (int frame = 0; frame < 300; ++frame) {
        RunFrames();
        ASSERT_EQ(Frame(sign), 5);
    }
}

TEST_F(Signs, ABakedSignKeepsItsMeshAndOneWithoutAMeshSaysSo) {
    const Ref<SceneObject> board = CloneInactive(Assets::Load<SceneObject>("ArrowTrailer"));
    const Ref<ElectronicArrowSignScript> sign = board->GetInChildren<ElectronicArrowSignScript>(true);
    sign->baked = true;
    board->SetActive(true);
    sign->SetSignMode(sign->SignMode());
    EXPECT_TRUE(sign->baked);
    sign->SetSignMode(ElectronicArrowSignModes::Diamonds);
    EXPECT_FALSE(sign->baked);
    EXPECT_EQ(MeshOf(*sign), Assets::Load<Mesh>("ArrowFace"));

    LogCapture log;
    SceneObject::Make("Bare")->Add<ElectronicRoadSignScript>();
    EXPECT_TRUE(log.Has("ElectronicRoadSign: no mesh assigned."));
}

}  // namespace
