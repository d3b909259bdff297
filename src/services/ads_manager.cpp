/*
 * Starts the advert service with the two unit ids from the settings, and leaves it unstarted when
 * either id is empty.
 */
#include "services/ads_manager.h"

#include "engine/services/ad_mediation.h"
#include "foundation/helpers/settings.h"

void AdsManager::InitializeMax() {
    const Json& units = Setting("adUnits");
    const std::string rewarded = units.Get("rewarded", ""), interstitial = units.Get("interstitial", "");
    if (rewarded.empty() || interstitial.empty()) return;
    AdMediation::Get().SetExtraParameter("disable_all_logs", "true");
    AdMediation::Get().Initialise({rewarded, interstitial});
}
