// From node to node and from scene to scene, and back.
#include "content/catalogue/race.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/events/common.h"
#include "race/core/race_shortcut.h"
#include "support/menu_test.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/navigation/scene_state.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/race/menu/race_selection.h"

using namespace Quenbrel;

namespace {

struct NavigationTest : MenuTest {};

TEST_F(NavigationTest, TheStoreLeadsBackToWhereItWasEntered) {
    Click("Main Menu/Races");
    Click("Race Selection/Bosses");
    for (const std::string page : {"Pack Store", "Offers"}) {
        UI::EventManager::GoToSceneState({"MainMenu", New<FlowResolveNodeByName>(page)}, false, false, false, false);
        Settle();
        EXPECT_EQ(Node(), page);
    }
    Back();
    EXPECT_EQ(Node(), "Bosses");
}

TEST_F(NavigationTest, AnotherSceneReturnsToTheNodeThatWasLeft) {
    Click("Main Menu/Races");
    Choose("ch1_career/2");
    UI::EventManager::GoToSceneState({"Racing"}, true, true, false, false);
    Settle();
    ASSERT_EQ(Scenes::Active()->name, "Racing");
    EXPECT_TRUE(Player()) << "the loading screen stays until the cars are there";

    Common::EventManager::ReturnPreviousScene();
    Settle();
    EXPECT_EQ(Node(), "Race Selection - Chapter");
    EXPECT_TRUE(Common::EventManager::IsSceneStackClear());
}

TEST_F(NavigationTest, ASceneThatDoesNotComeLeavesThePlayerInTheMenu) {
    LogCapture log;
    UI::EventManager::LoadScene("Nowhere", false, false);
    EXPECT_TRUE(log.Has("Nowhere"));
    EXPECT_TRUE(PopUps::Visible().empty());

    Choose("ch1_career/2");
    UI::EventManager::LoadScene("Racing", false, false);
    ASSERT_TRUE(RunUntil([] { return Scenes::Active()->name == "Racing"; }));
    Common::EventManager::AdditiveScenesFailed("the road");
    Settle();
    EXPECT_TRUE(log.Has("the road"));
    EXPECT_EQ(Node(), "Start");
    EXPECT_TRUE(Eyes::SeesPopUp(PopUpNameStrings::InfoPopUp));
}

TEST_F(NavigationTest, WhereToGetACarLeadsToTheSeriesThatPaysIt) {
    const Ref<Race_SO_Career> last = RaceShortcut::FindRace("ch1_career/8").As<Race_SO_Career>();
    UI::EventManager::AddPopUpToQueue(PopUpNameStrings::WhereToGetPopUp, New<WhereToGetPopUpData>(New<CarCard>(last->bossCarSo)));
    Settle();
    Click("Chapter 1, Story, race 8");
    EXPECT_TRUE(PopUps::Visible().empty());
    EXPECT_TRUE(Eyes::SeesView("Race Selection/Races")) << Eyes::Describe();
    EXPECT_EQ(RaceSelection::Series(), last->raceCategoryListHolder);
}

}  // namespace
