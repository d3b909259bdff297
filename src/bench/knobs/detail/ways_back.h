// How knobs are turned back: each of these remembers how things are, and answers what makes them so again.
#pragma once

#include "engine/core.h"
#include "foundation/graphics/watched_setting.h"

using WayBack = std::function<void()>;

template <class T>
WayBack Back(T& place) {
    return [&place, was = place] { place = was; };
}
template <class T>
WayBack Back(WatchedSetting<T>& place) {
    return [&place, was = place.Value()] { place = was; };
}

// Where several knobs turn one thing, or one of them several.
WayBack PictureBack();  // the quality level, effects, cameras, sun and fog
WayBack TexturesBack();
WayBack ClocksBack();
WayBack LoadBack();  // traffic, models, signs, impacts
WayBack PaintBack();
