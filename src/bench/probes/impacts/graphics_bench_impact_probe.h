// Plays the same impacts on the player's car every few seconds, as if he had hit something, and measures what their sparks,
// pieces and pulses cost.
#pragma once

#include "bench/config.h"
#include "bench/probes/impacts/impact_figures.h"
#include "presentation/impacts/impact_fx_system.h"

class CarImpactFxSensor;
class GraphicsBenchAutoDrive;
class TrafficCar;

class GraphicsBenchImpactProbe : public Component {
public:
    // Seconds into a set, but for the first
    static constexpr float FirstWindow = 1;  // s after the first effect of a kind in which frames are watched
    static constexpr float ScrapeStart = 0.8f, ScrapeEnd = 2.3f, TrafficTime = 3.8f, ExhaustTime = 4.6f;
    static constexpr float ConeTimes[] = {2.8f, 2.92f, 3.04f, 3.16f};
    static constexpr int BlockFrames = 4096;

    static void Install(const BenchConfig& config, const Ref<GraphicsBenchAutoDrive>& drive);
    static void LogSummary();  // and leaves

    void Update();
    void LateUpdate();

private:
    enum Kind { Impact, Scrape, Cone, Traffic, Exhaust, NaturalPop };
    static constexpr const char* KindNames[] = {"impact", "scrape", "cone", "traffic", "exhaust", "naturalPop"};

    // What the effects have counted so far.
    struct Readings {
        int64_t ticks = 0, pulseTicks = 0, heapBytes = 0;  // ns
        int emitted = 0, bursts = 0, pulses = 0;
        static Readings Now();
        Readings operator-(const Readings& before) const;
    };
    // The frames after the first effect of a kind: what it needs may have to be made.
    struct First {
        enum { Awaited, Watched, Told } state = Awaited;
        double at = 0;  // s of real time
        float maxMs = 0;
        int over50 = 0;
        std::string arm;
    };
    struct Block {
        ArmLabel label;
        List<float> dt, fx;  // ms
        double fxMax = 0;
        int liveMax = 0, emitMax = 0;
    };
    struct Script {
        int sets = 0;
        std::optional<float> start;                             // s of the probe's time
        int cones = 0;                                          // that were hit
        bool impact = false, traffic = false, exhaust = false;  // done
    };

    // The effects that are asked for: impact_script.cpp
    void PlayScript();
    void BeginSet(float now);
    void HitSide();
    void ScrapeWall(bool first);
    void HitCone();
    void HitTraffic();
    void Backfire();
    template <class Call>
    auto Timed(Call call);
    void Record(Kind kind, bool shown);
    Ref<RigidBody> NearestTraffic(Vector3 from, float radius, const RigidBody* except = nullptr) const;
    void FindTraffic();

    bool Bind();
    void LogSettings() const;
    void LogMemory() const;
    void Accumulate(const ArmLabel& label, float ms, const Readings& gained);
    void WatchFirsts(float ms);
    void EndBlock();
    ImpactFigures* FiguresOf(const std::string& arm);
    std::string PlaceText() const;
    Vector3 Velocity() const;
    Vector3 InWorld(Vector3 point) const { return car->ToWorld(point); }

    Ref<GraphicsBenchAutoDrive> drive;  // none: somebody else drives
    float every = 6, startAt = 4;       // s
    double t0 = Time::Now();

    Ref<Transform> car;
    Ref<CarImpactFxSensor> sensor;
    Ref<RigidBody> body;
    Ref<PropImpactProfile_SO> cone;
    Bounds shape;  // of the car, in its own space
    List<Ref<TrafficCar>> traffic;
    double trafficRefresh = 0;  // s of game time
    bool settingsLogged = false;

    Script script;
    int64_t ownTicks = 0, ownHeapBytes = 0;  // of what we asked for in this frame
    Readings last;
    std::array<First, std::size(KindNames)> firsts;
    std::optional<Block> block;
    List<std::pair<std::string, ImpactFigures>> arms;  // in the order of their coming
};
