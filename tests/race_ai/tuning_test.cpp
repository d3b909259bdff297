#include "career/opponents/police_behavior_profile.h"
#include "career/opponents/police_difficulty.h"
#include "career/opponents/rival_difficulty.h"
#include "support/engine_test.h"

namespace {

TEST(RivalDifficulty, RowsAreBlendedBetweenTheirDifficulties) {
    const RivalDifficultyTable table;
    EXPECT_EQ(table.Evaluate(2).ToText(),
              "catchUp=1.15 leadSlow=4 brake=12.0 eager=1.10 gap=-0.03 brave=0.63 torque=x1.00 agility=x1.00 ghost=0 squeeze=29 "
              "linePass=3");
    EXPECT_EQ(table.Evaluate(1).lineMaxPasses, 2);
    EXPECT_EQ(table.Evaluate(-1).ToText(), table.easy.ToText());
    EXPECT_EQ(table.Evaluate(9).ToText(), table.extreme.ToText());
}

TEST(RivalDifficulty, TheCostOfALineCanBeSetAsItWillCount) {
    RivalDifficultyTable table;
    EXPECT_NEAR(table.easy.EffectiveSqueezeLineCost(), 77, 1e-3);
    for (RivalDifficultyRow* row : {&table.easy, &table.extreme}) row->SetEffectiveSqueezeLineCost(50);
    EXPECT_NEAR(table.easy.EffectiveSqueezeLineCost(), 50, 1e-3);
    EXPECT_EQ(table.extreme.squeezeLineCost, 120);
}

TEST(PoliceProfile, AScaledCopyFollowsTheDifficulty) {
    const auto profile = New<PoliceBehaviorProfileSO>();
    profile->name = "Rear";
    profile->enablePitSpin = true;
    const PoliceDifficultyTable table;
    EXPECT_FALSE(profile->CreateScaled(table, {}, 0.99f)->enablePitSpin);
    EXPECT_TRUE(profile->CreateScaled(table, {}, 1)->enablePitSpin);

    const auto easy = profile->CreateScaled(table, {}, 0);
    EXPECT_EQ(easy->name, "Rear (D 0.00)");
    EXPECT_NEAR(easy->Common().brakeCheckPulseInterval, 11.67, 0.01);
    EXPECT_NEAR(easy->Common().brakeCheckPulseUnderPlayerKmh, 27, 0.01);
    EXPECT_EQ(easy->SpeedBonusKmh(), 60);
    EXPECT_EQ(easy->ContactHoldTime, 0);
    EXPECT_EQ(profile->Common().brakeCheckPulseInterval, 7);
}

TEST(PoliceProfile, BadValuesAreTamed) {
    const auto profile = New<PoliceBehaviorProfileSO>();
    profile->common.catchUpFarDistance = 1;
    profile->common.lostDistance = -5;
    profile->blockAheadDistance = 45;
    EXPECT_FLOAT_EQ(profile->Common().catchUpFarDistance, 10.01f);
    EXPECT_EQ(profile->Common().lostDistance, 50);
    EXPECT_EQ(profile->Common().blockMaxLeadDistance, 45);
}

}  // namespace
