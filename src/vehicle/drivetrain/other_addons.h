/*
 * Declares one getter and one private reference for each optional part of a car, with the types
 * only declared, so that including this header doesn't pull in theirs.
 */
#pragma once

#include "vehicle/core/component.h"

class Torvex_AI;
class Torvex_BodyTilt;
class Torvex_Exhausts;
class Torvex_Exterior_Cameras;
class Torvex_FuelTank;
class Torvex_Limiter;
class Torvex_Nos;
class Torvex_Recorder;
class Torvex_TrailerAttacher;
class Torvex_Visual_Dashboard;
class Torvex_WheelBlur;

// Where a car's other parts find those that not every car has. What a getter answers may also be written to.
class Torvex_OtherAddons : public Torvex_Component {
public:
    // These return the Ref itself by reference: a caller that keeps a Ref& sees later assignments,
    // while plain auto takes a copy.
    Ref<Torvex_Nos>& Nos();
    Ref<Torvex_Visual_Dashboard>& Dashboard();
    Ref<Torvex_Exterior_Cameras>& ExteriorCameras();
    Ref<Torvex_Exhausts>& Exhausts();
    Ref<Torvex_AI>& AI();
    Ref<Torvex_Recorder>& Recorder();
    Ref<Torvex_TrailerAttacher>& TrailAttacher();
    Ref<Torvex_Limiter>& Limiter();
    Ref<Torvex_WheelBlur>& WheelBlur();
    Ref<Torvex_FuelTank>& FuelTank();
    Ref<Torvex_BodyTilt>& BodyTilt();

    void Start();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    // Shared by type, so one body can serve parts of different classes. Its definition has to be
    // visible wherever it is instantiated.
    template <class T>
    Ref<T>& Addon(Ref<T>& addon);

    bool partsKnown = false;  // they have made themselves known
    Ref<Torvex_Nos> nos;
    Ref<Torvex_Visual_Dashboard> dashboard;
    Ref<Torvex_Exterior_Cameras> exteriorCameras;
    Ref<Torvex_Exhausts> exhausts;
    Ref<Torvex_AI> ai;
    Ref<Torvex_Recorder> recorder;
    Ref<Torvex_TrailerAttacher> trailAttacher;
    Ref<Torvex_Limiter> limiter;
    Ref<Torvex_WheelBlur> wheelBlur;
    Ref<Torvex_FuelTank> fuelTank;
    Ref<Torvex_BodyTilt> bodyTilt;
};
