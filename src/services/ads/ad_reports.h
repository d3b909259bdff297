// What the analytics hear of adverts. Before the start of the game nobody listens.
#pragma once

#include "engine/services/ad_mediation.h"
#include "services/analytics/analytics_manager.h"

namespace AdReports {

inline void Memory(const std::string& source) {
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogMemoryUsage(source);
}

inline void Note(const std::string& line) {
    if (const auto analytics = AnalyticsManager::Instance()) analytics->AddLog(line);
}

// `ad` is empty where none was loaded.
inline void Failure(const std::string& source, AdType type, const AdError& error, const AdInfo& ad = {}) {
    if (const auto analytics = AnalyticsManager::Instance())
        analytics->LogAdsFail(source, EnumName(type), error.code, error.message, error.loadFailureInfo, ad.network, ad.unit);
}

inline void Revenue(AdType type, const AdInfo& ad) {
    if (const auto analytics = AnalyticsManager::Instance())
        analytics->LogAds("MaxSdk", ad.network, ad.unit, EnumName(type), "USD", ad.revenue, type, ad.placement);
}

}  // namespace AdReports
