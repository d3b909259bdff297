#include "engine/services/cloud_app.h"
#include "engine/services/device_file.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/startup/firebase_manager.h"
#include "support/engine_test.h"

namespace {

class ServicesStartTest : public EngineTest {
protected:
    void Begin(const char* facts) {
        DeviceFile::Use(Json::Parse(facts));
        const Ref<SceneObject> object = SceneObject::Make("Services");
        const auto cloud = object->Add<FirebaseManager>();
        const auto push = object->Add<FirebaseNotificationManager>();
        cloud->IsFirebaseInitialized = push->isFirebaseInitialized = flag;
        general = object->Add<ThirdPartyGeneralManager>();
        general->_thirdPartyGeneralManagers = {cloud, push};
        RunSeconds(2);
    }
    void TearDown() override {
        EngineTest::TearDown();
        DeviceFile::Use({});
    }

    Ref<BoolVariable> flag = New<BoolVariable>();
    Ref<ThirdPartyGeneralManager> general;
};

TEST_F(ServicesStartTest, PushMessagesAreHeardAndTheTokenStaysOutOfTheLog) {
    LogCapture log;
    Begin(
        R"({ "cloudApp": { "instanceId": "i7", "pushToken": "secret345678",
            "pushMessages": [{ "from": "team", "id": "5" }] } })");
    EXPECT_TRUE(flag->Value);
    EXPECT_EQ(GlobalVariablesHolder_SO::Instance()->FirebaseInstanceId, "i7");
    EXPECT_EQ(FirebaseNotificationManager::Token, "secret345678");
    EXPECT_THAT(log.messages, testing::ElementsAre("[Firebase] Init Firebase Success", "[Firebase] Push token: ...345678",
                                                   "[Firebase] Push message from team, id 5"));
    EXPECT_EQ(FirebaseNotificationManager::TokenTail("123456"), "?");
}

TEST_F(ServicesStartTest, AFailedCheckDoesNotHoldTheStart) {
    LogCapture log;
    Begin(R"({ "cloudApp": { "status": "UnavailableUpdating" } })");
    EXPECT_TRUE(log.Has("[Firebase] Init Firebase Failed: UnavailableUpdating"));
    EXPECT_FALSE(flag->Value);
    EXPECT_TRUE(general->IsInited);
}

}  // namespace
