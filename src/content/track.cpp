#include "content/track.h"

DESCRIBE(Track_SO) { Field("sceneName", &Track_SO::sceneName); }
