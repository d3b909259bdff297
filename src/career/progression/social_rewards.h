#pragma once

#include "engine/assets/asset.h"

class Race_SO_Base;

struct SocialChapterReward {
    int subscriberTotal = 1000;  // over the whole chapter
    float lastToFirstRatio = 8;  // what the last race of a series gives, to what its first does
    float followersPerPoint = 0.03f;
};

// Subscribers come from first wins, followers from the bonus points of every race.
class SocialRewardSettings_SO : public DataAsset {
public:
    List<SocialChapterReward> chapters;  // one for each
    int subscriberRounding = 5;
    float nonChapterFollowersPerPoint = 0.03f;
    float offlineFollowerMultiplier = 0.5f;
    float viewersPerFollowerMin = 800, viewersPerFollowerMax = 1200;

    int GetSubscriberReward(const Ref<Race_SO_Base>& race);
    float GetFollowersPerPoint(const Ref<Race_SO_Base>& race, bool isLive);
    int GetFollowerReward(const Ref<Race_SO_Base>& race, float bonusPoints, bool isLive);
    float ViewersPerFollowerMax() const { return std::max(viewersPerFollowerMin, viewersPerFollowerMax); }
    float RollViewersPerFollower() const;

private:
    struct Entry {
        int chapter = 0;
        int subscribers = 0;
    };
    const Entry* Find(const Ref<Race_SO_Base>& race);  // null outside the chapters
    void EnsureTable();

    std::optional<std::unordered_map<Ref<Race_SO_Base>, Entry>> table;
};
