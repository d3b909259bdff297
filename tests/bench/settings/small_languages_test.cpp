// What the single words of a switch file may be.
#include <gmock/gmock.h>

#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/thermal_auto_bench.h"
#include "bench/settings/arm_spec.h"

namespace {

using Bench = CameraMotionBlurBench;
using testing::ElementsAre;
using testing::Pair;

bool IsArmSpec(std::string_view text) {
    BenchArmSpec spec;
    return BenchArmSpec::TryParse(text, spec);
}

TEST(SmallLanguages, TakeWhatTheyKnowAndNothingElse) {
    struct Language {
        const char* name;
        std::function<bool(std::string_view)> accepts;
        std::vector<std::string_view> good, bad;
    };
    const Language languages[] = {
        {"arms",
         IsArmSpec,
         {"base", "post+fxaa+bloom", "shOff+mbL2", "post + smaa+mbL5+sbag2"},
         {"", "mbL0", "mbL6", "mbL", "sbag3", "Post", "post+", "fxaa", "post+fxaa+smaa"}},
        {"knobs",
         [](std::string_view text) { return LowKnobs::TryParse(text).has_value(); },
         {"", "base", " skin2 ", "mip1+rs0.8", "carPaint=old", "sbag2"},
         {"mip", "foo1", "sbag3", "base ", "mip1.2.3", "mip.", "mip1x", "mip1+", "mip-1", "carPaint=", "carPaint=odd"}},
        {"custom",
         [](std::string_view text) { return Bench::TryParseCustom(text).has_value(); },
         {"low", "post+res0+sh4", "aa + mirror"},
         {"", " ", "res5", "res", "aa+", "Post"}},
        {"heat",
         [](std::string_view text) { return ThermalAutoBench::TryParseSchedule(text).has_value(); },
         {"-1@0", "0@0,2@30, 3@90"},
         {"", "2@30,1@30", "4@10", "1@-5", "@5", "1", "1@0,"}},
        {"load policies",
         Bench::IsLoadPolicy,
         {"base", "close+upl16+bootfps60", "tpa", "tps0.5", "pool0+poolms2.5", "fade2000"},
         {"", "upl0", "bootfps9", "pool65", "fade0", "poolms60", "poolms0", "close + addr", "tpa600", "pre+"}},
        {"states", Bench::IsValidState, {"", "ldr", "smaa", "refl5", "s640"}, {"refl6", "refl", "s639", "s4000", "LDR"}},
        {"ends of a race", Bench::IsGameOverArm, {"c0", "c2+u1", "c4+u0+u1"}, {"", "c1", "c2+u2", "u0", " c2"}},
        {"cones", Bench::ValidConeArm, {"on", "off", "off+nopen+shots"}, {"", "maybe", "on+bad", "on+shots+nopen", "on+"}},
        {"paints",
         CarPaintKnob::IsValidArm,
         {"old", "new+features", "complexlit", "new:flakeProc.dual", "Some/Shader"},
         {"", "new:", "new:.", "new:nothing", "odd", "/x", "a b/c", "a/b|c"}},
    };
    for (const Language& language : languages) {
        SCOPED_TRACE(language.name);
        for (const std::string_view text : language.good) EXPECT_TRUE(language.accepts(text)) << "'" << text << "'";
        for (const std::string_view text : language.bad) EXPECT_FALSE(language.accepts(text)) << "'" << text << "'";
    }
}

TEST(SmallLanguages, TellWhatTheyRead) {
    BenchArmSpec arm, other;
    ASSERT_TRUE(BenchArmSpec::TryParse("post+smaa+mbL5+sbag2", arm));
    EXPECT_TRUE(arm.Post && arm.Smaa && !arm.Fxaa && arm.MbLevel == 5 && arm.Sbag == 2) << arm.Name;
    ASSERT_TRUE(BenchArmSpec::TryParse("smaa+post+shOff", other));
    EXPECT_TRUE(arm.SamePost(&other) && !arm.SamePost(nullptr));

    const auto custom = Bench::TryParseCustom("post+res0+sh4");
    EXPECT_TRUE(custom->Post && !custom->Aa && custom->Res == 0 && custom->Sh == 4 && custom->Tex == 1);
    EXPECT_THAT(*ThermalAutoBench::TryParseSchedule("0@0,2@30"), ElementsAre(Pair(0, 0), Pair(30, 2)));
}

TEST(SmallLanguages, ACarsPaintStandsAmongTheKnobs) {
    const struct {
        const char *spec, *rest, *paint;
    } cases[] = {{"mip1+carPaint=old+skin2", "mip1+skin2", "old"},
                 {"carPaint=new+features+rs0.8", "rs0.8", "new+features"},
                 {"carPaint=new", "", "new"},
                 {"mip1+mycarPaint=new", "mip1+mycarPaint=new", nullptr}};
    for (const auto& [spec, rest, paint] : cases) {
        std::optional<std::string> found;
        EXPECT_EQ(LowKnobs::SplitCarPaint(spec, found), rest);
        EXPECT_EQ(found, paint ? std::optional<std::string>(paint) : std::nullopt) << spec;
    }
    EXPECT_THAT(*LowKnobs::TryParse("mip1+carPaint=old+skin2+mip0.5"),
                ElementsAre(Pair("mip", 1), Pair("skin", 2), Pair("mip", 0.5f)));
}

}  // namespace
