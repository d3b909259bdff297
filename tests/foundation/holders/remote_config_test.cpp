/*
 * Turns texts into typed values and finds those values by key. After sets one text after another
 * on a variable and records each result, which is how the rules for the simple kinds are pinned
 * down. Record variables are either replaced or filled, and RemoteConfigHolder_SO must have run
 * Init before it finds anything. The last test reads the game's own content instead of values made
 * here.
 */
#include "foundation/holders/remote_config.h"

#include "career/constants/race_constants.h"
#include "foundation/currency/game_over_rewarded.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/ghost/ghost_record_remote_config.h"
#include "services/ads/ad_test_data.h"
#include "support/engine_test.h"

namespace {

// Sets each text in turn and tells what the value is then, as JSON; "!" where the text was refused.
template <class Variable>
std::vector<std::string> After(Variable& variable, std::initializer_list<const char*> texts) {
    std::vector<std::string> values;
    for (const char* text : texts) {
        try {
            variable.SetValue(text);
            values.push_back(variable.RuntimeValueJson());
        } catch (const std::exception&) {
            // A refusal is noted and the loop goes on with the same variable, so the list also
            // shows how it behaves afterwards.
            values.push_back("!");
        }
    }
    return values;
}
using Texts = std::vector<std::string>;

TEST(RemoteConfig, ReadsTextsByKind) {
    RemoteConfig_Bool_SO flag;
    // Letter case and a trailing line break don't matter, unknown words are not refused, and an
    // empty text means false.
    EXPECT_EQ(After(flag, {"TRUE", "maybe", "0", "Yes\n", "2", "Off", "on", ""}),
              (Texts{"true", "true", "false", "true", "true", "false", "true", "false"}));
    RemoteConfig_int_SO number;
    // Only plain decimal whole numbers within int pass: 2147483648 is one above the largest. The
    // check below shows that refused texts leave -7 in place.
    EXPECT_EQ(After(number, {" 42 ", "4.2", "0x2A", "-7", "2147483648", "many"}), (Texts{"42", "!", "!", "-7", "!", "!"}));
    EXPECT_EQ(number.GetValue(), -7);
    RemoteConfig_float_SO share;
    // The comma is taken as a grouping sign, so "1,5" becomes 15; 1e99 is too large for a float.
    EXPECT_EQ(After(share, {"1", "1.5", "1,5", "1e99", "x"}), (Texts{"1.0", "1.5", "15.0", "!", "!"}));
    RemoteConfig_string_SO text;
    EXPECT_EQ(After(text, {"abc", ""}), (Texts{R"("abc")", R"("")"}));
    RemoteConfig_DateTime_SO date;
    EXPECT_EQ(After(date, {R"("2025-03-01T12:00:00Z")", "soon"}), (Texts{R"("2025-03-01T12:00:00.0000000Z")", "!"}));
    RemoteConfig_AnimationCurve_SO curve, copy;
    curve.runtimeValue = Curve::Linear({{0, 1}, {2, 5}});
    copy.SetValue(curve.RuntimeValueJson());
    EXPECT_EQ(copy.GetValue(), curve.GetValue());
}

TEST(RemoteConfig, RecordsAreReplacedOrFilled) {
    RemoteConfig_AMRABTestData_SO test;
    test.defaultValue = New<AMRABTestData>();
    test.defaultValue->GroupId = "b";
    test.SetToDefaultValue();
    EXPECT_EQ(test.GetValue(), test.defaultValue);
    test.SetValue(R"({"TestId":"t","more":1})");
    // Without usePopulate a new record is made: GroupId is empty although the default had "b", and
    // the unknown field is skipped.
    EXPECT_EQ(test.RuntimeValueJson(), R"({"TestId":"t","GroupId":""})");
    test.SetToDefaultValue();
    test.usePopulate = true;
    // With usePopulate the fields missing from the text keep their present values.
    test.SetValue(R"({"TestId":"t"})");
    EXPECT_EQ(test.RuntimeValueJson(), R"({"TestId":"t","GroupId":"b"})");
    // The first text has a readable TestId before the unreadable GroupId, so a half-read record
    // must not be taken over.
    for (const char* damaged : {R"({"TestId":"u","GroupId":[]})", "null", "{", ""}) {
        EXPECT_THROW(test.SetValue(damaged), JsonError) << damaged;
        EXPECT_EQ(test.RuntimeValueJson(), R"({"TestId":"t","GroupId":"b"})") << "what cannot be read changes nothing";
    }

    RemoteConfig_CompressedClass_SO<AMRABTestData> packed;
    packed.SetValue(CompressionHelper::Compress(R"({"GroupId":"c"})"));
    EXPECT_EQ(packed.GetValue()->GroupId, "c");
}

TEST(RemoteConfig, IsFoundByKey) {
    Ref<RemoteConfig_int_SO> first = New<RemoteConfig_int_SO>(), second = New<RemoteConfig_int_SO>();
    first->key = second->key = "count";
    first->defaultValue = 1;
    second->defaultValue = 2;
    RemoteConfigHolder_SO holder;
    holder.remoteConfigVariables = {first, second};
    EXPECT_FALSE(holder.TryGetByKey("count"));
    // Init builds the lookup and gives each variable its default; running it again throws away the
    // 9 set below.
    holder.Init();
    EXPECT_EQ(holder.GetValue<int>("count"), 2) << "the later one of a key";
    EXPECT_EQ(first->GetValue(), 1);
    second->SetValue("9");
    EXPECT_EQ(holder.GetValue<int>("count"), 9);
    holder.Init();
    EXPECT_EQ(holder.GetValue<int>("count"), 2);
    EXPECT_THROW(holder.GetValue<int>("counts"), std::out_of_range);
    EXPECT_THROW(holder.GetValue<float>("count"), std::bad_cast);
    first->key.clear();
    EXPECT_THROW(holder.Init(), std::invalid_argument);
}

// What the game asks for at its start and later, with the values that hold without a network.
TEST(RemoteConfig, TheGameHasAllOfItsValues) {
    const GlobalVariablesHolder_SO& global = *GlobalVariablesHolder_SO::Instance();
    for (const char* flag : {"IsTrailEnabled", "anzuForceClose", "anzuClickableAds", "preloadrewardeds", "ios_thermal_lock"})
        EXPECT_NO_THROW(global.GetRemoteValue<bool>(flag)) << flag;
    for (const char* number : {"interstitial_min_race_count", "interstitial_seconds_after_rewarded",
                               "interstitial_seconds_after_interstitial", "event_max_ticket_size"})
        EXPECT_GT(global.GetRemoteValue<int>(number), 0) << number;
    EXPECT_EQ(global.GetRemoteVariable<RemoteConfig_int_SO>("event_ticketrefill")->GetValue(), 60);
    // A request for the wrong type gives null here, where the holder's GetValue above throws.
    EXPECT_FALSE(global.GetRemoteVariable<RemoteConfig_float_SO>("event_ticketrefill"));
    EXPECT_TRUE(global.GetRemoteVariable<RemoteConfig_AMRABTestData_SO>("amrabtest"));
    EXPECT_FALSE(global.GetRemoteValue<GhostRecordRemoteConfig>("ghost_record_config")->isGhostRecordActive);
    EXPECT_EQ(global.GetRemoteValue<GameOverRewardedRemoteData>("gameoverrewarded_spin")->SpinData.size(), 5u);
    const auto& difficulties = global.GetRemoteValue<RaceConstants_SO::GameModeDifficultyData>("gamemode_difficulties");
    for (GameMode mode : EnumValues<GameMode>())
        for (const auto& borders : difficulties->GameModeDifficulties.At(mode).DifficultyTable)
            EXPECT_TRUE(borders[0] < borders[1] && borders[1] < borders[2]) << EnumName(mode);
}

}  // namespace
