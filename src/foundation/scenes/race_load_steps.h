// What parts of the game prepare while a race's loading screen is shown.
//
//     RaceLoadSteps::Register<&PoliceController::Prewarm>(this);       // Routine Prewarm(); when it is enabled
//     RaceLoadSteps::Unregister<&PoliceController::Prewarm>(this);     // when it is disabled
//
// They run one after the other. One that fails does not keep the next from running.
#pragma once

#include "engine/events/event.h"
#include "engine/routines/routine.h"

class RaceLoadSteps {
public:
    static constexpr float MaxSeconds = 8;  // of real time, for all of them; the rest is left out

    static bool Any() { return !steps.empty(); }
    template <auto operation, class T>
    static void Register(T* owner) {
        Register({Bind<operation>(owner), __PRETTY_FUNCTION__});
    }
    template <auto operation, class T>
    static void Unregister(T* owner) {
        std::erase_if(steps,
                      [begin = Handler<Routine&>(Bind<operation>(owner))](const Step& step) { return step.begin == begin; });
    }
    static Routine RunAll();

private:
    struct Step {
        Handler<Routine&> begin;
        std::string_view signature;  // of a function that names the operation
        std::string Name() const;    // "PoliceController.Prewarm"
    };
    static void Register(Step step);
    [[clang::no_destroy]] static inline std::vector<Step> steps;
};
