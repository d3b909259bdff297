// How screens, buttons and pop-ups ask for pop-ups and scenes, and what screens tell each other.
//
//     using namespace Quenbrel;
//     UI::EventManager::AddPopUpToQueue(PopUpNameStrings::WhereToGetPopUp, New<WhereToGetPopUpData>(card));
#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"
#include "foundation/events/hub.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/types/app.h"
#include "foundation/types/cars.h"

class CarDatabase_SO;
class CustomizationItem;
class Decal_SO;
class DecalData;
class IPopupSceneObjectInstantiateReference;
class LocalCurrencyBase;
class PopUpReference;
class RaceCategoryListHolder_SO;
class Transform;
class View;
class ViewHeaderAndBackButtonDataComponent;
class ViewManagerBase;
struct SceneState;
enum class DecalType;

using ActiveViewList = List<std::pair<Ref<View>, Ref<ViewManagerBase>>>;
ActiveViewList::iterator FindView(ActiveViewList& list, const View& view);

// When a queued pop-up may show.
struct PopUpConditions {
    static constexpr int kUsualPriority = 100;

    bool automatic = false;                  // nobody has asked for it: it waits while the tutorial runs
    std::optional<List<SceneNames>> scenes;  // none: any
    bool rootOnly = false;                   // only on a root node of the flow
    int priority = kUsualPriority;           // a smaller one is more urgent
    bool onlyOnce = false;                   // not while one of its name is the next of its priority
};

namespace Quenbrel::UI::EventManager {

QUERY(GetActiveViewList, const ActiveViewList*);

// --- Pop-ups. Each request answers with its reference; empty while nobody manages them, or when there is no such template. ---

using PopUpTemplate = Ref<IPopupSceneObjectInstantiateReference>;
QUERY(AddPopUpToQueueV2, Ref<PopUpReference>, std::string, PopUpTemplate, Ref<Object>, PopUpConditions);  // name, .., data
HUB Query<Ref<PopUpReference>, std::string, PopUpTemplate, Ref<Object>> OnOpenPopUp;
HUB Event<Ref<PopUpReference>> OnHideOrRemoveFromQueue;
HUB Event<std::string> OnHideOrRemoveFromQueueByName;

Ref<PopUpReference> AddPopUpToQueue(const std::string& popupName, Ref<Object> data = {}, bool automatic = false,
                                    bool mainMenuOnly = false, int priority = PopUpConditions::kUsualPriority,
                                    bool onlyOnce = false);
Ref<PopUpReference> AddPopUpToQueueWithPrefab(const std::string& popupName, PopUpTemplate popupPrefab, Ref<Object> data,
                                              bool automatic = false, bool mainMenuOnly = false,
                                              int priority = PopUpConditions::kUsualPriority, bool onlyOnce = false);
Ref<PopUpReference> OpenPopUp(const std::string& popupName, Ref<Object> data = {});  // at once, past the queue
inline void HideOrRemoveFromQueue(Ref<PopUpReference> popUp) { OnHideOrRemoveFromQueue(std::move(popUp)); }
inline void HideOrRemoveFromQueue(std::string popupName) { OnHideOrRemoveFromQueueByName(std::move(popupName)); }

// Ready-made ones. Show queues, Open does not.
using Action = std::function<void()>;
void ShowYesNoPopUpWithLocalizeKey(Action onYes, const std::string& messageKey, const std::string& headerKey = {});
void ShowYesNoPopUpWithLocalize(Action onYes, std::string message, std::string header = {});
void ShowInfoPopUp(std::string header, std::string message, bool automatic = false, Action onClose = {},
                   bool mainMenuOnly = false);
void ShowInfoPopUpSmall(std::string header, std::string message, bool automatic = false, Action onClose = {},
                        bool mainMenuOnly = false);
void ShowInfoPopUpLarge(std::string header, std::string message, bool automatic = false, Action onClose = {},
                        bool mainMenuOnly = false);
void ShowWarningInfoPopUp(std::string header, std::string message, bool automatic = false, Action onClose = {},
                          bool mainMenuOnly = false);
void OpenInfoPopUp(std::string header, std::string message, Action onClose = {});
void OpenInfoPopUpSmall(std::string header, std::string message, Action onClose = {});
void ShowLocalCurrencyNotAvailablePopup(const LocalCurrencyBase& price);
void ShowFuelCurrencyNotAvailablePopup(const LocalCurrencyBase& price);

EVENT(HidePackRewardsPopup);
EVENT(HideFuelCurrencyNotEnoughPopup);

// --- Scenes ---

EVENT(GoToSceneState, const SceneState&, bool, bool, bool, bool);  // returnToScene, returnToNode, clearStack, loadAgain
EVENT(LoadScene, std::string, bool, bool);                         // the flags do nothing: see GoToSceneState

// --- Between screens ---

EVENT(ViewHeaderAndBackButtonComponenetTriggered, Ref<ViewHeaderAndBackButtonDataComponent>, bool);  // enabled
EVENT(RefreshBlur, float, Vector3, Quaternion, int);  // field of view, place of the camera, its layers
EVENT(SetTopMostTransform, Ref<Transform>, Vector3);
EVENT(RaceCardAsButtonClicked, Ref<RaceCategoryListHolder_SO>);
EVENT(AvatarChanged);

// Customization
EVENT(CustomizationApplied, Ref<CarDatabase_SO>, Ref<CustomizationItem>, CustomizationType);
EVENT(SetCustomizationItemToSavedItemByCustomizationType, CustomizationType);
EVENT(SetCustomizationItemToSavedItemFromPurchase, Ref<CustomizationItem>);
EVENT(TryToAddCustomizationItemToCart, Ref<CustomizationItem>);

// Decals
EVENT(DecalTypeChange, DecalType);
EVENT(DecalSelected, Ref<Decal_SO>);
EVENT(SelectedDecalDirtied);
EVENT(SelectedDecalViewClosed);
EVENT(SelectedDecalChanged, Ref<DecalData>);
EVENT(DecalDecalSOChanged, Ref<DecalData>);
EVENT(UpdateDecalListOrder);

}  // namespace Quenbrel::UI::EventManager
