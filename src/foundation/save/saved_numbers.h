#pragma once

#include "engine/members/values.h"
#include "engine/text/format.h"

// A number that a save may hold only within its range; any other is taken for a value that cannot be read.
//
//     FIELD(level).Saved("l").SavedAs(SavedWithin<0.f, 100.f>());
template <auto least, auto most>
const ValueType& SavedWithin() {
    using Number = decltype(least);
    struct Type : ValueTypeOf<Number>::Type {
        void Read(void* value, const Json& from, Reading& by) const override {
            Number read{};
            ValueTypeOf<Number>::Type::Read(&read, from, by);
            if (!(read >= least && read <= most)) throw JsonError(Format("{0} is out of its range", from.Text()), from.Line());
            *static_cast<Number*>(value) = read;
        }
    };
    static const Type type;
    return type;
}
