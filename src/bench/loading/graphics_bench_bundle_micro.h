// How long it takes to read packed content, one set against another. Each is a folder with a list, "micro.txt", of packs:
//
//     deps mesh -           the file deps_mesh: all of it is made first, and stays
//     var red - 12 files    the file v_red: its first template is made, copied and ended. What follows "-" is for the log
#pragma once

#include "engine/core.h"

class GraphicsBenchBundleMicro {
public:
    struct Set {
        std::string Name, Dir;
        List<std::string> Deps, Variants;  // in the order in which they are loaded
        OrderedMap<std::string, std::string> Info;

        Set(std::string name, std::string dir, std::string_view description);
    };

    static Routine Run(std::string folder, int repetitions, List<std::string> sets);
};
