/*
 * Adds frames up into plain sums and counts, which become means, shares and log text when asked
 * for. Callers feed in one frame or one timing at a time: ArmStats sends it to one of two sides by
 * a bool, while ArmAcc is a single arm, of which a caller keeps as many as it compares. Frame
 * times and card times have counts of their own, since the two do not arrive together.
 */
#include "bench/flight/arm_stats.h"

#include "engine/platform/counter.h"

namespace {

// Without samples this gives the word passed in, where MeanOf gives 0.
std::string Share(double sum, int count, const char* none) { return count > 0 ? ToText(sum / count, "0.000") : none; }
double MeanOf(double sum, int count) { return count > 0 ? sum / count : 0; }
double LastOf(std::string_view counter) { return static_cast<double>(Counter::Read(counter).value_or(0)); }

}  // namespace

// Allows 5 % over the even share: 60 frames per second give 16.67 * 1.05 = 17.5 ms. A rate of 0 or
// less counts as 1.
double FrameBudget(int framesPerSecond) { return 1000. / std::max(1, framesPerSecond) * 1.05; }

std::string ArmStats::Side::Inter() const { return InterN > 0 ? ::ToText(static_cast<double>(InterYes) / InterN, "0.00") : "na"; }

void ArmStats::Add(bool on, double dt, double capMs) {
    Side& side = Of(on);
    ++side.DtN, side.DtSum += dt;
    if (capMs >= dt * 1000) ++side.Cap;
}

void ArmStats::AddInter(bool on, bool intermediate) {
    ++Of(on).InterN;
    if (intermediate) ++Of(on).InterYes;
}

void ArmStats::AddTiming(bool on, double gpu, double main, double rend) {
    Side& side = Of(on);
    ++side.GpuN, side.GpuSum += gpu, side.MainSum += main, side.RendSum += rend;
}

std::string ArmStats::ToText() const {
    std::string text = Format("nOff={0} nOn={1} dtOff={2:0.000} dtOn={3:0.000}", Off.DtN, On.DtN, Off.Dt(), On.Dt());
    const std::pair<const char*, double Side::*> sums[] = {
        {"gpu", &Side::GpuSum}, {"main", &Side::MainSum}, {"rend", &Side::RendSum}};
    for (const auto& [name, sum] : sums)
        text += Format(" {0}Off={1} {0}On={2}", name, Share(Off.*sum, Off.GpuN, "nan"), Share(On.*sum, On.GpuN, "nan"));
    return text + Format(" capOff={0:0.000} capOn={1:0.000} interOff={2} interOn={3}", MeanOf(Off.Cap, Off.DtN),
                         MeanOf(On.Cap, On.DtN), Off.Inter(), On.Inter());
}

void ArmAcc::AddFrame(double dt, double capMs) {
    ++DtN, DtSum += dt;
    if (capMs >= dt * 1000) ++Cap;
    // A counter that cannot be read adds 0 while the frame still counts in CN, so one that is
    // never readable shows a mean of 0.
    ++CN, Draws += LastOf("Draw Calls Count"), SetPass += LastOf("SetPass Calls Count"), Verts += LastOf("Vertices Count");
}

std::string ArmAcc::Gpu() const { return Share(GpuSum, GpuN, "nan"); }
std::string ArmAcc::CapShare() const { return ToText(MeanOf(Cap, DtN), "0.000"); }
std::string ArmAcc::Short(const std::string& name) const {
    return Format("{0}:{1:0.000}:{2}:{3}:{4}", name, Dt(), DtN, Gpu(), CapShare());
}
std::string ArmAcc::Stats() const {
    return Format("n={0} dt={1:0.000} gpu={2} cap={3} draws={4:0.0} ", DtN, Dt(), Gpu(), CapShare(), MeanOf(Draws, CN)) +
           Format("setpass={0:0.0} verts={1:0}", MeanOf(SetPass, CN), MeanOf(Verts, CN));
}
