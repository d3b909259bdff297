#pragma once

#include "engine/assets/layer_set.h"
