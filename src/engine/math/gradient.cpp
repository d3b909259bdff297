#include "engine/math/gradient.h"

#include "engine/members/values.h"

Color Gradient::At(float place) const {
    if (stops.empty()) return Color::White();
    auto next = std::find_if(stops.begin(), stops.end(), [&](const GradientStop& stop) { return stop.at > place; });
    if (next == stops.begin()) return next->color;
    if (next == stops.end()) return stops.back().color;
    return Lerp(next[-1].color, next->color, InverseLerp(next[-1].at, next->at, place));
}

void GradientValue::Write(const void* value, Writing& to) const {
    to.out.BeginArray();
    for (const GradientStop& stop : As(value).stops) {
        to.out.BeginArray();
        to.out.Number(stop.at);
        TypeOf<Color>().Write(&stop.color, to);
        to.out.EndArray();
    }
    to.out.EndArray();
}

void GradientValue::Read(void* value, const Json& from, Reading& by) const {
    List<GradientStop> stops;
    for (const Json& item : from.Items()) {
        if (item.Items().size() != 2) throw JsonError("a place and a colour were expected", item.Line());
        GradientStop& stop = stops.emplace_back();
        stop.at = static_cast<float>(ReadNumber(item.Items()[0]));
        TypeOf<Color>().Read(&stop.color, item.Items()[1], by);
    }
    std::stable_sort(stops.begin(), stops.end(), [](const GradientStop& a, const GradientStop& b) { return a.at < b.at; });
    As(value).stops = std::move(stops);
}
