// What the physics costs, by what is compared just now; and what becomes of it after a frame that was held up on purpose.
#pragma once

#include "bench/config.h"

class GraphicsBenchAutoDrive;

// Milliseconds of one frame.
struct StepTimes {
    double sim = 0;     // the solver, with the contacts that it reports
    double phys = 0;    // that, and what goes before
    double fixScr = 0;  // the hooks FixedUpdate in between
};

class GraphicsBenchPhysicsProbe : public Component {
public:
    static void Install(const BenchConfig& config, GraphicsBenchAutoDrive* drive);
    static void LogSummary();

    // A block of frames.
    struct Acc {
        int Frames = 0, Blocks = 0, Steps = 0;
        int Stalls = 0;                                // frames longer than 1 s, which are not counted
        float MaxDt = -1;                              // s, that a frame counts at most
        double Real = 0, Game = 0, Dist = 0;           // s, s, m
        double RealAll = 0, GameAll = 0, DistAll = 0;  // with the frames that were held up
        StepTimes Ms;
        double Kin = 0, Dyn = 0;        // bodies that move as they are told, and freely
        std::array<int, 6> StepHist{};  // frames with so many steps; the last: or more
        List<float> Dt;                 // ms

        // Sums over the frames that were held up on purpose. Milliseconds.
        int Hitches = 0;
        double HitchDt = 0, GameDtSum = 0, CatchSteps = 0, CatchFrameMs = 0, CatchPhysMs = 0, LostMs = 0, RecoverFrames = 0;

        void Add(const Acc& other);
        std::string ToText() const;
    };
    static float Percentile(const List<float>& values, double share);

    void Start();
    void Update();

private:
    static constexpr int HitchFrames = 12;
    struct AfterHitch {
        int steps = 0;
        float real = 0, game = 0;  // ms
        double phys = 0;           // ms, of the frame before
    };

    float DistanceGained();
    void CountFrame(int steps, const StepTimes& times, float gained);
    void EndHitch();
    void HoldUp();
    void Flush();

    Ref<GraphicsBenchAutoDrive> drive;
    float hitchMs = 0, hitchEvery = 0;  // every so many seconds
    bool zones = false;

    std::string blockKey;
    Acc block;
    List<std::pair<std::string, Acc>> pooled;  // by arm, in the order of their coming
    int framesSeen = 0;
    float prevDist = -1;
    double nextHitch = 0;
    int hitchFrame = -1;  // the one that was held up
    std::array<AfterHitch, HitchFrames + 2> after;
};
