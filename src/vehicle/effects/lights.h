#pragma once

#include "vehicle/core/component.h"

// One lamp of a car.
class Torvex_Light : public Torvex_Component {
public:
    enum class LightType {
        Headlight_LowBeam,
        Headlight_HighBeam,
        Brakelight,
        Taillight,
        Reverselight,
        IndicatorLeftLight,
        IndicatorRightLight,
    };
    LightType lightType = LightType::Headlight_LowBeam;

protected:
    bool JoinCar(Torvex_CarController& car) override;
    bool NeedsCar() const override { return false; }  // a trailer's lamps get theirs later
};

// The switches of a car's lamps. The lamps show whatever they hold.
class Torvex_Lights : public Torvex_Component {
public:
    bool lowBeamHeadlights = false;
    bool highBeamHeadlights = false;
    bool indicatorsLeft = false;
    bool indicatorsRight = false;
    bool indicatorsAll = false;
    float indicatorTimer = 0;

    List<Ref<Torvex_Light>> lights;
    bool tailLightFound = false;
    bool highBeamLightFound = false;
    void RegisterLight(const Ref<Torvex_Light>& light);

protected:
    void Reload() override { indicatorTimer = 0; }
    bool JoinCar(Torvex_CarController& car) override;
};
