#pragma once

#include "foundation/init/mono_init.h"

// Who wants the cursor to be seen or hidden; the last one decides. The game is made for touch, where there is no cursor, and
// a mouse stands for a finger: so it is always seen.
class CursorManager : public SubManager {
public:
    struct CursorRequest {
        int Id;
        bool IsVisible;
    };
    bool defaultValue = true;  // when nobody asks

    int Request(bool visible);  // until its id is released
    void Release(int id);
    bool IsVisible() const { return _requests.empty() ? defaultValue : _requests.back().IsVisible; }  // as it is wanted

private:
    List<CursorRequest> _requests;
    int _nextId = 1;
};
