#pragma once

#include "engine/ui/toggle.h"

class SafeArea;

enum class SafeZoneOverlayMode { Off, Mobile, PC };

// For whoever lays out a screen: draws the unsafe edges, the margin, a grid, and the safe areas that are applied.
class SafeZoneDebugOverlay : public Component {
public:
    static SafeZoneOverlayMode Mode();
    static void SetMode(SafeZoneOverlayMode mode);
    static void Toggle(SafeZoneOverlayMode target);  // the same once more: off
    static bool IsDeviceSimulatorActive();           // the device file describes a screen with insets

    void LateUpdate();

private:
    void DrawDeviceView() const;
    void DrawPcView() const;
    void DrawAppliedSafeAreas() const;

    SafeZoneOverlayMode mode = SafeZoneOverlayMode::Off;
    List<Ref<SafeArea>> activeSafeAreas;
    double nextSafeAreaRefresh = 0;
};
