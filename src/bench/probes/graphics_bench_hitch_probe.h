// Writes a line for each frame that took much longer than its neighbours, and says what else happened in it.
#pragma once

#include "engine/core.h"

class GraphicsBenchHitchProbe : public Component {
public:
    static void Install(float hitchMs);
    static void LogSummary();                        // and leaves
    static void MarkProbe(const std::string& name);  // this frame is longer because of us

    static inline float HitchMs = 40;
    static constexpr float MedianFactor = 1.8f;     // times the usual frame: a hitch is longer than both
    static constexpr bool PhasesAvailable = false;  // nobody measures the parts of drawing
    static inline std::function<int()> PsoCount = [] { return -1; }, VariantCount = [] { return -1; };

    void Start();
    void LateUpdate();

private:
    static constexpr int kPeriod = 12;  // frames after which settings that take turns come round

    // What the engine counts; -1: it does not.
    struct Readings {
        int64_t gfx = -1, texMem = -1, texCount = -1, meshMem = -1, meshCount = -1;  // bytes and numbers
        int spawned = 0, pso = -1, variants = -1;
        static Readings Now();
    };
    // The usual length of a frame, of the last 120.
    struct Usual {
        List<float> ring;
        int next = 0;
        float median = 16.7f;  // ms
        void Add(float ms, bool sort);
        bool IsKnown() const { return ring.size() >= 30; }
    };
    // A line that waits for what the graphics card says about its frame.
    struct Pending {
        int frame = 0;
        std::string head;
        double main = 0, render = 0, gpu = 0;  // ms
        void Write() const;
    };
    struct Window {
        double start = 0;
        int frames = 0, over25 = 0, over33 = 0, over50 = 0, over100 = 0, lines = 0, hitches = 0;
        int pso = 0, variants = 0, spawned = 0;
        float longest = 0;             // ms
        int64_t gfx = 0, texture = 0;  // bytes more than before
    };
    struct Totals {
        int frames = 0, hitches = 0, over50 = 0, over100 = 0, pso = 0, variants = 0, dropped = 0, ours = 0;
        float longest = 0;
    };
    struct Histogram {
        std::array<int, 101> counts{};  // by whole milliseconds; the last one for all longer frames
        double sum = 0;
        int frames = 0;
    };
    struct Mean {
        double sum = 0;
        int count = 0;
        void Add(double value) { sum += value, ++count; }
    };
    struct Phases {
        std::array<Mean, kPeriod> frame, gpu;
    };

    void TakeTimings();
    void AddToHistogram(float ms);
    void NoteHitch(float ms, const Readings& now);
    void WriteDue();
    void Count(float ms, const Readings& now);
    void EndWindow();

    static inline Ref<GraphicsBenchHitchProbe> instance;
    static inline int probeFrame = -10;
    static inline std::string probeName = "-";

    std::optional<Readings> before;
    Usual usual;
    List<Pending> pending;
    Window window;
    Totals totals;
    std::map<std::pair<int, int>, Histogram> histograms;  // by pass and 250 m
    std::map<std::string, Phases> phases;                 // by what is compared
    uint64_t lastStamp = 0;                               // of the newest timing that was taken
    int64_t timingsTaken = 0;
};
