/*
 * Plays a clip in step with the capture, so that a chosen moment of it coincides with the arrest.
 * The constructor looks up the clip, EnsureSource makes the source, and Update then starts,
 * corrects or fades the sound after each step of the chase. Without a source the other methods
 * have nothing to act on, so calling them early does no harm.
 */
#include "race/police/police_catch_stinger.h"

#include "engine/tween/value_tween.h"
#include "foundation/sounds/audio_player_ui.h"

PoliceCatchStinger::PoliceCatchStinger(Transform& parent) : parent(&parent) {
    const UiSoundEntry* entry = AudioPlayerUI_SO::Instance()->Find(UiSound::PoliceCatchStinger);
    if (!entry || entry->clips.empty()) return;
    clip = entry->clips.front();
    volume = entry->volume;
}

void PoliceCatchStinger::EnsureSource() {
    if (stingerSource || !clip) return;
    stingerSource = SceneObject::Make("Police Catch Stinger Audio", parent.Get())->Add<AudioSource>();
    stingerSource->SetClip(clip);
    stingerSource->priority = 0;
    stingerSource->group = AudioPlayerUI_SO::Instance()->audioMixerGroupUI;
    clip->LoadData();
}

void PoliceCatchStinger::Update(bool breached, float bustedDuration, float captureTime) {
    if (!stingerSource || paused) return;
    if (!breached) return FadeOut();
    const PoliceCatchStingerSettings& settings = AudioPlayerUI_SO::Instance()->policeCatchStinger;
    // The seconds left until the arrest are taken from the peak: with the peak at 4 s, a duration
    // of 5 and a capture of 2, 3 s are left and the clip should be at 1 s.
    const double wanted = settings.peakTime - (bustedDuration - captureTime);
    if (wanted < 0) return;  // the arrest is further off than the clip is long

    // A breach during a fade takes the sound back to full volume at the right spot.
    if (stingerFade || !stingerSource->IsPlaying()) {
        KillFade();
        stingerSource->volume = volume;
        SeekTo(wanted);
        stingerSource->Play();
    } else if (std::abs(ClipSeconds() - wanted) > settings.resyncTolerance) {
        SeekTo(wanted);
    }
}

double PoliceCatchStinger::ClipSeconds() const { return static_cast<double>(stingerSource->TimeSamples()) / clip->Frequency(); }

void PoliceCatchStinger::SeekTo(double seconds) {
    // Stops 0.05 s short of the end: for a 10 s clip at 48000 Hz, a wish for 12 s becomes sample
    // 477600.
    stingerSource->SetTimeSamples(ToInt64(std::min(seconds, clip->Seconds() - 0.05) * clip->Frequency()));
}

void PoliceCatchStinger::FadeOut() {
    // Update calls this every frame without a breach; the test of the running fade keeps it from
    // starting over each time.
    if (!stingerSource || stingerFade || !stingerSource->IsPlaying()) return;
    const float seconds = AudioPlayerUI_SO::Instance()->policeCatchStinger.fadeOutTime;
    stingerFade =
        TweenValue<float>(stingerSource->volume, 0, seconds, [source = stingerSource](float next) { source->volume = next; });
    stingerFade->BindTo(stingerSource)->Then([this] {
        stingerSource->Stop();
        stingerFade = nullptr;
    });
}

void PoliceCatchStinger::KillFade() {
    if (stingerFade) std::exchange(stingerFade, nullptr)->Kill();
}

void PoliceCatchStinger::Stop() {
    // A fade left running would stop the source at its end, even if it had been started again by
    // then.
    KillFade();
    if (stingerSource) stingerSource->Stop();
}

void PoliceCatchStinger::SetPaused(bool pause) {
    // While this is set Update returns early, so it does not take the silent source for one to be
    // restarted.
    paused = pause;
    if (stingerSource) pause ? stingerSource->Pause() : stingerSource->UnPause();
}

void PoliceCatchStinger::Dispose() {
    Stop();
    if (!stingerSource) return;
    Destroy(std::exchange(stingerSource, nullptr)->object);
    clip->UnloadData();
}
