/*
 * Writes a settings draft as a single line of key=value pairs separated by blanks. The first group
 * is told in every case, the second only where a value differs from its "not asked for" state, and
 * the number of segments and unknown keys close the line. Everything is appended to one string in
 * a fixed order, and the draft itself is not changed.
 */
#include "bench/settings/detail/draft.h"
#include "engine/text/words.h"

std::string SwitchFileDraft::Summary() const {
    const auto list = [](const List<std::string>& items) { return Join(items, ","); };
    // Join works on texts, so the enum values are turned into their names first.
    List<std::string> modeNames;
    for (const ResMode mode : modes) modeNames.push_back(EnumName(mode));

    std::string text = Format("tag={0} tiers={1} modes={2} arms={3} mb={4} poses={5} poseTiers={6} ", Tag, list(tiers),
                              list(modeNames), list(arms), MotionBlur, list(poses), list(poseTiers));
    text += Format("poseCycles={0} poseFrames={1} poseTraffic={2} poseKnobs={3} poseBurst={4}/{5:0.00} rounds={6} ", PoseCycles,
                   PoseFrames, PoseTraffic, PoseKnobs, PoseBurst, PoseDolly, rounds);
    text += Format("laps={0:0.000} seconds={1:0.0} warmup={2:0.0} preset={3} speed={4:0.0} ", laps, seconds, warmupSeconds,
                   Preset(), speed);
    text += Format("targetFps={0} block={1} settle={2} gpuLag={3} window={4:0.0} quit={5} ", targetFps, BlockFrames, SettleFrames,
                   GpuLag, WindowSeconds, QuitWhenDone);
    // An empty list of blocks shows as "-", so that the key keeps a visible value. Of
    // blocksOfState only the size is told.
    text += Format("states={0} blocks={1} stateBlocks={2} customProof={3} traffic={4} ", list(states),
                   blocks.empty() ? "-" : list(blocks), blocksOfState.size(), CustomProof, traffic);
    text += Format("trace={0} hitch={1} hitchMs={2:0.0} thermalGate={3} drive={4} ", Trace, Hitch, HitchMs, thermalGate, drive);
    // The parts of "auto" run together: 120 km/h, 500 m and 3 passes begin as
    // "auto=120kmh/500m/x3/", followed by the lane, "@" and the start.
    text += Format("auto={0:0}kmh/{1:0}m/x{2}/{3}@{4:0} gameTier={5} warmup={6} car={7} ", AutoKmh, AutoMeters, AutoPasses,
                   AutoLane, AutoStart, GameTier, Warmup, Car);
    text +=
        Format("gameCustom={0} applyAtMenu={1} camMode={2} mtlProbe={3} lowKnobs={4} abKnobs={5} abBlock={6:0}/{7:0}/{8}f ",
               GameCustom, ApplyAtMenu, CamMode, MtlProbe, LowKnobs, AbKnobs, AbBlockSeconds, AbSettleSeconds, AbSettleFrames);
    text += Format("scene={0} race={1} track={2} postEnd={3:0} rivalCopies={4} hold={5} levels={6} assetCensus={7} ", Scene, Race,
                   Track, PostEndSeconds, RivalCopies, Hold, Levels, AssetCensus);

    // What is only told when it was asked for
    const auto add = [&](bool asked, std::string_view format, const auto&... values) {
        if (asked) text += Format(format, values...);
    };
    add(BallastMB > 0, "ballastMB={0} ", BallastMB);
    add(!SwitchTierTo.empty(), "switchTier={0}@{1:0} ", SwitchTierTo, SwitchTierAtSec);
    add(LowMemAtSec > 0, "lowMemAt={0:0} ", LowMemAtSec);
    add(!MemSnap.empty(), "memSnap={0} ", list(MemSnap));
    // Here 0 is a value worth telling, and only a negative number means that nothing was asked;
    // the same holds for GuardAvailMB and PsoWarmBudget.
    add(ShaderChunks >= 0, "shaderChunks={0} ", ShaderChunks);
    add(AsyncUploadMB > 0, "asyncUploadMB={0} ", AsyncUploadMB);
    add(GuardAvailMB >= 0, "guardAvailMB={0} ", GuardAvailMB);
    add(LoadCycles > 0, "loadCycles={0} ", LoadCycles);
    add(GameOverCycles > 0, "gameOverCycles={0} goArms={1} goDriveSec={2:0} ", GameOverCycles, list(GoArms), GoDriveSec);
    // Any one of the three brings out all of them: no PsoWarm, a slice of 4 and a budget of -1
    // read "psoWarm=/4/-1.0".
    add(!PsoWarm.empty() || PsoWarmSlice > 0 || PsoWarmBudget >= 0, "psoWarm={0}/{1}/{2:0.0} ", PsoWarm, PsoWarmSlice,
        PsoWarmBudget);
    add(TraceSplit, "traceSplit=true ");
    add(FpsBench0, "fpsBench0=true ");
    add(PsoNew, "psoNew=true ");
    add(Vup, "vup=true ");
    add(VisNewTo > 0, "visNew={0:0.0}-{1:0.0} ", VisNewFrom, VisNewTo);
    // The slashes appear only with the part behind them: "a" with filter "b" and live gives
    // "a/b/live", without the filter "a/live".
    add(!DrawWarm.empty(), "drawWarm={0}{1}{2}{3} ", DrawWarm, DrawWarmFilter.empty() ? "" : "/", DrawWarmFilter,
        DrawWarmLive ? "/live" : "");
    add(SecEq, "secEq=true ");
    add(Battery, "battery=true ");
    // Told when it is off, the reverse of the switches around it.
    add(!AutoFollow, "autoFollow=false ");
    // Compared with zero rather than tested for being larger, so negative offsets are told too.
    add(AutoOffset != 0, "autoOffset={0:0.00}@{1:0}-{2:0} ", AutoOffset, AutoOffsetFrom, AutoOffsetTo);
    add(Cone, "cone=true coneArms={0} coneShots={1} coneWindow={2:0},{3:0} ", ConeArms, ConeShots, ConeBefore, ConeAfter);
    add(Cone && ConeTrace, "coneTrace=true ");
    add(Impact, "impact=true impactEvery={0:0.0} impactStart={1:0.0} ", ImpactEvery, ImpactStart);
    add(Elp > 0, "elp={0:0.0} ", Elp);
    add(Phys, "phys=true physHitch={0:0}/{1:0}s physZones={2} ", PhysHitchMs, PhysHitchEvery, PhysZones);
    add(!LoadFix.empty(), "loadFix={0} ", LoadFix);
    add(!LoadArms.empty(), "loadArms={0} ", list(LoadArms));
    add(LoadInv, "loadInv=true ");
    add(LoadInvMenu, "loadInvMenu=true ");
    add(LoadProf, "loadProf=true loadProfMs={0:0} ", LoadProfMs);
    add(!BundleMicro.empty(), "bundleMicro={0} microReps={1} microSets={2} ", BundleMicro, MicroReps, list(MicroSets));

    text += Format("segments={0}", Segments.Count());
    // The first character of unknownKeys is dropped, so ",foo,bar" would read "foo,bar". The test
    // for empty has to stay, because substr(1) throws on an empty string.
    return text + (unknownKeys.empty() ? "" : " UNKNOWN_KEYS=" + unknownKeys.substr(1));
}
