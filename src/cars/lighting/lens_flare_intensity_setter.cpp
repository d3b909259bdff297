#include "cars/lighting/lens_flare_intensity_setter.h"

#include "engine/render/renderer.h"
#include "engine/time/clock.h"

DESCRIBE(LensFlareIntensitySetter) {
    FIELD(lensFlareComponent);
    FIELD(renderer);
    FIELD(baseIntensity);
    FIELD(lerpSpeed);
}

void LensFlareIntensitySetter::Update() {
    targetIntensity = renderer->forcedOff ? 0 : baseIntensity;
    lensFlareComponent->SetIntensity(Lerp(lensFlareComponent->Intensity(), targetIntensity, Time::Delta() * lerpSpeed));
}
