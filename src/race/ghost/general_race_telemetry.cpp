#include "race/ghost/general_race_telemetry.h"

#include "engine/storage/encoding.h"

namespace {

static_assert(std::endian::native == std::endian::little && sizeof(GeneralRaceTelemetry::PositionTelemetry) == 24);

struct StoredDriftScore {
    float finalScore, currentScore;
};

// Writes into a buffer that doubles when it is full. What it has not filled stays in the stream, as zeros.
class RunWriter {
public:
    explicit RunWriter(size_t capacity) : buffer(capacity, 0) {}
    const std::string& Buffer() const { return buffer; }

    template <class T>
    void Value(const T& value) {
        if (used + sizeof value > buffer.size()) buffer.resize(buffer.size() * 2);
        std::memcpy(buffer.data() + used, &value, sizeof value);
        used += sizeof value;
    }
    template <class T>
    void Values(const List<T>& values) {
        Value(values.Count());
        for (const T& value : values) Value(value);
    }
    // Its length goes first, seven bits a byte.
    void Text(std::string_view text) {
        size_t length = text.size();
        for (; length >= 0x80; length >>= 7) Value(static_cast<uint8_t>(length | 0x80));
        Value(static_cast<uint8_t>(length));
        for (const char letter : text) Value(letter);
    }

private:
    std::string buffer;
    size_t used = 0;
};

// Throws EncodingError where the stream does not hold what it promises.
class RunReader {
public:
    explicit RunReader(std::string_view stream) : rest(stream) {}

    template <class T>
    T Value() {
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    template <class T>
    List<T> Values() {
        const size_t count = Value<uint32_t>();
        RunReader items(Take(count * sizeof(T)));
        List<T> values(count);
        for (T& value : values) value = items.Value<T>();
        return values;
    }
    std::string Text() {
        size_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const auto group = Value<uint8_t>();
            length |= static_cast<size_t>(group & 0x7F) << shift;
            if (group < 0x80) return std::string(Take(length));
        }
        throw EncodingError("the length of a text has no end");
    }

private:
    std::string_view Take(size_t count) {
        if (count > rest.size()) throw EncodingError("the run ends early");
        return std::exchange(rest, rest.substr(count)).substr(0, count);
    }

    std::string_view rest;
};

bool IsFinitePoint(Vector3 point) { return std::isfinite(point.x + point.y + point.z); }

}  // namespace

GeneralRaceTelemetry::Bytes GeneralRaceTelemetry::GetBytes() const {
    List<StoredDriftScore> scores;
    for (const auto& [current, total] : driftScores) scores.push_back({total, current});

    RunWriter out(sizeof(PositionTelemetry) * telemetries.size() + 200);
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
        RunReader in(stream);
        if (in.Value<int>() != Version) return false;
        GeneralRaceTelemetry run;
        run.trackName = in.Text();
        run.spawnIndex = in.Value<uint8_t>();
        run.sampleTimes = in.Values<float>();
        run.telemetries = in.Values<PositionTelemetry>();
        run.boostInputs = in.Values<float>();
        for (const StoredDriftScore score : in.Values<StoredDriftScore>()) run.driftScores.emplace_back(score.currentScore, score.finalScore);
        run.wheelRotations = in.Values<float>();
        record = std::move(run);
        return true;
    } catch (const EncodingError&) {
        return false;
    }
}

bool GeneralRaceTelemetry::IsPlayable(const Bytes& bytes) {
    GeneralRaceTelemetry run;
    const auto isPlace = [](const PositionTelemetry& pose) { return IsFinitePoint(pose.carPosition) && IsFinitePoint(pose.carRotation); };
    const auto isTime = [](float seconds) { return std::isfinite(seconds); };
    return FromBytes(bytes, run) && run.PlayableSamples() >= 2 && std::ranges::all_of(run.telemetries, isPlace) &&
           std::ranges::all_of(run.sampleTimes, isTime);
}
