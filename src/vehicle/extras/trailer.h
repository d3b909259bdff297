#pragma once

#include "vehicle/core/component.h"
#include "vehicle/core/generic_component.h"

class RigidBody;

class Torvex_TrailerController : public Torvex_GenericComponent {
public:
    Ref<RigidBody> Rigid;
    bool attached = false;

    virtual void DetachTrailer() = 0;
};

// Where a car and a trailer are hitched together.
class Torvex_TrailerAttacher : public Torvex_Component {
public:
    Ref<Torvex_TrailerController> attachedTrailer;  // that the car tows

protected:
    Torvex_TrailerAttacher() = default;
    bool JoinCar(Torvex_CarController& car) override;
    bool NeedsCar() const override { return false; }  // trailers have one too
};
