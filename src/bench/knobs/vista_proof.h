#pragma once

#include "engine/core.h"

class Renderer;

// What the distant scenery shows just now, in one line.
class VistaProof {
public:
    static std::string Line();
    static void Refresh();  // looks for its renderers again; each new scene does it too

private:
    [[clang::no_destroy]] static inline std::vector<Ref<Renderer>> renderers;
};
