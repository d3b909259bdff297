// What races are told apart by, and what happens in them. The numbers stand in saves and content.
#pragma once

enum class GameMode {
    StandardStreetRace,
    Delivery,
    TimeTrial,
    EscapeFromPolice,
    RiskScore,
    HeadToHead,
    Ambulance,
    FreeRide,
    SpeedTrap
};
enum class RaceType { STREET, DRAG };
enum class Difficulty { EASY, NORMAL, HARD, EXTREME, LOCKED };
enum class Rank {};  // of a player among players; badges stand under its number

enum class InGameBonusType {
    Drifting,
    CleanRace,
    PerfectShift,
    Drafting,
    Skarvolt,
    Airtime,
    Speed,
    PerfectLaunch,
    Position,
    Difficulty,
    RiskScore,
    BasePriceBonus,
    NearMiss,
    TradingPaint
};
enum class GearShift { UP, DOWN };
enum class ShiftQuality { PERFECT, GOOD, BAD };
enum class VehicleMode { DRIFT = 0, STREET = 2, STREET_DRIFT = 3, DRIFT_STRAIGHT = 4 };
enum class GroundMaterialType { Undefined, Asphalt, Water, Dust, DustBeach, DustGrass, DustVolcano, Sakura };
enum class RaceAudioZoneKind { Tunnel, Underpass, Garage, Canyon };

enum class RaceCameraMode { Unset, ChaseFar, ChaseNear, Bonnet, Cockpit };
enum class RaceCameraModeFlags { None = 0, ChaseFar = 2, ChaseNear = 4, Bonnet = 8, Cockpit = 16, All = -1 };  // 1 << mode
enum class RaceCameraOverrideMode { None, Tunnel, DriftOrbit, LookBack };
enum class GameOverCamType { FINISH_LINE, DOLLY, LAST_CAR_POSITION };
