/*
 * Checks what the interface shows for game values: sprites by amount, flags, upgrade names,
 * notification texts, units, rewards, the pointer and pictures from the web. Lookup rules are
 * tried on tables filled in the test, and a second test walks the enums over the game's content,
 * so that a new value without an entry fails. The pointer's answer and a web picture's first load
 * arrive in later frames, so those tests run frames while they wait.
 */
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "foundation/events/common.h"
#include "foundation/helpers/pointer_over_ui_helper.h"
#include "foundation/helpers/sprite_provider.h"
#include "foundation/helpers/unit_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "foundation/save/variables.h"
#include "support/engine_test.h"
#include "support/local_server.h"

namespace {

TEST(InterfaceElements, AreFoundByWhatTheyStandFor) {
    UIElementsConstantsHolder_SO elements;
    elements.localCurrencyLookUp[LocalCurrencyType::CASH] = {{10, "few"}, {1000, "some"}, {100000, "many"}};
    // An amount gets the sprite of the highest limit it reaches: 999 is still "few", 1000 is
    // "some", and 5 is under the first limit and gets an empty name.
    const std::pair<double, const char*> amounts[] = {{5, ""}, {999, "few"}, {1000, "some"}, {5'000'000, "many"}};
    for (const auto& [amount, sprite] : amounts)
        EXPECT_EQ(elements.GetLocalCurrencySprite(LocalCurrencyType::CASH, amount), sprite);
    EXPECT_THROW(elements.GetLocalCurrencySprite(LocalCurrencyType::GOLD, 1), std::out_of_range);

    // An unknown country falls back to "ROTW", so with an empty table even the fallback is missing
    // and the call throws.
    EXPECT_THROW(elements.GetCountryFlag("TR"), std::out_of_range);
    elements.countryFlags = {{"ROTW", "world"}, {"TR", "turkey"}};
    EXPECT_EQ(elements.GetCountryFlag("TR"), "turkey");
    EXPECT_EQ(elements.GetCountryFlag("XX"), "world");
    EXPECT_EQ(elements.GetCountryFlag(""), "world");

    UpgradeUIElementsConstantsHolder_SO upgrades;
    upgrades.upgradeTypeUIDict[CarUpgradeType::Brakes] = {{{"disc"}, "UPGRADE/BRAKES"}};
    // With two entries the second serves electric cars, so their order matters; with one, as for
    // Brakes, electric cars use that too.
    upgrades.upgradeTypeUIDict[CarUpgradeType::Acceleration] = {{{"engine"}, "UPGRADE/ENGINE"}, {{"motor"}, "UPGRADE/MOTOR"}};
    EXPECT_EQ(upgrades.GetUpgradeTypeInfo(CarUpgradeType::Brakes, true, 0),
              (std::pair<std::string, std::string>("Brakes", "disc")));
    EXPECT_EQ(upgrades.GetUpgradeTypeInfo(CarUpgradeType::Acceleration, true, 0),
              (std::pair<std::string, std::string>("Motor", "motor")));
}

// What the content says of them.
TEST(InterfaceElements, AreCompleteForEveryKind) {
    const UIElementsConstantsHolder_SO& elements = *UIElementsConstantsHolder_SO::Instance();
    for (Rarity rarity : EnumValues<Rarity>()) EXPECT_NE(elements.rarityDict.At(rarity).LocalizedString(), "");
    for (CarClass carClass : EnumValues<CarClass>()) EXPECT_TRUE(elements.carClassColorsDict.Contains(carClass));
    // No value is compared; the call only has to pass without throwing.
    for (Difficulty difficulty : EnumValues<Difficulty>()) elements.GetDifficultyColor(static_cast<int>(difficulty));
    for (InGameBonusType bonus : EnumValues<InGameBonusType>())
        EXPECT_NE(elements.inGameBonusTypeDict.At(bonus).HeaderLocalizationKey(), "");
    // Addresses are gathered first and loaded together below, which proves that each names a
    // sprite that exists.
    std::vector<std::string> addresses{elements.GetCountryFlag("")};
    for (LocalCurrencyType type : EnumValues<LocalCurrencyType>()) addresses.push_back(elements.GetLocalCurrencySprite(type, 1));
    for (CarUpgradeType type : EnumValues<CarUpgradeType>())
        for (int stage = 0; stage <= 5; ++stage)
            for (bool electric : {false, true}) {
                auto [name, sprite] = UpgradeUIElementsConstantsHolder_SO::Instance()->GetUpgradeTypeInfo(type, electric, stage);
                EXPECT_NE(name, "");
                addresses.push_back(sprite);
            }
    for (const std::string& address : addresses) EXPECT_TRUE(Assets::Load<Sprite>(address)) << address;
}

TEST(Notifications, HaveTheIconOfTheirType) {
    Ref<InGameNotification> heard;
    Handler<Ref<InGameNotification>> listener([&](const Ref<InGameNotification>& notification) { heard = notification; });
    Quenbrel::Common::EventManager::OnInGameNotification += listener;
    MultiplayerInGameNotification{nullptr, "ATTENTION", "TEST/LAPS"}.Show({{"DONE", "3"}});
    Quenbrel::Common::EventManager::OnInGameNotification -= listener;
    EXPECT_EQ(heard->Title, "Attention");
    EXPECT_EQ(heard->Message, "Lap 3");
    EXPECT_EQ(InGameNotification(InGameNotification::Type::Warning, "", "").IconSprite->icon, "alert");
}

TEST(Units, FollowTheSetting) {
    Ref<BoolVariable> setting = Assets::Load<BoolVariable>("IsKMH");
    EXPECT_EQ(UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(99.9f), 99);
    EXPECT_EQ(UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings(), "km/h");
    // The setting is a shared asset, so it is put back to true at the end. Results are cut, not
    // rounded: 10 metres are 32.8 feet and give 32.
    setting->SetValue(false);
    EXPECT_EQ(UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(100), 62);
    EXPECT_EQ(UnitHelper::GetLengthUnitBasedOnMeasurementSettings(10), 32);
    InGameBonusUIElements bonus;
    EXPECT_EQ(bonus.UnitText(), "");
    bonus.isDistanceUnit = true;
    EXPECT_EQ(bonus.UnitText(), "ft");
    setting->SetValue(true);
}

TEST(Rewards, ShowThePictureThatIsThere) {
    EXPECT_FALSE(RewardDisplay().IsAvailable());
    // A ready sprite is enough, even when the first field is empty.
    EXPECT_TRUE((RewardDisplay{"", Sprite::Icon("gift")}).IsAvailable());
}

TEST_F(EngineTest, ThePointerIsAskedForAtTheEndOfTheFrame) {
    int answers = 0;
    // Adds 1 for no and 100 for yes, so the 1 below means one call with the answer no.
    PointerOverUIHelper::IsOverUIWithCallback([&](bool over) { answers += over ? 100 : 1; });
    EXPECT_EQ(answers, 0);
    RunFrames(1);
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(PointerOverUIHelper::IsOverUI({10, 10}));
}

TEST_F(EngineTest, APictureFromTheWebIsLoadedOnce) {
    LocalWebServer server([](const std::string&) {
        const std::vector<uint8_t> png = Image(4, 2).ToPng();
        return "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(png.begin(), png.end());
    });
    Ref<AssetReferenceUrlSprite> picture = New<AssetReferenceUrlSprite>();
    picture->Url = server.Address("/flag.png");
    Ref<Sprite> sprite, again;
    picture->Load([&](const Ref<Sprite>& loaded) { sprite = loaded; });
    // Frames have to run while the server answers; the limit of 5000 rounds keeps a failed load
    // from hanging the test.
    for (int i = 0; !sprite && i < 5000; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1)), RunFrames(1);
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->texture->Width(), 4);
    // No frames run after this second request, so the sprite has to be handed over within the call
    // itself.
    picture->Load([&](const Ref<Sprite>& loaded) { again = loaded; });
    EXPECT_EQ(again, sprite);
}

TEST_F(EngineTest, APictureThatCannotBeHadCallsNobody) {
    Ref<AssetReferenceUrlSprite> picture = New<AssetReferenceUrlSprite>();
    picture->Url = "http://127.0.0.1:1/none.png";
    LogCapture log;
    picture->Load([](Ref<Sprite>) { ADD_FAILURE(); });
    // The failure shows in the log only, so the log is what the loop waits for; the callback must
    // stay uncalled.
    for (int i = 0; log.messages.empty() && i < 5000; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1)), RunFrames(1);
    EXPECT_TRUE(log.Has("cannot be had"));
}

}  // namespace
