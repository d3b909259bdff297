// The ten goals of the day: those that can be claimed first, those that are claimed last. All ten pay once more.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_states.h"
#include "ui/framework/core/view_manager_base.h"

class CounterTimeTextSetter;
class DailyGoalProgressRow;
class DailyGoalsRewards_SO;
class LocalizedText;
class SpriteUIAddressedAtlas;
struct ChallengeBoardRefreshResult;
struct ChallengeSessionChange;
struct ChallengeViewData;

class DailyGoalsViewManager : public ViewManagerIuPdate {
public:
    // The reward for all ten
    Ref<DailyGoalsRewards_SO> dailyGoalsRewardsSo;
    Ref<SpriteUIAddressedAtlas> mainRewardImage, completionRewardIcon;
    Ref<Label> completionRewardText;
    Ref<SceneObject> completionClaimed;  // may be empty
    Ref<LocalizedText> infoTextParams;   // has the places "color" and "reward"
    Color infoHighlightColor{1, 0.88235295f, 0, 1};
    Ref<CounterTimeTextSetter> counterTimeTextSetter;

    // The goals
    Ref<Transform> spawnTransform;  // rows that stand there already are used first
    Ref<DailyGoalProgressRow> dailyGoalProgressRowPrefab;
    List<Color> rowColors;  // in turn
    ButtonIntearactibleExtention claimAllButton;

    const List<Ref<DailyGoalProgressRow>>& Rows() const { return instantiatedPrefabs; }

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void ShowAnew() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnBoardRefreshed(const ChallengeBoardRefreshResult& result);
    void RenderBoard(const ChallengeBoardRefreshResult& result);
    void ShowCompletionReward();
    void AddRow(const ChallengeViewData& challenge);
    void ClearBoardView();
    List<std::string> GetClaimableChallengeIds() const;
    void OnClickClaimAll();
    void OnChallengeChanged(const ChallengeSessionChange& change);
    void UpdateClaims();

    List<Ref<DailyGoalProgressRow>> authoredRows, instantiatedPrefabs;
    List<std::string> boardInstanceIds;  // in the order of the slots; empty without a board
    Subscriptions subscriptions{this};
};

// Is seen while a goal waits for its claim.
class DailyGoalsNotificationUI : public ElementBase {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Show(const ChallengeBoardRefreshResult& goals);

    Subscriptions subscriptions{this};
};
