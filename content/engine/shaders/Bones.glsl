// For the skin of a HumanoidRig: each bone is a rotation and a shift. While nobody has set them, the mesh stays at rest.
@property vectors _Bones 58

#ifdef VERTEX
vec3 Turned(vec4 by, vec3 v) { return v + 2.0 * cross(by.xyz, cross(by.xyz, v) + by.w * v); }

// A place has a w of 1, and a direction of 0.
vec3 WithBones(vec4 v) {
    int first = 2 * int(uv1.x), second = 2 * int(uv1.y);
    return mix(Turned(_Bones[first], v.xyz) + _Bones[first + 1].xyz * v.w,
               Turned(_Bones[second], v.xyz) + _Bones[second + 1].xyz * v.w, uv1.z);
}
#endif
