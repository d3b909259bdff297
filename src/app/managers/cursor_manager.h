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

    int Request(bool visible) {
        _requests.push_back({_nextId, visible});
        return _nextId++;
    }
    void Release(int id) {
        auto at = std::find_if(_requests.begin(), _requests.end(), [&](const CursorRequest& r) { return r.Id == id; });
        if (at != _requests.end()) _requests.erase(at);
    }
    bool IsVisible() const { return _requests.empty() ? defaultValue : _requests.back().IsVisible; }  // as it is wanted

private:
    List<CursorRequest> _requests;
    int _nextId = 1;
};
