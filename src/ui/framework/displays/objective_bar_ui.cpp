/*
 * Shows a set of objectives with their results, the star they earn and the rewards. Bind takes the
 * objectives and the context and draws everything once; after that, state changes of the
 * objectives lead to Refresh while the bar is enabled. Refresh works out the star, the lines and
 * the prizes anew from the objectives and the context, so nothing has to be kept in step by hand.
 * The sounds are played on changes only, never by Bind.
 */
#include "ui/framework/displays/objective_bar_ui.h"

#include "career/catalogue/objective_base.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_source.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "ui/framework/displays/ui_constants.h"

DESCRIBE(ObjectiveLineUI_Base) {
    FIELD(objectiveText);
    FIELD(iconImage);
}
DESCRIBE(ObjectiveBarUI) {
    FIELD(starImages);
    FIELD(doneBigImage).MayBeEmpty();
    FIELD(lines);
    FIELD(prizeParent).MayBeEmpty();
    FIELD(completedParent).MayBeEmpty();
    FIELD(animatedTriangles).MayBeEmpty();
    FIELD(prizeTexts);
    FIELD(successAudio).MayBeEmpty();
    FIELD(failAudio).MayBeEmpty();
}

void ObjectiveLineUI_Base::Init(const Ref<ObjectiveBase>& objective, const Ref<Race_SO_Base>& race, LineResult result) {
    object->SetActive(static_cast<bool>(objective));
    if (!objective) return;
    const ObjectiveVisualConstants& look = UIConstants_SO::Instance()->objectiveVisuals;
    const auto byResult = [result](const auto& neutral, const auto& done, const auto& failed) {
        return result == LineResult::Failed ? failed : result == LineResult::Done ? done : neutral;
    };
    const Color color = byResult(look.textNormalColor, look.textSuccessColor, look.textFailedColor);
    objectiveText->SetColor(color);
    // The value inside the text gets a colour of its own only while the line is in the normal
    // colour. The test compares colours, not results, so a success colour equal to the normal one
    // counts as normal.
    objectiveText->SetText(objective->GetLocalizedUIText(race, color == look.textNormalColor ? look.textValueColor.ToHex() : ""));
    // A result without an icon keeps the sprite that was there, but is still tinted below.
    if (const Ref<Sprite> icon = byResult(look.iconDefault, look.iconDone, look.iconFailed)) iconImage->SetSprite(icon);
    iconImage->SetColor(byResult(look.iconDefaultColor, look.iconDoneColor, look.iconFailedColor));
    OnObjectiveSet(objective);
}

void ObjectiveBarUI::Bind(const List<Ref<ObjectiveBase>>& shown, ObjectiveBarContext next) {
    // Comes before the list is replaced, so the old objectives can no longer call this bar.
    subscriptions.Clear();
    context = std::move(next);
    firstStateSet = false;
    objectives = shown;
    // The rest of the class calls objectives without checking them. Dropping the empty ones also
    // closes gaps: A, none, B fills the first two lines.
    std::erase(objectives, nullptr);
    object->SetActive(!objectives.empty());
    if (objectives.empty()) return;
    ApplyRewards();
    Refresh();
    // A bar that is still disabled subscribes later, in OnEnableInit.
    if (Enabled) Subscribe();
}

void ObjectiveBarUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    Subscribe();
}

void ObjectiveBarUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void ObjectiveBarUI::Subscribe() {
    // Both Bind and OnEnableInit lead here; without the clearing, one change could be handled
    // twice.
    subscriptions.Clear();
    for (const auto& objective : objectives)
        subscriptions.Add(objective->OnObjectiveStateChanged, ::Bind<&ObjectiveBarUI::OnObjectiveStateChanged>(this));
}

void ObjectiveBarUI::OnObjectiveStateChanged(bool) {
    Refresh();
    // The exchange returns the old value: false on the first change after Bind, which ends here,
    // and true from then on.
    if (!std::exchange(firstStateSet, true)) return;
    const Ref<AudioSource> source = Get<AudioSource>();
    const Ref<AudioClip>& clip = AllAchieved() ? successAudio : failAudio;
    if (source && clip) source->PlayOneShot(clip);
}

bool ObjectiveBarUI::AllAchieved() const {
    // all_of is true for an empty list, so without the first test a bar with no objectives would
    // count as achieved.
    return !objectives.empty() && std::ranges::all_of(objectives, [](const auto& objective) { return objective->IsAchieved; });
}

ObjectiveLineUI_Base::LineResult ObjectiveBarUI::ResultFor(const Ref<ObjectiveBase>& objective) const {
    using enum ObjectiveLineUI_Base::LineResult;
    if (!objective || !context.ShowResultIcons) return Neutral;
    if (objective->IsAchieved) return Done;
    // While the race still runs, an open objective is neutral; it turns to failed only with the
    // final result.
    return context.IsFinalResult ? Failed : Neutral;
}

void ObjectiveBarUI::ApplyRewards() {
    for (int i = 0; i < prizeTexts.Count(); ++i) {
        // With one reward, the count is 1: the first text is shown and the others are hidden. An
        // empty reward0 hides them all, even if reward1 is set.
        prizeTexts[i]->object->SetActive(i < context.RewardCount());
        prizeTexts[i]->SetText(context.GetRewardText(i));
    }
}

void ObjectiveBarUI::Refresh() {
    const bool achievedNow = context.ShowResultIcons && AllAchieved();
    ShowStar(context.IsAlreadyEarned || achievedNow);
    for (int i = 0; i < lines.Count(); ++i) {
        // Lines beyond the last objective get none and hide themselves. Objectives beyond the last
        // line are not shown, but still count in AllAchieved.
        const Ref<ObjectiveBase> objective = i < objectives.Count() ? objectives[i] : nullptr;
        lines[i]->Init(objective, context.Race, ResultFor(objective));
    }
    if (completedParent) completedParent->SetActive(context.IsAlreadyEarned);
    if (prizeParent) prizeParent->SetActive(!context.IsAlreadyEarned);
    const bool missed = context.IsFinalResult && !AllAchieved();
    for (const auto& prize : prizeTexts)
        prize->SetAlpha(missed ? UIConstants_SO::Instance()->objectiveVisuals.prizeFailedAlpha : 1);
    // Only for a star won just now; one earned earlier stays lit without them.
    if (animatedTriangles) animatedTriangles->SetActive(achievedNow && !context.IsAlreadyEarned);
}

void ObjectiveBarUI::ShowStar(bool lit) {
    const ObjectiveVisualConstants& look = UIConstants_SO::Instance()->objectiveVisuals;
    for (const auto& star : starImages) {
        star->object->SetActive(context.HasStars);
        star->SetSprite(lit ? look.starActive : look.starPassive);
        star->SetColor(lit ? look.starActiveColor : Color::White());
    }
    if (!doneBigImage) return;
    doneBigImage->object->SetActive(!context.HasStars);
    doneBigImage->SetColor(lit ? look.doneBigActiveColor : look.doneBigPassiveColor);
}
