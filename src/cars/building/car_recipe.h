#pragma once

#include "cars/building/car_styling.h"
#include "engine/assets/recipe.h"

class CarPerformanceProfile_SO;

// The short description of a car that becomes its template: content/cars/shared/Car.blueprint, filled with the places and
// sizes that follow from the styling (car_layout.h).
class CarRecipe : public Recipe {
public:
    Ref<CarRecipe> like;  // whose styling, profile and places it takes over
    CarStyling styling;
    Ref<CarPerformanceProfile_SO> profile;  // its tyres size the wheels
    float tyreWidth = 0.225f;               // m

    // Heights of the plates; z of the spoiler's feet; x and y of each pipe on the right.
    float frontPlate = 0.4f, rearPlate = 0.6f;
    float spoiler = -1.8f;
    List<Vector2> exhausts;

    // Never taken over
    Color paint = Color::White();  // of cars that have no paint options
    Color accent = Color::Black();
    List<CarPatch> markings;        // in the accent's colour, from the side
    std::optional<float> lightBar;  // its z
    std::string lights = "CarLightProfile";

protected:
    Ref<Object> Make() override;

private:
    void TakeOverLikeness();
    Ref<CarBodyMesh> MakeBody(const std::string& level, float cell) const;
    void MakeCockpitSkin() const;
};
