// From node to node and from scene to scene, and back.
#include "career/catalogue/race.h"
#include "cars/catalogue/car_database.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "economy/cards/card.h"
#include "economy/offers/offer.h"
#include "economy/rewards/card_rewards.h"
#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scripted_player/hands.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/pop_up.h"
#include "engine/ui/views/view.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/save/variables.h"
#include "foundation/time/online_time.h"
#include "race/core/race_shortcut.h"
#include "services/ads/ad_events.h"
#include "support/menu_test.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/effects/background_view_manager.h"
#include "ui/framework/loading/loading_pop_up.h"
#include "ui/framework/loading/progressor.h"
#include "ui/framework/navigation/scene_state.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/where_to_get/where_to_get_buttons.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/race/menu/race_selection.h"

using namespace Quenbrel;

namespace {

struct NavigationTest : MenuTest {};

TEST_F(NavigationTest, EnterPressesWhatTheScreenIsForAndNothingInItsPlace) {
    const auto enter = [](int frames = 40) {
        StartRoutine(Hands::Tap("<Keyboard>/enter"));
        RunFrames(frames);
    };
    enter(3);  // "Story"; then again while the next screen comes, when only the top menu is there to stay
    enter();
    EXPECT_EQ(Node(), "Career - Race Selection") << Eyes::Describe();
    EXPECT_TRUE(PopUps::Visible().empty());
    EXPECT_EQ(Eyes::NameOf(*Focus::Current()), "Race Selection/Go");

    Back();
    Click("Sponsors");
    Click("Race Selection/Go");
    ASSERT_FALSE(Eyes::Controls("Before Race/Race")[0]->IsInteractable()) << "the player has no car for it";
    enter();
    EXPECT_EQ(Node(), "Before Race");
    EXPECT_EQ(Eyes::NameOf(*Focus::Current()), "Change car");

    while (Node() != "Start") Back();
    Click("Main Menu/Store");
    enter();
    EXPECT_EQ(Node(), "Pack Store") << "it does not turn to the page whose tab is next";
}

TEST_F(NavigationTest, TheGarageIsDrawnWhereItIsSeen) {
    const auto isDrawn = [] { return Camera::Main()->clear == ClearMode::Sky; };
    const List<std::pair<std::string, bool>> screens = {{"Main Menu/Store", false}, {"Choose avatar", false}, {"Main Menu/Customize", true}};
    for (const auto& [control, isSeen] : screens) {
        Click(control);
        EXPECT_EQ(isDrawn(), isSeen) << control;
        Back();
        EXPECT_TRUE(isDrawn()) << "after " << control;
    }
    for (const char* control : {"Main Menu/Career", "Race Selection/Go"}) Click(control);
    EXPECT_FALSE(isDrawn());
    Click("Before Race/Upgrade");
    EXPECT_TRUE(isDrawn());
    Back();
    EXPECT_FALSE(isDrawn());
}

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

// What the player reads, and which options are chosen.
List<std::string> Seen() {
    List<std::string> seen;
    for (const auto& label : Scenes::FindAll<Label>())
        if (Eyes::Sees(*label)) seen.push_back(label->Text());
    for (const auto& toggle : Scenes::FindAll<Toggle>())
        if (Eyes::Sees(*toggle) && toggle->IsOn()) seen.push_back(Eyes::PathOf(*toggle));
    return seen;
}

TEST_F(NavigationTest, AnotherLanguageTakesNothingFromWhoIsInTheMidstOfSomething) {
    Reward_Base::FromWords("car Zibi")->GiveReward({AnalyticItemSourceCategory::editor, "test"});
    const List<List<std::string>> ways = {
        {"Main Menu/Garage", "skarn"},
        {"Main Menu/Upgrade", "Upgrade/Line 2"},
        {"Main Menu/Career", "Race Selection/Go", "Change car", "zibi", "Done"},
        {"Main Menu/Customize", "Customization/Rim", "mesh", "Customization/Cart"},
        {"Main Menu/Customize", "Customization/Decal", "Decal/Add", "stripes", "ColorToggle"},
    };
    for (const List<std::string>& way : ways) {
        SCOPED_TRACE(way.back());
        for (const std::string& control : way) Click(control);
        const List<std::string> before = Seen();
        Common::EventManager::LanguageChanged();
        Settle();
        EXPECT_EQ(Seen(), before);
        while (Node() != "Start") Eyes::Controls("Yes").empty() ? Back() : Click("Yes");
    }
}

TEST_F(NavigationTest, OpenScreensSpeakAnotherLanguageAndUnitAtOnce) {
    const auto use = [](const char* language, bool isKmh) {
        LocalizationHelper::ChangeLanguage(language);
        Common::EventManager::LanguageChanged();
        Settle();
        GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->isKMH->Value = isKmh;
        Common::EventManager::KMHChanged(isKmh);
        Settle();
        List<std::string> seen = Seen();
        std::ranges::sort(seen);
        return seen;
    };
    const List<List<std::string>> ways = {
        {"Main Menu/Daily Goals"},
        {"Main Menu/Races", "Race Selection/Bosses"},
        {"Main Menu/Career"},
        {"Main Menu/Career", "Race Selection/Go"},
        {"Main Menu/Garage"},
        {"Main Menu/Upgrade"},
        {"Main Menu/Season Pass"},
    };
    const auto go = [](const List<std::string>& way) {
        while (Node() != "Start") Back();
        for (const std::string& control : way) Click(control);
    };
    for (const List<std::string>& way : ways) {
        SCOPED_TRACE(way.back());
        go(way);
        const List<std::string> atOnce = use("Turkish", false);
        go(way);
        EXPECT_EQ(use("Turkish", false), atOnce);
        use("English", true);
    }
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

TEST_F(NavigationTest, AJumpThatIsAskedForTwiceOrLeadsNowhereLeavesNoFalseWayBack) {
    LogCapture log;
    UI::EventManager::GoToSceneState({"Nowhere"}, true, true, false, false);
    EXPECT_TRUE(Common::EventManager::IsSceneStackClear());

    Choose("ch1_career/2");
    for (int click = 0; click < 2; ++click) UI::EventManager::GoToSceneState({"Racing"}, true, true, false, false);
    Settle();
    Common::EventManager::ReturnPreviousScene();
    EXPECT_TRUE(Common::EventManager::IsSceneStackClear());
    Settle();
}

TEST_F(NavigationTest, TheLoadingScreenTakesNoBackAndHoldsTheQueueUntilItsBarIsFull) {
    Choose("ch1_career/2");
    UI::EventManager::LoadScene("Racing", false, false);
    const Ref<Progressor> bar = Scenes::FindFirst<LoadingPopup>()->progressor;
    ASSERT_TRUE(RunUntil([] { return Scenes::Active()->name != "MainMenu"; }));
    UI::EventManager::ShowInfoPopUp("Test", "<waited>");
    for (int frame = 0; frame < 3000 && bar->Value() < 100; ++frame) {
        ASSERT_FALSE(Eyes::SeesAnyOf(PopUpNameStrings::InfoPopUp));
        ASSERT_LE(bar->Value(), Player() ? 99 : 91);
        BackButton::Execute();
        RunFrames();
    }
    Settle();
    EXPECT_EQ(Scenes::Active()->name, "Racing");
    EXPECT_TRUE(Eyes::SeesText("<waited>"));
}

TEST_F(NavigationTest, NothingIsDrawnBehindTheLoadingScreenAndAllAfterIt) {
    Choose("ch1_career/2");
    bool leavesAtOnce = true;
    const Handler<> whenReady = [&] {
        EXPECT_FALSE(Screen::IsCovered());
        if (std::exchange(leavesAtOnce, false)) UI::EventManager::LoadScene("MainMenu", false, false);
    };
    listening.Add(Common::EventManager::OnSceneReadyToPlay, whenReady, kWhenReady);
    UI::EventManager::LoadScene("Racing", false, false);
    for (const char* next : {"Racing", "MainMenu"}) {
        ASSERT_TRUE(RunUntil([&] { return Scenes::Active()->name == next; }));
        EXPECT_TRUE(Screen::IsCovered()) << next;
    }
    Settle();
    EXPECT_TRUE(Eyes::SeesView("Main Menu/Home"));
    EXPECT_FALSE(Screen::IsCovered());
}

TEST_F(NavigationTest, ARaceThatComesWhileThePlayerIsAwayWaitsForHim) {
    for (const bool isMinimised : {true, false}) {
        const auto leave = [&](bool away) { isMinimised ? Loop::OnPause(away) : Loop::OnFocus(!away); };
        Choose("ch1_career/2");
        UI::EventManager::LoadScene("Racing", false, false);
        ASSERT_TRUE(RunUntil([] { return Scenes::Active()->name == "Racing"; }));
        leave(true);
        EXPECT_TRUE(RunUntil([] { return Eyes::SeesView("Race/Pause"); }, 60)) << Eyes::Describe();
        leave(false);
        RunFrames(3);
        EXPECT_TRUE(Eyes::SeesView("Race/Pause"));
        const Ref<BlurryBackgroundViewManager> background = Scenes::FindFirst<BlurryBackgroundViewManager>();
        EXPECT_TRUE(background->uiImage->IsEnabled());
        EXPECT_TRUE(Camera::Main()->isCovered);
        background->UIView()->Hide(true);
        background->UIView()->Show();
        RunFrames(3);
        EXPECT_TRUE(background->uiImage->IsEnabled());
        EXPECT_FALSE(Camera::Main()->isCovered) << "it fades in over the race";
        BackButton::Execute();
        EXPECT_TRUE(RunUntil([] { return Eyes::SeesView("Race/HUD") && Time::Scale() == 1; }, 10));
        EXPECT_FALSE(Camera::Main()->isCovered);
        EXPECT_TRUE(Camera::Main()->layerDistancesAreSpherical) << "the chosen quality holds for it, too";
        UI::EventManager::LoadScene("MainMenu", false, false);
        Settle();
    }
}

TEST_F(NavigationTest, AnAdvertThatIsDueHoldsTheLoadUntilItIsOver) {
    namespace Adverts = StoreSystem::EventManager;
    Adverts::OnShowInterstitial.Clear();  // the test takes the place of the service
    Adverts::OnShowInterstitial += [] { return true; };
    bool& isDue = GlobalVariablesHolder_SO::Instance()->IsInterstitialNeedToShowOnLoading;
    isDue = true;
    UI::EventManager::LoadScene("MainMenu", false, false);
    RunSeconds(5);
    Adverts::OnShowInterstitial.Clear();
    EXPECT_EQ(Scenes::Active()->name, "EmptyScene");
    EXPECT_FALSE(isDue);
    Adverts::InterstitialDismiss();
    Settle();
    EXPECT_TRUE(Eyes::SeesView("Main Menu/Home"));
}

TEST_F(NavigationTest, ASceneThatDoesNotComeLeavesThePlayerInTheMenu) {
    LogCapture log;
    UI::EventManager::LoadScene("Nowhere", false, false);
    EXPECT_TRUE(log.Has("Nowhere"));
    EXPECT_TRUE(PopUps::Visible().empty());

    Choose("ch1_career/2");
    UI::EventManager::LoadScene("Racing", false, false);
    ASSERT_TRUE(RunUntil([] { return Scenes::Active()->name == "Racing"; }));
    EXPECT_TRUE(Screen::IsCovered());
    Common::EventManager::AdditiveScenesFailed("the road");
    Settle();
    EXPECT_FALSE(Screen::IsCovered());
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

struct SourcesTest : MenuTest {
    // Its window, after the row of the first source of that kind was pressed.
    template <class Row>
    static void PressRow(std::string_view reward) {
        const Ref<Card> card = Reward_Base::FromWords(reward).As<CardReward>()->card;
        UI::EventManager::AddPopUpToQueue(PopUpNameStrings::WhereToGetPopUp, New<WhereToGetPopUpData>(card));
        Settle();
        const Ref<Row> row = Scenes::FindFirst<Row>();
        ASSERT_TRUE(row) << Eyes::Describe();
        row->button->Click();
        Settle();
    }
};

TEST_F(SourcesTest, TheStoreSellsACarOnTheSpotAndStaysOpenForWhoCannotPay) {
    const Ref<CarDatabase_SO> car = Assets::Load<CarDatabase_SO>("Zibi");
    SetBalance(LocalCurrencyType::GOLD, 0);
    PressRow<AllCarStoreWhereToGetButton>("car Zibi");
    EXPECT_TRUE(Eyes::SeesPopUp(PopUpNameStrings::LocalCurrencyNotAvailablePopUp));
    Back();
    EXPECT_TRUE(Eyes::SeesPopUp(PopUpNameStrings::WhereToGetPopUp));
    EXPECT_EQ(Focus::First()->object->name, "Close") << "Enter buys nothing at once";
    SetBalance(LocalCurrencyType::GOLD, 2 * car->Price()->Price());
    Click("BuyButton");
    EXPECT_TRUE(car->IsUnlocked());
    EXPECT_EQ(Balance(LocalCurrencyType::GOLD), car->Price()->Price());
    EXPECT_TRUE(PopUps::Visible().empty());
}

TEST_F(SourcesTest, ItemsSeasonsAndOffersLeadToTheirPlaces) {
    PressRow<StoreItemWhereToGetButton>("decal wing");
    EXPECT_EQ(Node(), "Pack Store");
    PressRow<SeasonPassWhereToGetButton>("decal wing");
    EXPECT_EQ(Node(), "Season Pass");

    StoreSystem::EventManager::RunOffer("season_finale", OnlineTime::Instance().Now().AddDays(2));
    PressRow<RunningOfferSpecialWhereToGetButton>("car Yoake");
    EXPECT_TRUE(Eyes::SeesPopUp("season_finale")) << Eyes::Describe();
}

TEST_F(SourcesTest, AnOfferWithALiveryShowsTheCarInIt) {
    const Ref<Reward_Base> livery = Reward_Base::FromWords("Decal 1 on Yoake");
    const Ref<CustomizationItem> item = livery.As<CardReward>()->card.As<CustomizationItemCard>()->CardObject();
    item->PropertiesAs<DecalSlotCustomizationItemProperties>()->carThumbnailImage = "YoakePicture";
    const Ref<OfferBase> offer = Assets::Load<OfferSettings_SO>("Offers")->Find("season_finale");
    List<Ref<Reward_Base>>& rewards = offer.As<SingleContentOffer>()->offerCont.rewards;
    rewards.push_back(livery);
    StoreSystem::EventManager::RunOffer("season_finale", OnlineTime::Instance().Now().AddDays(2));
    WhereToGetPopUp::QueueFor(Assets::Load<CarDatabase_SO>("Yoake"));
    Settle();
    rewards.pop_back();
    const auto row = Scenes::FindFirst<RunningOfferLiveryWhereToGetButton>();
    ASSERT_TRUE(row) << Eyes::Describe();
    const Ref<Picture> picture = row->liveryImage->Get<Picture>();
    ASSERT_TRUE(picture->IsEnabled());
    EXPECT_EQ(picture->GetSprite()->name, "YoakePicture");
    EXPECT_THAT(row->priceText->Text(), testing::HasSubstr("200"));
}

}  // namespace
