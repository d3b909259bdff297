// Single values that several things share.
#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/settings.h"

// A value that tells when it changes.
template <class T>
class ObservableValue {
public:
    ObservableValue() = default;
    explicit ObservableValue(T value) : value(std::move(value)) {}

    const T& Value() const { return value; }
    operator const T&() const { return value; }
    void SetValue(T next) {
        if (value == next) return;
        value = std::move(next);
        ForceNotify();
    }
    void Register(Handler<T> listener, bool invokeImmediately = false) {
        if (listener == Handler<T>()) return;
        OnChanged += listener;
        if (invokeImmediately) listener(value);
    }
    void Unregister(const Handler<T>& listener) { OnChanged -= listener; }
    void ForceNotify() { OnChanged(T(value)); }
    Event<T> OnChanged;

private:
    T value{};
};

// Shared values as data assets: everybody who refers to the asset reads and writes the same one. They tell nobody when they
// change. A save holds the value in place of the asset.
template <class T = void>
class PrimitiveVariable_Base;

template <>
class PrimitiveVariable_Base<void> : public DataAsset {};

template <class T>
class PrimitiveVariable_Base : public PrimitiveVariable_Base<> {
public:
    std::string DeveloperDescription;
    T Value{};

    void SetValue(T value) { Value = value; }
    void SetValue(const PrimitiveVariable_Base& other) { Value = other.Value; }
    virtual void ApplyChange(T amount) = 0;
    void ApplyChange(const PrimitiveVariable_Base& other) { ApplyChange(other.Value); }
};
template <class T>
struct DescriptionOf<PrimitiveVariable_Base<T>> : Description<PrimitiveVariable_Base<T>> {
    void Members() override {
        this->Field("DeveloperDescription", &PrimitiveVariable_Base<T>::DeveloperDescription);
        this->Field("Value", &PrimitiveVariable_Base<T>::Value).Saved("v").AlwaysSaved();
    }
};

class BoolVariable : public PrimitiveVariable_Base<bool> {
public:
    using PrimitiveVariable_Base::ApplyChange;
    void ApplyChange(bool amount) override { Value = amount; }
    // False, and an error in the log, when there is no variable.
    static bool IsTrue(const Ref<BoolVariable>& variable);
};

template <class T>
class NumberVariable : public PrimitiveVariable_Base<T> {
public:
    using PrimitiveVariable_Base<T>::ApplyChange;
    void ApplyChange(T amount) override { this->Value += amount; }
};
class IntVariable : public NumberVariable<int> {};
class FloatVariable : public NumberVariable<float> {};
class DoubleVariable : public NumberVariable<double> {};

// A constant, or what a variable holds.
template <class VariableAsset>
struct ReferenceToVariable {
    using T = decltype(VariableAsset::Value);

    bool UseConstant = true;
    T ConstantValue{};
    Ref<VariableAsset> Variable;

    ReferenceToVariable() = default;
    explicit ReferenceToVariable(T value) : ConstantValue(value) {}
    T Value() const { return UseConstant ? ConstantValue : Variable->Value; }
    operator T() const { return Value(); }
};
using BoolReference = ReferenceToVariable<BoolVariable>;
using IntReference = ReferenceToVariable<IntVariable>;
using FloatReference = ReferenceToVariable<FloatVariable>;

class CarControlTypeVariable : public DataAsset {
public:
    CarControlType carControlType = CarControlType::AUTO_GAS;
    CarControlType ControlType() const { return carControlType; }
    void SetControlType(CarControlType type) { carControlType = type; }
};
