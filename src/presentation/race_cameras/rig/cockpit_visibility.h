#pragma once

#include "foundation/types/races.h"
#include "vehicle_bridge/parts/car_component.h"

class CarReferenceHolderOnCarPrefab;

// Hides what would be in the way from the driver's seat, such as tinted windows, while the player looks from there.
class RaceCameraCockpitVisibility : public RaceCarComponent {
public:
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnModeChanged(RaceCameraMode, RaceCameraMode) { Apply(); }
    void OnOverrideChanged(RaceCameraOverrideMode, RaceCameraOverrideMode) { Apply(); }
    void Apply();
    void SetVisible(bool visible);

    Ref<CarReferenceHolderOnCarPrefab> car;
};
