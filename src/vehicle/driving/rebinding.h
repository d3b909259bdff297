#pragma once

// Keeps the player's own choice of keys and buttons.
class Torvex_RebindSaveLoad {
public:
    static void Save();
    static void Load();
};
