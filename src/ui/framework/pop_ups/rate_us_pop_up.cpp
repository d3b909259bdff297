#include "ui/framework/pop_ups/rate_us_pop_up.h"

#include "app/consent/consent_manager.h"
#include "engine/services/device.h"
#include "engine/ui/label.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/view.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/sounds/audio_player_ui.h"

using Quenbrel::Managers::ConsentManager;

DESCRIBE(RateUs_BaseView) {
    Operation("OnPositiveButtonClick", &Self::OnPositiveButtonClick);
    Operation("OnNegativeButtonClick", &Self::OnNegativeButtonClick);
}
DESCRIBE(RateUs_EnjoyingView) {}
DESCRIBE(RateUs_RateUsView) { FIELD(text); }
DESCRIBE(RateUs_TellUsView) {}
DESCRIBE(RateUsPopup) {
    FIELD(enjoyingView);
    FIELD(rateUsView);
    FIELD(tellUsView);
}

namespace {
std::string FeedbackPageURL() { return ConsentManager::GetSupportURL(ConsentManager::SupportCategory::Feedback); }
}  // namespace

void RateUs_BaseView::Show(std::function<void()> onPositive, std::function<void()> onNegative) {
    _onPositiveAction = std::move(onPositive);
    _onNegativeAction = std::move(onNegative);
    UIView()->Show();
}

void RateUs_BaseView::OnPositiveButtonClick() { Answer(_onPositiveAction); }
void RateUs_BaseView::OnNegativeButtonClick() { Answer(_onNegativeAction); }

void RateUs_BaseView::Answer(const std::function<void()>& action) {
    AudioPlayerUI_SO::Instance()->PlayButtonClick02();
    UIView()->Hide();
    if (action) action();
}

void RateUs_RateUsView::OnEnableInit() {
    RateUs_BaseView::OnEnableInit();
    text->SetText(LocalizationHelper::GetTranslation("RATE_GAME_MESSAGE"));
}

void RateUs_RateUsView::OnPositiveButtonClick() {
    RateUs_BaseView::OnPositiveButtonClick();
    Device::Get().OpenAddress(ConsentManager::GamePageURL());
}

void RateUs_TellUsView::OnPositiveButtonClick() {
    RateUs_BaseView::OnPositiveButtonClick();
    Device::Get().OpenAddress(FeedbackPageURL());
}

bool RateUsPopup::LeadsSomewhere() { return !ConsentManager::GamePageURL().empty() || !FeedbackPageURL().empty(); }

void RateUsPopup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    if (rateUsView->Enabled || tellUsView->Enabled) return;  // it comes back with its second question
    const auto offer = [](const std::string& page, Ref<RateUs_BaseView> question) -> std::function<void()> {
        if (page.empty()) return BackButton::Execute;
        return [question] { question->Show(BackButton::Execute, BackButton::Execute); };
    };
    enjoyingView->Show(offer(ConsentManager::GamePageURL(), rateUsView), offer(FeedbackPageURL(), tellUsView));
}
