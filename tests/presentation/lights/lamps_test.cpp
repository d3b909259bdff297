/*
 * Checks how a car's lamps turn state into materials and glow meshes. Waking the car replaces the
 * materials in its lamp slots by runtime copies; brake, signal and bloom changes then show in
 * those copies, and removing the controller puts the old materials back. The glows take their
 * state packed into the bits of one number.
 */
#include "cars/paint/post_fx_runtime_state.h"
#include "engine/render/texture.h"
#include "light_bench.h"

TEST_F(LightBench, AKindOfLampSharesOneCopyAndGivesEachSlotItsOwnBack) {
    const auto lights = MakeCar();
    const Ref<Renderer> body = lights->Get<Renderer>();
    LampMaterialSlot{body, Siren}.Hold(Assets::Load<Material>("M_Chrome"));
    // The siren slot was given chrome, so the two valid slots start out different. Slot 99 and the
    // null renderer have to be passed over, and both valid ones get the copy made from the first,
    // M_Trim.
    lights->tailLightSlots = {{body, 99}, {nullptr, 0}, {body, Tail}, {body, Siren}};
    const List<Ref<Material>> before = body->SharedMaterials();
    Woken(lights);
    EXPECT_EQ(Lamp(lights, Tail)->name, "M_Trim (runtime copy, tail light) - edit M_Trim instead");
    EXPECT_EQ(Lamp(lights, Siren), Lamp(lights, Tail));
    DestroyNow(lights);
    EXPECT_EQ(body->SharedMaterials(), before);
}

TEST_F(LightBench, LampsFollowBrakeAndBloom) {
    PostFXRuntimeState::Publish(false);
    const auto lights = Woken(MakeCar());
    const auto red = [&](Slot slot) { return Lamp(lights, slot)->GetColor("_EmissionColor").r; };
    EXPECT_FLOAT_EQ(red(Tail), 0.4f);
    EXPECT_EQ(Lamp(lights, Head)->Queue(), 3001);

    lights->SetLightsOff(true);
    EXPECT_EQ(red(Head), 0);
    lights->SetBrake(true);
    EXPECT_EQ(red(Head), 1) << "any change lights them again";
    PostFXRuntimeState::Publish(true);
    EXPECT_EQ(red(Tail), 3);
    EXPECT_EQ(red(Brake), 8);
    EXPECT_EQ(Lamp(lights, Head)->Queue(), 2000);
    PostFXRuntimeState::Clear();
}

TEST_F(LightBench, AGradientNeedsAllSixPlanes) {
    for (const size_t planes : {5, 6}) {
        const auto lights = MakeCar();
        lights->gradientMask = Texture::White();
        lights->gradientMaskProjection.resize(planes);
        EXPECT_EQ(Lamp(Woken(lights), Brake)->ShaderName(), planes == 6 ? "Lamp Lit" : "Lit");
        EXPECT_EQ(Lamp(lights, Head)->ShaderName(), "Lit");
    }
}

TEST_F(LightBench, ASignalBeginsLitAndBlinksOnItsSide) {
    const auto lights = Woken(MakeCar());
    RunSeconds(0.45);
    lights->SetSignal(TurnSignal::Left);
    EXPECT_EQ(Lamp(lights, Left)->GetVector("_LampBlink"), (Vector4{1, lights->SignalPhase(), 0, 0}));
    EXPECT_EQ(Lamp(lights, Right)->GetVector("_LampBlink"), Vector4());
    // The checks fall 0.05, 0.4 and 0.75 s after the signal, as each turn of the loop takes 0.35
    // s.
    for (const bool lit : {true, false, true}) {
        RunSeconds(0.05);
        EXPECT_EQ(lights->IsSignalLit(), lit);
        RunSeconds(0.3);
    }
}

TEST_F(LightBench, SegmentsLightUpOneAfterTheOther) {
    const auto lights = MakeCar();
    lights->sequentialTailSteps = {3, 0.2f, 0.8f, 0};
    EXPECT_EQ(lights->SequentialStart(2, true), -1);
    profile->sequentialSignals = true;
    Woken(lights)->SetSignal(TurnSignal::Right, 0.25f);
    EXPECT_NEAR(lights->SignalTiming().x, 1.282f, 0.001f);
    EXPECT_NEAR(lights->SignalTiming().y, 0.577f, 0.001f);
    // Three steps put the starts a third apart. A start of -1 means none, which is the answer
    // until the profile asks for sequences and, for this car, when the second argument is false.
    EXPECT_NEAR(lights->SequentialStart(2, true), 1.f / 3, 1e-5f);
    EXPECT_NEAR(lights->SequentialStart(5, true), 2.f / 3, 1e-5f);
    EXPECT_EQ(lights->SequentialStart(2, false), -1);
    EXPECT_EQ(Lamp(lights, Tail)->GetVector("_LampSeqTail"), (Vector4{0, 1, 0.25f, 1}));
}

TEST_F(LightBench, SignalsStayOffWithoutTheirShader) {
    profile->gradientShader = nullptr;
    LogCapture log;
    EXPECT_EQ(Lamp(Woken(MakeCar()), Left)->name, "M_Trim");
    EXPECT_TRUE(log.Has("has no Lamp Lit shader; turn signals stay off."));
}

TEST(GlowState, HasItsBits) {
    // This is the bit pattern of the float 1, so state in the 23 bits below it leaves a number
    // from 1 up to 2, not a NaN or a denormal. Half a signal phase is 32 in the bits from 6 up,
    // and 32 << 6 is the 1 << 11 expected below; half a siren phase is 64 from bit 13.
    constexpr uint32_t kAlways = 0x3F800000;
    const auto encode = CarLightGlowRenderer::EncodeState;
    EXPECT_EQ(encode({.braking = true, .signal = TurnSignal::Left, .signalPhase = 0.5f}), kAlways | 1 | 1 << 4 | 1 << 11);
    EXPECT_EQ(encode({.carClass = CarLightGlowRenderer::CarClass::Traffic, .signal = TurnSignal::Hazard}), kAlways | 8 | 3 << 4);
    EXPECT_EQ(encode({.sirenOn = true, .sirenPhase = 0.5f, .sirenRow = 1}), kAlways | 1 << 12 | 64 << 13 | 1 << 20);
    EXPECT_EQ(encode({.sirenPhase = 0.5f, .sirenRow = 1}), kAlways);
}

TEST_F(LightBench, AGlowWithItsOwnTextureHasItsOwnRenderer) {
    const auto lights = MakeCar();
    const auto marker = lights->GetInChildren<CarLightGlow>(true);
    marker->overrideTexture = Texture::Gray();
    const auto glows = Woken(lights)->GetInChildren<CarLightGlowRenderer>();
    lights->SetBrake(true);
    RunFrames();
    const Ref<Renderer> own = glows->transform->Find("__GlowOverride gray")->Get<Renderer>();
    EXPECT_EQ(own->DrawnMesh()->Uvs()[0].z, -1) << "its side";
    EXPECT_EQ(own->userValue & 1, 1u);
    EXPECT_EQ(glows->glowRenderer->DrawnMesh()->VertexCount(), 4);

    marker->overrideTexture = nullptr;
    // After rebuilding, the extra renderer is gone within a frame and both heads share one mesh,
    // two quads of 4 vertices.
    glows->Build();
    RunFrames();
    EXPECT_FALSE(own);
    EXPECT_EQ(glows->glowRenderer->DrawnMesh()->VertexCount(), 8);
}
