#pragma once

#include "engine/routines/routine.h"

// Makes the meshes, textures and shader programs of all renderers in the open scenes, also of the inactive ones, for some
// milliseconds in each frame. Otherwise each would be made in the frame in which it is first seen.
Routine UploadScene();
