/*
 * Holds small components that need little more than their own enabling. The version text follows
 * the language, the platform handler switches lists of objects on Awake or on request, and the
 * checkerboard slides to its place each time it is enabled. Its tween is built in FirstInit, which
 * must therefore come before DoAnimation.
 */
#include "ui/framework/displays/small_displays.h"

#include "engine/services/device.h"
#include "engine/text/translations.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/label.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE(AppVersionText) {}
DESCRIBE(PlatformSceneObjectActivateData) {
    FIELD(SceneObjectsToActivate);
    FIELD(SceneObjectsToDeActivate);
}
DESCRIBE(PlatformUIObjectHandler) {
    FIELD(isManualInit);
    FIELD(AndroidSceneObjects);
    FIELD(iOSSceneObjects);
    FIELD(StandaloneSceneObjects);
}
DESCRIBE(PlatformUICanvasHandler) {}
DESCRIBE(PurpleCheckerboardAnimation) {
    FIELD(animateXAxis);
    FIELD(rectTransform);
    Operation("DoAnimation", &Self::DoAnimation);
}

void AppVersionText::OnEnable() {
    Refresh();
    subscriptions.Add(Translations::OnLanguageChanged, Bind<&AppVersionText::Refresh>(this));
}

void AppVersionText::OnDisable() { subscriptions.Clear(); }

void AppVersionText::Refresh() {
    Get<Label>()->SetText(LocalizationHelper::GetTranslation(Term) + " " + Device::Get().ApplicationVersion());
}

void PlatformUIObjectHandler::Awake() {
    if (!isManualInit) Handle();
}

void PlatformUIObjectHandler::Handle() {
    for (const auto& each : AndroidSceneObjects.SceneObjectsToActivate) each->SetActive(true);
    // Runs second, so an object in both lists ends up inactive.
    for (const auto& each : AndroidSceneObjects.SceneObjectsToDeActivate) each->SetActive(false);
}

void PurpleCheckerboardAnimation::FirstInit() {
    ElementBase::FirstInit();
    // Taken once, before any movement. Read at each start, it could catch the pattern halfway and
    // make it drift.
    const Vector2 rest = rectTransform->AnchoredPosition();
    const Vector2 away = animateXAxis ? Vector2{30, 0} : Vector2{0, 70};
    const auto place = [rect = rectTransform](Vector2 at) { rect->SetAnchoredPosition(at); };
    // Runs from the offset to the resting place: with the x axis and a rest of (100, 50), from
    // (130, 50) back to (100, 50).
    tween = TweenValue<Vector2>(rest + away, rest, animateXAxis ? 1 : 2, place)->SetReusable()->SetTarget(rectTransform);
}

void PurpleCheckerboardAnimation::OnEnableInit() {
    ElementBase::OnEnableInit();
    DoAnimation();
}

void PurpleCheckerboardAnimation::DoAnimation() { tween->Restart(); }

void PurpleCheckerboardAnimation::OnDestroyInit() {
    ElementBase::OnDestroyInit();
    // Empty if FirstInit never ran.
    if (tween) tween->Kill();
}
