#include "roads/signs/electronic_arrow_sign.h"

DESCRIBE_ENUM(ElectronicArrowSignModes, Blank, MergeRight, MergeLeft, SolidArrowRight, SolidArrowLeft, FlashingArrowLeft,
              FlashingArrowRight, Diamonds, FlashingDots);

DESCRIBE(ElectronicArrowSignScript) {
    FIELD(onTime);
    FIELD(offTime);
    FIELD(bakedMode);
    Property("signMode", &Self::SignMode, &Self::SetSignMode);
}

namespace {

// The picture has eight frames, four in a row from the top left. The first is dark.
constexpr int kFramesInARow = 4;
constexpr float kFrameWidth = 1.f / kFramesInARow, kFrameHeight = 75.f / 512;
constexpr float kShortestFrame = 0.02f;  // s

struct ArrowSequence {
    List<int> frames;
    bool mirrored = false;
};

const ArrowSequence& SequenceOf(ElectronicArrowSignModes mode) {
    [[clang::no_destroy]] static const ArrowSequence sequences[] = {
        {{0}}, {{0, 1, 2, 3}}, {{0, 1, 2, 3}, true}, {{5}, true}, {{5}}, {{0, 5}}, {{0, 5}, true}, {{6, 7}}, {{0, 4}}};
    const auto index = static_cast<size_t>(mode);
    return sequences[index < std::size(sequences) ? index : 0];
}

CellCorners CellOfFrame(int frame, bool mirrored) {
    const float left = static_cast<float>(frame % kFramesInARow) * kFrameWidth, right = left + kFrameWidth;
    const float top = 1 - static_cast<float>(frame / kFramesInARow) * kFrameHeight;
    return CellAt(mirrored ? right : left, top, mirrored ? left : right, top - kFrameHeight);
}

}  // namespace

SignKind& ElectronicArrowSignScript::Shared() {
    [[clang::no_destroy]] static SignKind kind{"ElectronicArrowSign", {CellOfFrame(0, false)}};
    return kind;
}

void ElectronicArrowSignScript::SetSignMode(ElectronicArrowSignModes mode) {
    if (std::exchange(signMode, mode) != mode) Changed();
}

bool ElectronicArrowSignScript::IsAnimated() const { return SequenceOf(signMode).frames.Count() > 1; }
int ElectronicArrowSignScript::Frame() const { return SequenceOf(signMode).frames[step]; }

void ElectronicArrowSignScript::Apply() {
    step = 0;
    const bool mirrored = SequenceOf(signMode).mirrored;
    if (IsAnimated()) ShowFrame();
    else ShowStill(Format("{0}|{1}", Frame(), mirrored), {CellOfFrame(Frame(), mirrored)});
}

void ElectronicArrowSignScript::ShowFrame() {
    timer = std::max(DisplayTime(), kShortestFrame);
    ShowMoving({CellOfFrame(Frame(), SequenceOf(signMode).mirrored)});
}

void ElectronicArrowSignScript::Update() {
    if (!IsAnimated() || !HasRunOut(timer)) return;
    const int count = SequenceOf(signMode).frames.Count();
    for (int tried = 0; tried < count; ++tried) {
        step = (step + 1) % count;
        if (DisplayTime() > 0) break;
    }
    ShowFrame();
}
