#pragma once

// The game's side of the adverts.
class AdsManager {
public:
    // Begins the service that shows them, once it is settled which units it shows: AdMediation::OnInitialised follows.
    static void InitializeMax();
};
