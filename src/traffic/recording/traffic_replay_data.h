#pragma once

#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/math/vector.h"
#include "foundation/lanes/lane_kinds.h"

// A run as seen from above, for looking at afterwards what traffic did. Places are x and z in metres, yaws degrees.
struct TrafficReplayData {
    static constexpr std::string_view Magic = "TRREC";
    static constexpr int Version = 1;

    enum class AgentKind : uint8_t { Traffic, Rival, Police };
    enum class EventKind : uint8_t { PlayerHitTraffic, PlayerHitRival, PlayerHitPolice, PlayerHitWorld, TrafficCrashed };

    struct Lane {
        std::string name;
        TrafficLaneSlot slot = TrafficLaneSlot::Left;
        bool playerSide = false;
        List<Vector2> points;
        bool operator==(const Lane&) const = default;
    };
    struct Agent {
        int id = 0;
        AgentKind kind = AgentKind::Traffic;
        float halfLength = 0, halfWidth = 0;
        std::string name;
        bool operator==(const Agent&) const = default;
    };
    struct AgentState {
        int id = 0;
        Vector2 position;
        float yaw = 0, speedKmh = 0;
        bool crashed = false;
        bool operator==(const AgentState&) const = default;
    };
    struct Frame {
        float time = 0;  // s
        Vector2 playerPosition;
        float playerYaw = 0, playerSpeedKmh = 0;
        List<AgentState> agents;
        bool operator==(const Frame&) const = default;
    };
    struct Event {
        float time = 0;
        EventKind kind = EventKind::PlayerHitTraffic;
        Vector2 position;
        int otherId = 0;
        float playerSpeedKmh = 0;
        bool operator==(const Event&) const = default;
    };

    std::string raceName, carName, density;
    float playerHalfLength = 2.3f, playerHalfWidth = 1;
    List<Lane> lanes;
    OrderedMap<int, Agent> agents;  // by their id
    List<Frame> frames;             // in the order of time
    List<Event> events;

    void Write(const std::string& path) const;  // throws FileError, and leaves an older file as it was then
    // Throws FileError when there is none, and EncodingError when it is cut or no recording of this version.
    static TrafficReplayData Read(const std::string& path);

    float StartTime() const { return frames.empty() ? 0 : frames.front().time; }
    float Duration() const { return frames.empty() ? 0 : frames.back().time - StartTime(); }
    int FrameIndexAt(float time) const;  // the last one that is not later; 0 when there is none

    bool operator==(const TrafficReplayData&) const = default;
};
