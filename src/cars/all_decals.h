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
