#ifdef FRAGMENT
// An even pattern of chance over the picture's pixels, 0 to 1.
float Grain() { return fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))); }
#endif
