/*
 * Checks the event schema, the events built from it and the device signals, without a scene or
 * running manager. The schema test goes through the declared events, parameters and user
 * properties and holds them to the schema's own limits. The event tests build single events, which
 * check each value as it is set, and read them back as a log line.
 */
#include "services/analytics/analytics_event.h"

#include "services/analytics/analytics_device_signals.h"
#include "support/engine_test.h"

namespace {

TEST(AnalyticsSchema, KeepsTheServicesLimits) {
    using Schema = AnalyticsSchema;
    EXPECT_EQ(Schema::Events.size(), 22u);
    EXPECT_LE(Schema::UserProperties.size(), size_t{Schema::MaxUserProperties});
    auto expectAllowed = [](std::string_view name, size_t longest) {
        EXPECT_LE(name.size(), longest) << name;
        for (std::string_view prefix : Schema::ReservedPrefixes) EXPECT_FALSE(name.starts_with(prefix)) << name;
    };
    for (const AnalyticsEventDef* event : Schema::Events) {
        expectAllowed(event->Name, Schema::MaxNameLength);
        EXPECT_THAT(Schema::ReservedEventNames, testing::Not(testing::Contains(event->Name)));
        EXPECT_LE(event->Params.size(), size_t{Schema::MaxEventParams}) << event->Name;
        for (const AnalyticsParamDef& param : event->Params) {
            expectAllowed(param.Name, Schema::MaxNameLength);
            // Compares addresses: a lookup by name gives one entry, so of two entries with the
            // same name at least one fails here.
            EXPECT_EQ(&event->GetParam(param.Name), &param) << "twice in " << event->Name;
        }
    }
    for (const auto& property : Schema::UserProperties) expectAllowed(property.Name, Schema::MaxUserPropertyNameLength);
}

TEST(AnalyticsEvent, ItsLineHasWhatWasSetInThatOrder) {
    AnalyticsEvent event(AnalyticsSchema::InsufficientFunds);
    EXPECT_EQ(event.ToLogLine(), "insufficient_funds");
    // Empty text and NaN count as not given. That is why balance may be set again below without
    // being refused as a second value, and why it then stands last.
    event.Set("needed", 150.0).Set("item_id", "").Set("balance", std::nan("")).Set("place", "race_button");
    EXPECT_FALSE(event.TryGet("item_id"));
    event.Set("balance", 12.3456);
    EXPECT_EQ(event.ToLogLine(), "insufficient_funds needed=150 place=race_button balance=12.346");
}

TEST(AnalyticsEvent, RefusesWhatBreaksTheSchema) {
    const std::pair<std::function<void(AnalyticsEvent&)>, std::string> cases[] = {
        {[](auto& event) { event.Set("colour", 1); }, "[Analytics] 'upgrade' event'inde 'colour' parametresi yok."},
        {[](auto& event) { event.Set("cost", ""); }, "[Analytics] upgrade.cost tipi Number, Text verildi."},
        {[](auto& event) { event.Set("timer_s", 1).Set("timer_s", 1); }, "[Analytics] upgrade.timer_s iki kez verildi."},
        {[](auto& event) { event.Set("car", std::string(99, 'a') + "🚗"); },
         "[Analytics] upgrade.car 101 karakter (sınır 100): "}};
    for (const auto& one : cases) {
        AnalyticsEvent event(AnalyticsSchema::Upgrade);
        EXPECT_THAT([&] { one.first(event); }, testing::ThrowsMessage<std::invalid_argument>(testing::StartsWith(one.second)));
    }
    // Length is not counted in bytes: ş takes two in UTF-8, yet 99 + 1 = 100 passes. The car emoji
    // above counts as two, which makes 101.
    EXPECT_TRUE(AnalyticsEvent(AnalyticsSchema::Upgrade).Set("car", std::string(99, 'a') + "ş").TryGet("car"));
}

TEST(AnalyticsDeviceSignals, AreReadOnlyOnceInstalled) {
    AnalyticsDeviceSignals::Install({}, {}, {}, {});
    EXPECT_THROW(AnalyticsDeviceSignals::MemoryBrakeEngaged(), std::logic_error);
    // A second Install replaces the empty functions of the first, whose reading throws.
    AnalyticsDeviceSignals::Install([] { return 1; }, [] { return 2; }, [] { return 3; }, [] { return true; });
    EXPECT_EQ(AnalyticsDeviceSignals::ThermalLevel(), 2);
    EXPECT_TRUE(AnalyticsDeviceSignals::MemoryBrakeEngaged());
}

}  // namespace
