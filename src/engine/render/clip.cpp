#include "engine/render/clip.h"

#include "engine/render/gl.h"

void SetClip(const Rect& area) {
    const int x = FloorToInt(area.x + 0.5f), y = FloorToInt(area.y + 0.5f);
    gl.Enable(GL_SCISSOR_TEST);
    gl.Scissor(x, y, std::max(0, FloorToInt(area.Right() + 0.5f) - x), std::max(0, FloorToInt(area.Top() + 0.5f) - y));
}
void ClearClip() { gl.Disable(GL_SCISSOR_TEST); }

void SetStencil(StencilRule rule, int value) {
    if (rule == StencilRule::Off) return gl.Disable(GL_STENCIL_TEST);
    gl.Enable(GL_STENCIL_TEST);
    gl.StencilMask(0xff);
    if (rule == StencilRule::Mark || rule == StencilRule::Unmark) {
        gl.StencilFunc(GL_ALWAYS, value, 0xff);
        return gl.StencilOp(GL_KEEP, rule == StencilRule::Mark ? GL_REPLACE : GL_ZERO, GL_KEEP);
    }
    gl.StencilFunc(GL_EQUAL, value, 0xff);
    gl.StencilOp(GL_KEEP, GL_KEEP, rule == StencilRule::Raise ? GL_INCR : rule == StencilRule::Lower ? GL_DECR : GL_KEEP);
}
