/*
 * Spawns a car, points a camera at it and draws the result into a texture shown by a Picture. Init
 * must supply the car and the picture before OnEnableInit, which makes the texture and starts the
 * spawning. OnCarSpawned then places the car and aims the virtual camera, while UpdateInit takes
 * the pictures at a limited rate. OnDisableInit undoes all of it, so each enabling starts with a
 * new texture and a new spawn.
 */
#include "ui/framework/displays/car_render_texture_renderer.h"

#include "cars/catalogue/car_database.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/assets/content.h"
#include "engine/camera/parts/pan_tilt.h"
#include "engine/camera/virtual_camera.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/ui/picture.h"
#include "foundation/events/car_system.h"

DESCRIBE(CarRenderTextureRenderer) {
    FIELD(width);
    FIELD(height);
    FIELD(targetFrameRate);
    FIELD(initialHorizontalAngle);
    Field("camera", &Self::_camera);
    FIELD(carSpawnTransform);
    FIELD(virtualCamera);
}

void CarRenderTextureRenderer::Init(Ref<CarDatabase_SO> car, Ref<Picture> image) {
    _carDatabase = std::move(car);
    _image = std::move(image);
}

void CarRenderTextureRenderer::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnCustomizationApplied,
                      Bind<&CarRenderTextureRenderer::OnCustomizationApplied>(this));
    _renderTexture = New<RenderTarget>(width, height);
    _image->SetTexture(_renderTexture);
    _camera->target = _renderTexture;
    // A disabled camera draws only when UpdateInit calls Render, which is what lets
    // targetFrameRate hold.
    _camera->SetEnabled(false);
    nextRenderTime = 0;
    carInstantiateHelper = New<CarInstantiateHelper>(_carDatabase, CarPlayerType::PLAYER, carSpawnTransform.Get(),
                                                     Bind<&CarRenderTextureRenderer::OnCarSpawned>(this));
}

void CarRenderTextureRenderer::OnCarSpawned(Ref<SceneObject> car) {
    car->transform->SetParent(carSpawnTransform.Get());
    car->transform->SetLocalPosition({});
    virtualCamera->follow = virtualCamera->lookAt = car->transform;
    virtualCamera->previousStateIsValid = false;
    if (const Ref<PanTilt> orbit = virtualCamera->Get<PanTilt>()) orbit->panAxis.value = initialHorizontalAngle;
    OnCustomizationApplied(car->transform);
    Quenbrel::CarSystem::EventManager::CarSnapshotProgressStarted(car->transform);
}

void CarRenderTextureRenderer::OnCustomizationApplied(Ref<Transform> car) {
    // The event carries whichever car was customized, so others than the one pictured here are
    // passed over.
    if (!car || car != _carDatabase->RuntimeTransform) return;
    const int layer = LayerNamed("SnapshotLayer");
    // The whole car is walked each time, so that parts added by the customization get the camera's
    // layer too.
    for (const Ref<MeshRenderer>& part : car->GetAllInChildren<MeshRenderer>(true)) part->object->layer = layer;
}

void CarRenderTextureRenderer::UpdateInit(float) {
    if (!_renderTexture || Time::UnscaledNow() < nextRenderTime) return;
    // At 30 the next picture is due 1/30 s, about 33 ms, from now. Counting from now means a slow
    // frame is not made up for by extra pictures.
    if (targetFrameRate > 0) nextRenderTime = Time::UnscaledNow() + 1.0 / targetFrameRate;
    _camera->Render();
}

void CarRenderTextureRenderer::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    subscriptions.Clear();
    _camera->target = _renderTexture = nullptr;
    if (_image) _image->SetSprite(nullptr);
    // The field is emptied before the release, so the same helper can't be released twice.
    if (const auto spawned = std::exchange(carInstantiateHelper, nullptr)) spawned->ReleaseInstance();
}
