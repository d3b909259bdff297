// One face of one copy of a cube that lies between two others.
@name Hidden/Quenbrel/Track Reflection Blend
@property texture _TrackReflA cube
@property texture _TrackReflB cube
// The light of a texel is x times its colour to the power of y.
@property vector _TrackReflDecodeA 1 1 0 0
@property vector _TrackReflDecodeB 1 1 0 0
// The share of B; the copy, the face and its size in texels.
@property vector _TrackReflParams 0 0 0 1
// By how many copies A and B are larger than the result.
@property vector _TrackReflLod 0 0 0 0

@pass Main
@depth always
@cull none
@vertex
void main() { gl_Position = vec4(position.xy, 0, 1); }
@fragment
out vec4 result;

vec3 Direction() {
    vec2 at = gl_FragCoord.xy / _TrackReflParams.w * 2.0 - 1.0;
    int face = int(_TrackReflParams.z);
    float side = face % 2 == 0 ? 1.0 : -1.0;
    return face < 2 ? vec3(side, -at.y, -side * at.x) : face < 4 ? vec3(at.x, side, side * at.y) : vec3(side * at.x, -at.y, side);
}
vec3 Light(samplerCube cube, vec4 decode, float larger) {
    vec3 color = textureLod(cube, Direction(), _TrackReflParams.y + larger).rgb;
    return (decode.y == 1.0 ? color : pow(color, decode.yyy)) * decode.x;
}
void main() {
    vec3 a = Light(_TrackReflA, _TrackReflDecodeA, _TrackReflLod.x), b = Light(_TrackReflB, _TrackReflDecodeB, _TrackReflLod.y);
    result = vec4(mix(a, b, _TrackReflParams.x), 1);
}
