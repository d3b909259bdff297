#pragma once

#include "engine/core.h"

class Renderer;

int64_t TrianglesOf(const List<Ref<Renderer>>& renderers);  // of their whole shapes
