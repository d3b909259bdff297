#pragma once

#include "roads/signs/sign_face.h"

enum class ElectronicArrowSignModes {
    Blank,
    MergeRight,
    MergeLeft,
    SolidArrowRight,
    SolidArrowLeft,
    FlashingArrowLeft,
    FlashingArrowRight,
    Diamonds,
    FlashingDots
};

// A board of lamps that shows arrows, dots or diamonds, frame after frame.
class ElectronicArrowSignScript : public ElectronicSign {
public:
    float onTime = 2, offTime = 1;  // s of each lit frame, and of the dark one
    ElectronicArrowSignModes bakedMode = ElectronicArrowSignModes::Blank;

    ElectronicArrowSignModes SignMode() const { return signMode; }
    void SetSignMode(ElectronicArrowSignModes mode);
    bool IsAnimated() const;

    static SignKind& Shared();
    static void ResetSharedCaches() { Shared().ResetSharedCaches(); }

    void Update();

private:
    SignKind& Kind() const override { return Shared(); }
    void Apply() override;
    void ShowFrame();
    int Frame() const;
    float DisplayTime() const { return Frame() == 0 ? offTime : onTime; }

    ElectronicArrowSignModes signMode = ElectronicArrowSignModes::MergeRight;
    int step = 0;  // within the mode's frames
    float timer = 0;
};
