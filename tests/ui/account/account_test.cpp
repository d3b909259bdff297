#include "account/client/skarvolt_orvan.h"
#include "account/skarvolt_startup.h"
#include "app/consent/consent_manager.h"
#include "app/save/save_manager.h"
#include "challenges/achievements/play_games.h"
#include "engine/input/device.h"
#include "engine/scripted_player/eyes.h"
#include "engine/scripted_player/hands.h"
#include "engine/services/device.h"
#include "engine/services/device_file.h"
#include "engine/services/platform_games.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/text_field.h"
#include "foundation/events/in_game.h"
#include "foundation/helpers/settings.h"
#include "support/menu_test.h"
#include "support/scripted_backend.h"
#include "ui/account/account_flow.h"
#include "ui/account/cloud_save_pop_ups.h"
#include "ui/account/settings_account_page.h"
#include "ui/framework/core/ui_events.h"

namespace {

using namespace Quenbrel::Backend;
using Quenbrel::UI::AccountFlow;
constexpr auto kCash = LocalCurrencyType::CASH;

class Account : public MenuTest {
protected:
    void TearDown() override {
        MenuTest::TearDown();
        SkarvoltStartup::ResetStatics();
        SkarvoltAccount::ResetStatics();
        UsePlatform({});
    }
    static void UsePlatform(Json facts) {
        DeviceFile::Use(Json::MakeObject({{"platformGames", facts}}));
        PlatformGames::Use(nullptr);
        PlayGamesSignInRegistration::Register();
    }
    void Launch() {
        SkarvoltStartup::ResetStatics();
        SkarvoltAccount::ResetStatics();
        SkarvoltStartup::Begin(
            std::make_unique<SkarvoltClient>(SkarvoltOptions{"https://api.example", ClientPlatform::Android, "1"}, backend,
                                             std::make_shared<KeystoreSecretStore>()));
        RunSeconds(2);
    }
    static void Answer(const char* button) {
        Click(button);
        RunSeconds(1);
    }
    static void DeleteAccount() {
        AccountFlow::OpenDeleteAccount();
        Settle();
        Answer("Continue");
        Answer("Delete account");
    }

    std::shared_ptr<ScriptedBackend> backend = std::make_shared<ScriptedBackend>();
};

TEST_F(Account, ANameIsRefusedInItsEditorThenTakenAndKeptForTheNextRun) {
    AccountFlow::OpenUsernameEditor();
    Settle();
    EXPECT_TRUE(Eyes::SeesText("not possible right now"));
    Back();

    Launch();
    AccountFlow::OpenUsernameEditor();
    Settle();
    for (const auto& [name, complaint] : {std::pair("   ", "too short"), {"ab", "too short"}, {" Ida ", ""}}) {
        Scenes::FindFirst<TextField>()->SetText(name);
        Answer("Save");
        EXPECT_EQ(Eyes::SeesPopUp("AccountDialogPopUp") && Eyes::SeesText(complaint), *complaint != 0) << name;
    }
    AccountFlow::OpenUsernameEditor();
    Settle();
    EXPECT_TRUE(Eyes::SeesText("change your name again on"));

    backend->next["v1/bootstrap"] = {{426}};
    Launch();
    EXPECT_EQ(SkarvoltAccount::DisplayName(), "Ida");
    UseSettings(Json::MakeObject({{"pages", Json::MakeObject({{"support", "https://help.example/new?id=1"}})}}));
    EXPECT_THAT(Quenbrel::Managers::ConsentManager::GetSupportURL({}), testing::HasSubstr("&tf_support_code=SKRV-7Q2M-1042"));
    UseSettings({});
}

TEST_F(Account, TheEditorOfTheNameTakesWhatIsTypedAtOnce) {
    Launch();
    const auto type = [](const std::vector<std::string>& keys) {
        for (const std::string& key : keys) {
            StartRoutine(Hands::Tap("<Keyboard>/" + key));
            RunFrames(4);
        }
        RunSeconds(1);
    };
    for (const auto way : {Hands::Way::Keys, Hands::Way::Pad, Hands::Way::Mouse}) {  // each gets out of it
        AccountFlow::OpenUsernameEditor();
        Settle();
        Hands::way = way;
        way == Hands::Way::Keys ? Back() : Click("Cancel");
        EXPECT_FALSE(Eyes::SeesPopUp("AccountDialogPopUp"));
    }
    InputDevices::Remove(InputDevices::Current("Gamepad"));
    AccountFlow::OpenUsernameEditor();
    Settle();
    type({"i", "d", "enter"});
    EXPECT_TRUE(Eyes::SeesText("too short")) << Eyes::Describe();
    type({"a", "enter"});
    EXPECT_FALSE(Eyes::SeesPopUp("AccountDialogPopUp"));
    EXPECT_EQ(SkarvoltAccount::DisplayName(), "ida");
}

TEST_F(Account, WhatNeedsABackendOrAPageIsOnlyOfferedWhereThereIsOne) {
    UsePlatform(Json::MakeObject({{"player", "Ida"}}));
    const auto offered = [] {
        Click("Balances/Settings");
        Click("Tabs/Account");
        std::string all;
        for (const char* name : {"Edit", "Copy", "Connect", "Delete", "Privacy", "Terms", "Support", "Withdraw"})
            if (!Eyes::Controls(name).empty()) all += std::string(name) + " ";
        Back();
        return all;
    };
    EXPECT_EQ(offered(), "Withdraw ");
    Launch();
    UseSettings(Json::MakeObject({{"pages", Json::MakeObject({{"privacyPolicy", "https://help.example/privacy"}})}}));
    EXPECT_EQ(offered(), "Edit Copy Connect Delete Privacy Withdraw ");
    UseSettings({});
}

TEST_F(Account, ADeletionTakesTwoStepsAndItsScreenStaysUntilItIsTakenBack) {
    Launch();
    backend->next["v1/account/deletion"] = {{.status = 0, .after = 3}};
    DeleteAccount();
    EXPECT_TRUE(Eyes::SeesText("One moment"));
    RunSeconds(3);
    EXPECT_TRUE(backend->accounts[42].deletionAt && Eyes::SeesPopUp("InfoPopUp"));
    Back();
    Back();
    EXPECT_TRUE(Eyes::SeesText("To keep playing")) << Eyes::Describe();

    backend->next["v1/auth/guest/login"] = {{500}};
    Answer("Keep my account");
    Back();
    Settle();
    Answer("Keep my account");
    EXPECT_TRUE(Eyes::SeesText("Welcome back") && SkarvoltAccount::IsOnline());
    EXPECT_EQ(backend->accounts[42].deletionAt, 0);
}

TEST_F(Account, WhatWasDoneShowsAlthoughItsAnswerWasLost) {
    Launch();
    backend->next["v1/profile/username"] = backend->next["v1/account/deletion"] = {{.status = 0, .cut = true}};
    AccountFlow::OpenUsernameEditor();
    Settle();
    Scenes::FindFirst<TextField>()->SetText("Ida");
    Answer("Save");
    EXPECT_TRUE(Eyes::SeesText("not possible right now"));
    EXPECT_EQ(SkarvoltAccount::DisplayName(), "Ida");
    Back();

    DeleteAccount();
    EXPECT_TRUE(Eyes::SeesText("not possible right now"));
    Back();
    DeleteAccount();
    EXPECT_TRUE(Eyes::SeesText("Until then")) << Eyes::Describe();
    Back();
    Answer("New account");
    Click("Start over");
    RunSeconds(10);
    EXPECT_EQ(SkarvoltAccount::DisplayName(), "Driver1043");
}

TEST_F(Account, StartingOverWipesTheProgressAndSignsInAnew) {
    SetBalance(kCash, 777);
    Launch();
    backend->accounts[42].deletionAt = 1;
    Launch();
    for (const auto& [key, shown] : {std::pair("leftArrow", "To keep playing"), {"leftArrow", "To keep playing"},
                                     {"enter", "start from"}, {"enter", "To keep playing"}}) {  // a second Enter wipes nothing
        StartRoutine(Hands::Tap(std::string("<Keyboard>/") + key));
        RunSeconds(1);
        EXPECT_TRUE(Eyes::SeesText(shown)) << Eyes::Describe();
    }
    Answer("New account");
    Click("Start over");
    RunSeconds(10);
    EXPECT_EQ(SkarvoltAccount::AccountId(), 43);
    EXPECT_EQ(Balance(kCash), 0);
}

TEST_F(Account, ASecondNoticeOpensNoSecondScreenBehindWhichTheQuestionWouldWipeTheProgress) {
    SetBalance(kCash, 777);
    Launch();
    backend->accounts[42].deletionAt = 1;
    Launch();
    Answer("New account");
    Launch();
    EXPECT_TRUE(Eyes::SeesText("start from") && !Eyes::SeesText("To keep playing")) << Eyes::Describe();
    Answer("Cancel");
    Answer("Keep my account");
    EXPECT_TRUE(Eyes::SeesText("Welcome back")) << Eyes::Describe();
    Back();
    EXPECT_FALSE(Eyes::SeesPopUp("AccountDialogPopUp")) << Eyes::Describe();
    EXPECT_EQ(SkarvoltAccount::AccountId(), 42);
    EXPECT_EQ(Balance(kCash), 777);
}

TEST_F(Account, OnceItIsDeletedThePlayerIsToldAndTheProgressGoes) {
    SetBalance(kCash, 777);
    Launch();
    SkarvoltStartup::Client()->RequestAccountDeletionAsync();
    RunSeconds(1);
    backend->accounts.clear();
    Launch();
    ASSERT_TRUE(Eyes::SeesText("has been deleted")) << Eyes::Describe();
    Back();
    RunSeconds(10);
    EXPECT_EQ(Balance(kCash), 0);
    EXPECT_FALSE(Eyes::SeesPopUp("InfoPopUp"));
}

TEST_F(Account, AnEditorThatIsClosedWhileTheServerThinksLosesNothing) {
    Launch();
    backend->next["v1/profile/username"] = {{.status = 500, .after = 5}};
    AccountFlow::OpenUsernameEditor();
    Settle();
    Scenes::FindFirst<TextField>()->SetText("Ida");
    Click("Save");
    Click("Save");
    Back();
    RunSeconds(6);
    EXPECT_EQ(std::ranges::count(backend->TakePaths(), "v1/profile/username"), 1);
    EXPECT_FALSE(Eyes::SeesPopUp("AccountDialogPopUp"));
}

TEST_F(Account, ItsPageShowsTheSupportIdForAWhileAndTellsWhyALinkFails) {
    UsePlatform(Json::MakeObject({{"player", "Ida"}}));
    backend->accounts[7] = {.providers = {PlatformProof::kPlayGames}};
    backend->next["v1/auth/google"] = {ScriptedBackend::Refusal(401, "auth.invalid_credentials")};
    Launch();
    Click("Balances/Settings");
    Click("Tabs/Account");
    EXPECT_TRUE(Eyes::SeesText("****-****-1042"));
    Click("Reveal");
    EXPECT_TRUE(Eyes::SeesText("SKRV-7Q2M-1042"));
    Click("Copy");
    EXPECT_TRUE(Eyes::SeesText("Copied"));
    EXPECT_EQ(Device::Get().Clipboard(), "SKRV-7Q2M-1042");
    RunSeconds(10);
    EXPECT_TRUE(Eyes::SeesText("****-****-1042"));

    for (const auto& [banned, why] : {std::pair(false, "another account"), {true, "is banned."}}) {
        backend->accounts[7].banned = banned;
        Answer("Connect");
        EXPECT_TRUE(Eyes::SeesText(why)) << Eyes::Describe();
        Back();
    }
    backend->accounts.erase(7);
    Answer("Connect");
    EXPECT_TRUE(Eyes::SeesText("Connected"));
}

TEST_F(Account, ANameFromOutsideIsCutAndHoldsNoTags) {
    Launch();
    backend->accounts[42].username = "</noparse><size=900>" + std::string(500'000, 'x');
    Launch();
    const std::string name = SkarvoltAccount::DisplayName();
    EXPECT_EQ(name.size(), 16u);
    const RichText shown = RichText::Read(RichText::Literally(name));
    EXPECT_GE(shown.letters.size(), name.size());
    EXPECT_THAT(shown.formats, testing::ElementsAre(LetterFormat()));
}

TEST_F(Account, APlatformsAccountThatWaitsCanBeRestoredAlthoughTheAnswerWasLost) {
    UsePlatform(Json::MakeObject({{"player", "Ida"}}));
    SetBalance(kCash, 777);
    Launch();
    backend->accounts[42].username = "Old Ida";
    SkarvoltStartup::Client()->RequestAccountDeletionAsync();
    RunSeconds(1);
    backend->next["v1/auth/refresh"] = {ScriptedBackend::Refusal(401, "auth.refresh_invalid")};
    Launch();
    EXPECT_EQ(SkarvoltAccount::IsPlatformLinked, false);
    backend->next["v1/auth/google"] = {{.status = 0, .cut = true}};
    Answer("Restore");
    EXPECT_EQ(SkarvoltAccount::AccountId(), 43);
    Back();
    Settle();
    Answer("Restore");
    EXPECT_EQ(SkarvoltAccount::DisplayName(), "Old Ida");
    EXPECT_EQ(SkarvoltAccount::IsPlatformLinked, true);
    Back();
    RunSeconds(10);
    EXPECT_EQ(Balance(kCash), 777);
}

TEST_F(Account, ACloudSaveIsShownWithoutTouchingTheLocalOneAndTakenOnlyWhenChosen) {
    SetBalance(kCash, 4321);
    const std::string cloud = SaveManager::Instance()->SaveDataString();
    SetBalance(kCash, 55);
    for (const std::string& download : {std::string("{\"gb\": 1}"), cloud}) {
        Quenbrel::UI::EventManager::OpenPopUp(PopUpNameStrings::CloudSaveProgressPopUp, New<CloudSaveProgressData>(true));
        Settle();
        Quenbrel::InGameSystem::EventManager::SavedDataLoadSuccess(download, "yesterday");
        RunSeconds(3);
        if (download == cloud) break;
        EXPECT_TRUE(Eyes::SeesText("could not be loaded"));
        Back();
    }
    EXPECT_TRUE(Eyes::SeesText("4,321") && Eyes::SeesText("yesterday")) << Eyes::Describe();
    EXPECT_EQ(Balance(kCash), 55);
    Click("Keep cloud");
    RunSeconds(10);
    EXPECT_EQ(Balance(kCash), 4321);
}

TEST(AccountTexts, HideWhatIsPrivate) {
    using Page = SettingsAccountSubViewManager;
    EXPECT_EQ(Page::SupportIdText("ABCDE-1234X", false), "*****-*234X");
    EXPECT_EQ(Page::SupportIdText("1234", false), "1234");
    EXPECT_EQ(Page::SupportIdText("", true), "-");
    EXPECT_EQ(SkarvoltAccount::Describe("ab-12é"), "length 6, characters a-z 0-9 '-' U+00E9");
    EXPECT_TRUE(SkarvoltStartup::IsStoreLink("market://details"));
    EXPECT_FALSE(SkarvoltStartup::IsStoreLink("http://a.example") || SkarvoltStartup::IsStoreLink("https"));
}

}  // namespace
