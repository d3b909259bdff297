// The game's window, or the picture in its place when the program runs without one.
#pragma once

#include "engine/events/event.h"
#include "engine/math/vector.h"

union SDL_Event;

class Window {
public:
    static bool IsOpen();          // false without a window
    static bool IsSeen();          // open, and not minimised as far as the game hears
    static int Width();            // of the picture in pixels, also without a window
    static int Height();
    static void Present(int frames = 1);  // shows what was drawn into the window, for so many pictures of the screen
    // Whether the screen sets the pace; else frames follow each other as the target rate says, and as fast as they can without one.
    static void SetWaitsForScreen(bool on);
    // Each frame stays for the whole number of its pictures that comes nearest to the target rate.
    static int PicturesPerFrame(int screenRate, int targetRate);
    static double MostFramesPerSecond();  // for where nothing waits for a screen
    static Vector2 ToPixels(Vector2 point);  // of the window's own units, which are larger on dense screens

    // For benchmarks and scripts: the game does not hear that its window is left, and never pauses for that.
    static void PlayOnWhenLeft();

    // F11 and Alt+Enter change it; it is remembered.
    static bool FillsScreen();
    static void SetFillsScreen(bool on);

    static Event<> OnResized;
    static Event<const SDL_Event&> OnSystemEvent;  // for the engine's input; raised in Phase::Input
};
