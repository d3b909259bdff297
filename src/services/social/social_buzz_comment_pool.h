/*
 * An asset that holds viewers' remarks in three lists, one for each kind of trigger, with starting
 * texts written in place.
 */
#pragma once

#include "engine/assets/asset.h"

namespace Progression {

// A new value needs its own list and a branch in GetRandomComment, which otherwise answers it from
// nearMissComments; it must also be named in DESCRIBE_ENUM.
enum class SocialBuzzTrigger { NearMiss, ViralMoment, RunCommitted };

// What the viewers of a stream say.
class SocialBuzzCommentPoolSO : public DataAsset {
public:
    List<std::string> nearMissComments{"@streetcam: That gap was way too close.", "@speedhunter: Cleanest run tonight.",
                                       "@trafficwatch: Almost crashed, somehow saved it."};
    List<std::string> viralMomentComments{"@highwayfan: Followed after that last skarvolt.",
                                          "@speedhunter: Chat is going crazy right now.",
                                          "@streetcam: Massive engagement spike incoming."};
    List<std::string> runCommittedComments{"@highwayfan: New personal favorite driver.",
                                           "@trafficwatch: This channel is blowing up."};

    std::string GetRandomComment(SocialBuzzTrigger trigger) const;  // empty when there is none
};

}  // namespace Progression
