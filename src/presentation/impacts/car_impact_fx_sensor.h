#pragma once

#include "presentation/impacts/exhaust/exhaust_pipes.h"
#include "presentation/impacts/exhaust/exhaust_trigger.h"
#include "presentation/impacts/impact_fx_system.h"
#include "vehicle_bridge/parts/car_component.h"

class CarCustomizationManager;
class DravikProxyControllerBase;

// Turns what a racing car touches into sparks and, for the player, into vibration. It also lets the car's exhaust pop.
class CarImpactFxSensor : public RaceCarComponent, public ICarComponentCollisionProxy {
public:
    static inline bool ForceExhaustChance = false;

    Ref<ImpactFxSettings_SO> settings;
    ImpactFxReject LastReject = ImpactFxReject::None;
    ExhaustPopKind LastExhaust = ExhaustPopKind::None;
    int ExhaustSequences = 0;

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnDisableInit() override;
    void OnCollisionEnterProxy(const Collision& collision) override;
    void OnCollisionStayProxy(const Collision& collision) override;
    void Update();

    // Whether something is shown; if not, LastReject tells why.
    bool HandleImpact(const ImpactContact& contact);
    bool HandleScrape(const ImpactContact& contact);  // one physics step of it
    bool Backfire(ExhaustPopKind kind);               // begins a sequence of pops

    bool IsPlayer() const { return isPlayer; }
    const Ref<RigidBody>& Body() const { return body; }
    int PipeCount() const { return pipes.Count(); }
    Vector4 Pipe(int index) const { return pipes[index]; }
    Color PaintColor();
    static std::optional<Color> TryReadPaint(const CarCustomizationManager* customization);

private:
    struct PipeSequence {
        int pops = 0;  // that are left
        double next = 0;
        float strength = 0;
    };

    bool Listens(const Collision& collision) const;
    std::optional<ImpactContact> OwnContact(const Collision& collision) const;
    void PropContact(const Collision& collision);
    CarContactFx FxOf(const ImpactContact& contact, float intensity);
    ImpactHaptics* Haptics() const { return isPlayer ? system->Haptics() : nullptr; }
    bool Fail(ImpactFxReject reason);

    bool NextPop(int pipe);
    void ClearPops() { sequences = {}; }

    bool isPlayer = false;
    Ref<ImpactFxSystem> system;  // none: the sensor does not work
    Ref<RigidBody> body;
    Ref<Transform> anchor;
    Ref<DravikProxyControllerBase> proxy;
    Ref<CarCustomizationManager> customization;
    std::optional<Color> paint;

    double nextBurstTime = 0;
    ScrapeHandle scrape;
    StrongestSlide slide;

    List<Vector4> pipes;
    std::array<PipeSequence, ExhaustPipes::MaxPipes> sequences;
    ExhaustTrigger exhaust;
    float maxRpm = 0;
    bool popSound = false;  // the next pop that is shown is heard too
};
