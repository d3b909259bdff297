/*
 * Switches a screen's elements, components and raycasters on and off together with the screen.
 * FirstInit has to run first, because it fills the raycaster cache that EnableElements reads and
 * DisableElements writes. ShowAnew runs these two halves back to back, without the base class's
 * own enable and disable steps. The register helper fills the lists that the managers walk.
 */
#include "ui/framework/core/view_manager_base.h"

#include "engine/ui/canvas.h"
#include "engine/ui/views/view.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/pop_ups/pop_up_base.h"

DESCRIBE(ViewManagerBase) {
    FIELD(parentPopUp).MayBeEmpty();
    FIELD(dontSendAnalyticEvent);
    FIELD(dontEffectByPopups);
    FIELD(uiElements);
    FIELD(subRaycasters);
}
DESCRIBE(ViewManagerIuPdate) { FIELD(uiUpdateElements); }
DESCRIBE(TopRightNavigationViewManager) {}

Ref<View> ViewManagerBase::UIView() const { return Get<View>(); }

void ViewManagerBase::LogView() const {
    const auto analytics = AnalyticsManager::Instance();
    if (!analytics || dontSendAnalyticEvent) return;
    // Main Menu and Home are logged as "Main Menu_Home". A View must stand beside the manager
    // unless the event is switched off.
    const UiName& id = UIView()->id;
    analytics->LogView(id.category + "_" + id.name);
}

void ViewManagerBase::FirstInit() {
    UIManagerBase::FirstInit();
    subRaycastersCache.clear();
    for (const auto& raycaster : subRaycasters) subRaycastersCache.push_back(raycaster->IsEnabled());
}

void ViewManagerBase::OnEnableInit() {
    UIManagerBase::OnEnableInit();
    EnableElements();
}

void ViewManagerBase::EnableElements() {
    // Gives back the state each raycaster had before, so one that was off by its own choice stays
    // off.
    for (size_t i = 0; i < subRaycasters.size(); ++i) subRaycasters[i]->SetEnabled(subRaycastersCache[i]);
    for (const auto& component : viewComponentDatas)
        if (!component->Disabled) component->OnEnableInit();
    CallEach(uiElements, &ElementBase::OnEnableInit);
}

void ViewManagerBase::OnDisableInit() {
    UIManagerBase::OnDisableInit();
    DisableElements();
}

void ViewManagerBase::DisableElements() {
    DisableComponents();
    CallEach(uiElements, &ElementBase::OnDisableInit);
    for (size_t i = 0; i < subRaycastersCache.size(); ++i) {
        // Read before it is overwritten: two disables in a row would store false for a raycaster
        // that had been on.
        subRaycastersCache[i] = subRaycasters[i]->IsEnabled();
        subRaycasters[i]->SetEnabled(false);
    }
}

void ViewManagerBase::ShowAnew() {
    DisableElements();
    OnBeforeComponentOnEnable();
    EnableElements();
}

void ViewManagerBase::OnDestroyInit() {
    UIManagerBase::OnDestroyInit();
    CallEach(uiElements, &ElementBase::OnDestroyInit);
}

void ViewManagerIuPdate::FirstInit() {
    ViewManagerBase::FirstInit();
    uiUpdateElements_internal.clear();
    // The cast is made once here, not in each frame. An element registered after this is not
    // updated until FirstInit runs again.
    for (const auto& element : uiUpdateElements) uiUpdateElements_internal.push_back(element.As<IUpdateInit>());
}

void ViewManagerIuPdate::UpdateInit(float deltaTime) {
    for (const auto& element : uiUpdateElements_internal)
        if (element) element->UpdateInit(deltaTime);
}

void UIViewManagerRegisterHelper::Register(const Ref<ElementBase>& element) {
    if (const auto manager = element->GetInParents<ViewManagerBase>(true)) manager->uiElements.push_back(element);
}

void UIViewManagerRegisterHelper::RegisterWithUpdate(const Ref<ElementBase>& element) {
    // Only the nearest manager counts: if it is no ViewManagerIuPdate, nothing is added and the
    // search goes no higher.
    if (const auto manager = element->GetInParents<ViewManagerBase>(true).As<ViewManagerIuPdate>())
        manager->uiUpdateElements.push_back(element);
}
