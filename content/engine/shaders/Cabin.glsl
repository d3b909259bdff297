// While the camera sits in a car, no particle is seen inside that car's box. The shader declares the four globals.
bool IsInCabin(vec3 place) {
    if (_FxCabinClip < 0.5) return false;
    mat4 toCar = mat4(_FxCabinWorldToLocal[0], _FxCabinWorldToLocal[1], _FxCabinWorldToLocal[2], _FxCabinWorldToLocal[3]);
    return all(lessThan(abs((toCar * vec4(place, 1)).xyz - _FxCabinCenter.xyz), _FxCabinExtents.xyz));
}
