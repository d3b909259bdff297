// For players who tell fewer colours apart: what such an eye loses is moved into the channels that it still sees.
#pragma once

#include "engine/math/matrix.h"

enum class ColorVisionMode;

class ColorVisionMatrices {
public:
    static Matrix Correction(ColorVisionMode mode);  // for linear sRGB
    // The same for a grading that may mix its channels in the ACES working space.
    static Matrix ForGrading(ColorVisionMode mode, bool acesHdrGrading);
};
