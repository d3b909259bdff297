/*
 * Declares the functions that append dates and durations to a text.
 */
#pragma once

#include "engine/text/date_time.h"

void AddDate(std::string& text, const DateTime& date, std::string_view pattern, const Culture& culture);
void AddSpan(std::string& text, TimeSpan span, std::string_view pattern);
