#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "race/scoring/crash_info.h"

class InRaceBonusController_Base;

// The score of a risk race. Daring bonuses make a combo whose multiplier grows with each of them; calm ones only profit by it.
class RiskScoreController : public Component {
public:
    static Ref<RiskScoreController> Instance();  // empty outside the race scene

    float seriousCrashMinPlayerSpeedKmh = 35;  // a slower one leaves the combo alone
    int maxMultiplier = 5;
    float comboDuration = 3;  // s after each hit
    bool debugLogs = false;

    float LastComboScore = 0;
    int LastComboMultiplier = 1;

    float TotalScore() const { return bankedTotal + static_cast<float>(bankScore); }  // the open combo counts at once
    bool IsComboActive() const { return comboActive; }
    int CurrentMultiplier() const { return currentMultiplier; }  // of the next hit
    float ComboTimeNormalized() const { return comboActive ? comboTimer / comboDuration : 0; }

    void Activate();
    void Deactivate();
    void FinishCombo();

    void Awake();
    void Update();
    void OnDestroy();

private:
    struct SourceStatistics {
        int hits = 0, gained = 0, maxMultiplier = 0;
    };

    void OnInRaceBonusAwarded(Ref<InRaceBonusController_Base> bonus, int points);
    void OnPlayerCrash(CrashInfo crash);
    void RegisterComboHit(InGameBonusType source, int points);
    void RegisterPassiveHit(InGameBonusType source, int points);
    void Record(InGameBonusType source, int gained, int multiplier);
    void LogBreakdown() const;

    bool isActive = false, comboActive = false;
    int currentMultiplier = 1;
    int bankScore = 0;      // of the open combo
    float bankedTotal = 0;  // all else
    float comboTimer = 0;   // s left
    std::map<InGameBonusType, SourceStatistics> sources;
    int crashResets = 0;
    double activatedTime = 0;
    Subscriptions subscriptions{this};
};
