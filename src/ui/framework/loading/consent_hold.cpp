#include "ui/framework/loading/consent_hold.h"

#include "app/boot/boot_consent_hold.h"
#include "app/boot/reference_manager_global.h"
#include "app/consent/consent_manager.h"
#include "engine/render/screen.h"
#include "engine/time/clock.h"
#include "foundation/scenes/load_timeline.h"
#include "services/analytics/analytics_manager.h"

namespace {
Ref<Quenbrel::Managers::ConsentManager> Consent() {
    const auto managers = ReferenceManager_Global::Instance();
    return managers ? managers->consentManager : nullptr;
}
}  // namespace

bool ConsentHold::IsPending() { return Consent() && Consent()->IsBootConsentPending(); }
bool ConsentHold::HoldsReady() const { return BootConsentHold::HoldReady(IsPending(), uncoveredSeconds); }

bool ConsentHold::HoldsHeavyStep() const {
    const auto isPromptVisible = [] { return Consent()->IsConsentPromptVisible(); };
    return BootConsentHold::HoldHeavyStep(IsPending(), BootConsentHold::PromptSharesMainThread, isPromptVisible,
                                          uncoveredSeconds);
}

Routine ConsentHold::While(bool (ConsentHold::*holds)() const) {
    if (!(this->*holds)()) co_return;
    Freeze();
    for (double clock = Time::Real(); (this->*holds)(); clock = Time::Real()) {
        co_await NextFrame();
        Tick(static_cast<float>(Time::Real() - clock));
    }
    Unfreeze();
    LoadTimeline::Mark(LoadTimeline::Stage::ConsentHeld);
    if (const auto analytics = AnalyticsManager::Instance()) analytics->RememberConsentHold(heldSeconds);
}

void ConsentHold::Tick(float seconds) {
    heldSeconds += seconds;
    uncoveredSeconds = UncoveredTime::Add(uncoveredSeconds, seconds, Consent() && Consent()->IsGameCovered());
}

void ConsentHold::Freeze() {
    sceneFrozen = true;
    timeScaleWas = Time::Scale();
    frameIntervalWas = Screen::Interval();
    Time::SetScale(0);
    Screen::SetInterval(BootConsentHold::HoldRenderFrameInterval);
}

void ConsentHold::Unfreeze() {
    if (!std::exchange(sceneFrozen, false)) return;
    Time::SetScale(timeScaleWas);
    Screen::SetInterval(frameIntervalWas);
}

void ConsentHold::End() {
    if (Consent()) Consent()->EndBootLoadHold();
}
