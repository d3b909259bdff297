/*
 * Keeps one list of names and numbers for each enumeration, keyed by its type; registrations fill
 * it, and lookups search it from the front.
 */
#include <typeindex>

#include "engine/members/describe.h"

namespace {
std::unordered_map<std::type_index, EnumTable>& EnumTables() {
    // Made on first use, because registrations in other source files may run before this file's
    // statics.
    static auto& tables = *new std::unordered_map<std::type_index, EnumTable>;
    return tables;
}
}  // namespace

EnumTable::Registration::Registration(const std::type_info& type, std::initializer_list<Value> values) { EnumTables()[type].values = values; }

const EnumTable& EnumTable::Of(const std::type_info& type) { return EnumTables()[type]; }

std::string EnumTable::NameOf(int64_t number) const {
    for (const Value& value : values)
        if (value.number == number) return value.name;
    return std::to_string(number);
}

std::optional<int64_t> EnumTable::NumberOf(std::string_view name) const {
    for (const Value& value : values)
        if (value.name == name) return value.number;
    return std::nullopt;
}
