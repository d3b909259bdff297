#include "race/police/warm_camera.h"

#include "engine/render/camera.h"

void WarmCamera::Begin(const Ref<Camera>& borrowed, Vector3 position, Quaternion rotation, int frames) {
    End();
    camera = borrowed;
    warm = {position, rotation};
    lastFrame = Time::Frame() + frames - 1;
    subscriptions.Add(Camera::OnBeforeRender, Bind<&WarmCamera::OnBeforeRender>(this));
    subscriptions.Add(Camera::OnAfterRender, Bind<&WarmCamera::OnAfterRender>(this));
}

void WarmCamera::End() {
    subscriptions.Clear();
    if (camera) OnAfterRender(*camera);
    camera = nullptr;
}

void WarmCamera::OnBeforeRender(Camera& drawing) {
    if (camera != &drawing || own || Time::Frame() > lastFrame) return;
    own = {drawing.transform->Position(), drawing.transform->Rotation()};
    drawing.transform->SetPose(warm.position, warm.rotation);
}

void WarmCamera::OnAfterRender(Camera& drawing) {
    if (camera != &drawing || !own) return;
    drawing.transform->SetPose(own->position, own->rotation);
    own.reset();
}
