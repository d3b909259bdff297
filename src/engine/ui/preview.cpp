// ./play --preview NAME: a piece of the interface that has no canvas of its own gets one to stand on.
#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/objects/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/panel.h"

static const AtStart preview(
    StartMoment::AfterFirstScene,
    [] {
        if (Program::GetOptions().preview.empty()) return;
        const Ref<RectTransform> piece = Scenes::FindFirst<RectTransform>();
        if (!piece || piece->Parent() || piece->RootCanvas()) return;
        const Ref<RectTransform> screen = RectTransform::Make("Screen", nullptr);
        screen->object->Add<Canvas>();
        screen->object->Add<Raycaster>();
        const Ref<RectTransform> ground = RectTransform::Make("Ground", screen.Get());
        ground->SetAt(RectAt::Fill);
        ground->object->Add<Panel>()->SetColor({0.16f, 0.2f, 0.28f, 1});
        piece->SetParent(screen.Get(), false);
    },
    -10);
