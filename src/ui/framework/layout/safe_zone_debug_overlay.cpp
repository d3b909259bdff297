/*
 * Draws layout guides over the running game. SetMode creates the one overlay object or destroys
 * it, and Mode, Toggle and the "safeZones" script step all rely on that single instance. While it
 * exists, LateUpdate draws everything anew each frame: the device view or the PC view, and in
 * Mobile mode also the outlines of the SafeArea components in the scenes. The guides are computed
 * in pixels from the window's present size, so they follow when it changes.
 */
#include "ui/framework/layout/safe_zone_debug_overlay.h"

#include "engine/platform/window.h"
#include "engine/scripted_player/script.h"
#include "engine/services/device.h"
#include "engine/services/device_file.h"
#include "engine/ui/alignment.h"
#include "engine/ui/canvas.h"
#include "engine/ui/overlay.h"
#include "ui/framework/layout/safe_area.h"

DESCRIBE_ENUM(SafeZoneOverlayMode, Off, Mobile, PC);
DESCRIBE(SafeZoneDebugOverlay) {}

namespace {

constexpr float ProfileShortSidePt = 393;  // of the phone that the screens were drawn for
constexpr float ReferenceWidth = 896, ReferenceHeight = 414, MatchWidthOrHeight = 0.2f;
constexpr float PcHudAspect = 2.167939f;
constexpr int Columns = 12;
constexpr float SafeAreaRefreshInterval = 0.5f;  // s
constexpr float kOutline = 2;                    // pixels

constexpr Color UnsafeFill{0.89f, 0.29f, 0.29f, 0.35f}, UnsafeEdge = UnsafeFill.WithAlpha(0.95f);
constexpr Color Comfort{0.94f, 0.62f, 0.15f, 0.95f};
constexpr Color Column{0.22f, 0.54f, 0.87f, 0.35f}, Center = Column.WithAlpha(0.8f), HudEdge = Column.WithAlpha(0.95f);
constexpr Color OutsideHud{0.35f, 0.35f, 0.4f, 0.45f};
constexpr Color AppliedEdge{0.2f, 0.9f, 0.35f, 0.95f};

Ref<SafeZoneDebugOverlay>& TheSafeZoneOverlay() {
    static auto& overlay = *new Ref<SafeZoneDebugOverlay>;
    return overlay;
}

Rect WholeScreen() { return {0, 0, static_cast<float>(Window::Width()), static_cast<float>(Window::Height())}; }
float PixelsPerPoint() { return std::min(WholeScreen().width, WholeScreen().height) / ProfileShortSidePt; }

// The side strips take the full height and the other two only the width of inner. They do not
// overlap, since the translucent colour would show darker where it was laid twice.
void FillAround(Rect inner, Color color) {
    const Rect screen = WholeScreen();
    Overlay::Fill({0, 0, inner.x, screen.height}, color);
    Overlay::Fill({inner.Right(), 0, screen.width - inner.Right(), screen.height}, color);
    Overlay::Fill({inner.x, 0, inner.width, inner.y}, color);
    Overlay::Fill({inner.x, inner.Top(), inner.width, screen.height - inner.Top()}, color);
}

void DrawColumns(Rect area) {
    // Twelve columns need 11 inner lines. The sixth falls on the middle and is left to the
    // stronger centre line below.
    for (int i = 1; i < Columns; ++i)
        if (i != Columns / 2)
            Overlay::Fill({area.x + area.width * static_cast<float>(i) / Columns, area.y, 1, area.height}, Column);
    Overlay::Fill({area.Center().x - 1, area.y, 2, area.height}, Center);
    Overlay::Fill({area.x, area.Center().y - 1, area.width, 2}, Center);
}

void DrawComfortMargin(Rect area) {
    // Averages the two scales as logarithms, with 0.2 of the weight on height. A screen of 1792 by
    // 828 is twice the reference both ways, so the margin is 32 pixels; at 1792 by 414 it is 16 *
    // 2^0.8, about 28.
    const float across = std::log2(WholeScreen().width / ReferenceWidth),
                down = std::log2(WholeScreen().height / ReferenceHeight);
    const float margin = SafeArea::EdgeMarginUnits * std::exp2(Lerp(across, down, MatchWidthOrHeight));
    const Rect box{area.x + margin, area.y + margin, area.width - 2 * margin, area.height - 2 * margin};
    // Dash and gap are equally long: 12 pixels each when the short side is 786. The last dash is
    // cut off at the corner of the box.
    const float dash = 6 * std::max(1.f, PixelsPerPoint());
    for (float x = box.x; x < box.Right(); x += 2 * dash)
        for (float y : {box.y, box.Top() - kOutline}) Overlay::Fill({x, y, std::min(dash, box.Right() - x), kOutline}, Comfort);
    for (float y = box.y; y < box.Top(); y += 2 * dash)
        for (float x : {box.x, box.Right() - kOutline}) Overlay::Fill({x, y, kOutline, std::min(dash, box.Top() - y)}, Comfort);
}

void WriteSafeZoneRow(int row, const std::string& text) {
    // A short side of 1179 pixels gives 3 pixels per point, so size 15 and a height of 24: row 0
    // starts at 2 and row 1 at 26. On small screens the size stops at 11.
    const float size = std::max(11.f, RoundHalfEven(5 * PixelsPerPoint())), height = 1.6f * size;
    const Rect band{0, static_cast<float>(row) * height + 2, WholeScreen().width, height};
    // The dark copy, one pixel off, has to be written first so that the white text lies on top and
    // can be read on any background.
    Overlay::Write({1, band.y - 1, band.width, height}, text, size, Color::Black().WithAlpha(0.9f), Alignment::MiddleCenter);
    Overlay::Write(band, text, size, Color::White(), Alignment::MiddleCenter);
}

// For a play that takes pictures: { "safeZones": "PC" }, "Mobile" or "Off".
Routine ShowSafeZones(ScriptStep& step) {
    SafeZoneDebugOverlay::SetMode(EnumValue<SafeZoneOverlayMode>(step.Text()).value());
    // Lets a frame go by, so that LateUpdate can draw the new mode before the script's next step.
    co_await NextFrame();
}
const ScriptStep::Kind safeZonesStep("safeZones", ShowSafeZones);

}  // namespace

SafeZoneOverlayMode SafeZoneDebugOverlay::Mode() {
    return TheSafeZoneOverlay() ? TheSafeZoneOverlay()->mode : SafeZoneOverlayMode::Off;
}
// Asking for PC while Mobile is on changes over to PC; only asking for the present mode turns the
// overlay off.
void SafeZoneDebugOverlay::Toggle(SafeZoneOverlayMode target) { SetMode(Mode() == target ? SafeZoneOverlayMode::Off : target); }
bool SafeZoneDebugOverlay::IsDeviceSimulatorActive() { return DeviceFile::Section("device").Has("safeInsets"); }

void SafeZoneDebugOverlay::SetMode(SafeZoneOverlayMode mode) {
    Ref<SafeZoneDebugOverlay>& instance = TheSafeZoneOverlay();
    if (mode == SafeZoneOverlayMode::Off) {
        // The holder goes along with its component, and the reference is emptied in the same step,
        // so Mode answers Off from here on.
        if (instance) Destroy(std::exchange(instance, nullptr)->object);
        return;
    }
    if (!instance) {
        const Ref<SceneObject> holder = SceneObject::Make("[Safe Zone Debug Overlay]");
        Scenes::KeepAcrossScenes(*holder);
        instance = holder->Add<SafeZoneDebugOverlay>();
    }
    instance->mode = mode;
}

void SafeZoneDebugOverlay::LateUpdate() {
    if (Time::UnscaledNow() >= nextSafeAreaRefresh) {
        nextSafeAreaRefresh = Time::UnscaledNow() + SafeAreaRefreshInterval;
        // Searching the scenes every frame would be costly, so the list is renewed twice a second.
        // A SafeArea that has just appeared may get its outline up to half a second late.
        activeSafeAreas = Scenes::FindAll<SafeArea>();
    }
    // Mobile needs insets from the device file. Without them it falls back to the PC view, whose
    // label then adds "(Game view)".
    if (IsDeviceSimulatorActive() && mode != SafeZoneOverlayMode::PC) DrawDeviceView();
    else DrawPcView();
    if (mode == SafeZoneOverlayMode::Mobile) DrawAppliedSafeAreas();
}

void SafeZoneDebugOverlay::DrawDeviceView() const {
    const Rect screen = WholeScreen(), safe = SafeAreaWatcher::Current();
    FillAround(safe, UnsafeFill);
    Overlay::Outline(safe, kOutline, UnsafeEdge);
    DrawColumns(safe);
    DrawComfortMargin(safe);
    WriteSafeZoneRow(0, Format("SAFE ZONE · {0} · {1} · {2} · {3:0}×{4:0}", "Simülatör", Device::Get().Model(),
                               Device::Get().Orientation(), screen.width, screen.height) +
                            Format(" · inset px sol {0:0} sağ {1:0} üst {2:0} alt {3:0}", safe.x, screen.width - safe.Right(),
                                   screen.height - safe.Top(), safe.y));
    WriteSafeZoneRow(1, Format("Screen {0}×{1} · safeArea x{2:0} y{3:0} w{4:0} h{5:0}", screen.width, screen.height, safe.x,
                               safe.y, safe.width, safe.height) +
                            Format(" · native {0}×{1} · yeşil = uygulanan SafeArea ({2})", screen.width, screen.height,
                                   activeSafeAreas.Count()));
}

void SafeZoneDebugOverlay::DrawPcView() const {
    Rect hud = WholeScreen();
    const float aspect = hud.width / hud.height;
    // The 0.01 keeps a screen of just this aspect from getting hairline bars through rounding. At
    // 3440 by 1440 the aspect is 2.39, so the HUD is about 3122 wide and starts at 159, with the
    // rest greyed out on both sides.
    const bool isWide = aspect > PcHudAspect + 0.01f;
    if (isWide) {
        hud = {(hud.width - hud.height * PcHudAspect) / 2, 0, hud.height * PcHudAspect, hud.height};
        FillAround(hud, OutsideHud);
        Overlay::Outline(hud, kOutline, HudEdge);
    }
    // On a wide screen the margin and the columns belong to the HUD box, otherwise to the whole
    // screen.
    DrawComfortMargin(hud);
    DrawColumns(hud);
    WriteSafeZoneRow(0, Format("SAFE ZONE · PC{0} · ekran {1:0.00}:1 · kesikli: kenardan {2:0} canvas birimi",
                               mode == SafeZoneOverlayMode::Mobile ? " (Game view)" : "", aspect, SafeArea::EdgeMarginUnits) +
                            (isWide ? Format(" · mavi kutu: {0:0.00}:1 HUD alanı, dışı yalnız arka plan", PcHudAspect)
                                    : " · 32:9 ve 16:10'u da dene"));
}

void SafeZoneDebugOverlay::DrawAppliedSafeAreas() const {
    for (const Ref<SafeArea>& area : activeSafeAreas) {
        // The list can be half a second old, so an entry may be gone or disabled by now and is
        // checked before use.
        const Canvas* canvas = area && area->IsActiveAndEnabled() ? area->Place().NearestCanvas() : nullptr;
        if (!canvas || !canvas->IsEnabled()) continue;
        const std::array<Vector3, 4> corners = area->Place().WorldCorners();
        // Corner 2 lies opposite corner 0, so their difference is the size.
        const Vector3 size = corners[2] - corners[0];
        Overlay::Outline({corners[0].x, corners[0].y, size.x, size.y}, kOutline, AppliedEdge);
    }
}
