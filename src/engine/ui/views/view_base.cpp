#include "engine/ui/views/view_base.h"

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/objects/scene.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/focus.h"
#include "engine/ui/views/interface_sound.h"

DESCRIBE_ENUM(Visibility, Visible, NotVisible, Hiding, Showing);

DESCRIBE(ViewAnimation) {
    FIELD(seconds);
    FIELD(delay);
    FIELD(ease);
    FIELD(alpha);
    FIELD(scale);
    FIELD(offset);
}
DESCRIBE(ViewBase) {
    FIELD(showing);
    FIELD(hiding);
    FIELD(container).MayBeEmpty();
    FIELD(showSound);
    FIELD(hideSound);
    Operation("Show", &ViewBase::Show);
}

// ./play --preview NAME also shows views and pop-ups.
static const AtStart preview(StartMoment::AfterFirstScene, [] {
    if (Program::GetOptions().preview.empty()) return;
    if (const Ref<ViewBase> view = Scenes::FindFirst<ViewBase>(true)) view->Show();
});

std::vector<Ref<ViewBase>>& ViewBase::Present() {
    static auto& present = *new std::vector<Ref<ViewBase>>;
    return present;
}

void ViewBase::Prepare() {
    if (canvas) return;
    canvas = object->GetOrAdd<Canvas>();
    raycaster = object->GetOrAdd<Raycaster>();
    group = object->GetOrAdd<CanvasGroup>();
    SetSeen(false);
}

void ViewBase::OnDisable() { Hide(true); }

// --- coming and going ---

void ViewBase::Show(bool atOnce) {
    if (IsShown()) {
        if (atOnce && visibility == Visibility::Showing) moving->Complete();
        return;
    }
    Prepare();
    if (!object->IsActiveSelf()) object->SetActive(true);
    if (visibility == Visibility::NotVisible) {
        SetPose(Pose::Away(showing));
        Present().emplace_back(this);
    }
    visibility = Visibility::Showing;
    covered = false;
    SetSeen(true);
    group->SetInteractable(true);
    if (!atOnce) InterfaceSounds::Play(showSound);
    const int change = ++changes;
    Tell(true);
    if (change == changes) Move(showing, {}, atOnce, &ViewBase::EndShow);
}

void ViewBase::WhileAtRest(const std::function<void()>& measure) {
    const Pose moving = pose;
    SetPose({});
    measure();
    SetPose(moving);
}

void ViewBase::EndShow() {
    visibility = Visibility::Visible;
    Focus::Renew();
    OnShowFinished();
}

void ViewBase::Hide(bool atOnce) {
    if (visibility == Visibility::NotVisible) return;
    if (visibility == Visibility::Hiding) {
        if (atOnce && moving) moving->Complete();
        return;
    }
    visibility = Visibility::Hiding;
    if (Covers()) group->SetInteractable(false);
    else raycaster->SetEnabled(false);
    if (!covered && !atOnce) InterfaceSounds::Play(hideSound);
    const int change = ++changes;
    OnHideStart();
    if (change == changes) Tell(false);
    if (change == changes) Move(hiding, Pose::Away(hiding), atOnce || covered, &ViewBase::EndHide);
}

void ViewBase::EndHide() {
    visibility = Visibility::NotVisible;
    SetSeen(false);
    SetPose({});
    std::erase(Present(), this);
    OnHideFinished();
    if (visibility == Visibility::NotVisible) Gone();
    Focus::Renew();
}

void ViewBase::PlayHideAnimation() {
    if (!IsShown() || covered) return;
    covered = true;
    ++changes;
    Move(hiding, Pose::Away(hiding), false, &ViewBase::Cover);
    if (visibility == Visibility::Showing) EndShow();
}

void ViewBase::PlayShowAnimation() {
    if (!IsShown() || !covered) return;
    covered = false;
    SetSeen(true);
    Move(showing, {}, false, nullptr);
}

// --- the look ---

void ViewBase::SetSeen(bool on) {
    canvas->SetEnabled(on);
    raycaster->SetEnabled(on);
}

void ViewBase::SetPose(const Pose& next) {
    RectTransform& part = Container();
    const Pose before = std::exchange(pose, next);
    if (before.offset == Vector2{}) rest = part.AnchoredPosition();
    if (before.scale == 1) restScale = part.LocalScale();
    if (next.offset != before.offset) part.SetAnchoredPosition(rest + next.offset);
    if (next.scale != before.scale) part.SetLocalScale(restScale * next.scale);
    group->SetAlpha(next.alpha);
}

void ViewBase::Move(const ViewAnimation& by, const Pose& to, bool atOnce, void (ViewBase::*then)()) {
    if (moving) moving->Kill();
    moving = nullptr;
    if (atOnce || by.seconds + by.delay <= 0) {
        SetPose(to);
        if (then) (this->*then)();
        return;
    }
    auto between = [this, from = pose, to](float part) {
        SetPose({Lerp(from.alpha, to.alpha, part), from.scale + (to.scale - from.scale) * part,
                 from.offset + (to.offset - from.offset) * part});
    };
    moving = TweenValue<float>(0, 1, by.seconds, between)->SetEase(by.ease)->SetDelay(by.delay)->SetUnscaled()->SetTarget(this);
    if (then) moving->OnComplete += [this, then] { (this->*then)(); };
}
