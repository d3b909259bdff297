// How a tutorial, which is an asset, reaches what is in the scene and what changes while the game runs. The field tells the type;
// content tells where the value comes from (reference_kinds.h), or gives a number, a flag or a text as it is:
//
//     TutorialReference<Button> ButtonReference;      "ButtonReference": { "kind": "ComponentTutorialReference", "guid": "..." }
//     TutorialReference<int> secondOperand;           "secondOperand": 1
#pragma once

#include "engine/objects/scene_object.h"
#include "ui/tutorial/graphs/tutorial_value.h"

class TutorialReference_Base : public Object {
public:
    // What the field wants.
    struct Element {
        TutorialValue none;                                       // of its type
        Ref<Component> (*on)(const SceneObject& object) = nullptr;  // the component of its class; only for those
    };
    virtual TutorialValue GetBaseObject(const Element& wanted) = 0;  // nothing stands for the type's default
};

// The part of a field that does not depend on its type.
struct TutorialReferenceSource {
    Ref<TutorialReference_Base> source;  // empty: the type's default

    static Ref<TutorialReference_Base> Literal(const Json& value);
    static void ReportMissing(const std::type_info& wanted);
};

template <class T>
struct TutorialReference : TutorialReferenceSource {
    static constexpr bool kIsComponent = !std::is_arithmetic_v<T> && !std::is_same_v<T, std::string>;
    using Value = std::conditional_t<kIsComponent, Ref<T>, T>;

    // As it is now. Throws std::invalid_argument for a value of another type.
    Value GetObject() const {
        if (!source) return {};
        if constexpr (kIsComponent) {
            const auto on = [](const SceneObject& object) -> Ref<Component> { return object.Get<T>(); };
            return TutorialValueAs<Ref<Component>>(source->GetBaseObject({Ref<Component>(), on})).template As<T>();
        } else {
            return TutorialValueAs<T>(source->GetBaseObject({T{}}));
        }
    }
    // The same for those who do nothing without it: the log tells when it is not there.
    Value Find() const {
        Value found = GetObject();
        if (!found) ReportMissing(typeid(T));
        return found;
    }
};

template <class T>
class TutorialReferenceValue : public ValueTypeBase<TutorialReference<T>> {
    static const ValueType& Source() { return TypeOf<Ref<TutorialReference_Base>>(); }

public:
    void Write(const void* value, Writing& to) const override { Source().Write(&this->As(value).source, to); }
    void Read(void* value, const Json& from, Reading& by) const override {
        if (from.IsObject() || TutorialReference<T>::kIsComponent) Source().Read(&this->As(value).source, from, by);
        else this->As(value).source = TutorialReferenceSource::Literal(from);
    }
    void Copy(void* to, const void* from, Copies& by) const override {
        Source().Copy(&this->As(to).source, &this->As(from).source, by);
    }
    void Visit(const void* value, ReferenceVisitor& visitor) const override { Source().Visit(&this->As(value).source, visitor); }
};
template <class T>
struct ValueTypeOf<TutorialReference<T>> { using Type = TutorialReferenceValue<T>; };
