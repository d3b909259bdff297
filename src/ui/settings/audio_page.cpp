#include "ui/settings/audio_page.h"

#include "app/audio/general_sound_and_music_manager.h"
#include "app/boot/reference_manager_global.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "foundation/holders/settings_variables_holder.h"
#include "ui/framework/texts/percent_text.h"

using AudioPage = SettingsAudioSubViewManager;
using Sounds = GeneralSoundAndMusicManager;

DESCRIBE(SettingsAudioSubViewManager) {
    FIELD(masterSlider);
    FIELD(musicSlider);
    FIELD(sfxSlider);
    FIELD(carSfxSlider);
    FIELD(masterValueText);
    FIELD(musicValueText);
    FIELD(sfxValueText);
    FIELD(carSfxValueText);
}

namespace {
std::string Percent(float volume) { return PercentText(RoundToInt(volume * 100)); }
}  // namespace

void AudioPage::OnEnableInit() {
    SettingsPage::OnEnableInit();
    Tie(*masterSlider, *masterValueText, Settings().masterVolume->Value, &Sounds::SetMasterVolume);
    Tie(*musicSlider, *musicValueText, Settings().musicVolume->Value, [](Sounds& sounds, float volume) {
        sounds.SetMusic(volume);
        sounds.MuteMusic(volume <= 0);
    });
    Tie(*sfxSlider, *sfxValueText, Settings().sfxVolume->Value, &Sounds::SetSFX);
    Tie(*carSfxSlider, *carSfxValueText, Settings().carSfxVolume->Value, &Sounds::SetCarSFX);
}

void AudioPage::Tie(Slider& slider, Label& label, float& volume, std::function<void(Sounds&, float)> play) {
    slider.Set(volume, false);
    label.SetText(Percent(slider.Value()));
    subscriptions.Add(slider.OnChanged, [&label, &volume, play](float value) {
        volume = value;
        play(*ReferenceManager_Global::Instance()->generalSoundAndMusicManager, value);
        label.SetText(Percent(value));
        Save();
    });
}
