#pragma once

#include "engine/members/values.h"

// A reference to a plain thing that content may also name in a few words, which T::FromWords understands.
template <class T>
class ReferenceOrWords : public ReferenceTo<T> {
public:
    void Read(void* value, const Json& from, Reading& by) const override {
        const bool areWords = by.dialect == Dialect::Content && from.IsText() && from.AsText().find_first_of("#@") != 0;
        if (areWords) *static_cast<Ref<T>*>(value) = T::FromWords(from.AsText());
        else ReferenceTo<T>::Read(value, from, by);
    }
};
