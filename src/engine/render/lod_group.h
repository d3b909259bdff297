// Shows one of several sets of renderers: the finer ones while the object is large on the screen.
#pragma once

#include "engine/objects/scene_object.h"

class Renderer;
struct RenderView;

class LodGroup : public Component {
public:
    struct Level {
        float height = 0;              // the smallest part of the screen's height at which it is shown
        List<Ref<Renderer>> renderers; // one may stand in several levels
        float plainHeight = -1;        // `height` where shading is plain; -1: no other
    };
    // From the finest to the coarsest. Below the last one's height nothing is shown.
    const List<Level>& Levels() const { return levels; }
    void SetLevels(List<Level> next);

    float size = 1;                    // m, of the object in its own space
    Vector3 center;                    // in its own space
    bool crossFade = false;            // neighbouring levels dissolve into each other

    void ForceLevel(int next) { forced = next; }   // -1: the size on the screen chooses again
    int ForcedLevel() const { return forced; }
    void FitSize();                    // to the renderers' bounds

    // What a camera shows of it; the number of levels for nothing.
    int LevelFor(const RenderView& view) const;
    // From now on levels are chosen for this view: each group's when one of its renderers comes into question.
    static void ChooseFor(const RenderView& view);
    void Choose();

    void OnEnable();
    void OnDisable();

private:
    static float LeastHeightOf(const Level& level);
    float HeightIn(const RenderView& view) const;
    void ShowLevelFor(const RenderView& view);
    void Claim(bool on);  // its renderers

    List<Level> levels;
    int forced = -1;
    int chosenFor = 0;  // the number of the view
};
