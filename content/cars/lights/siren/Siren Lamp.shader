// The lamps of a light bar while its siren runs.
// Zones; the pattern's row; its phase.
@property vector _SirenParams 0 0 0 0
// Lit, and dark.
@property vector _SirenLevels 1 0 0 0
// Boxes in the object's space. The low corner's w is the group.
@property vectors _SirenZoneMin 32
@property vectors _SirenZoneMax 32
@include LampLens

vec3 Emission() {
    vec4 groups = SirenGroups(int(_SirenParams.y), _SirenParams.z);
    float lit = 0.0;
    for (int i = 0; i < int(_SirenParams.x); ++i)
        if (clamp(local, _SirenZoneMin[i].xyz, _SirenZoneMax[i].xyz) == local) lit = groups[int(_SirenZoneMin[i].w)];
    return LightOf(_EmissionColor.rgb) * mix(_SirenLevels.y, _SirenLevels.x, lit);
}

@include ShadowPass
