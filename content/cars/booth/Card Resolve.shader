// A car's card from three larger pictures. Where black and white ground look alike, the car covers them.
@name Card Resolve
@property texture _OverBlack black
@property texture _OverWhite white
@property texture _Graded black
// The card's width and height, the samples along each side of a pixel, and the rows over which it fades at its edges.
@property vector _CardResolveParams 360 204 1 10

@pass Main
@depth always
@cull none
@vertex
void main() { gl_Position = vec4(position.xy, 0, 1); }
@fragment
out vec4 result;
void main() {
    int samples = int(_CardResolveParams.z);
    vec2 size = _CardResolveParams.xy * _CardResolveParams.z;
    // White does not stay white on its way to the picture: the empty upper corner tells what has become of it.
    ivec2 corner = ivec2(0, int(size.y) - 1);
    vec3 open = max(texelFetch(_OverWhite, corner, 0).rgb - texelFetch(_OverBlack, corner, 0).rgb, 0.01);
    vec3 color = vec3(0);
    float covered = 0.0, seen = 0.0;
    for (int i = 0; i < samples * samples; ++i) {
        ivec2 at = ivec2(gl_FragCoord.xy) * samples + ivec2(i % samples, i / samples);
        vec3 through = (texelFetch(_OverWhite, at, 0).rgb - texelFetch(_OverBlack, at, 0).rgb) / open;
        float alpha = clamp(1.0 - 1.02 * max(through.r, max(through.g, through.b)), 0.0, 1.0);
        // The shadow would end at the card's edge; the car, which covers wholly, does not fade.
        float edge = min(float(at.y), min(float(at.x), size.x - float(at.x)));
        color += min(texelFetch(_Graded, at, 0).rgb, vec3(alpha));
        covered += alpha;
        seen += alpha > 0.99 ? alpha : alpha * clamp(edge / _CardResolveParams.w, 0.0, 1.0);
    }
    result = vec4(color / max(covered, 0.001), seen / float(samples * samples));
}
