#include "engine/scripted_player/hands.h"

#include "engine/input/device.h"
#include "engine/ui/focus.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "engine/ui/slider.h"

namespace {

struct Arrow {
    Vector2 direction;
    const char *key, *pad;
    std::string Control() const { return Hands::way == Hands::Way::Keys ? key : pad; }
};
constexpr Arrow kArrows[] = {{{0, 1}, "<Keyboard>/upArrow", "<Gamepad>/dpad/up"},
                             {{0, -1}, "<Keyboard>/downArrow", "<Gamepad>/dpad/down"},
                             {{-1, 0}, "<Keyboard>/leftArrow", "<Gamepad>/dpad/left"},
                             {{1, 0}, "<Keyboard>/rightArrow", "<Gamepad>/dpad/right"}};

// The first arrow of the shortest way; null when there is no way.
const Arrow* ArrowTowards(const Selectable& from, const Selectable& to) {
    std::deque<std::pair<const Selectable*, const Arrow*>> waiting{{&from, nullptr}};
    std::set<const Selectable*> seen{&from};
    for (; !waiting.empty(); waiting.pop_front()) {
        const auto [at, first] = waiting.front();
        if (at == &to) return first;
        for (const Arrow& arrow : kArrows) {
            if (arrow.direction.x != 0 && dynamic_cast<const Slider*>(at)) continue;  // that would move its handle
            const Selectable* next = Focus::Next(*at, arrow.direction);
            if (next && seen.insert(next).second) waiting.emplace_back(next, first ? first : &arrow);
        }
    }
    return nullptr;
}

Routine ApproachByFocus(Ref<Selectable> control, bool& pressed) {
    const Ref<Selectable> focused = Focus::Current();
    if (!focused || !Focus::IsUncovered(*focused)) {
        co_await Hands::Tap(kArrows[0].Control());  // brings the focus up
    } else if (focused == control) {
        pressed = true;
        co_await Hands::Tap(Hands::way == Hands::Way::Keys ? "<Keyboard>/enter" : "<Gamepad>/buttonSouth");
    } else if (const Arrow* arrow = ArrowTowards(*focused, *control)) {
        co_await Hands::Tap(arrow->Control());
    }
}

Routine ApproachByMouse(Ref<Selectable> control, bool& pressed) {
    const Vector2 middle = Focus::MiddleOf(control->Place());
    const Ref<ScrollView> view = control->GetInParents<ScrollView>();
    if (view && !view->Viewport().ContainsScreen(middle)) {
        const Vector2 window = Focus::MiddleOf(view->Viewport()), way = middle - window;
        const bool onwards = view->vertical ? way.y < 0 : way.x > 0;
        Hands::Move("<Mouse>/position", {window.x, window.y, 0});
        Hands::Move("<Mouse>/scroll", {0, onwards ? -1.f : 1.f, 0});
        co_await RealSeconds(0.1);
        co_return;
    }
    co_await NextFrame();
    if (!control || Distance(middle, Focus::MiddleOf(control->Place())) > 1) co_return;  // it still moves
    pressed = true;
    co_await Hands::ClickAt(middle);
}

}  // namespace

void Hands::Move(std::string_view control, Vector3 value) {
    if (!InputDevices::Move(control, value)) throw std::invalid_argument("no device has the control \"" + std::string(control) + '"');
}

Routine Hands::Tap(std::string control, float seconds) {
    Move(control, {1, 0, 0});
    co_await NextFrame();
    co_await RealSeconds(seconds);
    Move(control, {});
    co_await NextFrame();
}

Routine Hands::ClickAt(Vector2 pixels) {
    Move("<Mouse>/position", {pixels.x, pixels.y, 0});
    co_await NextFrame();
    co_await Tap("<Mouse>/leftButton");
}

Routine Hands::Approach(Ref<Selectable> control, bool& pressed) {
    return way == Way::Mouse ? ApproachByMouse(control, pressed) : ApproachByFocus(control, pressed);
}
