#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

// One recorded drive, as a ghost plays it. Each list has an entry for each sample.
struct GeneralRaceTelemetry {
    static constexpr int Version = 12;
    static constexpr size_t kMostBytes = 4 << 20;  // unpacked; two minutes take 23 kB
    using Bytes = std::vector<uint8_t>;

    struct PositionTelemetry {
        Vector3 carPosition;
        Vector3 carRotation;  // degrees, 0 to 360
        bool operator==(const PositionTelemetry&) const = default;
    };

    std::string trackName;
    uint8_t spawnIndex = 0;
    List<float> sampleTimes;  // s since the start
    List<PositionTelemetry> telemetries;
    List<float> boostInputs;                    // 1 or more: nitro; where the list has ended, none
    List<std::pair<float, float>> driftScores;  // the running one and the final one
    List<float> wheelRotations;                 // degrees to the right, of the front wheels

    Bytes GetBytes() const;  // little-endian, in gzip
    // False, and an empty record, for another version and for whatever is cut or damaged.
    static bool FromBytes(const Bytes& bytes, GeneralRaceTelemetry& record);

    int PlayableSamples() const { return std::min(sampleTimes.Count(), telemetries.Count()); }
    static bool IsPlayable(const Bytes& bytes);  // it can be read, and leads from somewhere to somewhere

    bool operator==(const GeneralRaceTelemetry&) const = default;
};
