#pragma once

#include "engine/objects/transform.h"

class IPoliceChaseAgent;
class PoliceBehaviorProfileSO;

// Police cars, and how near they are to a bust: the time that the player spends close to any of them adds up, and drains while
// he is clear of all.
class PoliceChaseSession {
public:
    struct Step {
        bool perimeterBreached = false;
        bool busted = false;  // in this very step
    };

    // The difficulty, 0 to 4, is asked once, when it is first needed. With the override the police table has the last word on it.
    PoliceChaseSession(std::function<float()> rawDifficulty04, bool useTestOverride)
        : rawDifficulty04(std::move(rawDifficulty04)), useTestOverride(useTestOverride) {}

    int PoliceCount() const { return police.Count(); }
    float CaptureTime() const { return captureTime; }  // s
    bool IsBusted() const { return isBusted; }
    float ScaledBustedDuration() const { return bustedDuration * bustedDurationMultiplier; }  // s
    float CaptureNormalized() const;                                                          // 1 is a bust
    float PerimeterDistance();                                                                // m
    bool ShowPerimeterIndicator();

    void ResolveDifficulty();
    void PrepareProfile(const Ref<PoliceBehaviorProfileSO>& authored) { GetScaledProfile(authored); }
    Ref<PoliceBehaviorProfileSO> GetScaledProfile(const Ref<PoliceBehaviorProfileSO>& authored);
    void RegisterPolice(const Ref<IPoliceChaseAgent>& agent, const Ref<Transform>& car,
                        const Ref<PoliceBehaviorProfileSO>& authored);

    Step Tick(float deltaTime, Vector3 playerPosition);
    void ReduceCapture(float ratio);             // of a whole bust; the player is free again
    int RespawnAllBehindPlayer(float distance);  // how many found a place
    void BeginGrace(float seconds);              // in which none of them captures
    void Dispose();

private:
    struct Police {
        Ref<IPoliceChaseAgent> agent;
        Ref<Transform> car;
        float graceDuration = 0;  // s since it joined
        float elapsed = 0;        // s since it joined
    };

    std::function<float()> rawDifficulty04;
    bool useTestOverride;
    List<Police> police;
    std::map<Ref<PoliceBehaviorProfileSO>, Ref<PoliceBehaviorProfileSO>> scaledProfiles;

    bool isDifficultyResolved = false;
    float difficulty04 = 0;
    float perimeterDistance = 0;
    bool showPerimeterIndicator = false;
    float bustedDuration = 0, bustedDurationMultiplier = 1, bustedDrainMultiplier = 1;

    float captureTime = 0;
    bool isBusted = false;
};
