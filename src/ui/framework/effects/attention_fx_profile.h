#pragma once

#include "engine/core.h"

class Sprite;

// How a control calls for attention: a big show and a small one, and their look. Times are seconds.
class UIAttentionFxProfile_SO : public DataAsset {
public:
    struct GlintEvent {
        float time = 0;
        Vector2 point{0.5f, 0.5f};  // in the glint area, 0 to 1
        float size = 0.3f;          // of the control's height
    };
    // Its times count from its start.
    struct Show {
        float sheenTime = 0, sheenDuration = 0.65f, sheenStrength = 1;
        List<GlintEvent> glints;
        bool burst = true;
        float burstTime = 0.56f;
        int burstCount = 6;
        bool punch = true;
        float punchTime = 0.56f;
        bool flash = true;
        float flashTime = 0.56f;
        bool frameRun = false;  // a comet runs along the frame
        float frameRunTime = 0, frameRunDuration = 1.2f;

        bool HasParticles() const { return burst || !glints.empty(); }
    };
    struct EmojiEntry {
        Ref<Sprite> sprite;
        float weight = 1;
    };

    float firstDelay = 0.6f;
    float interval = 5;    // from start to start
    int bigShowEvery = 3;  // below 1: only the first
    Show bigShow;
    Show smallShow{.sheenDuration = 0.95f, .sheenStrength = 0.75f, .burst = false, .punch = false, .flash = false};

    // The sheen: a wide band, a gap and a narrow band, in shares of the control's width.
    float sheenAngle = 22;  // degrees
    float wideWidth = 0.175f, bandGap = 0.055f, narrowWidth = 0.045f, bandSoftness = 0.05f;
    float wideAlpha = 0.3f, narrowAlpha = 0.55f;
    Color bandColor;

    // The frame, in units.
    float cornerRadius = 0;
    float hexTipInset = 0;  // 0: a rectangle
    float frameLineWidth = 0.9f, frameGlowSize = 5, frameGlowAlpha = 0.6f;
    Color frameColor{1, 0.84f, 0.31f, 1};
    float flashDuration = 0.6f;
    float frameRunTail = 0.22f;  // of the way round
    float frameRunWidth = 1, frameRunGlowSize = 2.5f, frameRunGlowAlpha = 0.5f, frameRunIntensity = 1;
    float edgeCatch = 0, edgeCatchWidth = 1.2f;  // the frame lights up where the band passes

    float punchScale = 1.07f, punchDuration = 0.38f;

    // The burst; lengths are shares of the control's height. All sprites are icons, or parts of one texture.
    Ref<Sprite> firstEmoji;
    List<EmojiEntry> emojis;
    Rect spawnArea{0.09f, 0.2f, 0.82f, 0.42f};  // shares of the control
    float minDistance = 0.19f;
    Vector2 emojiSize{0.095f, 0.126f}, rise{0.16f, 0.25f};  // by chance between the two
    float outward = 0.18f;                                  // drift, of the distance from the middle; 0: a little by chance
    float maxRotation = 18;                                 // degrees
    float emojiLife = 1, stagger = 0.045f;

    Ref<Sprite> glintSprite;
    Color glintColor;
    float glintLife = 0.52f;

    bool IsBigShow(int number) const { return number == 0 || (bigShowEvery >= 1 && number % bigShowEvery == 0); }
    float LengthOf(const Show& show) const;
    Ref<Sprite> AnySprite() const;
    Ref<Sprite> PickEmoji() const;

    // So many seconds after each has begun.
    float PunchAt(float time) const;  // a factor of the scale
    float FlashAt(float time) const;
    Vector4 CometAt(float time, float duration) const;  // head, tail, width, intensity
};
