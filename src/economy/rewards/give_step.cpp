// A step for plays that need a richer player: { "give": "5000 cash" }, in the words of Reward_Base::FromWords.
#include "engine/scripted_player/script.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/reward.h"
#include "foundation/holders/global_variables_holder.h"

namespace {

Routine GiveToPlayer(ScriptStep& step) {
    // Saving before all is loaded would take a new player's settings for those of an old save.
    const GlobalVariablesHolder_SO& game = *GlobalVariablesHolder_SO::Instance();
    while (!(game.IsMainMenuScene || game.IsRaceScene)) co_await NextFrame();
    Reward_Base::FromWords(step.Text())->GiveReward({AnalyticItemSourceCategory::editor, "script"});
    co_await NextFrame();
}

const ScriptStep::Kind giveStep("give", GiveToPlayer, {});

}  // namespace
