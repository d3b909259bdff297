#include "engine/ui/views/pop_up.h"

#include "engine/assets/asset.h"
#include "engine/objects/scene.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"

DESCRIBE_ENUM(PopUpAnimation, Undefined, Show, Hide, Loop, Punch, State);

DESCRIBE(PopUp) {
    FIELD(popUpName);
    FIELD(canvasName);
    FIELD(overlay).MayBeEmpty();
    FIELD(destroyAfterHide);
    FIELD(blockBackButton);
    FIELD(hideOnBackButton);
    FIELD(hideOnOverlayClick);
    FIELD(hideOnContainerClick);
    FIELD(hideOnClickAnywhere);
    FIELD(labels);
    FIELD(buttons);
    Operation("Close", &PopUp::Close);
}

namespace {

constexpr int kSortingOrder = 100;  // above the screens of all scenes

Transform* CanvasNamed(const std::string& name) {
    if (Ref<SceneObject> there = Scenes::FindObject(name); there && there->Get<Canvas>()) return there->transform;
    Ref<RectTransform> made = RectTransform::Make(name, nullptr);
    Scenes::KeepAcrossScenes(*made->object);
    made->object->Add<Canvas>()->sortingOrder = kSortingOrder;
    return made.Get();
}

}  // namespace

Event<PopUp&, PopUpAnimation> PopUp::OnMessage;

void PopUp::Hide(bool atOnce, bool byQueue) {
    hiddenByQueue = IsShown() ? byQueue : hiddenByQueue && byQueue;
    ViewBase::Hide(atOnce);
}

void PopUp::OnPointerClick(PointerEvent& event) {
    const bool inside = container && event.hit && event.hit->transform->IsChildOf(container.Get());
    if (hideOnClickAnywhere || (inside ? hideOnContainerClick : hideOnOverlayClick)) Hide();
}

void PopUp::Tell(bool shows) {
    if (shows) focusBefore = Focus::Current();
    OnMessage(*this, shows ? PopUpAnimation::Show : PopUpAnimation::Hide);
}

void PopUp::Gone() {
    if (Focus::IsShown() && focusBefore) Focus::Set(focusBefore);
    if (destroyAfterHide) Destroy(object);
}

Ref<PopUp> PopUps::Template(const std::string& name) { return Assets::Load<PopUp>(name); }

Ref<PopUp> PopUps::Make(const Ref<PopUp>& original, std::string name) {
    Ref<PopUp> made = Clone(original, CanvasNamed(original->canvasName));
    made->popUpName = std::move(name);
    return made;
}

Ref<PopUp> PopUps::Show(const std::string& name) {
    Ref<PopUp> original = Template(name);
    if (!original) throw std::invalid_argument("there is no pop-up \"" + name + "\"");
    Ref<PopUp> made = Make(original, name);
    made->Show();
    return made;
}

List<Ref<PopUp>> PopUps::Visible() { return ViewBase::Present<PopUp>(); }
