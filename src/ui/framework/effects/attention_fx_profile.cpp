#include "ui/framework/effects/attention_fx_profile.h"

#include "engine/math/random.h"
#include "engine/ui/sprite.h"

DESCRIBE(UIAttentionFxProfile_SO::GlintEvent) {
    FIELD(time);
    FIELD(point);
    FIELD(size);
}
DESCRIBE(UIAttentionFxProfile_SO::Show) {
    FIELD(sheenTime);
    FIELD(sheenDuration);
    FIELD(sheenStrength);
    FIELD(glints);
    FIELD(burst);
    FIELD(burstTime);
    FIELD(burstCount);
    FIELD(punch);
    FIELD(punchTime);
    FIELD(flash);
    FIELD(flashTime);
    FIELD(frameRun);
    FIELD(frameRunTime);
    FIELD(frameRunDuration);
}
DESCRIBE(UIAttentionFxProfile_SO::EmojiEntry) {
    FIELD(sprite);
    FIELD(weight);
}
DESCRIBE(UIAttentionFxProfile_SO) {
    FIELD(firstDelay);
    FIELD(interval);
    FIELD(bigShowEvery);
    FIELD(bigShow);
    FIELD(smallShow);
    FIELD(sheenAngle);
    FIELD(wideWidth);
    FIELD(bandGap);
    FIELD(narrowWidth);
    FIELD(bandSoftness);
    FIELD(wideAlpha);
    FIELD(narrowAlpha);
    FIELD(bandColor);
    FIELD(cornerRadius);
    FIELD(hexTipInset);
    FIELD(frameLineWidth);
    FIELD(frameGlowSize);
    FIELD(frameGlowAlpha);
    FIELD(frameColor);
    FIELD(flashDuration);
    FIELD(frameRunTail);
    FIELD(frameRunWidth);
    FIELD(frameRunGlowSize);
    FIELD(frameRunGlowAlpha);
    FIELD(frameRunIntensity);
    FIELD(edgeCatch);
    FIELD(edgeCatchWidth);
    FIELD(punchScale);
    FIELD(punchDuration);
    FIELD(firstEmoji).MayBeEmpty();
    FIELD(emojis);
    FIELD(spawnArea);
    FIELD(minDistance);
    FIELD(emojiSize);
    FIELD(rise);
    FIELD(outward);
    FIELD(maxRotation);
    FIELD(emojiLife);
    FIELD(stagger);
    FIELD(glintSprite).MayBeEmpty();
    FIELD(glintColor);
    FIELD(glintLife);
}

float UIAttentionFxProfile_SO::LengthOf(const Show& show) const {
    float length = show.sheenTime + show.sheenDuration;
    const auto include = [&](bool plays, float end) { length = plays ? std::max(length, end) : length; };
    for (const GlintEvent& glint : show.glints) include(true, glint.time + glintLife);
    include(show.burst && show.burstCount > 0, show.burstTime + stagger * static_cast<float>(show.burstCount - 1) + emojiLife);
    include(show.punch, show.punchTime + punchDuration);
    include(show.flash, show.flashTime + flashDuration);
    include(show.frameRun, show.frameRunTime + show.frameRunDuration);
    return length;
}

Ref<Sprite> UIAttentionFxProfile_SO::AnySprite() const {
    if (firstEmoji) return firstEmoji;
    if (glintSprite) return glintSprite;
    for (const EmojiEntry& entry : emojis)
        if (entry.sprite) return entry.sprite;
    return nullptr;
}

Ref<Sprite> UIAttentionFxProfile_SO::PickEmoji() const {
    float total = 0;
    for (const EmojiEntry& entry : emojis) total += entry.weight;
    if (total <= 0) return firstEmoji;
    float rest = Random::Value() * total;
    for (const EmojiEntry& entry : emojis) {
        rest -= entry.weight;
        if (rest <= 0) return entry.sprite;
    }
    return emojis.back().sprite;
}

float UIAttentionFxProfile_SO::PunchAt(float time) const {
    if (time < 0 || time >= punchDuration) return 1;
    constexpr float kPeak = 0.35f;
    const float x = time / punchDuration;
    const float away = x < kPeak ? std::pow(1 - x / kPeak, 2.f) : SmoothStep(0, 1, InverseLerp(kPeak, 1, x));
    return Lerp(punchScale, 1, away);
}

float UIAttentionFxProfile_SO::FlashAt(float time) const {
    if (time < 0 || time >= flashDuration) return 0;
    constexpr float kPeak = 0.15f;
    const float x = time / flashDuration;
    return x < kPeak ? x / kPeak : std::pow(1 - InverseLerp(kPeak, 1, x), 2.f);
}

Vector4 UIAttentionFxProfile_SO::CometAt(float time, float duration) const {
    if (time < 0 || time >= duration) return {};
    const float x = time / duration, fade = std::min({1.f, x / 0.06f, (1 - x) / 0.1f});
    return {SmoothStep(0, 1, x) * (frameRunTail + 1), frameRunTail, frameRunWidth, fade * frameRunIntensity};
}
