/*
 * Times a frame of the loop together with the drawing of all canvases. A frame of the empty scene
 * is measured first and taken off both later figures, so they hold only what the boxes and texts
 * add. The second of them changes one label before each frame, on the same screen.
 */
#include "engine/app/loop.h"
#include "engine/objects/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "measure.h"
#include "silent_gl.h"

namespace {

// Two hundred and fifty boxes, each with a text: nothing changes, and then one text in each frame.
MEASURE("ui-still") {
    Ref<Scene> scene = Scenes::Create("Interface");
    Scenes::SetActive(scene);
    const SilentGl silent;
    auto frame = [] {
        return SecondsOf([] {
            Loop::RunFrame();
            Canvas::DrawAll({1280, 720});
        });
    };
    const double empty = frame();
    Ref<RectTransform> root = RectTransform::Make("Screen", nullptr);
    root->object->Add<Canvas>();
    for (int i = 0; i < 250; ++i) {
        Ref<RectTransform> box = RectTransform::Make("Box", root.Get());
        box->SetAt(RectAt::TopLeft);
        // Ten to a row, 85 apart, with rows 16 apart going down: box 37 is at x 595, y -48.
        box->SetAnchoredPosition({static_cast<float>(i % 10) * 85, static_cast<float>(i / 10) * -16});
        box->SetSizeDelta({80, 14});
        box->object->Add<Panel>();
        Ref<RectTransform> text = RectTransform::Make("Text", box.Get());
        text->SetAt(RectAt::Fill);
        Ref<Label> label = text->object->Add<Label>();
        label->SetSize(10);
        label->SetText("Race " + std::to_string(i));
    }
    const double full = frame();
    const Ref<Label> first = root->GetInChildren<Label>();
    int number = 0;
    const double changing = SecondsOf([&] {
        // The number grows with each call, so no frame is given the text that the label already
        // shows.
        first->SetText(std::to_string(++number));
        Loop::RunFrame();
        Canvas::DrawAll({1280, 720});
    });
    // This includes the still screen's cost; the difference from the returned figure is what the
    // change itself costs.
    std::printf("ui-changing: %.4g ms\n", (changing - empty) * 1000);
    Scenes::Unload(scene);
    return {(full - empty) * 1000, "ms"};
}

}  // namespace
