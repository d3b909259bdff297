// One race of a series, as a card.
#pragma once

#include "foundation/types/races.h"
#include "ui/framework/core/element_base.h"

class ActiveRaceVariousRewards;
class CarClassUI;
class DifficultyUI;
class Graphic;
class Label;
class Race_SO_Base;
class RaceCategoryListHolder_SO;
class SpriteUIAddressedAtlas;
class TweenAnimationBase;

// A part that only some cards have (race_card_extensions.h).
class RaceCardExtension : public ElementBase {
public:
    virtual void Init(const Ref<RaceCategoryListHolder_SO>& series, int indexOfThisCard) = 0;
};

class RaceCardBase : public ElementBase {
public:
    List<Ref<RaceCardExtension>> extensions;
    Ref<Label> raceNameText;  // the race's number; may be empty
    Ref<SceneObject> lockImage;
    Ref<SceneObject> completeImage;  // may be empty

    Ref<RaceCategoryListHolder_SO> raceCategoryListHolder;
    int indexOfThisCard = 0;

    virtual void Init(const Ref<RaceCategoryListHolder_SO>& series, int index);
    void OnEnableInit() override;
    void OnDisableInit() override;

    const Ref<Race_SO_Base>& Race() const;
    bool ShouldShowProgressLock() const;  // its series is driven in order
    bool IsLocked() const;
    bool IsCompleted() const;

protected:
    double CashReward() const;
};

class RaceCard : public RaceCardBase {
public:
    Ref<Label> gameModeText;
    Ref<Label> gameModeInfoText;  // may be empty
    Ref<SpriteUIAddressedAtlas> gameModeIcon;
    Ref<Label> cashRewardText, followerRewardText;  // the second one tells the subscribers
    Ref<CarClassUI> carClassUI;
    Ref<Graphic> graybg;  // dims a race that is locked or done

    void Init(const Ref<RaceCategoryListHolder_SO>& series, int index) override;
    void OnDisableInit() override;

protected:
    virtual void SetRewardTextsActive(bool shown);

private:
    std::string PrizeText() const;

    int subscriberReward = 0;
};

// For series that are driven again and again: it tells how hard the race is, and a delivery has the colour of its load.
class RaceCardFastBuck : public RaceCard {
public:
    Ref<Graphic> raceCardBg;
    bool preserveMaterialAlpha = true;  // it keeps its own
    Ref<DifficultyUI> difficulty;
    Difficulty diffValue = Difficulty::LOCKED;

    void Init(const Ref<RaceCategoryListHolder_SO>& series, int index) override;

protected:
    void SetRewardTextsActive(bool shown) override;

private:
    void ApplyBgColor();

    std::optional<Color> authoredColor;
};

// A small one, which its screen places itself. All parts but the first may be empty.
class RaceCard2 : public RaceCardBase {
public:
    Ref<Graphic> activeRaceCardImage;  // marks the race that is next
    Ref<Label> rewardTextDummy;
    Ref<SpriteUIAddressedAtlas> cashImage;  // for races to come that have no other rewards
    Ref<ActiveRaceVariousRewards> activeRaceVariousRewards;
    Ref<TweenAnimationBase> lockImageAnimationController;

    void Init(const Ref<RaceCategoryListHolder_SO>& series, int index) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetLockFirstFrame();
    void TriggerLockImage();
};
