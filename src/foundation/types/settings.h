// What the player can choose. The numbers stand in saves.
#pragma once

enum class QualitySettings { VERY_LOW, LOW, MEDIUM, HIGH, ULTRA };
enum class SteeringWeight { None, Light, Medium, Heavy };  // how sharply the car answers: players read "Gentle" to "Sharp"

enum class CarControlSettingType {
    ONLY_STEERING_BUTTONS,
    RIGHTY_GAS_BRAKE_STEERING,
    LEFTY_GAS_BRAKE_STEERING,
    CUSTOM,
    TILT_STEERING,
    TILT_STEERING_GAS_BRAKE,
    STEERING_WHEEL_GAS_BRAKE,
    KEYBOARD
};
enum class CarControlType { AUTO_GAS, MANUEL };
enum class CarControlButtonType {
    Unknown = -1,
    Gas = 0,
    Brake = 1,
    HandBrake = 2,
    Left = 3,
    Right = 4,
    Nos = 5,
    SteeringWheel = 6
};

enum class RaceCameraTuningParameter { Height, Distance, Pitch, Shake, Fov, Damping };
enum class RaceCameraTuningApplyMode { Additive, Multiplier };
