#pragma once

#include "engine/ui/sprite.h"
#include "foundation/helpers/addressed_load.h"
#include "ui/framework/core/element_base.h"

class Picture;
struct SpriteProvider;
class Texture;

// A picture that is loaded when it is wanted. It is switched off while it has nothing to show, and holds one load at most.
class SpriteUIAddressedAtlas : public Component {
public:
    Ref<Picture> image;  // empty: that of its own object
    bool useNativeSize = false;
    bool preserveAspect = false;
    Event<Ref<Sprite>> SpriteAssigned;

    const Ref<Picture>& Image();

    void Init(const std::string& address);  // one that nothing has leaves it empty
    void Init(const SpriteProvider& provider);
    void Init(const Ref<Sprite>& sprite);
    void Init(const Ref<Texture>& texture);
    void SetImage(const Ref<Sprite>& sprite);
    void ReleaseAddressed();

    void OnDestroy() { helper.ReleaseInstance(); }

private:
    void OnLoaded(AssetLoad& load);

    AddressedLoadToMemoryHelper<Sprite> helper;
    int releases = 0;  // so that a download which nobody waits for any more is dropped
};

// Shows one picture for as long as its element is enabled.
class SpriteUIAddressedAtlasAddressedSetter : public ElementBase {
public:
    std::string spriteRef;  // address
    Ref<SpriteUIAddressedAtlas> spriteUIAddressedAtlas;

    void OnEnableInit() override;
    void OnDisableInit() override;
};
