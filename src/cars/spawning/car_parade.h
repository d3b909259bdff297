#pragma once

#include "engine/objects/component.h"
#include "foundation/types/cars.h"

class CarDatabase_SO;
class CarInstantiateHelper;
class CustomizationItemProperties;

// Cars side by side, to be looked at: ./play --scene AllCars
class CarParade : public Component {
public:
    struct Entry {
        Ref<CarDatabase_SO> car;
        OrderedMap<CustomizationType, std::string> looks;  // ids of options, in place of the stock ones
        List<Ref<CustomizationItemProperties>> own;        // as if the player had made them
        float turn = 0;                                    // degrees, besides the common ones
    };
    List<Entry> entries;
    int columns = 5;
    Vector3 across{5, 0, 0}, behind{0, 0, 7};  // from one car to the next, and from row to row
    float turn = 0;                            // degrees
    int level = 0;                             // of detail

    void Start();

private:
    List<Ref<CarInstantiateHelper>> spawners;
};
