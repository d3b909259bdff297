#pragma once

#include "foundation/holders/ui_elements_constants_holder.h"

struct AnalyticItemSource;
class Card;
class PopUpReference;
class Reward_Base;

// Grants rewards, and queues the pop-up that shows them as cards.
class UIRewardHandlerHelper {
public:
    struct Showing {
        RewardDisplay packSprite;
        bool automatic = false;  // nobody has asked for the pop-up
        bool showDoubleRewards = false;
        std::string header;  // empty: "Rewards"
    };

    // Whether a pop-up was queued. A grant that fails is logged, and keeps none of the others from the player.
    static bool GiveAndShowReward(const List<Ref<Reward_Base>>& rewards, const AnalyticItemSource& source,
                                  Ref<PopUpReference>& popUp, const Showing& showing);
    static bool GiveAndShowReward(const Ref<Reward_Base>& reward, const AnalyticItemSource& source, bool automatic);

    // These grant nothing. Each object, a card or a one-time reward, gets a pop-up of its own; a list of cards shares one.
    static void ShowReward(const RewardDisplay& packSprite, const List<Ref<Object>>& objects, bool automatic);
    static void OneRewardShow(const RewardDisplay& packSprite, const Ref<Object>& object, bool automatic);
    static void OneRewardShow(const RewardDisplay& packSprite, const List<Ref<Card>>& cards);

    static List<Ref<Reward_Base>> GetAsRewardBase(const List<Ref<Card>>& cards);
};
