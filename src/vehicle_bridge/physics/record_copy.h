#pragma once

#include "engine/members/describe.h"

// A second record with the same described members, which may be changed without touching the asset that holds the first.
template <class Record>
Ref<Record> CopyOfRecord(const Record& record) {
    Ref<Record> copy = New<Record>();
    Copies copies;
    ClassTable::Of(typeid(Record)).Copy(copy.Get(), &record, copies);
    return copy;
}
