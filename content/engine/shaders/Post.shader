// The effects over a camera's picture.
@property texture _MainTex black
@property texture _BloomTex black
@property vector _Step 0 0 0 0
@property vector _Levels 1 0 0 0
@property vector _Grading 1 1 0 0
@property color _Tint #FFFFFF
@property color _ShadowTone #808080
@property color _HighlightTone #808080
@property float _ToneBalance 0
@keywords SPLIT_TONING
@include Grain

#ifdef VERTEX
out vec2 at;
void main() {
    at = uv0.xy;
    gl_Position = vec4(position.xy, 0, 1);
}
#else
in vec2 at;
out vec4 result;
uniform mat4 _Mixer;

vec3 Four(vec2 reach) {
    return (texture(_MainTex, at + _Step.xy * reach).rgb + texture(_MainTex, at - _Step.xy * reach).rgb +
            texture(_MainTex, at + _Step.xy * vec2(reach.x, -reach.y)).rgb + texture(_MainTex, at + _Step.xy * vec2(-reach.x, reach.y)).rgb) * 0.25;
}

// Nine places, of which the inner ones weigh more.
vec3 Bell(float reach) {
    vec2 step = _Step.xy * reach;
    vec3 sides = texture(_MainTex, at + vec2(step.x, 0)).rgb + texture(_MainTex, at - vec2(step.x, 0)).rgb +
                 texture(_MainTex, at + vec2(0, step.y)).rgb + texture(_MainTex, at - vec2(0, step.y)).rgb;
    return texture(_MainTex, at).rgb * 0.25 + sides * 0.125 + Four(vec2(reach)) * 0.25;
}
float Luma(vec3 color) { return dot(color, vec3(0.299, 0.587, 0.114)); }
float Brightness(vec2 pixels) { return Luma(textureLod(_MainTex, at + pixels * _Step.xy, 0.0).rgb); }

// As the screen shows it.
vec3 Exposed(vec3 light) {
    light *= _Levels.x;
    light = light * (2.51 * light + 0.03) / (light * (2.43 * light + 0.59) + 0.14);  // bright light ends softly at white
#ifdef PLAIN
    vec3 root = sqrt(clamp(light, 0.0, 1.0));
    return root * 0.83 + sqrt(root) * 0.17;
#else
    return pow(clamp(light, 0.0, 1.0), vec3(1.0 / 2.2));
#endif
}

vec3 Graded(vec3 light) {
    vec3 color = Exposed(max(mat3(_Mixer) * light, 0.0));
#ifdef SPLIT_TONING
    float highlight = clamp(Luma(color) + _ToneBalance, 0.0, 1.0);
    color += (mix(_ShadowTone.rgb, _HighlightTone.rgb, highlight) * 2.0 - 1.0) * color * (1.0 - color);  // black and white stay
#endif
    color = (color - 0.5) * _Grading.x + 0.5;
    color = mix(vec3(Luma(color)), color, _Grading.y) * _Tint.rgb;
    vec2 out2 = (at - 0.5) * 1.25;
    color *= 1.0 - _Grading.z * smoothstep(0.2, 1.0, dot(out2, out2) * 1.4);
    // The screen has few steps between dark colours: a grain that nobody sees hides them.
    return clamp(color + _Grading.w * (Grain() - 0.5) / 255.0, 0.0, 1.0);
}
vec4 Finished() {
    vec4 scene = texture(_MainTex, at);
#ifndef PLAIN
    vec2 fringe = (at - 0.5) * dot(at - 0.5, at - 0.5) * 2.0 * _Levels.z;
    if (_Levels.z > 0.0) scene.rb = vec2(texture(_MainTex, clamp(at + fringe, 0.001, 0.999)).r, texture(_MainTex, at - fringe).b);
#endif
    vec3 light = scene.rgb + texture(_BloomTex, at).rgb * _Levels.y;
    return vec4(Graded(light), clamp(scene.a, 0.0, 1.0));
}
#endif

@pass Bright
@depth always
@cull none
@fragment
void main() {
    vec3 light = min(Four(vec2(0.5)), vec3(24));
    float most = max(light.r, max(light.g, light.b));
    result = vec4(light * smoothstep(_Step.z, _Step.z * 2.0, most), 1);
}

@pass Down
@depth always
@cull none
@fragment
void main() { result = vec4(Four(vec2(1)), 1); }

@pass DownBell
@depth always
@cull none
@fragment
void main() { result = vec4(Bell(2.0), 1); }

@pass UpSmooth
@depth always
@cull none
@blend add
@fragment
void main() { result = vec4(Bell(1.2) * 0.85, 1); }

@pass Up
@depth always
@cull none
@blend add
@fragment
void main() { result = vec4(Four(vec2(1)) * 0.85, 1); }

@pass Finish
@depth always
@cull none
@fragment
void main() { result = Finished(); }

// The least that every picture needs, into one of the same size.
@pass Expose
@depth always
@cull none
@fragment
void main() {
    vec4 scene = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);
    result = vec4(Exposed(scene.rgb) + (Grain() - 0.5) / 255.0, clamp(scene.a, 0.0, 1.0));
}

@pass FinishOver
@depth always
@cull none
@blend premultiplied
@fragment
void main() { result = Finished(); }

// Blurs along edges that the picture shows as steps. Small letters stay readable.
@pass Edges
@depth always
@cull none
@fragment
void main() {
    float nw = Brightness(vec2(-1, 1)), ne = Brightness(vec2(1, 1)), sw = Brightness(vec2(-1, -1)), se = Brightness(vec2(1, -1));
    float here = Brightness(vec2(0));
    float low = min(here, min(min(nw, ne), min(sw, se))), high = max(here, max(max(nw, ne), max(sw, se)));
    result = texture(_MainTex, at);
    if (high - low < max(0.04, high * 0.12)) return;
    vec2 along = vec2(-((nw + ne) - (sw + se)), (nw + sw) - (ne + se));
    float least = min(abs(along.x), abs(along.y)) + max((nw + ne + sw + se) * 0.15, 0.008);
    along = clamp(along / least, -3.0, 3.0) * _Step.xy;  // longer ones turn lit windows and stars into crosses
    vec3 back = texture(_MainTex, at - along * 0.5).rgb, ahead = texture(_MainTex, at + along * 0.5).rgb;
    vec2 ends = vec2(Luma(back), Luma(ahead)) - here;
    if (ends.x * ends.y > 0.0 && min(abs(ends.x), abs(ends.y)) > (high - low) * 0.2) return;  // across a letter's stroke
    vec3 near = (texture(_MainTex, at - along / 6.0).rgb + texture(_MainTex, at + along / 6.0).rgb) * 0.5;
    vec3 wide = near * 0.5 + (back + ahead) * 0.25;
    float light = Luma(wide);
    result.rgb = light < low || light > high ? near : wide;
}

// Follows the step on which a pixel lies to both its ends, up to _Step.z pixels, and gives the pixel as much of its neighbour
// as a straight line through the stairs would cover. What is no edge stays sharp.
@pass TracedEdges
@depth always
@cull none
@fragment
// x: pixels to where the step ends. y: 1 when the neighbour's side breaks in there.
vec2 EndOfStep(vec2 along, vec2 across, float here, float beyond) {
    for (float i = 1.0; i <= _Step.z; ++i) {
        float own = Brightness(along * i), other = Brightness(along * i + across);
        if (abs(own - other) < abs(here - beyond) * 0.4) return vec2(i - 0.5, step(abs(own - beyond), abs(own - here)));
    }
    return vec2(_Step.z, 0);
}
void main() {
    result = texture(_MainTex, at);
    float here = Brightness(vec2(0));
    for (int side = 0; side < 4; ++side) {
        vec2 across = (side < 2 ? vec2(0, 1) : vec2(1, 0)) * (side % 2 == 0 ? 1.0 : -1.0);
        float beyond = Brightness(across);
        if (abs(beyond - here) < 0.06) continue;
        vec2 first = EndOfStep(across.yx, across, here, beyond), second = EndOfStep(-across.yx, across, here, beyond);
        vec2 nearer = first.x < second.x || (first.x == second.x && first.y > 0.0) ? first : second;
        float covered = nearer.y * (0.5 - nearer.x / (first.x + second.x));
        result.rgb = mix(result.rgb, textureLod(_MainTex, at + across * _Step.xy, 0.0).rgb, covered);
    }
}

// Gives back the contrast that enlarging takes from edges, but never more than the pixels around them have.
@pass Enlarge
@depth always
@cull none
@fragment
vec3 Beside(float x, float y) { return texture(_MainTex, clamp(at + vec2(x, y) * _Step.xy, _Step.xy * 0.5, 1.0 - _Step.xy * 0.5)).rgb; }
void main() {
    vec3 here = Beside(0.0, 0.0), n = Beside(0.0, 1.0), s = Beside(0.0, -1.0), e = Beside(1.0, 0.0), w = Beside(-1.0, 0.0);
    vec3 low = min(here, min(min(n, s), min(e, w))), high = max(here, max(max(n, s), max(e, w)));
    result = vec4(clamp(here + (4.0 * here - n - s - e - w) * 0.3, low, high), texture(_MainTex, at).a);
}

@pass Stretch
@depth always
@cull none
@fragment
void main() { result = texture(_MainTex, at); }
