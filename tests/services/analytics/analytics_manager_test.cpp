/*
 * Drives an AnalyticsManager and checks what leaves it on two sides. A sink added to the manager
 * keeps events, user properties and notices as text, while the calls that reach the services are
 * read from services.log in the data folder. The fixture resets the shared player and settings
 * before each test, and the tests then decide when the service starts and how the player answers
 * the consent question. Much of what is checked depends on the order of these two steps.
 */
#include "services/analytics/analytics_manager.h"

#include "account/skarvolt_account.h"
#include "engine/app/program.h"
#include "engine/services/analytics.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "engine/text/words.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_variables.h"
#include "services/analytics/sinks/adjust_analytics_controller.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
namespace Hub = Quenbrel::Common::EventManager;

// Keeps what the manager hands to its sinks, in order of arrival. With fails set, a schema event
// throws before it is recorded, which stands for a sink that breaks down.
class HeardSink : public AnalyticsController_Base {
public:
    std::vector<std::string> events, properties, notices;
    bool fails = false;

    void Init() override {}
    void LogSchemaEvent(const AnalyticsEvent& event) override {
        if (fails) throw std::runtime_error("the sink is broken");
        events.push_back(event.ToLogLine());
    }
    void SetUserProperty(Text name, Text value) override { properties.push_back(name + "=" + value); }
    void LogRaceStartFirstTime(Text, int) override { notices.push_back("first time"); }
    // Joins the notice and its arguments with spaces, so LogRaceStart with career and 3 becomes
    // "LogRaceStart career 3".
    void OnNotice(std::string_view notice, AnalyticsNotices::Arguments arguments) override {
        notices.emplace_back(notice);
        for (const FormatValue& argument : arguments) notices.back() += " " + ToText(argument);
    }
};

class AnalyticsTest : public EngineTest {
protected:
    // The player holder, the preferences and the service hooks outlive a test, so each is put back
    // before the manager is made. Init comes after the variables and both flags are assigned, and
    // the sink is added after Init.
    void SetUp() override {
        EngineTest::SetUp();
        Preferences::DeleteAll();
        player->SetToDefaultValues();
        player->IsMainTutorialGroupActive = false;
        AdjustAnalyticsController::sdkStarted = false;
        InstallAttribution::Use(nullptr);
        DesignAnalytics::Use(nullptr);
        PlatformAnalytics::Use(nullptr);
        // The log file goes on growing from test to test. Its present length marks where this
        // test's part begins.
        logRead = WholeLog().size();
        analytics = SceneObject::Make("Analytics")->Add<AnalyticsManager>();
        analytics->analyticsVariables = Assets::Load<AnalyticsVariables_SO>("AnalyticsVariables_SO");
        analytics->analyticsVariables->SetToDefaultValues();
        analytics->isFirebaseInitialized = New<BoolVariable>();
        analytics->orvanAnalyticsConsentDone = New<BoolVariable>();
        analytics->Init();
        analytics->AddSink(heard);
    }
    void StartService() {
        analytics->isFirebaseInitialized->Value = true;
        RunFrames(2);
    }
    void Answer(bool consents) {
        // The stored state is set before the event is raised, so a handler that reads the player
        // finds the same answer as in its argument. The frames give what the answer sets off time
        // to reach the log.
        player->ConsentState = consents ? ConsentState::Approved : ConsentState::NotApproved;
        Hub::FirstConsentState(consents, false, "");
        RunFrames(8);
    }
    static std::string WholeLog() { return Files::Read(Program::DataFolder() + "/services.log").value_or(""); }
    // What a service was told in this test.
    std::string Told(std::string_view service) const {
        std::string told;
        for (const std::string& line : Split(WholeLog().substr(logRead), "\n"))
            if (Contains(line, Format("\"service\":\"{0}\"", service))) told += line + "\n";
        return told;
    }
    // A part that occurs n times cuts the text into n + 1 pieces.
    static size_t Times(std::string_view text, std::string_view part) { return Split(text, part).size() - 1; }
    // Empties the list as it hands it over, so the next check sees only newer events.
    std::vector<std::string> Events() { return std::exchange(heard->events, {}); }

    // As a member it covers the whole test, so errors logged by the manager do not fail it by
    // themselves.
    LogCapture log;
    Ref<GlobalVariablesHolder_SO> player = GlobalVariablesHolder_SO::Instance();
    Ref<LocalCurrencyManager_SO> money = LocalCurrencyManager_SO::Instance();
    Ref<AnalyticsManager> analytics;
    Ref<HeardSink> heard = New<HeardSink>();
    size_t logRead = 0;
};

TEST_F(AnalyticsTest, AUserPropertyIsSentWhenItChanges) {
    // The second wick equals the value last sent and is dropped, which leaves two entries for
    // three calls.
    for (const char* car : {"wick", "wick", "plodder"}) analytics->SetUserProperty("active_car", car);
    // A value that is too long and a property the schema lacks are refused with an exception, not
    // shortened or skipped, and neither reaches the sink.
    EXPECT_THROW(analytics->SetUserProperty("active_car", std::string(37, 'a')), std::invalid_argument);
    EXPECT_THROW(analytics->SetUserProperty("shoe_size", 44), std::invalid_argument);
    EXPECT_THAT(heard->properties, ElementsAre("active_car=wick", "active_car=plodder"));
}

TEST_F(AnalyticsTest, TheFirstSessionOpensAndDescribesThePlayer) {
    analytics->LogSession(1);
    EXPECT_THAT(heard->notices, ElementsAre("LogFirstOpen", "LogSession 1"));
    EXPECT_EQ(analytics->UserProperties().at("language"), "en");
    EXPECT_EQ(analytics->UserProperties().at("rc_version").size(), 8u);
}

TEST_F(AnalyticsTest, MoneyIsReportedButNotTheFuelTimer) {
    // Starts from a known balance: 0 + 300 = 300 after the reward and 300 - 250 = 50 after the
    // purchase. Setting the value directly makes no event.
    money->SetCurrencyValue(LocalCurrencyType::CASH, 0);
    analytics->ActiveRaceId = "0a1b2c3d";
    money->Add(LocalCurrencyType::CASH, 300, {AnalyticItemSourceCategory::race_end, "base_cash_reward", "career"});
    money->Spend(LocalCurrencyType::CASH, 250, {AnalyticItem{AnalyticItemType::car_buy, "wick"}, {}});
    // Fuel that the timer adds, and fuel taken off under capacity_limit, change the balance
    // without an event.
    money->Add(LocalCurrencyType::FUEL, 1, {AnalyticItemSourceCategory::timer, "fuel_timer"});
    money->Spend(LocalCurrencyType::FUEL, 1, {{}, AnalyticItemSource(AnalyticItemSourceCategory::other, "capacity_limit")});
    EXPECT_THAT(Events(), ElementsAre("earn_virtual_currency virtual_currency_name=cash value=300 source=race_end "
                                      "sub_source=base_cash_reward item_id=career balance=300 race_id=0a1b2c3d",
                                      "spend_virtual_currency virtual_currency_name=cash value=250 item_name=wick "
                                      "item_type=car_buy balance=50 race_id=0a1b2c3d"));
    EXPECT_EQ(analytics->UserProperties().at("cash"), "50");
}

TEST_F(AnalyticsTest, ABrokenSinkDoesNotReachThePlayersMoney) {
    heard->fails = true;
    // An exception from a sink is caught and logged on the way from the currency events, so the
    // payment goes through. A direct call to the manager, as below, still throws.
    EXPECT_NO_THROW(money->Add(LocalCurrencyType::GOLD, 5, {AnalyticItemSourceCategory::ads, "video"}));
    EXPECT_TRUE(log.Has("the sink is broken"));
    EXPECT_THROW(analytics->LogProgress("boss", "a", 1), std::runtime_error);
}

TEST_F(AnalyticsTest, TheRaceCardIsReportedOnceForEachOpening) {
    analytics->BeginRaceCard("first");
    analytics->LogInsufficientFunds("race_button", "", LocalCurrencyType::CASH, 150);
    analytics->MarkRaceCardCarChanged();
    RunSeconds(1.5);
    // Opening a second card closes the first with outcome back. The report gathers what happened
    // in between: 1.5 seconds of view, a changed car and missing funds.
    analytics->BeginRaceCard("second");
    EXPECT_EQ(Events().back(), "race_card race=first outcome=back view_s=1.5 car_changed=1 blocked=funds");

    analytics->LogFuelEmpty("race_button", 2.5);
    EXPECT_THAT(Events().back(), HasSubstr("needed=2"));
    // The start closes the second card with outcome start. It reports blocked=none although the
    // tank was found empty while the card was open.
    analytics->LogRaceStart("wick", CarClass::D, CarClass::D, GameMode::TimeTrial, "t", "c", 1, Difficulty::EASY, "race_button",
                            0, 0, 0, 0, 0);
    // The start has already closed the card, so this adds no second report.
    analytics->EndRaceCard("back");
    EXPECT_THAT(Events(), ElementsAre("race_card race=second outcome=start view_s=0 car_changed=0 blocked=none"));
    EXPECT_EQ(analytics->TakeRaceEntry()->entry, "map");
    // Taking the entry also clears it, so one race entry cannot be used for two races.
    EXPECT_FALSE(analytics->TakeRaceEntry());
}

TEST_F(AnalyticsTest, OnlyChangedSettingsAreReported) {
    auto& settings = *player->settingsVariablesHolder_SO;
    settings.musicVolume->Value = 1;
    settings.isKMH->Value = true;
    // Remembers the present values, with which EndSettingsEdit compares. The two values above must
    // therefore be set first.
    analytics->BeginSettingsEdit();
    settings.isKMH->Value = false;
    settings.musicVolume->Value = 0.256f;
    analytics->EndSettingsEdit();
    // The edit is already closed, so nothing is reported twice.
    analytics->EndSettingsEdit();
    // Volume is rounded to two decimals, 0.256 to 0.26, and switches are written as 1 and 0. Music
    // comes first although the unit was changed first, so the order is not that of the changes.
    EXPECT_THAT(Events(), ElementsAre("setting_changed name=music_volume value=0.26 previous=1",
                                      "setting_changed name=kmh value=0 previous=1"));
}

TEST_F(AnalyticsTest, FirstTimesAreReportedOnce) {
    for (int time = 0; time < 2; ++time) {
        analytics->LogTutorialStart("Main Menu", "Step 1");
        analytics->LogRaceStart("career", 3);
    }
    // Names are written small and without spaces, so "Main Menu" becomes mainmenu. The same form
    // is part of the key under which the event is remembered as sent.
    EXPECT_THAT(Events(), ElementsAre("tutorial_begin group=mainmenu step=step1"));
    // The notice of a race start goes out each time, and only the call for the first one is held
    // to once.
    EXPECT_THAT(heard->notices, ElementsAre("LogRaceStart career 3", "first time", "LogRaceStart career 3"));
    EXPECT_TRUE(analytics->analyticsVariables->IsEventSent("tutorial:start:mainmenu:step1"));
}

TEST_F(AnalyticsTest, TheMainTutorialHoldsSomeReportsBackWithoutUsingThemUp) {
    player->IsMainTutorialGroupActive = true;
    // This is held back and must not be marked as done, or the same call after the tutorial would
    // report nothing.
    analytics->LogConsecutiveFails();
    analytics->LogButtonClick(AnalyticsScreenType::garage, "buy");
    // Without a screen the click is passed on even during the tutorial, unlike the call above it.
    analytics->LogButtonClick("buy");
    player->IsMainTutorialGroupActive = false;
    analytics->LogConsecutiveFails();
    EXPECT_THAT(heard->notices, ElementsAre("LogButtonClick buy", "LogConsecutiveFails"));
}

TEST_F(AnalyticsTest, TheSameConsentAndAttributionAreNotReportedAgain) {
    for (const char* form : {"none", "none", "shown"}) analytics->LogConsent("eu", true, "na", form, 0);
    analytics->LogConsent("eu", false, "na", "none", 0);
    for (const char* device : {"one", "two"}) analytics->LogAttribution("Organic", std::string(120, 'c'), "", "", "", device);
    // Three consents, as the repeated one is dropped while another form or answer counts as new,
    // and one attribution, as a different device alone does not. The campaign of 120 characters is
    // accepted although event text may have only 100.
    EXPECT_EQ(Events().size(), 4u);
}

TEST_F(AnalyticsTest, AFailedShowEndsTheFlowOfTheLastAdvert) {
    // No advert was shown before, so there is no placement to name and the event says unknown.
    analytics->LogAdsFail("ShowFail", "Rewarded", "-23", "", "", "", "");
    EXPECT_THAT(Events(), ElementsAre("ads_flow placement=unknown ad_format=rewarded state=error reason=-23"));
}

TEST_F(AnalyticsTest, NothingIsSentBeforeThePlayerHasAnsweredAndAllOfItAfterwards) {
    analytics->LogProgress("chapter_start", "early", 1);
    analytics->LogView("Garage");
    Quenbrel::Backend::SkarvoltAccount::SignedIn(4711);
    // The running service alone is not enough: events wait for the player's answer too. Crash
    // reports do not wait for it, but they leave out the account number.
    StartService();
    analytics->LogProgress("chapter_start", "late", 1);
    EXPECT_THAT(Told("analytics"), IsEmpty());
    EXPECT_THAT(Told("designAnalytics"), Not(HasSubstr("early")));
    EXPECT_THAT(Told("crashReports"), testing::AllOf(HasSubstr("Garage"), Not(HasSubstr("4711"))));

    Answer(true);
    const std::string told = Told("analytics");
    // The order matters to the service: consent first, then the user, then the waiting events,
    // oldest first. A missing text is found at npos, the greatest position, so together with the
    // check for late below the chain also proves that each is there.
    EXPECT_LT(told.find("granted"), told.find("4711"));
    EXPECT_LT(told.find("4711"), told.find("early"));
    EXPECT_LT(told.find("early"), told.find("late"));
    EXPECT_THAT(told, testing::AllOf(HasSubstr("late"), HasSubstr("adid")));
    EXPECT_THAT(Told("designAnalytics"), HasSubstr("early"));
    EXPECT_TRUE(Quenbrel::Backend::SkarvoltAccount::OrvanAnalyticsUserId());
}

TEST_F(AnalyticsTest, ARefusalCountsAlsoBehindAFullQueue) {
    Quenbrel::Backend::SkarvoltAccount::SignedIn(4711);
    Hub::FirstConsentState(true, false, "");
    // More than the queue takes: of the 300 entries 255 arrive. The refusal comes when the queue
    // is already full and must still take effect, also over the agreement announced before it.
    for (int i = 0; i < 300; ++i) analytics->AddLog("filler");
    Answer(false);
    StartService();
    analytics->LogTutorialStart("a", "b");
    EXPECT_EQ(Times(Told("crashReports"), "filler"), 255u);
    EXPECT_EQ(Times(Told("analytics"), "denied"), 4u);
    // The attribution is still told after a refusal, but without the advertising id and the
    // account number.
    EXPECT_THAT(Told("analytics"), testing::AllOf(HasSubstr("Organic"), Not(HasSubstr("adid")), Not(HasSubstr("4711"))));
    EXPECT_THAT(Told("designAnalytics") + Told("platformAnalytics"), Not(HasSubstr("tutorial")));
}

TEST_F(AnalyticsTest, MilestonesWaitForTheAttributionServiceAndComeOnce) {
    analytics->LogTutorialCompleted();
    Answer(true);
    // The call made before the answer is not made up for afterwards.
    EXPECT_THAT(Told("attribution"), Not(HasSubstr("Track")));
    for (int time = 0; time < 2; ++time) {
        analytics->LogTutorialCompleted();
        analytics->LogRaceFinished({.PlayedRaceCount = 10});
        analytics->LogProgress("boss", "a", 7);
    }
    // How often each token may appear after two rounds: some milestones come once, others with
    // each call, and the last must not come at all. ch_07 carries the 7 given to LogProgress.
    const std::pair<const char*, size_t> expected[] = {{"y2cmq7", 1}, {"j4sq8u", 1}, {"h2vk8e", 2}, {"ch_07", 2}, {"t6bx4n", 0}};
    for (const auto& [token, times] : expected) EXPECT_EQ(Times(Told("attribution"), token), times) << token;
}

TEST_F(AnalyticsTest, ADesignEventHasOnlyWhatItsServiceTakes) {
    Answer(true);
    analytics->LogDesignEvent({" car:vote ", "ş€", std::string(80, 'x')});
    // Spaces and colons are taken out of a part, since the colon separates the parts. A part of
    // which nothing is left becomes none, and a long one is cut to 64 characters.
    EXPECT_THAT(Told("designAnalytics"), HasSubstr("\"carvote:none:" + std::string(64, 'x') + "\""));
}

}  // namespace
