#include "cars/spawning/car_database_holder.h"

#include "cars/catalogue/car_database.h"
#include "engine/objects/transform.h"

DESCRIBE(CarDatabaseHolder) { FIELD(CarDatabaseSO).MayBeEmpty(); }

void CarDatabaseHolder::OnEnableInit() { CarDatabaseSO->RuntimeTransform = transform; }
