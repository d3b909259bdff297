// How far one car has come on its way to the finish.
#pragma once

#include "engine/ui/slider.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class CarCheckPointController;
class CheckPoints;
class IDravikProxy;
class Label;

class CheckpointProgressUI_Base : public ElementBaseUpdate {
public:
    void Init(const Ref<Transform>& car);
    float GetLeftDistance() const;  // m
    virtual void SetValue(float ratio) = 0;

    // For each checkpoint up to the finish: metres from it to there.
    static List<float> DistancesToFinish(const List<Vector3>& checkpoints);

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    Subscriptions subscriptions{this};

private:
    float DistanceVia(int checkpoint) const;
    void OnRaceStarted();
    void OnRaceEnd() { isReady = false; }

    Ref<Transform> carTransform;
    Ref<CarCheckPointController> carCheckPointController;
    Ref<CheckPoints> checkPoints;
    List<float> distanceArray;
    float totalDistance = 0;  // m: from where it was made, and then from where it started
    int endCP = 0;
    bool isReady = false;
};

class SliderProgressUI : public CheckpointProgressUI_Base {
public:
    Ref<::Slider> Slider;  // empty: that of its own object

    void Prepare(const Ref<Transform>& car);
    void ToggleSliderHandleRect(bool toggleValue);
    void SetValue(float ratio) override;

private:
    ::Slider& Bar();
};

// Of the player's car.
class PercentProgressUI : public CheckpointProgressUI_Base {
public:
    Ref<Label> progressText;

    void OnEnableInit() override;
    void SetValue(float ratio) override;

private:
    void OnPlayerCarSpawned(Ref<IDravikProxy> car);
};
