#pragma once

#include "engine/objects/transform.h"

struct SpeedTrapSettings;

// Where the gates of a speed-trap race stand, and what each asks: more on straights, less in bends.
class SpeedTrapLayout {
public:
    struct Trap {
        Vector3 Position;
        Quaternion Rotation;
        float DistanceMeters = 0;  // from the start's checkpoint
        float TargetKmh = 0;
    };

    // Each gate stands on a checkpoint, the last one on the finish's.
    static List<Trap> Build(const List<Ref<Transform>>& checkPoints, int startIndex, int finishIndex, int trapCount,
                            float targetAverageKmh, const SpeedTrapSettings& settings);

    static int NearestIndex(const List<float>& cumulative, float distance);
    static float Heading(const List<Ref<Transform>>& checkPoints, int startIndex, const List<float>& cumulative, float distance);
    // Multiples of the rounding, but for the largest: it takes what makes them average exactly.
    static List<float> DistributeTargets(const List<float>& factors, float averageKmh, int roundingKmh);
};
