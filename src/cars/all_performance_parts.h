/*
 * Holds how many of each performance part are owned; owning none is the default state.
 */
#pragma once

#include "foundation/save/saveable.h"

class PerformancePart : public SaveableDataAsset {
public:
    int totalCount = 0;  // owned ones
    bool IsDefault() const override { return totalCount == 0; }
    void SetToDefaultValues() override { totalCount = 0; }
};

class AllPerformanceParts_SO : public SaveableDatabaseRootOnly<PerformancePart> {};
