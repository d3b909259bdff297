#include "engine/render/clip.h"
#include "engine/render/gl.h"
#include "engine/render/gpu_mesh.h"
#include "engine/render/screen.h"
#include "engine/render/shader.h"
#include "support/engine_test.h"

namespace {

TEST_F(EngineTest, FramesThatNobodyReadsNeverTouchOpenGl) {
    RunFrames(2);
    EXPECT_FALSE(HasGl());
}

TEST_F(EngineTest, DrawsATextureIntoATargetAndReadsItBack) {
    Ref<Texture> texture = New<Texture>(2, 2);
    const uint8_t pixels[] = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255};
    texture->Write(0, 0, 2, 2, pixels);
    texture->SetFilter(Filter::Nearest);

    Ref<RenderTarget> target = New<RenderTarget>(8, 8);
    target->Begin();
    target->Clear(Color::Black());
    SetClip({0, 0, 6, 8});
    Ref<Shader> shader = Shader::Find("Copy");
    const ShaderProgram& program = shader->Program();
    program.Use();
    program.Set("_MainTex", *texture);
    shader->Passes()[0].state.Use();
    GpuMesh::WholeTarget().Draw(0, 3);
    ClearClip();

    Image image = target->Read();
    EXPECT_EQ(image.ColorAt(1, 1), (Color{1, 0, 0, 1}));
    EXPECT_EQ(image.ColorAt(5, 1), (Color{0, 1, 0, 1}));
    EXPECT_EQ(image.ColorAt(1, 6), (Color{0, 0, 1, 1}));
    EXPECT_EQ(image.ColorAt(7, 1), Color::Black());  // outside of the clip

    // The file begins with the upper row, the picture in memory with the lower one.
    std::optional<Image> read = Image::Decode(image.ToPng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->pixels, image.pixels);
    EXPECT_NEAR(Image::Decode(image.ToJpeg(90))->ColorAt(1, 6).b, 1, 0.2);
}

}  // namespace
