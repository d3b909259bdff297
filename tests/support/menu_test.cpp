/*
 * Drives the main menu through what can be seen and clicked in it. Each action ends in Settle, so
 * the next one finds the screens at rest.
 */
#include "support/menu_test.h"

#include "engine/scripted_player/hands.h"
#include "engine/ui/focus.h"
#include "engine/ui/selectable.h"
#include "engine/ui/views/flow_graph.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/common.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/loading/loading_pop_up.h"
#include "ui/framework/navigation/scene_state_controller.h"

void MenuTest::SetUp() {
    RaceTest::SetUp();
    Quenbrel::UI::EventManager::OpenPopUp(PopUpNameStrings::LoadingPopUp, New<LoadingPopupData>("MainMenu"));
    Settle();
    ASSERT_TRUE(Eyes::SeesView("Main Menu/Home")) << Eyes::Describe();
}

// The three frames come first because the wait for the loading pop-up ends at once while none is
// seen.
void MenuTest::Settle() {
    constexpr double kLongestAnimation = 0.6;  // s, with that of what goes first
    RunFrames(3);
    RunUntil([] { return !Eyes::SeesAnyOf(PopUpNameStrings::LoadingPopUp); }, 60);
    RunSeconds(kLongestAnimation);
}

void MenuTest::Click(std::string_view name, int index) {
    List<Ref<Selectable>> controls = Eyes::Controls(name);
    // Covered controls go before the index is applied, so it counts only those that can be
    // reached.
    std::erase_if(controls, [](const Ref<Selectable>& control) { return !Focus::IsUncovered(*control); });
    bool pressed = false;
    // An approach that ends without a press is begun again, up to 100 times. An index past the
    // last control skips the loop and ends in the exception.
    for (int move = 0; move < 100 && !pressed && index < controls.Count(); ++move) {
        const RunningRoutine hands = StartRoutine(Hands::Approach(controls[index], pressed));
        RunUntil([&] { return !hands; });
    }
    if (!pressed) throw std::runtime_error(std::string(name) + " cannot be clicked. " + Eyes::Describe());
    Settle();
}

void MenuTest::Back() {
    StartRoutine(Hands::Tap("<Keyboard>/escape"));
    Settle();
}

std::string MenuTest::Node() { return Scenes::FindFirst<SceneStateController>()->activeGraph()->Active()->name; }

double MenuTest::Balance(LocalCurrencyType type) { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type); }

// Storing comes before the event, so whoever listens finds the new value in the manager too.
void MenuTest::SetBalance(LocalCurrencyType type, double value) {
    LocalCurrencyManager_SO::Instance()->SetCurrencyValue(type, value);
    Quenbrel::Common::EventManager::OnCurrencyChange(type, value);
}
