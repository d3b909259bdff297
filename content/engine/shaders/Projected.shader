// What a DecalProjector throws onto the things in its box. With _Glow above 0 it is light of that strength, and no paint;
// _Softness is the share of the box over which it fades towards the sides. The projector sets _Pivot.
@property color _BaseColor #FFFFFF
@property texture _BaseMap white
@property float _Glow 0
@property float _Softness 0.01
@property vector _Pivot 0 0 0 0
@queue 2650
@reads depth
@include Scene

@pass Main
@blend premultiplied
@depth always
@cull front
@vertex
flat out mat4 toBox;
flat out vec3 along;
void main() {
    toBox = inverse(transpose(mat4(InstanceRow(0), InstanceRow(1), InstanceRow(2), vec4(0, 0, 0, 1))));
    along = normalize(DirectionToWorld(vec3(0, 0, 1)));
    gl_Position = ToClip(position.xyz + _Pivot.xyz);
}
@fragment
@include Lighting
flat in mat4 toBox;
flat in vec3 along;
out vec4 result;
void main() {
    vec3 place = ScenePlace();
    vec3 facing = normalize(cross(dFdx(place), dFdy(place)));
    facing *= sign(dot(facing, _CameraPosition.xyz - place));
    vec3 at = (toBox * vec4(place, 1)).xyz - _Pivot.xyz;
    vec4 paint = texture(_BaseMap, at.xy + 0.5) * _BaseColor;
    vec2 inside = smoothstep(0.0, _Softness, 0.5 - abs(at.xy));
    // What it only grazes would show long streaks.
    float shown = paint.a * inside.x * inside.y * step(abs(at.z), 0.5) * smoothstep(0.2, 0.4, -dot(facing, along));
    if (shown < 0.004) discard;
    if (_Glow > 0.0) {
        result = vec4(ToLinear(paint.rgb) * _Glow * shown, 0);
        return;
    }
    Surface s = Surface(ToLinear(paint.rgb), 0.0, 0.3, 1.0, facing, vec3(0), 0.0, 1.0);
    result = vec4(Fogged(Shade(s, place, Sunlight(place, facing)), place), 1) * shown;
}
