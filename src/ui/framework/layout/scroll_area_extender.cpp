/*
 * Describes scrollRect, which is not marked MayBeEmpty and so is expected.
 */
#include "ui/framework/layout/scroll_area_extender.h"

DESCRIBE(ScrollRectAreaExtender) { FIELD(scrollRect); }
