#pragma once

#include "cars/performance/upgrade_levels.h"
#include "engine/assets/asset.h"

class CarPerformanceProfile_SO;

// What each car was measured to do, and the scores that the player sees of it. The reference car scores 1000 in everything;
// vehicle points are the weighted sum of the four scores. Whatever is asked of a car that was not measured throws.
class CarStatTable_SO : public DataAsset {
public:
    static constexpr int LevelCount = 6;
    static constexpr int ClassCurveSamplesPerLevel = 10, UniformCurveSamplesPerLevel = 10;
    static constexpr const char* ResourcesName = "Car Stat Table";
    static const Ref<CarStatTable_SO>& Instance();

    using Profile = Ref<CarPerformanceProfile_SO>;
    using ByLevel = std::array<float, LevelCount>;  // of one line of upgrades, while the others are stock
    using PointCurve = List<float>;                 // vehicle points with all lines at 0, 0.1 and so on to 5
    struct Range {
        float min = 0, max = 0;
    };

    struct Entry {
        Profile profile;
        ByLevel topSpeedKmh{};
        ByLevel zeroTo100ByAcceleration{}, hundredTo200ByAcceleration{};  // s; 0: it does not get there
        ByLevel zeroTo100ByTopSpeed{}, hundredTo200ByTopSpeed{};
        float zeroTo100AtMaxHandling = 0;  // better tyres grip better at the start
        ByLevel handlingG{};
        ByLevel brakeMeters{};

        static float Sample(const ByLevel& values, float level);
        float TopSpeedKmh(CarUpgradeLevels levels) const { return Sample(topSpeedKmh, levels.TopSpeed); }
        float HandlingG(CarUpgradeLevels levels) const { return Sample(handlingG, levels.Handling); }
        float BrakeMeters(CarUpgradeLevels levels) const { return Sample(brakeMeters, levels.Brakes); }
        float ZeroTo100Seconds(CarUpgradeLevels levels) const;
        bool HasHundredTo200() const { return hundredTo200ByAcceleration[0] > 0; }
        float HundredTo200Seconds(CarUpgradeLevels levels) const;
    };

    Profile referenceProfile;
    float vpScale = 1000;
    float accelerationWeight = 0.35f, handlingWeight = 0.3f, topSpeedWeight = 0.2f, brakesWeight = 0.15f;
    float hundredTo200Share = 0.6666667f;  // of the acceleration score; the rest is 0 to 100
    List<Entry> entries;
    List<std::string> sprintRuns, handlingRuns, brakeRuns;  // how it was measured

    const Entry& GetEntry(const Profile& profile) const;
    float GetStatScore(const Profile& profile, CarUpgradeLevels levels, CarStatType stat) const;
    Range GetScoreRange(CarStatType stat) const;  // from the worst stock car to the best upgraded one

    float GetVehiclePoint(const Profile& profile, CarUpgradeLevels levels) const;
    float GetVehiclePointPerAverageLevel(const Profile& profile) const;
    const PointCurve& GetUniformCurve(const Profile& profile) const;
    Range GetVehiclePointRange(const Profile& profile) const;
    float SolveUniformLevel(const Profile& profile, float targetVehiclePoint) const;  // 0 to 5; the nearest where none has it

    // Of the median car of a class. Stages count from 1; outside 1 to 6 the curve goes on with its mean slope.
    const PointCurve& GetClassCurve(CarClass carClass) const;
    float GetClassVehiclePoint(CarClass carClass, float averageStageLevel) const;
    float GetClassAverageStageLevel(CarClass carClass, float vehiclePoint) const;
    float GetClassVehiclePointPerStep(CarClass carClass) const;  // what one bought upgrade adds

    void SetEntries(List<Entry> newEntries, const Profile& reference, List<std::string> newSprintRuns,
                    List<std::string> newHandlingRuns, List<std::string> newBrakeRuns);
    void ClearCaches();

private:
    mutable std::map<CarClass, PointCurve> classCurves;
    mutable std::map<CarStatType, Range> scoreRanges;
    mutable std::map<Profile, PointCurve> uniformCurves;
};
