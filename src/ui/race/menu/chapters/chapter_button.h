// One chapter in the list. Switched on, it is the one that the main menu shows.
#pragma once

#include "ui/framework/widgets/toggle_buttons.h"

class ChapterHolder_SO;
class Graphic;
class LocalizedText;
class SpriteUIAddressedAtlas;
class SpriteUIAddressedAtlasAddressedSetter;

class ChapterButton : public ToggleButton {
public:
    struct StoryProgress {
        int done = 0, total = 0;  // races
    };

    int chapterIndex = 0;  // in the career
    Ref<Label> chapterNameText;
    // Each of these may be empty.
    Ref<SpriteUIAddressedAtlas> chapterIconSpriteUIAddressedAtlas;
    Ref<SpriteUIAddressedAtlasAddressedSetter> selectionIconSpriteUIAddressedAtlasAddressedSetter;
    Ref<LocalizedText> chapterIndexParams;  // its X is the chapter's number
    Ref<Label> progressText;
    Ref<SceneObject> checkGo, lockGo;
    List<Ref<Graphic>> completedDimGraphics;
    float completedAlpha = 0.6f;

    Ref<ChapterHolder_SO> Chapter() const;  // empty when the career has fewer
    bool IsUnlocked() const;
    StoryProgress GetStoryProgress() const;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnValueChanged(bool on) override;

private:
    void SetProgress();
};
