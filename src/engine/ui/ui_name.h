#pragma once

#include "engine/standard.h"

// What views and buttons are called: a name within a category, written "Store/Buy". Some have no category: "Back".
struct UiName {
    std::string category, name;

    static std::optional<UiName> FromText(std::string_view text) {
        const size_t slash = text.find('/');
        if (slash == text.npos) return UiName{"", std::string(text)};
        return UiName{std::string(text.substr(0, slash)), std::string(text.substr(slash + 1))};
    }
    std::string ToText() const { return category.empty() ? name : category + '/' + name; }

    bool Empty() const { return name.empty(); }
    // Whether `asked` means this one: without a category it means that name in all of them.
    bool Is(const UiName& asked) const { return name == asked.name && (asked.category.empty() || asked.category == category); }
    bool operator==(const UiName&) const = default;
};
