// The bosses of a chapter, and what beating them all pays.
#pragma once

#include "ui/race/menu/race_category_ui_component.h"

class Boss_Driver_SO;
class CarCard;
class ChapterBossRaceCategoryListHolder_SO;
class ChapterHolder_SO;
class Graphic;
class Label;
class LocalizedText;
class Race_SO_Career;
class SpriteUIAddressedAtlas;

// A member of whatever shows a boss.
struct BossPortraitUI {
    Ref<SpriteUIAddressedAtlas> image;

    void Show(const Ref<Boss_Driver_SO>& boss) const;  // one without an avatar leaves it empty
    void Release() const;
};

class BossInfoFullUI : public ElementBase {
public:
    Ref<Graphic> backgroundImage;  // in his chapter's colour
    BossPortraitUI bossPortrait;
    Ref<Label> nameText;
    Ref<SceneObject> eliminatedGo;
    Ref<Race_SO_Career> bossRace;

    void Init(const Ref<ChapterBossRaceCategoryListHolder_SO>& story, Ref<Race_SO_Career> race);
    void OnEnableInit() override;
    void OnDisableInit() override;
};

// The leader of the chapter that is shown, and the car that he loses.
class FinalBossAndRewardUI : public ElementBase {
public:
    Ref<Graphic> backgroundImage;
    BossPortraitUI bossPortrait;
    Ref<SpriteUIAddressedAtlas> rewardImage;
    Ref<SceneObject> rewardImageGo;
    Ref<LocalizedText> prizeText;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Show(Ref<ChapterHolder_SO> chapter);
};

class RaceRewardCarResolver {
public:
    static Ref<CarCard> GetRewardCarCard(const Ref<Race_SO_Base>& race);  // the first, however likely it is
    static std::string GetRewardCarSprite(const Ref<CarCard>& card);      // an address
};

class TotalCityRewardsUI : public RaceCategoryUIComponent {
public:
    // Of one win of each race with all its stars; what only may come is left out.
    struct Totals {
        double cash = 0, gold = 0, subscribers = 0;
        Ref<CarCard> car;  // the first
    };
    static Totals Sum(RaceCategoryListHolder_SO& series);

    Ref<Label> subscriberText, goldText, cashText;
    Ref<SpriteUIAddressedAtlas> carImage;
    Ref<SceneObject> carImageGo;
    Ref<Label> carNameText;  // may be empty

    void Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) override;  // hidden unless that race gives a car
    void SetRewards(const Ref<RaceCategoryListHolder_SO>& series);
    void OnDisableInit() override;
};
