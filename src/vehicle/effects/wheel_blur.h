#pragma once

#include "vehicle/core/component.h"

class Material;
class MeshRenderer;
class Torvex_WheelCollider;

// Lays a blurred disc over each wheel, which its shader fades in by "_BlurIntensity" as the wheel spins up.
class Torvex_WheelBlur : public Torvex_Component {
public:
    struct Wheel {
        Ref<MeshRenderer> blurredWheel;  // a child of the object that is moved
        Ref<Torvex_WheelCollider> wheelCollider;
        float spin = 0;           // degrees, before rotationSpeed
        float blurIntensity = 0;  // 1 at 2000 rpm
    };

    Ref<Material> targetMaterial;  // none: the template's
    Vector3 offset = {0.1f, 0, 0};  // m, of the right side
    float scale = 0.06f;
    float rotationSpeed = 0.25f;
    float smoothness = 20;  // 1/s

    const List<Wheel>& Wheels() const { return wheelBlurRenderers; }
    void CreateRenderers();  // in place of all children
    void DestroyRenderers();
    void Toggle();  // places the discs on a car that does not run
    void Reload() override;

    void Start() { CreateRenderers(); }
    void LateUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    static bool IsWhole(const Wheel& wheel);
    void Show(const Wheel& wheel);
    void Place(const Wheel& wheel, Vector3 position, float spin);

    List<Wheel> wheelBlurRenderers;
};
