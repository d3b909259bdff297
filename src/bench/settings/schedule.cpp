#include "bench/settings/detail/draft.h"
#include "engine/text/words.h"

using Bench = CameraMotionBlurBench;

const List<std::string>& ScheduleDraft::BlocksFor(const std::string& state) const {
    const auto own = blocksOfState.find(state);
    return own == blocksOfState.end() ? blocks : own->second;
}

void CameraDraft::Use() const {
    Bench::Speed = speed;
    Bench::TierSettleSeconds = tierSettle;
    Bench::TargetFrameRate = targetFps;
    Bench::MaxTemperatureRise = maxTempRise;
    Bench::MaxCooldownSeconds = maxCooldown;
    Bench::ThermalGate = thermalGate;
}

std::string SwitchFileDraft::Check() const {
    const auto missing = std::ranges::find_if(poses, [&](const std::string& pose) { return !Poses.contains(pose); });
    const bool nothingToFly = rounds < 0 || (rounds == 0 && poses.empty() && !traffic) || (seconds <= 0 && laps <= 0);
    if (missing != poses.end()) return "invalid schedule missing pose." + *missing;
    constexpr int kMostRounds = 10000;  // all are laid out before the first begins
    if (modes.empty() || tiers.empty() || nothingToFly || rounds > kMostRounds || BlockFrames < 4 ||
        SettleFrames >= BlockFrames || PoseSettle >= PoseFrames) {
        return "invalid schedule";
    }
    return GameTier.empty() || GameCustom.empty() ? "" : "gameTier and gameCustom are exclusive";
}

void SwitchFileDraft::ChooseDrive() {
    AutoDrive = drive == "auto";
    if (drive != "bench") ManualSeconds = seconds > 0 ? seconds : AutoDrive ? 1200 : 600;
}

void SwitchFileDraft::AddSegments() {
    const auto add = [&](const std::string& tier, const char* role) -> BenchSegment& {
        Segments.push_back({.Tier = tier, .Preset = Preset(), .Role = role});
        return Segments.back();
    };
    if (warmupSeconds > 0) {
        BenchSegment& warmup = add(tiers[0], "warmup");
        warmup.Mode = modes[0];
        warmup.Seconds = warmupSeconds;
    }
    for (const std::string& tier : poseTiers) {
        for (const std::string& pose : poses) add(tier, "pose").Pose = pose;
    }
    if (traffic) {
        for (const std::string& tier : tiers) {
            for (const std::string& state : states) {
                const List<std::string>& own = BlocksFor(state);
                for (const std::string& block : own.empty() ? List<std::string>{"base"} : own) {
                    BenchSegment& segment = add(tier, "traffic");
                    segment.State = state;
                    segment.Blocks = {block};
                    segment.Round = 1;
                    segment.Seconds = seconds > 0 ? seconds : 45;
                }
            }
        }
        rounds = 0;
    }

    struct Cell {
        ResMode mode;
        std::string arm, state;
    };
    List<Cell> cells;
    for (const ResMode mode : modes) {
        for (const std::string& arm : arms) {
            for (const std::string& state : states) cells.push_back({mode, arm, state});
        }
    }
    const int count = cells.Count();
    for (const std::string& tier : tiers) {
        for (int round = 1; round <= rounds; ++round) {
            for (int k = 0; k < count; ++k) {
                const Cell& cell = cells[(round - 1 + k) % count];  // each round begins one later
                BenchSegment& segment = add(tier, "measure");
                segment.Mode = cell.mode;
                segment.Arm = cell.arm;
                segment.State = cell.state;
                segment.Blocks = BlocksFor(cell.state);
                segment.Round = round;
                segment.Seconds = seconds;
                if (seconds > 0) continue;
                segment.Laps = laps / float(count);
                segment.Start = float(k) / float(count);
            }
        }
    }
}

bool Bench::TryParseConfig(std::string_view text, Config& config, std::string& summary) {
    SwitchFileDraft draft;
    draft.QuitWhenDone = true;
    draft.BlockFrames = 16;
    draft.SettleFrames = 6;
    summary = draft.ReadLines(text);
    if (summary.empty()) summary = draft.Check();
    const bool understood = summary.empty();
    if (understood) {
        draft.Use();
        draft.ChooseDrive();
        draft.AddSegments();
        summary = draft.Summary();
    }
    config = std::move(draft);
    return understood;
}

List<BenchSegment> Bench::DefaultSegments() {
    static constexpr std::pair<const char*, const char*> kTiersAndPresets[] = {
        {"Medium", "L3"}, {"High", "L3"},  {"High", "L4"},  {"High", "L5"},  {"Ultra", "L5"},
        {"Ultra", "L4"},  {"Ultra", "L3"}, {"Ultra", "L2"}, {"Ultra", "L1"}, {"Ultra", "L5"}};
    List<BenchSegment> segments;
    for (const auto& [tier, preset] : kTiersAndPresets) segments.push_back({.Tier = tier, .Preset = preset});
    return segments;
}
