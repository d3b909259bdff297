// What the shaders of roads share. Their meshes have no normals: each triangle is lit by how it lies.
vec3 FacetNormal(vec3 fromEye) {
    vec3 normal = normalize(cross(dFdx(fromEye), dFdy(fromEye)));
    return dot(normal, fromEye) > 0.0 ? -normal : normal;
}

vec3 SunAndSky(vec3 place, vec3 normal) {
    float facing = max(dot(normal, _ToSun.xyz), 0.0);
#ifndef PLAIN
    if (facing > 0.0) facing *= Sunlight(place, normal);
#endif
    return AmbientLight(normal) + _SunColor.rgb * facing;
}

float Chance(vec2 cell) {
    vec3 mixed = fract(cell.xyx * 0.1031);
    mixed += dot(mixed, mixed.yzx + 33.33);
    return fract((mixed.x + mixed.y) * mixed.z);
}
