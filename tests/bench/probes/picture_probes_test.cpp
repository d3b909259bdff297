/*
 * Checks how arm labels are split into name and block, how frame times are summed up, and how two
 * pictures are compared pixel by pixel.
 */
#include "bench/probes/impacts/impact_figures.h"
#include "bench/probes/secondary_camera_probe.h"
#include "engine/render/image.h"
#include "support/engine_test.h"

namespace {

TEST(ImpactFigures, AreFiledByArmAndBlock) {
    struct Case {
        const char* text;
        const char* name;
        int block;
    };
    // No label at all means "all", and a block that is missing or no number, as in base#x, counts
    // as 0.
    for (const Case& one :
         {Case{"", "all", 0}, {"mip1", "mip1", 0}, {"mip1#2", "mip1", 2}, {"base#x", "base", 0}, {"settle#1", "settle", 1}}) {
        const ArmLabel label = ArmLabel::Parse(one.text);
        EXPECT_EQ(label.name, one.name) << one.text;
        EXPECT_EQ(label.block, one.block) << one.text;
    }
    List<float> times;
    // Filled from the longest down, so the percentiles come out right only if Of sorts them.
    for (int i = 100; i > 0; --i) times.push_back(static_cast<float>(i));
    const FrameSpread spread = FrameSpread::Of(times), single = FrameSpread::Of({7});
    EXPECT_EQ(std::tuple(spread.mean, spread.p50, spread.p95, spread.p99, spread.max), std::tuple(50.5, 50, 95, 99, 100));
    EXPECT_EQ(std::tuple(single.p50, single.p99), std::tuple(7, 7));
}

TEST(SecondaryCameras, TellHowFarTwoPicturesDiffer) {
    Image a(4, 1), b(4, 1);
    b.At(0, 0)[3] = 1;  // alpha alone
    b.At(1, 0)[0] = 15;
    b.At(2, 0)[1] = 16, b.At(2, 0)[2] = 90;
    // The first pixel differs in alpha alone and is counted apart. The second, 15 off, is
    // different but below the bar of 16, and the third counts once although two of its channels
    // differ.
    EXPECT_EQ(SecondaryCameraProbe::Compare(a, b), "px=4 diffPx=2 n16=1 max=90 alphaDiff=1");
}

}  // namespace
