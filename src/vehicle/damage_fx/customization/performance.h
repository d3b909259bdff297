// Four figures of a simulated car that rise in five steps each.
#pragma once

#include "vehicle/damage_fx/customization/upgrade_component.h"

enum class UpgradeClass { Engine, Handling, Brake, Speed };

// One of them. Each level adds a fifth of the gain to the value that the car had when it was first asked.
class Torvex_UpgradeLevel : public Torvex_Component {
public:
    static constexpr int kHighest = 5;

    float efficiency;  // factor at the highest level

    int Level() const { return level; }
    void SetLevel(int next);  // one above the highest is ignored

    using Torvex_Component::Initialize;
    void Initialize() { UpdateStats(); }
    void UpdateStats();  // gives the car the value of its level
    void Restore();

    std::optional<float> Value();  // that the car has now; none when it lacks the part
    float BaseValue();             // at level 0
    float ValueAt(int atLevel);

protected:
    Torvex_UpgradeLevel(float efficiency, const char* missingPart) : efficiency(efficiency), missingPart(missingPart) {}
    bool RequirePart();  // without it: an error, and this is disabled

    virtual float& Default() = 0;
    virtual float* Figure(Torvex_CarController& car) = 0;  // null without the part
    virtual void Write(Torvex_CarController& car, float value) { *Figure(car) = value; }

private:
    int level = 0;
    const char* missingPart;
};

// A default of 0 or less has not been taken from the car yet.
class Torvex_VehicleUpgrade_Engine : public Torvex_UpgradeLevel {
public:
    Torvex_VehicleUpgrade_Engine();
    float defEngine = -1;  // N·m
    int EngineLevel() const { return Level(); }

    void Update() { RequirePart(); }

private:
    float& Default() override { return defEngine; }
    float* Figure(Torvex_CarController& car) override;
};

class Torvex_VehicleUpgrade_Handling : public Torvex_UpgradeLevel {
public:
    Torvex_VehicleUpgrade_Handling();
    float defHandling = -1;  // strength of the traction helper
    int HandlingLevel() const { return Level(); }

    void Update() { RequirePart(); }

private:
    float& Default() override { return defHandling; }
    float* Figure(Torvex_CarController& car) override;
};

class Torvex_VehicleUpgrade_Brake : public Torvex_UpgradeLevel {
public:
    Torvex_VehicleUpgrade_Brake();
    float defBrake = -1;  // N·m of the front axle
    int BrakeLevel() const { return Level(); }

private:
    float& Default() override { return defBrake; }
    float* Figure(Torvex_CarController& car) override;
    void Write(Torvex_CarController& car, float value) override;
};

class Torvex_VehicleUpgrade_Speed : public Torvex_UpgradeLevel {
public:
    Torvex_VehicleUpgrade_Speed();
    float defMaxSpeed = -1;  // km/h; the engine may write it first
    int SpeedLevel() const { return Level(); }

private:
    float& Default() override { return defMaxSpeed; }
    float* Figure(Torvex_CarController& car) override;
    void Write(Torvex_CarController& car, float value) override;
};

class Torvex_VehicleUpgrade_UpgradeManager : public Torvex_UpgradeComponent {
public:
    // On its children; made when they are missing.
    Torvex_VehicleUpgrade_Engine& Engine() { return Child(engine, "Engine"); }
    Torvex_VehicleUpgrade_Handling& Handling() { return Child(handling, "Handling"); }
    Torvex_VehicleUpgrade_Brake& Brake() { return Child(brake, "Brake"); }
    Torvex_VehicleUpgrade_Speed& Speed() { return Child(speed, "Speed"); }
    Torvex_UpgradeLevel& Of(UpgradeClass kind);

    int EngineLevel() const { return LevelOf<Torvex_VehicleUpgrade_Engine>(); }
    int HandlingLevel() const { return LevelOf<Torvex_VehicleUpgrade_Handling>(); }
    int BrakeLevel() const { return LevelOf<Torvex_VehicleUpgrade_Brake>(); }
    int SpeedLevel() const { return LevelOf<Torvex_VehicleUpgrade_Speed>(); }

    void Upgrade(UpgradeClass kind);  // by one level
    void UpgradeEngine() { Upgrade(UpgradeClass::Engine); }
    void UpgradeHandling() { Upgrade(UpgradeClass::Handling); }
    void UpgradeBrake() { Upgrade(UpgradeClass::Brake); }
    void UpgradeSpeed() { Upgrade(UpgradeClass::Speed); }

    void UpgradeWithoutSave(UpgradeClass kind, int level);
    void UpgradeEngineWithoutSave(int level) { UpgradeWithoutSave(UpgradeClass::Engine, level); }
    void UpgradeHandlingWithoutSave(int level) { UpgradeWithoutSave(UpgradeClass::Handling, level); }
    void UpgradeBrakeWithoutSave(int level) { UpgradeWithoutSave(UpgradeClass::Brake, level); }
    void UpgradeSpeedWithoutSave(int level) { UpgradeWithoutSave(UpgradeClass::Speed, level); }

    void Initialize() override;
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override;

private:
    template <class T>
    int LevelOf() const {
        const Ref<T> component = GetInChildren<T>(true);
        return component ? component->Level() : 0;
    }

    Ref<Torvex_VehicleUpgrade_Engine> engine;
    Ref<Torvex_VehicleUpgrade_Handling> handling;
    Ref<Torvex_VehicleUpgrade_Brake> brake;
    Ref<Torvex_VehicleUpgrade_Speed> speed;
};
