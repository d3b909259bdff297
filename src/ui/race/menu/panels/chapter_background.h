// The picture of a chapter behind the screens: a glow in its colour, and its skyline.
#pragma once

#include "ui/framework/core/element_base.h"

class ChapterHolder_SO;
class SpriteUIAddressedAtlas;

class ChapterBackground {
public:
    // City and chapter may be empty.
    static void Apply(const Ref<SpriteUIAddressedAtlas>& background, const Ref<SpriteUIAddressedAtlas>& city,
                      const Ref<ChapterHolder_SO>& chapter);
    static void Release(const Ref<SpriteUIAddressedAtlas>& background, const Ref<SpriteUIAddressedAtlas>& city);
};

// Follows the chapter that the main menu shows.
class ActiveChapterBGSetter : public ElementBase {
public:
    Ref<SpriteUIAddressedAtlas> spriteUIAddressedAtlas;
    Ref<SpriteUIAddressedAtlas> citySpriteUIAddressedAtlas;  // may be empty
    bool overrideBackgroundColor = false;
    Color backgroundColor{1, 1, 1, 1};

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SetBasedOnActiveChapter(Ref<ChapterHolder_SO> chapter);
};
