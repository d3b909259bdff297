/*
 * Passes the enable, disable and frame calls of an owner on to listed elements, in list order, and
 * switches an animator on and off with its screen.
 */
#include "ui/framework/core/element_base.h"

DESCRIBE(ElementBase) {}
DESCRIBE(ElementBaseUpdate) {}
DESCRIBE(ElementBaseHolder) {
    FIELD(elementBases);
    FIELD(elementBaseUpdates);
}
DESCRIBE(PanelElementBase) {}
DESCRIBE(AnimatorEnabler) { FIELD(animator); }

void ElementBaseHolder::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    for (const auto& element : elementBases) element->OnEnableInit();
}

void ElementBaseHolder::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    for (const auto& element : elementBases) element->OnDisableInit();
}

void ElementBaseHolder::UpdateInit(float deltaTime) {
    // This list gets frame calls only; an element that also needs enabling must stand in
    // elementBases too.
    for (const auto& element : elementBaseUpdates) element->UpdateInit(deltaTime);
}

void AnimatorEnabler::OnEnableInit() {
    ElementBase::OnEnableInit();
    animator->SetEnabled(true);
}

void AnimatorEnabler::OnDisableInit() {
    ElementBase::OnDisableInit();
    animator->SetEnabled(false);
}
