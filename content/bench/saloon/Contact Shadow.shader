// The darkness under a car, wherever the ground lies: a box around the wheels that darkens what stands in it.
@property float _Strength 0.9
@property float _Edge 0.55
@queue 2600
@reads depth
@include Scene

@pass Main
@blend multiply
@depth always
@cull front
@vertex
flat out vec4 rowX;
flat out vec4 rowY;
flat out vec4 rowZ;
flat out vec2 showing;
void main() {
    rowX = InstanceRow(0), rowY = InstanceRow(1), rowZ = InstanceRow(2);
    showing = Showing();
    gl_Position = ToClip(position.xyz);
}
@fragment
flat in vec4 rowX;
flat in vec4 rowY;
flat in vec4 rowZ;
flat in vec2 showing;
out vec4 result;
void main() {
    Dissolve(showing.x);
    vec3 place = ScenePlace() - vec3(rowX.w, rowY.w, rowZ.w);
    // Along the box's own axes, in metres.
    vec3 x = vec3(rowX.x, rowY.x, rowZ.x), y = vec3(rowX.y, rowY.y, rowZ.y), z = vec3(rowX.z, rowY.z, rowZ.z);
    vec3 size = vec3(length(x), length(y), length(z)), at = vec3(dot(place, x), dot(place, y), dot(place, z)) / size;
    vec2 out_ = abs(at.xz) - size.xz * 0.5 + _Edge + 0.25;
    float away = length(max(out_, 0.0)) + min(max(out_.x, out_.y), 0.0) - 0.25;
    // Right below the car hardly any light arrives, around it a little less than elsewhere.
    float dark = max(smoothstep(_Edge, -_Edge * 0.6, away) * 0.7, smoothstep(0.16, -0.22, away)) * smoothstep(0.5, 0.1, abs(at.y) / size.y);
    result = vec4(vec3(1.0 - dark * _Strength), 1);
}
