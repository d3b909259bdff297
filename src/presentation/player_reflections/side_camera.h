// The hidden cameras behind mirror and reflection. They draw only when they are asked to, and as cheaply as they can.
#pragma once

#include "engine/objects/scene_object.h"

class Camera;
class RenderTarget;

Ref<Camera> MakeSideCamera(const std::string& name, Transform& parent, float fieldOfView);
void RenderSideCamera(Camera& camera, RenderTarget& into, float lodBiasRatio);

uint32_t MainCameraMask();                                   // all layers without one
uint32_t MaskOfKnownLayers(const List<std::string>& names);  // unknown ones are passed over
