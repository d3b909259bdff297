// The steps that look at the screen and work the controls.
#include "engine/objects/scene.h"
#include "engine/platform/window.h"
#include "engine/scripted_player/eyes.h"
#include "engine/scripted_player/hands.h"
#include "engine/scripted_player/script.h"
#include "engine/ui/focus.h"
#include "engine/ui/selectable.h"

namespace {

constexpr float kBetweenClicks = 0.2f;  // s; buttons take no second click at once

template <bool (*holds)(std::string_view)>
Routine WaitUntil(ScriptStep& step) {
    while (!holds(step.Text())) co_await NextFrame();
}
bool IsScene(std::string_view name) { return Scenes::Active() && Scenes::Active()->name == name; }
bool IsGone(std::string_view name) { return !Eyes::SeesAnyOf(name); }

// The control that the step names, if a player could press it now.
Ref<Selectable> Pressable(ScriptStep& step, std::string_view name) {
    int skipped = step.json.Get("index", 0);
    step.obstacle = "there is no such control on the screen";
    for (const Ref<Selectable>& control : Eyes::Controls(name)) {
        if (!control->IsInteractable()) step.obstacle = "the control is dead";
        else if (!Focus::IsUncovered(*control)) step.obstacle = "the control is covered";
        else if (skipped-- == 0) return control;
    }
    return {};
}

Routine Click(ScriptStep& step) {
    for (bool pressed = false; !pressed; co_await NextFrame()) {
        const Ref<Selectable> control = Pressable(step, step.Text());
        if (!control) continue;
        step.obstacle = "there is no way to the control";
        co_await Hands::Approach(control, pressed);
    }
    step.deadline = INFINITY;
    co_await RealSeconds(kBetweenClicks);
}

// For ways on which anything may come: rewards, offers, a boss's words.
Routine GoThrough(ScriptStep& step) {
    const auto arrived = [&step, goal = step.json["to"].AsText()] { return Pressable(step, goal); };
    for (; !arrived(); co_await RealSeconds(kBetweenClicks))
        for (const Json& name : step.Value().Items())
            if (const Ref<Selectable> control = Pressable(step, name.AsText())) {
                bool pressed = false;
                co_await Hands::Approach(control, pressed);
                break;
            }
}

Routine ChooseWay(ScriptStep& step) {
    static const std::map<std::string, Hands::Way> ways{{"mouse", Hands::Way::Mouse}, {"keys", Hands::Way::Keys}, {"pad", Hands::Way::Pad}};
    if (!ways.contains(step.Text())) throw std::invalid_argument("\"by\" is mouse, keys or pad");
    Hands::way = ways.at(step.Text());
    co_return;
}

Routine Press(ScriptStep& step) {
    const float seconds = step.json.Get("for", 0.f);
    step.deadline += seconds;
    co_await Hands::Tap(step.Text(), seconds);
}

Routine GoBack(ScriptStep& step) {
    for (int i = 0; i < step.Value().AsInteger(); ++i) {
        co_await Hands::Tap(Hands::way == Hands::Way::Pad ? "<Gamepad>/buttonEast" : "<Keyboard>/escape");
        co_await RealSeconds(2 * kBetweenClicks);
    }
}

Vector3 NumbersOf(const Json& value) {
    if (!value.IsArray()) return {static_cast<float>(value.AsNumber()), 0, 0};
    Vector3 numbers;
    for (size_t i = 0; i < std::min<size_t>(value.Items().size(), 3); ++i) numbers[static_cast<int>(i)] = static_cast<float>(value.Items()[i].AsNumber());
    return numbers;
}

Routine MoveControl(ScriptStep& step) {
    Hands::Move(step.Text(), NumbersOf(step.json["to"]));
    co_await NextFrame();
}

Routine Drag(ScriptStep& step) {
    constexpr int kFrames = 20;
    const Vector3 screen{static_cast<float>(Window::Width()), static_cast<float>(Window::Height()), 0};
    const Vector3 from = NumbersOf(step.Value()) * screen, to = NumbersOf(step.json["to"]) * screen;
    for (int frame = 0; frame <= kFrames; ++frame) {
        Hands::Move("<Mouse>/position", Lerp(from, to, static_cast<float>(frame) / kFrames));
        Hands::Move("<Mouse>/leftButton", {frame < kFrames ? 1.f : 0.f, 0, 0});
        co_await NextFrame();
    }
}

Routine Type(ScriptStep& step) {
    for (const char letter : step.Text()) {
        Hands::Move("<Keyboard>/leftShift", {std::isupper(letter) ? 1.f : 0.f, 0, 0});
        co_await Hands::Tap("<Keyboard>/" + (letter == ' ' ? "space" : std::string(1, static_cast<char>(std::tolower(letter)))));
    }
    Hands::Move("<Keyboard>/leftShift", {});
}

Routine TakePicture(ScriptStep& step) { return Eyes::TakePicture(step.Text()); }

Routine Tell(ScriptStep& step) {
    LogInfo(step.Text() + ": " + Eyes::Describe());
    co_return;
}

const ScriptStep::Kind kinds[] = {{"scene", WaitUntil<IsScene>},
                                  {"view", WaitUntil<Eyes::SeesView>},
                                  {"popUp", WaitUntil<Eyes::SeesPopUp>},
                                  {"gone", WaitUntil<IsGone>},
                                  {"text", WaitUntil<Eyes::SeesText>},
                                  {"click", Click, {"index"}},
                                  {"through", GoThrough, {"to"}},
                                  {"by", ChooseWay},
                                  {"back", GoBack},
                                  {"press", Press, {"for"}},
                                  {"move", MoveControl, {"to"}},
                                  {"drag", Drag, {"to"}},
                                  {"type", Type},
                                  {"picture", TakePicture},
                                  {"tell", Tell}};

}  // namespace
