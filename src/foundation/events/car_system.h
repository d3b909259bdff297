// What happens to cars outside their simulation: spawned, chosen, upgraded, unlocked, customized, pictured.
#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"
#include "foundation/events/hub.h"
#include "foundation/types/cars.h"

class CarControlSettings;
class CarDatabase_SO;
class CustomizationItem;
class IDravikProxy;
class PerformancePart;
class RaceCategoryListHolder_SO;
class RaceEvent;
class Transform;

namespace Quenbrel::CarSystem::EventManager {

// Cars spawned into a race. Of every car but a late police car OnProxyCarSpawned hears first.
HUB Event<Ref<IDravikProxy>> OnProxyCarSpawned, OnPlayerCarSpawned, OnAICarSpawned, OnGhostCarSpawned,
    OnMultiplayerClientCarSpawned;
inline void PlayerCarSpawned(Ref<IDravikProxy> car) { OnProxyCarSpawned(car), OnPlayerCarSpawned(car); }
inline void AICarSpawned(Ref<IDravikProxy> car) { OnProxyCarSpawned(car), OnAICarSpawned(car); }
inline void GhostCarSpawned(Ref<IDravikProxy> car) { OnProxyCarSpawned(car), OnGhostCarSpawned(car); }
inline void MultiplayerClientCarSpawned(Ref<IDravikProxy> car) { OnProxyCarSpawned(car), OnMultiplayerClientCarSpawned(car); }
EVENT(LatePoliceCarSpawned, Ref<IDravikProxy>);

// All cars of a scene
EVENT(AllCarsInGarageAreInstantiated);
EVENT(CarsInstantiateInShowroom);
EVENT(AllCarsInRaceAreSpawned);
EVENT(AllCarsInRaceDestroyed);
EVENT(GarageUpdated);

// The chosen car
EVENT(ActiveCarChanged, Ref<CarDatabase_SO>);
EVENT(ActiveCarChangedForRace, Ref<CarDatabase_SO>);
EVENT(PreviewCarChanged, Ref<CarDatabase_SO>);
EVENT(ActiveRaceCategoryListChanged, Ref<RaceCategoryListHolder_SO>);

// Upgrades, and parts in their slots
EVENT(UpgradeCar, Ref<CarDatabase_SO>, CarUpgradeType);  // asks for it
EVENT(CarUpgraded, Ref<CarDatabase_SO>, CarUpgradeType);
EVENT(CarUpgradeTimerStarted, Ref<CarDatabase_SO>, CarUpgradeType);
EVENT(UpgradeCooldownRemoveBought);
EVENT(PerformancePartInstalled, Ref<CarDatabase_SO>, CarUpgradeType, int, Ref<PerformancePart>);  // slot
EVENT(PerformancePartRemoved, Ref<CarDatabase_SO>, CarUpgradeType, int);                          // slot

// Unlocks and stars
EVENT(UnlockCar, Ref<CarDatabase_SO>);
EVENT(CarStarEarned, Ref<CarDatabase_SO>);
EVENT_AS(OnUnlockCar_Request, UnlockCarRequest, Ref<CarDatabase_SO>);
EVENT(CarReadyToUnlock, Ref<CarDatabase_SO>);
EVENT(CarReadyToStarUp, Ref<CarDatabase_SO>);

// Customization and its cameras
EVENT(CustomizationApplied, Ref<Transform>);  // of the car
EVENT(EnableAndDisableDravikCarControllerFor1Frame);
EVENT(CustomizationItemBuy, Ref<CarDatabase_SO>, Ref<CustomizationItem>);
EVENT(CustomizationItemCardEarned, Ref<CarDatabase_SO>, Ref<CustomizationItem>);
EVENT(CustomizationPanelClosed);
EVENT(SetSelectedCustomizationFromMenuForCamera, CustomizationCamState);
EVENT(ChangeDecalCamera);
EVENT(ChangeDecalLookAtPosition, Vector3, Quaternion, bool);  // whether to glide there

// Garage and store screens
EVENT(SetCamRigCamWhenUpgradeButtonClicked);
EVENT(UpgradeBackButtonClicked);
EVENT(IgnoreDistanceForHeadLight, bool);
EVENT_AS(SetCamRigCamWhenStoreListButtonClicked, StoreListButtonClicked);
EVENT(StoreListBackButtonClicked);
EVENT(CarShowRoomCamSet);
EVENT(CinematicPlayed, bool);

// Pictures of a car
EVENT(CarSnapshotProgressStarted, Ref<Transform>);
EVENT(CarSnapshotProgressFinished, Ref<Transform>);

EVENT(CarControlSettingsChanged, Ref<CarControlSettings>);

// Race series and timed events
EVENT(RaceCategoriesUnlocked, List<Ref<RaceCategoryListHolder_SO>>);
EVENT(EventRegistered, Ref<RaceEvent>);
EVENT(EventStarted, Ref<RaceEvent>);
EVENT(EventFinished, Ref<RaceEvent>);
EVENT(EventBought, Ref<RaceEvent>);
EVENT(TicketUpdated, Ref<RaceEvent>);

}  // namespace Quenbrel::CarSystem::EventManager
