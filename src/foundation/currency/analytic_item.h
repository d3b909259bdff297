// What was bought or earned, and where: goes along with every change of a currency, for the analytics.
#pragma once

#include "foundation/types/economy.h"

struct AnalyticItem {
    ::AnalyticItemType AnalyticItemType = ::AnalyticItemType::other;
    std::string ItemId;
};

struct AnalyticItemSource {
    AnalyticItemSource() = default;
    AnalyticItemSource(::AnalyticItemSourceCategory category, std::string source)
        : AnalyticItemSource(category, {}, std::move(source)) {}
    AnalyticItemSource(::AnalyticItemSourceCategory category, std::string subCategory, std::string source)
        : AnalyticItemSourceCategory(category),
          AnalyticItemSourceSubCategory(std::move(subCategory)),
          Source(std::move(source)) {}

    ::AnalyticItemSourceCategory AnalyticItemSourceCategory = ::AnalyticItemSourceCategory::other;
    std::string AnalyticItemSourceSubCategory;  // may be empty
    std::string Source;
};

struct AnalyticItemRecord {
    std::optional<::AnalyticItem> AnalyticItem;
    std::optional<::AnalyticItemSource> AnalyticItemSource;
};
