// The stages of a quad that only changes the stencil.
@blend add
@depth less
@cull none
@vertex
void main() { gl_Position = HighBeamPulse() > 0.0 ? ToClip(position.xyz) : kNowhere; }
@fragment
out vec4 result;
void main() { result = vec4(0); }
