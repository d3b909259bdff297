#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

class CarReferenceHolderOnCarPrefab;
class Material;
class Renderer;

// Draws a car as a ghost, and gives it its own looks back.
struct CarMaterialChanger {
    Color resetColor = Color::White();
    Ref<Material> carGhostMaterial;  // of all cars
    Ref<CarReferenceHolderOnCarPrefab> _carReferenceHolderOnCarPrefab;

    void Init(const Transform& root);  // when the car looks as it shall
    void MakeTheCarGhost();
    void ResetCarToInitialMaterials();

private:
    void ShowGlows(bool shown);

    std::map<Ref<Renderer>, List<Ref<Material>>> initialMaterials;
    List<Ref<Renderer>> meshRenderersToHideOnGhost;
    bool isGhost = false;
};
