#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/sprite.h"

// A sprite on the screen; without one a plain rectangle.
class Picture : public Graphic, public LayoutSource {
public:
    enum class Drawing { Simple, Sliced, Filled };
    // Where a filled one begins, and for the last two: turning from the top.
    enum class Fill { Left, Right, Bottom, Top, Clockwise, Counterclockwise };

    const Ref<Sprite>& GetSprite() const { return sprite; }
    void SetSprite(const Ref<Sprite>& next);
    void SetTexture(const Ref<Texture>& next) { SetSprite(next ? New<Sprite>(next) : nullptr); }
    std::string Icon() const { return sprite ? sprite->icon : ""; }
    void SetIcon(const std::string& name) { SetSprite(name.empty() ? nullptr : Sprite::Icon(name)); }
    Drawing GetDrawing() const { return drawing; }
    void SetDrawing(Drawing next) { Change(drawing, next); }
    Fill GetFill() const { return fill; }
    void SetFill(Fill next) { Change(fill, next); }
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount) { Change(fillAmount, Clamp01(amount)); }
    bool KeepsAspect() const { return keepAspect; }      // as large as its rectangle allows without being stretched
    void SetKeepsAspect(bool on) { Change(keepAspect, on); }
    // Gives the rectangle the sprite's own size.
    void TakeSpriteSize();

    void BuildMesh(UiMesh& mesh) override;
    Texture* GetTexture() const override;
    Texture* GetGlyphs() const override;
    LayoutSize WantedSize(Axis axis) const override;

private:
    void AddSlices(UiMesh& mesh, Rect place, const Sprite::Look& look) const;

    Ref<Sprite> sprite;
    Drawing drawing = Drawing::Simple;
    Fill fill = Fill::Left;
    float fillAmount = 1;
    bool keepAspect = false;
};
