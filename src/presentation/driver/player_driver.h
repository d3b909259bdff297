#pragma once

#include "engine/math/vector.h"
#include "vehicle_bridge/parts/car_component.h"

class CarReferenceHolderOnCarPrefab;
class DravikProxyControllerBase;
class DriverCharacter_SO;
class DriverCharacterCatalog_SO;
class DriverSeat;
class DriverVisibility;
class FloatVariable;
class PlayerDriverIK;
class RaceCameraDirector;

// Seats the player's character in his car, and gives its arms the wheel, the steering and the gearbox.
class PlayerDriver : public RaceCarComponent {
public:
    Ref<DriverCharacterCatalog_SO> catalog;
    Ref<DriverCharacter_SO> Character;  // that is shown

    const Ref<PlayerDriverIK>& Driver() const { return driverIK; }
    // As soon as it has loaded, unless another is set before that. Empty: the catalogue's default.
    void SetCharacter(const Ref<DriverCharacter_SO>& character);
    void RemoveDriver();

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& variables) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    bool HasAllItNeeds() const;
    static Routine ApplyWhenLoaded(Ref<PlayerDriver> self, Ref<DriverCharacter_SO> character);
    void Apply(const Ref<DriverCharacter_SO>& character, const Ref<SceneObject>& figure);
    Ref<PlayerDriverIK> Spawn(const DriverCharacter_SO& character, const Ref<SceneObject>& figure, float startAngle);

    Ref<CarReferenceHolderOnCarPrefab> holder;
    Ref<DriverSeat> seat;
    Ref<DravikProxyControllerBase> gearSource;
    Ref<FloatVariable> steerInput;
    Ref<RaceCameraDirector> director;
    Quaternion wheelNeutralLocalRotation;

    Ref<DriverCharacter_SO> pending;  // whose template is loading
    Ref<PlayerDriverIK> driverIK;
    Ref<DriverVisibility> visibility;
    bool enabledInit = false;
};
