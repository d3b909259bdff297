// Windows over everything else. Each is a template with a PopUp on its root, known by the name of its file:
//
//     PopUps::Show("InfoPopUp");
#pragma once

#include "engine/ui/pointer_event.h"
#include "engine/ui/views/view_base.h"

class Button;
class Label;
class Selectable;

enum class PopUpAnimation { Undefined, Show, Hide, Loop, Punch, State };

class PopUp : public ViewBase, public PointerClickHandler {
public:
    std::string popUpName;              // by which it was asked for
    std::string canvasName = "PopUps";  // of the object with the canvas on which it lies; made when there is none
    bool destroyAfterHide = true;
    bool blockBackButton = true;  // for the manager of the pop-ups, who switches the back button off
    Ref<RectTransform> overlay;   // the shade around the window, which is the container
    // What closes it.
    bool hideOnBackButton = true;
    bool hideOnOverlayClick = false, hideOnContainerClick = false, hideOnClickAnywhere = false;

    // What differs from one use to the next, in the order that the template gives it.
    List<Ref<Label>> labels;
    List<Ref<Button>> buttons;

    // By queue: it makes room for a more urgent one. Only its first hide after it was shown can say so.
    void Hide(bool atOnce = false, bool byQueue = false);
    bool IsHiddenByQueue() const { return hiddenByQueue; }
    void Close() { Hide(); }  // for the buttons in it: { "target": "#popUp", "call": "Close" }

    static Event<PopUp&, PopUpAnimation> OnMessage;  // any pop-up begins to show or to hide

    void OnPointerClick(PointerEvent& event) override;

private:
    void Tell(bool shows) override;
    void Gone() override;
    bool Covers() const override { return true; }
    bool hiddenByQueue = false;
    Ref<Selectable> focusBefore;
};

class PopUps {
public:
    static Ref<PopUp> Template(const std::string& name);  // empty when there is none
    // On its canvas, and not shown yet.
    static Ref<PopUp> Make(const Ref<PopUp>& original, std::string name);
    static Ref<PopUp> Show(const std::string& name);  // throws when there is no such template
    static List<Ref<PopUp>> Visible();                // also those that come or go; the topmost is the last
};
