// Watches which car the simulation takes for the player's.
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "foundation/graphics/graphics_log.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle_bridge/proxy/player_proxy.h"

class GraphicsBenchTorvexSlot : public Component {
public:
    static void Install();
    static void LogSummary(const std::string& at);

    void Update();

private:
    static Ref<Torvex_CarController> Slot();
    static bool IsPlayers(const Torvex_CarController& car) { return bool(car.GetInChildren<PlayerDravikProxyController>(true)); }
    static std::string Describe(const Ref<Torvex_CarController>& car);
    void LogSlot(const std::string& at) const;

    [[clang::no_destroy]] static inline Ref<GraphicsBenchTorvexSlot> instance;

    Ref<Torvex_CarController> last = Slot();
    int changes = 0;
    double t0 = Time::Now();
};

namespace {
void BeginSlots(const BenchConfig&, GraphicsBenchAutoDrive* drive) {
    if (drive) GraphicsBenchTorvexSlot::Install();
}
const GameplayProbe slotsOfDrive(GameplayProbe::Slots, {.begin = BeginSlots, .end = GraphicsBenchTorvexSlot::LogSummary});
}  // namespace

void GraphicsBenchTorvexSlot::Install() {
    if (instance) DestroyNow(instance->object);
    const Ref<SceneObject> object = SceneObject::Make("[GraphicsBenchTorvexSlot]");
    Scenes::KeepAcrossScenes(*object);
    instance = object->Add<GraphicsBenchTorvexSlot>();
    instance->LogSlot("start");
}

void GraphicsBenchTorvexSlot::LogSummary(const std::string& at) {
    if (!instance) return;
    instance->LogSlot(at);
    DestroyNow(instance->object);
}

void GraphicsBenchTorvexSlot::Update() {
    const Ref<Torvex_CarController> now = Slot();
    if (now == last) return;
    last = now;
    ++changes;
    BenchLog(Culture::Device(), "SLOT change t={0:0.00} frame={1} slot={2}", Time::Now() - t0, Time::Frame(), Describe(now));
}

Ref<Torvex_CarController> GraphicsBenchTorvexSlot::Slot() {
    const Ref<Torvex_SceneManager> manager = Scenes::FindFirst<Torvex_SceneManager>();
    return manager ? manager->activePlayerVehicle : nullptr;
}

std::string GraphicsBenchTorvexSlot::Describe(const Ref<Torvex_CarController>& car) {
    if (!car) return "none";
    return Format("{0}:{1}:never={2}", AsOneWord(car->object->name), IsPlayers(*car) ? "player" : "other",
                  int(car->neverAutoRegister));
}

void GraphicsBenchTorvexSlot::LogSlot(const std::string& at) const {
    const Ref<Torvex_CarController> slot = Slot();
    const List<Ref<Torvex_CarController>> cars = Scenes::FindAll<Torvex_CarController>(true);
    int others = 0, othersNever = 0;
    std::string all;
    for (const Ref<Torvex_CarController>& car : cars) {
        const bool other = !IsPlayers(*car);
        others += other;
        othersNever += other && car->neverAutoRegister;
        all += (all.empty() ? "" : ",") + Describe(car) + (car->IsObjectActive() ? "" : ":inactive");
    }
    BenchLog("SLOT at={0} slotIs={1} slot={2} cars={3} others={4} othersNever={5} changes={6} [{7}]", at,
             !slot              ? "none"
             : IsPlayers(*slot) ? "player"
                                : "other",
             Describe(slot), cars.Count(), others, othersNever, changes, all);
}
