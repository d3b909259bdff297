// How a claimed reward becomes something that the player owns.
#pragma once

#include "challenges/session/session.h"
#include "foundation/currency/analytic_item.h"

class IChallengeCurrencyWallet {
public:
    virtual ~IChallengeCurrencyWallet() = default;
    virtual double GetBalance(LocalCurrencyType type) const = 0;
    virtual void Add(LocalCurrencyType type, double amount, const AnalyticItemSource& source) = 0;
};

class LocalCurrencyManagerChallengeWallet : public IChallengeCurrencyWallet {
public:
    double GetBalance(LocalCurrencyType type) const override;
    void Add(LocalCurrencyType type, double amount, const AnalyticItemSource& source) override;
};

// Cash and gold.
class LocalCurrencyChallengeRewardGranter : public IChallengeRewardGranter {
public:
    explicit LocalCurrencyChallengeRewardGranter(IChallengeCurrencyWallet& wallet) : wallet(wallet) {}
    void Grant(const ChallengeRewardGrant& grant) override;

private:
    IChallengeCurrencyWallet& wallet;
};

// Those, and points of the season.
class ProductionChallengeRewardGranter : public IChallengeRewardGranter {
public:
    void Grant(const ChallengeRewardGrant& grant) override;

private:
    LocalCurrencyManagerChallengeWallet wallet;
    LocalCurrencyChallengeRewardGranter currencyGranter{wallet};
};
