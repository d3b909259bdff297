/*
 * Keeps the requests in order of arrival, so releasing the newest lets the one before it decide
 * again.
 */
#include "app/managers/cursor_manager.h"

DESCRIBE(CursorManager) { FIELD(defaultValue); }

int CursorManager::Request(bool visible) {
    _requests.push_back({_nextId, visible});
    return _nextId++;
}

void CursorManager::Release(int id) {
    const auto request =
        std::find_if(_requests.begin(), _requests.end(), [id](const CursorRequest& each) { return each.Id == id; });
    // An unknown or already released id changes nothing.
    if (request != _requests.end()) _requests.erase(request);
}
