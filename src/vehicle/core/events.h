// What happens to cars, told to whoever wants to know:
//
//     Torvex_Events::OnTorvexImpact += Bind<&Crowd::OnImpact>(this);
#pragma once

#include "engine/events/event.h"
#include "engine/math/vector.h"

struct Collision;
class Torvex_Camera;
class Torvex_CarController;
class Torvex_DetachablePart;
class Torvex_Light;
class Torvex_UIManager;
class Torvex_WheelCollider;

class Torvex_Events {
public:
    using Car = const Ref<Torvex_CarController>&;

    // A car was switched on or off.
    static inline Event<Car> OnTorvexSpawned;
    static inline Event<Car> OnTorvexDestroyed;
    static inline Event<Car> OnTorvexAISpawned;  // one that drives itself
    static inline Event<Car> OnTorvexAIDestroyed;

    static inline Event<Car, const Collision&> OnTorvexCollision;  // on every step that it lasts

    static inline Event<const Ref<Torvex_Camera>&> OnTorvexCameraSpawned;
    static inline Event<const Ref<Torvex_UIManager>&> OnTorvexUISpawned;
    static inline Event<const Ref<Torvex_UIManager>&> OnTorvexUIDestroyed;
    static inline Event<const std::string&> OnTorvexUIInformer;  // a short text for the player

    static inline Event<> OnBehaviorChanged;             // the handling preset of all cars
    static inline Event<> OnVehicleChanged;              // the player's vehicle
    static inline Event<Car> OnVehicleChangedToVehicle;  // the same, with the new one or none

    static inline Event<Car, float> OnTorvexImpact;  // a hard collision; N·s
    static inline Event<Car> OnTorvexRepaired;
    static inline Event<Car> OnTorvexDamaged;
    static inline Event<Car> OnTorvexFuelEmpty;
    static inline Event<Car> OnTorvexNosEmpty;
    static inline Event<Car, int, float> OnTorvexZoneDamaged;  // front 0, rear 1, left 2, right 3; its health, 0 to 1
    static inline Event<Car, const Ref<Torvex_DetachablePart>&> OnTorvexPartDetached;
    static inline Event<Car, const Ref<Torvex_WheelCollider>&> OnTorvexWheelDetached;
    static inline Event<Car, const Ref<Torvex_Light>&> OnTorvexLightBroken;
    static inline Event<Car> OnTorvexCaughtFire;
    static inline Event<Car, Vector3> OnTorvexCrashCamStarted;  // where it hit, in the world
    static inline Event<Car> OnTorvexCrashCamEnded;
};
