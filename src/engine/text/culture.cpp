#include "engine/text/culture.h"

namespace {

// The names in a text that are parted by strokes.
template <size_t count>
constexpr std::array<std::string_view, count> Names(std::string_view text) {
    std::array<std::string_view, count> names;
    for (std::string_view& name : names) {
        size_t end = std::min(text.find('|'), text.size());
        name = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return names;
}

struct Marks {
    std::string_view point, group, percent;
};
struct Dates {
    std::string_view shortDate, longDate, shortTime;
};
struct Words {
    std::string_view months, monthsInDate, days;  // monthsInDate empty: the same
    int shortLetters = 3;
};

Culture Make(std::string_view name, std::string_view language, Marks marks, Dates dates, Words words) {
    return {name, language, marks.point, marks.group, marks.percent, dates.shortDate, dates.longDate, dates.shortTime, Names<12>(words.months),
            Names<12>(words.monthsInDate.empty() ? words.months : words.monthsInDate), Names<7>(words.days), words.shortLetters};
}

constexpr Words kEnglish{"January|February|March|April|May|June|July|August|September|October|November|December", "",
                         "Sunday|Monday|Tuesday|Wednesday|Thursday|Friday|Saturday"};
constexpr std::string_view kEastMonths = "1月|2月|3月|4月|5月|6月|7月|8月|9月|10月|11月|12月";
constexpr std::string_view kHardSpace = "\u00A0";

const std::vector<Culture>& All() {
    static const std::vector<Culture> all = {
        Make("", "", {".", ",", "{0} %"}, {"MM/dd/yyyy", "dddd, dd MMMM yyyy", "HH:mm"}, kEnglish),
        Make("en-US", "English", {".", ",", "{0}%"}, {"M/d/yyyy", "dddd, MMMM d, yyyy", "h:mm tt"}, kEnglish),
        Make("en-GB", "English", {".", ",", "{0}%"}, {"dd/MM/yyyy", "dddd, d MMMM yyyy", "HH:mm"}, kEnglish),
        Make("tr-TR", "Turkish", {",", ".", "%{0}"}, {"d.MM.yyyy", "d MMMM yyyy dddd", "HH:mm"},
             {"Ocak|Şubat|Mart|Nisan|Mayıs|Haziran|Temmuz|Ağustos|Eylül|Ekim|Kasım|Aralık", "",
              "Pazar|Pazartesi|Salı|Çarşamba|Perşembe|Cuma|Cumartesi"}),
        Make("de-DE", "German", {",", ".", "{0} %"}, {"dd.MM.yyyy", "dddd, d. MMMM yyyy", "HH:mm"},
             {"Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember", "",
              "Sonntag|Montag|Dienstag|Mittwoch|Donnerstag|Freitag|Samstag"}),
        Make("fr-FR", "French", {",", kHardSpace, "{0} %"}, {"dd/MM/yyyy", "dddd d MMMM yyyy", "HH:mm"},
             {"janvier|février|mars|avril|mai|juin|juillet|août|septembre|octobre|novembre|décembre", "",
              "dimanche|lundi|mardi|mercredi|jeudi|vendredi|samedi", 4}),
        Make("es-ES", "Spanish", {",", ".", "{0} %"}, {"d/M/yyyy", "dddd, d 'de' MMMM 'de' yyyy", "H:mm"},
             {"enero|febrero|marzo|abril|mayo|junio|julio|agosto|septiembre|octubre|noviembre|diciembre", "",
              "domingo|lunes|martes|miércoles|jueves|viernes|sábado"}),
        Make("it-IT", "Italian", {",", ".", "{0}%"}, {"dd/MM/yyyy", "dddd d MMMM yyyy", "HH:mm"},
             {"gennaio|febbraio|marzo|aprile|maggio|giugno|luglio|agosto|settembre|ottobre|novembre|dicembre", "",
              "domenica|lunedì|martedì|mercoledì|giovedì|venerdì|sabato"}),
        Make("pt-BR", "Portuguese", {",", ".", "{0}%"}, {"dd/MM/yyyy", "dddd, d 'de' MMMM 'de' yyyy", "HH:mm"},
             {"janeiro|fevereiro|março|abril|maio|junho|julho|agosto|setembro|outubro|novembro|dezembro", "",
              "domingo|segunda-feira|terça-feira|quarta-feira|quinta-feira|sexta-feira|sábado"}),
        Make("nl-NL", "Dutch", {",", ".", "{0}%"}, {"dd-MM-yyyy", "dddd d MMMM yyyy", "HH:mm"},
             {"januari|februari|maart|april|mei|juni|juli|augustus|september|oktober|november|december", "",
              "zondag|maandag|dinsdag|woensdag|donderdag|vrijdag|zaterdag"}),
        Make("ru-RU", "Russian", {",", kHardSpace, "{0} %"}, {"dd.MM.yyyy", "d MMMM yyyy 'г.'", "HH:mm"},
             {"январь|февраль|март|апрель|май|июнь|июль|август|сентябрь|октябрь|ноябрь|декабрь",
              "января|февраля|марта|апреля|мая|июня|июля|августа|сентября|октября|ноября|декабря",
              "воскресенье|понедельник|вторник|среда|четверг|пятница|суббота"}),
        Make("pl-PL", "Polish", {",", kHardSpace, "{0}%"}, {"d.MM.yyyy", "dddd, d MMMM yyyy", "HH:mm"},
             {"styczeń|luty|marzec|kwiecień|maj|czerwiec|lipiec|sierpień|wrzesień|październik|listopad|grudzień",
              "stycznia|lutego|marca|kwietnia|maja|czerwca|lipca|sierpnia|września|października|listopada|grudnia",
              "niedziela|poniedziałek|wtorek|środa|czwartek|piątek|sobota"}),
        Make("id-ID", "Indonesian", {",", ".", "{0}%"}, {"dd/MM/yyyy", "dddd, dd MMMM yyyy", "HH.mm"},
             {"Januari|Februari|Maret|April|Mei|Juni|Juli|Agustus|September|Oktober|November|Desember", "",
              "Minggu|Senin|Selasa|Rabu|Kamis|Jumat|Sabtu"}),
        Make("ar-EG", "Arabic", {".", ",", "{0}%"}, {"d/M/yyyy", "dddd، d MMMM yyyy", "h:mm tt"},
             {"يناير|فبراير|مارس|أبريل|مايو|يونيو|يوليو|أغسطس|سبتمبر|أكتوبر|نوفمبر|ديسمبر", "",
              "الأحد|الاثنين|الثلاثاء|الأربعاء|الخميس|الجمعة|السبت", 20}),
        Make("ja-JP", "Japanese", {".", ",", "{0}%"}, {"yyyy/MM/dd", "yyyy年M月d日", "H:mm"},
             {kEastMonths, "", "日曜日|月曜日|火曜日|水曜日|木曜日|金曜日|土曜日", 1}),
        Make("ko-KR", "Korean", {".", ",", "{0}%"}, {"yyyy. M. d.", "yyyy년 M월 d일 dddd", "H:mm"},
             {"1월|2월|3월|4월|5월|6월|7월|8월|9월|10월|11월|12월", "", "일요일|월요일|화요일|수요일|목요일|금요일|토요일", 1}),
        Make("zh-CN", "Chinese", {".", ",", "{0}%"}, {"yyyy/M/d", "yyyy年M月d日", "H:mm"},
             {kEastMonths, "", "星期日|星期一|星期二|星期三|星期四|星期五|星期六", 3}),
    };
    return all;
}

const Culture& FromEnvironment() {
    for (const char* variable : {"LC_ALL", "LC_NUMERIC", "LANG"})
        if (const char* value = std::getenv(variable); value && *value) {
            std::string name(value, std::strcspn(value, ".@"));  // "tr_TR.UTF-8"
            std::replace(name.begin(), name.end(), '_', '-');
            return Culture::Named(name);
        }
    return Culture::Invariant();
}

const Culture* device = nullptr;

}  // namespace

const Culture& Culture::Invariant() {
    static const Culture& invariant = All()[0];
    return invariant;
}

const Culture& Culture::Named(std::string_view name) {
    if (name.empty()) return Invariant();
    for (const Culture& culture : All())
        if (culture.name == name || culture.language == name) return culture;
    std::string_view language = name.substr(0, name.find('-'));
    for (const Culture& culture : All())
        if (culture.name.substr(0, culture.name.find('-')) == language) return culture;
    return Invariant();
}

const Culture& Culture::Device() {
    if (!device) device = &FromEnvironment();
    return *device;
}

void Culture::SetDevice(std::string_view name) { device = &Named(name); }
