// The decal page, and the steps of its editor. The editor works on a copy of the saved livery.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/garage_store/customization/sub_view.h"

class Button;
class CustomizationCartManager;
class DecalData;
class DecalEditButtonsController;
class DecalListManager;
class DecalSlotCustomizationItemProperties;
class DecalSlotUIManager;
class Decal_SO;
class MainMenuVariables_SO;

// Is shown beneath all the others, and hears the cart for them.
class DecalViewManager : public CustomizationSubViewManager {
public:
    Ref<MainMenuVariables_SO> _mainMenuVariablesSo;

    void TryBackToSaved();        // from another livery that was only looked at
    static void ShowSavedSlot();  // in place of an edited copy of it

    void OnCustomizationPanelClosed() override;
    void SetCustomizationItemToSavedItemByCustomizationType(CustomizationType type) override;
    void SetCustomizationItemToSavedItemFromPurchase(Ref<CustomizationItem> item) override;

    void OnEnableInit() override;
    void OnDisableInit() override;
};

class DecalSubViewManager : public ViewManagerBase {};

// The list of liveries. Unless the player has asked for it, it leads on at once: into the editor, or from there back.
class SlotDecalSubViewManager : public DecalSubViewManager {
public:
    Ref<DecalSlotUIManager> decalSlotUIManager;
    Ref<Button> editButton;

    static void ShowPendingLivery();  // if there is one
    void StayNextTime() { stays = true; }

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Routine Forward();

    RunningRoutine forwardRoutine;
    bool stays = false;
};

// The editor; it stays while its steps are shown. Leaving it saves a livery whose decals are all owned.
class ManageDecalSubViewManager : public DecalSubViewManager {
public:
    Ref<DecalListManager> decalListManager;
    Ref<CustomizationCartManager> cart;  // that its main button opens; may be empty

    void AddDecal(const Ref<DecalData>& decal);  // on top, and selected
    void RemoveDecal(const Ref<DecalData>& decal);
    void Replace() { isReplaceActive = true; }  // the next decal that is picked takes the selected one's place
    void SaveOrBuy();

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Edit(const Ref<DecalSlotCustomizationItemProperties>& livery);
    bool BackControl();
    void UpdateCart();
    void SaveFree();
    void OnDecalSelected(Ref<Decal_SO> picked);
    void ReplaceSelected(const Ref<Decal_SO>& picked);
    void OnSelectedDecalViewClosed() { isReplaceActive = false; }
    void OnCartRowRemoved(CustomizationType type);
    void OnPurchased(Ref<CustomizationItem>);
    static void OpenDecalEditorMeshCollider(bool on);

    Ref<DecalSlotCustomizationItemProperties> workingSlot;
    bool isReplaceActive = false;
    Subscriptions subscriptions{this};
};

// No decal is selected: the player looks at the whole, and adds one.
class ManageAddDecalSubViewManager : public DecalSubViewManager {
public:
    Ref<DecalListManager> decalListManager;
    Ref<Button> addButton;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnDecalListSizeChanged();
};

// He places the selected decal. It is always projected from where he looks.
class ManageApplyDecalSubViewManager : public ViewManagerIuPdate, public ILateUpdateInit {
public:
    Ref<DecalListManager> decalListManager;
    Ref<DecalEditButtonsController> tools;
    Ref<Button> applyButton;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void LateUpdateInit(float deltaTime) override;

private:
    void OnChangeDecalCamera();

    Quaternion oldRotation{0, 0, 0, 0};  // of the camera
    Subscriptions subscriptions{this};
};
