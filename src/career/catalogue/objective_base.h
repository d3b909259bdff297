#pragma once

#include "career/catalogue/race_types.h"
#include "engine/assets/asset.h"

class CarDatabase_SO;
class RaceCategoryListHolder_SO;
class Race_SO_Base;
class Track_SO;

// What a race asks of the player. Its state lasts for one race: each begins with InitBeforeRace.
class ObjectiveBase : public DataAsset {
public:
    static constexpr const char* localizationCategory = "OBJECTIVES/";

    bool IsAchieved = false;
    bool IsTerminallyFailed = false;  // it cannot be achieved any more in this race
    Ref<CarDatabase_SO> playerCar;
    Event<bool> OnObjectiveStateChanged;
    Event<Ref<ObjectiveBase>> OnObjectiveTerminallyFailed;

    virtual ::ObjectiveType ObjectiveType() const = 0;
    virtual bool ShowObjectiveCheckBoxUIInGame() const { return false; }
    virtual bool IsFailable() const { return false; }
    virtual bool EndsRaceOnFail() const { return false; }

    virtual std::string LocalizeBaseKey() const = 0;
    virtual std::string GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor = {}) const = 0;
    virtual std::string GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const = 0;
    virtual std::pair<std::string, std::string> GetLocalizedVerbAndTarget(const Ref<Race_SO_Base>& race) const = 0;
    static std::string ColorizeValue(std::string_view value, std::string_view colorHex);  // as it is without a colour

    // It may put the player into a car of its own, or allow only some.
    virtual Ref<CarDatabase_SO> PlayerCarOverride() const { return {}; }
    virtual bool RestrictsPlayerCarSelection() const { return false; }
    virtual List<Ref<CarDatabase_SO>> PlayerCarOptions() const { return {}; }
    bool AllowsPlayerCar(const Ref<CarDatabase_SO>& car) const;

    virtual void InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                                const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track);
    virtual float GetSuccessRatio() const = 0;
    virtual bool HasPerformedProperly() const { return true; }

    void SetState(bool achieved, bool silent = false);
    void FailTerminally();
    void ForceAchieved();  // tells nobody
};

// An objective that is about one of the race's rivals.
class IOpponentObjective {
public:
    virtual ~IOpponentObjective() = default;
    virtual int OpponentIndex() const = 0;
};
