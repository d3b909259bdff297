/*
 * Draws a panel of text lines and a bar that show the state of the active TrackReflectionDriver.
 * The component exists just while the panel is visible, so overlayInstance serves as the switch as
 * well. In LateUpdate it asks Lines for the text, writes it from top to bottom and puts the bar
 * below. The driver is looked up anew through Active, because the panel outlives scenes and the
 * driver may not.
 */
#include "graphics/road_reflections/track_reflection_debug_overlay.h"

#include "engine/objects/scene.h"
#include "engine/platform/window.h"
#include "engine/render/reflection_probe.h"
#include "engine/scripted_player/script.h"
#include "engine/text/format.h"
#include "engine/ui/overlay.h"
#include "graphics/road_reflections/track_reflection_driver.h"

// One place after the driver, so that the panel shows what the driver decided in this frame.
DESCRIBE(TrackReflectionDebugOverlay) { Order(TrackReflectionDriver::ExecutionOrder + 1); }

namespace {

using Shown = TrackReflectionDriver;

[[clang::no_destroy]] Ref<TrackReflectionDebugOverlay> overlayInstance;

// Places count from the upper left corner of a screen that is 1080 high.
constexpr Rect kBox = {24, 24, 760, 196};
constexpr float kFirstLine = 34, kLineHeight = 30, kTextInset = 14, kTextSize = 22;
constexpr float kBarLeft = 40, kBarWidth = 728, kBarHeight = 18;

float OverlayScale() { return static_cast<float>(Window::Height()) / 1080; }
Rect OnScreen(Rect place) {
    const float scale = OverlayScale();
    // Turns the place upside down, as the overlay counts y from the bottom. On a screen 2160 high
    // the scale is 2, and the box at y 24 with height 196 starts at (1080 - 24 - 196) * 2 = 1720.
    return {place.x * scale, (1080 - place.y - place.height) * scale, place.width * scale, place.height * scale};
}

std::string Local(std::string_view text, const auto&... values) { return Format(Culture::Device(), text, values...); }

std::string Headline() {
    // A cap below 1 means that the size follows the source cubes, hence the word "source" further
    // down.
    const int cap = Shown::EffectiveResolution();
    return Local("<b>Track Reflections</b>  {0} ({1})  ·  RT cap {2}  ·  {3:0.#} Hz  ·  ±{4:0.#} m",
                 Shown::EffectiveOn() ? "<color=#7CFC7C>ON</color>" : "<color=#FF8080>OFF</color>",
                 Shown::DebugMode < 0    ? "tier"
                 : Shown::DebugMode != 0 ? "forced on"
                                         : "forced off",
                 cap >= 1 ? ToText(cap) + " px" : "source", Shown::EffectiveRate(), Shown::EffectiveWindow());
}

std::string WhatTheProbeShows(const Shown& driver) {
    switch (driver.Current()) {
        case Shown::Holding::A: return Local("#{0:000} cubemap (compressed)", driver.LastSample().a);
        case Shown::Holding::B: return Local("#{0:000} cubemap (compressed)", driver.LastSample().b);
        case Shown::Holding::Blend:
            return Local("<color=#FFD24A>blend RT {0} px  α {1:0.000}</color>",
                         driver.BlendTexture() ? driver.BlendTexture()->Width() : 0, driver.Alpha());
        default: return "static " + (driver.probe && driver.probe->texture ? driver.probe->texture->name : "none");
    }
}

// The segment, the window around its middle, and the camera on it.
void DrawBar(const TrackReflectionPath::Sample& sample, float y) {
    // The minimum of 1 m keeps a segment without length from dividing by zero. A window of 10 m in
    // a segment of 80 m gives a half of 0.125, so the coloured part runs from 0.375 to 0.625 of
    // the bar; at 0.5 it fills the bar.
    const float length = std::max(sample.segmentLength, 1.f), half = Clamp(Shown::EffectiveWindow() / length, 0.f, 0.5f);
    const float along = Clamp01((sample.distance - sample.segmentStart) / length);
    Overlay::Fill(OnScreen({kBarLeft, y, kBarWidth, kBarHeight}), {1, 1, 1, 0.25f});
    // At least 2 wide, so that a window of 0 still leaves a mark in the middle.
    Overlay::Fill(OnScreen({kBarLeft + (0.5f - half) * kBarWidth, y, std::max(2.f, 2 * half * kBarWidth), kBarHeight}),
                  {1, 0.82f, 0.29f, 0.8f});
    // The marker is 4 wide and centred on the position, and stands out 6 above and below the bar.
    Overlay::Fill(OnScreen({kBarLeft + along * kBarWidth - 2, y - 6, 4, 30}), Color::White());
}

const ScriptStep::Kind reflectionsStep("reflections", [](ScriptStep& step) -> Routine {
    TrackReflectionDebugOverlay::SetVisible(step.Value().AsBool());
    co_await NextFrame();
});

}  // namespace

bool TrackReflectionDebugOverlay::Visible() { return static_cast<bool>(overlayInstance); }

void TrackReflectionDebugOverlay::SetVisible(bool on) {
    if (on == Visible()) return;
    // The reference is emptied before the object is destroyed, so Visible is false from here on
    // and a later call can make a new panel.
    if (!on) return Destroy(std::exchange(overlayInstance, nullptr)->object);
    overlayInstance = SceneObject::Make("__TrackReflectionDebugOverlay")->Add<TrackReflectionDebugOverlay>();
    Scenes::KeepAcrossScenes(*overlayInstance->object);
}

List<std::string> TrackReflectionDebugOverlay::Lines() {
    const Ref<Shown> driver = Shown::Active;
    // Without a usable set there is no sample worth showing, so both early returns give two lines
    // instead of four.
    if (!driver) return {Headline(), "no driver in the loaded track"};
    if (!driver->IsValid()) return {Headline(), "<color=#FF8080>set not usable: " + *driver->Invalid() + "</color>"};
    const TrackReflectionPath::Sample& at = driver->LastSample();
    return {
        Headline(),
        Local("Segment {0}:  #{1:000} id {2:000} ({3:0} m)  →  #{4:000} id {5:000} ({6:0} m)   d {7:0.0} m   off-lane {8:0.0} m",
              at.segment, at.a, driver->PointId(at.a), at.segmentStart, at.b, driver->PointId(at.b),
              at.segmentStart + at.segmentLength, at.distance, std::sqrt(at.sqrOffset)),
        Local("Probe: {0}   decode {1:0.00}", WhatTheProbeShows(*driver), driver->probe ? driver->probe->DecodeValues().x : 0),
        Local("updates {0}  ·  swaps {1}  ·  full searches {2}  ·  {3:0.00} ms CPU / update", driver->Updates(), driver->Swaps,
              driver->FullSearches, driver->CpuMsPerUpdate())};
}

void TrackReflectionDebugOverlay::LateUpdate() {
    Overlay::Fill(OnScreen(kBox), {0, 0, 0, 0.72f});
    float y = kFirstLine;
    for (const std::string& line : Lines()) {
        Overlay::WriteRich(OnScreen({kBox.x + kTextInset, y, kBox.width - 2 * kTextInset, kLineHeight}), line,
                           kTextSize * OverlayScale());
        y += kLineHeight;
    }
    // After four lines y is 34 + 4 * 30 = 154, which puts the bar at 164, inside the box that ends
    // at 220.
    if (Shown::Active && Shown::Active->IsValid()) DrawBar(Shown::Active->LastSample(), y + 10);
}
