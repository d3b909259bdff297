/*
 * Turns each report into a named event with a small Json object and gives it straight to
 * Analytics, with no queue or consent check of its own. Init makes one component reachable through
 * Instance, and LogConsent remembers its last report in Preferences to hold back repeats.
 */
#include "services/analytics_manager.h"

#include "engine/math/numbers.h"
#include "engine/services/analytics.h"
#include "engine/storage/preferences.h"

DESCRIBE(AnalyticsManager) {}

namespace {

constexpr const char* kConsentSignature = "Analytics.ConsentSignature";
// Its destructor does not run at exit, so the component isn't released from here during static
// destruction.
[[clang::no_destroy]] Ref<AnalyticsManager> instance;

void Log(const char* event, Json parameters) { Analytics::Get().LogEvent(event, std::move(parameters)); }

}  // namespace

Ref<AnalyticsManager> AnalyticsManager::Instance() { return instance; }
void AnalyticsManager::Init() { instance = this; }

void AnalyticsManager::LogRemoteFetch(const std::string& step, float seconds) {
    Log("remote_fetch", Json::MakeObject({{"step", step}, {"seconds", seconds}}));
}
void AnalyticsManager::LogSession(int count) { Log("session", Json::MakeObject({{"count", count}})); }
void AnalyticsManager::LogPlayedVersions(const List<std::string>& versions) {
    Json list;
    for (const std::string& version : versions) list.Add(version);
    Log("played_versions", Json::MakeObject({{"versions", list}}));
}
void AnalyticsManager::LogInternetConnection() { Log("internet_connection", Json::MakeObject({})); }
void AnalyticsManager::LogSegmentEnter(const std::string& segment) {
    Log("segment_enter", Json::MakeObject({{"segment", segment}}));
}
void AnalyticsManager::LogSegmentExit(const std::string& segment) {
    Log("segment_exit", Json::MakeObject({{"segment", segment}}));
}

void AnalyticsManager::LogConsent(const std::string& geo, bool granted, const std::string& tracking, const std::string& form,
                                  float waitSeconds) {
    const std::string signature = geo + "|" + (granted ? "1" : "0") + "|" + tracking;
    // Form and waiting time stay out of the signature. With geo "DE", consent granted and tracking
    // "ok" it is "DE|1|ok"; the same answer with form "none" is then skipped, while a changed part
    // or another form reports again.
    if (form == "none" && Preferences::GetText(kConsentSignature) == signature) return;
    Preferences::SetText(kConsentSignature, signature);
    // The wait is rounded to hundredths: 1.237 s becomes 123.7, then 124, then 1.24.
    Log("consent", Json::MakeObject({{"geo", geo},
                                     {"granted", granted ? 1 : 0},
                                     {"att", tracking},
                                     {"cmp", form},
                                     {"wait_s", std::nearbyint(double{waitSeconds} * 100) / 100}}));
}
