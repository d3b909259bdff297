/*
 * Defines, as static data, the events that the game reports with their typed parameters, the
 * properties of the player, and the names that the service keeps for itself. The helpers Text, Int
 * and Num each build one parameter, and Events collects the addresses of the definitions, so an
 * event is known by its address. Two lookups search the tables by name and throw on an unknown
 * one. The tables hold vectors and so are built while the program starts, in the order of their
 * definitions; static initialisers elsewhere must not read them, as the order between source files
 * is not fixed.
 */
#include "services/analytics/analytics_schema.h"

#include "engine/text/format.h"

// Searches in list order by exact, case-sensitive comparison, so the first of two equal names
// would win. The sheet column is not searched: on RaceStart "race" is found, but "yaris" throws.
// The reference points into Params and lives as long as the definition does.
const AnalyticsParamDef& AnalyticsEventDef::GetParam(std::string_view name) const {
    for (const AnalyticsParamDef& param : Params)
        if (param.Name == name) return param;
    // A reference cannot stand for "not found", so an unknown name has to throw; the message
    // carries the event first and the wanted parameter second.
    throw std::invalid_argument(Format("[Analytics] '{0}' event'inde '{1}' parametresi yok.", Name, name));
}

// AnalyticsManager::SetUserProperty calls this for the throw alone and drops the result. A new
// property therefore has to be entered in UserProperties before code may set it.
const AnalyticsUserPropertyDef& AnalyticsSchema::GetUserProperty(std::string_view name) {
    for (const AnalyticsUserPropertyDef& property : UserProperties)
        if (property.Name == name) return property;
    throw std::invalid_argument(Format("[Analytics] '{0}' user property şemada yok.", name));
}

// clang-format off
const AnalyticsEventDef AnalyticsSchema::RaceStart{"race_start", "The countdown is over", {
    Text("race_id", "8 random hex digits, the same in all events of a run"),
    Text("race", "its definition's name; for one made at run time category, _R and order", "yaris"),
    Text("track", "its definition's name"),
    Int("attempt", "play count + 1", "deneme"),
    Text("entry", "map, next, retry or other"),
    Text("car", "id"),
    Num("vp", "vehicle points", "vp"),
    Num("avg_level", "of the four upgrades", "ort_seviye"),
    Text("levels", "top speed, acceleration, handling, brakes", "seviyeler"),
    Text("opp_car", "the opponent's car"),
    Num("opp_vp", "his vehicle points", "rakip_vp"),
    Num("opp_d", "his difficulty", "rakip_d"),
    Num("model_d", "the progression model's difficulty", "model_d"),
    Num("model_vp", "the vehicle points that the model expects", "model_vp"),
    Text("traffic", "density, or none"),
    Int("fuel", "after the entry was paid"),
    Int("session_race", "how many-th of this session"),
    Num("load_s", "from the race button to the ready scene"),
}};
const AnalyticsEventDef AnalyticsSchema::RaceResult{"race_result", "A race was finished, quit or abandoned", {
    Text("race_id", "of the run"),
    Text("race", "its definition's name", "yaris"),
    Int("attempt", "play count + 1", "deneme"),
    Text("result", "win, lose, time_up, objective_failed, busted, quit or abandon"),
    Num("time_s", "at the finish, or so far", "sure_s"),
    Int("position", "at the end", "pozisyon"),
    Text("car", "id"),
    Num("vp", "vehicle points", "vp"),
    Num("model_d", "the progression model's difficulty", "model_d"),
    Num("model_ai_s", "the track's computer time", "model_ai_s"),
    Num("target_s", "the time to beat", "hedef_s"),
    Num("star2_s", "time for two stars", "yildiz2_s"),
    Num("star3_s", "time for three stars", "yildiz3_s"),
    Int("stars", "of this run"),
    Int("best_stars", "after this run"),
    Num("risk_score", "reached", "risk_skor"),
    Num("risk_target", "to reach", "risk_hedef"),
    Num("opp_vp", "the opponent's vehicle points", "rakip_vp"),
    Num("opp_d", "his difficulty", "rakip_d"),
    Num("opp_time_s", "his time", "rakip_sure_s"),
    Num("opp_gap_s", "his time less the player's, when both finished", "fark_s"),
    Text("traffic", "density, or none"),
    Num("cash", "won, before any video's bonus"),
    Num("time_ratio", "time_s over model_ai_s"),
}};
// With 25 parameters this event stands exactly at MaxEventParams, so a further figure must replace
// one or go into another event. Car, track and opponent are not repeated here; they are found
// through the race_start that has the same race_id.
const AnalyticsEventDef AnalyticsSchema::RaceDetail{"race_detail", "How the player drove", {
    Text("race_id", "of the run"),
    Num("avg_speed", "km/h, without pauses"),
    Num("max_speed", "km/h"),
    Int("traffic_hits", "one collider counts once in 0.5 s"),
    Int("wall_hits", "walls and barriers"),
    Int("opp_hits", "contacts with racing cars"),
    Int("crashes", "sudden losses of speed"),
    Int("resets", "of the car"),
    Num("damage", "at the end"),
    Num("max_impact", "km/h of the hardest one"),
    Int("near_miss", "how many"),
    Int("trading_paint", "grazing contacts"),
    Num("draft_s", "time in a slipstream"),
    Int("skarvolts", "positions gained"),
    Int("max_combo", "longest chain"),
    Text("bonus", "code:points, largest first, joined by bars"),
    Int("nitro", "uses"),
    Num("brake_ratio", "share of the time on the brake"),
    Num("throttle_ratio", "share of the time at full throttle"),
    Int("taps", "of the steering, beyond 0.1"),
    Num("tap_ms", "their average length"),
    Num("lead_ratio", "share of the time in the lead"),
    Int("busted", "arrests"),
    Int("police", "cars that joined the race"),
    Num("pause_s", "time paused"),
}};
// Apart from race_id, each parameter names a column of the balancing sheet, so a renamed column
// has to be followed here.
const AnalyticsEventDef AnalyticsSchema::RaceDelivery{
    "race_delivery", "A delivery's damage, in heavy crashes; race_detail has no room for it", {
    Text("race_id", "of the run"),
    Num("crash_budget", "what the race allows", "kaza_hakki"),
    Int("crash_count", "merged crashes", "kaza_sayisi"),
    Num("crash_damage", "their severity in all", "kaza_hasari"),
    Num("scrape_s", "time spent scraping", "surtme_s"),
    Num("condition_min", "lowest, 0 to 1", "kondisyon_min"),
    Num("condition_end", "at the end, 0 to 1", "kondisyon_son"),
    Text("fail_cause", "crash, scrape, cooling or time", "fail_sebebi"),
    Int("continue_used", "continues for a video", "devam"),
}};
// The place in a list is the number of the piece, so a piece without a value must keep its bar:
// "12||9" says that the second one has none. Each list is one text and falls under MaxTextLength.
// Twenty values of four characters with 19 bars make 99 and fit; a twenty-first would make 104.
const AnalyticsEventDef AnalyticsSchema::RaceSegments{
    "race_segments", "The route in equal pieces; their values are joined by bars, and empty where he never came", {
    Text("race_id", "of the run"),
    Int("n", "how many"),
    Num("route_m", "length of the route"),
    Num("start_m", "where on it the player began"),
    Text("time", "s"),
    Text("opp_time", "the opponent's, s"),
    Text("pos", "at the end of each"),
    Text("top_speed", "km/h"),
    Text("hits", "traffic and walls"),
    Text("crashes", "in each"),
    Text("near_miss", "in each"),
    Text("fps", "average"),
}};
// AnalyticsParamType has no kind for yes or no, so flags such as mem_brake and charging are
// declared as integers. gfx_start and gfx_end belong together: when they differ, the tier has
// changed between the start and the end of the run.
const AnalyticsEventDef AnalyticsSchema::RaceTech{"race_tech", "How the device did during a run", {
    Text("race_id", "of the run"),
    Num("fps_avg", "frames a second"),
    Num("fps_p5", "the same of the worst 5 %"),
    Int("frames_50", "frames over 50 ms"),
    Int("frames_100", "frames over 100 ms"),
    Int("max_frame_ms", "the longest"),
    Int("gfx_start", "graphics tier"),
    Int("gfx_end", "graphics tier"),
    Int("thermal_level_max", "highest step of the thermal ladder"),
    Int("thermal_max", "highest thermal signal"),
    Int("mem_brake", "whether the memory brake engaged"),
    Int("mem_mb", "held by the engine at the end"),
    Int("backgrounded", "times that the game went to the background"),
    Int("battery_start", "per cent"),
    Int("battery_end", "per cent"),
    Int("charging", "at the end"),
}};
// AdjustAnalyticsController::LogSchemaEvent reads sub_source and item_id by these names to
// recognise finished daily goals, so a change of either name or of its values has to be made there
// as well.
const AnalyticsEventDef AnalyticsSchema::EarnCurrency{"earn_virtual_currency", "Something was earned, other than by a timer", {
    Text("virtual_currency_name", "in lower case"),
    Num("value", "amount"),
    Text("source", "category"),
    Text("sub_source", "sub-category"),
    Text("item_id", "the source itself"),
    Num("balance", "afterwards"),
    Text("race_id", "of the run that it belongs to"),
}};
// Not a mirror of EarnCurrency: sub_source is a sub-category there but the name of the source
// here, so the two columns must not be added up as one.
const AnalyticsEventDef AnalyticsSchema::SpendCurrency{"spend_virtual_currency", "Something was spent", {
    Text("virtual_currency_name", "in lower case"),
    Num("value", "amount"),
    Text("item_name", "what for"),
    Text("item_type", "kind of purchase"),
    Text("source", "category"),
    Text("sub_source", "name of the source"),
    Num("balance", "afterwards"),
    Text("race_id", "of the run that it belongs to"),
}};
// The shortfall has no parameter of its own, since it is needed less balance: 500 needed with 320
// in hand is 180 short.
const AnalyticsEventDef AnalyticsSchema::InsufficientFunds{
    "insufficient_funds", "A button was pressed without the money for it", {
    Text("place", "which one"),
    Text("item_id", "what he wanted"),
    Text("currency", "that fell short"),
    Num("needed", "amount"),
    Num("balance", "at that moment"),
}};
// Fuel comes in whole units, hence Int where the amounts of money in InsufficientFunds are Num.
// next_fuel_s has a meaning just while a timer runs.
const AnalyticsEventDef AnalyticsSchema::FuelEmpty{"fuel_empty", "A race button was pressed without the fuel for it", {
    Text("place", "which one"),
    Int("fuel", "at that moment"),
    Int("needed", "the race's price"),
    Int("next_fuel_s", "until the next unit, while a timer runs"),
}};
// Ten start and eight complete for one placement mean two broken off. The words of state and
// ad_format are compared literally in AdjustAnalyticsController::LogSchemaEvent, which passes on
// "complete" with "rewarded"; another spelling would silently end that report.
const AnalyticsEventDef AnalyticsSchema::AdsFlow{"ads_flow", "One step of an advert; those broken off are start less complete", {
    Text("placement", "its button, or interstitial"),
    Text("ad_format", "rewarded or interstitial"),
    Text("state", "offer, offer_no_ads, click, start, complete, unavailable, no_ads, decline, offer_blocked, error"),
    Text("reason", "why it was unavailable or blocked, or the error's code"),
    Text("race_id", "of the run at whose end it was offered"),
}};
// level_after and vp_after tell the goal and not the present state: with a timer_s of 600 the car
// still has level_before when this is reported. The first upgrade also becomes a milestone in
// AdjustAnalyticsController, which takes its kind from part.
const AnalyticsEventDef AnalyticsSchema::Upgrade{"upgrade", "An upgrade was bought", {
    Text("car", "id"),
    Text("part", "which one"),
    Int("level_before", "its level"),
    Int("level_after", "the level that it will reach"),
    Num("vp_before", "vehicle points"),
    Num("vp_after", "the same afterwards, without a wait"),
    Num("cost", "paid"),
    Text("currency", "in lower case"),
    Int("timer_s", "the wait; 0 for none"),
}};
const AnalyticsEventDef AnalyticsSchema::CarUnlocked{"car_unlocked", "A car became the player's", {
    Text("car", "id"),
    Text("class", "of the car"),
    Text("channel", "purchase, reward, ..."),
    Num("price", "paid"),
    Text("currency", "of the price"),
}};
// The meaning of target depends on kind, so the two must be read together. For a boss, value is
// read elsewhere with get_if<int64_t>; held as any other type it would count as chapter 0.
const AnalyticsEventDef AnalyticsSchema::Progress{"progress", "A milestone", {
    Text("kind", "chapter_start, chapter_end, boss or category_unlocked"),
    Text("target", "chapter, boss category or category"),
    Int("value", "the chapter"),
    Int("total_races", "finished so far"),
}};
// Much of this is also kept as a user property, but a property has just its latest value, while
// the snapshots show the course over the sessions. The joined texts must respect MaxTextLength:
// five cars in garage with four bars leave 96 characters, so 19 for each "id:points".
const AnalyticsEventDef AnalyticsSchema::StateSnapshot{
    "state_snapshot", "The save at the start of a session, against lost events and to see resets", {
    Num("cash", "balance"),
    Num("gold", "balance"),
    Int("fuel", "in the tank"),
    Int("car_count", "owned"),
    Text("active_car", "id"),
    Num("active_vp", "its vehicle points"),
    Num("best_vp", "highest of the owned cars"),
    Int("total_stars", "in all"),
    Text("story_pos", "chapter-order"),
    Text("categories", "code:cursor of the active chapter, joined by bars"),
    Text("garage", "id:points of the five best cars, joined by bars"),
    Int("total_races", "finished"),
    Int("sessions", "so far"),
}};
// Filled by AnalyticsManager::EndSettingsEdit, which compares the settings before and after the
// window. One that is changed and then set back gives no event. The values are texts because
// switches, numbers and names share this one event.
const AnalyticsEventDef AnalyticsSchema::SettingChanged{
    "setting_changed", "One for each changed setting, when their window closes", {
    Text("name", "of the setting"),
    Text("value", "new"),
    Text("previous", "old"),
}};
// Has the same two parameters as TutorialComplete, so that both can be matched by group and step;
// a begin without its complete shows where a player stopped.
const AnalyticsEventDef AnalyticsSchema::TutorialBegin{"tutorial_begin", "A tutorial step began, once a save", {
    Text("group", "its graph"),
    Text("step", "its id"),
}};
const AnalyticsEventDef AnalyticsSchema::TutorialComplete{"tutorial_complete", "A tutorial step ended, once a save", {
    Text("group", "its graph"),
    Text("step", "its id"),
}};
const AnalyticsEventDef AnalyticsSchema::Consent{"consent", "The player's consent, at first and when it changes", {
    Text("geo", "eu, non_eu or unknown"),
    Int("granted", "0 or 1"),
    Text("att", "the platform's permission to track; na without one"),
    Text("cmp", "the form: none, shown, error, timeout, sdk_timeout, withdrawn or given"),
    Num("wait_s", "for the answer"),
}};
// consent_s and consent_hold_s differ because loading goes on during the consent step: if the
// answer takes 6 s and the loading has work for 4 of them, the hold is 2 s.
const AnalyticsEventDef AnalyticsSchema::AppReady{"app_ready", "The first playable scene of a session is ready", {
    Text("to", "menu or tutorial_race"),
    Num("boot_s", "since the program began"),
    Num("consent_s", "the consent step, beside the loading"),
    Num("consent_hold_s", "what of it the loading waited"),
    Text("rc", "last step of the remote configuration, or none"),
    Num("rc_s", "the wait for that"),
}};
const AnalyticsEventDef AnalyticsSchema::RaceCard{"race_card", "The card before a race was left", {
    Text("race", "its definition's name"),
    Text("outcome", "start or back"),
    Num("view_s", "time open"),
    Int("car_changed", "0 or 1"),
    Text("blocked", "fuel or funds when the button was refused, else none"),
}};
// The parameters stand in the order in which ReportAttribution hands its values to LogAttribution.
const AnalyticsEventDef AnalyticsSchema::Attribution{
    "attribution", "Which advert has brought the player, at first and when it changes", {
    Text("network", "of the advert"),
    Text("campaign", "of the advert"),
    Text("adgroup", "of the advert"),
    Text("creative", "of the advert"),
    Text("tracker", "the service's name for it"),
    Text("adid", "the service's id of the device"),
}};
// Lists all 22 definitions by pointer and not by copy, because LogSchemaEvent tells events apart
// by address. The compiler does not notice a gap: a new event needs its declaration in the header,
// its definition and its entry here.
const std::vector<const AnalyticsEventDef*> AnalyticsSchema::Events{
    &RaceStart, &RaceResult, &RaceDetail, &RaceDelivery, &RaceSegments, &RaceTech, &EarnCurrency, &SpendCurrency,
    &InsufficientFunds, &FuelEmpty, &AdsFlow, &Upgrade, &CarUnlocked, &Progress, &StateSnapshot, &SettingChanged,
    &TutorialBegin, &TutorialComplete, &Consent, &AppReady, &RaceCard, &Attribution};

// Has 22 entries, and MaxUserProperties allows 25. The names are also written as literals where
// the values are set, and "cash" and "gold" must equal what CurrencyName gives for these
// currencies; a name that is not in this list throws at the first attempt to set it.
const std::vector<AnalyticsUserPropertyDef> AnalyticsSchema::UserProperties{
    {"schema_version", "of this schema"},
    {"build_type", "dev or release"},
    {"model_version", "short hash of the progression model"},
    {"chapter", "the active one, from 1"},
    {"story_pos", "chapter-order"},
    {"total_races", "finished"},
    {"session_no", "how many-th"},
    {"active_car", "id"},
    {"active_vp", "its vehicle points"},
    {"cash", "balance, whole"},
    {"gold", "balance, whole"},
    {"control", "type, steering weight and lane assist, joined by bars"},
    {"graphics", "quality, custom or preset, and frame rate, joined by bars"},
    {"ram_mb", "in steps of 512"},
    {"language", "its code"},
    {"rc_version", "short hash of the remote values"},
    {"ab", "name:variant of each test"},
    {"best_vp", "highest vehicle points of the owned cars"},
    {"car_count", "owned"},
    {"total_stars", "in all"},
    {"no_ads", "whether adverts are removed"},
    {"ua_network", "that has brought the player"},
};

// The underscore is part of each prefix: "garage" begins with "ga" but not with "ga_", and is free
// to use.
const std::vector<std::string_view> AnalyticsSchema::ReservedPrefixes{"firebase_", "google_", "ga_"};
// Whole names, unlike the prefixes: "app_remove" is taken, while "app_ready" may be used. A new
// event has to keep clear of both lists.
const std::vector<std::string_view> AnalyticsSchema::ReservedEventNames{
    "ad_activeview", "ad_click", "ad_exposure", "ad_query", "ad_reward", "adunit_exposure", "app_background", "app_clear_data",
    "app_exception", "app_remove", "app_store_refund", "app_store_subscription_cancel", "app_store_subscription_convert",
    "app_store_subscription_renew", "app_update", "app_upgrade", "dynamic_link_app_open", "dynamic_link_app_update",
    "dynamic_link_first_open", "error", "first_open", "first_visit", "in_app_purchase", "notification_dismiss",
    "notification_foreground", "notification_open", "notification_receive", "os_update", "session_start",
    "session_start_with_rollout", "user_engagement"};
// clang-format on
