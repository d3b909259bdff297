#pragma once

#include "engine/text/culture.h"

// A number as its decimal digits: 0.DIGITS times ten to the power of `point`.
struct Decimal {
    std::string digits;     // neither begins nor ends with 0; empty for zero
    int point = 0;
    bool negative = false;
    int precision = 15;     // digits up to which a plain text needs no exponent

    static Decimal Of(int64_t value);
    static Decimal Of(uint64_t value);
    static Decimal Of(double value);  // finite
    static Decimal Of(float value);
    void Round(int decimals);         // halves away from zero
};

// Adds the number in a standard pattern ("F2", "N0", "" ...) or a drawn one ("0.##").
void AddNumber(std::string& text, Decimal number, std::string_view pattern, const Culture& culture);
