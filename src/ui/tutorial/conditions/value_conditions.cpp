// Conditions of time and of values. All of them are polled.
#include "engine/time/clock.h"
#include "foundation/save/variables.h"
#include "ui/tutorial/graphs/step_graph.h"
#include "ui/tutorial/references/tutorial_reference.h"

// Real seconds, which only pass while the conditions before it are met.
struct OnWaitSecondsCondition : TutorialStepCondition {
    float seconds = 0;
    float timer = 0;

    void OnEnableInit(TutorialStepGraph&) override { timer = 0; }
    // Being asked is what moves the timer, so it must be asked once per frame to keep time. The
    // sum has to exceed the limit: with seconds at 1 and frames of 0.5 it reaches 0.5, then 1.0,
    // and is met at 1.5.
    bool IsConditionMet() override { return (timer += Time::UnscaledDelta()) > seconds; }
};
DESCRIBE(OnWaitSecondsCondition) { FIELD(seconds); }

// The graph remembers nothing under that key.
struct IsNullCondition : TutorialStepCondition {
    std::string saveKey;
    Ref<TutorialStepGraph> owner;

    // Kept because IsConditionMet is not handed the graph.
    void OnEnableInit(TutorialStepGraph& graph) override { owner = &graph; }
    bool IsConditionMet() override {
        const TutorialValue value = owner->GetData(saveKey);
        const auto* component = std::get_if<Ref<Component>>(&value);
        // A stored component counts as nothing once its reference is empty, for instance because
        // the object has ended. For other kinds of value only the empty alternative counts, so a
        // temporary zero or false is something remembered.
        return component ? !*component : std::holds_alternative<std::monostate>(value);
    }
};
DESCRIBE(IsNullCondition) { FIELD(saveKey); }

enum class CompareType { LessThan, Equal, NotEqual, GreaterThan };
DESCRIBE_ENUM(CompareType, LessThan, Equal, NotEqual, GreaterThan);

// Compares what the reference yields, on the left, with a value or a shared variable.
template <class V, class Holder>
struct OnMathCondition : TutorialStepCondition {
    TutorialReference<V> Reference;
    CompareType compareType = CompareType::LessThan;
    Holder variableHolder{};

    V GetVariableValue() const {
        // With equal types the holder is the value itself, fixed in the content. Otherwise it
        // refers to a shared variable, which is read at each call, so its changes are noticed.
        if constexpr (std::is_same_v<V, Holder>) return variableHolder;
        else return variableHolder->Value;
    }
    bool IsConditionMet() override {
        const V left = Reference.GetObject(), right = GetVariableValue();
        if (compareType == CompareType::Equal) return left == right;
        if (compareType == CompareType::NotEqual) return left != right;
        // Turns away values outside the enum, which would otherwise be taken for GreaterThan
        // below.
        if (compareType != CompareType::LessThan && compareType != CompareType::GreaterThan) return false;
        // Decided at compile time, so flags are not ordered at all. Content that asks for an order
        // of flags gets the exception when the condition is polled, not when it is loaded.
        if constexpr (std::is_same_v<V, bool>) throw std::logic_error("Flags are only equal or not");
        else return compareType == CompareType::LessThan ? left < right : left > right;
    }
};
template <class V, class Holder>
struct DescriptionOf<OnMathCondition<V, Holder>> : Description<OnMathCondition<V, Holder>> {
    using Self = OnMathCondition<V, Holder>;
    // The base depends on the template's parameters, so its members are only found through this,
    // and Self has to be declared again. MATH_CONDITION takes these fields over for each of its
    // structs.
    void Members() override {
        this->FIELD(Reference);
        this->FIELD(compareType);
        this->FIELD(variableHolder);
    }
};

// The types are passed as variadic arguments, since the commas between them would otherwise split
// them into macro parameters of their own.
#define MATH_CONDITION(Name, ...)                  \
    struct Name : OnMathCondition<__VA_ARGS__> {}; \
    DESCRIBE(Name) { Base<OnMathCondition<__VA_ARGS__>>(); }

MATH_CONDITION(IntHolderOnMathCondition, int, int)
MATH_CONDITION(FloatHolderOnMathCondition, float, float)
MATH_CONDITION(FloatVariableHolderOnMathCondition, float, Ref<FloatVariable>)
MATH_CONDITION(BoolHolderOnMathCondition, bool, bool)
MATH_CONDITION(BoolVariableHolderOnMathCondition, bool, Ref<BoolVariable>)
#undef MATH_CONDITION
