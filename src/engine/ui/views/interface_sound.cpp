#include "engine/ui/views/interface_sound.h"

#include "engine/assets/asset.h"
#include "engine/audio/audio_source.h"
#include "engine/objects/scene.h"

namespace {

AudioSource& Source() {
    static auto& source = *new Ref<AudioSource>;
    if (!source) {
        Ref<SceneObject> object = SceneObject::Make("Interface sounds");
        Scenes::KeepAcrossScenes(*object);
        source = object->Add<AudioSource>();
        source->ignoresListenerPause = true;
    }
    return *source;
}

}  // namespace

void InterfaceSounds::Play(const std::string& name) {
    if (name.empty() || (intercept && intercept("UI", name))) return;
    if (Ref<AudioClip> clip = Assets::Load<AudioClip>(name)) Source().PlayOneShot(clip);
}
