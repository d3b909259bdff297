#pragma once

#include "engine/objects/component.h"

// Brings saves of older versions up to the current form.
class SaveSystemPostProcessor : public Component {
public:
    static constexpr int kPreSaveVersion = 23, kPostSaveVersion = 1;

    void PreProcess();   // once all databases are loaded, before they are written again
    void PostProcess();  // at the end of the start

    // Single steps.
    void MergeCars();  // when each of a car's looks was a car of its own
    void CompleteMissingCardsForRequiredCardCountUpdate();
    void MakeSureAllRewardsClaimed();

private:
    void ShortenCarKeys();
};
