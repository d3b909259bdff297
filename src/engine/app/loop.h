// The frame, from input to the last save. Parts of the engine and of the game join it by phase.
#pragma once

#include "engine/events/event.h"

// What happens in a frame, in this order. The hooks of components run between the phases, where the list says so.
enum class Phase {
    Input,          // devices, then the first-frame hooks (Start)
    BeforeStep,     // each physics step: then the hooks FixedUpdate ...
    Solver,         // ... the solver, contact callbacks, and the routines that wait for the step
    AfterSteps,     // then the hooks Update, routines, and finished background work
    Animation,      // tweens, animation; then the hooks LateUpdate, their routines, and the ends that Destroy has asked for
    Cameras,        // poses of cameras, layout of the interface
    Picture,
    Sound,
    EndOfFrame,     // the routines that wait for it have run: deferred saves
    Flush,          // last of all: what must reach the disk
};

class Loop {
public:
    // Joins at start-up: `static const Loop::Part part(Phase::Animation, StepTweens);`. Within a phase smaller numbers come first.
    struct Part {
        Part(Phase phase, std::function<void()> function, int order = 0);
    };

    static void RunFrame();
    // Frames until Quit, or until so many seconds of unscaled time have passed; 0 for no end.
    static void Run(double seconds = 0);

    // Phase::Picture once more, for a frame that was not drawn and is read after all.
    static void DrawPicture();

    // Ends the program after this frame: listeners of OnQuit hear it first, and pending saves are written.
    static void Quit();
    // While one exists, the end waits for some seconds at most: what the player has just done is not settled yet.
    struct Hold {
        Hold();
        ~Hold();
        Hold(const Hold&) = delete;
    };
    static bool IsQuitting();

    // Notices of the system and of the window.
    static Event<> OnQuit;
    static Event<bool> OnPause;       // true: the game no longer runs in front
    static Event<bool> OnFocus;       // true: its window takes the input
    static Event<> OnLowMemory;
    static bool IsInFront();          // neither minimised nor left for another window

    static void End();                // everything that is still there, in order
};

// Three moments of the start, each once per process, in this order and within a moment by number.
enum class StartMoment { ResetStatics, BeforeFirstScene, AfterFirstScene };
class AtStart {
public:
    AtStart(StartMoment moment, std::function<void()> function, int order = 0);
    static void Run(StartMoment moment);
};
