#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/scene_object.h"

class CompressedTextAsset;

// An asset that is loaded only when somebody asks for it. In content it stands as its name.
template <class T>
class ResourceReference {
public:
    std::string referenceName;
    Ref<T> GetObject() const { return Assets::Load<T>(referenceName); }  // empty when there is none

    const std::string& ToText() const { return referenceName; }
    static std::optional<ResourceReference> FromText(std::string_view text) { return ResourceReference{std::string(text)}; }
};

// The text of a file (.txt, .engine), or its bytes (.bytes).
class TextAsset : public DataAsset {
public:
    std::string text;
};

using SceneObjectResourceReference = ResourceReference<SceneObject>;
using TextAssetResourceReference = ResourceReference<TextAsset>;
using CompressedTextAssetResourceReference = ResourceReference<CompressedTextAsset>;
