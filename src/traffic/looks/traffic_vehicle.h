#pragma once

#include "engine/assets/recipe.h"
#include "engine/objects/scene_object.h"
#include "traffic/looks/vehicle_shape.h"

class TrafficEngineSoundProfile_SO;

// Colours in which vehicles come. One that is named twice comes twice as often.
class TrafficPaints : public DataAsset {
public:
    List<Color> colors;
};

// One kind of traffic vehicle. Its template is "TrafficCarBase", with the meshes, sizes and places that follow from the shape.
class TrafficVehicle : public Recipe {
public:
    VehicleShape shape;
    float mass = 900;  // kg: heavy ones weigh less than in life, so that a hit moves them out of the way
    Ref<TrafficPaints> paints;
    Ref<TrafficEngineSoundProfile_SO> sound;

protected:
    Ref<Object> Make() override;

private:
    void FitPhysics(SceneObject& root) const;
    void FitBody(SceneObject& root) const;
    void FitWheels(SceneObject& root) const;
};
