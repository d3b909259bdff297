/*
 * Picks a random remark from the list that belongs to a trigger; nothing is remembered between
 * calls, so a remark can repeat.
 */
#include "services/social/social_buzz_comment_pool.h"

#include "engine/math/random.h"

using namespace Progression;

DESCRIBE_ENUM(SocialBuzzTrigger, NearMiss, ViralMoment, RunCommitted);
DESCRIBE(SocialBuzzCommentPoolSO) {
    FIELD(nearMissComments);
    FIELD(viralMomentComments);
    FIELD(runCommittedComments);
}

std::string SocialBuzzCommentPoolSO::GetRandomComment(SocialBuzzTrigger trigger) const {
    const List<std::string>& comments = trigger == SocialBuzzTrigger::RunCommitted  ? runCommittedComments
                                        : trigger == SocialBuzzTrigger::ViralMoment ? viralMomentComments
                                                                                    : nearMissComments;
    // Relies on Range leaving out its upper bound: three comments need an index from 0 to 2.
    return comments.empty() ? "" : comments[Random::Range(0, comments.Count())];
}
