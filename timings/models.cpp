#include "engine/assets/asset.h"
#include "measure.h"
#include "models/car_body_mesh.h"

// How long a car's body takes when it is first seen.
MEASURE("car-body") {
    const Ref<CarBodyMesh> body = Assets::Load<CarBodyMesh>("SaloonBodyMesh");
    return {SecondsOf([&] {
                body->OnLoaded();
                body->VertexCount();
            }) *
                1000,
            "ms"};
}
