// The rules by which series open that no chapter opens.
#pragma once

#include "career/catalogue/race_types.h"
#include "engine/assets/asset.h"
#include "foundation/init/mono_init.h"

class RaceCategoryListHolder_SO;

enum class CategoryUnlockInfoType { ByCar, ByBoss, ByOtherCategory };

class CategoryUnlockInfo : public Object {
public:
    virtual CategoryUnlockInfoType UnlockInfoType() const = 0;
    virtual bool IsMet() const = 0;
    virtual int RemainingRaceCount() const = 0;  // -1: races do not help
};

// The player owns a car of the class.
class CategoryUnlockInfoByCar : public CategoryUnlockInfo {
public:
    CarClass carClass = CarClass::D;

    CategoryUnlockInfoType UnlockInfoType() const override { return CategoryUnlockInfoType::ByCar; }
    bool IsMet() const override;
    int RemainingRaceCount() const override { return -1; }
};

// He has reached a race of a chapter's main series.
class CategoryUnlockInfoByBoss : public CategoryUnlockInfo {
public:
    CategoryUnlockInfoByBoss() = default;
    CategoryUnlockInfoByBoss(int chapter, int boss, int race) : chapterNo(chapter), bossNo(boss), raceNo(race) {}

    int chapterNo = 0, bossNo = 0, raceNo = 0;  // from 1 on

    int ChapterIndex() const { return std::max(chapterNo - 1, 0); }
    int BossIndex() const { return std::max(bossNo - 1, 0); }
    int RaceIndex() const { return std::max(raceNo - 1, 0); }
    CategoryUnlockInfoType UnlockInfoType() const override { return CategoryUnlockInfoType::ByBoss; }
    bool IsMet() const override;
    int RemainingRaceCount() const override { return 0; }
};

// He has started so many races of another series.
class CategoryUnlockInfoByOtherCategory : public CategoryUnlockInfo {
public:
    CarClass carClass = CarClass::D;
    RaceCategory raceCategory = RaceCategory::FastBuck;
    int requiredRaceCount = 0;

    CategoryUnlockInfoType UnlockInfoType() const override { return CategoryUnlockInfoType::ByOtherCategory; }
    bool IsMet() const override { return RemainingRaceCount() == 0; }
    int RemainingRaceCount() const override;
};

struct RaceCategoryUnlockData {
    std::array<Ref<CategoryUnlockInfo>, 5> categoryUnlockInfos;  // by class; an empty one never opens
};

class RaceCategoryUnlockConstants : public DataAsset {
public:
    OrderedMap<RaceCategory, RaceCategoryUnlockData> categoryUnlockDatas;  // a category that is missing has no rules
    List<Ref<CategoryUnlockInfoByBoss>> multiplayerGameModeUnlockDatas;

    // What is empty keeps the authored rules.
    void SetFromRemote(const OrderedMap<RaceCategory, RaceCategoryUnlockData>& categories,
                       const List<Ref<CategoryUnlockInfoByBoss>>& multiplayer);
    Ref<CategoryUnlockInfo> RuleFor(CarClass carClass, RaceCategory category) const;
    bool IsRequirementsMet(const Ref<RaceCategoryListHolder_SO>& series) const;
    bool IsRequirementsMet(CarClass carClass, RaceCategory category) const;
    int GetRemainingRaceCount(RaceCategory category, CarClass carClass) const;
};

class RaceCategoryUnlockController : public ElementClassBase {
public:
    void FirstInit() override;

    bool IsCategoryUnlocked(const Ref<RaceCategoryListHolder_SO>& series) const;
    List<Ref<RaceCategoryListHolder_SO>> UnlockCategories();  // answers those that opened; tells the hub of them, and saves
    List<Ref<RaceCategoryListHolder_SO>> GetAllUnlockedCategories() const;
    CarClass LastCareerClass() const;  // throws when no career is open

private:
    Ref<RaceCategoryUnlockConstants> raceCategoryUnlockConstants;
};
