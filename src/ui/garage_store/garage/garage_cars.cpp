#include "ui/garage_store/garage/garage_cars.h"

DESCRIBE(InstantiatePosHolder) {}
DESCRIBE(InstantiateCarsInGarage) {}
