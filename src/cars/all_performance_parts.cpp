/*
 * Registers the owned count of a part for saving.
 */
#include "cars/all_performance_parts.h"

DESCRIBE(PerformancePart) { Field("totalCount", &PerformancePart::totalCount).Saved("tc"); }
DESCRIBE(AllPerformanceParts_SO) { Base<SaveableDatabaseRootOnly<PerformancePart>>(); }
