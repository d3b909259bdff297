#pragma once

#include "engine/render/material.h"

// What the shader of car bodies can be told.
class CarPaintProperties {
public:
    static constexpr std::string_view ShaderName = "Quenbrel/Car/Car Paint";
    static constexpr std::string_view BodyPart = "Bodycolor";

    // clang-format off
    static inline const PropertyId
        BaseColor{"_BaseColor"}, BaseMap{"_BaseMap"}, Metallic{"_Metallic"}, Smoothness{"_Smoothness"},
        BumpMap{"_BumpMap"}, BumpScale{"_BumpScale"}, OcclusionMap{"_OcclusionMap"}, OcclusionStrength{"_OcclusionStrength"},
        ReceiveShadows{"_ReceiveShadows"}, SpecularHighlights{"_SpecularHighlights"},
        EnvironmentReflections{"_EnvironmentReflections"}, QueueOffset{"_QueueOffset"},
        // The varnish
        ClearCoatMask{"_ClearCoatMask"}, ClearCoatSmoothness{"_ClearCoatSmoothness"}, CoatTint{"_CoatTint"},
        // How the colour changes as a panel turns away
        PaintMidColor{"_PaintMidColor"}, PaintEdgeColor{"_PaintEdgeColor"}, DualColorOn{"_DualColorOn"},
        PaintFlopGap{"_PaintFlopGap"}, PaintFlopEnd{"_PaintFlopEnd"}, PaintFlopPower{"_PaintFlopPower"},
        PaintFlopGeometry{"_PaintFlopGeometry"}, PaintFlopHueShift{"_PaintFlopHueShift"},
        // Flakes
        FlakeOn{"_FlakeOn"}, FlakeColor{"_FlakeColor"}, FlakeIntensity{"_FlakeIntensity"}, FlakeSize{"_FlakeSize"},
        FlakeDensity{"_FlakeDensity"}, FlakeSpread{"_FlakeSpread"},
        // Decals
        LiveryOn{"_LiveryOn"}, LiveryMap{"_LiveryMap"}, LiveryColor{"_LiveryColor"}, LiveryMetallic{"_LiveryMetallic"},
        LiverySmoothness{"_LiverySmoothness"}, LiveryCoatMask{"_LiveryCoatMask"},
        // A repeated pattern, such as carbon
        TileOn{"_TileOn"}, TileMap{"_TileMap"}, TileColor{"_TileColor"}, TileST{"_TileST"}, TileRotation{"_TileRotation"},
        TileMetallic{"_TileMetallic"}, TileSmoothness{"_TileSmoothness"}, TileCoatMask{"_TileCoatMask"},
        // For all cars at once
        CarPaintSpecAA{"_CarPaintSpecAA"}, CarPaintHighlight{"_CarPaintHighlight"}, CarPaintCoatF0Extra{"_CarPaintCoatF0Extra"};
    // clang-format on

    static bool IsNew(const Ref<Shader>& shader) { return shader && shader->name == ShaderName; }
    static bool IsBody(const Ref<Material>& material);
    static void ApplyKeywords(Material& material);  // those that follow from its textures and switches

    // Materials of the paint shader that the game had before. Its name and keywords are settings.
    static std::string OldShaderName();
    static bool IsOld(const Ref<Shader>& shader);
    static bool Covers(std::string_view oldName);  // the property is carried over, or known to be dropped
    // From one of the two shaders to the other; answers how many values. The report names what is lost.
    static int Translate(const Material& source, Material& destination, std::string* report = nullptr);

    // A material's paint as text, equal for equal paints under both shaders.
    static std::string Dump(const Material& material, bool coreOnly);
    static std::string FeatureDump(const Material& material);  // what only the present shader has
    static std::string Hash(std::string_view text);
};
