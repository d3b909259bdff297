#include "engine/timeline/timeline_player.h"

#include "engine/camera/camera_brain.h"
#include "engine/time/clock.h"

DESCRIBE(TimelinePlayer::Reaction) {
    FIELD(signal);
    FIELD(calls);
}

DESCRIBE(TimelinePlayer) {
    FIELD(timeline);
    FIELD(cameras);
    FIELD(reactions);
    Operation("Play", &Self::Play);
    Operation("Stop", &Self::Stop);
}

void TimelinePlayer::Play() {
    if (playing || !timeline) return;
    playing = true;
    JumpTo(0);
}

void TimelinePlayer::Stop() {
    if (!std::exchange(playing, false)) return;
    ReleaseBrains();
    OnStopped();
}

void TimelinePlayer::OnDisable() {
    if (std::exchange(playing, false)) ReleaseBrains();
}

void TimelinePlayer::JumpTo(float seconds) {
    position = seconds;
    const auto isAhead = [seconds](const Ref<TimelineMarker>& marker) { return marker->time >= seconds; };
    nextMarker = static_cast<size_t>(std::ranges::find_if(timeline->markers, isAhead) - timeline->markers.begin());
    if (playing) ShowShots();
}

void TimelinePlayer::Update() {
    if (!playing) return;
    position = std::min(position + Time::Delta(), timeline->duration);
    ShowShots();
    SendSignalsUpTo(position);
    if (position >= timeline->duration) Stop();
}

void TimelinePlayer::SendSignalsUpTo(float seconds) {
    while (playing && nextMarker < timeline->markers.size() && timeline->markers[nextMarker]->time <= seconds) {
        const Ref<TimelineSignal> signal = timeline->markers[nextMarker++].As<TimelineSignal>();
        for (Reaction& reaction : reactions)
            if (signal && reaction.signal == signal->signal) reaction.calls();
    }
}

void TimelinePlayer::ShowShots() const {
    for (const TimelineTrack& track : timeline->tracks) {
        const Ref<CameraBrain>* brain = brains.Find(track.name);
        if (!brain || !*brain) continue;
        std::vector<CameraBrain::Shot>& shots = (*brain)->timelineShots;
        shots.clear();
        float fadeEnd = 0;
        for (const CameraShotClip& clip : track.clips) {
            if (position < clip.start || position >= clip.end) continue;
            const float weight = shots.empty() ? 1 : Evaluate(clip.ease, InverseLerp(clip.start, fadeEnd, position));
            shots.push_back({CameraNamed(clip.camera), weight});
            fadeEnd = clip.end;
        }
    }
}

void TimelinePlayer::ReleaseBrains() const {
    for (const auto& [track, brain] : brains)
        if (brain) brain->timelineShots.clear();
}

Ref<VirtualCameraBase> TimelinePlayer::CameraNamed(const std::string& name) const {
    if (const Ref<VirtualCameraBase>* listed = cameras.Find(name)) return *listed;
    const Transform* below = transform->FindDeep(name);
    return below ? below->Get<VirtualCameraBase>() : nullptr;
}
