// The three mirrors of the cockpit, from one picture of what is behind the car. CockpitMirrorRenderer sets all of it.
@global texture _CockpitMirrorTex black
// The columns of the matrix from directions to that picture.
@global vectors _CockpitMirrorVP 4
// Left, centre and right mirror: its normal and its zoom.
@global vector _CockpitMirrorN0 0 0 -1 1
@global vector _CockpitMirrorN1 0 0 -1 1
@global vector _CockpitMirrorN2 0 0 -1 1
// Where their middles look in the picture. Then the x beyond which a mirror is a side mirror.
@global vector _CockpitMirrorC01 0.5 0.5 0.5 0.5
@global vector _CockpitMirrorC2 0.5 0.5 0.4 0
// The car's lengthwise middle plane.
@global vector _CockpitMirrorAxis 1 0 0 0
@include Scene
@include Shown

@pass Main
@vertex
out vec3 fromEye;
flat out vec4 mirror;
flat out vec2 middle;
void main() {
    vec4 x = InstanceRow(0), y = InstanceRow(1), z = InstanceRow(2);
    fromEye = vec3(x.w, y.w, z.w) - _CameraPosition.xyz + DirectionToWorld(position.xyz);
    float aside = dot(_CockpitMirrorAxis, vec4(ToWorld(position.xyz), 1)) / _CockpitMirrorC2.z;
    mirror = aside < -1.0 ? _CockpitMirrorN0 : aside > 1.0 ? _CockpitMirrorN2 : _CockpitMirrorN1;
    middle = aside < -1.0 ? _CockpitMirrorC01.xy : aside > 1.0 ? _CockpitMirrorC2.xy : _CockpitMirrorC01.zw;
    gl_Position = ToClip(position.xyz);
}
@fragment
in vec3 fromEye;
flat in vec4 mirror;
flat in vec2 middle;
out vec4 result;
void main() {
    mat4 toPicture = mat4(_CockpitMirrorVP[0], _CockpitMirrorVP[1], _CockpitMirrorVP[2], _CockpitMirrorVP[3]);
    vec4 seen = toPicture * vec4(reflect(normalize(fromEye), mirror.xyz), 0);
    vec2 at = middle + (seen.xy / max(seen.w, 0.001) * 0.5 + 0.5 - middle) * mirror.w;
    result = vec4(LightShownAs(texture(_CockpitMirrorTex, at).rgb) * 0.9, 1);
}
