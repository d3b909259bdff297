// Flies the main camera along a lane at an even speed and measures the picture meanwhile, segment by segment. One at a time.
#pragma once

#include "bench/camera_motion_blur_bench.h"
#include "bench/flight/arm_stats.h"
#include "bench/flight/arms.h"
#include "bench/flight/readings.h"
#include "bench/flight/waypoint_path.h"
#include "engine/render/frame_timings.h"

class CameraBrain;

class BenchFlight : public Component {
public:
    using Bench = CameraMotionBlurBench;
    using Segment = BenchSegment;

    struct Callbacks {
        std::function<void(const std::string& tier)> setTier;
        std::function<void(bool)> setTraffic;
        std::function<void(Transform*)> setTrafficAnchor;  // null: the player's car again
        std::function<void()> onDone;
    };

    [[clang::no_destroy]] static inline Ref<BenchFlight> Instance;
    Bench::Config config;
    Callbacks callbacks;

    float Travelled() const { return travelled; }

    void Start() { StartRoutine(Run()); }
    void LateUpdate();
    void OnDestroy();
    void End();  // with everything as it was before, at once

private:
    static constexpr float kLeastAhead = 0.01f;  // m²: a shorter way has no direction

    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };
    // What a frame was drawn for. Its times are told later, the card's by some frames.
    struct Block {
        int arm = -1;   // none
        int frame = 0;  // within the block
    };
    struct Measuring {
        std::function<void(int arm)> onSwitch;
        std::function<void(const Block& of)> onFrame;  // the one before
        std::function<void(const FrameTiming& timing, const Block& of)> onTiming;
        std::function<void(float middle)> onWindow;  // m along the path
    };
    struct Before {  // a measurement
        float temperature = Readings::ReadBatteryTemperature();
        int64_t frequency = Readings::ReadBigCoreFreq();
    };
    struct SegmentTexts {
        std::string resolution, arm, state;
    };
    struct Phase {  // of a cycle of blocks, over all of its repetitions
        double gpuSum = 0;
        int count = 0;
    };

    // --- the run ---
    Routine Run();
    bool TakeOff();  // false where there is nothing to fly along
    Routine FlySegments();
    Routine MeasureSegment(int s, const Segment& segment, SegmentTexts texts);
    Routine LogVista();
    Routine Cooldown();
    Routine CooldownUntil(std::function<bool()> isCool, double logEvery, std::function<std::string()> reading);
    void HoldCamera(bool hold);
    void Finish();
    void Restore();
    void PlaceCamera();
    Vector3 Ahead() const;                   // along the path, level
    void GoToStart(const Segment& segment);  // so that the measurement begins there
    double DurationOf(const Segment& segment) const;
    std::string Progress(int s) const { return Format("{0}/{1} {2}", s + 1, config.Segments.Count(), config.Segments[s].Tier); }
    void SetTraffic(bool on) const {
        if (callbacks.setTraffic) callbacks.setTraffic(on);
    }

    // --- what the lines tell ---
    void LogProof(int s, const Segment& segment, const SegmentTexts& texts, const ArmStats& preroll, const Before& before,
                  double seconds) const;
    void LogBlocksProof(int s, const Segment& segment, const SegmentTexts& texts, const Before& before, double seconds) const;
    std::string ConditionsText(const Before& before, const Segment& segment, double seconds, bool withPipeline) const;
    static std::string MemoryText();
    static std::string EndText(const Before& before);
    static std::string OrDash(const std::string& text) { return text.empty() ? "-" : text; }

    // --- measuring ---
    Routine MeasureBlocks(double seconds, int armCount, Measuring measuring);
    Routine Measure(double seconds, ArmStats& total, std::function<void(const ArmStats&, float middle)> onWindow,
                    std::vector<Phase>* lagProfile);
    Routine MeasureArms(double seconds, const List<BenchArmSpec>& specs, List<ArmAcc>& total,
                        std::function<void(const List<ArmAcc>&, float middle)> onWindow);
    std::optional<FrameTiming> NewTiming();
    Block& History(int framesAgo) { return history[static_cast<size_t>(Time::Frame() - framesAgo) % history.size()]; }
    bool IsSettled(const Block& block) const { return block.arm >= 0 && block.frame >= config.SettleFrames; }

    // --- scenarios ---
    Routine RunBlocks(int s, const Segment& segment, SegmentTexts texts);
    Routine RunTraffic(int s, const Segment& segment, SegmentTexts texts);
    Routine RunPose(int s, const Segment& segment);
    Routine RunPoseArms(int s, const Segment& segment, std::string knob);
    Routine ZBurst(std::string where, Vector3 from, std::string file);
    Routine RunPoseTraffic(std::string where, std::string place);
    Routine RunCustomProof();
    void UpdateTrafficAnchor();
    void DropTrafficAnchor();

    LanePath path;
    float travelled = 0;  // m along it
    Ref<Camera> camera;
    Ref<CameraBrain> brain;
    std::optional<Pose> heldPose;
    Ref<Transform> trafficAnchor;

    SegmentStates states;
    PictureArms arms;
    std::array<Block, 64> history;
    Block current;
    uint64_t lastTimingStamp = 0;

    struct Saved {
        bool blurEnabled;
        int blurLevel;
    };
    std::optional<Saved> saved;
    float startTemperature = -1;
    bool restored = false;
};
