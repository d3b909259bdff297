/*
 * Writes a run to a binary file and reads it back. Both ways go through PassReplay, which names
 * the fields once, in their order in the file; the stream object it is given decides whether a
 * field is written or filled. The magic text and the version stand before that and are checked
 * first. Agents are a map in memory and a plain list in the file.
 */
#include "traffic/recording/traffic_replay_data.h"

#include "engine/storage/byte_stream.h"
#include "engine/storage/files.h"

namespace {

// The layout of the file stands once, in PassReplay; one of these two goes through it.
struct ReplayWriting {
    ByteWriter out;

    template <class T>
    void operator()(const T& value) {
        out.Value(value);
    }
    void operator()(const std::string& text) { out.Text(text); }
    // One byte in the file, whatever type lies under the enum; the reader takes one byte too.
    void operator()(TrafficLaneSlot slot) { out.Value(static_cast<uint8_t>(slot)); }
    template <class T, class Pass>
    void Each(const List<T>& items, Pass pass) {
        out.Value(items.Count());
        for (const T& item : items) pass(item);
    }
};

struct ReplayReading {
    ByteReader in;

    template <class T>
    void operator()(T& value) {
        value = in.Value<T>();
    }
    void operator()(std::string& text) { text = in.Text(); }
    // Any byte but 0 is true. Copying a stray byte straight into a bool would be undefined.
    void operator()(bool& truth) { truth = in.Value<uint8_t>() != 0; }
    void operator()(TrafficLaneSlot& slot) { slot = static_cast<TrafficLaneSlot>(in.Value<uint8_t>()); }
    // No room is made for a count: a wrong one runs into the file's end.
    template <class T, class Pass>
    void Each(List<T>& items, Pass pass) {
        // Each item is added empty and filled in place through the reference.
        for (auto count = in.Value<uint32_t>(); count > 0; --count) pass(items.emplace_back());
    }
};

// A fold over the comma runs from left to right, so the order of the arguments is the order in the
// file.
void PassAll(auto& stream, auto&... values) { (stream(values), ...); }

// The run is const when written and not when read, hence the auto parameters. A field added, moved
// or retyped here changes the file, so Version has to change with it, or Read would take old files
// for new ones.
void PassReplay(auto& stream, auto& run, auto& agents) {
    PassAll(stream, run.raceName, run.carName, run.density, run.playerHalfLength, run.playerHalfWidth);
    stream.Each(run.lanes, [&](auto& lane) {
        PassAll(stream, lane.name, lane.slot, lane.playerSide);
        stream.Each(lane.points, [&](auto& point) { stream(point); });
    });
    stream.Each(agents,
                [&](auto& agent) { PassAll(stream, agent.id, agent.kind, agent.halfLength, agent.halfWidth, agent.name); });
    stream.Each(run.frames, [&](auto& frame) {
        PassAll(stream, frame.time, frame.playerPosition, frame.playerYaw, frame.playerSpeedKmh);
        stream.Each(frame.agents, [&](auto& car) { PassAll(stream, car.id, car.position, car.yaw, car.speedKmh, car.crashed); });
    });
    stream.Each(run.events, [&](auto& event) {
        PassAll(stream, event.time, event.kind, event.position, event.otherId, event.playerSpeedKmh);
    });
}

}  // namespace

void TrafficReplayData::Write(const std::string& path) const {
    List<Agent> listed;
    for (const auto& [id, agent] : agents) listed.push_back(agent);
    ReplayWriting writing;
    writing.out.Text(Magic);
    writing(Version);
    PassReplay(writing, *this, listed);
    // All is put together in memory first and handed over in one call.
    Files::Write(path, writing.out.Written());
}

TrafficReplayData TrafficReplayData::Read(const std::string& path) {
    const std::optional<std::string> file = Files::Read(path);
    if (!file) throw FileError(path + ": there is no such file");
    ReplayReading reading{ByteReader(*file)};
    // The version is read only if the magic matched, as the right side of the || is skipped
    // otherwise.
    if (reading.in.Text() != Magic || reading.in.Value<int>() != Version)
        throw EncodingError("Yarış kaydı biçimi tanınmadı: " + path);
    TrafficReplayData run;
    List<Agent> listed;
    PassReplay(reading, run, listed);
    // The key is not in the file by itself but taken from the agent; of two with the same id the
    // later stays.
    for (const Agent& agent : listed) run.agents[agent.id] = agent;
    return run;
}

int TrafficReplayData::FrameIndexAt(float time) const {
    // The search finds the first frame later than the time, and the one before it is wanted. With
    // frames at 10.0, 10.1 and 10.2, a time of 10.15 finds index 2 and gives 1. A time before the
    // first, or an empty list, would give -1 and is raised to 0, so a caller must check for empty
    // frames itself.
    return std::max(static_cast<int>(std::ranges::upper_bound(frames, time, {}, &Frame::time) - frames.begin()) - 1, 0);
}
