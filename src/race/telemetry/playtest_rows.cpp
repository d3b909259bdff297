/*
 * Turns the record of one run into two forms, a text line joined by semicolons and a typed record
 * for a sheet. Both start from one list of cells, each holding a column's name, its text and its
 * typed value, so name and format are set once for both. The line writes these cells in their
 * order. The sheet record adds derived cells, looks values up by column name and keeps the columns
 * that suit the run's mode. A run whose mode has no tab still has a line, but no sheet record.
 */
#include "race/telemetry/playtest_rows.h"

#include "engine/text/words.h"
#include "foundation/types/races.h"

namespace {

// A value as both forms need it.
struct PlaytestCell {
    // A view, so it must point at text that outlives the cell; the names used here are literals
    // and constants.
    std::string_view column;
    std::string text;
    PlaytestSheetRow::Value value;
};

// Keeps an empty text as an empty string in the sheet, where IfAny leaves the value unset. In the
// line both come out empty.
PlaytestCell Plain(std::string_view column, const std::string& text) { return {column, text, text}; }
PlaytestCell IfAny(std::string_view column, const std::string& text) { return {column, text, PlaytestSheetRow::Text(text)}; }

// A number below the least gives a cell with nothing but its column: empty text, unset value. With
// a least of 0 a user id of -1 is blank and 0 is written; with 1, as for the attempt, 0 is blank
// too. The default lets each int through.
PlaytestCell Whole(std::string_view column, int number, int least = INT_MIN) {
    if (number < least) return {column};
    return {column, PlaytestRaceRow::Int(number), static_cast<double>(number)};
}

// The pattern tells the decimals of both forms.
PlaytestCell Number(std::string_view column, float number, std::string_view pattern) {
    // The two characters taken off are the leading digit and the point: "0.00" gives 2 and "0.###"
    // gives 3, while "0" gives -1, which is raised to 0.
    const int decimals = std::max(static_cast<int>(pattern.size()) - 2, 0);
    return {column, PlaytestRaceRow::F(number, pattern), PlaytestSheetRow::Number(number, decimals)};
}

// In the order of the line.
List<PlaytestCell> LineCells(const PlaytestRaceRow& row) {
    // The header is made from this same list, so a cell added or moved here changes header and
    // lines together. A name must not return among the derived cells, since Build puts both lists
    // in one map.
    return {Plain("zaman", ToText(row.Time, "yyyy-MM-dd HH:mm:ss")),
            Plain("oturum", row.Session),
            Plain("surum", row.Version),
            Plain("platform", row.Platform),
            Plain("cihaz", row.Device),
            IfAny("cihaz_adi", row.DeviceName),
            IfAny("cihaz_id", row.DeviceId),
            Whole("kullanici_id", row.UserId, 0),
            IfAny("kullanici_adi", row.UserName),
            Plain("olay", row.Event),
            Plain("yaris", row.Race),
            Whole("chapter", row.Chapter),
            Plain("kategori", row.Category),
            Plain("sinif", row.CategoryClass),
            Whole("sira", row.RaceNumber),
            Whole("deneme", row.Attempt, 1),
            Plain("mod", row.Mode),
            Plain("sure_kaynagi", row.TimeSource),
            Whole("cok_oyunculu", row.IsMultiplayer),
            Plain("araba", row.Car),
            Plain("araba_sinif", row.CarClass),
            Number("vp", row.VehiclePoint, "0"),
            Number("ort_seviye", row.AverageLevel, "0.##"),
            Plain("seviyeler", row.Levels),
            Plain("kontrol", row.Control),
            Number("model_d", row.ModelDifficulty, "0.##"),
            Number("model_vp", row.ModelVehiclePoint, "0"),
            Plain("rakip_araba", row.OpponentCar),
            Number("rakip_vp", row.OpponentVehiclePoint, "0"),
            Number("rakip_d", row.OpponentDifficulty, "0.##"),
            Number("rakip_sure_s", row.OpponentSeconds, "0.00"),
            IfAny("sonuc", row.Result),
            IfAny("dnf", row.Dnf),
            Number("sure_s", row.Seconds, "0.00"),
            Whole("pozisyon", row.Position),
            Number("hedef_s", row.TargetSeconds, "0.##"),
            Number("yildiz2_s", row.TwoStarSeconds, "0.##"),
            Number("yildiz3_s", row.ThreeStarSeconds, "0.##"),
            Number("risk_skor", row.RiskScore, "0"),
            Number("risk_hedef", row.RiskTarget, "0"),
            Whole("trafik_temas", row.TrafficContacts),
            Whole("rakip_temas", row.OpponentContacts),
            Number("fps_ort", row.AverageFps, "0"),
            Number("model_ai_s", row.ModelTrackSeconds, "0.00"),
            Whole("devam", row.ContinuesUsed, 0),
            Number("kaza_hakki", row.CrashBudget, "0.##"),
            Whole("kaza_sayisi", row.CrashCount, 0),
            Number("kaza_hasari", row.CrashDamage, "0.##"),
            Number("surtme_s", row.ScrapeSeconds, "0.##"),
            Number("kondisyon_min", row.ConditionMin, "0.###"),
            Number("kondisyon_son", row.ConditionEnd, "0.###"),
            IfAny("fail_sebebi", row.FailCause)};
}

// What only the sheet has.
List<PlaytestCell> DerivedCells(const PlaytestRaceRow& row) {
    // Without a clean finish this is not a number, which carries through the subtractions and
    // leaves the three difference columns unset. With 62.5 s against a model time of 60, kayip_s
    // is 2.5, so more means slower; the other two are positive when the player beat the target or
    // the rival.
    const float finishSeconds = row.IsCleanFinish() ? row.Seconds : kNoNumber;
    return {Plain(PlaytestSheetRow::IdColumn, PlaytestSheetRow::IdOf(row)),
            IfAny("trafik", row.Traffic),
            Number("kayip_s", finishSeconds - row.ModelTrackSeconds, "0.00"),
            Number("hedef_farki_s", row.TargetSeconds - finishSeconds, "0.00"),
            Number("fark_s", row.OpponentSeconds - finishSeconds, "0.00"),
            Number("risk_orani", RatioOrNone(row.RiskScore, row.RiskTarget), "0.000"),
            Number("kaza_orani", RatioOrNone(row.CrashDamage, row.CrashBudget), "0.000"),
            Number("vp_orani", RatioOrNone(row.VehiclePoint, row.OpponentVehiclePoint), "0.000")};
}

// Split at single spaces, so each literal but the last ends with one. A name that no cell has
// makes the lookup in Build throw.
constexpr std::string_view CommonColumns =
    "kayit_id zaman oturum surum platform cihaz cihaz_adi cihaz_id kullanici_id kullanici_adi olay yaris chapter kategori sinif "
    "sira deneme araba araba_sinif vp ort_seviye seviyeler kontrol model_d model_vp sonuc dnf sure_s trafik trafik_temas "
    "fps_ort devam";
constexpr std::string_view TimeTrialColumns = "sure_kaynagi hedef_s yildiz2_s yildiz3_s model_ai_s kayip_s hedef_farki_s";
constexpr std::string_view RiskScoreColumns = "risk_skor risk_hedef risk_orani hedef_s yildiz2_s yildiz3_s";
constexpr std::string_view OtherModeColumns = "hedef_s";
constexpr std::string_view DeliveryColumns =
    "kaza_hakki kaza_sayisi kaza_hasari kaza_orani surtme_s kondisyon_min kondisyon_son fail_sebebi";
constexpr std::string_view OpponentColumns = "rakip_araba rakip_vp vp_orani rakip_d rakip_sure_s fark_s pozisyon rakip_temas";

}  // namespace

std::string PlaytestRaceRow::HeaderLine() {
    List<std::string_view> columns;
    // An empty row will do, as nothing but the column names is read from its cells.
    for (const PlaytestCell& cell : LineCells({})) columns.push_back(cell.column);
    return Join(columns, ";");
}

std::string PlaytestRaceRow::ToCsvLine() const {
    List<std::string> texts;
    for (const PlaytestCell& cell : LineCells(*this)) texts.push_back(Escape(cell.text));
    return Join(texts, ";");
}

std::string PlaytestRaceRow::Escape(std::string_view text) {
    // Text without a separator, quote or line break passes unchanged. Otherwise inner quotes are
    // doubled and the whole is quoted: 5;6 becomes "5;6".
    return text.find_first_of(";\"\n\r") == text.npos ? std::string(text) : '"' + Replace(text, "\"", "\"\"") + '"';
}

std::string PlaytestSheetRow::TabOf(std::string_view mode) {
    // The text must equal the name of a known mode exactly, and free ride has no tab even so.
    for (const GameMode known : EnumValues<GameMode>())
        if (known != GameMode::FreeRide && EnumName(known) == mode) return std::string(mode);
    return {};
}

std::string PlaytestSheetRow::IdOf(const PlaytestRaceRow& row) {
    // Made from the row's own fields, so the same row gives the same id each time. Rows that agree
    // in session, second, race and event share one.
    return Format("{0}-{1:yyyyMMddHHmmss}-{2}-{3}", row.Session, row.Time, row.Race, row.Event);
}

bool PlaytestSheetRow::HasOpponent(const PlaytestRaceRow& row) {
    // In a police chase the opponent columns are left out even if the row names an opponent's car.
    return !row.OpponentCar.empty() && row.Mode != EnumName(GameMode::EscapeFromPolice);
}

std::optional<PlaytestSheetRow> PlaytestSheetRow::Build(const PlaytestRaceRow& row) {
    PlaytestSheetRow sheet{TabOf(row.Mode), IdOf(row)};
    if (sheet.Tab.empty()) return std::nullopt;

    std::map<std::string_view, Value> values;
    for (const auto& cells : {LineCells(row), DerivedCells(row)})
        for (const PlaytestCell& cell : cells) values[cell.column] = cell.value;
    const auto append = [&](std::string_view columns) {
        for (const std::string& column : Split(columns, " ")) {
            // The order of the sheet's columns comes from the lists above, not from the cells.
            // Name and value are added together, which keeps both lists equally long.
            sheet.Columns.push_back(column);
            sheet.Values.push_back(values.at(column));
        }
    };
    append(CommonColumns);
    append(sheet.Tab == TimeTrialTab ? TimeTrialColumns : sheet.Tab == RiskScoreTab ? RiskScoreColumns : OtherModeColumns);
    // This group and the next depend on the run and not on its tab, so two records of one tab can
    // differ in their columns.
    if (row.IsDelivery()) append(DeliveryColumns);
    if (HasOpponent(row)) append(OpponentColumns);
    return sheet;
}
