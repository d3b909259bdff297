/*
 * Moves a lens flare's intensity towards its base, or towards 0 while the renderer is forced off.
 */
#include "cars/lighting/lens_flare_intensity_setter.h"

#include "engine/render/lens_flare.h"
#include "engine/time/clock.h"

DESCRIBE(LensFlareIntensitySetter) {
    FIELD(lensFlareComponent);
    FIELD(renderer);
    FIELD(baseIntensity);
    FIELD(lerpSpeed);
}

void LensFlareIntensitySetter::Update() {
    targetIntensity = renderer->forcedOff ? 0 : baseIntensity;
    // Closes a share of the remaining gap: 0.02 s at speed 5 is a tenth.
    lensFlareComponent->intensity = Lerp(lensFlareComponent->intensity, targetIntensity, Time::Delta() * lerpSpeed);
}
