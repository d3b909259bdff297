// When the device warns that memory runs short: frees what nobody uses, then switches off the mirror and the car's
// reflections, then halves all textures if that was not enough. It holds until the next scene is loaded.
#pragma once

#include "engine/services/device.h"
#include "foundation/graphics/graphics_log.h"

class Component;

class MemoryPressureBrake {
public:
    static constexpr int MipStep = 1;
    static constexpr int MipStepBelowAvailableMB = 450;

    static inline int MipOffset = 0;  // halvings of textures, on top of the settings'
    static inline bool ReflectionAndMirrorOff = false;
    static inline int Warnings = 0;  // of this run
    static bool Engaged() { return MipOffset >= 1 || ReflectionAndMirrorOff; }

    // Readings; -1 for none.
    static inline std::function<int()> FootprintMB = [] { return -1; };
    static inline std::function<int()> AvailableMB = DeviceMemory::AvailableMB;
    static inline GraphicsLogSink Log = WriteGraphicsLog;

    static void Install(Component& host);  // hears the warnings; what follows runs on the host
    static void Uninstall();
    static void Reset();  // another scene is about to be loaded
    static void Trigger(std::string reason);
    static void OnLowMemory();

    static std::string Delta(int before, int after);  // "?" without both readings
    static void ResetStatics() { AvailableMB = DeviceMemory::AvailableMB; }
};
