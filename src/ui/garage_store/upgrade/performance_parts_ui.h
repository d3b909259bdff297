// A line of upgrades with its slots for performance parts, and the window in which a part is chosen for one.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "ui/framework/buttons/button_base.h"
#include "ui/framework/buttons/tab_buttons.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class CarDatabase_SO;
class LocalizedText;
class PerformancePartSlotUI;
class Picture;
class RectTransform;
class SpriteUIAddressedAtlas;
class Tween;
class UpgradePartImageSwapper;

// One slot of the active car. A click fills it, empties it, or tells when it opens.
class PerformancePartUI : public Button_Base {
public:
    Ref<Picture> image;  // tells an empty slot from a locked one
    Ref<Graphic> emptyChipImage;
    Ref<Transform> instantiationPointForChip;
    Ref<PerformancePartSlotUI> prefabToSpawn;
    Ref<Label> unlockStageText;

    void Init(int index, CarUpgradeType type, const SpriteArrayHolder& sprites);
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnClick() override;

private:
    void Clear();
    void Draw(bool justInstalled);
    void ExplainLock() const;

    int slotIndex = 0;
    CarUpgradeType carUpgradeType{};
    SpriteArrayHolder spriteArrayHolder;
    Ref<PerformancePartSlotUI> instantiatedSlotUI;  // kept while the slot is empty, for the next part
    Subscriptions subscriptions{this};
};

class PerformancePartsManagerUI : public ElementBase {
public:
    static constexpr const char *LevelIndexTerm = "UPGRADE/LEVEL_INDEX", *MaxedTerm = "UPGRADE/MAXED";

    Ref<Label> upgradeTypeNameText;  // may be empty
    Ref<Label> stageText;            // with a LocalizedText
    Color maxedOutColor, standartColor;
    List<Ref<Graphic>> stageLitImages;
    Color upgradeLitColor;
    List<Ref<PerformancePartUI>> upgradePartUIList;
    SpriteArrayHolder spriteArrayHolder;                     // an empty slot, a locked one
    Ref<UpgradePartImageSwapper> bigUpgradePartImageSwapper;  // or else:
    Ref<SpriteUIAddressedAtlas> bigUpgradePartImage;
    Ref<RectTransform> headerTransform, upgradeTypeImage;  // come in with each line

    void Init(CarUpgradeType type);
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void DrawNameAndPicture(bool animate);
    void DrawStage();

    CarUpgradeType carUpgradeType{};
    List<Ref<Tween>> openingTweens;
    Subscriptions subscriptions{this};
};

class SelectPerformancePartPopUpData : public Object {
public:
    Ref<CarDatabase_SO> car;
    CarUpgradeType line{};
    int slot = 0;
};

// The spare parts that fit a slot, the best first. A click fits one.
class SelectPerformancePartPopUp : public PopUpOf<SelectPerformancePartPopUpData> {
public:
    Ref<PerformancePartSlotUI> rowTemplate;  // with a Button and a PerformancePartDetailUI
    Ref<Transform> spawnTransform;
    Ref<SceneObject> noPartsText;

    void FirstInit() override;
};
