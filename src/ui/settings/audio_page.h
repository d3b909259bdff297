#pragma once

#include "ui/settings/settings_page.h"

class GeneralSoundAndMusicManager;
class Label;
class Slider;

// Four volumes, heard at once.
class SettingsAudioSubViewManager : public SettingsPage {
public:
    Ref<Slider> masterSlider, musicSlider, sfxSlider, carSfxSlider;  // 0 to 1
    Ref<Label> masterValueText, musicValueText, sfxValueText, carSfxValueText;

    void OnEnableInit() override;

private:
    void Tie(Slider& slider, Label& label, float& volume, std::function<void(GeneralSoundAndMusicManager&, float)> play);
};
