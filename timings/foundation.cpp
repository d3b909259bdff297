/*
 * Times one raise of an event with ten listeners, which the list holds for as long as it is
 * raised, and clears the event's bindings afterwards.
 */
#include "foundation/events/common.h"
#include "measure.h"

namespace {

struct Listener : Object {
    int frames = 0;
    void OnTargetFPSChanged(int fps) { frames += fps; }
};
MEASURE("raise") {
    using namespace Quenbrel::Common;
    List<Ref<Listener>> listeners;
    for (int i = 0; i < 10; ++i) {
        listeners.push_back(New<Listener>());
        EventManager::OnTargetFPSChanged += Bind<&Listener::OnTargetFPSChanged>(listeners.back());
    }
    double seconds = SecondsOf([] { EventManager::TargetFPSChanged(1); });
    EventManager::OnTargetFPSChanged.Clear();
    return {seconds * 1e6, "us"};
}

}  // namespace
