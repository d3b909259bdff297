// How a country writes numbers and dates. Texts for machines use the invariant culture, which is always the same.
#pragma once

#include "engine/standard.h"

struct Culture {
    std::string_view name;                     // "tr-TR"; empty for the invariant one
    std::string_view language;                 // "Turkish"
    std::string_view point = ".", group = ",";
    std::string_view percent = "{0} %";        // {0} is the number
    std::string_view shortDate = "MM/dd/yyyy", longDate = "dddd, dd MMMM yyyy", shortTime = "HH:mm";
    std::array<std::string_view, 12> months, monthsInDate;   // some languages bend the name beside a day
    std::array<std::string_view, 7> days;                    // Sunday first
    int shortLetters = 3;                      // of a month's or a day's name where it is cut short

    static const Culture& Invariant();
    // By "tr-TR", "tr" or "Turkish". The invariant one when it is unknown.
    static const Culture& Named(std::string_view name);
    // The device's own: what SetDevice said, otherwise what the environment says (LC_ALL, LC_NUMERIC, LANG).
    static const Culture& Device();
    static void SetDevice(std::string_view name);
};
