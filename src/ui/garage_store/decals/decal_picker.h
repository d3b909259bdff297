// Where the player chooses a decal: a tab for each type, and a grid.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_base.h"
#include "ui/garage_store/decals/decal_views.h"

class Label;
class PriceUI;
class ScrollView;
class SpriteUIAddressedAtlas;
enum class DecalType;

class DecalToggleCategory : public ElementBase {
public:
    Ref<Button> button;
    Ref<Label> categoryNameText;
    Ref<SceneObject> unselectedStroke;
    Color normalTextColor, selectedTextColor{0.118f, 0.118f, 0.118f, 1};

    DecalType decalType{};

    void Init(DecalType type);
    void SetSelected(bool selected);
    void FirstInit() override;

private:
    void OnClick();
};

// One that cannot be bought tells where it can be won.
class DecalSelectButton : public Button_Base {
public:
    Ref<SpriteUIAddressedAtlas> spriteUIAddressedAtlas;
    Ref<SceneObject> lockImage;
    Ref<PriceUI> priceUI;  // these two may be empty
    Ref<SceneObject> ownedLabel;

    void Init(const Ref<Decal_SO>& decal);
    void OnClick() override;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    bool CanBePicked() const;

    Ref<Decal_SO> decalSo;
};

class SelectDecalSubViewManager : public DecalSubViewManager {
public:
    Ref<DecalSelectButton> decalSelectButtonPrefab;
    Ref<DecalToggleCategory> decalCategoryButtonPrefab;
    Ref<RectTransform> decalSelectButtonHolder, decalCategoryHolder;
    Ref<ScrollView> scrollRect;        // of the grid
    Ref<ScrollView> scrollRectBottom;  // of the tabs; may be empty

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void InstantiateCategoryButtons();
    void OnDecalTypeChange(DecalType type);
    void DestroyToggleButtons();

    List<Ref<DecalSelectButton>> decalButtonList;
    List<Ref<DecalToggleCategory>> decalToggleCategories;
    Subscriptions subscriptions{this};
};
