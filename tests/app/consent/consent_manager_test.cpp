#include "app/consent/consent_manager.h"

#include "economy/store/store_variables.h"
#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/helpers/settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/engine_test.h"
#include "support/local_server.h"

namespace {

using namespace Quenbrel::Common;
using namespace Quenbrel::Managers;
using Geography = AdMediation::Geography;
using FormStatus = AdMediation::FormStatus;

// A service that answers when it is told to.
class Ads : public AdMediation {
public:
    struct NoAds : FullScreenAds {
        void Load(std::string) override {}
        bool IsReady(const std::string&) const override { return false; }
        void Show(std::string, std::string) override {}
    } none;
    bool consent = false;
    FormStatus status = FormStatus::NotRequired;
    std::string text;
    std::string asked;
    Completion<> form;

    void Initialise(std::vector<std::string>) override { asked += "start "; }
    void SetExtraParameter(const std::string&, const std::string&) override {}
    FullScreenAds& Rewarded() override { return none; }
    FullScreenAds& Interstitials() override { return none; }
    bool HasUserConsent() const override { return consent; }
    void SetUserConsent(bool given) override { consent = given, asked += given ? "yes " : "no "; }
    bool HasConsentForm() const override { return true; }
    Task<> ShowConsentForm() override { return asked += "form ", form.GetTask(); }
    std::optional<FormStatus> ConsentFormStatus() const override { return status; }
    std::optional<std::string> ConsentText() const override { return text; }
};

class ConsentTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Preferences::DeleteAll();
        player->SetToDefaultValues();
        AdMediation::Use(ads);
        manager = SceneObject::Make("Consent")->Add<ConsentManager>();
        EventManager::OnFirstConsentState += first;
        EventManager::OnConsentStateChanged += changed;
    }
    void TearDown() override {
        EventManager::OnFirstConsentState -= first;
        EventManager::OnConsentStateChanged -= changed;
        EngineTest::TearDown();
        AdMediation::Use(nullptr);
        UseSettings({});
        player->SetToDefaultValues();
    }
    void Begin() {
        EventManager::SaveLoaded();
        manager->BeginBootConsent();
    }
    void Answer(Geography geography) {
        ads->OnInitialised(geography);
        RunFrames(5);
    }
    std::string Told() { return std::exchange(told, ""); }

    std::shared_ptr<Ads> ads = std::make_shared<Ads>();
    Ref<GlobalVariablesHolder_SO> player = GlobalVariablesHolder_SO::Instance();
    Ref<ConsentManager> manager;
    std::string told;
    Handler<bool, bool, std::string> first{
        [this](bool approved, bool, std::string text) { told += (approved ? "first yes " : "first no ") + text; }};
    Handler<bool, bool, std::string> changed{
        [this](bool approved, bool, std::string text) { told += (approved ? "yes " : "no ") + text; }};
};

TEST_F(ConsentTest, TheAnswerFollowsFromWhereThePlayerIsAndWhatHeSaid) {
    struct Case {
        const char* name;
        Geography geography;
        bool withdrawn, consent;
        FormStatus before, after;  // of the form
        ConsentState state;
        const char *label, *asked;
        bool withdrawnThen;
    };
    const Case cases[] = {
        {"elsewhere", Geography::Other, false, false, {}, {}, ConsentState::Approved, "none", "start ", false},
        {"unknown", Geography::Unknown, false, false, {}, {}, ConsentState::Approved, "none", "start ", false},
        {"elsewhere, withdrawn", Geography::Other, true, true, {}, {}, ConsentState::NotApproved, "withdrawn", "no start ", true},
        {"EU, agreed before", Geography::Gdpr, false, true, FormStatus::Obtained, FormStatus::Obtained, ConsentState::Approved,
         "none", "start ", false},
        {"EU, agreed now", Geography::Gdpr, false, true, FormStatus::Required, FormStatus::Obtained, ConsentState::Approved,
         "shown", "start ", false},
        {"EU, declined now", Geography::Gdpr, false, false, FormStatus::Required, FormStatus::Obtained, ConsentState::NotApproved,
         "shown", "start ", true},
        {"EU, withdrawn", Geography::Gdpr, true, true, FormStatus::Obtained, FormStatus::Obtained, ConsentState::NotApproved,
         "withdrawn", "no start ", true},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        Preferences::DeleteAll();
        if (one.withdrawn) Preferences::SetInt(ConsentManager::ConsentWithdrawnKey, 1);
        *ads = Ads();
        ads->status = one.before;
        manager->AnalyticsCmp = "none";
        Begin();
        EXPECT_EQ(ads->asked, one.asked);
        RunSeconds(1);
        EXPECT_TRUE(manager->IsBootConsentPending());
        EXPECT_EQ(Told(), "");
        ads->status = one.after, ads->consent = one.consent;
        Answer(one.geography);
        EXPECT_EQ(player->ConsentState, one.state);
        EXPECT_EQ(manager->AnalyticsCmp, one.label);
        EXPECT_EQ(manager->IsConsentWithdrawn(), one.withdrawnThen);
        EXPECT_FALSE(manager->IsBootConsentPending());
        EXPECT_EQ(Told(), one.state == ConsentState::Approved ? "first yes " : "first no ");
        EXPECT_EQ(manager->CanShowPrivacyOptions(), one.geography == Geography::Gdpr);
    }
}

TEST_F(ConsentTest, TheFormIsShownAgainToWhoHasNotSeenItYet) {
    ads->text = "choices";
    Begin();
    Answer(Geography::Gdpr);
    EXPECT_EQ(ads->asked, "start form ");
    EXPECT_TRUE(manager->IsBootConsentPending());
    ads->consent = true;
    ads->form.Complete();
    RunFrames(5);
    EXPECT_EQ(Told(), "first yes choices");
    EXPECT_EQ(manager->AnalyticsCmp, "shown");
    ads->form = {};
    manager->ShowPrivacyOptions();
    ads->consent = false;
    ads->form.Fail(ServiceError("closed"));
    RunFrames(5);
    EXPECT_EQ(Told(), "no choices");
    EXPECT_EQ(manager->AnalyticsCmp, "error");
    EXPECT_FALSE(manager->IsConsentWithdrawn());  // an error is no answer
}

TEST_F(ConsentTest, AFormThatStaysOpenHoldsTheStartForAMinuteThatThePlayerSees) {
    Begin();
    Loop::OnFocus(false);  // something covers the game
    Answer(Geography::Gdpr);
    RunSeconds(70);
    Loop::OnFocus(true);
    RunSeconds(58);
    EXPECT_TRUE(manager->IsBootConsentPending());
    RunSeconds(5);
    EXPECT_FALSE(manager->IsBootConsentPending());
    EXPECT_EQ(manager->AnalyticsCmp, "timeout");
}

TEST_F(ConsentTest, AServiceThatDoesNotAnswerDoesNotHoldTheStart) {
    Begin();
    Loop::OnFocus(false);
    RunSeconds(30);
    Loop::OnFocus(true);
    EXPECT_EQ(Told(), "");
    RunSeconds(21);
    EXPECT_EQ(Told(), "first no ");
    EXPECT_EQ(manager->AnalyticsCmp, "sdk_timeout");
    Answer(Geography::Other);  // late, and everybody hears what it changes
    EXPECT_EQ(Told(), "yes ");
    EXPECT_EQ(manager->AnalyticsCmp, "none");
}

TEST_F(ConsentTest, AnAnswerBeforeTheProgressIsLoadedDoesNotReplaceIt) {
    Preferences::SetText(player->SaveKey, "the player's progress");
    manager->BeginBootConsent();
    Answer(Geography::Other);
    RunSeconds(1);
    EXPECT_EQ(player->GetSaveValue(), "the player's progress");
    player->SetToDefaultValues();
    EventManager::SaveLoaded();
    RunFrames(5);
    EXPECT_NE(player->GetSaveValue(), "the player's progress");
    EXPECT_EQ(player->ConsentState, ConsentState::Approved);
}

TEST(ConsentGateClockTest, CountsWhatThePlayerSees) {
    EXPECT_EQ(ConsentGateClock::Advance(5, 10, false), 7);
    EXPECT_EQ(ConsentGateClock::Advance(5, 10, true), 5);
    EXPECT_EQ(ConsentGateClock::Advance(5, 10, std::nullopt), 15);
    EXPECT_EQ(ConsentGateClock::Advance(5, -1, false), 5);

    ConsentGateClock clock;
    using enum ConsentGateDecision;
    EXPECT_EQ(clock.Tick(119, CmpFormStatus::Required, false, false), Wait);
    EXPECT_FALSE(clock.AnsweredCmpFormThisLaunch(CmpFormStatus::Required));
    EXPECT_TRUE(clock.AnsweredCmpFormThisLaunch(CmpFormStatus::Obtained));
    EXPECT_EQ(clock.Tick(138, CmpFormStatus::Obtained, false, false), Wait);
    EXPECT_EQ(clock.Tick(139, CmpFormStatus::Obtained, false, false), ReleaseSdkTimeout);
    EXPECT_EQ(clock.Tick(139, CmpFormStatus::Obtained, false, true), Wait);
    EXPECT_EQ(clock.Tick(140, CmpFormStatus::Required, false, false), ReleaseFormTimeout);
}

// --- the player's own choice ---

TEST_F(ConsentTest, WhatThePlayerSaysInTheGameIsSentAndKept) {
    std::string request;
    LocalWebServer server(
        [&](const std::string& text) { return request = text, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"; });
    UseSettings(
        Json::MakeObject({{"consentService", Json::MakeObject({{"address", server.Address("/consent/")}, {"apiKey", "k3y"}})}}));
    EventManager::SaveLoaded();
    const Task<> standard = manager->WaitForStandardConsent();
    manager->SetConsentApproved();
    EXPECT_TRUE(standard.IsDone());
    EXPECT_EQ(Told(), "yes ");
    for (int i = 0; i < 5000 && !player->IsWrittenOnConsentService; ++i) {
        RunFrames();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(player->IsWrittenOnConsentService);
    EXPECT_THAT(request, testing::StartsWith("POST /consent/ "));
    EXPECT_THAT(request, testing::HasSubstr("ApiKey: k3y"));
    EXPECT_THAT(
        request,
        testing::HasSubstr(
            R"("verified":false},"legal_notices":[{"identifier":"privacy_policy"},{"identifier":"consent"},{"identifier":"term"}],"preferences":{"consent":true}})"));

    Preferences::SetText(ConsentManager::TcfSaveKey, "choices");
    manager->WithdrawConsent();
    EXPECT_EQ(Told(), "no ");
    EXPECT_TRUE(manager->IsConsentWithdrawn());
    EXPECT_FALSE(player->IsWrittenOnConsentService);
    EXPECT_EQ(ads->asked, "yes no ");
    UseSettings({});
    manager->SetConsentApproved();
    EXPECT_FALSE(manager->IsConsentWithdrawn());
}

TEST_F(ConsentTest, TheSupportIsToldWhatItNeeds) {
    UseSettings(Json::MakeObject(
        {{"pages", Json::MakeObject({{"support", "https://help.example/new?id=1"}, {"supportProduct", "a game"}})}}));
    using Category = ConsentManager::SupportCategory;
    const std::string address = ConsentManager::GetSupportURL(Category::Feedback);
    EXPECT_THAT(address,
                testing::StartsWith("https://help.example/new?id=1&tf_product=a%20game&tf_category=feedback_&tf_app_version="));
    EXPECT_THAT(address, testing::EndsWith("&tf_platform=android"));
    StoreVariables_SO::Instance()->isAnyInAppItemBought = true;
    EXPECT_THAT(ConsentManager::GetSupportURL(Category::Bug), testing::EndsWith("&tf_paying=true"));
    StoreVariables_SO::Instance()->isAnyInAppItemBought = false;
    EXPECT_THROW(ConsentManager::GetSupportURL(static_cast<Category>(7)), std::out_of_range);
}

}  // namespace
