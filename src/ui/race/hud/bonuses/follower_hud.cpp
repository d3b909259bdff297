#include "ui/race/hud/bonuses/follower_hud.h"

#include "career/constants/race_constants.h"
#include "career/progression/social_rewards.h"
#include "engine/text/translations.h"
#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/rect_transform.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/localization_helper.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/scoring/in_race_bonus_controller_base.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(InRaceFollowerHud) {
    FIELD(viewerCountText);
    FIELD(viewerDeltaText);
    FIELD(liveLabelText);
    FIELD(liveDot);
    FIELD(barRect);
    FIELD(layoutMaxBonusPoints);
    FIELD(offlineColor);
    FIELD(liveTerm);
    FIELD(offlineTerm);
    FIELD(mergeDelay);
    FIELD(punchScale);
    FIELD(punchDuration);
    FIELD(hideDuration);
}

std::string InRaceFollowerHud::NumberFormats::Text(int value) const {
    if (value < 1000) return Format("{0}{1}", prefix, value);
    if (value < 100'000) return Format("{0}{1}.{2}{3}", prefix, value / 1000, value / 100 % 10, thousand);
    if (value < 1'000'000) return Format("{0}{1}{2}", prefix, value / 1000, thousand);
    return Format("{0}{1}.{2}{3}", prefix, value / 1'000'000, value / 100'000 % 10, million);
}

void InRaceFollowerHud::NumberFormats::WriteWidest(Label& text, int max) const {
    List<std::string> candidates{Text(888)};
    if (max >= 1000) candidates.push_back(Text(max < 10'000 ? 8888 : 88'888));
    if (max >= 1'000'000) candidates.push_back(Text(max < 10'000'000 ? 8'888'888 : 88'888'888));
    text.SetText(std::ranges::max(candidates, {}, [&](const std::string& candidate) { return text.PreferredWidth(candidate); }));
}

// Not when it wakes: the scene has yet to settle which race is played.
void InRaceFollowerHud::Start() {
    initialized = true;
    isLive = !PlayedRace()->IsSubscriberRewardCollected();
    if (!isLive) {
        liveLabelText->SetColor(offlineColor);
        liveDot->SetColor(offlineColor);
    }
    Begin();
}

void InRaceFollowerHud::OnEnable() {
    if (initialized) Begin();
}

void InRaceFollowerHud::Begin() {
    if (std::exchange(laidOutLanguage, Translations::Language()) != Translations::Language()) LayoutBar();
    mergedGain = targetGain = CurrentGain();
    viewerCountText->SetText(countFormats.Text(mergedGain));
    viewerDeltaText->SetShown(false);
    subscriptions.Add(InGameHub::OnInRaceBonusAwarded, Bind<&InRaceFollowerHud::OnBonusAwarded>(this));
}

void InRaceFollowerHud::OnDisable() {
    subscriptions.Clear();
    StopTweens();
}

// For the widest numbers, so that nothing moves while they change.
void InRaceFollowerHud::LayoutBar() {
    liveLabelText->SetText(LocalizationHelper::GetTranslation(isLive ? liveTerm : offlineTerm));
    countFormats = {"", LocalizationHelper::GetTranslation("ABBREVIATIONS/THOUSAND_SHORT"),
                    LocalizationHelper::GetTranslation("ABBREVIATIONS/MILLION_SHORT")};
    deltaFormats = {"<sprite name=\"ic_up\">", countFormats.thousand, countFormats.million};

    SocialRewardSettings_SO& social = *RaceConstants_SO::Instance()->socialReward;
    const float followersPerPoint = social.GetFollowersPerPoint(PlayedRace(), isLive);
    if (viewersPerPoint <= 0) viewersPerPoint = followersPerPoint * social.RollViewersPerFollower();
    const int max = RoundToInt(social.ViewersPerFollowerMax() * followersPerPoint * static_cast<float>(layoutMaxBonusPoints));
    countFormats.WriteWidest(*viewerCountText, max);
    deltaFormats.WriteWidest(*viewerDeltaText, max);

    const Ref<Component> barLayout = barRect->Get<LayoutGroup>(), barFitter = barRect->Get<ContentSizeFitter>();
    barLayout->SetEnabled(true);
    barFitter->SetEnabled(true);
    Layout::RebuildNow(*barRect);
    barFitter->SetEnabled(false);
    barLayout->SetEnabled(false);
}

int InRaceFollowerHud::CurrentGain() const {
    const InRaceBonusManager& bonuses = *ReferenceManager_RacingSystem::Instance()->inRaceBonusManager;
    return RoundToInt(viewersPerPoint * static_cast<float>(RaceFollowerReward::BonusPoints(bonuses.GetAvailableBonuses())));
}

void InRaceFollowerHud::OnBonusAwarded(Ref<InRaceBonusController_Base>, int) {
    const int gain = CurrentGain();
    if (gain <= targetGain) return;
    targetGain = gain;
    StopTweens();
    viewerDeltaText->SetText(deltaFormats.Text(targetGain - mergedGain));
    viewerDeltaText->SetShown(true);
    Punch(*viewerDeltaText);
    mergeTimer = DelayedCall(mergeDelay, [this] { Merge(); });
    mergeTimer->BindTo(this);
}

void InRaceFollowerHud::Merge() {
    mergedGain = targetGain;
    viewerCountText->SetText(countFormats.Text(mergedGain));
    Punch(*viewerCountText);
    TweenScale(viewerDeltaText->transform, 0, hideDuration)->SetEase(Ease::InBack)->Then([this] {
        viewerDeltaText->SetShown(false);
    });
}

void InRaceFollowerHud::Punch(const Label& text) const {
    KillTweens(text.transform);
    text.transform->SetLocalScale(Vector3::One());
    TweenPunchScale(text.transform, Vector3::One() * punchScale, punchDuration, {.vibrato = 6});
}

void InRaceFollowerHud::StopTweens() {
    if (mergeTimer) mergeTimer->Kill();
    if (viewerDeltaText) KillTweens(viewerDeltaText->transform);
}
