// The file that tells the benchmark what to do.
#include <gmock/gmock.h>

#include "bench/camera_motion_blur_bench.h"

namespace {

using Bench = CameraMotionBlurBench;
using testing::EndsWith;
using testing::HasSubstr;

struct Parsed {
    bool good;
    Bench::Config config;
    std::string summary;
    explicit Parsed(std::string_view text) { good = Bench::TryParseConfig(text, config, summary); }
};

// "warmup Medium A 60s; measure Medium A 0.33@0.00 ..."
std::string Flight(const Bench::Config& config) {
    std::string text;
    for (const BenchSegment& segment : config.Segments) {
        text += Format("{0} {1} {2}{3}", segment.Role, segment.Tier, segment.Mode, segment.Round);
        text +=
            segment.Seconds > 0 ? Format(" {0}s", segment.Seconds) : Format(" {0:0.00}@{1:0.00}", segment.Laps, segment.Start);
        for (const std::string& more : {segment.Arm, segment.Pose, segment.State}) text += more.empty() ? "" : " " + more;
        for (const std::string& block : segment.Blocks) text += " [" + block + "]";
        text += "; ";
    }
    return text;
}

TEST(SwitchFile, AnEmptyOneFliesThreeRoundsAndSaysSo) {
    const Parsed empty("");
    ASSERT_TRUE(empty.good);
    EXPECT_EQ(
        empty.summary,
        "tag=manual tiers=Medium modes=A,B,C arms= mb=True poses= poseTiers=High,Ultra poseCycles=3 poseFrames=30 "
        "poseTraffic=False "
        "poseKnobs= poseBurst=0/0.50 rounds=3 laps=1.000 seconds=0.0 warmup=60.0 preset=L3 speed=55.0 targetFps=120 block=16 "
        "settle=6 "
        "gpuLag=3 window=2.0 quit=True states= blocks=- stateBlocks=0 customProof=False traffic=False trace=False hitch=False "
        "hitchMs=40.0 thermalGate=1 drive=bench auto=110kmh/6000m/x2/Lane_10@8384 gameTier= warmup= car= gameCustom= "
        "applyAtMenu=False camMode= mtlProbe=False lowKnobs= abKnobs= abBlock=12/2/0f scene=race race=freeride track= postEnd=15 "
        "rivalCopies=0 hold=False levels= assetCensus=False segments=10");
    EXPECT_EQ(Flight(empty.config),
              "warmup Medium A0 60s; "
              "measure Medium A1 0.33@0.00; measure Medium B1 0.33@0.33; measure Medium C1 0.33@0.67; "
              "measure Medium B2 0.33@0.00; measure Medium C2 0.33@0.33; measure Medium A2 0.33@0.67; "
              "measure Medium C3 0.33@0.00; measure Medium A3 0.33@0.33; measure Medium B3 0.33@0.67; ");
}

TEST(SwitchFile, EveryKindOfFlight) {
    const struct {
        const char *text, *flight;
    } cases[] = {
        {"modes=a\nrounds=1\nseconds=30\nwarmupSeconds=0\nmbLevel=4", "measure Medium A1 30s; "},
        {"modes=1,d\nrounds=2\nseconds=1\nwarmupSeconds=0\narms=rpd0\nstates=ldr,fsr\nblocks=base\nblocks.fsr=post,post+fxaa",
         "measure Medium A1 1s rpd0 ldr [base]; measure Medium A1 1s rpd0 fsr [post] [post+fxaa]; "
         "measure Medium D1 1s rpd0 ldr [base]; measure Medium D1 1s rpd0 fsr [post] [post+fxaa]; "
         "measure Medium A2 1s rpd0 fsr [post] [post+fxaa]; measure Medium D2 1s rpd0 ldr [base]; "
         "measure Medium D2 1s rpd0 fsr [post] [post+fxaa]; measure Medium A2 1s rpd0 ldr [base]; "},
        {"traffic=1\ntiers=Low,High\nwarmupSeconds=5\nblocks.=post,shOff",
         "warmup Low A0 5s; traffic Low Keep1 45s [post]; traffic Low Keep1 45s [shOff]; "
         "traffic High Keep1 45s [post]; traffic High Keep1 45s [shOff]; "},
        {"poseDir.a=10,5\npose.a=1,2,3\nposes=a\nrounds=0\nwarmupSeconds=0",
         "pose High Keep0 0.00@-1.00 a; pose Ultra Keep0 0.00@-1.00 a; "}};
    for (const auto& [text, flight] : cases) {
        const Parsed file(text);
        EXPECT_TRUE(file.good) << file.summary;
        EXPECT_EQ(Flight(file.config), flight) << text;
    }
    const Parsed pose("poseDir.a=10,5\npose.a=1,2,3");
    const PoseDef& a = pose.config.Poses.at("a");
    EXPECT_TRUE(a.HasDir && a.Yaw == 10 && a.Pitch == 5 && a.Position == Vector3(1, 2, 3));
    EXPECT_EQ(Parsed("mbLevel=4").config.Segments[0].Preset, "L4");
}

TEST(SwitchFile, AWrongOneIsRefusedWithOneClearLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"speed=20\ngpuLag = 9 # frames\nspeed=x", "bad value gpuLag=9"},
        {"modes=a,x", "bad value modes=a,x"},
        {"modes=", "invalid schedule"},
        {"tiers=", "invalid schedule"},
        {"tiers=high", "bad value tiers=high"},
        {"rounds=0", "invalid schedule"},
        {"rounds=2147483647", "invalid schedule"},
        {"laps=0", "invalid schedule"},
        {"blockFrames=6", "invalid schedule"},
        {"poseFrames=8", "invalid schedule"},
        {"poses=a", "invalid schedule missing pose.a"},
        {"poseDir.b=10,5", "poseDir.b has no pose.b"},
        {"pose.b=10,5", "bad value pose.b=10,5"},
        {"blocks.ldr=", "bad value blocks.ldr="},
        {"gameTier=High\ngameCustom=post", "gameTier and gameCustom are exclusive"},
        {"goArms=c2, c4", "bad value goArms=c2, c4"},
        {"captureArms=base | mip1", "bad value captureArms=base | mip1"},
        {"visNew=250-100", "bad value visNew=250-100"},
        {"speed=1,5", "bad value speed=1,5"},
        {"seconds=1e999", "bad value seconds=1e999"},
        {"race=race", "bad value race=race"},
        {"camMode=0", "bad value camMode=0"},
        {"camMode=cockpit", "bad value camMode=cockpit"},
        {"autoKmh=10", "bad value autoKmh=10"},
        {"thermBat=35,37", "bad value thermBat=35,37"},
    };
    Bench::Speed = 42;
    for (const auto& [text, error] : cases) {
        const Parsed file(text);
        EXPECT_FALSE(file.good) << text;
        EXPECT_EQ(file.summary, error);
    }
    EXPECT_EQ(Bench::Speed, 42);
    EXPECT_TRUE(Parsed("speed=20").good);
    EXPECT_EQ(Bench::Speed, 20);
    EXPECT_TRUE(Parsed("").good);
    EXPECT_EQ(Bench::Speed, 55);
}

TEST(SwitchFile, TellsWhatWasAskedFor) {
    const std::pair<const char*, const char*> cases[] = {
        {"Tiers=High\n# tiers=Low\ntiers\n=3\nTiers=Low", " segments=10 UNKNOWN_KEYS=Tiers Tiers"},
        {"tag=a=b # twice", "tag=a=b tiers="},
        {"gpuLag=8\r\nquit=false\r\n", "gpuLag=8 window=2.0 quit=False "},
        {"drive=auto\nautoStart=500", "drive=auto auto=110kmh/6000m/x2/Lane_10@500 "},
        {"psoWarm=2", "psoWarm=On/0/-1.0 "},
        {"psoWarm=force\npsoWarmBudget=0", "psoWarm=force/0/0.0 "},
        {"camMode=3", "camMode=Bonnet "},
        {"visNew=100-250", "visNew=100.0-250.0 "},
        {"drawWarm=all\ndrawWarmFilter=Car\ndrawWarmLive=1", "drawWarm=all/Car/live "},
        {"autoOffset=-7\nautoOffsetAt=900,1700\nautoFollow=0", "autoFollow=false autoOffset=-7.00@900-1700 "},
        {"cone=1\nconeTrace=1\nconeArms=on|off+shots",
         "cone=true coneArms=on|off+shots coneShots=24 coneWindow=100,300 coneTrace=true "},
        {"gameOverCycles=2\ngoArms=c2,c4+u1", "gameOverCycles=2 goArms=c2,c4+u1 goDriveSec=8 "},
        {"memSnap=menu,raceStart\nballastMB=5", "ballastMB=5 memSnap=menu,raceStart "},
        {"switchTierTo=Low\nswitchTierAtSec=5", "switchTier=Low@5 "},
        {"phys=1\nphysHitch=200", "phys=true physHitch=200/6s physZones=False "},
        {"bundleMicro=a\nloadProf=1", "loadProf=true loadProfMs=100 bundleMicro=a microReps=4 microSets=lz4,unc "},
    };
    for (const auto& [text, part] : cases) {
        const Parsed file(text);
        EXPECT_TRUE(file.good) << text;
        EXPECT_THAT(file.summary, HasSubstr(part));
    }
    EXPECT_EQ(Parsed("drive=manual").config.ManualSeconds, 600);
    EXPECT_EQ(Parsed("drive=auto").config.ManualSeconds, 1200);
    EXPECT_EQ(Parsed("drive=auto\nseconds=7").config.ManualSeconds, 7);
}

}  // namespace
