#include "ui/race/menu/panels/chapter_background.h"

#include "career/catalogue/chapter.h"
#include "engine/ui/picture.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(ActiveChapterBGSetter) {
    FIELD(spriteUIAddressedAtlas);
    FIELD(citySpriteUIAddressedAtlas).MayBeEmpty();
    FIELD(overrideBackgroundColor);
    FIELD(backgroundColor);
}

void ChapterBackground::Apply(const Ref<SpriteUIAddressedAtlas>& background, const Ref<SpriteUIAddressedAtlas>& city,
                              const Ref<ChapterHolder_SO>& chapter) {
    const UIElementsConstantsHolder_SO& usual = *UIElementsConstantsHolder_SO::Instance();
    const ChapterUIDetailData* own = chapter ? &chapter->chapterUIDetailData : nullptr;
    background->Image()->SetColor(own ? own->backgroundColor : usual.defaultChapterBackgroundColor);
    background->Init(own && !own->backGround.empty() ? own->backGround : usual.defaultChapterBackground);
    if (city) city->Init(own ? own->cityImage : usual.defaultChapterCityImage);
}

void ChapterBackground::Release(const Ref<SpriteUIAddressedAtlas>& background, const Ref<SpriteUIAddressedAtlas>& city) {
    if (background) background->ReleaseAddressed();
    if (city) city->ReleaseAddressed();
}

void ActiveChapterBGSetter::OnEnableInit() {
    ElementBase::OnEnableInit();
    RaceSelection::Chapter().Register(Bind<&ActiveChapterBGSetter::SetBasedOnActiveChapter>(this), true);
}

void ActiveChapterBGSetter::OnDisableInit() {
    ElementBase::OnDisableInit();
    if (ReferenceManager_MainMenu::Instance())
        RaceSelection::Chapter().Unregister(Bind<&ActiveChapterBGSetter::SetBasedOnActiveChapter>(this));
    ChapterBackground::Release(spriteUIAddressedAtlas, citySpriteUIAddressedAtlas);
}

void ActiveChapterBGSetter::SetBasedOnActiveChapter(Ref<ChapterHolder_SO> chapter) {
    ChapterBackground::Apply(spriteUIAddressedAtlas, citySpriteUIAddressedAtlas, chapter);
    if (overrideBackgroundColor) spriteUIAddressedAtlas->Image()->SetColor(backgroundColor);
}
