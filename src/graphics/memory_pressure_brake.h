#pragma once

class Component;

// Frees what nobody uses when the device warns that its memory runs short.
class MemoryPressureBrake {
public:
    static void Install(Component& host);  // hears the warnings; what follows runs on the host
    static void Uninstall();
    static void Reset();  // another scene is about to be loaded, which frees more
};
