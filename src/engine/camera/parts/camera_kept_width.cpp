#include "engine/camera/parts/camera_kept_width.h"

DESCRIBE(CameraKeptWidth) { FIELD(aspect); }

void CameraKeptWidth::PostPipelineStageCallback(VirtualCamera&, CameraStage stage, CameraState& state, const CameraFrame& frame) {
    if (stage != CameraStage::Body || frame.aspect >= aspect) return;
    const float height = std::tan(state.lens.fieldOfView / 2 * kToRadians) * aspect / frame.aspect;
    state.lens.fieldOfView = 2 * std::atan(height) * kToDegrees;
}
