/*
 * Copies a texture into a render target through one material, made on the first call and shared by
 * later ones, so its scale and offset are set anew for every copy.
 */
#include "foundation/helpers/texture_baker.h"

#include "engine/render/drawing.h"
#include "engine/render/texture.h"

void TextureBaker::Bake(Vector2 scale, Vector2 offset, RenderTarget& textureToBake, Texture& textureWillBake, bool clearFirst) {
    static const auto& material = *new Ref<Material>(New<Material>("TextureBaker"));
    material->SetVector("_MainTex_ST", {scale.x, scale.y, offset.x, offset.y});
    if (clearFirst) {
        const Ref<RenderTarget> before = RenderTarget::Current();
        textureToBake.Begin();
        textureToBake.Clear({0, 0, 0, 0});
        // Clearing had to begin the target, so the one that was current before takes its place
        // again.
        if (before) before->Begin();
    }
    Drawing::Blit(textureWillBake, textureToBake, *material);
}
