// What an event means for a challenge of each type.
#pragma once

#include "challenges/definitions/definition.h"
#include "challenges/progress/game_events.h"
#include "engine/core/type_name.h"

enum class ChallengeProgressUpdateMode { None, Add, Set, Max };

struct ChallengeEvaluation {
    ChallengeProgressUpdateMode Mode = ChallengeProgressUpdateMode::None;
    double Value = 0;

    static ChallengeEvaluation None() { return {}; }
    static ChallengeEvaluation Add(double value) { return {ChallengeProgressUpdateMode::Add, value}; }
    static ChallengeEvaluation Set(double value) { return {ChallengeProgressUpdateMode::Set, value}; }
    static ChallengeEvaluation Max(double value) { return {ChallengeProgressUpdateMode::Max, value}; }
};

class IChallengeEvaluator {
public:
    virtual ~IChallengeEvaluator() = default;
    virtual const std::type_info& EventType() const = 0;
    virtual ChallengeEvaluation Evaluate(const ChallengeDefinition& definition, const IChallengeGameEvent& gameEvent) const = 0;
};

template <class GameEvent>
class ChallengeEvaluator : public IChallengeEvaluator {
public:
    const std::type_info& EventType() const final { return typeid(GameEvent); }
    ChallengeEvaluation Evaluate(const ChallengeDefinition& definition, const IChallengeGameEvent& gameEvent) const final {
        const auto* own = dynamic_cast<const GameEvent*>(&gameEvent);
        if (!own) throw std::invalid_argument("Expected event type " + TypeName(typeid(GameEvent)) + ".");
        return Judge(definition, *own);
    }

private:
    virtual ChallengeEvaluation Judge(const ChallengeDefinition& definition, const GameEvent& gameEvent) const = 0;
};

using RaceChallengeEvaluator = ChallengeEvaluator<RaceFinishedChallengeEvent>;

class RaceFinishedChallengeEvaluator : public RaceChallengeEvaluator {
public:
    explicit RaceFinishedChallengeEvaluator(bool requireWin) : requireWin(requireWin) {}
    static bool MatchesRace(const ChallengeDefinition& definition, const RaceFinishedChallengeEvent& race);

private:
    ChallengeEvaluation Judge(const ChallengeDefinition&, const RaceFinishedChallengeEvent&) const override;
    bool requireWin;
};

class RaceWinStreakChallengeEvaluator : public RaceChallengeEvaluator {
    ChallengeEvaluation Judge(const ChallengeDefinition&, const RaceFinishedChallengeEvent&) const override;
};
class RaceStatTotalChallengeEvaluator : public RaceChallengeEvaluator {
    ChallengeEvaluation Judge(const ChallengeDefinition&, const RaceFinishedChallengeEvent&) const override;
};
class RaceStatBestChallengeEvaluator : public RaceChallengeEvaluator {
    ChallengeEvaluation Judge(const ChallengeDefinition&, const RaceFinishedChallengeEvent&) const override;
};
class RaceConditionChallengeEvaluator : public RaceChallengeEvaluator {
    ChallengeEvaluation Judge(const ChallengeDefinition&, const RaceFinishedChallengeEvent&) const override;
};
class CurrencyEarnedChallengeEvaluator : public ChallengeEvaluator<CurrencyEarnedChallengeEvent> {
    ChallengeEvaluation Judge(const ChallengeDefinition&, const CurrencyEarnedChallengeEvent&) const override;
};
class CarUpgradedChallengeEvaluator : public ChallengeEvaluator<CarUpgradedChallengeEvent> {
    ChallengeEvaluation Judge(const ChallengeDefinition&, const CarUpgradedChallengeEvent&) const override;
};
