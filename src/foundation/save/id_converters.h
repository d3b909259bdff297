// Other forms in which lists and references of catalogue items can be saved.
//
//     struct CarDatabaseJsonConverter {
//         using Item = CarDatabase_SO;
//         static std::string GetUniqueID(const CarDatabase_SO& car);
//         static Ref<CarDatabase_SO> GetItem(const std::string& id);
//     };
//     Field("rival", &Race::rival).Saved("rv").SavedAs(SavedById<CarDatabaseJsonConverter>());        // as the car's id alone
//     Field("rivals", &Race::rivals).Saved("rvs").SavedAs(ListSavedById<CarDatabaseJsonConverter>());
#pragma once

#include "engine/members/values.h"
#include "foundation/save/saveable.h"

template <class Converter>
class UniqueListJsonConverter : public ReferenceTo<typename Converter::Item> {
public:
    using Item = typename Converter::Item;
    void Write(const void* value, Writing& to) const override {
        if (const auto& item = *static_cast<const Ref<Item>*>(value)) to.out.String(Converter::GetUniqueID(*item));
        else to.out.Null();
    }
    void Read(void* value, const Json& from, Reading&) const override {
        *static_cast<Ref<Item>*>(value) = from.IsNull() ? Ref<Item>() : Converter::GetItem(from.AsText());
    }
    // It stands for the item, and knows nothing of its members.
    bool IsAuthored(const void*) const override { return false; }
    const ClassTable* Class() const override { return nullptr; }
};
template <class Converter>
const ValueType& SavedById() {
    static const UniqueListJsonConverter<Converter> type;
    return type;
}

template <class Converter>
const ValueType& ListSavedById() {
    using Reference = Ref<typename Converter::Item>;
    struct Type : VectorValue<List<Reference>, Reference> {
        const ValueType& Item() const override { return SavedById<Converter>(); }
    };
    static const Type type;
    return type;
}

// For looking into a catalogue: writes all of its items, and logs those whose id is empty or stands there twice.
class IdChecker {
public:
    void Check(const SaveableDataAsset* item, size_t place);  // throws when there is none

private:
    std::set<std::string> known;
};
template <class T>
const ValueType& ISaveableArrayIDCheckerConverter() {
    struct Type : VectorValue<List<Ref<T>>, Ref<T>> {
        void Write(const void* value, Writing& to) const override {
            IdChecker checker;
            const auto& list = *static_cast<const List<Ref<T>>*>(value);
            to.out.BeginArray();
            for (size_t i = 0; i < list.size(); ++i) {
                checker.Check(list[i].Get(), i);
                this->Item().Write(&list[i], to);
            }
            to.out.EndArray();
        }
    };
    static const Type type;
    return type;
}
