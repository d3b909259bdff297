/*
 * Shows one line with a bonus and its growing points, and keeps at most one other bonus waiting
 * behind it. Hits enter through OnSourceHit, which adds to the shown bonus, replaces it or stores
 * the hit as pending. UpdateInit then brings the pending hit up once the shown one has had its
 * minimum time, or fades the line out when no points have come for the hold time. Both paths meet
 * in ShowSource, which restarts the timers and tweens.
 */
#include "ui/race/hud/modes/risk_score_source_toast.h"

#include "career/constants/race_constants.h"
#include "career/constants/race_rules.h"
#include "engine/tween/ease.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/holders/ui_elements_constants_holder.h"

DESCRIBE(RiskScoreSourceToast) {
    FIELD(sourceText).MayBeEmpty();
    FIELD(sourceGroup).MayBeEmpty();
    FIELD(sourcePointsColor);
    FIELD(sourceHoldSeconds);
    FIELD(sourceMinShowSeconds);
    FIELD(sourceSlideOffset);
    FIELD(sourceInDuration);
    FIELD(sourceOutDuration);
}

void RiskScoreSourceToast::FirstInit() {
    ElementBaseUpdate::FirstInit();
    if (!sourceText) sourceText = Get<Label>();
    if (!sourceGroup) sourceGroup = object->GetOrAdd<CanvasGroup>();
    // Read once, before a slide can move the text, because later slides and EndOfText both measure
    // from it.
    sourceBasePosition = sourceText->Place().AnchoredPosition();
    sourceGroup->SetAlpha(0);
}

void RiskScoreSourceToast::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    if (!isInited) return;
    // To their ends: one that stopped while it faded out would stay for good.
    CompleteTweens(sourceGroup);
    CompleteTweens(sourceText->transform);
}

Vector2 RiskScoreSourceToast::EndOfText() const {
    // The text can want more room than its box has, so the smaller width counts: 180 in a box of
    // 150 ends 150 to the right. The stored base keeps the result still while the text slides.
    return sourceBasePosition + Vector2{std::min(sourceText->PreferredSize().x, sourceText->Place().Size().x), 0};
}

bool RiskScoreSourceToast::IsHigherPriority(const Hit& a, const Hit& b) {
    const InRaceBonusSettings& bonusSettings = RaceConstants_SO::Instance()->inRaceBonus;
    // A lower number ranks higher, and equal numbers give false both ways round.
    return bonusSettings.GetPriority(a.source) < bonusSettings.GetPriority(b.source);
}

bool RiskScoreSourceToast::HasBeenRead() const { return Time::Now() - shownSourceTime >= sourceMinShowSeconds; }

void RiskScoreSourceToast::OnSourceHit(InGameBonusType source, int gained) {
    const Hit hit{source, gained, Time::Frame()};
    if (!shown) return ShowSource(hit);
    if (shown->source == source) {
        shown->points += gained;
        return WriteSource();
    }

    const bool togetherWithShown = shown->frame == hit.frame;
    if (togetherWithShown && IsHigherPriority(hit, *shown)) {
        // The displaced hit keeps its points and takes the waiting place from whatever was there.
        pending = shown;
        ShowSource(hit);
    } else if (!togetherWithShown && HasBeenRead()) {
        ShowSource(hit);
    } else if (!pending) {
        pending = hit;
    } else if (pending->source == source) {
        pending = Hit{source, pending->points + gained, hit.frame};
    } else if (togetherWithShown ? IsHigherPriority(hit, *pending)
                                 : pending->frame != hit.frame || !IsHigherPriority(*pending, hit)) {
        pending = hit;
    }
}

void RiskScoreSourceToast::UpdateInit(float) {
    if (!shown) return;
    if (pending) {
        if (HasBeenRead()) ShowSource(*pending);
    } else if (Time::Now() - lastSourceUpdateTime >= sourceHoldSeconds) {
        // Emptied before the fade, so a hit that comes during it starts afresh through ShowSource.
        shown.reset();
        KillSourceTweens();
        TweenFade(sourceGroup, 0, sourceOutDuration);
    }
}

void RiskScoreSourceToast::ShowSource(Hit hit) {
    // The hit is passed by value because UpdateInit hands over *pending, which may be reset here.
    if (pending && pending->source == hit.source) pending.reset();
    shown = Hit{hit.source, hit.points, Time::Frame()};
    shownSourceTime = Time::Now();
    WriteSource();
    KillSourceTweens();
    TweenFade(sourceGroup, 1, sourceInDuration)->From(0);
    TweenAnchoredX(&sourceText->Place(), sourceBasePosition.x, sourceInDuration)
        ->FromOffset(-sourceSlideOffset)
        ->SetEase(Ease::OutCubic);
}

void RiskScoreSourceToast::WriteSource() {
    lastSourceUpdateTime = Time::Now();
    const InGameBonusUIElements* look = UIElementsConstantsHolder_SO::Instance()->inGameBonusTypeDict.Find(shown->source);
    const std::string header = look ? look->HeaderLocalizationKey() : "";
    sourceText->SetText(Format("{0} <color=#{1}>+{2}</color>", header, sourcePointsColor.ToHex(), shown->points));
}

void RiskScoreSourceToast::KillSourceTweens() {
    KillTweens(sourceGroup);
    KillTweens(sourceText->transform);
}
