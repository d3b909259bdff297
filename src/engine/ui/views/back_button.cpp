#include "engine/ui/views/back_button.h"

#include "engine/app/loop.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/pointer_input.h"
#include "engine/ui/views/interface_sound.h"
#include "engine/ui/views/pop_up.h"

namespace {

constexpr double kPause = 0.1;  // seconds between two uses
double lastUse = -kPause;
bool IsPausing() { return Time::UnscaledNow() >= lastUse && Time::UnscaledNow() < lastUse + kPause; }

bool CloseTopmost() {
    List<Ref<PopUp>> popUps = PopUps::Visible();
    std::erase_if(popUps, [](const Ref<PopUp>& popUp) { return !popUp->IsShown(); });
    if (popUps.empty() || !popUps.back()->hideOnBackButton) return false;
    popUps.back()->Hide();
    return true;
}

// The device's own sounds like the one on the screen that it stands for.
void SoundLikeTheOneOnTheScreen() {
    for (const Selectable* control : Selectable::Enabled())
        if (const auto* button = dynamic_cast<const Button*>(control);
            button && button->id.name == BackButton::kName && Focus::IsUncovered(*button))
            return InterfaceSounds::Play(button->sound);
}

void Press(const ButtonMessage& message) {
    if (IsPausing()) return;
    lastUse = Time::UnscaledNow();
    if (CloseTopmost() || BackButton::disabledByPopUpManager) return;
    if (UiInput::Now().cancel) SoundLikeTheOneOnTheScreen();
    ButtonMessage::OnSent(message);
}

// After the focused control, which may keep it to itself.
const Loop::Part part(
    Phase::Input,
    [] {
        if (UiInput::Now().cancel) BackButton::Execute();
    },
    102);

}  // namespace

Event<const ButtonMessage&> ButtonMessage::OnSent;

void ButtonMessage::Send(const ButtonMessage& message) {
    if (message.id.name == BackButton::kName) Press(message);
    else if (!message.id.Empty()) OnSent(message);
}

bool BackButton::CanExecute() { return !disabledByPopUpManager && !IsPausing(); }
void BackButton::Execute() { Press({{"", std::string(kName)}, nullptr}); }
