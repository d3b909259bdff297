// What the scripted player sees on the screen.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class Selectable;

class Eyes {
public:
    static bool SeesView(std::string_view name);   // "Main Menu/Home"; it has come to rest
    static bool SeesPopUp(std::string_view name);  // likewise
    static bool SeesAnyOf(std::string_view name);  // a view or pop-up of that name, also on its way in or out
    static bool SeesText(std::string_view part);

    // The controls that are on the screen under that name: a button's own ("Main Menu/Career"), else the end of its
    // object's path ("Tabs/Audio"), else the text on it.
    static List<Ref<Selectable>> Controls(std::string_view name);
    static List<Ref<Selectable>> ReachableControls();
    static std::string NameOf(const Selectable& control);

    static std::string Describe();  // in one line
};
