#include "services/analytics/analytics_manager.h"

#include "services/analytics/analytics_controller.h"

DESCRIBE(AnalyticsManager) {}

namespace {
[[clang::no_destroy]] Ref<AnalyticsManager> runningManager;
}

Event<const AnalyticsEvent&> AnalyticsManager::SchemaEventLogged;

Ref<AnalyticsManager> AnalyticsManager::Instance() { return runningManager; }
void AnalyticsManager::Init() { runningManager = this; }
void AnalyticsManager::OnDisable() {}

void AnalyticsManager::Pass(std::string_view notice, Arguments arguments) {
    for (const auto& sink : _analyticsControllers) sink->OnNotice(notice, arguments);
}
