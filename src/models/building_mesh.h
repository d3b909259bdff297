// Houses, blocks of flats and towers. The shader Facade puts windows on their walls: the texture channel counts bays and floors.
#pragma once

#include "engine/render/mesh.h"

enum class BuildingPart { Walls, Shops, Roof };   // each has its own material, in this order
enum class RoofKind { Flat, Gable, Hip };

class BuildingMesh : public Mesh {
public:
    Vector2 size = {14, 10};      // m, along x and z
    int floors = 5;
    float floorHeight = 3.2f;     // m
    float bay = 3;                // m from window to window
    bool shops = true;            // the ground floor is higher and all glass
    RoofKind roof = RoofKind::Flat;
    int setbacks = 0;             // towers get narrower so often on their way up
    int seed = 1;                 // of what stands on the roof

    void OnLoaded() override;
};
