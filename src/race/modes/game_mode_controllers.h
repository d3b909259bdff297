// What differs between the modes: the last camera, the countdown, what becomes of the finish.
#pragma once

#include "foundation/types/races.h"
#include "race/core/car_race_position_calculator.h"

class Race_SO_Base;

class GameModeController_Base : public MonoInit_Update_Base {
public:
    virtual ::GameMode GameMode() const = 0;
    // Below 0 when the first one ends ahead. Who has no finish time comes after all who have.
    virtual int CompareFinalPositions(const CarRacePositionCalculator::CarPosition& x,
                                      const CarRacePositionCalculator::CarPosition& y) const;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float) override {}

protected:
    virtual void OnSceneReadyToPlay();
    virtual void OnRaceEnd() {}  // the objectives have their final states

    static void UseCamera(GameOverCamType camera);
    static const Race_SO_Base& PlayedRace();

    Subscriptions subscriptions{this};
};

class StandardStreetRaceGameModeController : public GameModeController_Base {
public:
    ::GameMode GameMode() const override { return GameMode::StandardStreetRace; }
    void FirstInit() override { UseCamera(GameOverCamType::FINISH_LINE); }
};

class HeadToHeadGameModeController : public GameModeController_Base {
public:
    ::GameMode GameMode() const override { return GameMode::HeadToHead; }
    void FirstInit() override { UseCamera(GameOverCamType::FINISH_LINE); }
};

// Of the modes that are driven against the clock, where the race has a time to meet.
class CountdownGameModeController : public GameModeController_Base {
public:
    void FirstInit() override;

protected:
    void OnRaceEnd() override;
    virtual bool HasSucceeded() const;  // in all objectives
};

class DeliveryGameModeController : public CountdownGameModeController {
public:
    ::GameMode GameMode() const override { return GameMode::Delivery; }
};

class RiskScoreGameModeController : public CountdownGameModeController {
public:
    ::GameMode GameMode() const override { return GameMode::RiskScore; }
};

class TimeTrialGameModeController : public CountdownGameModeController {
public:
    ::GameMode GameMode() const override { return GameMode::TimeTrial; }

protected:
    bool HasSucceeded() const override;
};

class PoliceGameModeController : public CountdownGameModeController {
public:
    ::GameMode GameMode() const override { return GameMode::EscapeFromPolice; }

protected:
    bool HasSucceeded() const override;
};

class FreeRideGameModeController : public GameModeController_Base {
public:
    ::GameMode GameMode() const override { return GameMode::FreeRide; }
    void FirstInit() override { UseCamera(GameOverCamType::LAST_CAR_POSITION); }

protected:
    void OnSceneReadyToPlay() override;
};
