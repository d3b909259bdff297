#include "roads/scenery/road_view.h"

#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"

DESCRIBE(RoadView) {
    FIELD(viewDistance);
    FIELD(sinkingProps);
}

void RoadView::OnEnable() { subscriptions.Add(Camera::OnBeforeRender, Bind<&RoadView::OnBeforeRender>(this)); }
void RoadView::OnDisable() { subscriptions.Clear(); }

void RoadView::OnBeforeRender(Camera& camera) {
    // All at once, while the race is loading: made as they come into sight, they would make it stutter.
    if (!std::exchange(hasMeshes, true))
        for (const Ref<MeshFilter>& filter : GetAllInChildren<MeshFilter>(true)) {
            Mesh& mesh = *filter->SharedMesh();
            if (mesh.VertexCount() > 0) mesh.FitBounds();
        }

    if (Camera::Main() == &camera) camera.far = std::max(camera.far, viewDistance);
    static const PropertyId reach("_Reach");
    const Vector3 eye = camera.transform->Position();
    for (const Ref<Renderer>& props : sinkingProps)
        props->forcedOff = Distance(props->GetBounds().ClosestPoint(eye), eye) > props->SharedMaterial()->GetFloat(reach);
}
