#include "app/remote_config/remote_config_manager.h"

#include "engine/services/device_file.h"
#include "engine/services/remote_configuration.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/startup/third_party_manager.h"
#include "support/engine_test.h"

namespace {

using namespace Quenbrel::Common;

class RemoteConfigTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        EventManager::OnRemoteConfigFetch += told;
    }
    void TearDown() override {
        EventManager::OnRemoteConfigFetch -= told;
        variables->remoteConfigHolderSo->Init();
        variables->IsConnectedToInternetOnAnyTime = false;
        DeviceFile::Use({});
        EngineTest::TearDown();
    }
    // The service as the device file tells it, and the manager switched on.
    void Begin(const std::string& service, bool ready = true) {
        DeviceFile::Use(Json::Parse(R"({"remoteConfiguration":)" + service + "}"));
        RemoteConfiguration::Use(nullptr);
        manager = SceneObject::Make("Manager")->Add<RemoteConfigManager>();
        manager->isFirebaseInitialized = New<BoolVariable>();
        manager->isFirebaseInitialized->Value = ready;
        manager->_remoteConfigHolderSo = variables->remoteConfigHolderSo;
        manager->InitAwake();
        manager->OnEnableInit();
    }
    int Tickets() const { return variables->GetRemoteValue<int>("event_max_ticket_size"); }

    Ref<GlobalVariablesHolder_SO> variables = GlobalVariablesHolder_SO::Instance();
    Ref<RemoteConfigManager> manager;
    std::string reports;
    Handler<bool> told{[this](bool fetched) { reports += fetched ? "+" : "-"; }};
};

TEST_F(RemoteConfigTest, OneBadValueDoesNotStopTheOthers) {
    LogCapture log;
    Begin(R"({"values":{"event_ticketrefill":"soon","nobody_knows":1,"event_max_ticket_size":9}})");
    RunSeconds(0.5);
    EXPECT_EQ(reports, "+");
    EXPECT_EQ(Tickets(), 9);
    EXPECT_EQ(variables->GetRemoteValue<int>("event_ticketrefill"), 60);
    EXPECT_TRUE(log.Has("\"event_ticketrefill\" cannot be read"));
    RunSeconds(6);
    EXPECT_EQ(reports, "+");
}

TEST_F(RemoteConfigTest, WaitsForTheServiceButNotForLong) {
    Begin(R"({"values":{"event_max_ticket_size":9}})", false);
    RunSeconds(4.9);
    EXPECT_EQ(reports, "");
    EXPECT_TRUE(manager->IsWaitingForFetch());
    RunSeconds(0.3);
    EXPECT_EQ(reports, "-");
    Quenbrel::ThirdParty::EventManager::FirebaseInitialized();
    RunSeconds(1);
    EXPECT_EQ(reports, "-");
    EXPECT_EQ(Tickets(), 5);  // late values wait for the next start

    reports.clear();
    Begin(R"({"calls":{"FetchAndActivate":{"fails":"no route"}}})");
    RunSeconds(0.5);
    EXPECT_EQ(reports, "-");
    EXPECT_EQ(Tickets(), 9);  // what the last run has fetched
}

TEST_F(RemoteConfigTest, TriesAgainOnceThereIsANetwork) {
    LogCapture log;
    int fetches = 0;
    struct Counting : RemoteConfiguration {
        explicit Counting(int& fetches) : fetches(fetches) {}
        Task<> Prepare() override { co_return; }
        Settings GetSettings() const override { return {}; }
        Task<> SetSettings(Settings) override { co_return; }
        Task<> Activate() override { co_return; }
        Task<> FetchAndActivate() override {
            ++fetches;
            throw ServiceError("no route");
            co_return;
        }
        OrderedMap<std::string, Value> Values() const override { return {}; }
        int& fetches;
    };
    Begin("{}", false);
    RemoteConfiguration::Use(std::make_shared<Counting>(fetches));
    Quenbrel::ThirdParty::EventManager::FirebaseInitialized();
    RunSeconds(100);
    EXPECT_EQ(fetches, 1);
    variables->IsConnectedToInternetOnAnyTime = true;
    RunSeconds(1);
    EXPECT_EQ(fetches, 2);
    RunSeconds(1900);
    EXPECT_EQ(fetches, 3);
    RemoteConfiguration::Use(nullptr);
}

}  // namespace
