#include "engine/members/describe.h"
#include "engine/render/camera.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_components.h"

// For a window at the left edge: the middle of the scene, and so the player's car, moves into the part that stays free.
class SceneBesidePopUp : public RequestingComponent<PopUpComponent> {
public:
    float shift = 0.25f;  // of the screen's width

private:
    void Request(bool on) override {
        if (!on) return subscriptions.Clear();
        subscriptions.Add(Camera::OnBeforeRender, Bind<&SceneBesidePopUp::Shift>(this));
        subscriptions.Add(Camera::OnAfterRender, Bind<&SceneBesidePopUp::PutBack>(this));
    }
    void Shift(Camera& camera) {
        if (Camera::Main() == &camera)
            camera.ownProjection = Matrix::Place({2 * shift, 0, 0}, {}, Vector3::One()) * camera.Projection();
    }
    void PutBack(Camera& camera) {
        if (Camera::Main() == &camera) camera.ownProjection.reset();
    }

    Subscriptions subscriptions{this};
};
DESCRIBE(SceneBesidePopUp) { FIELD(shift); }
