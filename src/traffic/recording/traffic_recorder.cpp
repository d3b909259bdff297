/*
 * Samples the player, the traffic and the AI drivers into a TrafficReplayData, and draws such a
 * run again as flat outlines. The record step adds the recorder beside the traffic controller.
 * Enabling it starts a new run with the lanes in it, LateUpdate then appends frames, and contacts
 * come in as events between them. A contact is looked up among the agents that the frames have
 * listed, so a car has a kind only once a frame has held it. Recording and drawing meet only in
 * the run, which goes from one step to the other through a file.
 */
#include "traffic/recording/traffic_recorder.h"

#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/debug_lines.h"
#include "engine/scripted_player/script.h"
#include "engine/storage/files.h"
#include "foundation/events/in_game.h"
#include "race_ai/core/rival_ai.h"
#include "traffic/car/traffic_car.h"
#include "traffic/spawning/traffic_controller.h"

DESCRIBE(TrafficRecorder) { FIELD(interval); }

namespace {

using AgentKind = TrafficReplayData::AgentKind;
using EventKind = TrafficReplayData::EventKind;

Vector2 FromAbove(Vector3 point) { return {point.x, point.z}; }
Vector3 OnGround(Vector2 point) { return {point.x, 0, point.y}; }
int IdOf(const Transform& car) { return static_cast<int>(car.Id()); }

void DrawCar(Vector2 position, float yaw, float halfWidth, float halfLength, Color color) {
    DebugLines::Box({{}, {halfWidth, 0, halfLength}}, color, 1,
                    Matrix::Place(OnGround(position), Quaternion::Euler(0, yaw, 0), Vector3::One()));
}

// Waits until a controller knows its player, since the recorder reads the player's name as soon as
// it is enabled. The obstacle text says what the step is waiting for.
Routine Record(ScriptStep& step) {
    step.obstacle = "there is no traffic around a player";
    Ref<TrafficController> traffic;
    while (!(traffic = Scenes::FindFirst<TrafficController>()) || !traffic->player) co_await NextFrame();
    const Ref<TrafficRecorder> recorder = traffic->object->Add<TrafficRecorder>();
    co_await Seconds(step.json.Get("for", 10.0));
    // The scene may have gone during the wait, and the recorder with it; the reference is then
    // null and there is no run to write.
    if (!recorder) throw std::runtime_error("the race was left before its recording was complete");
    recorder->Run().Write(Files::Inside(Files::PersistentFolder(), step.Text()).value());
    Destroy(recorder);
}

Routine Replay(ScriptStep& step) {
    const TrafficReplayData run = TrafficReplayData::Read(Files::Inside(Files::PersistentFolder(), step.Text()).value());
    if (run.frames.empty()) throw std::runtime_error(step.Text() + " holds no frame");
    // "at" counts from the first frame, while frames hold the game's clock: with a first frame at
    // 35 s, "at" 12 looks up 47 s.
    const float time = run.StartTime() + step.json.Get("at", 0.f);
    const TrafficReplayData::Frame& frame = run.frames[run.FrameIndexAt(time)];
    const Ref<Camera> camera = SceneObject::Make("Replay")->Add<Camera>();
    const Quaternion heading = Quaternion::Euler(0, frame.playerYaw, 0);
    // 150 m above a point 90 m ahead of the player, looking straight down, so that more of the
    // road ahead is in view than of the road behind.
    camera->transform->SetPose(OnGround(frame.playerPosition) + heading * Vector3{0, 150, 90},
                               heading * Quaternion::Euler(90, -90, 0));
    camera->clear = ClearMode::Color;
    // No layer of the scene is drawn, which leaves the lines on a plain ground.
    camera->cullingMask = 0;
    camera->order = 100;
    TrafficRecorder::Draw(run, time);
    Destroy(camera->object, 1);
    co_await NextFrame();
}

const ScriptStep::Kind record("record", &Record, {"for"}), replay("replay", &Replay, {"at"});

}  // namespace

void TrafficRecorder::OnEnable() {
    traffic = Get<TrafficController>();
    // Assigning a whole new run also drops the frames and events of an earlier one. The player's
    // half sizes are not set here and keep their defaults.
    run = {.raceName = transform->Root()->object->name,
           .carName = traffic->player->object->name,
           .density = EnumName(traffic->Density())};
    for (int i = 0; i < traffic->LaneCount(); ++i) {
        const TrafficMergedLane& lane = *traffic->Lanes()[i];
        run.lanes.push_back({lane.name, lane.slot, traffic->Lanes().IsOnPlayerSide(i)});
        for (const Vector3 point : lane.waypoints) run.lanes.back().points.push_back(FromAbove(point));
    }
    subscriptions.Add(Quenbrel::InGameSystem::EventManager::OnPlayerVehicleContact,
                      Bind<&TrafficRecorder::OnPlayerVehicleContact>(this));
}

void TrafficRecorder::OnDisable() { subscriptions.Clear(); }

void TrafficRecorder::LateUpdate() {
    const auto now = static_cast<float>(Time::Now());
    // The first frame is taken at once, later ones at the first update that is at least an
    // interval after the last: after 12.00 s, with 0.1, the next comes at 12.10 s or a little
    // later. Crashes are looked for only in these frames, so their events can be late by as much.
    if (!traffic->player || (!run.frames.empty() && now < run.frames.back().time + interval)) return;
    const Transform& player = *traffic->player;
    // The frame has to be in the list before any car is added, as AddCar writes to the last one.
    // Speeds are turned from m/s to km/h: 20 becomes 72.
    run.frames.push_back(
        {now, FromAbove(player.Position()), player.Rotation().EulerAngles().y, traffic->GetPlayerSpeed() * 3.6f});
    for (const Ref<TrafficCar>& car : traffic->ActiveTrafficCars())
        if (car && car->IsObjectActive())
            AddCar(*car->transform, {0, AgentKind::Traffic, car->HalfLength, car->HalfWidth}, car->EffectiveSpeed(),
                   car->IsCrashed());
    for (const Ref<Torvex_RivalAI>& driver : Scenes::FindAll<Torvex_RivalAI>())
        if (const Ref<RigidBody> body = driver->Body()) {
            // A driver that is not a race rival is taken for police. Both are given the player's
            // half sizes.
            const AgentKind kind = Torvex_RivalAI::IsRaceRival(body) ? AgentKind::Rival : AgentKind::Police;
            AddCar(*body->transform, {0, kind, run.playerHalfLength, run.playerHalfWidth}, body->Velocity().Length(), false);
        }
}

void TrafficRecorder::AddCar(const Transform& car, TrafficReplayData::Agent agent, float speed, bool crashed) {
    agent.id = IdOf(car);
    agent.name = car.object->name;
    // Written anew with each frame, so the run keeps the latest name, kind and size of an id.
    run.agents[agent.id] = agent;
    run.frames.back().agents.push_back(
        {agent.id, FromAbove(car.Position()), car.Rotation().EulerAngles().y, speed * 3.6f, crashed});
    // A wreck gives one event, when its id first enters the set. Being seen whole takes it out
    // again, so the same id can crash a second time; a wreck that just vanishes stays in.
    if (!crashed) wrecks.erase(agent.id);
    else if (wrecks.insert(agent.id).second) AddEvent(EventKind::TrafficCrashed, car, agent.id);
}

void TrafficRecorder::AddEvent(EventKind kind, const Transform& at, int otherId) {
    run.events.push_back(
        {static_cast<float>(Time::Now()), kind, FromAbove(at.Position()), otherId, traffic->GetPlayerSpeed() * 3.6f});
}

void TrafficRecorder::OnPlayerVehicleContact(Ref<Transform> other) {
    constexpr double kOneContactWithin = 0.5;  // s
    constexpr EventKind kHitOf[] = {EventKind::PlayerHitTraffic, EventKind::PlayerHitRival, EventKind::PlayerHitPolice};
    // What is not among the agents, or is null, gets id 0 and counts as the world, so all such
    // things share one contact time.
    const TrafficReplayData::Agent* agent = other ? run.agents.Find(IdOf(*other)) : nullptr;
    const int id = agent ? agent->id : 0;
    // The time is renewed by each touch, so a long scrape is one event. Touches at 10.0, 10.3 and
    // 10.7 s are one contact, for no gap reaches 0.5 s; one at 11.3 s starts another.
    const bool goesOn = Time::Now() - std::exchange(lastTouched[id], Time::Now()) < kOneContactWithin;
    // The kind is the index into kHitOf, whose order must stay that of AgentKind.
    if (!goesOn) AddEvent(agent ? kHitOf[static_cast<int>(agent->kind)] : EventKind::PlayerHitWorld, *traffic->player, id);
}

void TrafficRecorder::Draw(const TrafficReplayData& run, float time) {
    constexpr Color kLane = {0.3f, 0.3f, 0.3f, 1}, kPlayer = {0.8f, 1, 0.1f, 1}, kWreck = {1, 0.1f, 0.1f, 1},
                    kRacer = {0.2f, 0.6f, 1, 1};
    // Lanes come before the test for frames, so a run without any still shows its road.
    for (const TrafficReplayData::Lane& lane : run.lanes)
        for (int i = 1; i < lane.points.Count(); ++i)
            DebugLines::Line(OnGround(lane.points[i - 1]), OnGround(lane.points[i]), kLane, 1);
    if (run.frames.empty()) return;
    const TrafficReplayData::Frame& frame = run.frames[run.FrameIndexAt(time)];
    DrawCar(frame.playerPosition, frame.playerYaw, run.playerHalfWidth, run.playerHalfLength, kPlayer);
    for (const TrafficReplayData::AgentState& car : frame.agents) {
        const TrafficReplayData::Agent* agent = run.agents.Find(car.id);
        // Without its agent a car has no size to be drawn with.
        if (!agent) continue;
        const Color whole = agent->kind == AgentKind::Traffic ? Color::White() : kRacer;
        DrawCar(car.position, car.yaw, agent->halfWidth, agent->halfLength, car.crashed ? kWreck : whole);
    }
    // Events pile up: each one up to the given time is shown, not just those of this frame.
    for (const TrafficReplayData::Event& event : run.events)
        if (event.time <= time) DebugLines::Ball(OnGround(event.position), 2, kWreck, 1);
}
