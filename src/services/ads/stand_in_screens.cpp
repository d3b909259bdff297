// What the local stand-in for the service of the adverts puts before the player. Both lie outside the queue of pop-ups, as a
// real service's screens would.
#include "engine/services/ad_mediation.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/helpers/localization_helper.h"

namespace {

class StandInScreens : public AdScreens {
public:
    // Gives the task of a completion that the form's handlers settle later: true for button 0,
    // false for button 1. The handlers hold copies, as this method has returned by the time of a
    // click.
    Task<bool> AskConsent() override {
        const Ref<PopUp> form = PopUps::Show("ConsentForm");
        Completion<bool> answer;
        for (const bool agrees : {true, false})
            form->buttons[agrees ? 0 : 1]->OnClick += [form, answer, agrees]() mutable {
                // Answered before Hide, whose end runs the handler below that fails the task.
                answer.Complete(agrees);
                form->Hide();
            };
        form->OnHideFinished += [answer]() mutable { answer.Fail(ServiceError("the form was closed without an answer")); };
        return answer.GetTask();
    }

    Task<bool> ShowAdvert(double seconds, bool rewards) override {
        const Ref<PopUp> panel = PopUps::Show("StandInAdvert");
        double left = seconds;
        // Ends when the time is up or when the panel is closed or gone.
        for (; left > 0 && panel && panel->IsShown(); left -= Time::UnscaledDelta()) {
            // Rounded up, so 2.3 seconds left reads 3 and the player never sees 0.
            const std::string count = std::to_string(static_cast<int>(std::ceil(left)));
            panel->labels[0]->SetText(
                LocalizationHelper::GetTranslation(rewards ? "ADVERT/REWARD_IN" : "ADVERT/ENDS_IN", {{"SECONDS", count}}));
            co_await NextFrame();
        }
        if (panel) panel->Hide();
        // True only if the countdown ran out; closing the panel early leaves time over and gives
        // false.
        co_return left <= 0;
    }
};
const AdScreens::Default<StandInScreens> standInScreens;

}  // namespace
