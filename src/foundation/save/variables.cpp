/*
 * Describes the shared variables and the references to them, so that their fields are known by
 * name, and holds the null-tolerant read of a BoolVariable.
 */
#include "foundation/save/variables.h"

#include "engine/core/log.h"

// The fields, and the key under which Value is saved, come from the base's description.
DESCRIBE(BoolVariable) { Base<PrimitiveVariable_Base<bool>>(); }
DESCRIBE(IntVariable) { Base<PrimitiveVariable_Base<int>>(); }
DESCRIBE(FloatVariable) { Base<PrimitiveVariable_Base<float>>(); }
DESCRIBE(DoubleVariable) { Base<PrimitiveVariable_Base<double>>(); }
DESCRIBE(CarControlTypeVariable) { FIELD(carControlType); }

template <class VariableAsset>
struct DescriptionOf<ReferenceToVariable<VariableAsset>> : Description<ReferenceToVariable<VariableAsset>> {
    using Reference = ReferenceToVariable<VariableAsset>;
    void Members() override {
        this->Field("UseConstant", &Reference::UseConstant);
        this->Field("ConstantValue", &Reference::ConstantValue);
        // May be empty because a reference with UseConstant set does not read it.
        this->Field("Variable", &Reference::Variable).MayBeEmpty();
    }
};
// These types are aliases of one template, so each instance is registered under a name of its own.
static const ClassRegistration<BoolReference, DescriptionOf<BoolReference>> boolReference("BoolReference");
static const ClassRegistration<IntReference, DescriptionOf<IntReference>> intReference("IntReference");
static const ClassRegistration<FloatReference, DescriptionOf<FloatReference>> floatReference("FloatReference");

bool BoolVariable::IsTrue(const Ref<BoolVariable>& variable) {
    if (!variable) LogError("Null reference from BoolVariable. Did you forget to assign it?");
    return variable && variable->Value;
}
