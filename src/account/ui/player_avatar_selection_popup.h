// The window in which the player chooses his picture.
#pragma once

class PlayerAvatarSelectionPopup {
public:
    static constexpr int QueuePriority = 0;

    static void TryEnqueue();  // after his first race, for as long as he has not chosen one
};
