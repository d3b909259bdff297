// The queue of pop-ups, and the ready-made ones.
#include "engine/ui/views/pop_up.h"

#include "engine/storage/preferences.h"
#include "foundation/currency/currency.h"
#include "foundation/events/common.h"
#include "foundation/helpers/in_game_notification.h"
#include "foundation/helpers/settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/ads/ad_events.h"
#include "support/menu_test.h"
#include "ui/framework/buttons/currency_button_controller.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/framework/pop_ups/rate_us_pop_up.h"
#include "ui/framework/pop_ups/rewarded_loading_pop_up.h"
#include "ui/framework/pop_ups/simple_pop_ups.h"

using namespace Quenbrel;

namespace {

struct PopUpTest : MenuTest {
    Ref<PopUpReference> Queue(const std::string& text, PopUpConditions conditions) {
        const auto data = New<InfoPopUpData>("Test", text, [this, text] { closed.push_back(text); });
        const std::string name = PopUpNameStrings::InfoPopUp;
        const auto request =
            UI::EventManager::AddPopUpToQueueV2(name, New<PopupNameStringInstantiateReference>(name), data, conditions);
        Settle();
        return request;
    }
    void Pay(const Ref<Currency>& price) {
        payer->Init(price, {}, {});
        payer->SpendOrShowCurrencyPopUp([this] { ++timesPaid; });
        Settle();
    }

    std::vector<std::string> closed;
    Ref<CurrencyButtonController> payer = New<CurrencyButtonController>();
    int timesPaid = 0;
};

TEST_F(PopUpTest, OneShowsAtATimeAndTheMostUrgentFirst) {
    Queue("<usual>", {});
    Queue("<later>", {.priority = 200});
    const Ref<PopUpReference> withdrawn = Queue("<withdrawn>", {.priority = 150});
    EXPECT_TRUE(Eyes::SeesText("<usual>"));
    Queue("<urgent>", {.priority = 1});
    EXPECT_TRUE(Eyes::SeesText("<urgent>"));
    EXPECT_EQ(PopUps::Visible().Count(), 1);
    EXPECT_TRUE(closed.empty()) << "one that makes room is not closed";

    UI::EventManager::HideOrRemoveFromQueue(withdrawn);
    for (int i = 0; i < 3; ++i) Back();
    EXPECT_THAT(closed, testing::ElementsAre("<urgent>", "<usual>", "<later>"));
    EXPECT_FALSE(Common::EventManager::HasCurrentPopUp());
    EXPECT_EQ(Node(), "Start") << "each Back was taken by a pop-up";

    LogCapture log;
    EXPECT_FALSE(UI::EventManager::AddPopUpToQueue("NoSuchPopUp"));
    EXPECT_TRUE(log.Has("NoSuchPopUp"));
}

TEST_F(PopUpTest, ThoseThatNobodyAskedForWaitForTheirMoment) {
    Common::EventManager::TutorialActiveStateChanged(true);
    Queue("<automatic>", {.automatic = true});
    EXPECT_TRUE(PopUps::Visible().empty());
    Common::EventManager::TutorialActiveStateChanged(false);
    Settle();
    EXPECT_TRUE(Eyes::SeesText("<automatic>"));
    Back();

    Click("Main Menu/Races");
    Queue("<at home>", {.rootOnly = true});
    EXPECT_TRUE(PopUps::Visible().empty());
    Back();
    EXPECT_TRUE(Eyes::SeesText("<at home>"));
}

TEST_F(PopUpTest, AQuestionActsOnlyOnYes) {
    int timesAgreed = 0;
    for (const std::string answer : {"No", "Yes"}) {
        UI::EventManager::ShowYesNoPopUpWithLocalize([&] { ++timesAgreed; }, "Really?");
        Settle();
        Click(answer);
        EXPECT_EQ(timesAgreed, answer == "Yes" ? 1 : 0);
        EXPECT_TRUE(PopUps::Visible().empty());
    }
}

TEST_F(PopUpTest, ANoticeGoesByItselfAndStopsNoClick) {
    Common::EventManager::ShowInGameNotification(New<InGameNotification>(InGameNotification::Type::Info, "Test", "<saved>"));
    Click("Main Menu/Races");
    EXPECT_TRUE(Eyes::SeesText("<saved>"));
    RunSeconds(3);
    EXPECT_FALSE(Eyes::SeesText("<saved>"));
}

TEST_F(PopUpTest, WhoLacksCashIsOfferedEnoughOfIt) {
    SetBalance(LocalCurrencyType::CASH, 1000);
    SetBalance(LocalCurrencyType::GOLD, 1000);
    Pay(New<CashCurrency>(7000));
    EXPECT_EQ(timesPaid, 0);
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), 1000);
    EXPECT_TRUE(Eyes::SeesText("6,000 more"));

    Click("cash_12500");
    EXPECT_FALSE(Eyes::SeesAnyOf(PopUpNameStrings::LocalCurrencyNotAvailablePopUp));
    EXPECT_LT(Balance(LocalCurrencyType::GOLD), 1000);
    const double cash = Balance(LocalCurrencyType::CASH);
    Pay(New<CashCurrency>(7000));
    EXPECT_EQ(timesPaid, 1);
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), cash - 7000);
}

TEST_F(PopUpTest, ADoubleClickPaysOnceAlsoOnAnotherPrice) {
    SetBalance(LocalCurrencyType::CASH, 1000);
    const auto other = New<CurrencyButtonController>();
    payer->Init(New<CashCurrency>(100), {}, {});
    other->Init(New<CashCurrency>(10), {}, {});
    for (const auto& pressed : {payer, payer, other}) {
        pressed->SpendOrShowCurrencyPopUp([] {});
        RunSeconds(0.1);
    }
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), 900);
    RunSeconds(0.1);
    other->SpendOrShowCurrencyPopUp([] {});
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), 890);
    RunSeconds(0.4);
    Clocks::DriveByHand(0.4);  // while each picture takes so long
    for (int click = 0; click < 2; ++click, RunFrames(2)) payer->SpendOrShowCurrencyPopUp([] {});
    Clocks::DriveByHand(1 / 60.0);
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), 790);
}

TEST_F(PopUpTest, OfTheLeastUrgentOnesOfTheMenuOnlyTheFirstOfAVisitShows) {
    const List<SceneNames> menu{SceneNames::Main_Menu};
    Queue("<in a race>", {.scenes = List<SceneNames>{SceneNames::Racing_Base}, .priority = 1});
    Queue("<first>", {.scenes = menu, .priority = 600});
    EXPECT_TRUE(Eyes::SeesText("<first>"));
    Back();
    const Ref<PopUpReference> second = Queue("<second>", {.scenes = menu, .priority = 501});
    EXPECT_TRUE(PopUps::Visible().empty());
    Queue("<same name>", {.onlyOnce = true});
    EXPECT_TRUE(PopUps::Visible().empty()) << "one of that name is waiting already";
    Queue("<always>", {.scenes = menu, .priority = 500});
    EXPECT_TRUE(Eyes::SeesText("<always>"));
    Back();
    EXPECT_FALSE(second->IsInstantiated());

    UI::EventManager::LoadScene("MainMenu", false, false);
    Settle();
    EXPECT_TRUE(Eyes::SeesText("<second>"));
}

TEST_F(PopUpTest, WhoDoesNotEnjoyTheGameIsAskedWhyAndLetGo) {
    UseSettings(Json::MakeObject({{"pages", Json::MakeObject({{"support", "https://help.example/new?id=1"}})}}));
    UI::EventManager::AddPopUpToQueue(PopUpNameStrings::RateUsPopUp);
    Settle();
    const Ref<RateUsPopup> window = Scenes::FindFirst<RateUsPopup>();
    window->enjoyingView->OnNegativeButtonClick();
    Settle();
    Queue("<in between>", {});
    EXPECT_FALSE(window->tellUsView->Enabled);
    Back();
    EXPECT_TRUE(window->tellUsView->Enabled);
    EXPECT_FALSE(window->enjoyingView->Enabled || window->rateUsView->Enabled);
    window->tellUsView->OnNegativeButtonClick();
    Settle();
    EXPECT_TRUE(PopUps::Visible().empty());
    EXPECT_EQ(Node(), "Start");

    UI::EventManager::AddPopUpToQueue(PopUpNameStrings::RateUsPopUp);
    Settle();
    Scenes::FindFirst<RateUsPopup>()->enjoyingView->OnPositiveButtonClick();
    Settle();
    EXPECT_TRUE(PopUps::Visible().empty()) << "there is no page to show a friend";
    UseSettings({});
    EXPECT_FALSE(RateUsPopup::LeadsSomewhere()) << "without any page nobody is asked";
}

TEST_F(PopUpTest, OneVideoIsShownOrThePlayerIsLetGo) {
    namespace Videos = StoreSystem::EventManager;
    // The test takes the place of the service.
    Videos::OnLoadRewardedVideoRequest.Clear();
    Videos::OnShowRewardedVideo.Clear();
    GlobalVariablesHolder_SO::Instance()->IsRewardedVideoReady = false;
    listening.Add(Videos::OnShowRewardedVideo, [](const AnalyticItemRecord&, Handler<> watched) { watched(); });

    Pay(New<RewardedVideoCurrency>());
    Back();
    ASSERT_TRUE(Eyes::SeesPopUp(PopUpNameStrings::RewardedLoadingPopUp));
    RunSeconds(RewardedLoadingPopUp::TimeoutSeconds);
    Videos::RewardedReady();  // too late
    Click("Close");
    EXPECT_EQ(timesPaid, 0);

    Pay(New<RewardedVideoCurrency>());
    Videos::RewardedReady();
    Videos::RewardedReady();  // the next one
    Videos::RewardedDismiss();
    EXPECT_FALSE(PopUps::Visible().empty());
    RunFrames(2);
    EXPECT_TRUE(PopUps::Visible().empty()) << "the race goes on behind it";
    EXPECT_EQ(timesPaid, 1);
}

TEST_F(PopUpTest, ThePlayerHearsWhenHisProgressCannotBeSaved) {
    Preferences::OnUnwritable();
    Settle();
    EXPECT_TRUE(Eyes::SeesText("cannot be saved"));
}

TEST_F(PopUpTest, ThePlayerHearsOfALossUntilHeHasReadIt) {
    Preferences::SetInt(Preferences::LossKey, 1);
    Quenbrel::Common::EventManager::AllGameSystemsAreReady();
    Settle();
    EXPECT_TRUE(Eyes::SeesText("could not be read"));
    EXPECT_TRUE(Preferences::Has(Preferences::LossKey)) << "he may end the game now";
    PopUps::Visible()[0]->buttons[0]->Click();
    Settle();
    EXPECT_FALSE(Preferences::Has(Preferences::LossKey));
}

}  // namespace
