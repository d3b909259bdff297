// A picture of the player's car in each finish of its paint, with what it costs to draw.
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/probes/capture_files.h"
#include "bench/undo.h"
#include "career/active_race/active_race_variables_holder.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/car_paint_properties.h"
#include "cars/paint/custom_color.h"
#include "engine/render/camera.h"
#include "engine/render/frame_timings.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "foundation/graphics/graphics_log.h"
#include "race/core/reference_manager_racing_system.h"

namespace {

using TourPaint = CustomColorCustomizationItemProperties;

constexpr HSVColorData kRed = {0, 0.85f, 0.75f, 1}, kBlue = {0.6f, 0.85f, 0.75f, 1}, kWhite = {0, 0, 1, 1};

Ref<TourPaint> PaintOf(HSVColorData color, BodyColorMaterialType finish, bool extras) {
    const Ref<TourPaint> paint = TourPaint::CreateInstance("2000");
    paint->mainColor = color;
    paint->secondaryColor = TourPaint::AutoSecondaryFrom(color);
    paint->flakeColor = kWhite;
    paint->bodyColorMaterialType = finish;
    paint->isDualColorOn = TourPaint::DualForcedBy(finish).value_or(extras);
    paint->isFlakeOn = TourPaint::FlakeForcedBy(finish).value_or(extras);
    return paint;
}

struct FrameCosts {
    double frameMs = 0, gpuMs = 0;
    int frames = 0, gpuFrames = 0;

    void Add() {
        frameMs += Time::UnscaledDelta() * 1000;
        ++frames;
        FrameTimings::Capture();
        FrameTiming latest;
        if (FrameTimings::Latest({&latest, 1}) == 0 || latest.gpu <= 0) return;
        gpuMs += latest.gpu;
        ++gpuFrames;
    }
    std::string ToText() const {
        return Format(Culture::Device(), "dt={0:0.00} gpu={1:0.00} frames={2}", frames > 0 ? frameMs / frames : 0,
                      gpuFrames > 0 ? gpuMs / gpuFrames : 0, frames);
    }
};

std::string HexText(Color color) {
    const auto byte = [](float part) { return RoundToInt(Clamp01(part) * 255); };
    return Format("{0:X2}{1:X2}{2:X2}", byte(color.r), byte(color.g), byte(color.b));
}

}  // namespace

class GraphicsBenchFinishTour {
public:
    static constexpr int SettleFrames = 30;  // after each change of paint
    static constexpr double MeasureSeconds = 3, DrivingMeasureSeconds = 15;
    static constexpr BodyColorMaterialType Finishes[] = {BodyColorMaterialType::Standard,   BodyColorMaterialType::Metallic,
                                                         BodyColorMaterialType::Matte,      BodyColorMaterialType::Pearl,
                                                         BodyColorMaterialType::ColorShift, BodyColorMaterialType::Iridescent,
                                                         BodyColorMaterialType::Candy,      BodyColorMaterialType::Chrome};

    static Routine Run(std::string tag, bool garage, bool driving);
    static std::string MaterialText(const Material* material);

private:
    struct PlayerCar {
        Ref<Transform> car;
        Ref<CustomizationApplyManager_Base> paint;
        explicit operator bool() const { return car && paint; }
    };
    static PlayerCar FindPlayerCar();
    struct Round;                                                                 // through all finishes
    static Routine Show(std::string tag, Round round, int number, bool driving);  // one finish
    static Ref<Renderer> PaintedBody(const Transform* car);
    static void Hold(const Transform& car);
    static void Release();
    static void OnBeginCamera(Camera& camera);

    [[clang::no_destroy]] static inline Ref<Camera> heldCamera;
    [[clang::no_destroy]] static inline Ref<Renderer> heldBody;
};

namespace {
Routine TourFinishes(const BenchConfig& config) {
    if (config.FinishTour) co_await GraphicsBenchFinishTour::Run(config.Tag, config.Scene == "garage", config.AutoDrive);
}
const GameplayProbe finishesOfDrive(GameplayProbe::Finishes, {.before = TourFinishes});
}  // namespace

struct GraphicsBenchFinishTour::Round {
    const char* colour;
    HSVColorData paint;
    bool extras = false;        // flakes and a second colour, where the finish leaves them open
    bool onlyStanding = false;  // while driving each finish takes long enough
};

Routine GraphicsBenchFinishTour::Run(std::string tag, bool garage, bool driving) {
    const PlayerCar first = FindPlayerCar();
    if (!first) {
        BenchLog("FINISH skipped: no player car body colour manager");
        co_return;
    }
    constexpr Round kRounds[] = {{"red", kRed}, {"blue", kBlue, false, true}, {"red", kRed, true}};
    const Ref<CustomizationItem> worn = first.paint->LastAppliedItem;
    {
        const Undo undo([&] {
            Release();
            const PlayerCar now = FindPlayerCar();
            if (worn && now && now.car == first.car) now.paint->ApplySelectedCustomization(worn);
        });
        if (!garage) Hold(*first.car);
        for (const Round& round : kRounds)
            for (int finish = 0; finish < static_cast<int>(std::size(Finishes)); ++finish)
                if (!driving || !round.onlyStanding) co_await Show(tag, round, finish, driving);
    }
    BenchLog("FINISH done restored={0}", int(bool(worn)));
}

Routine GraphicsBenchFinishTour::Show(std::string tag, Round round, int number, bool driving) {
    const PlayerCar player = FindPlayerCar();
    if (!player) co_return;
    const BodyColorMaterialType finish = Finishes[number];
    const Ref<TourPaint> paint = PaintOf(round.paint, finish, round.extras);
    player.paint->ApplySelectedCustomization(New<CustomizationItem>(paint));
    for (int frame = 0; frame < SettleFrames; ++frame) co_await NextFrame();

    FrameCosts costs;
    for (const double end = Time::Real() + (driving ? DrivingMeasureSeconds : MeasureSeconds); Time::Real() < end; costs.Add())
        co_await NextFrame();

    const CaptureFiles files(tag);
    const std::string name = Format("{0}_{1}_{2}{3}", round.colour, number + 1, finish, round.extras ? "_on" : "");
    co_await EndOfFrame();
    files.Write(name + ".jpg", Screen::Read().ToJpeg(85));
    co_await NextFrame();
    const Ref<Renderer> body = PaintedBody(player.car.Get());
    BenchLog("FINISH name={0} driving={1} car={2} type={3} dual={4} flake={5} {6} {7} thermal={8} file={9}", name, int(driving),
             player.car ? AsOneWord(player.car->object->name) : "null", finish, int(paint->isDualColorOn), int(paint->isFlakeOn),
             costs.ToText(), MaterialText(body ? body->SharedMaterial().Get() : nullptr), CameraMotionBlurBench::ThermalState(),
             files.PathOf(name + ".jpg"));
}

GraphicsBenchFinishTour::PlayerCar GraphicsBenchFinishTour::FindPlayerCar() {
    const auto race = ReferenceManager_RacingSystem::Instance();
    const Ref<CarDatabase_SO> racing =
        race && race->activeRaceVariablesHolder ? race->activeRaceVariablesHolder->SelectedCarDatabase() : nullptr;
    const Ref<CarDatabase_SO> parked = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    const Ref<Transform> car = racing && racing->RuntimeTransform ? racing->RuntimeTransform
                               : parked                           ? parked->RuntimeTransform
                                                                  : nullptr;
    const Ref<CarCustomizationManager> looks = car ? car->GetInChildren<CarCustomizationManager>() : nullptr;
    return {car, looks ? looks->GetCustomizationApplyManager(CustomizationType::BodyColor) : nullptr};
}

Ref<Renderer> GraphicsBenchFinishTour::PaintedBody(const Transform* car) {
    if (!car) return {};
    for (const Ref<Renderer>& renderer : car->GetAllInChildren<Renderer>())
        if (renderer->IsEnabled() && !renderer->SharedMaterials().empty() && renderer->SharedMaterial() &&
            CarPaintProperties::IsNew(renderer->SharedMaterial()->GetShader()))
            return renderer;
    return {};
}

std::string GraphicsBenchFinishTour::MaterialText(const Material* material) {
    using Paint = CarPaintProperties;
    if (!material) return "mat=null";
    return Format(Culture::Device(), "mat={0} metallic={1:0.##} smooth={2:0.##} coat={3:0.##} tint={4} base={5}",
                  AsOneWord(material->name), material->GetFloat(Paint::Metallic), material->GetFloat(Paint::Smoothness),
                  material->GetFloat(Paint::ClearCoatMask), HexText(material->GetColor(Paint::CoatTint)),
                  HexText(material->GetColor(Paint::BaseColor)));
}

// --- the camera, which stands before the car's left side while the tour lasts ---

void GraphicsBenchFinishTour::Hold(const Transform& car) {
    heldCamera = Camera::Main();
    heldBody = heldCamera ? PaintedBody(&car) : nullptr;
    if (heldBody) Camera::OnBeforeRender += &GraphicsBenchFinishTour::OnBeginCamera;
}

void GraphicsBenchFinishTour::Release() {
    Camera::OnBeforeRender -= &GraphicsBenchFinishTour::OnBeginCamera;
    heldCamera = nullptr;
    heldBody = nullptr;
}

void GraphicsBenchFinishTour::OnBeginCamera(Camera& camera) {
    constexpr float kAhead = 4.6f, kAbove = 1.1f, kBeside = 3.8f;  // m
    if (heldCamera != &camera || !heldBody) return;
    const Vector3 middle = heldBody->GetBounds().center;
    const Vector3 heading = heldBody->transform->Forward().Flat().Normalized();
    const Vector3 right = Cross(Vector3::Up(), heading);
    camera.transform->SetPosition(middle + heading * kAhead + Vector3::Up() * kAbove - right * kBeside);
    camera.transform->LookAt(middle);
}
