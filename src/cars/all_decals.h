#pragma once

#include "foundation/save/saveable.h"
#include "foundation/types/cars.h"

class Decal_SO : public SaveableDataAsset {
public:
    LockStatus lockStatus = LockStatus::Locked;
    bool IsDefault() const override { return lockStatus == LockStatus::Locked; }
    void SetToDefaultValues() override { lockStatus = LockStatus::Locked; }
};

class All_Decals_SO : public SaveableDatabaseRootOnly<Decal_SO> {
public:
    static const Ref<All_Decals_SO>& Instance();
};

// Where another thing refers to a decal, it is saved as the decal's id. An unknown one is an error.
struct Decal_SOJsonConverter {
    using Item = Decal_SO;
    static std::string GetUniqueID(const Decal_SO& decal) { return decal.id; }
    static Ref<Decal_SO> GetItem(const std::string& id);
};
