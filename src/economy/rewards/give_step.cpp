// A step for plays that need a richer player: { "give": "5000 cash" }, in the words of Reward_Base::FromWords.
#include "engine/scripted_player/script.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/reward.h"

namespace {

Routine GiveToPlayer(ScriptStep& step) {
    Reward_Base::FromWords(step.Text())->GiveReward({AnalyticItemSourceCategory::editor, "script"});
    co_await NextFrame();
}

const ScriptStep::Kind giveStep("give", GiveToPlayer, {});

}  // namespace
