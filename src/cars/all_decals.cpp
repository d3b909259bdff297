#include "cars/all_decals.h"

DESCRIBE(Decal_SO) { Field("lockStatus", &Decal_SO::lockStatus).Saved("ls"); }
DESCRIBE(All_Decals_SO) { Base<SaveableDatabaseRootOnly<Decal_SO>>(); }

const Ref<All_Decals_SO>& All_Decals_SO::Instance() { return OnlyAsset<All_Decals_SO>("All_Decals_SO"); }
