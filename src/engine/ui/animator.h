// Movements of things on the screen that stand in content, each under a name:
//
//     { "kind": "Animator", "states": [{ "name": "GO", "tracks": [
//       { "target": "#go", "moves": "Scale", "curve": [[0, 3], [0.2, 1]] },
//       { "target": "#go", "moves": "Alpha", "curve": [[0, 0], [0.1, 1], [0.8, 1], [1, 0]] } ] }] }
//
// It plays the first state from its start on, and stands still while it is switched off.
#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/rect_transform.h"

struct AnimatorTrack {
    enum class Moves { Alpha, Scale, X, Y, Angle };  // Alpha: of its canvas group, or else of its graphic
    Ref<RectTransform> target;                       // empty: the animator's own object
    Moves moves = Moves::Alpha;
    Curve curve;                                     // by seconds
};

struct AnimatorState {
    std::string name;
    bool loops = false;
    List<AnimatorTrack> tracks;

    float Seconds() const;
};

class Animator : public ScreenComponent {
public:
    List<AnimatorState> states;
    bool unscaled = false;  // it also moves while the game stands still
    StoredEvent<> onFinished;  // a state that does not loop has come to its end

    void Play(std::string_view state);  // from its beginning; an unknown name changes nothing
    void SetTrigger(std::string_view state) { Play(state); }

    void OnEnable() { Apply(); }
    void Update();

private:
    void Apply();

    int current = 0;
    float time = 0;  // s in the current state
};
