#include "ui/framework/core/view_components.h"

#include "foundation/events/common.h"
#include "foundation/events/managers.h"
#include "ui/framework/core/general_ui_view_manager.h"
#include "ui/framework/effects/background_view_manager.h"

DESCRIBE(QuenbrelUIComponent) { FIELD(Disabled); }
DESCRIBE(BlurryBackgroundView) {}
DESCRIBE(FullscreenUIView) {}
DESCRIBE(OnlyUIView) {}
DESCRIBE(PauseGameEvent) {}
DESCRIBE(DisableViewCanveses) {}

void QuenbrelUIComponent::OnEnableInit() {
    Enabled = true;
    DealWithFirstInit();
}

void QuenbrelUIComponent::DealWithFirstInit() {
    if (isInited) return;
    FirstInit();
    isInited = true;
}

void BlurryBackgroundView::Request(bool on) { BackgroundViewManagerBase::BlurrViewEnabled(on); }
void FullscreenUIView::Request(bool on) { Quenbrel::Managers::EventManager::FullscreenViewEnabled(on); }
void OnlyUIView::Request(bool on) { Quenbrel::Managers::EventManager::OnlyUIViewEnabled(on); }
void PauseGameEvent::Request(bool on) { Quenbrel::Common::EventManager::PauseGame(on); }
void DisableViewCanveses::Request(bool on) { GeneralUIViewManager::HideViewCanveses(on); }
