#pragma once

#include "foundation/save/saveable.h"

// The steps of one tutorial, and what it remembers.
class TutorialStepGraph : public SaveableDataAsset {
public:
    bool IsCompleted = false;
    std::optional<Json> saveData;
    bool IsDefault() const override { return !IsCompleted && !saveData; }
    void SetToDefaultValues() override { IsCompleted = false, saveData.reset(); }
};

class TutorialSaveDatabase_SO : public SaveableDatabaseRootOnly<TutorialStepGraph> {};
