#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class TextStyleOverride_SO;

// Texts that name controls show those of the touch screen.
class InputGlyphsManager : public SubManager {
public:
    Ref<TextStyleOverride_SO> mobileOverride;

    void InitAwake() override { OverrideForMobile(); }
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OverrideForMobile();

private:
    void LanguageChanged() { OverrideForMobile(); }
    Subscriptions subscriptions{this};
};
