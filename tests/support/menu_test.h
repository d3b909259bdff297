// A test in the main menu of a started game, with a new player's progress. It works the screens as the player of a script does.
//
//     TEST_F(MenuTest, ...) {
//         Click("Main Menu/Races");
//         EXPECT_TRUE(Eyes::SeesView("Race Selection/Chapters"));
//     }
#pragma once

#include "engine/scripted_player/eyes.h"
#include "foundation/types/economy.h"
#include "support/race_test.h"

class MenuTest : public RaceTest {
protected:
    void SetUp() override;

    static void Settle();  // until screens and pop-ups have come to rest, and a scene that is on its way is there
    // With the mouse, and settles. Throws when the control is not there, covered or dead.
    static void Click(std::string_view control, int index = 0);
    static void Back();

    static std::string Node();  // where the flow of the scene stands
    static double Balance(LocalCurrencyType type);
    static void SetBalance(LocalCurrencyType type, double value);
};
