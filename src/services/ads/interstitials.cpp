/*
 * Loads and shows the full-screen adverts between races, and keeps the time before which none may
 * show. A request to show that passes the gates but finds no advert ready starts a load instead.
 * The service's callbacks record each outcome and ask again, and a count of requests stops that
 * loop. The text of the last load outcome is kept so that a later request to show can report why
 * nothing was ready.
 */
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"
#include "services/ads/ad_events.h"
#include "services/ads/ad_reports.h"
#include "services/ads/ads_manager.h"

using namespace Quenbrel;

namespace {
constexpr int kRacesOfLead = 2;  // loading begins so many races before the first may show

bool AreAdsRemoved() { return GlobalVariablesHolder_SO::Instance()->isNoAdsBought->Value; }
}  // namespace

bool AdsManager::IsNetworkInterstitialReady() {
    return HasAdUnitIds() && AdMediation::Get().Interstitials().IsReady(InterstitialId());
}

// With a minimum of 5, loading is allowed from a count of 3, and with a minimum of 2 from a count
// of 0.
bool AdsManager::IsRaceCountPassedForLoad() const {
    return globalVariablesHolder->PlayedRaceCount >= minRacePlayCountForInterstitial - kRacesOfLead;
}

// The comparison is strict: with a minimum of 5, a count of 5 still refuses and 6 is the first
// that passes.
bool AdsManager::IsRaceCountPassedForShow() const {
    return globalVariablesHolder->PlayedRaceCount > minRacePlayCountForInterstitial;
}

void AdsManager::HoldInterstitialsBack(int seconds) {
    nextInterstitialShowTime = OnlineTime::Instance().Now().AddSeconds(seconds);
}

// --- loading ---

void AdsManager::TryLoadInterstitialVideo() {
    if (!HasAdUnitIds() || globalVariablesHolder->IsMainTutorialGroupActive || !IsRaceCountPassedForLoad()) return;
    if (AreAdsRemoved() || IsNetworkInterstitialReady()) return;
    if (interstitialVideoRequestCount >= InterstitialVideoRequestCountLimit) return;
    // Counted before Load, so the retry in OnInterstitialFail meets the limit. With a limit of 2,
    // one load and one retry go out and the next call returns above, until OnInterstitialReady or
    // OnInterstitialDismiss sets the count to 0.
    ++interstitialVideoRequestCount;
    AdReports::Memory("LoadInterstitialVideo");
    lastInterstitialLoadFailCondition = "Loading";
    AdMediation::Get().Interstitials().Load(InterstitialId());
}

void AdsManager::OnInterstitialReady(AdInfo ad) {
    lastInterstitialLoadFailCondition = "Ready";
    interstitialVideoRequestCount = 0;
    AdReports::Memory("OnInterstitialReady");
    AdReports::Note("Interstitial Ready - [" + ad.network + "]");
}

void AdsManager::OnInterstitialFail(AdInfo, AdError error) {
    StoreSystem::EventManager::InterstitialLoadFailed("loadfail_" + error.code);
    AdReports::Note("Interstitial Video Fail - [" + error.ToText() + "]");
    AdReports::Failure("LoadFail", AdType::Interstitial, error);
    // Must precede the retry, which overwrites it with "Loading" if it goes out. When the retry is
    // refused, the code of the error stays for the next report.
    lastInterstitialLoadFailCondition = error.code;
    TryLoadInterstitialVideo();
}

// --- showing ---

bool AdsManager::ShowInterstitialVideo() {
    if (AreAdsRemoved() || !IsRaceCountPassedForShow()) return false;
    if (OnlineTime::Instance().Now() <= nextInterstitialShowTime || !globalVariablesHolder->ActiveTutorialGroup.empty())
        return false;

    // Read once, so that the report, the choice between showing and loading, and the result agree.
    const bool ready = IsNetworkInterstitialReady();
    if (const auto analytics = AnalyticsManager::Instance()) {
        if (ready) {
            analytics->LogMemoryUsage("ShowInterstitialVideo");
            analytics->LogAdWillStart("interstitial");
        }
        // Stands before TryLoadInterstitialVideo, which would change the condition to "Loading"
        // and hide why nothing was ready.
        analytics->LogInterstitialStateWhenRequest(ready, lastInterstitialLoadFailCondition);
    }
    if (ready) StartRoutine(ShowNetworkInterstitialVideo());
    else TryLoadInterstitialVideo();
    return ready;
}

// The wait lets ShowInterstitialVideo return its result first. Its true therefore means that a
// show is under way, not that the advert has appeared.
Routine AdsManager::ShowNetworkInterstitialVideo() {
    co_await NextFrame();
    AdMediation::Get().Interstitials().Show(InterstitialId());
}

void AdsManager::OnInterstitialShow(AdInfo) {
    AdReports::Memory("OnInterstitialShow");
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogAdStartRequest("interstitial");
    Pause();
}

void AdsManager::OnInterstitialFailToShow(AdInfo ad, AdError error) {
    StoreSystem::EventManager::InterstitialLoadFailed("showfail_" + error.code);
    AdReports::Note("Interstitial Video Fail - OnInterstitialFailToShow");
    AdReports::Failure("ShowFail", AdType::Interstitial, error, ad);
    TryLoadInterstitialVideo();
}

void AdsManager::OnInterstitialDismiss(AdInfo) {
    StoreSystem::EventManager::InterstitialDismiss();
    HoldInterstitialsBack(secondsAfterInterstitial);
    // Set to 0 before the load below, which the limit could otherwise refuse.
    interstitialVideoRequestCount = 0;
    TryLoadInterstitialVideo();
    UnPause();
}
