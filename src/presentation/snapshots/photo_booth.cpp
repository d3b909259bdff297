#include "presentation/snapshots/photo_booth.h"

#include "engine/render/material.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"
#include "engine/text/format.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/addressed_load.h"

DESCRIBE(PhotoBooth) {
    FIELD(CarPlacement);
    FIELD(cardResolveMaterial);
    FIELD(lighting);
}

void PhotoBooth::OnEnable() {
    subscriptions.Add(CarHub::OnCarSnapshotProgressStarted, Bind<&PhotoBooth::OnCarSnapshotProgressStarted>(this));
    subscriptions.Add(CarHub::OnCarSnapshotProgressFinished, Bind<&PhotoBooth::OnCarSnapshotProgressFinished>(this));
}

void PhotoBooth::OnCarSnapshotProgressStarted(Ref<Transform> car) {
    lastPosition = car->Position();
    lastRotation = car->Rotation();
    car->SetPose(CarPlacement->Position(), CarPlacement->Rotation());
    lighting->transform->SetParent(car.Get(), false);
    lighting->SetActive(true);
}

void PhotoBooth::OnCarSnapshotProgressFinished(Ref<Transform> car) {
    lighting->SetActive(false);
    lighting->transform->SetParent(transform, false);
    car->SetPose(lastPosition, lastRotation);
}

PhotoBoothLoader::~PhotoBoothLoader() {
    if (instance) Destroy(instance);
}

Routine PhotoBoothLoader::Instantiate() {
    const Ref<AssetLoad> load = AddressedLoadWrapper::LoadAssetAsync<SceneObject>(PhotoBoothAddress);
    co_await *load;
    if (const Ref<SceneObject> set = load->Result<SceneObject>()) instance = Clone(set, BoothPosition, Quaternion());
    load->Release();
    if (instance) co_await NextFrame();
}

Ref<Material> PhotoBoothLoader::ResolveMaterial() const {
    const auto source = instance ? instance->GetInChildren<ICardResolveMaterialSource>() : nullptr;
    return source ? source->CardResolveMaterial() : nullptr;
}

PhotoBoothLoader::Shot PhotoBoothLoader::Shoot(Transform& car, Texture& card, int supersample) const {
    CarCardCapture capture(ResolveMaterial(), supersample);
    CarHub::CarSnapshotProgressStarted(&car);
    try {
        capture.Capture(*car.object, card);
    } catch (...) {
        CarHub::CarSnapshotProgressFinished(&car);
        throw;
    }
    CarHub::CarSnapshotProgressFinished(&car);
    return {capture.LastCaptureMs, capture.LastIsolatedLights};
}

std::string PhotoBoothLoader::Shot::ToText() const {
    return Format("tier={0} ms={1:F1} isolatedLights={2}", Quality::Current().name, milliseconds, isolatedLights);
}

Routine PhotoBoothWarmup::Run(Ref<Transform> car, std::function<void(const std::string&)> sink, std::function<void()> failed) {
    const auto tell = [&](const std::string& what) {
        if (sink) sink("DRAWWARM live booth " + what);
    };
    if (!car || !CarSnapshotHelper::HasSnapshotRig(*car)) {
        tell("skip=noCar");
        co_return;
    }
    const double began = Time::Real();
    PhotoBoothLoader booth;
    co_await booth.Instantiate();
    if (!booth.ResolveMaterial()) {
        if (failed) failed();
        tell(booth.IsLoaded() ? "fail=noResolve" : "fail=load");
        co_return;
    }
    float shot = -1;
    try {
        const Ref<Texture> card = New<Texture>(CarCardCapture::Width, CarCardCapture::Height);
        shot = booth.Shoot(*car, *card, CarCardCapture::GameOverSupersample).milliseconds;
    } catch (const std::exception& error) {
        LogError(error.what());
        if (failed) failed();
    }
    tell(Format("shotMs={0:F1} ms={1:F1}", shot, (Time::Real() - began) * 1000));
}
