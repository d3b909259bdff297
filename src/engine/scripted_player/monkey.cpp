// The step "monkey": so many random clicks, keys and pad moves.
#include <random>

#include "engine/platform/window.h"
#include "engine/scripted_player/eyes.h"
#include "engine/scripted_player/hands.h"
#include "engine/scripted_player/script.h"
#include "engine/time/clock.h"
#include "engine/ui/focus.h"
#include "engine/ui/selectable.h"

namespace {

constexpr double kLongestStay = 600;  // s on one screen; after that it is taken for one that cannot be left

constexpr const char* kMonkeyKeys[] = {
    "<Keyboard>/upArrow", "<Keyboard>/downArrow", "<Keyboard>/leftArrow", "<Keyboard>/rightArrow", "<Keyboard>/enter",
    "<Keyboard>/escape",  "<Keyboard>/space",     "<Keyboard>/leftShift", "<Keyboard>/c",          "<Keyboard>/r",
    "<Keyboard>/b",       "<Keyboard>/k",         "<Keyboard>/z",         "<Gamepad>/buttonSouth", "<Gamepad>/buttonEast",
    "<Gamepad>/start",    "<Gamepad>/dpad/up",    "<Gamepad>/dpad/down",  "<Gamepad>/dpad/left",   "<Gamepad>/dpad/right"};

// It has chance of its own: the game's stays as it would be under a person's hands.
class Monkey {
public:
    explicit Monkey(const ScriptStep& step) : chance(static_cast<unsigned>(step.json.Get("seed", 1))) {
        if (const Json* names = step.json.Find("spare"))
            for (const Json& name : names->Items()) spared.push_back(name.AsText());
    }

    Routine Act() {
        const float what = Share();
        if (what < 0.4f) co_await ClickControl();
        else if (what < 0.5f) co_await ClickAnywhere();
        else if (what < 0.85f) co_await TapKey();
        else if (what < 0.9f) Hands::Move("<Mouse>/scroll", {0, Share() * 6 - 3, 0});
        else if (what < 0.95f) Hands::Move("<Gamepad>/rightTrigger", {Share() < 0.8f ? 1.f : 0.f, 0, 0});
        else Hands::Move("<Gamepad>/leftStick", Share() < 0.7f ? Vector3() : Vector3{Share() * 2 - 1, Share() * 2 - 1, 0});
        if (Share() < 0.2f) co_await RealSeconds(Share() * 0.5f);
    }

private:
    float Share() { return static_cast<float>(chance() % 10'000) / 10'000; }

    bool Spares(const std::function<bool(const Selectable&)>& fits) const {
        for (const std::string& name : spared)
            for (const Ref<Selectable>& control : Eyes::Controls(name))
                if (fits(*control)) return true;
        return false;
    }

    Routine ClickAt(Vector2 place) {
        if (!Spares([&](const Selectable& control) { return control.Place().ContainsScreen(place); })) co_await Hands::ClickAt(place);
    }
    Routine ClickControl() {
        const List<Ref<Selectable>> controls = Eyes::ReachableControls();
        if (!controls.empty()) co_await ClickAt(Focus::MiddleOf(controls[chance() % controls.size()]->Place()));
    }
    Routine ClickAnywhere() { return ClickAt({Share() * static_cast<float>(Window::Width()), Share() * static_cast<float>(Window::Height())}); }

    Routine TapKey() {
        const std::string key = kMonkeyKeys[chance() % std::size(kMonkeyKeys)];
        const bool submits = key.ends_with("enter") || key.ends_with("South");
        if (!submits || !Spares([](const Selectable& control) { return Focus::IsUncovered(control); })) co_await Hands::Tap(key);
    }

    std::mt19937 chance;
    std::vector<std::string> spared;  // controls that it leaves alone
};

Routine RunMonkey(ScriptStep& step) {
    Monkey monkey(step);
    step.obstacle = "the monkey cannot leave this screen";
    std::string screen;
    for (int64_t i = 0; i < step.Value().AsInteger(); ++i) {
        if (std::string now = i % 20 == 0 ? Eyes::Describe() : screen; now != screen) {
            screen = std::move(now);
            step.deadline = Time::UnscaledNow() + kLongestStay;
        }
        co_await monkey.Act();
    }
}

const ScriptStep::Kind monkeyStep("monkey", RunMonkey, {"seed", "spare"});

}  // namespace
