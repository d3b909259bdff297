/*
 * Sets time running at normal speed, then calls the scene's listeners by priority, measuring each
 * while someone hears the sink.
 */
#include "foundation/events/common.h"

#include "engine/core/type_name.h"
#include "engine/time/clock.h"

void Quenbrel::Common::EventManager::SceneReadyToPlay() {
    Time::SetScale(1);
    // This is a copy, so a listener may join or leave during the calls without upsetting the loop.
    for (const Handler<>& listener : OnSceneReadyToPlay.GetValues()) {
        if (!ReadyListenerSink.HasListeners()) {
            listener();
            continue;
        }
        const Object* target = listener.Target();
        std::string label = target ? TypeName(typeid(*target)) : "?";
        auto began = std::chrono::steady_clock::now();
        listener();
        ReadyListenerSink(label, std::chrono::duration<float, std::milli>(std::chrono::steady_clock::now() - began).count());
    }
}
