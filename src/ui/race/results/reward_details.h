// Where the cash of a race came from.
#pragma once

#include "foundation/types/economy.h"
#include "ui/framework/pop_ups/pop_up_base.h"

struct InGameBonusUIElements;
class Label;
class MultiTweenAnimationController;
class Picture;
struct RaceRewardEntry;
class SpriteUIAddressedAtlasAddressedSetter;
class TweenAnimationBase;

class RaceRewardVisualResolver {
public:
    static bool IsCash(const RaceRewardEntry& entry) { return entry.Currency == LocalCurrencyType::CASH; }
    static const InGameBonusUIElements& Resolve(const RaceRewardEntry& entry);
};

class RaceRewardLineUI : public ElementBase {
public:
    Ref<Label> headerText, valueText;

    void Apply(const RaceRewardEntry& entry);
    void Hide() { object->SetActive(false); }
};

// Followers, subscribers, the cash for the objectives, and a line for each bonus.
class GameOverAllPopUp : public PopUpBase {
public:
    Ref<RaceRewardLineUI> linePrefab;
    Ref<Transform> lineParent;
    Ref<SceneObject> linesContainer;  // is hidden without lines
    Ref<Label> followersValueText, subscribersValueText, raceRewardValueText;
    List<Ref<SpriteUIAddressedAtlasAddressedSetter>> rewardIconSetters;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;

private:
    void ApplyRewards();
    void ApplyLines();
    List<Ref<RaceRewardLineUI>> lines;
};

// A row of the panel below.
class GameOverBonusDetailUI : public ElementBase {
public:
    Ref<TweenAnimationBase> tweenAnimationBase;
    Ref<Picture> iconImage;
    Ref<Label> bonusNameText, bonusValueText;

    void Init(float total);
    void Init(const RaceRewardEntry& entry);
    void Init(const InGameBonusUIElements& visuals, float value);
};

// A row for each amount of cash, and their sum; they come in one after the other.
class BonusDetailPanel : public ElementBase {
public:
    static constexpr float kRowStagger = 0.15f;  // s

    Ref<GameOverBonusDetailUI> gameOverBonusDetailUIPrefab, totalBonusPrefab;
    Ref<Transform> detailsInstantiateTransform, instantiateTransform;  // of the rows; of the sum
    Ref<MultiTweenAnimationController> multiTweenAnimationController;

    void FirstInit() override;
    void OnDestroyInit() override;

private:
    List<Ref<GameOverBonusDetailUI>> instantiatedElements;
};
