#include "ui/account/account_flow.h"

#include "account/skarvolt_account.h"
#include "app/boot/reference_manager_global.h"
#include "app/save/local_progress.h"
#include "engine/app/loop.h"
#include "engine/routines/cancellation.h"
#include "engine/routines/raised_flag.h"
#include "engine/text/words.h"
#include "engine/ui/rich_text.h"
#include "foundation/events/common.h"
#include "services/analytics/analytics_manager.h"
#include "ui/account/account_dialog_pop_up.h"
#include "ui/account/account_terms.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/framework/pop_ups/simple_pop_ups.h"

namespace Quenbrel::UI {
namespace {

using namespace AccountTerms;
using Backend::AccountCallResult, Backend::PlatformLinkResult, Backend::SkarvoltAccount, Managers::LocalProgress;
using Dialog = AccountDialogPopUp::DialogData;

enum class When { AtOnce, InTheMenu };

struct {
    bool waitingScreen = false, progressDeletedNotice = false;
    Ref<PopUpReference> previousOffer;
} openOrQueued;
bool requesting = false;      // a deletion
bool actionInFlight = false;  // taking it back, or starting over

const AtStart subscribe(StartMoment::BeforeFirstScene, AccountFlow::Subscribe);

// Empty while nobody manages pop-ups.
Ref<PopUpReference> Show(const char* popUp, Ref<Object> data, When when) {
    return when == When::AtOnce ? EventManager::OpenPopUp(popUp, data)
                                : EventManager::AddPopUpToQueue(popUp, data, true, true, 0);
}

Ref<PopUpReference> Open(Dialog dialog, When when = When::AtOnce) {
    return Show(PopUpNameStrings::AccountDialogPopUp, AccountDialogPopUp::Holding(std::move(dialog)), when);
}

void ShowInfo(const char* headerKey, std::string message, std::function<void()> onClose = {}) {
    EventManager::OpenInfoPopUp(Term(headerKey), std::move(message), std::move(onClose));
}

// Covers the screen while the server thinks, but holds nobody for longer than that.
template <class T>
Task<T> Patiently(Task<T> answer) {
    const auto notice = EventManager::OpenPopUp(PopUpNameStrings::FetchingPopUp);
    co_await DoneOrCancelled(answer, CancellationSource({}, TimeSpan::FromSeconds(30)).Token());
    EventManager::HideOrRemoveFromQueue(notice);
    co_return co_await answer;
}

std::string Excuse(AccountCallResult result) {
    return Term(result == AccountCallResult::CannotProve ? PlatformTerm("ACCOUNT/CANNOT PROVE") : "ACCOUNT/TRY LATER");
}

void ReloadWithoutProgress() { ReferenceManager_Global::Instance()->ReloadGame(LocalProgress::Delete); }

// --- While the account waits to be deleted ---

void ShowWaitingScreen(int64_t at, When when);

Task<> TakeDeletionBack(int64_t at) {
    const RaisedFlag busy(actionInFlight);
    const AccountCallResult result = co_await Patiently(SkarvoltAccount::CancelDeletionAsync());
    if (result == AccountCallResult::Done) ShowInfo("SETTINGS/ACCOUNT", Term("ACCOUNT/DELETION CANCELLED"));
    else ShowInfo("ACCOUNT/PENDING TITLE", Excuse(result), [at] { ShowWaitingScreen(at, When::AtOnce); });
}

Task<> StartOver() {
    const RaisedFlag busy(actionInFlight);
    co_await Patiently(SkarvoltAccount::StartWithNewAccountAsync([] { LocalProgress::Request(false); }));
    ReloadWithoutProgress();
}

void ConfirmNewAccount(int64_t at) {
    Open({.Header = Term("ACCOUNT/START NEW ACCOUNT"),
          .Message = Term(PlatformTerm("ACCOUNT/NEW ACCOUNT CONFIRM"), at),
          .FirstLabel = Term("ACCOUNT/START OVER"),
          .OnFirst = StartOver,
          .SecondLabel = Term("ACCOUNT/DELETE CANCEL"),
          .OnSecond =
              [at] {
                  openOrQueued.waitingScreen = false;
                  ShowWaitingScreen(at, When::AtOnce);
              },
          .Closable = false,
          .BeginsAtSecond = true});
}

// There is one, also while a new account is confirmed: on a second one the player could keep his account, and that question would
// be left behind, to wipe it.
void ShowWaitingScreen(int64_t at, When when) {
    if (openOrQueued.waitingScreen) return;
    const auto takeBack = [at] {
        openOrQueued.waitingScreen = false;
        TakeDeletionBack(at);
    };
    openOrQueued.waitingScreen = static_cast<bool>(
        Open({Term("ACCOUNT/PENDING TITLE"), Term("ACCOUNT/PENDING BODY", at), Term("ACCOUNT/CANCEL DELETION"), takeBack,
              Term("ACCOUNT/START NEW ACCOUNT"), [at] { ConfirmNewAccount(at); }, false},
             when));
}

void OnDeletionPending(int64_t at) {
    if (requesting)
        ShowInfo("ACCOUNT/DELETE TITLE", Term("ACCOUNT/DELETE REQUESTED", at), [at] { ShowWaitingScreen(at, When::AtOnce); });
    else if (!actionInFlight) ShowWaitingScreen(at, When::InTheMenu);
}

// --- Asking for that ---

Task<> RequestDeletion() {
    const RaisedFlag busy(requesting);
    if (co_await Patiently(SkarvoltAccount::RequestDeletionAsync()) != AccountCallResult::Done)
        ShowInfo("ACCOUNT/DELETE TITLE", Term("ACCOUNT/TRY LATER"));
    else if (const auto analytics = AnalyticsManager::Instance()) analytics->LogAccountDeletion();
}

void ConfirmDeletion() {
    Open({Term("ACCOUNT/DELETE TITLE"), Term("ACCOUNT/DELETE CONFIRM"), Term("ACCOUNT/DELETE CANCEL"), {},
          Term("SETTINGS/DELETE ACCOUNT"), RequestDeletion});
}

// --- The account before this one ---

void OfferPreviousAccount(int64_t at, When when);

Task<> RestorePreviousAccount(int64_t at) {
    const AccountCallResult result = co_await Patiently(SkarvoltAccount::RestorePreviousAccountAsync());
    if (result == AccountCallResult::Done) co_return ShowInfo("SETTINGS/ACCOUNT", Term("ACCOUNT/DELETION CANCELLED"));
    // It may be restored, and only the answer was lost: then this offer is the one way left into it.
    const auto again = [at] { OfferPreviousAccount(at, When::AtOnce); };
    ShowInfo("SETTINGS/ACCOUNT", Excuse(result), result == AccountCallResult::TryLater ? again : std::function<void()>());
}

void OfferPreviousAccount(int64_t at, When when) {
    EventManager::HideOrRemoveFromQueue(openOrQueued.previousOffer);  // there is never more than one
    openOrQueued.previousOffer = Open({Term("SETTINGS/ACCOUNT"), Term(PlatformTerm("ACCOUNT/PREVIOUS PENDING"), at),
                                       Term("ACCOUNT/RESTORE"), [at] { RestorePreviousAccount(at); }, Term("NO")},
                                      when);
}

// Each sign-in tells of it.
void OnPreviousAccountPendingDeletion(int64_t at) {
    const auto& offer = openOrQueued.previousOffer;
    if (!offer || offer->IsDestroyed) OfferPreviousAccount(at, When::InTheMenu);
}

void QueueProgressDeletedNotice() {
    if (openOrQueued.progressDeletedNotice || !LocalProgress::NoticePending()) return;
    const auto notice = New<InfoPopUpData>(Term("SETTINGS/ACCOUNT"), Term("ACCOUNT/PROGRESS DELETED"), [] {
        openOrQueued.progressDeletedNotice = false;
        LocalProgress::ClearNotice();
        if (LocalProgress::ReloadRequired()) ReloadWithoutProgress();
    });
    openOrQueued.progressDeletedNotice = static_cast<bool>(Show(PopUpNameStrings::InfoPopUp, notice, When::InTheMenu));
}

void OnPreviousAccountDeleted() {
    LocalProgress::Request(true);
    QueueProgressDeletedNotice();
}

// What came about before anybody could show it.
void CatchUp() {
    if (const auto at = SkarvoltAccount::DeletionAtUnixMs; at && !actionInFlight) ShowWaitingScreen(*at, When::InTheMenu);
    if (const auto at = SkarvoltAccount::PreviousAccountDeletionAtUnixMs; at && !openOrQueued.previousOffer)
        OfferPreviousAccount(*at, When::InTheMenu);
    QueueProgressDeletedNotice();
}

void ForgetDialogs() { openOrQueued = {}; }

Task<std::string> SubmitName(std::string text) {
    const std::string name(Trim(text));
    if (name.empty()) co_return Term("ACCOUNT/NAME TOO SHORT");
    const Backend::UsernameChangeResult result = co_await SkarvoltAccount::UpdateUsernameAsync(name);
    if (result.Changed) co_return "";
    if (result.AvailableAtUnixMs) co_return Term("ACCOUNT/NAME TOO SOON", *result.AvailableAtUnixMs);
    co_return Term(result.RejectionReason ? RejectionTerm(*result.RejectionReason) : "ACCOUNT/TRY LATER");
}

}  // namespace

void AccountFlow::Subscribe() {
    SkarvoltAccount::DeletionPending += OnDeletionPending;
    SkarvoltAccount::PreviousAccountPendingDeletion += OnPreviousAccountPendingDeletion;
    SkarvoltAccount::PreviousAccountDeleted += OnPreviousAccountDeleted;
    Common::EventManager::OnReloadGameStarted += ForgetDialogs;
    Common::EventManager::OnSceneReadyToPlay.Register(CatchUp, kAccountDialogsWhenReady);
}

void AccountFlow::OpenDeleteAccount() {
    if (const auto at = SkarvoltAccount::DeletionAtUnixMs) return ShowWaitingScreen(*at, When::AtOnce);
    Open({Term("ACCOUNT/DELETE TITLE"), Term(PlatformTerm("ACCOUNT/DELETE BODY")) + " " + Term("ACCOUNT/DELETE LOCAL PROGRESS"),
          Term("ACCOUNT/DELETE CANCEL"), {}, Term("ACCOUNT/DELETE CONTINUE"), ConfirmDeletion});
}

void AccountFlow::OpenUsernameEditor() {
    if (!SkarvoltAccount::IsOnline()) return ShowInfo("SETTINGS/USERNAME", Term("ACCOUNT/TRY LATER"));
    const auto from = SkarvoltAccount::UsernameChangeAvailableAtUnixMs(), now = SkarvoltAccount::TryGetServerNow();
    if (from && now && *now < *from) return ShowInfo("SETTINGS/USERNAME", Term("ACCOUNT/NAME TOO SOON", *from));
    const std::string name = SkarvoltAccount::DisplayName();
    Open({.Header = Term("ACCOUNT/NAME TITLE"),
          .Message = Term("ACCOUNT/NAME HINT"),
          .FirstLabel = Term("SETTINGS/SAVE"),
          .SecondLabel = Term("ACCOUNT/DELETE CANCEL"),
          .OnSubmit = SubmitName,
          .InputPlaceholder = name.empty() ? Term("ACCOUNT/NAME PLACEHOLDER") : RichText::Literally(name),
          .InputCharacterLimit = UsernameMaxLength});
}

Task<> AccountFlow::LinkPlatformAsync() {
    const PlatformLinkResult result = co_await Patiently(SkarvoltAccount::LinkPlatformAsync());
    const auto bannedUntil = SkarvoltAccount::LinkBannedUntilUnixMs,
               deletionAt = SkarvoltAccount::PreviousAccountDeletionAtUnixMs;
    const auto tell = [](std::string message) { ShowInfo("SETTINGS/ACCOUNT", std::move(message)); };
    if (result == PlatformLinkResult::NeedsSystemSignIn) tell(Term("ACCOUNT/GAME CENTER SETTINGS"));
    else if (result == PlatformLinkResult::Conflict) tell(Term(PlatformTerm("ACCOUNT/LINK CONFLICT")));
    else if (result == PlatformLinkResult::Banned && bannedUntil) tell(Term(PlatformTerm("ACCOUNT/LINK BANNED"), *bannedUntil));
    else if (result == PlatformLinkResult::Banned) tell(Term(PlatformTerm("ACCOUNT/LINK BANNED PERMANENT")));
    else if (result == PlatformLinkResult::TryLater) tell(Term("ACCOUNT/TRY LATER"));
    else if (result == PlatformLinkResult::PendingDeletion && deletionAt) OfferPreviousAccount(*deletionAt, When::AtOnce);
}

}  // namespace Quenbrel::UI
