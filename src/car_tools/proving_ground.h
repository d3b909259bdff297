// Drives cars on endless level asphalt, with the physics that they have in races but without the steering assist, and takes
// their figures. It needs a scene without other cars.
#pragma once

#include "cars/performance/car_stat_table.h"
#include "engine/routines/task.h"

class CarModel_SO;

class ProvingGround {
public:
    struct Sprint {
        float zeroTo100 = 0, hundredTo200 = 0;  // s; 0: it does not get there
        float topSpeedKmh = 0;
    };

    static void LayAsphalt();

    // At full throttle from rest, until it is that fast or gets no faster.
    static Task<Sprint> RunSprint(Ref<CarModel_SO> model, CarUpgradeLevels levels, float untilKmh = 1000);
    // The most g that it holds for a second, while the wheel is turned further and further at 90 km/h.
    static Task<float> RunCircle(Ref<CarModel_SO> model, CarUpgradeLevels levels);
    // Metres from 100 km/h to rest.
    static Task<float> RunStop(Ref<CarModel_SO> model, CarUpgradeLevels levels);

    static Task<CarStatTable_SO::Entry> Measure(Ref<CarModel_SO> model);  // each line at each level
};
