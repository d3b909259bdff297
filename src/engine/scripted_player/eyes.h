// What the scripted player sees on the screen.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "engine/routines/routine.h"

class Component;
class Selectable;

class Eyes {
public:
    static bool SeesView(std::string_view name);   // "Main Menu/Home"; it has come to rest
    static bool SeesPopUp(std::string_view name);  // likewise
    static bool SeesAnyOf(std::string_view name);  // a view or pop-up of that name, also on its way in or out
    static bool SeesText(std::string_view part);
    static bool Sees(const Component& thing);  // on a canvas that is drawn, and not faded out

    // The controls that are on the screen under that name: a button's own ("Main Menu/Career"), else the end of its
    // object's path ("Tabs/Audio"), else the text on it.
    static List<Ref<Selectable>> Controls(std::string_view name);
    static List<Ref<Selectable>> ReachableControls();
    static std::string NameOf(const Selectable& control);
    static std::string PathOf(const Component& thing);

    static std::string Describe();                 // in one line
    static Routine TakePicture(std::string file);  // into the data folder, at the end of the frame
};
