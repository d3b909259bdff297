#pragma once

#include "engine/core.h"
#include "foundation/events/subscriptions.h"

class Graphic;
class InRaceBonusController_Base;
class Label;
class RectTransform;
class Sequence;

// The audience of the race's stream, which grows with the bonus points. A gain stands beside the count, and then joins it.
class InRaceFollowerHud : public Component {
public:
    // "999", "12.3K", "123K", "1.2M"
    struct NumberFormats {
        std::string prefix, thousand, million;

        std::string Text(int value) const;
        void WriteWidest(Label& text, int max) const;  // of all values up to there
    };

    Ref<Label> viewerCountText, viewerDeltaText, liveLabelText;
    Ref<Graphic> liveDot;
    Ref<RectTransform> barRect;         // with a layout group and a size fitter, which lay it out once
    int layoutMaxBonusPoints = 10000;   // for which it has room
    Color offlineColor{0.6f, 0.6f, 0.6f, 1};  // of a race that gives no more subscribers
    std::string liveTerm = "INGAME/LIVE", offlineTerm = "INGAME/OFFLINE";
    float mergeDelay = 1.2f;  // s after the last gain
    float punchScale = 0.35f;
    float punchDuration = 0.25f, hideDuration = 0.2f;  // s

    void Start();
    void OnEnable();
    void OnDisable();

private:
    void Begin();
    void LayoutBar();
    int CurrentGain() const;
    void OnBonusAwarded(Ref<InRaceBonusController_Base>, int);
    void Merge();
    void Punch(const Label& text) const;
    void StopTweens();

    NumberFormats countFormats, deltaFormats;
    bool initialized = false, isLive = false;
    std::string laidOutLanguage;
    float viewersPerPoint = 0;           // drawn once
    int mergedGain = 0, targetGain = 0;  // viewers in the count, and in all
    Ref<Sequence> mergeTimer;
    Subscriptions subscriptions{this};
};
