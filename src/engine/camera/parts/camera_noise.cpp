#include "engine/camera/parts/camera_noise.h"

#include "engine/math/noise.h"

DESCRIBE(NoiseProfile::Layer) {
    FIELD(amplitude);
    FIELD(frequency);
}

DESCRIBE(NoiseProfile) {
    FIELD(position);
    FIELD(orientation);
}

DESCRIBE(CameraNoise) {
    FIELD(profile);
    FIELD(amplitudeGain);
    FIELD(frequencyGain);
}

namespace {

// Each axis of each layer reads a row of its own.
Vector3 CombinedNoise(const List<NoiseProfile::Layer>& layers, float time, float row) {
    Vector3 sum;
    for (const NoiseProfile::Layer& layer : layers)
        for (int axis = 0; axis < 3; ++axis)
            sum[axis] += layer.amplitude[axis] * (2 * Noise(time * layer.frequency, row += 5.37f) - 1);
    return sum;
}

}  // namespace

void NoiseProfile::Shake(CameraState& state, float time, float amplitude) const {
    if (amplitude <= 0.0001f) return;
    state.positionCorrection += state.Orientation() * CombinedNoise(position, time, 0) * amplitude;
    state.orientationCorrection =
        state.orientationCorrection * Quaternion::Euler(CombinedNoise(orientation, time, 100) * amplitude);
}

void CameraNoise::Move(VirtualCamera&, CameraState& state, const CameraFrame& frame) {
    time += frame.seconds * frequencyGain;
    if (profile) profile->Shake(state, time, amplitudeGain);
}
