#include "foundation/helpers/resource_reference.h"

#include <filesystem>

#include "engine/storage/files.h"

DESCRIBE(TextAsset) { FIELD(text); }

namespace {
Ref<Object> LoadText(const std::string& path) {
    std::optional<std::string> text = Files::Read(path);
    if (!text) return {};
    Ref<TextAsset> asset = New<TextAsset>();
    asset->name = std::filesystem::path(path).stem();
    asset->text = std::move(*text);
    return asset;
}
const Assets::Registration texts(".txt", typeid(TextAsset), LoadText);
const Assets::Registration bytes(".bytes", typeid(TextAsset), LoadText);
const Assets::Registration engines(".engine", typeid(TextAsset), LoadText);
}  // namespace
