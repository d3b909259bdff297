#include "vehicle/core/records.h"

#include "vehicle/core/asset_instance.h"
#include "vehicle/extras/recorder.h"

DESCRIBE(Torvex_Records) { Field("records", &Torvex_Records::records); }

const Ref<Torvex_Records>& Torvex_Records::Instance() { return AssetInstance<Torvex_Records>("Torvex_Records"); }
