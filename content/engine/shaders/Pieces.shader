// Particles that are solid: splinters and flakes. Their faces are flat, and glint as they turn through the sunlight.
@property float _Glint 1.5
@global float _FxCabinClip 0
@global vectors _FxCabinWorldToLocal 4
@global vector _FxCabinCenter 0 0 0 0
@global vector _FxCabinExtents 0 0 0 0
@queue 3000
@include Scene

@pass Main
@blend alpha
@depth less
@cull none
@vertex
out vec3 fromEye;
out vec4 tint;
void main() {
    fromEye = position.xyz - _CameraPosition.xyz;
    tint = color;
    gl_Position = _EyeProjection * vec4(fromEye, 1);
}
@fragment
@include Lighting
@include Cabin
in vec3 fromEye;
in vec4 tint;
out vec4 result;
void main() {
    vec3 place = _CameraPosition.xyz + fromEye, normal = normalize(cross(dFdx(fromEye), dFdy(fromEye)));
    if (IsInCabin(place)) discard;
    normal = faceforward(normal, fromEye, normal);
    vec3 light = AmbientLight(normal) + _SunColor.rgb * max(dot(normal, _ToSun.xyz), 0.15);
    float glint = pow(max(dot(reflect(normalize(fromEye), normal), _ToSun.xyz), 0.0), 24.0) * _Glint;
    result = vec4(Fogged(ToLinear(tint.rgb) * light + _SunColor.rgb * glint, place), tint.a);
}
