/*
 * Abstract base for a car's sounds, called on impacts and wheel changes, and asked to turn a base
 * priority into the effective one.
 */
#pragma once

#include "vehicle/core/component.h"

class AudioMixerGroup;

// The sounds of a car.
class Torvex_Audio : public Torvex_Component {
public:
    Ref<AudioMixerGroup> audioMixer;  // or none

    virtual void OnCollision(const Collision& collision) = 0;
    virtual void DeflateWheel() = 0;
    virtual void InflateWheel() = 0;
    virtual int EffectivePriority(int basePriority) const = 0;  // 0 to 256

protected:
    bool JoinCar(Torvex_CarController& car) override;
};
