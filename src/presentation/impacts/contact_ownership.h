#pragma once

#include "engine/objects/scene_object.h"

// Both cars hear of a contact between them. This tells the one that makes its sound and its sparks.
class ImpactContactOwnership {
public:
    static constexpr std::string_view PlayerTag = "Player", AiCarTag = "AICar", OpponentTag = "Opponent";

    static bool ShouldOwn(bool selfIsPlayer, uint64_t selfId, const SceneObject& other) {
        return ShouldOwn(selfIsPlayer, other.tag == PlayerTag, other.tag == AiCarTag || other.tag == OpponentTag, selfId,
                         other.Id());
    }
    template <class Id>
    static bool ShouldOwn(bool selfIsPlayer, bool otherIsPlayer, bool otherIsAiCar, Id selfId, Id otherId) {
        return selfIsPlayer || (!otherIsPlayer && (!otherIsAiCar || selfId < otherId));
    }
};
