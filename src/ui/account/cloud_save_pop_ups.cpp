/*
 * Shows the progress of a cloud transfer and lets the player choose between two saves. The
 * progress window listens to the hub, in saving mode for one result, in loading mode for success
 * or failure. A loaded save is checked by BalancesIn and handed to the conflict window through the
 * pop-up queue. That window only notes the choice in isCloud; the import and the reload are left
 * to its destruction.
 */
#include "ui/account/cloud_save_pop_ups.h"

#include "app/boot/reference_manager_global.h"
#include "app/save/save_manager.h"
#include "engine/text/format.h"
#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/common.h"
#include "foundation/events/in_game.h"
#include "ui/account/account_terms.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/pop_up_reference.h"

DESCRIBE(CloudSaveProgressPopup) {
    FIELD(savingPanel);
    FIELD(loadingPanel);
    FIELD(progressSavedPanel);
    FIELD(progressLoadFailPanel);
}
DESCRIBE(LocalAndCloudTexts) {
    FIELD(cashText);
    FIELD(goldText);
    FIELD(lastPlayedText);
}
DESCRIBE(CloudSaveConflictPopup) {
    FIELD(localDataTexts);
    FIELD(cloudDataTexts);
    Operation("LoadData", &CloudSaveConflictPopup::LoadData);
}

namespace {

using Balances = decltype(LocalCurrencyManager_SO::currencyDictionaryNew);

// Nothing when the text is no whole save.
std::optional<Balances> BalancesIn(const std::string& save) {
    try {
        const Json whole = SaveManager::Instance()->ReadWholeSave(save);
        Balances balances;
        Reading by{Dialect::Save};
        // A save without this entry still counts as readable and yields empty balances, unlike a
        // broken text, which yields nullopt.
        if (const Json* saved = whole["gb"]["cm"].Find("ndct")) TypeOf<Balances>().Read(&balances, *saved, by);
        return balances;
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

// The balances come by value, so indexing works on a copy and leaves the live dictionary of
// LocalCurrencyManager_SO alone.
void SetTexts(const LocalAndCloudTexts& texts, Balances balances, std::string lastPlayed) {
    texts.cashText->SetText(CurrencyStringConverter::ToCurrency(balances[LocalCurrencyType::CASH].Val));
    texts.goldText->SetText(CurrencyStringConverter::ToCurrency(balances[LocalCurrencyType::GOLD].Val));
    texts.lastPlayedText->SetText(std::move(lastPlayed));
}

void SayTryLater() {
    Quenbrel::UI::EventManager::ShowInfoPopUp(AccountTerms::Term("ATTENTION"), AccountTerms::Term("ACCOUNT/TRY LATER"));
}

}  // namespace

void CloudSaveProgressPopup::FirstInit() {
    namespace Hub = Quenbrel::InGameSystem::EventManager;
    PopUpBase::FirstInit();
    ShowOnly(Data()->isFromLoadOrSave ? loadingPanel : savingPanel);
    if (Data()->isFromLoadOrSave) {
        subscriptions.Add(Hub::OnSavedDataLoadSuccess, Bind<&CloudSaveProgressPopup::OnLoaded>(this));
        subscriptions.Add(Hub::OnSavedDataLoadFail, Bind<&CloudSaveProgressPopup::OnLoadFailed>(this));
    } else {
        subscriptions.Add(Hub::OnSaveDataToCloud, Bind<&CloudSaveProgressPopup::OnSaved>(this));
    }
}

void CloudSaveProgressPopup::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    subscriptions.Clear();
}

void CloudSaveProgressPopup::ShowOnly(const Ref<SceneObject>& shown) {
    for (const auto& panel : {savingPanel, loadingPanel, progressSavedPanel, progressLoadFailPanel})
        panel->SetActive(panel == shown);
}

void CloudSaveProgressPopup::OnSaved(bool success) {
    if (success) return ShowOnly(progressSavedPanel);
    HideWithEvent();
    SayTryLater();
}

void CloudSaveProgressPopup::OnLoadFailed() {
    ShowOnly(progressLoadFailPanel);
    // No later load event may replace the failure panel.
    subscriptions.Clear();
}

void CloudSaveProgressPopup::OnLoaded(std::string save, std::string date) {
    // Unsubscribing first keeps a repeated success event from starting a second HandOver.
    subscriptions.Clear();
    // The call only tests the text; its balances are dropped, and the conflict window parses the
    // save again.
    if (BalancesIn(save)) StartRoutine(HandOver(std::move(save), std::move(date)));
    else OnLoadFailed();
}

// Both texts are taken by value because the coroutine still needs them after its wait, when
// OnLoaded has long returned.
Routine CloudSaveProgressPopup::HandOver(std::string save, std::string date) {
    co_await Seconds(1);
    HideWithEvent();
    Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::CloudSavePopUp, New<CloudData>(save, date));
}

void CloudSaveConflictPopup::FirstInit() {
    PopUpBase::FirstInit();
    SetTexts(localDataTexts, LocalCurrencyManager_SO::Instance()->currencyDictionaryNew,
             ToText(DateTime::Today(), "d", Culture::Device()));
    const auto cloud = BalancesIn(Data()->cloudData);
    isCloudReadable = cloud.has_value();
    SetTexts(cloudDataTexts, cloud.value_or(Balances()), Data()->updateDate);
}

void CloudSaveConflictPopup::LoadData(bool isLocal) {
    // An unreadable cloud save cannot be picked: the player gets a message and isCloud stays
    // false. The exchange raises NewSaveWillLoaded once, even if the cloud save is chosen twice
    // before the window is gone.
    if (!isLocal && !isCloudReadable) SayTryLater();
    else if (!isLocal && !std::exchange(isCloud, true)) Quenbrel::Common::EventManager::NewSaveWillLoaded();
    HideWithEvent();
}

void CloudSaveConflictPopup::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    if (!popUpReference->IsDestroyed || !isCloudReadable) return;  // it only ends with the game, or there was nothing to choose
    // The handler holds its own copy of the save, so it does not depend on this window's data. For
    // the local save an empty handler is passed, so no import takes place.
    const auto import = [save = Data()->cloudData] { SaveManager::Instance()->SaveInstant(save); };
    ReferenceManager_Global::Instance()->ReloadGame(isCloud ? Handler<>(import) : Handler<>());
}
