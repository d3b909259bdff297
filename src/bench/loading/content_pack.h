// Many content files in one, for measuring how long it takes to read them: tools/pack makes such a file.
#pragma once

#include "engine/core.h"

class ContentPack {
public:
    static std::shared_ptr<ContentPack> Read(const std::string& path);  // callable on every core; empty: it is no such file
    ContentPack() = default;
    ContentPack(const ContentPack&) = delete;
    ~ContentPack();  // its templates go with it

    bool HasNext() const { return made.size() < entries.size(); }
    const Ref<Object>& MakeNext();  // a template, a data asset or a texture, in the order of the file

private:
    struct Entry {
        std::string name;  // of its file
        std::string bytes;
    };
    List<Entry> entries;
    List<Ref<Object>> made;
};
