// What race cards can have besides: a button, a boss, stars, a picture.
#pragma once

#include "ui/race/menu/cards/race_card.h"

class BossInfoFullUI;
class Button;
class Picture;
class SpriteUIAddressedAtlasAddressedSetter;

// Selects the card's race.
class RaceCardButton : public RaceCardExtension {
public:
    Ref<Button> button;  // empty: the one beside it

    void Init(const Ref<RaceCategoryListHolder_SO>& series, int index) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnClick();

    Ref<RaceCategoryListHolder_SO> raceCategoryListHolder;
    int indexOfThisCard = 0;
};

class BossRaceCardExtension : public RaceCardExtension {
public:
    Ref<BossInfoFullUI> bossInfoFullUI;
    Ref<SceneObject> bossInfoRootGo;  // empty: the object of the above
    List<Ref<SceneObject>> sceneObjectsToDisableIfBossInfoActive;

    void Init(const Ref<RaceCategoryListHolder_SO>& series, int index) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    bool bossInfoActive = false;
};

class MasteryStarsRaceCardExtension : public RaceCardExtension {
public:
    List<Ref<Picture>> starSlots;
    Ref<SceneObject> starsParent, masteryCompleteGo;  // may be empty

    void Init(const Ref<RaceCategoryListHolder_SO>& series, int index) override;
};

class SpriteUIAddressedAtlasAddressedSetterRaceCardExtension : public RaceCardExtension {
public:
    Ref<SpriteUIAddressedAtlasAddressedSetter> spriteUIAddressedAtlasAddressedSetter;

    void Init(const Ref<RaceCategoryListHolder_SO>&, int) override {}
    void OnEnableInit() override;
    void OnDisableInit() override;
};
