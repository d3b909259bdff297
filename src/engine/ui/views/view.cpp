#include "engine/ui/views/view.h"

#include "engine/objects/scene.h"

DESCRIBE_ENUM(ViewBehavior, None, Show, Hide, Loop);

DESCRIBE(View) {
    Field("view", &View::id);
    Field("showsAtStart", &View::showsAtStart);
}

Event<View&, ViewBehavior> View::OnMessage;

void View::Start() {
    started = true;
    if (showsAtStart) Show();
}

List<Ref<View>> View::Shown() {
    List<Ref<View>> shown = Present<View>();
    std::erase_if(shown, [](const Ref<View>& view) { return !view->IsShown(); });
    return shown;
}

List<Ref<View>> View::Find(const UiName& id) {
    List<Ref<View>> found = Scenes::FindAll<View>(true);
    std::erase_if(found, [&](const Ref<View>& view) { return !view->id.Is(id); });
    return found;
}
