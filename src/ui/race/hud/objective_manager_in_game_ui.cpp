/*
 * Fills the objective bars when it is set up and, if there is an intro canvas, slides them in and
 * out once. FirstInit binds the bars and connects the two moments: the race intro starts
 * PlayIntro, and the end of the go animation, or else the race start, starts PlayOutro. PlayIntro
 * measures the active bars, and both moments then go through Slide, which replaces the running
 * sequence.
 */
#include "ui/race/hud/objective_manager_in_game_ui.h"

#include "career/catalogue/mastery.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race_series.h"
#include "career/catalogue/race_types.h"
#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/hubs.h"
#include "ui/framework/displays/objective_bar_ui.h"
#include "ui/race/hud/played_race.h"
#include "ui/race/hud/race_start.h"

DESCRIBE(ObjectiveManagerInGameUI) {
    FIELD(objectiveBars);
    FIELD(introCanvas).MayBeEmpty();
    FIELD(goAnimation).MayBeEmpty();
    FIELD(slideDuration);
    FIELD(slideStagger);
    FIELD(offscreenMargin);
}

void ObjectiveManagerInGameUI::FirstInit() {
    ElementBase::FirstInit();
    BindBars();
    // Without a canvas neither handler is connected, which is why PlayIntro and PlayOutro use it
    // unchecked.
    if (!introCanvas) return;
    introCanvas->SetEnabled(false);
    subscriptions.Add(RaceHub::OnRaceIntroStarted, Bind<&ObjectiveManagerInGameUI::PlayIntro>(this));
    if (goAnimation) goAnimation->OnGoAnimationFinished += Bind<&ObjectiveManagerInGameUI::PlayOutro>(this);
    else subscriptions.Add(RaceHub::OnRaceStarted, Bind<&ObjectiveManagerInGameUI::PlayOutro>(this));
}

void ObjectiveManagerInGameUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const Ref<ObjectiveBarUI>& bar : objectiveBars) bar->OnEnableInit();
}

void ObjectiveManagerInGameUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const Ref<ObjectiveBarUI>& bar : objectiveBars) bar->OnDisableInit();
}

void ObjectiveManagerInGameUI::OnDestroyInit() {
    ElementBase::OnDestroyInit();
    subscriptions.Clear();
    if (introSequence) introSequence->Kill();
}

void ObjectiveManagerInGameUI::BindBars() {
    if (objectiveBars.empty()) return;
    const Ref<RaceCategoryListHolder_SO>& series = ActiveRace().selectedRaceCategoryListHolder.Value();
    // A race outside a series has no star mode, so its first bar shows no stars and its tier bars
    // stay without objectives.
    const RaceStarMode starMode = series ? series->starMode : RaceStarMode::None;
    ObjectiveBarContext context{.Race = PlayedRace(), .HasStars = starMode != RaceStarMode::None, .ShowResultIcons = true};
    objectiveBars[0]->Bind(PlayedRace()->Objectives(), context);

    context.HasStars = true;
    const List<MasteryTier>& tiers = PlayedRace()->masteryTiers;
    // Bar 0 is taken, so tier 0 goes to bar 1. With four bars and two valid tiers, bar 3 is still
    // bound, but to an empty list.
    for (int tier = 0; tier < objectiveBars.Count() - 1; ++tier) {
        List<Ref<ObjectiveBase>> objectives;
        if (starMode == RaceStarMode::Mastery && tier < tiers.Count() && tiers[tier].IsValid())
            objectives = {tiers[tier].objective};
        objectiveBars[tier + 1]->Bind(objectives, context);
    }
}

void ObjectiveManagerInGameUI::CollectIntroBars() {
    for (const Ref<ObjectiveBarUI>& bar : objectiveBars)
        if (bar->object->IsActiveSelf()) introBars.push_back({bar->Get<RectTransform>()});
    if (introBars.empty()) return;

    // Laid out once: the group would pull them back from their slides.
    RectTransform& root = *introBars.back().rect->ParentRect();
    // The positions and sizes read below are valid only after this layout pass.
    Layout::RebuildNow(root);
    if (const auto group = root.Get<LayoutGroup>()) group->SetEnabled(false);
    if (const auto fitter = root.Get<ContentSizeFitter>()) fitter->SetEnabled(false);

    // The highest sibling index comes first, so siblings 0, 1, 2 slide in the order 2, 1, 0.
    std::ranges::sort(introBars, std::greater(), [](const IntroBar& bar) { return bar.rect->SiblingIndex(); });
    for (IntroBar& bar : introBars) {
        bar.shownX = bar.rect->AnchoredPosition().x;
        // Far enough left to clear its own width and the margin: a bar shown at 20 with width 300
        // and margin 60 hides at -340.
        bar.hiddenX = bar.shownX - bar.rect->Size().x - offscreenMargin;
    }
}

void ObjectiveManagerInGameUI::PlayIntro() {
    // An intro that comes after the outro, or a second time, is ignored, so the bars are collected
    // once.
    if (outroPlayed || std::exchange(introPlayed, true)) return;
    CollectIntroBars();
    if (introBars.empty()) return;
    Slide(true);
    introCanvas->SetEnabled(true);
}

void ObjectiveManagerInGameUI::PlayOutro() {
    subscriptions.Clear();
    // A canvas that is still off means that no intro has run, so there is no bar to slide out.
    if (std::exchange(outroPlayed, true) || !introCanvas->IsEnabled()) return;
    Slide(false);
    introSequence->Then([this] { introCanvas->SetEnabled(false); });
}

void ObjectiveManagerInGameUI::Slide(bool in) {
    // The outro can cut into the intro. Only the way in sets a starting value, so the bars leave
    // from wherever they are.
    if (introSequence) introSequence->Kill();
    introSequence = NewSequence();
    introSequence->BindTo(this);
    for (int i = 0; i < introBars.Count(); ++i) {
        const IntroBar& bar = introBars[i];
        const Ref<ValueTween<float>> slide = TweenAnchoredX(bar.rect, in ? bar.shownX : bar.hiddenX, slideDuration);
        if (in) slide->From(bar.hiddenX);
        // Each bar starts one stagger after the one before: with 0.12 and 0.35 s, the third starts
        // at 0.24 and arrives at 0.59.
        introSequence->Insert(slideStagger * static_cast<float>(i), slide->SetEase(in ? Ease::OutCubic : Ease::InCubic));
    }
}
