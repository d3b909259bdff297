// Which template shows which kind of reward. Each makes an element under the parent, fills it, adds it to the list when
// there is one, and enables it when asked to. Without a template it makes nothing.
#pragma once

#include "engine/core.h"

class Card;
class CardPack;
class RewardBaseUI;
class RewardCardBaseUIBase;
class RewardOneTimeUI;
class RewardPackUI;
class RewardSeasonPassPremiumUI;
class Reward_Base;

using RewardSpawns = List<Ref<RewardBaseUI>>;

class RewardCardsController : public Object {
public:
    Ref<RewardCardBaseUIBase> cardTemplate;

    Ref<RewardBaseUI> SpawnCard(const Ref<Card>& card, Transform* parent, RewardSpawns* spawns, bool enabled) const;

protected:
    virtual Ref<RewardCardBaseUIBase> TemplateFor(const Card&) const { return cardTemplate; }
};

class CustomizationItemsRewardCardsController : public RewardCardsController {
public:
    Ref<RewardCardBaseUIBase> colorPrefab, decalLayerPrefab, textPrefab;  // empty: the usual one

protected:
    Ref<RewardCardBaseUIBase> TemplateFor(const Card& card) const override;
};

class OneTimeRewardController : public Object {
public:
    Ref<RewardOneTimeUI> cardTemplate;

    Ref<RewardBaseUI> SpawnCard(const Ref<Reward_Base>& reward, Transform* parent, RewardSpawns* spawns, bool enabled) const;
};

class RewardSeasonPassPremiumController : public Object {
public:
    Ref<RewardSeasonPassPremiumUI> cardTemplate, templatePlus;

    Ref<RewardBaseUI> SpawnCard(const Ref<Reward_Base>& reward, Transform* parent, RewardSpawns* spawns, bool enabled) const;
};

class RewardPackController : public Object {
public:
    Ref<RewardPackUI> cardTemplate;

    Ref<RewardBaseUI> SpawnCard(const Ref<CardPack>& pack, Transform* parent, RewardSpawns* spawns, bool enabled) const;
};
