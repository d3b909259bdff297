// What a step can have its graph remember, for later steps to refer to.
#include "engine/time/clock.h"
#include "engine/ui/rect_transform.h"
#include "ui/tutorial/graphs/step_graph.h"
#include "ui/tutorial/references/tutorial_reference.h"

// Reads the reference once, when the step is entered, and stores the result under the key. Later
// steps get that value even if what the reference points to has changed since.
template <class T>
struct SetTempDataAction : TutorialStepAction {
    std::string key;
    TutorialReference<T> valueRef;

    void OnEnterStep(TutorialStepGraph& graph) override { graph.SetTempData(key, valueRef.GetObject()); }
};
// One description serves each T. The members sit in a base that depends on T, so they have to be
// reached through `this->`.
template <class T>
struct DescriptionOf<SetTempDataAction<T>> : Description<SetTempDataAction<T>> {
    void Members() override {
        this->Field("key", &SetTempDataAction<T>::key);
        this->Field("valueRef", &SetTempDataAction<T>::valueRef);
    }
};
// Plain named types, one for each kind of value, as the template itself has no single name to be
// described under.
struct bool_SetTempDataAction : SetTempDataAction<bool> {};
struct int_SetTempDataAction : SetTempDataAction<int> {};
struct float_SetTempDataAction : SetTempDataAction<float> {};
struct string_SetTempDataAction : SetTempDataAction<std::string> {};
// Takes over the key and the reference described for the template, so nothing is listed again
// here.
DESCRIBE(bool_SetTempDataAction) { Base<SetTempDataAction<bool>>(); }
DESCRIBE(int_SetTempDataAction) { Base<SetTempDataAction<int>>(); }
DESCRIBE(float_SetTempDataAction) { Base<SetTempDataAction<float>>(); }
DESCRIBE(string_SetTempDataAction) { Base<SetTempDataAction<std::string>>(); }

// Not made from the template above, because the transform is looked up with Find and stored as a
// Ref<Component>. A later step has to read the key as that type, not as a transform reference.
struct transform_SetTempDataAction : TutorialStepAction {
    std::string key;
    TutorialReference<Transform> reference;

    void OnEnterStep(TutorialStepGraph& graph) override { graph.SetTempData(key, Ref<Component>(reference.Find())); }
};
DESCRIBE(transform_SetTempDataAction) {
    FIELD(key);
    FIELD(reference);
}

enum class MathType { Add, Multiply };
DESCRIBE_ENUM(MathType, Add, Multiply);

// Changes a saved number.
template <class T>
struct MathDataSaveAction_BASE : TutorialStepAction {
    bool useTempData = false;           // kept for the author
    TutorialReference<T> defaultValue;  // stands for a saved 0 too
    TutorialReference<T> secondOperand;
    MathType _mathType = MathType::Add;
    std::string key;

    // Takes the saved number, or defaultValue if that is 0, combines it with secondOperand and
    // saves the result under the same key. With nothing but 0 saved, a default of 5 and an operand
    // of 3, Add saves 8 and Multiply saves 15. Entered again, Add starts from the 8 and saves 11.
    // A result of 0 makes the next entry start from the default again.
    void OnEnterStep(TutorialStepGraph& graph) override {
        const T saved = graph.GetSaveData<T>(key);
        const T first = saved != 0 ? saved : defaultValue.GetObject(), second = secondOperand.GetObject();
        // A value outside the enum saves 0.
        graph.SetSaveData(key, _mathType == MathType::Add        ? first + second
                               : _mathType == MathType::Multiply ? first * second
                                                                 : T{});
    }
};
template <class T>
struct DescriptionOf<MathDataSaveAction_BASE<T>> : Description<MathDataSaveAction_BASE<T>> {
    using Self = MathDataSaveAction_BASE<T>;
    // As above, `this->` is needed to reach the dependent base.
    void Members() override {
        this->FIELD(useTempData);
        this->FIELD(defaultValue);
        this->FIELD(secondOperand);
        this->FIELD(_mathType);
        this->FIELD(key);
    }
};
// Named types for the two kinds of number that content can change.
struct MathDataSaveActionInt : MathDataSaveAction_BASE<int> {};
struct MathDataSaveActionFloat : MathDataSaveAction_BASE<float> {};
DESCRIBE(MathDataSaveActionInt) { Base<MathDataSaveAction_BASE<int>>(); }
DESCRIBE(MathDataSaveActionFloat) { Base<MathDataSaveAction_BASE<float>>(); }

// Counts real seconds. The step also names it among its `updateInits`.
struct IncreaseTimerAction : TutorialStepAction, IUpdateInit {
    std::string timerTempKey;
    // Kept because UpdateInit is not given the graph. It is set on entering the step, which must
    // therefore come before the first update.
    Ref<TutorialStepGraph> owner;

    void OnEnterStep(TutorialStepGraph& graph) override { owner = &graph; }
    // Ignores the delta it is given and adds the unscaled one, so slowed or stopped play does not
    // slow the timer. The sum lives in the graph's temporary data: 1.5 becomes 1.52 after a frame
    // of 0.02 seconds. Entering the step does not reset it, so it goes on from what the key holds.
    void UpdateInit(float) override {
        owner->SetTempData(timerTempKey, owner->GetTempData<float>(timerTempKey) + Time::UnscaledDelta());
    }
};
DESCRIBE(IncreaseTimerAction) { FIELD(timerTempKey); }

// Turns the numbers of a part's slot and of a line of upgrades into their controls, under the same keys.
struct SetUpgradeButtonAndSlotIndexForPerformancePartAction : TutorialStepAction {
    TutorialReference<RectTransform> RectTransformOfUpgradeButtonsHolder, RectTransformOfPerformancePartSlotHolder;
    std::string slotIndexSaveName, upgradeTypeSaveName;

    // Expects earlier steps to have stored two ints under these keys. Both are read before either
    // key is overwritten, so the lookups do not depend on their order. A slot number of 2 is
    // replaced by the holder's Child(2), stored as a Ref<Component>; later steps must read it as
    // such. If a holder is not found, its key keeps the number. The numbers have to be stored anew
    // before this step is entered again.
    void OnEnterStep(TutorialStepGraph& graph) override {
        const int slot = graph.GetTempData<int>(slotIndexSaveName), line = graph.GetTempData<int>(upgradeTypeSaveName);
        if (const auto slots = RectTransformOfPerformancePartSlotHolder.Find())
            graph.SetTempData(slotIndexSaveName, Ref<Component>(slots->Child(slot)));
        if (const auto lines = RectTransformOfUpgradeButtonsHolder.Find())
            graph.SetTempData(upgradeTypeSaveName, Ref<Component>(lines->Child(line)));
    }
};
DESCRIBE(SetUpgradeButtonAndSlotIndexForPerformancePartAction) {
    FIELD(RectTransformOfUpgradeButtonsHolder);
    FIELD(RectTransformOfPerformancePartSlotHolder);
    FIELD(slotIndexSaveName);
    FIELD(upgradeTypeSaveName);
}
