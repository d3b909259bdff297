// A screen, or a part of one that comes and goes by itself. In content:
//
//     { "name": "Garage", "rect": { "at": "Fill" }, "components": [{ "kind": "View", "view": "Menu/Garage" }], "children": [ ... ] }
//
// Flows (flow_graph.h) show and hide views by their names; whoever wants to know listens to View::OnMessage.
#pragma once

#include "engine/ui/ui_name.h"
#include "engine/ui/views/view_base.h"

enum class ViewBehavior { None, Show, Hide, Loop };

class View : public ViewBase {
public:
    View();
    ~View() override;

    UiName id;
    bool showsAtStart = false;  // with the first frame; otherwise it waits for somebody to show it

    bool WillBeShown() const { return IsShown() || (showsAtStart && !started); }

    // Asked before the view is left. It may refuse, and go on with `retry` later: when the player has confirmed it.
    std::function<bool(const std::function<void()>& retry)> mayExit;
    bool GetExitAllowed(const std::function<void()>& retry) const { return !mayExit || mayExit(retry); }

    // Any view begins to show or to hide.
    static Event<View&, ViewBehavior> OnMessage;

    static List<Ref<View>> Shown();  // in the order in which they were shown
    static List<Ref<View>> All();    // of all open scenes, switched off ones too
    static List<Ref<View>> Find(const UiName& id);

    void Start();

private:
    void Tell(bool shows) override { OnMessage(*this, shows ? ViewBehavior::Show : ViewBehavior::Hide); }
    bool started = false;
};
