/*
 * Builds metre cubes with lamps, wakes them and reads their materials back, for tests that need
 * lights but no race. A test gets a car from MakeCar, changes its slots, markers or profile while
 * it is still inactive, then passes it to Woken, which sets the lights going. LayRoad has to come
 * before whatever looks for ground under the car.
 */
#pragma once

#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_glow.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/lights/car_light_profile.h"
#include "support/engine_test.h"

// Boxes with lamps, in place of cars.
class LightBench : public EngineTest {
protected:
    // The values are indices into the cube's material list, so SlotCount has to stay last to give
    // its length.
    enum Slot { Head, Tail, Brake, Left, Right, Siren, SlotCount };

    void SetUp() override {
        EngineTest::SetUp();
        // A new profile for each test lets the test change it without touching the loaded asset.
        profile = New<CarLightProfile_SO>();
        profile->gradientShader = Shader::Needed("Lamp Lit");
        profile->highBeamFlash = Assets::Load<CarLightProfile_SO>("CarLightProfile")->highBeamFlash;
        profile->emergencyLights = Assets::Load<CarLightProfile_SO>("PoliceLightProfile")->emergencyLights;
    }

    // A cube of a metre with two headlights. Its lights are not initialised yet.
    Ref<CarLightController> MakeCar(Vector3 at = {}) {
        // The object starts inactive so that no component wakes before it is set up.
        const Ref<SceneObject> car = SceneObject::Make("Car", nullptr, false);
        car->transform->SetPosition(at);
        car->Add<MeshFilter>()->SetSharedMesh(Assets::Load<Mesh>("BoxMesh"));
        const Ref<MeshRenderer> body = car->Add<MeshRenderer>();
        body->SetSharedMaterials(List<Ref<Material>>(SlotCount, Assets::Load<Material>("M_Trim")));
        const Ref<CarLightController> lights = car->Add<CarLightController>();
        car->Add<CarComponentController>()->RegisterComponent(lights);
        lights->profile = profile;
        lights->headlightSlots = {{body, Head}};
        lights->tailLightSlots = {{body, Tail}};
        lights->brakeLightSlots = {{body, Brake}};
        lights->leftSignalSlots = {{body, Left}};
        lights->rightSignalSlots = {{body, Right}};
        lights->sirenSlots = {{body, Siren}};
        lights->sirenZones = {{{}, Vector3::One()}};

        const Ref<SceneObject> glows = SceneObject::Make("Glows", car->transform);
        glows->Add<MeshFilter>();
        glows->Add<MeshRenderer>()->SetSharedMaterials({Assets::Load<Material>("M_CarGlow")});
        glows->Add<CarLightGlowRenderer>()->Configure(glows->Get<MeshRenderer>(), lights, CarLightGlowRenderer::CarClass::AI);
        for (const float x : {-0.4f, 0.4f})
            SceneObject::Make("Head", glows->transform)->Add<CarLightGlow>()->transform->SetLocalPosition({x, 0, 0.5f});
        return lights;
    }
    static Ref<CarLightController> Woken(const Ref<CarLightController>& lights) {
        lights->object->SetActive(true);
        return lights;
    }
    static Ref<Material> Lamp(const Ref<CarLightController>& lights, Slot slot) {
        return lights->Get<Renderer>()->SharedMaterial(slot);
    }
    static void LayRoad(float height) {
        const Ref<SceneObject> road = SceneObject::Make("Road");
        road->layer = LayerNamed("Road");
        // The box is 1 m thick, so its centre goes half a metre below the wanted surface: a height
        // of -0.3 puts the centre at -0.8 and the top at -0.3.
        road->transform->SetPosition({0, height - 0.5f, 0});
        road->Add<BoxCollider>()->SetSize({60, 1, 60});
        // Without this, physics queries made before the next step could miss the road where it was
        // just put.
        Physics::SyncTransforms();
    }
    static Vector4 Global(const char* id) { return ShaderGlobals::Values().Find(id)->number; }

    Ref<CarLightProfile_SO> profile;
};
