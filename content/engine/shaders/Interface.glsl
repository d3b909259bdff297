// What every shader of the interface includes: positions are pixels of the screen, and masks cut what is drawn.
uniform vec4 _Screen;      // 2 / width, 2 / height
uniform vec4 _MaskPlace;   // of the innermost mask, in pixels: its middle, and half its size
uniform vec4 _MaskEdge;    // radius of its corners, softness, 1 while there is a mask

// From the edge of a box with round corners; negative inside.
float BoxDistance(vec2 at, vec2 halfSize, float radius) {
    vec2 corner = abs(at) - halfSize + radius;
    return length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - radius;
}

#ifdef VERTEX
vec4 OnScreen() { return vec4(position.xy * _Screen.xy - 1.0, 0.0, 1.0); }
#else
float Unmasked() {
    if (_MaskEdge.z == 0.0) return 1.0;
    float distance = BoxDistance(gl_FragCoord.xy - _MaskPlace.xy, _MaskPlace.zw, _MaskEdge.x);
    return clamp(0.5 - distance / max(_MaskEdge.y, 1.0) - 0.5 * step(1.0, _MaskEdge.y), 0.0, 1.0);
}
#endif
