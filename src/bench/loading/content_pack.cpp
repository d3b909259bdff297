#include "bench/loading/content_pack.h"

#include "engine/assets/content.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/text/parse.h"

// Each file stands behind a line with its name and size.
std::optional<List<ContentPack::Entry>> ContentPack::Read(const std::string& path) {
    const std::optional<std::string> file = Files::Read(path);
    if (!file) return {};
    List<Entry> entries;
    for (std::string_view rest = *file; !rest.empty();) {
        const std::string_view head = rest.substr(0, rest.find('\n'));
        const size_t blank = head.rfind(' ');
        const auto size = blank == head.npos ? std::nullopt : ParseInteger<size_t>(head.substr(blank + 1));
        if (!size || head.size() == rest.size() || *size > rest.size() - head.size() - 1) return {};
        rest.remove_prefix(head.size() + 1);
        entries.push_back({std::string(head.substr(0, blank)), std::string(rest.substr(0, *size))});
        rest.remove_prefix(*size);
    }
    return entries;
}

ContentPack::~ContentPack() {
    for (const Ref<Object>& asset : made)
        if (asset.As<SceneObject>()) DestroyNow(asset);
}

const Ref<Object>& ContentPack::MakeNext() {
    const auto& [name, bytes] = entries[made.size()];
    if (name.ends_with(".json"))
        return made.emplace_back(MakeContent(Json::Parse(bytes, {.comments = true}), name.substr(0, name.rfind('.'))));
    std::optional<Image> picture = Image::Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    if (!picture) throw ContentError(name + " is neither content nor a picture");
    return made.emplace_back(New<Texture>(std::move(*picture)));
}
