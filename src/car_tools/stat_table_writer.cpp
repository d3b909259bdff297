/*
 * Turns measured cars into the text of the stat table's own asset file. The cars are measured one
 * after another in a coroutine, and the figures are set in the loaded table. From that table the
 * text is built bottom up: a row of numbers, an entry, the whole file. The table must be filled
 * before the text is made and the points are logged, as both read it and not the local list.
 */
#include "car_tools/proving_ground.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/performance/performance_profile.h"
#include "engine/app/loop.h"
#include "engine/objects/scene_object.h"
#include "engine/storage/files.h"
#include "engine/text/format.h"
#include "engine/text/words.h"

// Measures every car of the catalogue, writes the stat table anew, and ends the program.
class StatTableWriter : public Component {
public:
    Routine Start();
};

DESCRIBE(StatTableWriter) {}

namespace {

// The pattern fixes the number of decimals, so 4.5 under "0.00" is written as 4.50.
std::string Row(const char* name, const CarStatTable_SO::ByLevel& values, const char* pattern) {
    List<std::string> texts;
    for (float value : values) texts.push_back(ToText(value, pattern));
    return Format("      \"{0}\": [{1}]", name, Join(texts, ", "));
}

std::string EntryText(const CarStatTable_SO::Entry& entry) {
    // Doubled braces give one literal brace, because this string goes through Format. The brace
    // that closes the entry is joined on as plain text below, so it stands single there.
    const std::string rows[] = {Format("    {{ \"profile\": \"@{0}\", \"zeroTo100AtMaxHandling\": {1:0.00}", entry.profile->name,
                                       entry.zeroTo100AtMaxHandling),
                                Row("topSpeedKmh", entry.topSpeedKmh, "0.0"),
                                Row("zeroTo100ByAcceleration", entry.zeroTo100ByAcceleration, "0.00"),
                                Row("hundredTo200ByAcceleration", entry.hundredTo200ByAcceleration, "0.00"),
                                Row("zeroTo100ByTopSpeed", entry.zeroTo100ByTopSpeed, "0.00"),
                                Row("hundredTo200ByTopSpeed", entry.hundredTo200ByTopSpeed, "0.00"),
                                Row("handlingG", entry.handlingG, "0.000"),
                                Row("brakeMeters", entry.brakeMeters, "0.00")};
    return Join(rows, ",\n") + " }";
}

std::string TableText(const CarStatTable_SO& table) {
    List<std::string> entries;
    for (const auto& entry : table.entries) entries.push_back(EntryText(entry));
    // The text begins with a // line, which strict JSON does not know, so whatever reads the file
    // must accept comments. Each run list must hold at least one text, since its first is taken.
    return Format(R"(// Measured, not written by hand: ./play --headless --fast --scene MeasureCars
{{
  "kind": "CarStatTable_SO", "referenceProfile": "@{0}",
  "sprintRuns": ["{1}"], "handlingRuns": ["{2}"], "brakeRuns": ["{3}"],
  "entries": [
{4}
  ]
}}
)",
                  table.referenceProfile->name, table.sprintRuns[0], table.handlingRuns[0], table.brakeRuns[0],
                  Join(entries, ",\n"));
}

}  // namespace

Routine StatTableWriter::Start() {
    co_await Seconds(1);  // to open the scene and leave it again writes nothing
    ProvingGround::LayAsphalt();
    List<CarStatTable_SO::Entry> entries;
    // Each measurement is awaited before the next begins, because two cars must not share the
    // scene.
    for (const auto& car : AllCarsDatabase_SO::Instance()->items)
        entries.push_back(co_await ProvingGround::Measure(car->carModelSO));

    // A reference to the shared asset, so the entries set here are the ones that TableText reads.
    // The reference profile is handed back as it was.
    CarStatTable_SO& table = *CarStatTable_SO::Instance();
    table.SetEntries(entries, table.referenceProfile, {"full throttle from rest"}, {"tightening circle at 90 km/h"},
                     {"from 100 km/h"});
    Files::Write(Assets::FileOf(CarStatTable_SO::ResourcesName, ".json"), TableText(table));
    for (const auto& entry : table.entries) {
        const auto points = [&](float level) { return table.GetVehiclePoint(entry.profile, CarUpgradeLevels::Uniform(level)); };
        LogInfo(Format("{0,-18} {1:0} vehicle points, {2:0} at level 4, {3:0} at 5", entry.profile->realCarName, points(0),
                       points(4), points(5)));
    }
    Loop::Quit();
}
