// The career's chapters. Each has a main series with its bosses, whose end opens the next chapter, and series beside it.
#pragma once

#include "career/catalogue/race_series.h"
#include "engine/math/vector.h"
#include "foundation/helpers/resource_reference.h"

class Boss_Driver_SO;
class CarDatabase_SO;
class ChapterHolder_SO;
class Race_SO_Career;

class ChapterRaceCategoryListHolder_SO : public RaceCategoryListHolder_SO {
public:
    SceneObjectResourceReference chapterCard;  // its button on the chapter's screen
    Ref<ChapterHolder_SO> chapterHolderSo;

    Ref<SceneObject> ChapterCard() const { return chapterCard.GetObject(); }
    bool ReadDifficultyFromRaceConstants() const override { return false; }
    virtual bool IsOptional() const = 0;
};

class ChapterBossRaceCategoryListHolder_SO : public ChapterRaceCategoryListHolder_SO {
public:
    std::string adjustEventId;
    Ref<Boss_Driver_SO> bossDriverSo;  // the leader
    Ref<CarDatabase_SO> bossCarDatabaseSo;

    bool IsOptional() const override { return false; }
    void SetNextRace() override;
    void OnStarsChanged() override;
};

class ChapterOptionalRaceCategoryListHolder_SO : public ChapterRaceCategoryListHolder_SO {
public:
    List<std::string> categoryAtlasedSpriteRefs;  // addresses
    std::string optionalCategoryNameKey;
    std::string optionalCategoryNameSuffix;

    bool IsOptional() const override { return true; }
    std::string OptionalCategoryNameLocalized() const;
};

// How the menus show a chapter. Pictures stand as their addresses.
struct ChapterUIDetailData {
    int number = 0;
    std::string name;
    std::string nameLocalizeKey;
    std::string icon;
    std::string backGround;  // a grey glow, tinted with backgroundColor
    Color backgroundColor{1, 1, 1, 1};
    std::string cityImage;  // grey, over the background at a quarter of white
    std::string bossesPreviewSprite;
    Vector2 bossCrownPosition{0.54f, 0.88f};  // on the preview, from its bottom left corner, 0 to 1
    std::string infoLocalizeKey;
    Color bgColor;
    Color bossAvatarBgColor;

    std::string LocalizedName() const;
};

struct ChapterProgress {
    int done = 0, total = 0;  // races
};

class ChapterHolder_SO : public SaveableDataAsset {
public:
    ChapterUIDetailData chapterUIDetailData;
    int chapterIndex = 0;
    Ref<ChapterBossRaceCategoryListHolder_SO> chapterRaceCategoryList;  // the main series
    List<Ref<ChapterOptionalRaceCategoryListHolder_SO>> optionalRaceCategoryList;

    List<Ref<ChapterRaceCategoryListHolder_SO>> GetAllRaceCategoryListHolders() const;  // the main one first
    List<Ref<Race_SO_Career>> GetBossRaces() const;
    Ref<Race_SO_Career> GetTeamLeaderRace() const;  // the last of them
    bool IsTeamLeaderRace(const Ref<Race_SO_Base>& race) const;
    ChapterProgress GetChapterProgress() const;
    bool IsChapterFinished() const { return false; }  // some of its series never end

    void UnlockChapter();
    void UnlockOptionals();
    void SetNextCategory();  // goes on to the next chapter

    bool IsDefault() const override;
    void SetToDefaultValues() override;
};

class AllChaptersHolder : public Object, public ISetToDefaultValues, public IDefaultValueCheckForSave {
public:
    int activeChapterIndex = 0;  // their number once all are finished
    List<Ref<ChapterHolder_SO>> chapterHolderSos;

    int ActiveChapterIndexClamped() const;
    Ref<ChapterHolder_SO> GetActiveChapterHolder() const;  // throws once all are finished
    Ref<ChapterHolder_SO> GetShownChapterHolder() const;   // the active one, or at the end the last
    bool IsAllChaptersFinished() const { return activeChapterIndex >= chapterHolderSos.Count(); }
    CarClass GetHighestPlayedCarClass() const { return CarClass::D; }
    ChapterProgress GetProgress() const;
    Ref<ChapterHolder_SO> GetChapterHolderByCategory(const Ref<RaceCategoryListHolder_SO>& series) const;  // also of events

    void SetChapterIndex(int index) { activeChapterIndex = index; }
    void SetNextChapter();

    bool IsDefault() const override;
    void SetToDefaultValues() override;
};

// From 1 on for a series of a chapter; 0 for any other.
int ChapterNumberOf(const Ref<RaceCategoryListHolder_SO>& series);
