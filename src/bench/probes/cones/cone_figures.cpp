#include "bench/probes/cones/cone_figures.h"

#include "bench/ranked.h"

std::string ConeFigures::Mean::ToText() const { return Format("{0:0.0}/{1}", count > 0 ? sum / count : -1, count); }

void ConeFigures::Add(const ConeFigures& pass) {
    Idx.insert(Idx.end(), pass.Idx.begin(), pass.Idx.end());
    for (NearAndFar ConeFigures::*both : {&ConeFigures::Jerks, &ConeFigures::CarAcceleration}) {
        (this->*both).near.Add((pass.*both).near);
        (this->*both).far.Add((pass.*both).far);
    }
    for (int ConeFigures::*count : {&ConeFigures::Frames, &ConeFigures::Tracked, &ConeFigures::Cars, &ConeFigures::Contacts,
                                    &ConeFigures::ContactFrames, &ConeFigures::Drops2, &ConeFigures::N40})
        this->*count += pass.*count;
    for (double ConeFigures::*sum : {&ConeFigures::DtSum, &ConeFigures::SawSum, &ConeFigures::PenaltySum, &ConeFigures::DvAbsSum})
        this->*sum += pass.*sum;
    for (size_t i = 0; i < Steps.size(); ++i) Steps[i] += pass.Steps[i];
    DtMax = std::max(DtMax, pass.DtMax);
    KmhMin = std::min(KmhMin, pass.KmhMin);
    if (pass.KmhIn >= 0) KmhIn = KmhIn < 0 ? pass.KmhIn : std::min(KmhIn, pass.KmhIn);
    ++Passes;
}

std::string ConeFigures::Stats() const {
    constexpr int kMostSorted = 65536;
    const List<float> first(Idx.begin(), Idx.begin() + std::min(Idx.Count(), kMostSorted));
    const Ranked ranked(first);
    const int n = first.Count();
    const double mean = n > 0 ? std::accumulate(first.begin(), first.end(), 0.0) / n : 0;
    const auto per = [](double sum, int count) { return count > 0 ? sum / count : 0; };

    std::string text = Format("frames={0} tracked={1} cars={2} idxN={3} idxMean={4:0.0} idxP95={5:0.0} idxMax={6:0.0} ", Frames,
                              Tracked, Cars, n, mean, ranked.Above(0.95f), ranked.Most());
    text += Format("idxNear={0} idxFar={1} carAccNear={2} carAccFar={3} ", Jerks.near.ToText(), Jerks.far.ToText(),
                   CarAcceleration.near.ToText(), CarAcceleration.far.ToText());
    text += Format("speedSaw={0:0.0} contacts={1} contactFrames={2} ", per(SawSum, ContactFrames), Contacts, ContactFrames);
    text += Format("penaltyKmh={0:0.0} drops2={1} dvAbs={2:0.00} ", PenaltySum, Drops2, per(DvAbsSum, Frames));
    text += Format("kmhIn={0:0} kmhMin={1:0} physMs=na fixMs=na ", KmhIn, KmhMin == FLT_MAX ? -1 : KmhMin);
    text += Format("steps={0}/{1}/{2}/{3}/{4} ", Steps[0], Steps[1], Steps[2], Steps[3], Steps[4]);
    return text + Format("dtMean={0:0.00} dtMax={1:0.0} n40={2}", per(DtSum, Frames), DtMax, N40);
}
