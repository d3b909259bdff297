// A picture of the player's car in each finish of its paint, with what it costs to draw.
#pragma once

#include "engine/core.h"
#include "foundation/types/cars.h"

class Camera;
class CustomizationApplyManager_Base;
class Material;
class Renderer;

class GraphicsBenchFinishTour {
public:
    static constexpr int SettleFrames = 30;  // after each change of paint
    static constexpr double MeasureSeconds = 3, DrivingMeasureSeconds = 15;
    static constexpr BodyColorMaterialType Finishes[] = {BodyColorMaterialType::Standard,   BodyColorMaterialType::Metallic,
                                                         BodyColorMaterialType::Matte,      BodyColorMaterialType::Pearl,
                                                         BodyColorMaterialType::ColorShift, BodyColorMaterialType::Iridescent,
                                                         BodyColorMaterialType::Candy,      BodyColorMaterialType::Chrome};

    static Routine Run(std::string tag, bool garage, bool driving);
    static std::string MaterialText(const Material* material);

private:
    struct PlayerCar {
        Ref<Transform> car;
        Ref<CustomizationApplyManager_Base> paint;
        explicit operator bool() const { return car && paint; }
    };
    static PlayerCar FindPlayerCar();
    struct Round;                                                                 // through all finishes
    static Routine Show(std::string tag, Round round, int number, bool driving);  // one finish
    static Ref<Renderer> PaintedBody(const Transform* car);
    static void Hold(const Transform& car);
    static void Release();
    static void OnBeginCamera(Camera& camera);

    [[clang::no_destroy]] static inline Ref<Camera> heldCamera;
    [[clang::no_destroy]] static inline Ref<Renderer> heldBody;
};
