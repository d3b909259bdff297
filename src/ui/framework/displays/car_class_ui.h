// The letter of a car class on the class's colour.
#pragma once

#include "engine/objects/component.h"
#include "foundation/types/cars.h"

class Graphic;
class Label;

class CarClassUI : public Component {
public:
    Ref<Label> classText;
    Ref<Graphic> classImage;

    void SetCarClass(CarClass carClass);
};
