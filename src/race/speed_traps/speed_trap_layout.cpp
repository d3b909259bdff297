#include "race/speed_traps/speed_trap_layout.h"

#include "career/constants/race_rules.h"

List<SpeedTrapLayout::Trap> SpeedTrapLayout::Build(const List<Ref<Transform>>& checkPoints, int startIndex, int finishIndex,
                                                   int trapCount, float targetAverageKmh, const SpeedTrapSettings& settings) {
    if (trapCount < 1 || checkPoints.empty()) return {};
    const int last = checkPoints.Count() - 1;
    startIndex = Clamp(startIndex, 0, last);
    if (finishIndex <= startIndex || finishIndex > last) finishIndex = last;

    List<float> cumulative{0};
    for (int i = startIndex; i < finishIndex; ++i)
        cumulative.push_back(cumulative.back() + Distance(checkPoints[i]->Position(), checkPoints[i + 1]->Position()));
    const float length = cumulative.back();
    float margin = settings.startMarginMeters;
    if (length < 2 * margin) {
        LogError(Format("[SpeedTrap] Rota {0:0} m, başlangıç payı {1:0} m için kısa; pay rotanın dörtte birine indirildi.",
                        length, margin));
        margin = length / 4;
    }

    List<Trap> traps;
    List<float> factors;
    for (int i = 1; i <= trapCount; ++i) {
        const float ideal = margin + (length - margin) * static_cast<float>(i) / static_cast<float>(trapCount);
        const int nearest = NearestIndex(cumulative, ideal);
        const Transform& place = *checkPoints[startIndex + nearest];
        traps.push_back({place.Position(), place.Rotation(), cumulative[nearest]});

        const float bend = DeltaAngle(Heading(checkPoints, startIndex, cumulative, ideal - settings.curvatureWindowMeters),
                                      Heading(checkPoints, startIndex, cumulative, ideal + settings.curvatureWindowMeters));
        factors.push_back(
            Remap(std::abs(bend), 0, settings.maxHeadingDeltaDeg, settings.trapTargetFactorMax, settings.trapTargetFactorMin));
    }
    const List<float> targets = DistributeTargets(factors, targetAverageKmh, settings.trapTargetRoundingKmh);
    for (size_t i = 0; i < traps.size(); ++i) traps[i].TargetKmh = targets[i];
    return traps;
}

int SpeedTrapLayout::NearestIndex(const List<float>& cumulative, float distance) {
    const auto off = [&](float along) { return std::abs(along - distance); };
    return static_cast<int>(std::ranges::min_element(cumulative, {}, off) - cumulative.begin());
}

float SpeedTrapLayout::Heading(const List<Ref<Transform>>& checkPoints, int startIndex, const List<float>& cumulative,
                               float distance) {
    const Vector3 forward = checkPoints[startIndex + NearestIndex(cumulative, distance)]->Forward();
    return std::atan2(forward.x, forward.z) * kToDegrees;
}

List<float> SpeedTrapLayout::DistributeTargets(const List<float>& factors, float averageKmh, int roundingKmh) {
    if (factors.empty()) return {};
    const auto sum = [](const List<float>& values) { return std::accumulate(values.begin(), values.end(), 0.f); };
    const auto count = static_cast<float>(factors.size());
    const auto step = static_cast<float>(std::max(roundingKmh, 1));
    const float mean = sum(factors) / count;

    List<float> targets;
    for (const float factor : factors) targets.push_back(RoundHalfEven(factor * averageKmh / mean / step) * step);
    const float rest = count * averageKmh - sum(targets);
    *std::ranges::max_element(targets) += rest;
    return targets;
}
