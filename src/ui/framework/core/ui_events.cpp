#include "ui/framework/core/ui_events.h"

#include "foundation/currency/currency.h"
#include "ui/framework/pop_ups/currency_not_available.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/framework/pop_ups/simple_pop_ups.h"

ActiveViewList::iterator FindView(ActiveViewList& list, const View& view) {
    return std::find_if(list.begin(), list.end(), [&](const auto& pair) { return pair.first == &view; });
}

namespace Quenbrel::UI::EventManager {

Ref<PopUpReference> AddPopUpToQueue(const std::string& popupName, Ref<Object> data, bool automatic, bool mainMenuOnly,
                                    int priority, bool onlyOnce) {
    return AddPopUpToQueueWithPrefab(popupName, New<PopupNameStringInstantiateReference>(popupName), std::move(data), automatic,
                                     mainMenuOnly, priority, onlyOnce);
}

Ref<PopUpReference> AddPopUpToQueueWithPrefab(const std::string& popupName, PopUpTemplate popupPrefab, Ref<Object> data,
                                              bool automatic, bool mainMenuOnly, int priority, bool onlyOnce) {
    PopUpConditions conditions{.automatic = automatic, .priority = priority, .onlyOnce = onlyOnce};
    if (mainMenuOnly) conditions.scenes = List<SceneNames>{SceneNames::Main_Menu};
    return AddPopUpToQueueV2(popupName, std::move(popupPrefab), std::move(data), conditions);
}

Ref<PopUpReference> OpenPopUp(const std::string& popupName, Ref<Object> data) {
    return OnOpenPopUp(popupName, New<PopupNameStringInstantiateReference>(popupName), std::move(data));
}

void ShowYesNoPopUpWithLocalizeKey(Action onYes, const std::string& messageKey, const std::string& headerKey) {
    AddPopUpToQueue(PopUpNameStrings::YesAndNo, New<YesNoPopUpData>(std::move(onYes), messageKey, headerKey));
}

void ShowYesNoPopUpWithLocalize(Action onYes, std::string message, std::string header) {
    AddPopUpToQueue(PopUpNameStrings::YesAndNo,
                    YesNoPopUpData::GetInstanceWithLocalize(std::move(onYes), std::move(message), std::move(header)));
}

void ShowInfoPopUp(std::string header, std::string message, bool automatic, Action onClose, bool mainMenuOnly) {
    AddPopUpToQueue(PopUpNameStrings::InfoPopUp, New<InfoPopUpData>(header, message, onClose), automatic, mainMenuOnly);
}

void ShowInfoPopUpSmall(std::string header, std::string message, bool automatic, Action onClose, bool mainMenuOnly) {
    AddPopUpToQueue(PopUpNameStrings::InfoPopUpSmall, New<InfoPopUpData>(header, message, onClose), automatic, mainMenuOnly);
}

void ShowInfoPopUpLarge(std::string header, std::string message, bool automatic, Action onClose, bool mainMenuOnly) {
    AddPopUpToQueue(PopUpNameStrings::InfoPopUpLarge, New<InfoPopUpData>(header, message, onClose), automatic, mainMenuOnly);
}

void ShowWarningInfoPopUp(std::string header, std::string message, bool automatic, Action onClose, bool mainMenuOnly) {
    AddPopUpToQueue(PopUpNameStrings::WarningInfo, New<InfoPopUpData>(header, message, onClose), automatic, mainMenuOnly);
}

void OpenInfoPopUp(std::string header, std::string message, Action onClose) {
    OpenPopUp(PopUpNameStrings::InfoPopUp, New<InfoPopUpData>(header, message, onClose));
}

void OpenInfoPopUpSmall(std::string header, std::string message, Action onClose) {
    OpenPopUp(PopUpNameStrings::InfoPopUpSmall, New<InfoPopUpData>(header, message, onClose));
}

void ShowLocalCurrencyNotAvailablePopup(const LocalCurrencyBase& price) {
    AddPopUpToQueue(PopUpNameStrings::LocalCurrencyNotAvailablePopUp,
                    New<LocalCurrencyNotAvailablePopupData>(price.LocalCurrencyType(), price.Price()));
}

void ShowFuelCurrencyNotAvailablePopup(const LocalCurrencyBase& price) {
    AddPopUpToQueue(PopUpNameStrings::FuelCurrencyNotAvailable,
                    New<LocalCurrencyNotAvailablePopupData>(price.LocalCurrencyType(), price.Price()));
}

}  // namespace Quenbrel::UI::EventManager
