// Colours, textures, letters and round shapes in one draw call. UiDrawing in ui/mesh.h tells what the vertices hold.
@property texture _MainTex white
@property texture _Letters black
@queue 3000
@include Interface
@include Grain

@pass Main
@blend alpha
@depth always
@cull none
@vertex
out vec2 at;
flat out vec4 extra;
out vec4 own;
flat out vec4 second;
void main() {
    at = uv0.xy;
    extra = uv1;
    own = color;
    second = uv2;
    gl_Position = OnScreen();
}
@fragment
in vec2 at;
flat in vec4 extra;
in vec4 own;
flat in vec4 second;
out vec4 result;

const float kRimTexels = 8.0;  // as in GlyphAtlas

vec4 Letter() {
    float value = texture(_Letters, at).r;
    vec2 texels = fwidth(at) * vec2(textureSize(_Letters, 0));
    float valuePerPixel = max(texels.x, texels.y) / (2.0 * kRimTexels);
    float softness = max(valuePerPixel, extra.z);
    float letter = clamp((value - extra.x) / softness + 0.5, 0.0, 1.0);
    float all = clamp((value - extra.y) / softness + 0.5, 0.0, 1.0);
    vec4 mixed = mix(second, own, letter);
    return vec4(mixed.rgb, mixed.a * all);
}

vec4 Shape() {
    float distance = BoxDistance(at, extra.xy, extra.z);
    if (extra.w < 0.0) {
        float fade = clamp(0.5 - distance / (-2.0 * extra.w), 0.0, 1.0);
        return vec4(own.rgb, own.a * fade * fade);
    }
    float pixel = max(length(vec2(dFdx(distance), dFdy(distance))), 0.0001), border = extra.w - 3.0;
    vec4 mixed = border > 0.0 ? mix(own, second, clamp((distance + border) / pixel + 0.5, 0.0, 1.0)) : own;
    // Where the colour runs from dark to darker, a grain that nobody sees hides the steps.
    return vec4(mixed.rgb + (Grain() - 0.5) / 255.0, mixed.a * clamp(0.5 - distance / pixel, 0.0, 1.0));
}

void main() {
    if (extra.w >= 3.0 || extra.w < 0.0) result = Shape();
    else if (extra.w == 2.0) result = Letter();
    else if (extra.w == 1.0) result = own * texture(_MainTex, at);
    else result = own;
    result.a *= Unmasked();
}
