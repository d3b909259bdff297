// Draws a body as it lies in its livery, with a decal where the projector, which is the camera here, throws it.
@name Quenbrel/NewDecalShader
@property texture _DecalTexture0 white
// Width by height in whole numbers: 0 for an upright image.
@property float _DecalAspectRatio 1
@property color _DecalColor #FFFFFF
@property vector _DecalScale 1 1 0 0
@property vector _CamForward 0 0 1 0
@property float _FlipTexture 1
@include Scene

@pass Main
@blend premultiplied
@depth always
@cull none
@vertex
out vec4 projected;
out vec3 outward;
void main() {
    projected = _ViewProjection * vec4(ToWorld(position.xyz), 1);
    outward = NormalToWorld(normal.xyz);
    gl_Position = vec4(uv1.xy * 2.0 - 1.0, 0, 1);
}
@fragment
in vec4 projected;
in vec3 outward;
out vec4 result;
void main() {
    vec2 at = projected.xy / projected.w / (_DecalScale.xy * vec2(max(_DecalAspectRatio, 1.0) * _FlipTexture, 1));
    vec4 decal = texture(_DecalTexture0, at * 0.5 + 0.5) * _DecalColor;
    if (projected.w <= 0.0 || max(abs(at.x), abs(at.y)) > 1.0) discard;
    // It fades where the skin turns away, before it is smeared.
    decal.a *= smoothstep(0.05, 0.2, dot(normalize(outward), -_CamForward.xyz));
    result = vec4(decal.rgb * decal.a, decal.a);
}
