/*
 * Registers a decal's lock status for saving and turns saved decal ids back into decals.
 */
#include "cars/all_decals.h"

DESCRIBE(Decal_SO) { Field("lockStatus", &Decal_SO::lockStatus).Saved("ls"); }
DESCRIBE(All_Decals_SO) { Base<SaveableDatabaseRootOnly<Decal_SO>>(); }

const Ref<All_Decals_SO>& All_Decals_SO::Instance() { return OnlyAsset<All_Decals_SO>("All_Decals_SO"); }

Ref<Decal_SO> Decal_SOJsonConverter::GetItem(const std::string& id) {
    Ref<Decal_SO> decal = All_Decals_SO::Instance()->FindItemById(id);
    if (!decal) throw JsonError("there is no decal \"" + id + "\"", 0);
    return decal;
}
