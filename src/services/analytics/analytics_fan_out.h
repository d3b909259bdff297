// What the sources of AnalyticsManager share.
#pragma once

#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_controller.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_manager.h"

// The arguments stay const references and are not forwarded, because every sink in turn gets the
// same ones. std::invoke lets the hook be a pointer to a member.
template <class Hook, class... Given>
void AnalyticsManager::Tell(Hook hook, const Given&... given) {
    for (const auto& sink : _analyticsControllers) std::invoke(hook, *sink, given...);
}
