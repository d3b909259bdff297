#include "ui/account/consent_popups.h"

#include "app/boot/reference_manager_global.h"
#include "app/consent/consent_manager.h"
#include "engine/services/device_file.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/engine_test.h"

namespace {

using Quenbrel::Managers::ConsentManager;

class ConsentPopupTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Ref<SceneObject> object = SceneObject::Make("Managers");
        registry = object->Add<ReferenceManager_Global>();
        registry->AwakeInit();
        registry->consentManager = object->Add<ConsentManager>();
    }
    void TearDown() override {
        EngineTest::TearDown();
        DeviceFile::Use({});
        AdMediation::Use(nullptr);
        Preferences::DeleteAll();
        GlobalVariablesHolder_SO::Instance()->SetToDefaultValues();
    }
    static ConsentState State() { return GlobalVariablesHolder_SO::Instance()->ConsentState; }
    Ref<ReferenceManager_Global> registry;
};

TEST_F(ConsentPopupTest, OnlyWhoConfirmsChangesAnything) {
    Ref<PopUp> window = PopUps::Show("WithdrawConsentPopup");
    Ref<WithdrawConsentPopup> popUp = window->Get<WithdrawConsentPopup>();
    Ref<Button> button = popUp->withdrawButton;
    for (const bool on : {true, false}) {
        popUp->confirmToggle->SetOn(on);
        EXPECT_EQ(button->IsInteractable(), on);
    }
    popUp->OnWithdrawConsentClick();
    EXPECT_TRUE(window->IsShown());
    EXPECT_EQ(State(), ConsentState::Unknown);
    popUp->confirmToggle->SetOn(true);
    button->Click();
    EXPECT_FALSE(window->IsShown());
    EXPECT_EQ(State(), ConsentState::NotApproved);

    window = PopUps::Show("GiveConsentPopup");
    window->Get<GiveConsentPopup>()->OnCloseClick();
    EXPECT_EQ(State(), ConsentState::NotApproved);
    window = PopUps::Show("GiveConsentPopup");
    window->Get<GiveConsentPopup>()->confirmToggle->SetOn(true);
    window->Get<GiveConsentPopup>()->giveButton->Click();
    EXPECT_EQ(State(), ConsentState::Approved);
}

TEST_F(ConsentPopupTest, WhereTheLawWantsItThePlayerIsAskedAtTheStart) {
    DeviceFile::Use(Json::Parse(R"({ "adMediation": { "geography": "Gdpr", "formStatus": "Required", "consents": "ask" } })"));
    AdMediation::Use(nullptr);
    AdMediation::Get().SetUserConsent(false);  // whatever was answered before
    Quenbrel::Common::EventManager::SaveLoaded();
    registry->consentManager->BeginBootConsent();
    RunSeconds(0.5);
    ASSERT_EQ(PopUps::Visible().Count(), 1);
    EXPECT_TRUE(registry->consentManager->IsBootConsentPending());
    EXPECT_TRUE(registry->consentManager->IsConsentPromptVisible());
    PopUps::Visible()[0]->Hide();  // that is no answer: he is asked once more
    RunSeconds(1);
    ASSERT_EQ(PopUps::Visible().Count(), 1);
    EXPECT_TRUE(registry->consentManager->IsBootConsentPending());
    PopUps::Visible()[0]->buttons[1]->Click();
    RunSeconds(0.5);
    EXPECT_EQ(PopUps::Visible().Count(), 0);
    EXPECT_FALSE(registry->consentManager->IsBootConsentPending());
    EXPECT_EQ(State(), ConsentState::NotApproved);
    EXPECT_TRUE(registry->consentManager->IsConsentWithdrawn());
}

}  // namespace
