// The light that a camera's finished picture shows with this colour, nearly: it will be finished a second time.
vec3 LightShownAs(vec3 color) {
    vec3 y = min(color * color * (0.8 + 0.2 * color), 0.97), a = 2.51 - 2.43 * y, b = 0.03 - 0.59 * y;
    return (sqrt(b * b + 0.56 * a * y) - b) / (2.0 * a);
}
