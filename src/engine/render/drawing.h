// Drawing by hand: at once into a target, or many equal things in this frame.
#pragma once

#include "engine/render/material.h"

class GpuMesh;
class Mesh;
class RenderTarget;

class Drawing {
public:
    // At once. The target that was drawn into before goes on afterwards.
    static void Draw(RenderTarget& into, Mesh& mesh, int part, const Material& material, int pass, const Matrix& world,
                     const Matrix& view, const Matrix& projection);
    // The whole target, with the source as the material's "_MainTex".
    static void Blit(Texture& from, RenderTarget& to, const Material& with, int pass = 0);
    static void Copy(Texture& from, RenderTarget& to);
    // The first one of the mesh, into a cleared target, without a place or a view.
    static void DrawTriangle(RenderTarget& into, const GpuMesh& mesh, const Material& material, int pass);

    // Triangles show the side that they otherwise hide, as they must in a mirror.
    static bool IsCullingInverted();
    static void SetCullingInverted(bool on);

    // In all pictures of this frame, without scene objects: one draw for all places. What the shader calls @instanced stands
    // among the values as an array with one element for each place, or as one vector for all.
    static void DrawMany(const Ref<Mesh>& mesh, int part, const Ref<Material>& material, std::span<const Matrix> places,
                         const PropertyValues& values = {}, int layer = 0);
};
