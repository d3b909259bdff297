#include "engine/scripted_player/eyes.h"

#include "engine/app/program.h"
#include "engine/objects/scene.h"
#include "engine/render/screen.h"
#include "engine/text/words.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/views/pop_up.h"
#include "engine/ui/views/view.h"

namespace {

bool HasId(const Selectable& control, std::string_view name) {
    const auto* button = dynamic_cast<const Button*>(&control);
    return button && !button->id.Empty() && button->id.Is(*UiName::FromText(name));
}
bool HasPath(const Selectable& control, std::string_view name) { return Eyes::PathOf(control).ends_with('/' + std::string(name)); }
bool HasCaption(const Selectable& control, std::string_view name) {
    return std::ranges::any_of(control.GetAllInChildren<Label>(), [&](const Ref<Label>& label) {
        return EqualIgnoringCase(label->Text(), name);
    });
}

}  // namespace

bool Eyes::Sees(const Component& thing) {
    for (const Transform* at = thing.transform; at; at = at->Parent()) {
        if (const Ref<Canvas> canvas = at->Get<Canvas>(); canvas && !canvas->IsEnabled()) return false;
        if (const Ref<CanvasGroup> group = at->Get<CanvasGroup>(); group && group->Alpha() == 0) return false;
    }
    return thing.IsActiveAndEnabled();
}

bool Eyes::SeesView(std::string_view name) {
    return std::ranges::any_of(View::Shown(), [&](const Ref<View>& view) {
        return view->id.Is(*UiName::FromText(name)) && view->GetVisibility() == Visibility::Visible;
    });
}

bool Eyes::SeesPopUp(std::string_view name) {
    return std::ranges::any_of(PopUps::Visible(), [&](const Ref<PopUp>& popUp) {
        return popUp->popUpName == name && popUp->GetVisibility() == Visibility::Visible;
    });
}

bool Eyes::SeesAnyOf(std::string_view name) {
    return std::ranges::any_of(ViewBase::Present<View>(), [&](const Ref<View>& view) { return view->id.Is(*UiName::FromText(name)); }) ||
           std::ranges::any_of(PopUps::Visible(), [&](const Ref<PopUp>& popUp) { return popUp->popUpName == name; });
}

bool Eyes::SeesText(std::string_view part) {
    return std::ranges::any_of(Scenes::FindAll<Label>(), [&](const Ref<Label>& label) {
        return ContainsIgnoringCase(label->Text(), part) && Sees(*label);
    });
}

List<Ref<Selectable>> Eyes::Controls(std::string_view name) {
    List<Ref<Selectable>> all = Scenes::FindAll<Selectable>(), found;
    std::erase_if(all, [](const Ref<Selectable>& control) { return !Sees(*control); });
    for (const auto fits : {HasId, HasPath, HasCaption})
        for (const Ref<Selectable>& control : all)
            if (fits(*control, name) && !found.Contains(control)) found.push_back(control);
    return found;
}

List<Ref<Selectable>> Eyes::ReachableControls() {
    List<Ref<Selectable>> all = Scenes::FindAll<Selectable>();
    std::erase_if(all, [](const Ref<Selectable>& control) { return !Sees(*control) || !Focus::IsUncovered(*control); });
    return all;
}

std::string Eyes::NameOf(const Selectable& control) {
    const auto* button = dynamic_cast<const Button*>(&control);
    return button && !button->id.Empty() ? button->id.ToText() : control.object->name;
}

std::string Eyes::PathOf(const Component& thing) {
    const Transform* parent = thing.transform->Parent();
    return (parent ? PathOf(*parent) : "") + '/' + thing.object->name;
}

std::string Eyes::Describe() {
    List<std::string> shown, controls;
    for (const Ref<View>& view : View::Shown()) shown.push_back(view->id.ToText());
    for (const Ref<PopUp>& popUp : PopUps::Visible()) shown.push_back(popUp->popUpName);
    for (const Ref<Selectable>& control : ReachableControls())
        if (!controls.Contains(NameOf(*control))) controls.push_back(NameOf(*control));
    const Ref<Scene> scene = Scenes::Active();
    return "the scene " + (scene ? scene->name : "") + " shows [" + Join(shown, ", ") + "] with the controls [" + Join(controls, ", ") + "]";
}

Routine Eyes::TakePicture(std::string file) {
    co_await EndOfFrame();
    if (!Screen::Read().Save(Program::DataFolder() + '/' + file)) throw std::runtime_error("the picture cannot be written");
}
