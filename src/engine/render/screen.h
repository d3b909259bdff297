// What the player sees. Cameras draw into it first, then the interface:
//
//     static const Loop::Part part(Phase::Picture, DrawInterface, 100);   // begins with: if (!Screen::IsDrawn()) return;
#pragma once

#include "engine/render/texture.h"

class Screen {
public:
    // Whether this frame is drawn at all. Without a window, or while it is minimised, only those are that somebody reads.
    static bool IsDrawn();
    // Whether frames are drawn as they come: with a window that is seen, or without one for who measures or records them.
    static bool IsWatched();
    static void SetWatched(bool on);
    // One of so many frames is drawn; the others only move the game on. 1 to begin with.
    static int Interval();
    static void SetInterval(int frames);
    // The interface hides all that cameras draw here, so they don't. Those with a target of their own go on.
    static bool IsCovered();
    static void SetCovered(bool on);
    static RenderTarget& Target();   // of the window's size; with stencil
    // How many pixels the scene is drawn with where it fills the window; 0: as many as the window has, which is also the most.
    // The interface always has the window's.
    static void SetSurface(int width, int height);
    static float SurfaceShare();     // of the window's pixels, to each side

    // What the window shows in this frame, without drawing it twice. Call it after Phase::Picture.
    static Image Read();
};
