#include "engine/ui/views/view.h"

#include "engine/objects/scene_object.h"

DESCRIBE_ENUM(ViewBehavior, None, Show, Hide, Loop);

DESCRIBE(View) {
    Field("view", &View::id);
    FIELD(showsAtStart);
}

Event<View&, ViewBehavior> View::OnMessage;

namespace {
// Those of templates too.
std::vector<View*>& Existing() {
    static auto& existing = *new std::vector<View*>;
    return existing;
}
}  // namespace

View::View() { Existing().push_back(this); }
View::~View() { std::erase(Existing(), this); }

void View::Start() {
    started = true;
    if (showsAtStart) Show();
}

List<Ref<View>> View::Shown() {
    List<Ref<View>> shown = Present<View>();
    std::erase_if(shown, [](const Ref<View>& view) { return !view->IsShown(); });
    return shown;
}

List<Ref<View>> View::All() {
    List<Ref<View>> all;
    for (View* view : Existing())
        if (!Lifetimes::HasEnded(view) && view->object->GetScene()) all.emplace_back(view);
    return all;
}

List<Ref<View>> View::Find(const UiName& id) {
    List<Ref<View>> found = All();
    std::erase_if(found, [&](const Ref<View>& view) { return !view->id.Is(id); });
    return found;
}
