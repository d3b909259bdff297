// What the switch file can ask of the benchmark. docs/bench.md tells the keys that one needs; settings/ reads them all.
#pragma once

#include "engine/core.h"

enum class ResMode { Keep, A, B, C, D };  // how many pixels the scene gets

// One timed part of a flight.
struct BenchSegment {
    std::string Tier, Preset;  // "Medium", "L3"
    ResMode Mode = ResMode::Keep;
    std::string Role = "measure";
    int Round = 0;
    float Seconds = 0;
    float Laps = 0;
    float Start = -1;  // share of the path; -1: from where the camera is
    std::string Arm;
    std::string Pose;
    std::string State;
    List<std::string> Blocks;
};

// A place from which the camera looks at the road.
struct PoseDef {
    std::string Name;
    Vector3 Position;
    bool HasDir = false;
    float Yaw = 0, Pitch = 0;  // degrees
};

struct BenchConfig {
    List<BenchSegment> Segments;
    std::map<std::string, PoseDef> Poses;
    bool MotionBlur = true;
    int PoseCycles = 3, PoseFrames = 30, PoseSettle = 8;
    float PoseYaw = 12, PosePitch = 3;  // degrees
    bool PoseTraffic = false;
    std::string PoseKnobs;
    int PoseBurst = 0;       // frames
    float PoseDolly = 0.5f;  // m

    std::string Tag = "manual";  // of the run, in lines and names of files
    bool QuitWhenDone = false;
    int BlockFrames = 12, SettleFrames = 3;
    int GpuLag = 3;           // frames
    float WindowSeconds = 2;  // of one reading
    bool CustomProof = false;
    float ShotEvery = 15;     // s
    float TrafficSpeed = 25;  // m/s, of the camera
    bool Trace = false;
    bool Hitch = false;
    float HitchMs = 40;

    float ManualSeconds = 0;  // of driving; 0: the camera flies
    bool AutoDrive = false;
    float AutoKmh = 110, AutoMeters = 6000;  // of each pass
    int AutoPasses = 2;
    std::string AutoLane = "Lane_10";
    float AutoStart = 8384;  // m along the lane

    std::string GameTier;
    std::string Warmup;  // a file of graphics states
    std::string PsoWarm;
    int PsoWarmSlice = 0;
    float PsoWarmBudget = -1;
    bool TraceSplit = false;
    bool FpsBench0 = false;
    bool PsoNew = false, Vup = false;
    float VisNewFrom = -1, VisNewTo = -1;  // m
    std::string DrawWarm, DrawWarmFilter;
    bool DrawWarmLive = false;
    bool SecEq = false;
    std::string Car;
    std::string GameCustom;
    bool ApplyAtMenu = false;
    std::string CamMode;
    bool MtlProbe = false;  // there is no such graphics library here

    std::string LowKnobs;
    std::string AbKnobs;
    float AbBlockSeconds = 12, AbSettleSeconds = 2;
    int AbSettleFrames = 0;

    std::string Scene = "race", Race = "freeride", Track;
    float PostEndSeconds = 15;
    int RivalCopies = 0;
    bool Hold = false;
    bool FinishTour = false;
    std::string Levels;
    bool AssetCensus = false;

    std::string CaptureAt;  // m, with commas
    int CaptureFrames = 4, CaptureSettle = 40;
    std::string CaptureArms;
    float MipTraceSeconds = 0;

    int BallastMB = 0;
    float SwitchTierAtSec = 0;
    std::string SwitchTierTo;
    float LowMemAtSec = 0;
    List<std::string> MemSnap;
    int ShaderChunks = -1;
    int AsyncUploadMB = 0;
    int GuardAvailMB = -1;

    int LoadCycles = 0;
    int GameOverCycles = 0;
    List<std::string> GoArms{"c2"};
    float GoDriveSec = 8;

    bool Battery = false;
    std::string ThermAuto, FakeTherm, ThermBat;
    int ThermBudgetFps = 0;

    bool Cone = false;
    std::string ConeArms = "on|off";
    int ConeShots = 24;
    float ConeBefore = 100, ConeAfter = 300;  // m
    float ConeRadius = 60, ConeLaneHalf = 2;  // m
    int ConeMinProps = 5;
    bool ConeTrace = false;

    float AutoOffset = 0;                        // m to the right of the lane ...
    float AutoOffsetFrom = 0, AutoOffsetTo = 0;  // ... between these metres
    bool AutoFollow = true;

    bool Phys = false;
    bool Impact = false;
    float ImpactEvery = 6, ImpactStart = 4;  // s
    float Elp = 0;                           // s
    float PhysHitchMs = 0, PhysHitchEvery = 6;
    bool PhysZones = false;

    std::string LoadFix;
    List<std::string> LoadArms;
    bool LoadProf = false;  // there is no profiler here to record loads with
    float LoadProfMs = 100;
    bool LoadInv = false, LoadInvMenu = false;

    std::string BundleMicro;
    int MicroReps = 4;
    List<std::string> MicroSets{"lz4", "unc"};
};
