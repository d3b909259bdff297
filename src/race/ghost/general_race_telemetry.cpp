/*
 * Turns a recorded drive into one gzip block and back, and judges whether a block can be played.
 * Writing and reading go through the same sequence of values, so the two methods must be changed
 * together, and Version with them. Reading ends in either a complete record or an empty one.
 */
#include "race/ghost/general_race_telemetry.h"

#include "engine/storage/byte_stream.h"

namespace {

// Two points of three 4-byte floats make 24 bytes. Padding or an added field would change the
// stored layout.
static_assert(sizeof(GeneralRaceTelemetry::PositionTelemetry) == 24);

// Stored with the final score first, while the pair in memory has the running score first. Both
// directions swap them.
struct StoredDriftScore {
    float finalScore, currentScore;
};

// One sum tests all three: an infinity or a NaN in any of them leaves the sum infinite or NaN.
bool IsFinitePoint(Vector3 point) { return std::isfinite(point.x + point.y + point.z); }

}  // namespace

GeneralRaceTelemetry::Bytes GeneralRaceTelemetry::GetBytes() const {
    List<StoredDriftScore> scores;
    for (const auto& [current, total] : driftScores) scores.push_back({total, current});

    ByteWriter out(sizeof(PositionTelemetry) * telemetries.size() + 200);
    // Comes first, so that a reader can turn down another version before it reads the rest.
    out.Value(Version);
    out.Text(trackName);
    out.Value(spawnIndex);
    out.Values(sampleTimes);
    out.Values(telemetries);
    out.Values(boostInputs);
    out.Values(scores);
    out.Values(wheelRotations);
    const std::string packed = Gzip(out.Buffer());
    return {packed.begin(), packed.end()};
}

bool GeneralRaceTelemetry::FromBytes(const Bytes& bytes, GeneralRaceTelemetry& record) {
    record = {};
    try {
        const std::string stream = Gunzip(std::string(bytes.begin(), bytes.end()), kMostBytes);
        ByteReader in(stream);
        if (in.Value<int>() != Version) return false;
        // Filled apart from the caller's record and moved over at the end, so an error halfway
        // leaves that one empty.
        GeneralRaceTelemetry run;
        run.trackName = in.Text();
        run.spawnIndex = in.Value<uint8_t>();
        run.sampleTimes = in.Values<float>();
        run.telemetries = in.Values<PositionTelemetry>();
        run.boostInputs = in.Values<float>();
        for (const StoredDriftScore score : in.Values<StoredDriftScore>())
            run.driftScores.emplace_back(score.currentScore, score.finalScore);
        run.wheelRotations = in.Values<float>();
        record = std::move(run);
        return true;
    } catch (const EncodingError&) {
        return false;
    }
}

bool GeneralRaceTelemetry::IsPlayable(const Bytes& bytes) {
    GeneralRaceTelemetry run;
    const auto isPlace = [](const PositionTelemetry& pose) {
        return IsFinitePoint(pose.carPosition) && IsFinitePoint(pose.carRotation);
    };
    const auto isTime = [](float seconds) { return std::isfinite(seconds); };
    // FromBytes has to run first, as it fills the run that the other tests look at. Two samples
    // are the least that playback can move between.
    return FromBytes(bytes, run) && run.PlayableSamples() >= 2 && std::ranges::all_of(run.telemetries, isPlace) &&
           std::ranges::all_of(run.sampleTimes, isTime);
}
