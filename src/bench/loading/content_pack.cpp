/*
 * Reads a pack file into memory as a whole and then makes assets from its entries one at a time.
 * Read only cuts the bytes into entries, while MakeNext does the costly making, so the two can be
 * timed apart. The number of assets made so far is also the index of the next entry.
 */
#include "bench/loading/content_pack.h"

#include "engine/assets/content.h"
#include "engine/assets/recipe.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/text/parse.h"

namespace {

Ref<Object> MakeAsset(const std::string& name, const std::string& bytes) {
    if (name.ends_with(".json")) {
        // The asset is named without its ending: "wheel.json" becomes "wheel". A recipe is
        // replaced by its product.
        const Ref<Object> asset = MakeContent(Json::Parse(bytes, {.comments = true}), name.substr(0, name.rfind('.')));
        const Ref<Recipe> recipe = asset.As<Recipe>();
        return recipe ? recipe->Product() : asset;
    }
    std::optional<Image> picture = Image::Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    if (!picture) throw ContentError(name + " is neither content nor a picture");
    return New<Texture>(std::move(*picture));
}

}  // namespace

// Each file stands behind a line with its name and size.
std::shared_ptr<ContentPack> ContentPack::Read(const std::string& path) {
    const std::optional<std::string> file = Files::Read(path);
    if (!file) return {};
    auto pack = std::make_shared<ContentPack>();
    for (std::string_view rest = *file; !rest.empty();) {
        const std::string_view head = rest.substr(0, rest.find('\n'));
        // The last blank separates the size, so names may hold blanks: "my car.json 120" is "my
        // car.json" with 120 bytes.
        const size_t blank = head.rfind(' ');
        const auto size = blank == head.npos ? std::nullopt : ParseInteger<size_t>(head.substr(blank + 1));
        // A head as long as the rest has no line end. Testing that first keeps the subtraction
        // from going below zero.
        if (!size || head.size() == rest.size() || *size > rest.size() - head.size() - 1) return {};
        rest.remove_prefix(head.size() + 1);
        pack->entries.push_back({std::string(head.substr(0, blank)), std::string(rest.substr(0, *size))});
        rest.remove_prefix(*size);
    }
    return pack;
}

ContentPack::~ContentPack() {
    for (const Ref<Object>& asset : made)
        if (asset.As<SceneObject>()) DestroyNow(asset);
}

const Ref<Object>& ContentPack::MakeNext() {
    // Call this only while HasNext is true. If making fails, nothing is added, and the next call
    // tries the same entry again.
    const auto& [name, bytes] = entries[made.size()];
    try {
        return made.emplace_back(MakeAsset(name, bytes));
    } catch (const ContentError& error) {  // the game can go on without it
        throw std::runtime_error(error.what());
    }
}
