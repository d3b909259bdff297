/*
 * Describes two garage types, with no members listed for either.
 */
#include "garage/garage_cars.h"

DESCRIBE(InstantiatePosHolder) {}
DESCRIBE(InstantiateCarsInGarage) {}
