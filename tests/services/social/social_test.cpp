/*
 * Checks the tables that turn a run into social gain, and the choice of comments. Values are taken
 * on and beside each tested border, to show which side it belongs to.
 */
#include "services/social/social_buzz_comment_pool.h"
#include "services/social/social_gain_config.h"
#include "support/engine_test.h"

using namespace Progression;

TEST(SocialGain, EachBorderBelongsToTheBetterSide) {
    const auto config = New<SocialGainConfigSO>();
    for (const auto& [ratio, multiplier] : {std::pair{0.25f, 3.f}, {0.55f, 1.75f}, {0.56f, 1.f}})
        EXPECT_EQ(config->GetRiskMultiplier(config->GetRiskTier(ratio)), multiplier) << ratio;
    for (const auto& [kmh, multiplier] : {std::pair{149.9f, 1.f}, {150.f, 1.25f}, {300.f, 2.f}})
        EXPECT_EQ(config->GetSpeedMultiplier(kmh), multiplier) << kmh;
    // A rank begins at its border: 999 followers are still rank 0, 1000 are rank 1.
    for (const auto& [followers, rank] : {std::pair{999, 0}, {1000, 1}, {5'000'000, 5}})
        EXPECT_EQ(config->GetRankId(followers), rank) << followers;
    EXPECT_FLOAT_EQ(config->GetComboMultiplier(10), 1.8f);
    EXPECT_EQ(config->GetComboMultiplier(40), 3);
}

TEST(SocialBuzz, ACommentComesFromItsTriggersList) {
    const auto pool = New<SocialBuzzCommentPoolSO>();
    EXPECT_THAT(pool->runCommittedComments, testing::Contains(pool->GetRandomComment(SocialBuzzTrigger::RunCommitted)));
    // A trigger whose list is empty gives empty text and does not throw.
    pool->viralMomentComments.clear();
    EXPECT_EQ(pool->GetRandomComment(SocialBuzzTrigger::ViralMoment), "");
}
